/** Edits of the 3D library's shared shader text, written as data so that a test can prove every anchor still exists. */
import { ShaderChunk, ShaderLib } from 'three';

export interface ChunkPatch {
  /** A shader chunk, or the vertex stage of sprites, which has no chunk of its own. */
  chunk: keyof typeof ShaderChunk | 'sprite';
  anchor: string | RegExp;
  /** What replaces the anchor; `$&` stands for the anchor itself. */
  text: string;
}

/** The anchor of a patch that appends to its chunk. */
export const CHUNK_END = /$/;

function sourceOf({ chunk }: ChunkPatch): string {
  return chunk === 'sprite' ? ShaderLib.sprite.vertexShader : ShaderChunk[chunk];
}

export function anchorFound(patch: ChunkPatch): boolean {
  const { anchor } = patch;
  return typeof anchor === 'string' ? sourceOf(patch).includes(anchor) : sourceOf(patch).search(anchor) >= 0;
}

/** Applies edits that depend on each other: all of them, or none when an anchor is missing. */
export function patchChunks(patches: readonly ChunkPatch[]): boolean {
  if (!patches.every(anchorFound)) return false;
  for (const patch of patches) {
    const source = sourceOf(patch).replace(patch.anchor, patch.text);
    if (patch.chunk === 'sprite') ShaderLib.sprite.vertexShader = source;
    else ShaderChunk[patch.chunk] = source;
  }
  return true;
}

/** The call by which the library adds one direct light to a fragment. */
export const DIRECT_LIGHT_CALL =
  'RE_Direct( directLight, geometryPosition, geometryNormal, geometryViewDir, geometryClearcoatNormal, material, reflectedLight );';
