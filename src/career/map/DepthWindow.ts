/**
 * The career's land is kilometres long, and the fog hides all but a few hundred metres of it. Each of its meshes is one
 * draw for the whole career; this draws of each only the stretch around the camera's focus.
 */
import { BufferAttribute, type BufferGeometry, type InstancedMesh, type Mesh } from 'three';
import { clamp } from '@/base/maths';

const BEHIND_M = 130;
/** The window moves in steps, because each step uploads the instances anew. */
const STEP_M = 24;
const BUCKET_M = 12;

/** A merged mesh whose triangles are sorted by depth, in buckets from its near end on. */
class MergedStretch {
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
class InstancedStretch {
  private readonly depths: Float32Array;
  private readonly matrices: Float32Array;
  private readonly colours: Float32Array | null;

  /** The instances must come in falling order of z. */
  constructor(private readonly mesh: InstancedMesh) {
    this.matrices = mesh.instanceMatrix.array.slice(0, 16 * mesh.count) as Float32Array;
    this.colours = (mesh.instanceColor?.array.slice(0, 3 * mesh.count) as Float32Array) ?? null;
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
  private readonly merged: MergedStretch[] = [];
  private readonly instanced = new Map<InstancedMesh, InstancedStretch>();
  private shownAt = Number.NaN;
  private aheadM = 0;

  addMerged({ geometry }: Mesh): void {
    this.merged.push(new MergedStretch(geometry));
  }

  /** Takes the mesh's instances as they are now. One whose instances have been written anew is added again. */
  addInstanced(mesh: InstancedMesh): void {
    this.instanced.set(mesh, new InstancedStretch(mesh));
    this.shownAt = Number.NaN;
  }

  /** Draws what lies around this depth, and so far ahead of it. */
  moveTo(z: number, aheadM: number): void {
    if (Math.abs(z - this.shownAt) < STEP_M && aheadM === this.aheadM) return;
    this.shownAt = z;
    this.aheadM = aheadM;
    this.draw(z + BEHIND_M, z - aheadM);
  }

  /** Draws everything, until it is moved again. */
  open(): void {
    this.shownAt = Number.NaN;
    this.draw(Number.MAX_VALUE, -Number.MAX_VALUE);
  }

  private draw(fromZ: number, toZ: number): void {
    for (const stretch of this.merged) stretch.draw(fromZ, toZ);
    for (const stretch of this.instanced.values()) stretch.draw(fromZ, toZ);
  }
}
