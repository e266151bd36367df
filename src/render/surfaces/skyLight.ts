/**
 * The soft light that a surface takes from the whole sky hardly changes along it, so its vertices look it up and not its
 * pixels, of which there are far more. Only a smooth surface with one side has the normal for it there.
 */
import { CHUNK_END, type ChunkPatch } from '@/render/bend/chunkPatch';

/** The side of a reflection map's last level, which the library filters over half the sky. */
export const SOFTEST_TEXELS = 8;

const DECLARATION = /* glsl */ `
#if defined( USE_ENVMAP ) && ! defined( FLAT_SHADED ) && ! defined( DOUBLE_SIDED )
  #define SKY_LIGHT
  varying vec3 vSkyLight;
#endif
`;

const MAP = /* glsl */ `
#ifdef SKY_LIGHT
  uniform samplerCube envMap;
  uniform mat3 envMapRotation;
#endif
`;

const LOOK_UP = /* glsl */ `
#ifdef SKY_LIGHT
  float softest = log2( float( textureSize( envMap, 0 ).x / ${SOFTEST_TEXELS} ) );
  vSkyLight = textureLod( envMap, envMapRotation * transformNormalByInverseViewMatrix( vNormal, viewMatrix ), softest ).rgb;
#endif
`;

const LIT = /* glsl */ `
#ifdef SKY_LIGHT
  irradiance += PI * vSkyLight * envMapIntensity;
#else
  $&
#endif
`;

export const SKY_LIGHT_PATCHES: readonly ChunkPatch[] = [
  { chunk: 'normal_pars_vertex', anchor: CHUNK_END, text: DECLARATION + MAP },
  { chunk: 'normal_vertex', anchor: CHUNK_END, text: LOOK_UP },
  { chunk: 'normal_pars_fragment', anchor: CHUNK_END, text: DECLARATION },
  { chunk: 'lights_fragment_maps', anchor: 'irradiance += getIBLIrradiance( geometryNormal );', text: LIT },
];
