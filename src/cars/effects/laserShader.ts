/** How a laser is drawn. Each vertex carries (kind, a, b): the dot's corner for kind 0, else along and across the beam. */
import type { ShaderSource } from '@/render/marks';

/** Written by the paint clock: the time, and 0 while nothing may flicker. */
export const LASER_UNIFORMS = { uLzT: { value: 0 }, uLzAnim: { value: 1 } };

// A dive of one degree would put the far end half a metre under the road, so it keeps the height of a car at rest.
const LEVEL_BEAM = /* glsl */ `$&
vLaser = color.xyz;
if ( vLaser.x > 0.5 ) {
  vec3 upRow = vec3( modelMatrix[ 0 ].y, modelMatrix[ 1 ].y, modelMatrix[ 2 ].y );
  float worldY = dot( upRow, position ) + modelMatrix[ 3 ].y;
  transformed += upRow * vLaser.y * ( position.y - worldY ) / dot( upRow, upRow );
}
`;

/**
 * The dot's four vertices all lie on the lamp, so it has no size until this step spreads them in
 * view space: corners of ±1 times 0.13 make a square 0.26 m wide that always faces the camera. The
 * 1.0 also brings it 0.13 m nearer, in front of the lamp's surface. The leading pattern puts the
 * matched include back, so this runs after the library has computed mvPosition; gl_Position was
 * set there too and has to be computed again.
 */
const FACE_CAMERA = /* glsl */ `$&
if ( vLaser.x < 0.5 ) {
  mvPosition.xyz += 0.13 * vec3( vLaser.yz, 1.0 );
  gl_Position = projectionMatrix * mvPosition;
}
`;

// The functions answer the light's colour in rgb and its intensity in a.
const FUNCTIONS = /* glsl */ `
uniform float uLzT;
uniform float uLzAnim;
uniform float uLzRgb;
uniform float uLzTema;
uniform vec2 uLzW;
varying vec3 vLaser;

float fallOff( float from, float to, float x ) { return 1.0 - smoothstep( from, to, x ); }
float squared( float x ) { return x * x; }
float cellHash( float cell ) { return fract( sin( 12.9898 * floor( cell ) ) * 43758.5453 ); }
float zigzag( float x ) { return abs( fract( x ) - 0.5 ) * 4.0 - 1.0; }

// u runs from 0 at the lamp to 1; at is the place in metres, along and across.
vec4 withPetals( vec4 light, float u, vec2 at, float halfWidth, float time ) {
  float cell = at.x / 0.32 - 1.1 * time;
  float luck = cellHash( cell );
  float turn = 6.2831 * luck + time * ( 1.5 + 2.0 * luck );
  vec2 q = vec2( ( fract( cell ) - 0.5 ) * 0.32, at.y - ( fract( 7.13 * luck ) - 0.5 ) * 1.1 * halfWidth );
  q = mat2( cos( turn ), -sin( turn ), sin( turn ), cos( turn ) ) * q;
  float edge = length( vec2( q.x / 0.03, ( q.y + 8.0 * q.x * q.x ) / 0.018 ) );
  float petal = fallOff( 0.75, 1.0, edge ) * step( luck, 0.55 ) * fallOff( 0.25, 0.7, u );
  return vec4( mix( light.rgb, vec3( 1.0, 0.86, 0.93 ), 0.55 * petal ), 0.85 * light.a + 2.2 * petal );
}

vec4 withAcid( vec4 light, float u, vec2 at, float halfWidth, float time ) {
  float wave = 0.5 + 0.5 * sin( 0.9 * at.x - 4.0 * time );
  float cell = at.x / 0.5 - 2.6 * time;
  float luck = cellHash( cell );
  vec2 q = vec2( ( fract( cell ) - 0.5 ) * 0.5, at.y - ( luck - 0.5 ) * 1.2 * halfWidth );
  float drop = fallOff( 0.01, 0.022, length( q ) ) * step( luck, 0.5 ) * fallOff( 0.2, 0.6, u );
  float pulse = 0.65 + 0.55 * wave * wave * wave;
  return vec4( mix( light.rgb, vec3( 0.85, 1.0, 0.45 ), 0.7 * drop ), light.a * pulse + 2.4 * drop );
}

float lightning( float u, vec2 at, float halfWidth ) {
  float shape = floor( 7.0 * uLzT ) * uLzAnim;
  float swing = 0.62 * zigzag( 0.38 * at.x + fract( sin( 12.9898 * shape ) * 43758.5 ) );
  swing += 0.2 * zigzag( 1.3 * at.x + 0.37 * shape );
  return fallOff( 0.05, 0.16, abs( at.y / halfWidth - swing * smoothstep( 0.0, 0.08, u ) ) );
}

vec4 beamLight( vec3 tint, float u, float across ) {
  float core = fallOff( 0.15, 0.55, abs( across ) );
  float halo = 0.35 * squared( max( 0.0, 1.0 - abs( across ) ) );
  float along = mix( 1.6, 0.6, u ) * smoothstep( 0.0, 0.01, u ) * fallOff( 0.35, 1.0, u );
  float scan = uLzAnim * 0.4 * exp( -squared( ( fract( 0.85 * u - 0.75 * uLzT ) - 0.5 ) * 7.0 ) );
  float shimmer = 1.0 + uLzAnim * 0.07 * sin( 19.0 * uLzT + 37.0 * u );
  vec4 light = vec4( tint, ( core + halo ) * ( along + scan * ( 1.0 - u ) ) * shimmer );
  if ( uLzTema < 0.5 ) return light;

  float halfWidth = mix( uLzW.x, uLzW.y, u );
  vec2 at = vec2( 32.0 * u, across * halfWidth );
  if ( uLzTema < 1.5 ) return withPetals( light, u, at, halfWidth, uLzT * uLzAnim );
  if ( uLzTema < 2.5 ) return withAcid( light, u, at, halfWidth, uLzT * uLzAnim );
  float flicker = mix( 1.0, 0.55 + 0.75 * step( 0.35, fract( 11.0 * uLzT + 2.0 * u ) ), uLzAnim );
  return vec4( tint, ( 2.2 * lightning( u, at, halfWidth ) + 0.35 * halo ) * along * flicker );
}

vec4 dotLight( vec3 tint, float radius ) {
  float intensity = 3.5 * fallOff( 0.12, 0.24, radius ) + 2.2 * squared( max( 0.0, 1.0 - radius ) );
  if ( uLzTema > 2.5 ) intensity *= mix( 1.0, 0.7 + 0.5 * step( 0.4, fract( 9.0 * uLzT ) ), uLzAnim );
  return vec4( tint, intensity );
}

// Secondary colours light two channels, and are dimmed to match the others.
vec3 cyclingHue( float lag ) {
  vec3 hue = clamp( abs( fract( 0.2 * uLzT - lag + vec3( 0.0, 0.6667, 0.3333 ) ) * 6.0 - 3.0 ) - 1.0, 0.0, 1.0 );
  return hue / max( 1.0, 0.75 * ( hue.r + hue.g + hue.b ) );
}
`;

