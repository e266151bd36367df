/**
 * The career's land is kilometres long, and the fog hides all but a few hundred metres of it. Each of its meshes is one
 * draw for the whole career; this draws of each only the stretch around the camera's focus.
 */
import { BufferAttribute, type BufferGeometry, type InstancedMesh, type Mesh, Sphere, type TypedArray } from 'three';
import { clamp } from '@/base/maths';

/** Behind the focus, where the camera is; with a step of the window, and what reaches forward from there. */
const BEHIND_M = 80;
/** The window moves in steps, because each step uploads the instances anew. */
const STEP_M = 24;
/** How far the road may swing to a side meanwhile. */
const SWING_M = 12;
const BUCKET_M = 12;

/** The land between two depths. To each side of `x` it widens by `spread` metres for every metre ahead. */
interface Stretch {
  fromZ: number;
  toZ: number;
  x: number;
  spread: number;
}

/** How many corners of triangles are sorted between two yields. */
const CORNERS_PER_STEP = 60_000;

/** A merged mesh whose triangles are sorted by depth, in buckets from its near end on. */
class MergedStretch {
  constructor(
    private readonly geometry: BufferGeometry,
    private readonly nearZ: number,
    /** Where in the index each bucket starts, and behind the last one the index's end. */
    private readonly starts: Uint32Array,
  ) {}

  draw({ fromZ, toZ }: Stretch): void {
    const last = this.starts.length - 1;
    const first = clamp(Math.floor((this.nearZ - fromZ) / BUCKET_M), 0, last);
    const end = clamp(Math.floor((this.nearZ - toZ) / BUCKET_M) + 1, first, last);
    this.geometry.setDrawRange(this.starts[first], this.starts[end] - this.starts[first]);
  }
}

function* sortTriangles(geometry: BufferGeometry): Generator<void, MergedStretch> {
  const { array: positions, count } = geometry.getAttribute('position');
  const old = geometry.index?.array;
  const corners = old?.length ?? count;
  let [nearZ, farZ] = [Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY];
  for (let at = 2; at < positions.length; at += 3) {
    if (at % (3 * CORNERS_PER_STEP) === 2) yield;
    nearZ = Math.max(nearZ, positions[at]);
    farZ = Math.min(farZ, positions[at]);
  }
  const buckets = Math.floor((nearZ - farZ) / BUCKET_M) + 1;
  const bucketOf = (corner: number) => Math.floor((nearZ - positions[3 * (old ? old[corner] : corner) + 2]) / BUCKET_M);
  const starts = new Uint32Array(buckets + 1);
  for (let corner = 0; corner < corners; corner += 3) {
    if (corner % CORNERS_PER_STEP === 0) yield;
    starts[bucketOf(corner) + 1] += 3;
  }
  for (let bucket = 0; bucket < buckets; bucket++) starts[bucket + 1] += starts[bucket];
  const next = starts.slice();
  const sorted = new Uint32Array(corners);
  for (let corner = 0; corner < corners; corner += 3) {
    if (corner % CORNERS_PER_STEP === 0) yield;
    const bucket = bucketOf(corner);
    for (let i = corner; i < corner + 3; i++) sorted[next[bucket]++] = old ? old[i] : i;
  }
  geometry.setIndex(new BufferAttribute(sorted, 1));
  return new MergedStretch(geometry, nearZ, starts);
}

/** Instances sorted by depth; those that are in sight are copied to the front. */
class InstancedStretch {
  private readonly matrices: Float32Array;
  private readonly colours: Float32Array | null;
  private readonly depths: Float32Array;
  /** How far the largest instance reaches from its place. */
  private readonly reachM: number;

