/**
 * Asphalt fills half of the picture at a slant, where reading a texture is dearest. So one texture holds all that is
 * known of it: its slopes in red and green, its roughness in blue, and its grey in alpha.
 */
import { CHUNK_END, type ChunkPatch } from '@/render/bend/chunkPatch';
import type { RoadMaps } from '@/render/textures/roadMaps';

/** The define that marks a material whose `map` and `normalMap` are such a texture. */
export const ASPHALT = 'ASPHALT';

/** By how much its blue is brighter than its red and green, as the screen counts. */
const BLUE_TINT = 3 / 255;

export function asphaltTexels([colour, roughness, normal]: RoadMaps): Uint8Array {
  const texels = normal.slice();
  for (let at = 0; at < texels.length; at += 4) {
    texels[at + 2] = roughness[at];
    texels[at + 3] = colour[at];
  }
  return texels;
}

const UNPACK = /* glsl */ `
#ifdef ${ASPHALT}
  vec4 surface = sampledDiffuseColor;
  sampledDiffuseColor = sRGBTransferEOTF( vec4( surface.aa, surface.a + ${BLUE_TINT}, 1.0 ) );
#endif
$&
`;

const ROUGHNESS = /* glsl */ `
#ifdef ${ASPHALT}
  roughnessFactor *= surface.b;
#endif
`;

// The library works out the third coordinate of a packed normal.
const NORMAL = /* glsl */ `
#ifdef ${ASPHALT}
  #define USE_PACKED_NORMALMAP
  vec3 mapN = surface.rgb * 2.0 - 1.0;
#else
  $&
#endif
`;

export const ASPHALT_PATCHES: readonly ChunkPatch[] = [
  { chunk: 'map_fragment', anchor: 'diffuseColor *= sampledDiffuseColor;', text: UNPACK },
  { chunk: 'roughnessmap_fragment', anchor: CHUNK_END, text: ROUGHNESS },
  {
    chunk: 'normal_fragment_maps',
    anchor: 'vec3 mapN = texture2D( normalMap, vNormalMapUv ).xyz * 2.0 - 1.0;',
    text: NORMAL,
  },
];