// Alpha is how much of the white lamp behind it the dot blots out; without that it would have no colour.
const SHADE = /* glsl */ `
bool isDot = vLaser.x < 0.5;
float along = clamp( vLaser.y, 0.0, 1.0 );
float radius = length( vLaser.yz );
vec4 light = isDot ? dotLight( diffuse, radius ) : beamLight( diffuse, along, vLaser.z );
diffuseColor.rgb = mix( light.rgb, cyclingHue( isDot ? 0.0 : 0.25 * along ), uLzRgb ) * light.a;
diffuseColor.a = isDot ? fallOff( 0.15, 0.6, radius ) : 0.0;
`;

/**
 * Has to run while the include lines are still unexpanded, as they are in onBeforeCompile. All
 * laser materials answer the same program cache key, so the inserted text must be the same for
 * every laser; what differs between them belongs in uniforms, which the material adds after this
 * call.
 */
export function patchLaserShader(shader: ShaderSource): void {
  // Copies references to the value holders, not the numbers, so one write to uLzT.value or
  // uLzAnim.value reaches every laser. Putting a new holder into LASER_UNIFORMS would leave the
  // shaders already patched on the old one.
  Object.assign(shader.uniforms, LASER_UNIFORMS);
  // The order of the two includes matters: levelling changes transformed, which begin_vertex
  // declares and project_vertex then reads. Adding upRow * d / dot( upRow, upRow ) raises a point
  // by exactly d in the world. A far end modelled at 0.5 m that a dive has taken to -0.1 m is thus
  // lifted by 0.6, a point halfway along by half its own error, and the lamp end not at all.
  shader.vertexShader = `varying vec3 vLaser;\n${shader.vertexShader}`
    .replace('#include <begin_vertex>', LEVEL_BEAM)
    .replace('#include <project_vertex>', FACE_CAMERA);
  // The include is replaced outright, without being put back, because it would multiply the vertex
  // record into the colour as if it were a tint. In the plain theme the middle of the beam at u =
  // 0.2 gets ( 1 + 0.35 ) * 1.4 = 1.89 before scan and shimmer. The light falls to zero at the
  // ribbon's edges and far end, and at radius 1 of the dot, so the outlines of the quads do not
  // show.
  shader.fragmentShader = FUNCTIONS + shader.fragmentShader.replace('#include <color_fragment>', SHADE);
}
