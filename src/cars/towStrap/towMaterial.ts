/** The strap's fabric: it swings in the vertex shader, and the three theme colours draw a moving pattern on it. */
import { DoubleSide, Material, Mesh, MeshStandardMaterial, Vector3 } from 'three';
import { TOW_COLORS, towColor } from '@/cars/look/accessoryCodes';
import { materialMarks } from '@/render/marks';
import { CM, STRAP_WIDTH_M } from './towFit';
import { buildTowGeometry } from './towMesh';

/** Of a colour that glows, and of each theme under its pattern. */
const GLOW = { plain: 1.6, 1: 0.35, 2: 0.9, 3: 0.12 } as const;

/** The patterns of all straps run on one clock. */
export const TOW_PATTERN = { uTowTime: { value: 0 }, uTowCalm: { value: 0 } };

const VERTEX_HEAD = /* glsl */ `
uniform float uTowClock;
uniform vec3 uTowSway; // lift, roll, flutter
attribute vec4 aPivot;
attribute vec2 aStrip;
varying vec2 vStrip;
`;

// At the front the wind presses the loop against the car, so there it only flutters.
const SWAY = /* glsl */ `$&
{
  float end = aPivot.w < 0.0 ? -1.0 : 1.0;
  float weight = abs( aPivot.w );
  float phase = 11.0 * aPivot.x + 3.0 * aPivot.z;
  float flutter = sin( 6.3 * uTowClock + phase ) + 0.45 * sin( 11.7 * uTowClock + 1.7 * phase );
  float swing = weight * ( end > 0.0 ? uTowSway.x + flutter * uTowSway.z : ( 0.6 + 0.4 * flutter ) * uTowSway.z * 0.55 );
  float roll = weight * uTowSway.y;
  vec3 arm = transformed - aPivot.xyz;
  arm.yz = mat2( cos( swing ), -end * sin( swing ), end * sin( swing ), cos( swing ) ) * arm.yz;
  arm.xy = mat2( cos( roll ), sin( roll ), -sin( roll ), cos( roll ) ) * arm.xy;
  transformed = aPivot.xyz + arm;
  vStrip = aStrip;
}
`;

const FRAGMENT_HEAD = /* glsl */ `
uniform float uTowTheme;
uniform float uTowTime;
uniform float uTowCalm;
varying vec2 vStrip;
`;

