/**
 * Reference counts for geometries that several cars draw, so that a cache can evict one while a car still shows it.
 * A registered geometry's `dispose` means "one user fewer"; its memory goes when its owner has let go as well.
 */
import type { BufferGeometry } from 'three';

interface Sharing {
  refs: number;
  /** The owner (a cache) has let go. */
  dropped: boolean;
  /** The geometry's own release. */
  free: () => void;
}

const sharings = new WeakMap<BufferGeometry, Sharing>();

function freeWhenUnused(sharing: Sharing): void {
  if (sharing.dropped && sharing.refs === 0) sharing.free();
}

export function makeShared<G extends BufferGeometry>(geometry: G): G {
  if (sharings.has(geometry)) return geometry;
  const sharing: Sharing = { refs: 0, dropped: false, free: geometry.dispose.bind(geometry) };
  sharings.set(geometry, sharing);
  geometry.dispose = () => {
    sharing.refs = Math.max(0, sharing.refs - 1);
    freeWhenUnused(sharing);
  };
  return geometry;
}

/** Counts one more user, who gives the reference back by calling `dispose`. */
export function addSharedRef<G extends BufferGeometry>(geometry: G): G {
  const sharing = sharings.get(geometry);
  if (sharing) sharing.refs++;
  return geometry;
}

/** The owner lets go: the geometry is freed now, or when its last user is. */
export function dropShared(geometry: BufferGeometry): void {
  const sharing = sharings.get(geometry);
  if (!sharing) return;
  sharing.dropped = true;
  freeWhenUnused(sharing);
}

export function isShared(geometry: BufferGeometry): boolean {
  return sharings.has(geometry);
}
