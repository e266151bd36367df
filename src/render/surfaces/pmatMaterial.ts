/**
 * Surface character for models that have only vertex colours. Each vertex carries `pmat`: roughness, metalness and a
 * kind (0 paint, 1 brushed metal, 2 wood, 3 rubber or fabric, 4 concrete, 5 glass, 6 paper, 7 plain).
 */
import {
  type BufferGeometry,
  type ColorRepresentation,
  Float32BufferAttribute,
  FrontSide,
  Material,
  MeshStandardMaterial,
  type Side,
} from 'three';
import type { ShaderSource } from '@/render/marks';
import { SURFACE_NOISE } from './surfaceNoise';

export interface SurfaceOptions {
  color?: ColorRepresentation;
  side?: Side;
  /**
   * Off by default, which shades each face flat instead of using the geometry's normals.
   */
  smooth?: boolean;
  /** Materials with the same key share a program, so each `extra` needs a key of its own. */
  key?: string;
  /** Further edits to the shader. */
  extra?(shader: ShaderSource): void;
  envMapIntensity?: number;
}

/**
 * Roughness 0.55, no metalness, kind 0. Its sum is well above the 0.001 under which the shader
 * puts its own fallback in place of a triple.
 */
export const PLAIN_PAINT = [0.55, 0, 0] as const;
/** What model files call the attribute. */
const STORED_NAME = '_mat';

/**
 * Shared by both stages, so the declarations cannot drift apart. The position is the model's own,
 * before any transform, which keeps the pattern fixed to an object as it moves.
 */
const VARYINGS = 'varying vec3 vPmat;\nvarying vec3 vSurfaceAt;';

/**
 * The first four variables stand outside the inner block because later chunks read them. A triple
 * of zeros becomes paint of roughness 0.6, and adding 0.5 before truncating keeps an interpolated
 * kind of 2.999 at 3. The cross product of the position's derivatives gives the face's direction,
 * and the two axes across its largest part become u and v. `px` is how far the position moves in
 * one pixel; times a noise's frequency it tells when to fade. Paint's 9.0 noise starts fading at
 * px = 0.02 (0.18 cells) and is flat from about 0.056 (0.5 cells).
 */
