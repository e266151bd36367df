/**
 * Keeps a bright red lamp red. The film curve spills whatever is bright into the other channels, which turns a brake
 * light salmon; dimming the lamp instead would keep it from the glow, and from the eye of the driver behind.
 */
import type { ChunkPatch } from '@/render/bend/chunkPatch';

const RED_LAMP = {
  /** Green and blue as a share of red: below `pure` a light is a red lamp, above `mixed` it is left alone. */
  pure: 0.13,
  mixed: 0.3,
  /** Green over blue by this share of red is orange, as a paint can be, and no lamp. */
  orange: { from: 0.025, full: 0.06 },
  /** Darker reds, such as paint, spill little and are changed less. */
  bright: 0.8,
  /** What is left of the spill: enough for the brightest lamps to look hot. */
  spill: 0.07,
} as const;

const FILM_CURVE = 'vec3 ACESFilmicToneMapping( vec3 color ) {';

const KEEPING_RED = /* glsl */ `
vec3 filmCurve( vec3 color );

${FILM_CURVE}
  vec3 mapped = filmCurve( color );
  vec2 shares = color.gb / max( color.r, 1e-4 );
  float red = 1.0 - smoothstep( ${RED_LAMP.pure}, ${RED_LAMP.mixed}, max( shares.x, shares.y ) );
  red *= 1.0 - smoothstep( ${RED_LAMP.orange.from}, ${RED_LAMP.orange.full}, shares.x - shares.y );
  mapped.gb *= mix( 1.0, ${RED_LAMP.spill}, red * smoothstep( 0.0, ${RED_LAMP.bright}, color.r ) );
  return mapped;
}

vec3 filmCurve( vec3 color ) {`;

export const RED_LAMP_PATCHES: readonly ChunkPatch[] = [
  { chunk: 'tonemapping_pars_fragment', anchor: FILM_CURVE, text: KEEPING_RED },
];
