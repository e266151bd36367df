/**
 * Halloween's curse on the slipstream of a duel. Behind a car that wears something of the season, thorns creep over the
 * screen; and its own driver feels the night close in around whoever follows.
 */
import { damp } from '@/base/maths';
import type { CarLook } from '@/cars/look/carLook';
import { isHw26Look } from '@/cars/look/halloweenLook';
import type { Game } from '@/core/Game';
import { playersHaveWakes } from '@/core/race/slipstream';
import { switchOn } from '@/shell/launch/launchSwitches';
import { DRAFT_TUNING } from '@/track/tuning';
import type { WitherFx } from './WitherFx';

const DARKNESS = { byThorns: 2.5, rate: 3, faintest: 0.01 } as const;

export class HalloweenDraft {
  /** Seconds that another player has been in this car's slipstream. */
  hwCaughtT = 0;
  /** How dark that makes it, easing between 0 and 1. */
  hwOwnerK = 0;
  /** Downloaded when the first thorn is due. */
  hwWither: WitherFx | null = null;
  loading = false;
  readonly cursed = new WeakMap<CarLook, boolean>();
}

function isCursed({ cursed }: HalloweenDraft, look: CarLook): boolean {
  if (!cursed.has(look)) cursed.set(look, isHw26Look(look));
  return cursed.get(look) === true;
}

/** In every step, also outside a duel: what has crept in goes away again. */
export function stepHalloweenDraft(game: Game): void {
  const { halloween, effects, tick, state } = game;
  const inDuel = switchOn('halloween26') && playersHaveWakes(game) && state === 'running';
  if (!inDuel && !halloween.hwWither?.level && halloween.hwOwnerK === 0) return;
  const follows = inDuel && followsCursed(game);
  if (follows && !halloween.hwWither) void loadWither(game);
  halloween.hwWither?.update(tick.dt, follows);

  halloween.hwCaughtT = inDuel && isFollowed(game) ? halloween.hwCaughtT + tick.dt : 0;
  const caught = halloween.hwCaughtT >= DRAFT_TUNING.engageTime;
  halloween.hwOwnerK = inDuel ? damp(halloween.hwOwnerK, caught ? 1 : 0, DARKNESS.rate, tick.dt) : 0;
  const byThorns = inDuel ? Math.min(1, DARKNESS.byThorns * (halloween.hwWither?.level ?? 0)) : 0;
  const dark = Math.max(byThorns, halloween.hwOwnerK);
  effects.fx.setDark(dark < DARKNESS.faintest ? 0 : dark);
}

/** A new road, or the menu: the night is clear at once. */
export function clearHalloweenDraft({ halloween, effects }: Game): void {
  halloween.hwCaughtT = halloween.hwOwnerK = 0;
  halloween.hwWither?.reset();
  effects.fx.setDark(0);
}

function followsCursed({ draft, remotes, halloween }: Game): boolean {
  if (!draft.draftSeen || !draft.charged) return false;
  return remotes.cars.some(({ name, look }) => name === draft.draftName && isCursed(halloween, look));
}

/** Whether somebody sits in the wake of this car, and it is a cursed one. */
function isFollowed({ look, player, remotes, halloween }: Game): boolean {
  const { minGap, maxGap, lateral } = DRAFT_TUNING;
  return (
    isCursed(halloween, look) &&
    remotes.cars.some(({ st, group, model }) => {
      const gap = group.position.z - (model.length + player.length) / 2;
      return st === 'run' && gap >= minGap && gap <= maxGap && Math.abs(group.position.x - player.x) <= lateral;
    })
  );
}

async function loadWither({ halloween, audio }: Game): Promise<void> {
  if (halloween.loading) return;
  halloween.loading = true;
  try {
    const { WitherFx } = await import('./WitherFx');
    halloween.hwWither = new WitherFx(audio);
  } catch (error) {
    console.warn('[halloween]', error);
  }
  halloween.loading = false;
}
