/** The graphics options: the values that each may take, and what every quality tier sets them to. */
import { isOneOf, keysOf } from '@/base/fields';
import type { QualityTier } from '@/shell/gpuTier';

const OPTION_VALUES = {
  /** Render scale, in percent of the tier's pixel-ratio ceiling. */
  scale: ['50', '65', '75', '85', '100', '150', '200'],
  /** Frame cap; "0" is none. */
  fps: ['30', '60', '0'],
  /** Multisample count. */
  aa: ['0', '2', '4', '8'],
  bloom: ['on', 'off', 'hq', 'lite'],
  /** Speed blur and vignette. */
  grade: ['on', 'off'],
  /** Clear-coat reflections on car paint. */
  reflect: ['on', 'off'],
  /** The light that the player's headlights cast. */
  lights: ['on', 'off'],
  /** Tyre smoke and skid marks. */
  smoke: ['off', 'low', 'full'],
  /** Seasonal decorations. */
  event: ['off', 'low', 'full'],
  /** Colour-cycling paints. */
  anim: ['on', 'off'],
  /** View distance. */
  view: ['near', 'mid', 'far'],
  scenery: ['low', 'full'],
  /** Detail of the car models. */
  cars: ['low', 'mid', 'high'],
  /** Speed streaks. */
  wind: ['on', 'off'],
  /** Screen-space reflections of the wet road. */
  ssr: ['off', 'on', 'hq'],
  /** The cinematic post effect. */
  cine: ['off', 'on'],
  /** Motion blur. */
  mblur: ['off', 'on'],
} as const;

export type GfxKey = keyof typeof OPTION_VALUES;
export type GfxOptions = { -readonly [Key in keyof typeof OPTION_VALUES]: (typeof OPTION_VALUES)[Key][number] };
export const GFX_KEYS = keysOf(OPTION_VALUES);

/** The levels above the high tier. */
export const ULTRA_LEVELS = ['off', 'ultra', 'extreme'] as const;
export type UltraLevel = (typeof ULTRA_LEVELS)[number];

/** Values that only a strong desktop GPU may use. */
const ULTRA_ONLY: { readonly [Key in GfxKey]?: readonly GfxOptions[Key][] } = {
  scale: ['150', '200'],
  aa: ['8'],
  bloom: ['hq'],
  ssr: ['on', 'hq'],
  cine: ['on'],
  mblur: ['on'],
};

const LOW: GfxOptions = {
  scale: '100',
  fps: '0',
  aa: '0',
  bloom: 'off',
  grade: 'off',
  reflect: 'off',
  lights: 'off',
  smoke: 'low',
  event: 'low',
  anim: 'on',
  view: 'near',
  scenery: 'low',
  cars: 'low',
  wind: 'on',
  ssr: 'off',
  cine: 'off',
  mblur: 'off',
};
const MEDIUM: GfxOptions = {
  ...LOW,
  scale: '85',
  bloom: 'lite',
  reflect: 'on',
  lights: 'on',
  smoke: 'full',
  view: 'mid',
  scenery: 'full',
  cars: 'mid',
};
const HIGH: GfxOptions = { ...MEDIUM, scale: '100' };
const ULTRA: GfxOptions = { ...HIGH, aa: '4', bloom: 'on', grade: 'on', event: 'full', cars: 'high' };
const EXTREME: GfxOptions = { ...ULTRA, bloom: 'hq', view: 'far', ssr: 'on', cine: 'on' };
const HIGH_BY_LEVEL = { off: HIGH, ultra: ULTRA, extreme: EXTREME } as const;

/** A fresh copy of a tier's options. The level counts only on the high tier. */
export function gfxPreset(tier: QualityTier, level: UltraLevel = 'off'): GfxOptions {
  if (tier === 'high') return { ...HIGH_BY_LEVEL[level] };
  return { ...(tier === 'medium' ? MEDIUM : LOW) };
}

/** The tier that the renderer draws at: plain high is medium at full scale. */
export function gfxLevelOf(tier: QualityTier, level: UltraLevel): QualityTier {
  return tier === 'high' && level === 'off' ? 'medium' : tier;
}

export function isGfxValueAllowed(key: string, value: unknown, ultraCapable: boolean): boolean {
  if (!isOneOf(key, GFX_KEYS) || !isOneOf<string>(value, OPTION_VALUES[key])) return false;
  return ultraCapable || !isOneOf<string>(value, ULTRA_ONLY[key] ?? []);
}

/** A preset with those of the overrides that the device may use. */
export function withOverrides(
  preset: GfxOptions,
  overrides: Readonly<Record<string, string>>,
  ultraCapable: boolean,
): GfxOptions {
  const allowed = Object.entries(overrides).filter(([key, value]) => isGfxValueAllowed(key, value, ultraCapable));
  return { ...preset, ...Object.fromEntries(allowed) };
}

/** The options in which `options` departs from `preset`. */
export function differingKeys(options: GfxOptions, preset: GfxOptions): GfxKey[] {
  return GFX_KEYS.filter((key) => options[key] !== preset[key]);
}