// s is metres along the fabric, a the share across it. The dark buckle is no fabric, and never glows.
const TOW_THEME_SHADER = /* glsl */ `$&
{
  float fabric = smoothstep( 0.3, 0.6, vColor.r );
  float s = vStrip.x;
  float a = vStrip.y;
  float travel = uTowTime * ( 1.0 - uTowCalm );
  totalEmissiveRadiance *= fabric;
  if ( uTowTheme > 2.5 ) {
    float zigzag = ( abs( fract( 22.0 * s - 2.2 * travel ) - 0.5 ) * 2.0 - 0.5 ) * 0.6;
    float crackle = ( abs( fract( 61.0 * s + 0.37 * floor( 6.0 * travel ) ) - 0.5 ) - 0.25 ) * 0.25;
    float off = abs( a - zigzag - crackle );
    float bolt = fabric * ( 1.0 - smoothstep( 0.04, 0.12, off ) );
    float halo = fabric * ( 1.0 - smoothstep( 0.04, 0.35, off ) );
    float flicker = mix( 0.6 + 0.6 * step( 0.35, fract( 9.0 * uTowTime + 3.0 * s ) ), 1.0, uTowCalm );
    diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.85, 0.95, 1.0 ), 0.85 * bolt );
    totalEmissiveRadiance += vec3( 0.45, 0.85, 1.6 ) * ( 2.2 * bolt + 0.25 * halo ) * flicker;
  } else if ( uTowTheme > 1.5 ) {
    float pulse = 0.55 + 0.45 * sin( 2.6 * uTowTime - 14.0 * s );
    float cells = s / 0.028 + 0.8 * travel;
    float chance = fract( sin( 12.9898 * floor( cells ) ) * 43758.5453 );
    vec2 p = vec2( ( fract( cells ) - 0.5 ) * 0.028, ( a - ( chance - 0.5 ) * 0.5 ) * STRAP_WIDTH );
    float ring = smoothstep( 0.003, 0.0045, length( p ) ) * ( 1.0 - smoothstep( 0.0055, 0.007, length( p ) ) );
    float glint = 1.0 - smoothstep( 0.0009, 0.0018, distance( p, vec2( -0.002, 0.002 ) ) );
    float bubble = fabric * step( chance, 0.6 ) * max( ring, glint );
    diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.92, 1.0, 0.6 ), 0.8 * bubble );
    totalEmissiveRadiance = totalEmissiveRadiance * mix( 1.0, 1.4 * pulse, fabric ) + vec3( 0.85, 1.6, 0.3 ) * bubble;
  } else if ( uTowTheme > 0.5 ) {
    float cell = floor( s / 0.034 );
    vec2 p = vec2( s - ( cell + 0.5 ) * 0.034, ( a - ( mod( cell, 2.0 ) < 0.5 ? 0.18 : -0.18 ) ) * STRAP_WIDTH );
    float reach = 0.0088 * ( 0.55 + 0.45 * abs( cos( 2.5 * ( atan( p.y, p.x ) + 1.3 * cell ) ) ) );
    float petal = fabric * ( 1.0 - smoothstep( 0.8 * reach, reach, length( p ) ) );
    float heart = fabric * ( 1.0 - smoothstep( 0.0015, 0.0025, length( p ) ) );
    diffuseColor.rgb = mix( mix( diffuseColor.rgb, vec3( 1.0, 0.9, 0.95 ), petal ), vec3( 1.0, 0.82, 0.3 ), heart );
    totalEmissiveRadiance += vec3( 1.0, 0.62, 0.82 ) * ( 0.7 + 0.3 * sin( 1.9 * uTowTime + cell ) ) * petal * ( 1.0 - heart );
  }
}
`.replaceAll('STRAP_WIDTH', String(STRAP_WIDTH_M));

export function towUniforms() {
  return { uTowClock: { value: 0 }, uTowSway: { value: new Vector3() }, uTowTheme: { value: 0 } };
}
export type TowUniforms = ReturnType<typeof towUniforms>;

/** One to a car; all share one program. */
export function makeTowMaterial(uniforms: TowUniforms): MeshStandardMaterial {
  const fabric = { vertexColors: true, flatShading: true, side: DoubleSide, roughness: 0.86, metalness: 0 };
  const material = new MeshStandardMaterial({ name: 'towstrap', ...fabric });
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    Object.assign(shader.uniforms, TOW_PATTERN, uniforms);
    shader.vertexShader = VERTEX_HEAD + shader.vertexShader.replace('#include <begin_vertex>', SWAY);
    shader.fragmentShader =
      FRAGMENT_HEAD + shader.fragmentShader.replace('#include <emissivemap_fragment>', TOW_THEME_SHADER);
  };
  material.customProgramCacheKey = () => 'towstrap';
  materialMarks(material).noBatch = true;
  return material;
}

/** Answers whether the colour cycles. */
export function colorTowStrap(material: MeshStandardMaterial, { uTowTheme }: TowUniforms, code: string): boolean {
  const { hex, glow, theme, rgb = false } = towColor(code) ?? TOW_COLORS[0];
  material.color.setHex(hex);
  material.emissive.setHex(glow ? hex : 0x000000);
  material.emissiveIntensity = GLOW[theme ?? 'plain'];
  uTowTheme.value = theme ?? 0;
  return rgb;
}

/** A stub of a strap, for compiling the program. */
export function towWarmMesh(): Mesh {
  const stub = { x: 0, y: 0, z: 0, o: 1, len: 2 * CM, surf: [0, 0, 0, 0] };
  return new Mesh(buildTowGeometry([stub], true), makeTowMaterial(towUniforms()));
}
