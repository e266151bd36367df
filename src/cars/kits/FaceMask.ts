/**
 * A coarse map of what lamps, grilles and vents take up of the nose or the tail. Each triangle marks its whole bounding
 * box, so a part that keeps off the marks keeps a margin as well.
 */
import type { BufferGeometry } from 'three';
import { clamp } from '@/base/maths';
import type { BuildContext } from '@/cars/build/buildContext';
import { elementCount } from '@/cars/geometry/vertexBuffers';

/** The panels that are the body itself, and the arches' lining, which lies hidden behind the whole face. */
// biome-ignore format: one line
const MASK_SKIP_PARTS = new Set(['body', 'hood', 'bumperF', 'bumperR', 'skirts', 'roof', 'twoTone', 'redLine', 'seam', 'liner']);
const GRID = { cellM: 0.015, rows: 87, besideM: 0.1, belowM: 0.02 } as const;
/** An end begins this many wheel radii beyond its axle. */
const END_FROM_RADII = 0.55;

export class FaceMask {
  private readonly x0: number;
  private readonly y0: number;
  private readonly columns: number;
  /** Row by row from the bottom; 1 is taken. */
  private readonly cells: Uint8Array;

  constructor({ spec, measures, parts }: BuildContext, front: boolean) {
    this.x0 = -spec.width / 2 - GRID.besideM;
    this.y0 = spec.clearance - GRID.belowM;
    this.columns = Math.ceil((spec.width + 2 * GRID.besideM) / GRID.cellM);
    this.cells = new Uint8Array(this.columns * GRID.rows);
    const margin = END_FROM_RADII * spec.wheelR;
    const onThisEnd = (z: number) => (front ? z <= measures.frontZ - margin : z >= measures.rearZ + margin);
    for (const [key, geometry] of parts) if (!MASK_SKIP_PARTS.has(key)) this.mark(geometry, onThisEnd);
  }

  busy(x: number, y: number, margin: number): boolean {
    const [from, to] = [this.columnAt(x - margin), this.columnAt(x + margin) + 1];
    for (let row = this.rowAt(y - margin); row <= this.rowAt(y + margin); row++) {
      if (this.cells.subarray(row * this.columns + from, row * this.columns + to).includes(1)) return true;
    }
    return false;
  }

  private columnAt(x: number): number {
    return clamp(Math.floor((x - this.x0) / GRID.cellM), 0, this.columns - 1);
  }

  private rowAt(y: number): number {
    return clamp(Math.floor((y - this.y0) / GRID.cellM), 0, GRID.rows - 1);
  }

  private mark(geometry: BufferGeometry, onThisEnd: (z: number) => boolean): void {
    const { position } = geometry.attributes;
    const vertexAt = (corner: number) => geometry.index?.getX(corner) ?? corner;
    for (let corner = 0, count = elementCount(geometry); corner < count; corner += 3) {
      const [a, b, c] = [vertexAt(corner), vertexAt(corner + 1), vertexAt(corner + 2)];
      if (!onThisEnd((position.getZ(a) + position.getZ(b) + position.getZ(c)) / 3)) continue;
      const xs = [position.getX(a), position.getX(b), position.getX(c)];
      const ys = [position.getY(a), position.getY(b), position.getY(c)];
      const [from, to] = [this.columnAt(Math.min(...xs)), this.columnAt(Math.max(...xs)) + 1];
      for (let row = this.rowAt(Math.min(...ys)), last = this.rowAt(Math.max(...ys)); row <= last; row++) {
        this.cells.fill(1, row * this.columns + from, row * this.columns + to);
      }
    }
  }
}
