/** How many pixels a frame may have, by tier and device. Pure arithmetic: the renderer applies the answers. */
import { roundTo } from '@/base/maths';

export type RenderTier = 'low' | 'medium' | 'high';

export interface Display {
  /** Device pixels per layout pixel. */
  dpr: number;
  /** The primary pointer cannot hover. */
  touch: boolean;
  /** The whole screen, in layout pixels. */
  screenArea: number;
}

type ByDevice = { readonly touch: number; readonly other: number };

const RATIO_CEILING: Record<RenderTier, ByDevice> = {
  high: { touch: 2, other: 2.5 },
  medium: { touch: 1.75, other: 2 },
  low: { touch: 1, other: 1 },
};

const PIXEL_BUDGET: Record<RenderTier, ByDevice> = {
  high: { touch: 1_250_000, other: 4_200_000 },
  medium: { touch: 950_000, other: 2_400_000 },
  low: { touch: 600_000, other: 2_100_000 },
};

/** The lens of the gap camera magnifies the middle of the picture, which is drawn larger to stay sharp. */
const LENS = {
  high: { limit: { touch: 1.5, other: 2 }, budget: { touch: 3_000_000, other: 8_300_000 } },
  other: { limit: { touch: 1.3, other: 1.5 }, budget: { touch: 2_200_000, other: 5_000_000 } },
  worthItAbove: 1.05,
} as const;

/** A 4K frame: the bound for players who chose heavy effects or supersampling themselves. */
const MOST_PIXELS = 8_300_000;
const LEAST_RATIO = 0.5;
const FLOOR = { low: 0.7, goodDeviceShare: 0.75 } as const;
const STEPS_PER_UNIT = 20;

const on = (values: ByDevice, touch: boolean): number => (touch ? values.touch : values.other);
const steppedDown = (ratio: number): number => Math.floor(ratio * STEPS_PER_UNIT) / STEPS_PER_UNIT;

export function readDisplay(): Display {
  return {
    dpr: window.devicePixelRatio || 1,
    touch: window.matchMedia('(hover: none)').matches,
    screenArea: window.screen.width * window.screen.height,
  };
}

/** `liteCabin`: the weakest devices, while the camera is inside a car. */
export function tierCeiling(tier: RenderTier, { dpr, touch }: Display, liteCabin = false): number {
  return Math.min(dpr, liteCabin && tier === 'low' ? LEAST_RATIO : on(RATIO_CEILING[tier], touch));
}

/** The ratio at which `area` layout pixels stay inside the tier's budget. */
export function ratioForBudget(
  ceiling: number,
  tier: RenderTier,
  touch: boolean,
  area: number,
  heavyPost = false,
): number {
  const budget = heavyPost ? MOST_PIXELS : on(PIXEL_BUDGET[tier], touch);
  const least = tier === 'low' ? LEAST_RATIO : Math.min(ceiling, 1);
  return Math.max(least, Math.min(ceiling, steppedDown(Math.sqrt(budget / Math.max(1, area)))));
}

/** Applies the player's render scale. */
export function scaledRatio(base: number, scale: number, screenArea: number): number {
  if (scale < 1) return Math.max(LEAST_RATIO, roundTo(base * scale, 2));
  const room = Math.sqrt(MOST_PIXELS / Math.max(1, screenArea * base * base));
  return roundTo(base * Math.max(1, Math.min(scale, room)), 2);
}

/** The lowest ratio that a slow frame rate may bring about. A capable device would rather lose effects than pixels. */
export function ratioFloor(maxRatio: number, tier: RenderTier, goodDevice: boolean): number {
  if (goodDevice) return Math.min(maxRatio, Math.max(1, roundTo(maxRatio * FLOOR.goodDeviceShare, 2)));
  return Math.min(maxRatio, tier === 'low' ? FLOOR.low : 1);
}

/** The supersampling factor under the lens, for a frame of `pixels`. */
export function gapSuper(tier: RenderTier, touch: boolean, pixels: number): number {
  const { limit, budget } = tier === 'high' ? LENS.high : LENS.other;
  const factor = Math.min(on(limit, touch), Math.sqrt(on(budget, touch) / Math.max(1, pixels)));
  return factor <= LENS.worthItAbove ? 1 : steppedDown(factor);
}
