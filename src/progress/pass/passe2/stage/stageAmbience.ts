/** What tells the five stages of the second pass apart before anything stands on them: their light, and what is in the air. */
import { isOneOf, keysOf } from '@/base/fields';
import type { RenderTier } from '@/render/pixelRatio';
import type { Passe2SeasonId } from '../passe2Seasons';

export type ParticleEffect = 'petal' | 'rain' | 'snow' | 'ember' | 'star';

export interface StageAmbience {
  readonly effect: ParticleEffect;
  readonly counts: Readonly<Record<RenderTier, number>>;
  /** Of the particles. */
  readonly colour: number;
  /** In metres. */
  readonly size: readonly [min: number, max: number];
  readonly sky: number;
  readonly ground: number;
  readonly key: number;
  readonly rim: number;
  readonly light?: 'lightning' | 'twinkle' | 'lava' | 'nebula';
}

const counts = (low: number, medium: number, high: number) => ({ low, medium, high });

// biome-ignore format: a table
export const PASSE2_AMBIENCE: Readonly<Record<Passe2SeasonId, StageAmbience>> = {
  sakura: {
    effect: 'petal', counts: counts(20, 60, 100), colour: 0xffc2dc, size: [0.07, 0.13],
    sky: 0xffb0d4, ground: 0x2a1220, key: 0xffe6f0, rim: 0xff4fa3,
  },
  tempestade: {
    effect: 'rain', counts: counts(24, 70, 120), colour: 0xb9dcff, size: [0.012, 0.02],
    sky: 0x6f9cff, ground: 0x0a1020, key: 0xdfeaff, rim: 0x2a6bff, light: 'lightning',
  },
  gelo: {
    effect: 'snow', counts: counts(24, 66, 110), colour: 0xffffff, size: [0.03, 0.06],
    sky: 0xa8e6ff, ground: 0x101c26, key: 0xf2fbff, rim: 0x5cc8ff, light: 'twinkle',
  },
  inferno: {
    effect: 'ember', counts: counts(20, 54, 90), colour: 0xffa040, size: [0.03, 0.06],
    sky: 0xff8a50, ground: 0x2a0804, key: 0xffd2a8, rim: 0xff3a10, light: 'lava',
  },
  galaxia: {
    effect: 'star', counts: counts(30, 80, 130), colour: 0xe9ddff, size: [0.03, 0.07],
    sky: 0x9b6bff, ground: 0x0c0820, key: 0xf0e6ff, rim: 0x6b3dff, light: 'nebula',
  },
};

/** A season that this game does not know yet stands under the blossoms. */
export function stageSeason(stage: string | undefined): Passe2SeasonId {
  return isOneOf(stage, keysOf(PASSE2_AMBIENCE)) ? stage : 'sakura';
}
