/**
 * What moves on the cabin's screens, as shader text: speed, revs, gear and nitro come in as four numbers, so that no
 * canvas is ever painted again. Lengths are in screen heights, with the origin at the lower left.
 */
import { ATLAS_CELLS, DISPLAY_ASPECT, type DisplayKind } from './displayCanvases';

/**
 * Assembles the GLSL that `displayMaterial` inserts into a basic material. `displayGlsl` puts the
 * shared helpers first, then a `displayColor` that starts from the painted background and runs the
 * statements of one layer, which add light to `color`. The layers read the local variables
 * declared before them, so those names and their order matter. Numbers from TypeScript pass
 * through `float`, because GLSL ES does not mix an integer literal such as 16 with floats.
 */
const float = (value: number): string => value.toFixed(4);

/**
 * `dispBox` gives 1 inside a rounded box and 0 outside, with an edge about a pixel wide.
 * `dispNumber` rounds its value, counts one to three digits and centres them. For 87 the left cell
 * has unit 10 and gives floor(87.5 / 10) = 8, the right one floor(87.5) mod 10 = 7. Negative
 * values show 0, and above 999 only the last three digits remain.
 */
const BLOCKS = /* glsl */ `
varying vec2 vDispUv;
uniform sampler2D uDispStatic;
uniform sampler2D uDispAtlas;
/** Speed, revs, gear and nitro; then limiter, nitro firing, clock and brightness. */
uniform vec4 uDispVals;
uniform vec4 uDispFlags;

const vec3 DISP_RED = vec3( 3.0, 0.3, 0.25 );

float dispBox( vec2 p, vec2 centre, vec2 halfSize, float corner ) {
  vec2 q = abs( p - centre ) - halfSize + corner;
  float d = length( max( q, 0.0 ) ) + min( max( q.x, q.y ), 0.0 ) - corner;
  float w = length( fwidth( p ) ) * 0.7071;
  return 1.0 - smoothstep( - 0.5 * w, 0.5 * w, d );
}

float dispNumber( vec2 p, float value, vec2 centre, vec2 digitSize ) {
  vec2 perCell = vec2( 1.0 / ${float(ATLAS_CELLS)}, 1.0 ) / digitSize;
  // The place in the atlas jumps from digit to digit, so its derivatives come from the screen's.
  vec2 dx = dFdx( p ) * perCell;
  vec2 dy = dFdy( p ) * perCell;
  float whole = floor( max( value, 0.0 ) + 0.5 );
  float digits = whole >= 100.0 ? 3.0 : whole >= 10.0 ? 2.0 : 1.0;
  vec2 at = ( p - centre ) / digitSize + vec2( 0.5 * digits, 0.5 );
  if ( at.x < 0.0 || at.x >= digits || at.y < 0.0 || at.y > 1.0 ) return 0.0;
  float place = digits - 1.0 - floor( at.x );
  float unit = place > 1.5 ? 100.0 : place > 0.5 ? 10.0 : 1.0;
  // Half a unit more, lest a division that ends just short of a whole number shows the digit before.
  float digit = mod( floor( ( whole + 0.5 ) / unit ), 10.0 );
  return textureGrad( uDispAtlas, vec2( ( digit + fract( at.x ) ) / ${float(ATLAS_CELLS)}, at.y ), dx, dy ).r;
}

vec3 dispRpmColor( float t ) {
  vec3 warm = mix( vec3( 0.75, 0.9, 1.25 ), vec3( 2.2, 1.2, 0.25 ), smoothstep( 0.55, 0.8, t ) );
  return mix( warm, vec3( 3.0, 0.25, 0.2 ), smoothstep( 0.86, 0.9, t ) );
}

/** Blue from the moment to shift, red on the limiter. */
vec3 dispGearColor( vec3 plain, float flash ) {
  return mix( uDispVals.y >= 0.925 ? vec3( 0.6, 1.6, 3.0 ) : plain, DISP_RED, flash );
}
`;

/**
 * `t` runs along the dial from 0 at the lower left to 1 at the lower right; straight up the
 * fraction is 0.375, and 0.375 / 0.75 = 0.5. In the open quarter `t` exceeds 1, and `step` cuts it
 * off. `turnPx` turns a pixel's width into a share of `t`, with a least radius against division by
 * zero. A nitro block lights from its middle on: at 0.5 blocks 0 to 4 are lit, as 5 >= 4.5.
 */
