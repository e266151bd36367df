/** The unlit, additive look that ribbons, bolts and glitch blocks share, and the index of a band of vertex pairs. */
import { AdditiveBlending, type Color, DoubleSide, MeshBasicMaterial } from 'three';

/** Just above the road and its paint. */
export const TRAIL_FLOOR_Y = 0.028;

/** Without a colour it takes the vertices'. */
export function trailMaterial(colour?: Color): MeshBasicMaterial {
  return new MeshBasicMaterial({
    color: colour ?? 0xffffff,
    vertexColors: !colour,
    transparent: true,
    depthWrite: false,
    blending: AdditiveBlending,
    side: DoubleSide,
    forceSinglePass: true,
    fog: false,
  });
}

/** Two triangles between each pair of vertices and the next, for `pairs` pairs from vertex `base` on. */
export function bandIndex(base: number, pairs: number): number[] {
  const quad = [0, 1, 2, 1, 3, 2];
  return Array.from({ length: pairs - 1 }, (_, pair) => quad.map((corner) => base + 2 * pair + corner)).flat();
}
