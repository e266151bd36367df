/**
 * The points that one split works on, as rows of a flat array: there are tens of thousands, and as many objects would
 * keep a slow phone busy with memory alone. A row holds x, y, z, nx, ny, nz, and then the value of every field.
 */
import { lerp } from '@/base/maths';
import type { SurfaceField, SurfacePoint } from '@/cars/body/panelSplitter';

/** A point, named by where its row begins. */
export type Vertex = number;

/** Where in a row a point's place on each axis stands; its normal's component stands three further on. */
export const COLUMN = { x: 0, y: 1, z: 2 } as const;
/** Where in a row the first field's value stands. */
export const FIRST_SLOT = 6;

export class PointTable {
  rows: Float64Array;
  /** Where the next row begins. Setting it back gives up all points from there on. */
  end = 0;
  private readonly width: number;
  /** The one record in which fields are shown their points. */
  private readonly shown: SurfacePoint = { x: NaN, y: NaN, z: NaN, nx: NaN, ny: NaN, nz: NaN };

  constructor(
    private readonly fields: readonly SurfaceField[],
    expected: number,
  ) {
    this.width = FIRST_SLOT + fields.length;
    this.rows = new Float64Array(this.width * expected);
  }

  /** A point whose fields are not worked out yet. */
  add(x: number, y: number, z: number, nx: number, ny: number, nz: number): Vertex {
    const vertex = this.end;
    this.end += this.width;
    if (this.end > this.rows.length) {
      const { rows } = this;
      this.rows = new Float64Array(2 * this.end);
      this.rows.set(rows);
    }
    const { rows } = this;
    rows[vertex] = x;
    rows[vertex + 1] = y;
    rows[vertex + 2] = z;
    rows[vertex + 3] = nx;
    rows[vertex + 4] = ny;
    rows[vertex + 5] = nz;
    return vertex;
  }

  /** The point `t` of the way from a to b. */
  addBetween(a: Vertex, b: Vertex, t: number): Vertex {
    const { rows } = this;
    const nx = lerp(rows[a + 3], rows[b + 3], t);
    const ny = lerp(rows[a + 4], rows[b + 4], t);
    const nz = lerp(rows[a + 5], rows[b + 5], t);
    const length = Math.sqrt(nx * nx + ny * ny + nz * nz) || 1;
    return this.add(
      lerp(rows[a], rows[b], t),
      lerp(rows[a + 1], rows[b + 1], t),
      lerp(rows[a + 2], rows[b + 2], t),
      nx / length,
      ny / length,
      nz / length,
    );
  }

  /** Works out every field at the point. */
  evaluate(vertex: Vertex): void {
    const { rows, fields } = this;
    const point = this.show(vertex);
    for (let i = 0; i < fields.length; i++) rows[vertex + FIRST_SLOT + i] = fields[i](point);
  }

  /** The point as fields expect it, until the next one is shown. */
  show(vertex: Vertex): SurfacePoint {
    const { rows, shown } = this;
    shown.x = rows[vertex];
    shown.y = rows[vertex + 1];
    shown.z = rows[vertex + 2];
    shown.nx = rows[vertex + 3];
    shown.ny = rows[vertex + 4];
    shown.nz = rows[vertex + 5];
    return shown;
  }
}