const CLUSTER = /* glsl */ `
  float column = 0.5 * ( aspect - 1.08 );

  vec2 fromDial = p - vec2( 0.5 * aspect, 0.52 );
  float r = length( fromDial );
  float t = fract( ( 3.92699 - atan( fromDial.y, fromDial.x ) ) / 6.28318 ) / 0.75;
  float px = max( length( fwidth( p ) ) * 0.7071, 0.00001 );
  float turnPx = px / ( max( r, 0.1 ) * 4.71239 );
  float ring = smoothstep( 0.37 - px, 0.37 + px, r ) * ( 1.0 - smoothstep( 0.44 - px, 0.44 + px, r ) ) * step( t, 1.0 );
  float filled = 1.0 - smoothstep( uDispVals.y - turnPx, uDispVals.y + turnPx, t );
  color += 1.15 * ring * filled * mix( dispRpmColor( t ), vec3( 3.2, 0.3, 0.25 ), flash );
  float tip = 1.0 - smoothstep( 0.012 - turnPx, 0.012 + turnPx, abs( t - uDispVals.y ) );
  color += 2.5 * ring * tip * step( 0.01, uDispVals.y );

  color += vec3( 2.1, 2.15, 2.3 ) * dispNumber( p, uDispVals.x, vec2( 0.5 * aspect, 0.54 ), vec2( 0.136, 0.22 ) );

  vec2 gearAt = vec2( aspect - 0.5 * column, 0.47 );
  float frame = dispBox( p, gearAt, vec2( 0.17, 0.25 ), 0.04 ) - dispBox( p, gearAt, vec2( 0.162, 0.242 ), 0.035 );
  color += vec3( 0.25, 0.45, 0.7 ) * frame;
  color += dispGearColor( vec3( 2.0, 2.05, 2.2 ), flash ) * dispNumber( p, uDispVals.z, gearAt, vec2( 0.22, 0.36 ) );

  for ( int i = 0; i < 10; i++ ) {
    float block = float( i );
    float cover = dispBox( p, vec2( 0.5 * column, 0.17 + 0.066 * block ), vec2( 0.11, 0.024 ), 0.008 );
    vec3 lit = mix( vec3( 0.2, 1.5, 2.6 ), vec3( 2.2, 0.5, 2.6 ), block / 9.0 );
    if ( uDispFlags.y > 0.5 ) lit *= 1.6 + 0.4 * sin( 18.0 * uDispFlags.z );
    color += cover * ( uDispVals.w * 10.0 >= block + 0.5 ? lit : vec3( 0.025, 0.03, 0.04 ) );
  }
`;

/**
 * The boxes are measured in heights but the fill limits in `vDispUv.x`, a share of the width,
 * hence the divisions by `aspect`. Half nitro ends at 0.84, the middle of the gauge. The rev bar
 * spans 0.06 to 0.94, so half revs fill it to 0.5.
 */
const WHEEL_SCREEN = /* glsl */ `
  color += dispGearColor( vec3( 2.2 ), flash ) * dispNumber( p, uDispVals.z, vec2( 0.5 * aspect, 0.5 ), vec2( 0.34, 0.56 ) );
  color += 1.9 * dispNumber( p, uDispVals.x, vec2( 0.16 * aspect, 0.5 ), vec2( 0.17, 0.28 ) );

  float gauge = dispBox( p, vec2( 0.84 * aspect, 0.5 ), vec2( 0.13, 0.1 ), 0.02 );
  bool hasNitro = vDispUv.x <= 0.84 - 0.13 / aspect + uDispVals.w * 0.26 / aspect;
  color += gauge * ( hasNitro ? vec3( 0.3, 1.6, 2.6 ) * ( 1.0 + 0.6 * uDispFlags.y ) : vec3( 0.03 ) );

  float bar = dispBox( p, vec2( 0.5 * aspect, 0.93 ), vec2( 0.44 * aspect, 0.035 ), 0.01 );
  bool revved = vDispUv.x <= 0.06 + 0.88 * uDispVals.y;
  color += bar * ( revved ? mix( dispRpmColor( vDispUv.x ), DISP_RED, flash ) : vec3( 0.03 ) );
`;

/**
 * Each entry is a run of statements for the body of `displayColor`, not a function. The map only
 * breathes, between 0.966 and 1.15 of its painted colour.
 */
const LAYERS: Readonly<Record<DisplayKind, string>> = {
  cluster: CLUSTER,
  gt: WHEEL_SCREEN,
  center: 'color *= 1.15 * ( 0.92 + 0.08 * sin( 1.7 * uDispFlags.z ) );',
};

/**
 * `pars` must declare the varying exactly as `BLOCKS` does. It carries its own copy of `uv`, as
 * the material sets no `map` for which three.js would pass one on.
 */
export const DISPLAY_VERTEX = { pars: 'varying vec2 vDispUv;', main: 'vDispUv = uv;' } as const;

/** Declares `displayColor`, which answers what the screen shows at this pixel. */
export function displayGlsl(kind: DisplayKind): string {
  // `flash` is 1 in the second half of each seventh of a second, and stays 0 off the limiter.
  // Brightness scales the sum last, so background and live parts dim together.
  return /* glsl */ `${BLOCKS}
vec3 displayColor() {
  float aspect = ${float(DISPLAY_ASPECT[kind])};
  vec2 p = vDispUv * vec2( aspect, 1.0 );
  float flash = uDispFlags.x * step( 0.5, fract( 7.0 * uDispFlags.z ) );
  vec3 color = texture2D( uDispStatic, vDispUv ).rgb;
  ${LAYERS[kind]}
  return 0.62 * uDispFlags.w * color;
}`;
}
