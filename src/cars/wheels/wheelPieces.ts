/**
 * Reduces a right and a left wheel to one geometry for each material, shared by as many of the four wheels as
 * possible, and caches the result so that cars with equal wheels draw the same buffers.
 */
import type { BufferGeometry, Group, Material, Mesh } from 'three';
import { LruMap } from '@/base/collections/LruMap';
import { compactGroup } from '@/cars/geometry/compactGeometry';
import { mergeGroupByMaterial } from '@/cars/geometry/mergeGroup';
import { simplifyGeometry } from '@/cars/geometry/meshSimplifier';
import { dropShared, makeShared } from '@/cars/geometry/sharing/sharedGeometry';
import { mirrorTurn } from './mirrorTurn';
import { type WheelEntry, type WheelPiece, WheelSet } from './WheelSet';
import { buildWheel } from './wheelKit';
import type { WheelOptions } from './wheelOptions';

type WheelDetail = Pick<WheelOptions, 'seg' | 'brakes'>;

const CACHED_ENTRIES = 12;
const WHEEL_SIMPLIFY = { maxErr: 0.0003, normalW: 0.6 } as const;

const entries = new LruMap<string, WheelEntry>(CACHED_ENTRIES, dropEntry);

function dropEntry(entry: WheelEntry): void {
  for (const piece of entry.pieces) dropShared(piece.geo);
}

/** `notFar`: the build was given no far option at all. Only such a build, at its own tier's density, gets fine wheels. */
export function wheelTierOptions(tier: string, density: string | null | undefined, notFar: boolean): WheelDetail {
  if (density === 'micro') return { seg: 'micro', brakes: 'lite' };
  if (notFar && (!density || density === tier)) {
    if (tier === 'high') return {};
    if (tier === 'mid') return { seg: 'mid' };
    if (tier === 'low') return { seg: 'low', brakes: 'lite' };
  }
  return { seg: 'lite', brakes: 'lite' };
}

function sameValues(a: ArrayLike<number> = [], b: ArrayLike<number> = []): boolean {
  if (a.length !== b.length) return false;
  for (let i = 0; i < a.length; i++) if (a[i] !== b[i]) return false;
  return true;
}

function sameGeometry(a: BufferGeometry, b: BufferGeometry): boolean {
  const sameAttribute = (name: string) => sameValues(a.attributes[name]?.array, b.attributes[name]?.array);
  return ['position', 'normal', 'uv'].every(sameAttribute) && sameValues(a.index?.array, b.index?.array);
}

function* meshesByMaterial(wheel: Group): Generator<void, Map<Material, Mesh>> {
  yield;
  const meshes = yield* mergeGroupByMaterial(wheel);
  yield* compactGroup(wheel, 0);
  return meshes;
}

function pieceOf(mesh: Mesh, mat: Material, mode: WheelPiece['mode'], turn: number | null = null): WheelPiece {
  const geo = simplifyGeometry(mesh.geometry, WHEEL_SIMPLIFY);
  geo.computeBoundingSphere();
  return { geo: makeShared(geo), mat, order: mesh.renderOrder, mode, turn };
}

function piecesOf(mat: Material, right: Mesh, left: Mesh | undefined): WheelPiece[] {
  if (!left) return [pieceOf(right, mat, 'R')];
  if (sameGeometry(right.geometry, left.geometry)) return [pieceOf(right, mat, 'all')];
  const turn = mirrorTurn(right.geometry, left.geometry);
  return turn === null ? [pieceOf(right, mat, 'R'), pieceOf(left, mat, 'L')] : [pieceOf(right, mat, 'all', turn)];
}

export function* buildWheelPieces(options: WheelOptions): Generator<void, WheelEntry> {
  const rightWheel = buildWheel(options, 1);
  const leftWheel = buildWheel(options, -1);
  const right = yield* meshesByMaterial(rightWheel);
  const left = yield* meshesByMaterial(leftWheel);
  const pieces: WheelPiece[] = [];
  for (const [mat, mesh] of right) {
    yield;
    pieces.push(...piecesOf(mat, mesh, left.get(mat)));
  }
  for (const [mat, mesh] of left) if (!right.has(mat)) pieces.push(pieceOf(mesh, mat, 'L'));
  return { pieces, calR: rightWheel.userData.caliper ?? null, calL: leftWheel.userData.caliper ?? null };
}

/** A new wheel set over the cached or newly built pieces of these options. */
export function* wheelSetFor(options: WheelOptions, key = JSON.stringify(options)): Generator<void, WheelSet> {
  const cached = entries.get(key);
  if (cached) return new WheelSet(cached);
  const built = yield* buildWheelPieces(options);
  // Builds interleave: another one may have stored the same wheels meanwhile.
  const stored = entries.get(key);
  if (stored) dropEntry(built);
  else entries.set(key, built);
  return new WheelSet(stored ?? built);
}
