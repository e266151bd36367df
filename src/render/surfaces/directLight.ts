/**
 * Makes light look the same with and without the post chain. Drawing straight to the canvas, the library tone-maps each
 * fragment first and only then fogs and blends it, which leaves fog paler than the sky and glows faint and colourless.
 */
import { AdditiveBlending, type Material } from 'three';
import { clamp } from '@/base/maths';
import type { ChunkPatch } from '@/render/bend/chunkPatch';
import type { ShaderSource } from '@/render/marks';

/** A glow cannot read what lies under it, so it is tone-mapped as if over asphalt of this brightness. */
const BACKDROP = 0.022;
/** Sodium light is grey at less than this. The picture's own saturation counts toward it. */
const GLOW_SATURATION = 1.5;

const uGlowSaturation = { value: GLOW_SATURATION };

const TONE_MAPPING_STEP = '#include <tonemapping_fragment>';

// The fog's colour arrives encoded for the screen.
const FOG_FIRST = /* glsl */ `
#if defined( USE_FOG ) && defined( FOG_FACTOR )
{
  vec3 linearFog = sRGBTransferEOTF( vec4( fogColor, 1.0 ) ).rgb;
  vec3 fogColor = uAddsLight ? vec3( 0.0 ) : linearFog;
  #include <fog_fragment>
}
#define FOGGED
#endif
`;

// What the glow adds to the picture, split into colour and alpha again so that a transparent canvas stays transparent.
const ADDED_LIGHT = /* glsl */ `
#ifdef DIRECT_LIGHT
${FOG_FIRST}
if ( uAddsLight ) {
  vec3 backdrop = vec3( ${BACKDROP} );
  vec3 lit = toneMapping( backdrop + gl_FragColor.rgb * gl_FragColor.a );
  vec3 added = max( linearToOutputTexel( vec4( lit, 1.0 ) ) - linearToOutputTexel( vec4( toneMapping( backdrop ), 1.0 ) ), 0.0 ).rgb;
  float strongest = max( max( added.r, added.g ), max( added.b, 1e-4 ) );
  vec3 hue = pow( added / strongest, vec3( uGlowSaturation ) );
  gl_FragColor = vec4( sRGBTransferEOTF( vec4( hue, 1.0 ) ).rgb, strongest );
} else
#endif
$&
`;

export const DIRECT_LIGHT_PATCHES: readonly ChunkPatch[] = [
  { chunk: 'tonemapping_fragment', anchor: 'gl_FragColor.rgb = toneMapping( gl_FragColor.rgb );', text: ADDED_LIGHT },
  { chunk: 'fog_fragment', anchor: '#ifdef USE_FOG', text: '#if defined( USE_FOG ) && ! defined( FOGGED )' },
];

// Surfaces that are opaque add no light, and their compiler leaves out all that glows need.
const DECLARATIONS = /* glsl */ `
#define DIRECT_LIGHT
#ifdef OPAQUE
  const bool uAddsLight = false;
#else
  uniform bool uAddsLight;
#endif
uniform float uGlowSaturation;
`;

/** `saturation` is what the whole picture gets afterwards: glows are given only what that leaves them short of. */
export function setPictureSaturation(saturation: number): void {
  uGlowSaturation.value = clamp(GLOW_SATURATION / saturation, 1, GLOW_SATURATION);
}

/** A uniform, not a define: materials that differ only in their blending share a program. */
export function bindDirectLight(material: Material, shader: ShaderSource): void {
  if (!shader.fragmentShader.includes(TONE_MAPPING_STEP) || shader.fragmentShader.includes('uAddsLight')) return;
  shader.uniforms.uAddsLight = {
    get value() {
      return material.blending === AdditiveBlending;
    },
  };
  shader.uniforms.uGlowSaturation = uGlowSaturation;
  shader.fragmentShader = DECLARATIONS + shader.fragmentShader;
}
