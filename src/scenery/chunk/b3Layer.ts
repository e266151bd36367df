/** Names the layers of a chunk that are later sheared to fit its shoulders and its altitude. */

/**
 * `r` rides with the road; `a` keeps its height in the world, as water does; `p` climbs a little less than the road;
 * `o` arches over the length of a descent.
 */
export type LayerCode = 'r' | 'a' | 'p' | 'o';

/** The name of a layer; the centre layer that rides with the road is the builder's fixed one. */
export function b3Layer(side: number, code: LayerCode): string {
  if (side === 0) return code === 'r' ? '' : `b3C${code}`;
  return `b3${side < 0 ? 'L' : 'R'}${code}`;
}
