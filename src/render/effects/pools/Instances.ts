/** An instanced mesh that is filled anew in every frame, and of which only the used part is uploaded and drawn. */
import {
  type BufferGeometry,
  type Color,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedMesh,
  type Material,
  type Matrix4,
} from 'three';
import { markRange } from '@/render/effects/particles';
import { unculled } from './ParticlePool';

export class Instances {
  readonly mesh: InstancedMesh;
  private filled = 0;

  /** Instance colours are part of the shader program, so they are there from the start or never. */
  constructor(geometry: BufferGeometry, material: Material, capacity: number, { tinted = false, order = 0 } = {}) {
    this.mesh = unculled(new InstancedMesh(geometry, material, capacity), order);
    this.mesh.count = 0;
    this.mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    if (!tinted) return;
    this.mesh.instanceColor = new InstancedBufferAttribute(new Float32Array(capacity * 3), 3).setUsage(
      DynamicDrawUsage,
    );
  }

  add(matrix: Matrix4, colour?: Color): void {
    this.mesh.setMatrixAt(this.filled, matrix);
    if (colour) this.mesh.setColorAt(this.filled, colour);
    this.filled++;
  }

  /** Shows what was added since the last call, and answers how many that is. */
  commit(): number {
    const { mesh, filled } = this;
    mesh.count = filled;
    mesh.visible = filled > 0;
    markRange(mesh.instanceMatrix, 0, filled * 16);
    if (mesh.instanceColor) markRange(mesh.instanceColor, 0, filled * 3);
    this.filled = 0;
    return filled;
  }
}

/** A fixed number of records, handed out in turn: when all are in use, the oldest gives way. */
export class Ring<Slot> {
  readonly slots: readonly Slot[];
  private next = 0;

  constructor(capacity: number, make: () => Slot) {
    this.slots = Array.from({ length: capacity }, make);
  }

  take(): Slot {
    const slot = this.slots[this.next];
    this.next = (this.next + 1) % this.slots.length;
    return slot;
  }
}