const DETAIL = /* glsl */ `
vec3 surface = vPmat.x + vPmat.y + vPmat.z < 0.001 ? vec3( 0.6, 0.0, 0.0 ) : vPmat;
int surfaceKind = int( surface.z + 0.5 );
float surfaceRough = 1.0;
float surfaceSparkle = 0.0;
{
  vec3 p = vSurfaceAt;
  vec3 facing = abs( cross( dFdx( p ), dFdy( p ) ) );
  vec2 plane = facing.x > max( facing.y, facing.z ) ? p.zy : facing.y > facing.z ? p.xz : p.xy;
  float u = plane.x;
  float v = plane.y;
  float px = max( length( fwidth( p ) ), 0.00001 );
  float shade = 1.0;
  if ( surfaceKind <= 6 ) shade = mix( 0.94, 1.03, surfaceFade( surfaceOctaves( 1.7 * p + 11.0 ), 3.4 * px ) );

  if ( surfaceKind == 0 ) {
    shade *= mix( 0.975, 1.02, surfaceFade( surfaceNoise( 9.0 * p ), 9.0 * px ) );
    surfaceRough = mix( 0.93, 1.07, surfaceFade( surfaceNoise( 23.0 * p ), 23.0 * px ) );
  } else if ( surfaceKind == 1 ) {
    float streaks = surfaceFade( surfaceNoise( vec3( 2.5 * u, 160.0 * v, 0.0 ) ), 160.0 * px );
    float scratches = smoothstep( 0.86, 0.94, surfaceNoise( vec3( 70.0 * u, 3.5 * v + 0.8 * u, 3.0 ) ) )
      * ( 1.0 - smoothstep( 0.004, 0.012, px ) );
    float marks = surfaceFade( surfaceOctaves( 5.0 * p + 3.0 ), 10.0 * px );
    surfaceRough = mix( 0.78, 1.25, streaks ) * mix( 0.92, 1.15, smoothstep( 0.45, 0.8, marks ) ) * ( 1.0 - 0.55 * scratches );
    shade *= mix( 1.03, 0.92, smoothstep( 0.5, 0.85, marks ) );
    surfaceSparkle = 0.18 * scratches;
  } else if ( surfaceKind == 2 ) {
    float rings = 6.0 * surfaceNoise( vec3( 1.2 * plane, 5.0 ) );
    float grain = surfaceFade( 0.7 * surfaceNoise( vec3( 1.5 * u + 0.2 * rings, 34.0 * v + rings, 1.0 ) )
      + 0.3 * surfaceNoise( vec3( 6.0 * u, 90.0 * v, 4.0 ) ), 20.0 * px );
    shade *= mix( 0.86, 1.06, grain ) * mix( 0.93, 1.05, surfaceNoise( vec3( 0.6 * u, 3.0 * v, 9.0 ) ) );
    surfaceRough = mix( 1.06, 0.9, grain );
  } else if ( surfaceKind == 3 ) {
    float weave = surfaceFade( surfaceNoise( 140.0 * p ), 140.0 * px );
    float lint = sin( 420.0 * u ) * sin( 420.0 * v ) * ( 1.0 - smoothstep( 0.1, 0.3, 140.0 * px ) );
    shade *= mix( 0.9, 1.06, weave ) * ( 1.0 + 0.04 * lint );
  } else if ( surfaceKind == 4 ) {
    float grain = surfaceFade( surfaceNoise( 70.0 * p ), 70.0 * px );
    float stains = surfaceFade( surfaceOctaves( 0.8 * p + 21.0 ), 1.6 * px );
    float pores = smoothstep( 0.78, 0.86, surfaceNoise( 35.0 * p + 4.0 ) ) * ( 1.0 - smoothstep( 0.15, 0.4, 35.0 * px ) );
    shade *= mix( 0.88, 1.08, grain ) * mix( 0.84, 1.1, stains ) * ( 1.0 - 0.25 * pores );
    surfaceRough = mix( 0.8, 1.06, stains );
  } else if ( surfaceKind == 5 ) {
    shade = 1.0;
    surfaceSparkle = 0.05;
  } else if ( surfaceKind == 6 ) {
    shade *= mix( 0.9, 1.06, surfaceFade( surfaceNoise( vec3( 90.0 * u, 18.0 * v, 2.0 ) ), 90.0 * px ) );
  }

  // Near-white stands for light and stays clean. Metal keeps more colour, or gold would go dark in the night.
  shade = mix( shade, 1.0, smoothstep( 0.6, 0.85, dot( diffuseColor.rgb, vec3( 0.299, 0.587, 0.114 ) ) ) );
  diffuseColor.rgb *= shade * ( 1.0 + 0.3 * surface.y );
}`;

/** The library sums the environment's light with the rest, so the rest is noted first. */
const BEFORE_ENVIRONMENT = 'vec3 lampRadiance = radiance;\nvec3 lampIrradiance = irradiance;';

/** Concrete takes only real lights, so that a floor stays neutral and dark. */
const ENVIRONMENT = /* glsl */ `
#ifdef USE_ENVMAP
  float surfaceMirror = mix( 0.3, 1.9, saturate( 1.8 * surface.y + ( surfaceKind == 5 ? 0.7 : 0.0 ) ) );
  radiance = mix( lampRadiance, radiance, surfaceMirror * ( surfaceKind == 4 ? 0.15 : 1.0 ) );
  irradiance = mix( lampIrradiance, irradiance, surfaceKind == 4 ? 0.0 : 0.45 );
#endif`;

