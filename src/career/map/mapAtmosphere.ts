/** The colour of the night changes with the region in view. */
import { Color } from 'three';
import { clamp, smoothstep } from '@/base/maths';
import type { CarreiraMap3d } from './CarreiraMap3d';
import { type LandKey, REGION_LOOKS } from './regionLooks';

const BLEND = { from: 0.2, to: 0.9 } as const;
/** How far before its land an announced chapter takes over the sky, in fases. */
const FUTURE = { own: 0.5, next: 1.5 } as const;
const EASE_PER_S = 2.5;
/** Summed over the channels. */
const CLOSE_ENOUGH = 0.002;

const next = new Color();

/** Aims at the colour of this fase index; with `snap` it is there at once. */
export function atmAt({ nodes, o, atm, atmGoal }: CarreiraMap3d, f: number, snap = false): void {
  const last = Math.max(0, nodes.length - 1);
  const before = Math.floor(clamp(f, 0, last));
  const hasFuture = o.chapters.some(({ futuro }) => futuro);
  const isFuture = (share: number) => hasFuture && f > nodes.length - share;
  const here: LandKey = isFuture(FUTURE.own) ? 'futuro' : (nodes[before]?.reg ?? 'aurora');
  const there: LandKey = isFuture(FUTURE.next) ? 'futuro' : (nodes[Math.min(last, before + 1)]?.reg ?? here);
  const share = smoothstep(BLEND.from, BLEND.to, clamp(f - before, 0, 1));
  atmGoal.setHex(REGION_LOOKS[here].night).lerp(next.setHex(REGION_LOOKS[there].night), share);
  if (snap) atm.copy(atmGoal);
}

/** Moves toward the goal, and answers whether there was anything to do. */
export function easeAtmosphere({ atm, atmGoal }: CarreiraMap3d, dt: number): boolean {
  if (atm.equals(atmGoal)) return false;
  atm.lerp(atmGoal, Math.min(1, EASE_PER_S * dt));
  const off = Math.abs(atm.r - atmGoal.r) + Math.abs(atm.g - atmGoal.g) + Math.abs(atm.b - atmGoal.b);
  if (off < CLOSE_ENOUGH) atm.copy(atmGoal);
  return true;
}
