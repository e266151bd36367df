/**
 * Gathers the triangles of one material. Every face is wound by a hint of the way that it should look, so the same
 * code draws a left piece and a right one. Faces shade smoothly where they share vertices, and meet sharply elsewhere.
 */
import { BufferGeometry, Float32BufferAttribute, type Material, Mesh } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import type { Rings, Vec3 } from '@/cars/fittings/shapes/solids';

/** One direction for a whole strip, or one for each of its segments. */
type Hint = Vec3 | ((segment: number) => Vec3);

export const UP: Vec3 = [0, 1, 0];
export const DOWN: Vec3 = [0, -1, 0];
export const AHEAD: Vec3 = [0, 0, -1];
export const BEHIND: Vec3 = [0, 0, 1];
export const RIGHT: Vec3 = [1, 0, 0];
export const LEFT: Vec3 = [-1, 0, 0];
export const SIDES = [-1, 1] as const;

/** A point moved by `distance` times a direction. */
export function moved([x, y, z]: Vec3, [dx, dy, dz]: Vec3, distance = 1): Vec3 {
  return [x + dx * distance, y + dy * distance, z + dz * distance];
}

/** The points at one place of every row; a negative place counts from the end. */
export function column(rows: Rings, place: number): Vec3[] {
  return rows.map((row) => row[place < 0 ? row.length + place : place]);
}

export class PartMesh {
  private readonly positions: number[] = [];
  private readonly index: number[] = [];

  get empty(): boolean {
    return this.index.length === 0;
  }

  vertex(point: Vec3): number {
    return this.positions.push(...point) / 3 - 1;
  }

  row(points: readonly Vec3[]): number[] {
    return points.map((point) => this.vertex(point));
  }

  /** Positive where the triangle, wound as given, faces along the hint. */
  private agreement(a: number, b: number, c: number, [x, y, z]: Vec3): number {
    const p = this.positions;
    const [ux, uy, uz] = [p[3 * b] - p[3 * a], p[3 * b + 1] - p[3 * a + 1], p[3 * b + 2] - p[3 * a + 2]];
    const [vx, vy, vz] = [p[3 * c] - p[3 * a], p[3 * c + 1] - p[3 * a + 1], p[3 * c + 2] - p[3 * a + 2]];
    return (uy * vz - uz * vy) * x + (uz * vx - ux * vz) * y + (ux * vy - uy * vx) * z;
  }

  tri(a: number, b: number, c: number, hint: Vec3): void {
    if (this.agreement(a, b, c, hint) < 0) this.index.push(a, c, b);
    else this.index.push(a, b, c);
  }

  quad(a: number, b: number, c: number, d: number, hint: Vec3): void {
    if (this.agreement(a, b, c, hint) + this.agreement(a, c, d, hint) < 0) this.index.push(a, c, b, a, d, c);
    else this.index.push(a, b, c, a, c, d);
  }

  strip(from: readonly number[], to: readonly number[], hint: Hint): void {
    for (let k = 0; k < from.length - 1; k++) {
      this.quad(from[k], from[k + 1], to[k + 1], to[k], typeof hint === 'function' ? hint(k) : hint);
    }
  }

  /** One smooth surface over rows of equally many points. Two rows make a wall. */
  sheet(rows: Rings, hint: Hint): void {
    const vertices = rows.map((points) => this.row(points));
    for (let j = 1; j < rows.length; j++) this.strip(vertices[j - 1], vertices[j], hint);
  }

  /** A section swept along the rows: one face after each row, looking along its hint, with sharp edges between them. */
  facets(rows: Rings, hints: readonly (Vec3 | null)[]): void {
    for (const [j, hint] of hints.entries()) if (hint) this.sheet([rows[j], rows[(j + 1) % rows.length]], hint);
  }

  /** A flat polygon that is all in sight from `hub`. */
  fan(points: readonly Vec3[], hint: Vec3, hub: Vec3): void {
    const [centre, ring] = [this.vertex(hub), this.row(points)];
    for (const [k, corner] of ring.entries()) this.tri(centre, corner, ring[(k + 1) % ring.length], hint);
  }

  /** A flat convex polygon. */
  polygon(points: readonly Vec3[], hint: Vec3): void {
    const corners = this.row(points);
    for (let k = 2; k < corners.length; k++) this.tri(corners[0], corners[k - 1], corners[k], hint);
  }

  /** Closes both ends of a section that was swept towards `along`. */
  caps(rows: Rings, along: Vec3): void {
    this.polygon(column(rows, 0), moved([0, 0, 0], along, -1));
    this.polygon(column(rows, -1), along);
  }

  build(): BufferGeometry {
    const geometry = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(this.positions, 3));
    geometry.setIndex(this.index).computeVertexNormals();
    return geometry;
  }
}

/** A `PartMesh` for each material, in the order of their first use. */
export class PartMeshBag {
  private readonly byMaterial = new Map<Material, PartMesh>();

  of(material: Material): PartMesh {
    return getOrMake(this.byMaterial, material, () => new PartMesh());
  }

  meshes(): Mesh[] {
    return [...this.byMaterial].flatMap(([material, mesh]) => (mesh.empty ? [] : new Mesh(mesh.build(), material)));
  }
}
