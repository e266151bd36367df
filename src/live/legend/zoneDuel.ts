/** The ghost car that challenges the player in a glitch zone: a duel of its own, which no relay takes part in. */
import type { FantasmaDuel } from '@/group/ghostDuel/FantasmaDuel';
import type { LendaDirector } from './LendaDirector';
import { ghostResult } from './legendRewards';
import type { HauntedZone } from './legendRun';
import { LENDA_TUNING } from './legendSchedule';

const ACCEPT_MS = 15_000;
/** In metres before the warnings of a zone. */
const WARM_BEFORE = 200;

export class ZoneDuel {
  duel: FantasmaDuel | null = null;
  /** The download has begun. There is only one try. */
  duelLoading = false;
}

/** Makes the duel as the first zone with a ghost comes near. */
export function warmDuel(lenda: LendaDirector): void {
  const { run, offer } = lenda;
  if (offer.duelLoading) return;
  const { d } = run.last;
  for (const { zone } of run.glitch) {
    if (zone.ghost && d >= zone.signs - WARM_BEFORE && d < zone.end) {
      void loadDuel(lenda);
      return;
    }
  }
}

async function loadDuel({ host, offer }: LendaDirector): Promise<void> {
  offer.duelLoading = true;
  try {
    const { FantasmaDuel, duelOverlay } = await import('@/group/ghostDuel/ghostModules');
    const duel = new FantasmaDuel(null, host.scene);
    const ui = duelOverlay();
    duel.onChange = (view) => ui.render(duel, view);
    duel.onGhostReady = (group) => void host.prepare(group);
    offer.duel = duel;
  } catch (error) {
    console.warn('[lenda] sem duelo', error);
  }
}

/** In each step inside a zone, while the race runs. */
export function offerDuel(lenda: LendaDirector, haunted: HauntedZone): void {
  const { run } = lenda;
  const { duel } = lenda.offer;
  const { zone } = haunted;
  const isDue = zone.ghost && !haunted.duelDone && run.last.d >= zone.start + LENDA_TUNING.glitch.ghostAt;
  if (!isDue || duel?.phase !== 'idle') return;
  haunted.duelDone = true;
  duel.soloCrash = zone.crash;
  duel.soloFinish = (result, dist, secs) => ghostResult(lenda, run, zone.k, result, dist, secs);
  duel.onMsg({ a: 'approach', ms: ACCEPT_MS });
}
