/**
 * Draws the wet windscreen from inside: drops that the wipers take away and that come back one by one, a film of water,
 * and the blades. A pixel works out for itself how long ago a blade passed it, so no drop is kept anywhere.
 * Points are metres on the glass: across it, and up along it.
 */
export const RAIN_VERTEX = /* glsl */ `
#include <common>
varying vec2 vGlass;

void main() {
  vGlass = uv;
  #include <begin_vertex>
  #include <project_vertex>
}`;

/**
 * A swing out and back is one cycle, eased like a cosine, so the arccosine turns a point's angle
 * into the phase at which the blade is there. Halfway along the arc u is 0.5, which gives 0.25 on
 * the way out and 0.75 on the way back. At uCycles 3.4 the latest passes are 3.25 and 2.75, so the
 * point has been wet for 0.15 of uPeriod, plus uParked. uA0 and uA1 must differ, since their
 * difference divides. Each cell's hash picks its own share of uFill to wait, which staggers the
 * drops; points beyond both blades' reach get NEVER.
 */
export const RAIN_FRAGMENT = /* glsl */ `
#include <common>
uniform float uTime, uDensity, uSpeed;
uniform float uCycles, uPeriod, uParked, uWiping, uAng, uA0, uA1, uFill;
uniform vec2 uPivA, uPivB, uLenA, uLenB;
uniform float uPass;
uniform vec3 uPassC, uAmb;
varying vec2 vGlass;

const float NEVER = 10000.0;

float hash( vec2 q ) {
  return fract( sin( dot( q, vec2( 127.1, 311.7 ) ) ) * 43758.5453 );
}

/** Seconds since a blade went over the point, on its way out or back. */
float sinceBlade( vec2 p, vec2 pivot, vec2 reach ) {
  vec2 d = p - pivot;
  float from = length( d );
  float angle = atan( d.y, d.x );
  if ( from < reach.x || from > reach.y || angle < uA0 - 0.05 || angle > uA1 + 0.05 ) return NEVER;
  float u = clamp( ( angle - uA0 ) / ( uA1 - uA0 ), 0.0, 1.0 );
  float there = acos( 1.0 - 2.0 * u ) / 6.2831853;
  float back = 1.0 - there;
  float last = max( floor( uCycles - there ) + there, floor( uCycles - back ) + back );
  return ( uCycles - last ) * uPeriod + uParked;
}

/** Lays the drop of the point's cell over what is there. */
void addDrop( inout vec4 seen, vec2 p, float layer, float wetFor, vec3 light ) {
  float small = step( 0.5, layer );
  vec2 place = p / mix( 0.04, 0.021, small );
  vec2 cell = floor( place );
  float h = hash( cell + 17.3 * layer );
  float h2 = hash( cell.yx + 3.1 + layer );
  if ( h > uDensity * mix( 0.42, 0.7, small ) || wetFor < h2 * uFill ) return;

  vec2 centre = vec2( 0.15 + 0.7 * hash( cell + 7.7 ), 0.15 + 0.7 * h2 );
  centre.y += fract( uTime * ( 0.5 + h ) + 5.0 * h ) * 0.6 * uSpeed;
  vec2 q = place - cell - centre;
  q.y /= 1.0 + 2.6 * uSpeed;
  float radius = mix( 0.15, 0.13, small ) * ( 0.55 + 0.6 * hash( cell + 1.3 ) );
  float e = length( q ) / radius;
  if ( e > 1.0 ) return;

  float y = q.y / radius;
  float body = 1.0 - smoothstep( 0.82, 1.0, e );
  float edge = smoothstep( 0.55, 0.95, e ) * body;
  // A drop shows the lamps above it upside down.
  float bright = 0.3 * edge * ( 1.0 - smoothstep( - 0.7, 0.2, y ) );
  float dark = 0.32 * edge * smoothstep( - 0.2, 0.7, y );
  float spark = 0.55 * ( 1.0 - smoothstep( 0.0, 0.28, length( q - vec2( - 0.3, 0.35 ) * radius ) / radius ) );
  body *= 0.07;
  float alpha = body + dark + bright + spark;
  vec3 color = ( 0.5 * body + 1.5 * bright + 2.6 * spark ) * light / max( alpha, 0.001 );
  seen = vec4( mix( seen.rgb, color, alpha ), max( seen.a, alpha ) );
}

float toBlade( vec2 p, vec2 pivot, vec2 reach ) {
  vec2 along = vec2( cos( uAng ), sin( uAng ) );
  vec2 d = p - pivot;
  return length( d - along * clamp( dot( d, along ), reach.x, reach.y ) );
}

void main() {
  vec3 light = 3.0 * uAmb + 1.1 * uPass * uPassC + vec3( 0.05, 0.06, 0.08 );
  float wetFor = min( sinceBlade( vGlass, uPivA, uLenA ), sinceBlade( vGlass, uPivB, uLenB ) );
  vec4 seen = vec4( 0.0 );
  addDrop( seen, vGlass, 0.0, wetFor, light );
  addDrop( seen, vGlass, 1.0, wetFor, light );

  if ( seen.a < 0.001 ) seen.rgb = 0.6 * light;
  seen.a = max( seen.a, uDensity * 0.045 * smoothstep( 0.0, uFill, wetFor ) );

  if ( uWiping > 0.5 ) {
    float d = min( toBlade( vGlass, uPivA, uLenA ), toBlade( vGlass, uPivB, uLenB ) );
    float arm = 0.98 * ( 1.0 - smoothstep( 0.008, 0.012, d ) );
    vec3 rubber = vec3( mix( 0.03, 0.008, smoothstep( 0.0, 0.008, d ) ) );
    // What is below counts by its own cover, or the wet light would draw an outline around the blade.
    float under = seen.a * ( 1.0 - arm );
    seen = vec4( ( rubber * arm + seen.rgb * under ) / max( arm + under, 0.001 ), arm + under );
  }
  if ( seen.a < 0.003 ) discard;
  gl_FragColor = seen;
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
}`;
