// Haunts the road of a running race, without a server to grant it.
import type { Game } from '@/core/Game';
import type { LendaDirector } from '@/live/legend/LendaDirector';
import { addZone, HauntedStretch, HauntedZone } from '@/live/legend/legendRun';
import { LENDA_TUNING } from '@/live/legend/legendSchedule';

/** `start` is a distance of the run. The lendas have been loaded, and forget what haunted it before. */
export function layLenda(game: Game, kind: string, start: number): LendaDirector {
  const lendas = game.lenda.inst;
  if (!lendas) throw new Error('The lendas have not been loaded.');
  lendas.reset(true);
  const { run } = lendas;
  run.dev = true;
  const { terror, glitch } = LENDA_TUNING;
  if (kind === 'terror') {
    run.terror.push(new HauntedStretch({ start, end: start + terror.length }, 'bench'));
    return lendas;
  }
  const begins = kind === 'signs' ? start + glitch.signs : start;
  const zone = { k: 4, signs: begins - glitch.signs, start: begins, end: begins + glitch.length };
  addZone(run, new HauntedZone({ ...zone, ghost: false, crash: false }, false));
  return lendas;
}
