/**
 * The career's land is kilometres long, and the fog hides all but a few hundred metres of it. Each of its meshes is one
 * draw for the whole career; this draws of each only the stretch around the camera's focus.
 */
import { BufferAttribute, type BufferGeometry, type InstancedMesh, type Mesh } from 'three';
import { clamp } from '@/base/maths';

/** Toward the first phase and toward the last. Beyond these the fog, or the picture's edge, hides everything. */
const REACH = { behindM: 130, aheadM: 400 } as const;
/** The window moves in steps, because each step uploads the instances anew. */
const STEP_M = 24;
const BUCKET_M = 12;

/** Something that lies along the road and can draw a part of itself. */
interface Stretch {
  draw(fromZ: number, toZ: number): void;
}

/** A merged mesh whose triangles are sorted by depth, in buckets from its near end on. */
class MergedStretch implements Stretch {
  private readonly nearZ: number;
  /** Where in the index each bucket starts, and behind the last one the index's end. */
  private readonly starts: Uint32Array;

  constructor(private readonly geometry: BufferGeometry) {
    const position = geometry.getAttribute('position');
    const old = geometry.index;
    const corners = old ? old.count : position.count;
    const vertexAt = (corner: number) => (old ? old.getX(corner) : corner);
    let [nearZ, farZ] = [Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY];
    for (let vertex = 0; vertex < position.count; vertex++) {
      nearZ = Math.max(nearZ, position.getZ(vertex));
      farZ = Math.min(farZ, position.getZ(vertex));
    }
    this.nearZ = nearZ;
    const buckets = Math.floor((nearZ - farZ) / BUCKET_M) + 1;
    const bucketOf = (corner: number) => Math.floor((nearZ - position.getZ(vertexAt(corner))) / BUCKET_M);
    this.starts = new Uint32Array(buckets + 1);
    for (let corner = 0; corner < corners; corner += 3) this.starts[bucketOf(corner) + 1] += 3;
    for (let bucket = 0; bucket < buckets; bucket++) this.starts[bucket + 1] += this.starts[bucket];
    const next = this.starts.slice();
    const sorted = new Uint32Array(corners);
    for (let corner = 0; corner < corners; corner += 3) {
      const bucket = bucketOf(corner);
      for (let i = 0; i < 3; i++) sorted[next[bucket]++] = vertexAt(corner + i);
    }
    geometry.setIndex(new BufferAttribute(sorted, 1));
  }

  draw(fromZ: number, toZ: number): void {
    const last = this.starts.length - 1;
    const first = clamp(Math.floor((this.nearZ - fromZ) / BUCKET_M), 0, last);
    const end = clamp(Math.floor((this.nearZ - toZ) / BUCKET_M) + 1, first, last);
    this.geometry.setDrawRange(this.starts[first], this.starts[end] - this.starts[first]);
  }
}

/** Instances sorted by depth; those of the window are copied to the front. */
class InstancedStretch implements Stretch {
  private readonly depths: Float32Array;
  private readonly matrices: Float32Array;
  private readonly colours: Float32Array | null;

  /** The instances must come in falling order of z. */
  constructor(private readonly mesh: InstancedMesh) {
    this.matrices = mesh.instanceMatrix.array.slice() as Float32Array;
    this.colours = (mesh.instanceColor?.array.slice() as Float32Array) ?? null;
    this.depths = Float32Array.from({ length: mesh.count }, (_, i) => this.matrices[16 * i + 14]);
  }

  draw(fromZ: number, toZ: number): void {
    const { mesh, depths, matrices, colours } = this;
    const first = countDownTo(depths, fromZ);
    const end = countDownTo(depths, toZ);
    mesh.count = end - first;
    mesh.visible = mesh.count > 0;
    copyFront(mesh.instanceMatrix, matrices, first, end, 16);
    if (mesh.instanceColor && colours) copyFront(mesh.instanceColor, colours, first, end, 3);
  }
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

function copyFront(attribute: BufferAttribute, all: Float32Array, first: number, end: number, size: number): void {
  if (end <= first) return;
  (attribute.array as Float32Array).set(all.subarray(first * size, end * size));
  attribute.clearUpdateRanges();
  attribute.addUpdateRange(0, (end - first) * size);
  attribute.needsUpdate = true;
}

export class DepthWindow {
  private readonly stretches: Stretch[] = [];
  private shownAt = Number.NaN;

  addMerged({ geometry }: Mesh): void {
    this.stretches.push(new MergedStretch(geometry));
  }

  addInstanced(mesh: InstancedMesh): void {
    this.stretches.push(new InstancedStretch(mesh));
  }

  /** Draws what lies around this depth. */
  moveTo(z: number): void {
    if (Math.abs(z - this.shownAt) < STEP_M) return;
    this.shownAt = z;
    for (const stretch of this.stretches) stretch.draw(z + REACH.behindM, z - REACH.aheadM);
  }

  /** Draws everything, until it is moved again. */
  open(): void {
    this.shownAt = Number.NaN;
    for (const stretch of this.stretches) stretch.draw(Number.MAX_VALUE, -Number.MAX_VALUE);
  }
}