  /** The instances must come in falling order of z. */
  constructor(private readonly mesh: InstancedMesh) {
    this.matrices = mesh.instanceMatrix.array.slice(0, 16 * mesh.count) as Float32Array;
    this.colours = (mesh.instanceColor?.array.slice(0, 3 * mesh.count) ?? null) as Float32Array | null;
    this.depths = Float32Array.from({ length: mesh.count }, (_, i) => this.matrices[16 * i + 14]);
    mesh.geometry.computeBoundingSphere();
    const { center, radius } = mesh.geometry.boundingSphere ?? new Sphere();
    const largest = this.depths.reduce((most, _, i) => Math.max(most, this.scaleOf(i)), 0);
    this.reachM = largest * (center.length() + radius);
  }

  draw({ fromZ, toZ, x, spread }: Stretch): void {
    const { mesh, depths, matrices, colours, reachM } = this;
    const end = countDownTo(depths, toZ);
    let shown = 0;
    for (let i = countDownTo(depths, fromZ); i < end; i++) {
      const sightM = spread * (fromZ - depths[i]) + SWING_M + reachM;
      if (Math.abs(matrices[16 * i + 12] - x) > sightM) continue;
      copyItem(mesh.instanceMatrix.array, shown, matrices, i, 16);
      if (mesh.instanceColor && colours) copyItem(mesh.instanceColor.array, shown, colours, i, 3);
      shown++;
    }
    mesh.count = shown;
    mesh.visible = shown > 0;
    upload(mesh.instanceMatrix, shown);
    if (mesh.instanceColor) upload(mesh.instanceColor, shown);
  }

  private scaleOf(i: number): number {
    const at = 16 * i;
    const { matrices } = this;
    return Math.max(Math.hypot(matrices[at], matrices[at + 2]), matrices[at + 5], matrices[at + 10]);
  }
}

function copyItem(to: TypedArray, toItem: number, from: Float32Array, fromItem: number, size: number): void {
  for (let i = 0; i < size; i++) to[toItem * size + i] = from[fromItem * size + i];
}

function upload(attribute: BufferAttribute, items: number): void {
  if (items === 0) return;
  attribute.clearUpdateRanges();
  attribute.addUpdateRange(0, items * attribute.itemSize);
  attribute.needsUpdate = true;
}

/** How many of the falling numbers are above `z`. */
function countDownTo(depths: Float32Array, z: number): number {
  let low = 0;
  let high = depths.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (depths[middle] > z) low = middle + 1;
    else high = middle;
  }
  return low;
}

export class DepthWindow {
  private readonly merged: MergedStretch[] = [];
  private readonly instanced = new Map<InstancedMesh, InstancedStretch>();
  private readonly shown: Stretch = { fromZ: Number.NaN, toZ: 0, x: 0, spread: 0 };

  *addMerged({ geometry }: Mesh): Generator<void> {
    this.merged.push(yield* sortTriangles(geometry));
    this.shown.fromZ = Number.NaN;
  }

  /** Takes the mesh's instances as they are now. One whose instances have been written anew is added again. */
  addInstanced(mesh: InstancedMesh): void {
    this.instanced.set(mesh, new InstancedStretch(mesh));
    this.shown.fromZ = Number.NaN;
  }

  /** Draws what a camera over this point of the road sees, so far ahead and so wide for every metre ahead. */
  moveTo(x: number, z: number, aheadM: number, spread: number): void {
    const { shown } = this;
    const fromZ = z + BEHIND_M;
    const isSameView = shown.spread === spread && shown.fromZ - shown.toZ === BEHIND_M + aheadM;
    if (isSameView && Math.abs(fromZ - shown.fromZ) < STEP_M) return;
    this.draw(x, fromZ, fromZ - BEHIND_M - aheadM, spread);
  }

  /** Draws everything, until it is moved again. */
  open(): void {
    this.draw(0, Number.MAX_VALUE, -Number.MAX_VALUE, 1);
  }

  private draw(x: number, fromZ: number, toZ: number, spread: number): void {
    this.shown.x = x;
    this.shown.fromZ = fromZ;
    this.shown.toZ = toZ;
    this.shown.spread = spread;
    for (const stretch of this.merged) stretch.draw(this.shown);
    for (const stretch of this.instanced.values()) stretch.draw(this.shown);
  }
}
