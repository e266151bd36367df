/** What the effects of live modifiers on the road share: how much of them a device draws, the neon colours, a soft dot. */
import { Color } from 'three';
import { once } from '@/base/loading/once';
import { particleLevel } from '@/render/effects/particles';
import { gfxNow } from '@/render/quality/gfxOptions';
import { radialTexture } from '@/render/textures/GradTex';
import { a11yState } from '@/shell/a11y/a11yState';

const EVENT_SHARES = { off: 0.3, low: 0.6, full: 1 } as const;
const PARTICLE_SHARES = { low: 0.5, medium: 0.8, high: 1.15 } as const;
const CALM_SHARE = 0.6;
const NEON_GLOW = 1.7;

/** Brighter than white, so that they glow. */
export const NEON_COLORS: readonly Color[] = ['#ff2bd6', '#2bf0ff', '#8dff3a', '#b46bff', '#ffe14d'].map((colour) =>
  new Color(colour).multiplyScalar(NEON_GLOW),
);

/** Of the player's graphics option for events. */
export function eventShare(): number {
  return EVENT_SHARES[gfxNow.event];
}

/** How densely the effects fill the road. */
export function worldDensity(): number {
  return eventShare() * PARTICLE_SHARES[particleLevel()] * (a11yState.reduceMotion ? CALM_SHARE : 1);
}

/** How many of a pool of `most` pieces are drawn. */
export function drawnCount(most: number, fewest: number): number {
  return Math.min(most, Math.max(fewest, Math.round(most * worldDensity())));
}

export const softDot = once(() =>
  radialTexture(64, [
    [0, 'rgba(255,255,255,0.9)'],
    [0.35, 'rgba(255,255,255,0.35)'],
    [1, 'rgba(255,255,255,0)'],
  ]),
);
