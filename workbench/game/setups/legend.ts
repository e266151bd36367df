// legend=terror@2500, legend=zone@400, legend=signs@250: the car is that many metres into a haunted road, or into the
// warnings before a glitch zone. calm=1: nothing may flash.
import { addZone, HauntedStretch, HauntedZone } from '@/live/legend/legendRun';
import { LENDA_TUNING } from '@/live/legend/legendSchedule';
import { setA11y } from '@/shell/a11y/a11yState';
import type { Setup } from '../race';

/** Driven, so that whatever comes gradually is there. */
const RUN_UP_M = 150;

export default (async (drive, params) => {
  const { game } = drive;
  if (params.flag('calm')) setA11y('photo', true);
  const [kind, into = 0] = params.text('legend', 'terror').split('@');
  await game.lenda.warm();
  const legends = game.lenda.inst;
  if (!legends) throw new Error('The legends could not be loaded.');
  legends.reset(true);
  const { run } = legends;
  run.dev = true;
  const goal = game.run.distance + RUN_UP_M;
  const start = goal - Number(into);
  const { terror, glitch } = LENDA_TUNING;
  if (kind === 'terror') run.terror.push(new HauntedStretch({ start, end: start + terror.length }, 'bench'));
  else {
    const begins = kind === 'signs' ? start + glitch.signs : start;
    const zone = { k: 4, signs: begins - glitch.signs, start: begins, end: begins + glitch.length };
    addZone(run, new HauntedZone({ ...zone, ghost: false, crash: false }, false));
  }
  await drive.until(({ run: { distance }, state }) => distance >= goal || state !== 'running');
  // A real race would wait for their shaders.
  for (const { prop } of legends.stage.standing) if (prop) prop.group.visible = true;
}) satisfies Setup;
