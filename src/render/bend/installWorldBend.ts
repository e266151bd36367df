/**
 * Patches the 3D library once, before any material compiles: the world bend itself, and the small changes to fog and
 * lights that ride on the same compile hook.
 */
import { AdditiveBlending, Material, MeshStandardMaterial } from 'three';
import { JOINED_DRAW_PATCHES } from '@/render/batch/joinedDraws';
import { ASPHALT, ASPHALT_PATCHES } from '@/render/surfaces/asphalt';
import { bindDirectLight, DIRECT_LIGHT_PATCHES } from '@/render/surfaces/directLight';
import { RED_LAMP_PATCHES } from '@/render/surfaces/redLamps';
import { SKY_LIGHT_PATCHES } from '@/render/surfaces/skyLight';
import type { ShaderSource } from '../marks';
import { BEND_PATCHES } from './bendShader';
import { CHUNK_END, type ChunkPatch, DIRECT_LIGHT_CALL, patchChunks } from './chunkPatch';
import { bindConfeteProbe, installConfeteProbe } from './confeteProbe';
import { installShowroomPatch, SHOWROOM_UNIFORMS } from './showroomLights';
import { BEND_UNIFORMS, fogUniformOf, uMoonA } from './worldBend';

const FOG_DECLARATIONS = '#include <fog_pars_fragment>';

const THINNED_FOG = /* glsl */ `
#ifdef FOG_FACTOR
  float fogFactor = 1.0 - exp( - fogDensity * fogDensity * uFogKN * uFogKN * vFogDepth * vFogDepth );
#else
  $&
#endif
`;

// The moon is a disc, not a point: on smooth paint a point would shrink to one sparkling pixel.
const BROAD_MOON = /* glsl */ `$1
#ifdef STANDARD
{
  PhysicalMaterial moonlit = material;
  if ( uMoonA > 0.0 ) {
    moonlit.roughness = sqrt( pow2( material.roughness ) + uMoonA );
    #ifdef USE_CLEARCOAT
      moonlit.clearcoatRoughness = sqrt( pow2( material.clearcoatRoughness ) + uMoonA );
    #endif
  }
  ${DIRECT_LIGHT_CALL.replace('material', 'moonlit')}
}
#else
  $2
#endif
`;

// Headlights are two wide lamps: as a point they would burn a white hole into every flat tailgate ahead.
const BROAD_HEADLIGHTS = /* glsl */ `$1
#ifdef STANDARD
{
  PhysicalMaterial headlit = material;
  if ( uMoonA > 0.0 ) headlit.roughness = max( material.roughness, 0.7 );
  ${DIRECT_LIGHT_CALL.replace('material', 'headlit')}
}
#else
  $2
#endif
`;

// The library puts the scene's environment intensity in the place of a material's own; paint and glass need both.
// Without a clear coat they mirror the same sample once more, as the coat would, or black cars would be holes.
// Asphalt has no coat, and mirrors more only where it is smooth, in ruts and puddles: all over, it would be white.
const OWN_REFLECTION = /* glsl */ `
#if defined( STANDARD ) && defined( USE_ENVMAP )
#ifdef ${ASPHALT}
  radiance *= 1.0 + uReflectsMore * ( 1.0 - smoothstep( 0.16, 0.36, roughnessFactor ) );
#else
  radiance *= 1.0 + uReflectsMore;
  #ifdef USE_CLEARCOAT
    clearcoatRadiance *= 1.0 + uReflectsMore;
  #else
    float gloss = max( uReflectsMore, 0.0 ) * ( 1.0 - smoothstep( 0.28, 0.4, material.roughness ) );
    reflectedLight.indirectSpecular += radiance * gloss * F_Schlick( 0.14, 0.6, saturate( dot( geometryNormal, geometryViewDir ) ) );
  #endif
#endif
#endif
`;

/** Each entry stands or falls alone when a library update moves its anchor. */
export const WORLD_PATCHES: Record<string, readonly ChunkPatch[]> = {
  ...BEND_PATCHES,
  fogFactor: [
    {
      chunk: 'fog_fragment',
      anchor: 'float fogFactor = 1.0 - exp( - fogDensity * fogDensity * vFogDepth * vFogDepth );',
      text: THINNED_FOG,
    },
  ],
  moonSpread: [
    { chunk: 'lights_pars_begin', anchor: CHUNK_END, text: '\nuniform float uMoonA;\n' },
    { chunk: 'lights_fragment_begin', anchor: /(getDirectionalLightInfo\(.*?)(RE_Direct\([^;]*;)/s, text: BROAD_MOON },
  ],
  headlightSpread: [
    { chunk: 'lights_fragment_begin', anchor: /(getSpotLightInfo\(.*?)(RE_Direct\([^;]*;)/s, text: BROAD_HEADLIGHTS },
  ],
  ownReflection: [
    { chunk: 'lights_pars_begin', anchor: CHUNK_END, text: '\nuniform float uReflectsMore;\n' },
    { chunk: 'lights_fragment_maps', anchor: CHUNK_END, text: OWN_REFLECTION },
  ],
  asphalt: ASPHALT_PATCHES,
  directLight: DIRECT_LIGHT_PATCHES,
  redLamps: RED_LAMP_PATCHES,
  skyLight: SKY_LIGHT_PATCHES,
  joinedDraws: JOINED_DRAW_PATCHES,
  // The direct-light calls before the sun's section are those of the point and the spot lights.
  lightsOutOfRange: [
    {
      chunk: 'lights_fragment_begin',
      anchor: /RE_Direct\((?=.*SunLight sunLight;)/gs,
      text: 'if ( directLight.visible ) $&',
    },
  ],
};

function ownReflectionOf(material: MeshStandardMaterial) {
  return {
    get value() {
      return material.envMap ? 0 : material.envMapIntensity - 1;
    },
  };
}

/** The hook of every material. One that brings its own calls `Material.prototype.onBeforeCompile` first. */
function bindSharedUniforms(this: Material, shader: ShaderSource): void {
  Object.assign(shader.uniforms, BEND_UNIFORMS, SHOWROOM_UNIFORMS, { uMoonA });
  bindConfeteProbe(shader);
  bindDirectLight(this, shader);
  if (this instanceof MeshStandardMaterial) shader.uniforms.uReflectsMore = ownReflectionOf(this);
  if (!shader.fragmentShader.includes(FOG_DECLARATIONS) || shader.fragmentShader.includes('#define FOG_FACTOR')) return;
  shader.uniforms.uFogKN = fogUniformOf(this);
  shader.fragmentShader = shader.fragmentShader.replace(
    FOG_DECLARATIONS,
    '#define FOG_FACTOR\nuniform float uFogKN;\n$&',
  );
}

/** Added light looks the same in any order, so drawing its back and front faces apart only doubles the calls. */
function drawAdditiveInOnePass(): void {
  const forced = new WeakSet<Material>();
  Object.defineProperty(Material.prototype, 'forceSinglePass', {
    configurable: true,
    get(this: Material) {
      return forced.has(this) || (this.transparent && this.blending === AdditiveBlending && !this.depthWrite);
    },
    set(this: Material, on: boolean) {
      if (on) forced.add(this);
      else forced.delete(this);
    },
  });
}

let installed = false;

export function installWorldBend(): void {
  if (installed) return;
  installed = true;
  for (const patches of Object.values(WORLD_PATCHES)) patchChunks(patches);
  installShowroomPatch();
  installConfeteProbe();
  drawAdditiveInOnePass();
  Material.prototype.onBeforeCompile = bindSharedUniforms;
}
