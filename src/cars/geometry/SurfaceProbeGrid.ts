/**
 * Tells part builders where a surface is. The triangles are bucketed into a grid across one axis, so that a ray
 * along that axis tests only the few of one cell.
 */
import type { BufferGeometry, TypedArray } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { clamp } from '@/base/maths';

export type Axis = 'x' | 'y' | 'z';

/** So many triangles can be numbered in half the memory; a phone keeps up to a dozen bodies, with two grids each. */
const SHORT_NUMBERS = 2 ** 16;
const GRID = { cellM: 0.04, maxCells: 160, verticesPerStep: 16000, trianglesPerStep: 4000 } as const;

/** For rays along each axis: which components are the grid's u and v, and which is the depth w. */
const ROLES = { x: [2, 1, 0], y: [0, 2, 1], z: [0, 1, 2] } as const;

export class SurfaceProbeGrid {
  /** The surface's own arrays: the grid holds as long as the geometry is left unchanged. */
  private readonly pos: TypedArray;
  private readonly idx: TypedArray | null;
  private readonly u: number;
  private readonly v: number;
  private readonly w: number;
  /** Origin, cell size and cell counts. */
  private u0 = 0;
  private v0 = 0;
  private cu = 1;
  private cv = 1;
  private nu = 1;
  private nv = 1;
  /** Where each cell's triangles begin in `cellTris`, with one closing entry. */
  private start = new Int32Array(2);
  private cellTris: Uint16Array | Uint32Array = new Uint16Array(0);

  constructor(geometry: BufferGeometry, axis: Axis, deferred = false) {
    this.pos = geometry.attributes.position.array;
    this.idx = geometry.index?.array ?? null;
    [this.u, this.v, this.w] = ROLES[axis];
    if (!deferred) runSync(this.fill());
  }

  static *build(geometry: BufferGeometry, axis: Axis): Generator<void, SurfaceProbeGrid> {
    const grid = new SurfaceProbeGrid(geometry, axis, true);
    yield* grid.fill();
    return grid;
  }

  /** The depth of the first surface on the ray through (u, v) that leaves `origin` in `direction` (±1), if any. */
  hit(u: number, v: number, origin: number, direction: number): number | null {
    const beyondU = u < this.u0 || u > this.u0 + this.cu * this.nu + 1e-9;
    if (beyondU || v < this.v0 || v > this.v0 + this.cv * this.nv + 1e-9) return null;
    const cell = this.cellV(v) * this.nu + this.cellU(u);
    let nearest = Infinity;
    for (let entry = this.start[cell]; entry < this.start[cell + 1]; entry++) {
      const distance = (this.depthIn(this.cellTris[entry], u, v) - origin) * direction;
      if (distance >= 0 && distance < nearest) nearest = distance;
    }
    return nearest === Infinity ? null : origin + nearest * direction;
  }

  /** NaN where the triangle does not cover (u, v) or is seen edge-on. */
  private depthIn(triangle: number, u: number, v: number): number {
    const { pos, w } = this;
    const a = 3 * this.vert(triangle, 0);
    const b = 3 * this.vert(triangle, 1);
    const c = 3 * this.vert(triangle, 2);
    const bu = pos[b + this.u] - pos[a + this.u];
    const bv = pos[b + this.v] - pos[a + this.v];
    const cu = pos[c + this.u] - pos[a + this.u];
    const cv = pos[c + this.v] - pos[a + this.v];
    const area = bu * cv - cu * bv;
    if (area === 0) return NaN;
    const pu = u - pos[a + this.u];
    const pv = v - pos[a + this.v];
    const towardsB = (pu * cv - cu * pv) / area;
    const towardsC = (bu * pv - pu * bv) / area;
    // The centre line runs exactly along edges; rounding must not let a ray slip between two triangles there.
    if (towardsB < -1e-9 || towardsC < -1e-9 || towardsB + towardsC > 1 + 1e-9) return NaN;
    return pos[a + w] + towardsB * (pos[b + w] - pos[a + w]) + towardsC * (pos[c + w] - pos[a + w]);
  }

  private triCount(): number {
    return this.idx ? this.idx.length / 3 : this.pos.length / 9;
  }

  private vert(triangle: number, corner: number): number {
    return this.idx ? this.idx[3 * triangle + corner] : 3 * triangle + corner;
  }

  private cellU(u: number): number {
    return clamp(Math.floor((u - this.u0) / this.cu), 0, this.nu - 1);
  }

  private cellV(v: number): number {
    return clamp(Math.floor((v - this.v0) / this.cv), 0, this.nv - 1);
  }

  private *fill(): Generator<void, void> {
    yield* this.layOut();
    const start = new Int32Array(this.nu * this.nv + 1);
    yield* this.visitCells((cell) => start[cell + 1]++);
    for (let cell = 1; cell < start.length; cell++) start[cell] += start[cell - 1];
    yield;
    const entries = start[start.length - 1];
    const cellTris = this.triCount() > SHORT_NUMBERS ? new Uint32Array(entries) : new Uint16Array(entries);
    const free = start.slice();
    yield* this.visitCells((cell, triangle) => {
      cellTris[free[cell]++] = triangle;
    });
    this.start = start;
    this.cellTris = cellTris;
  }

  private *layOut(): Generator<void, void> {
    const { pos } = this;
    if (pos.length === 0) return;
    let [uMin, uMax, vMin, vMax] = [Infinity, -Infinity, Infinity, -Infinity];
    for (let at = 0; at < pos.length; at += 3) {
      uMin = Math.min(uMin, pos[at + this.u]);
      uMax = Math.max(uMax, pos[at + this.u]);
      vMin = Math.min(vMin, pos[at + this.v]);
      vMax = Math.max(vMax, pos[at + this.v]);
      if ((at / 3 + 1) % GRID.verticesPerStep === 0) yield;
    }
    this.u0 = uMin;
    this.v0 = vMin;
    this.nu = clamp(Math.ceil((uMax - uMin) / GRID.cellM), 1, GRID.maxCells);
    this.nv = clamp(Math.ceil((vMax - vMin) / GRID.cellM), 1, GRID.maxCells);
    this.cu = Math.max(1e-6, (uMax - uMin) / this.nu);
    this.cv = Math.max(1e-6, (vMax - vMin) / this.nv);
  }

  /** Calls `visit` for every cell that a triangle's bounding box touches. */
  private *visitCells(visit: (cell: number, triangle: number) => void): Generator<void, void> {
    const { pos, u, v } = this;
    for (let triangle = 0, count = this.triCount(); triangle < count; triangle++) {
      const a = 3 * this.vert(triangle, 0);
      const b = 3 * this.vert(triangle, 1);
      const c = 3 * this.vert(triangle, 2);
      const firstColumn = this.cellU(Math.min(pos[a + u], pos[b + u], pos[c + u]));
      const lastColumn = this.cellU(Math.max(pos[a + u], pos[b + u], pos[c + u]));
      const lastRow = this.cellV(Math.max(pos[a + v], pos[b + v], pos[c + v]));
      for (let row = this.cellV(Math.min(pos[a + v], pos[b + v], pos[c + v])); row <= lastRow; row++) {
        for (let column = firstColumn; column <= lastColumn; column++) visit(row * this.nu + column, triangle);
      }
      if ((triangle + 1) % GRID.trianglesPerStep === 0) yield;
    }
  }
}
