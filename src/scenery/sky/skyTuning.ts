/** The colours and distances that the parts of the sky agree on, and the generator behind its fixed star field. */
import { Color } from 'three';
import { seededRandom } from '@/base/seededGenerators';
import { isCalm } from '@/shell/a11y/a11yState';
import { FOG_TUNING } from '@/track/tuning';

/** What weather mixes into the fog and the dome. */
export const RAIN_FOG = new Color(0x1c222c);
export const TUNNEL_FOG = new Color(0x2a1a0c);
export const FLASH_COLOR = new Color(0x8c86b8);
export const OVERCAST_SKY = new Color(0x161b24);

/** Metres from the player, who stays at the origin while the world moves past. */
export const SKY_LAYOUT = {
  domeRadius: 0.9 * FOG_TUNING.far,
  starRadius: 0.8 * FOG_TUNING.far,
  brightStarRadius: 0.79 * FOG_TUNING.far,
  moonAt: [-160, 190, -600],
  ground: { radius: 1500, y: -26, sides: 24, color: 0x06080c },
} as const;

/** Brighter than white, so that it blooms. */
export const DEFAULT_MOON = [1.4, 1.45, 1.6] as const;

/** A night without a theme; a theme keeps whatever of this it does not name. */
export const PLAIN_NIGHT = {
  moonScale: 70,
  moonLight: { color: 0xaabbee, intensity: 0.9 },
  stars: 0xc8d6ff,
  brightStars: 0xdfe8ff,
  skyline: [0.42, 0.42, 0.55],
} as const;

export const STARS = { full: { small: 700, bright: 110 }, low: { small: 250, bright: 40 } } as const;
/** The cloud holds more points than are drawn, and a themed night draws only a share, so that its effects stand out. */
export const STAR_SHARES = { capacity: 1.6, themed: 0.35, themedBright: 0.4 } as const;
export const STAR_OPACITY = { small: 0.8, bright: 0.95 } as const;

/** What everything that hangs in the sky has in common: it is beyond the fog, and hides nothing. */
export const IN_THE_SKY = { transparent: true, depthWrite: false, fog: false } as const;

/** Levels arrive every step; a change smaller than this is not worth a repaint. */
export const LEVEL_STEP = 0.004;

const SAME_COLOR_WITHIN = 0.0002;

/** One fixed sequence from the page's start: stars, bright stars, skyline, and then the shooting stars. */
export const skyRandom = seededRandom(1675983377);

export function skyRange(from: number, to: number): number {
  return from + skyRandom() * (to - from);
}

export function sameColor(a: Color, b: Color): boolean {
  return Math.max(Math.abs(a.r - b.r), Math.abs(a.g - b.g), Math.abs(a.b - b.b)) < SAME_COLOR_WITHIN;
}

/** True when nothing in the sky should move or flash. */
export function skyCalm(): boolean {
  if (isCalm()) return true;
  try {
    return matchMedia('(prefers-reduced-motion: reduce)').matches;
  } catch {
    return false;
  }
}