/** What is added after each of the library's fragment chunks. */
const FRAGMENT_EDITS = {
  common: `${VARYINGS}\n${SURFACE_NOISE}`,
  color_fragment: DETAIL,
  roughnessmap_fragment: 'roughnessFactor = clamp( surface.x * surfaceRough, 0.04, 1.0 );',
  metalnessmap_fragment: 'metalnessFactor = 0.55 * surface.y;',
  emissivemap_fragment: 'totalEmissiveRadiance += diffuseColor.rgb * surfaceSparkle;',
  lights_fragment_begin: BEFORE_ENVIRONMENT,
  lights_fragment_maps: ENVIRONMENT,
  lights_fragment_end:
    'reflectedLight.directSpecular *= surfaceKind == 4 ? 0.08 : surfaceKind == 2 || surfaceKind == 3 ? 0.45 : 1.0;',
} as const;

/**
 * The first entry lands ahead of `main`, where declarations belong, and the second inside it. The
 * geometry has to bring `pmat`, which addPmat sees to.
 */
const VERTEX_EDITS = {
  common: `attribute vec3 pmat;\n${VARYINGS}`,
  begin_vertex: 'vPmat = pmat;\nvSurfaceAt = position;',
} as const;

/**
 * Each include line stays and its edit follows it, so an edit can use what the chunk has just
 * declared or computed. A chunk that the source does not include is passed over without an error,
 * and its edit is then simply absent.
 */
function withEdits(source: string, edits: Readonly<Record<string, string>>): string {
  return source.replace(/#include <(\w+)>/g, (line, chunk: string) =>
    chunk in edits ? `${line}\n${edits[chunk]}` : line,
  );
}

/** For the shader of a physically based material. */
export function pmatPatch(shader: ShaderSource): void {
  // Must run while the includes are still unexpanded, as they are in onBeforeCompile, and once per
  // shader: the include lines survive, so a second run would insert every declaration again.
  shader.vertexShader = withEdits(shader.vertexShader, VERTEX_EDITS);
  shader.fragmentShader = withEdits(shader.fragmentShader, FRAGMENT_EDITS);
}

/**
 * Builds a standard material whose shader is edited just before it compiles. The geometry needs
 * vertex colours as well as `pmat`, because the colour given here only multiplies them; the
 * default white leaves them as they are.
 */
export function pmatMaterial(options: SurfaceOptions = {}): MeshStandardMaterial {
  const { color = 0xffffff, side = FrontSide, smooth = false, key = '', extra, envMapIntensity = 1 } = options;
  const material = new MeshStandardMaterial({ vertexColors: true, flatShading: !smooth, color, side, envMapIntensity });
  material.onBeforeCompile = (shader, engine) => {
    // A function set on the instance hides the one on the prototype, so that one is called by
    // hand; otherwise whatever is installed there for all materials would be skipped here.
    Material.prototype.onBeforeCompile.call(material, shader, engine);
    pmatPatch(shader);
    // Comes last, so it sees the source with the surface edits in it and can build on their
    // variables.
    extra?.(shader);
  };
  // By default the library tells programs apart by the text of onBeforeCompile. That text is the
  // same for every material made here, whatever `extra` it holds, so the key has to carry the
  // difference.
  material.customProgramCacheKey = () => `cv-surface-${key}`;
  return material;
}

/** Gives a geometry the attribute: the one that its file brought, or `triple` all over. */
export function addPmat(geometry: BufferGeometry, triple: readonly [number, number, number] = PLAIN_PAINT): void {
  // The first triple wins, so calling this again on a shared geometry changes nothing.
  if (geometry.hasAttribute('pmat')) return;
  if (geometry.hasAttribute(STORED_NAME)) {
    // The same attribute object gets the new name, with no copy of its data. Removing the old name
    // keeps the geometry from listing it twice.
    geometry.setAttribute('pmat', geometry.getAttribute(STORED_NAME)).deleteAttribute(STORED_NAME);
    return;
  }
  // Sized by the number of vertices, so positions must be set before this is called. A plane of 4
  // vertices gets 12 floats, and `count` is again 4 in the loop.
  const pmat = new Float32BufferAttribute(3 * geometry.getAttribute('position').count, 3);
  for (let vertex = 0; vertex < pmat.count; vertex++) pmat.setXYZ(vertex, ...triple);
  geometry.setAttribute('pmat', pmat);
}
