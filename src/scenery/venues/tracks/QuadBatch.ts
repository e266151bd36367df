/** Gathers coloured, flat-shaded quads, so that everything in a venue that shares a material is one mesh. */
import { BufferGeometry, Color, Float32BufferAttribute, Vector3 } from 'three';
import type { Triple } from '../propGeometry';

/** An sRGB colour, or linear light that may be brighter than white. */
export type Paint = number | Triple;
export type Span = readonly [from: number, to: number];
export type UvRect = readonly [left: number, bottom: number, right: number, top: number];

const WHOLE: UvRect = [0, 0, 1, 1];
const CORNERS = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
] as const;

export class QuadBatch {
  private readonly positions: number[] = [];
  private readonly normals: number[] = [];
  private readonly colours: number[] = [];
  private readonly uvs: number[] = [];
  private readonly indices: number[] = [];
  private readonly normal = new Vector3();
  private readonly up = new Vector3();
  private readonly colour = new Color();

  constructor(private readonly withUv = false) {}

  /** Around `centre`, spanned by the half axes `a` and `b`; it faces along a × b. */
  face([x, y, z]: Triple, a: Triple, b: Triple, paint: Paint, [left, bottom, right, top]: UvRect = WHOLE): void {
    const { positions, normals, colours, indices } = this;
    const first = positions.length / 3;
    const normal = this.normal
      .set(...a)
      .cross(this.up.set(...b))
      .normalize();
    const { r, g, b: blue } = typeof paint === 'number' ? this.colour.set(paint) : this.colour.setRGB(...paint);
    for (const [alongA, alongB] of CORNERS) {
      positions.push(
        x + alongA * a[0] + alongB * b[0],
        y + alongA * a[1] + alongB * b[1],
        z + alongA * a[2] + alongB * b[2],
      );
      normals.push(normal.x, normal.y, normal.z);
      colours.push(r, g, blue);
    }
    if (this.withUv) this.uvs.push(left, bottom, right, bottom, right, top, left, top);
    indices.push(first, first + 1, first + 2, first, first + 2, first + 3);
  }

  /** A box that stands with its bottom at `y`, which nobody sees and is left out. */
  box([w, h, d]: Triple, [x, y, z]: Triple, paint: Paint, top = true): void {
    const [halfW, halfH, halfD] = [w / 2, h / 2, d / 2];
    const middle = y + halfH;
    const up: Triple = [0, halfH, 0];
    if (top) this.floor([x - halfW, x + halfW], [z - halfD, z + halfD], y + h, paint);
    this.face([x, middle, z + halfD], [halfW, 0, 0], up, paint);
    this.face([x, middle, z - halfD], [-halfW, 0, 0], up, paint);
    this.face([x + halfW, middle, z], [0, 0, -halfD], up, paint);
    this.face([x - halfW, middle, z], [0, 0, halfD], up, paint);
  }

  floor([x0, x1]: Span, [z0, z1]: Span, y: number, paint: Paint): void {
    this.face([(x0 + x1) / 2, y, (z0 + z1) / 2], [(x1 - x0) / 2, 0, 0], [0, 0, (z0 - z1) / 2], paint);
  }

  geometry(): BufferGeometry {
    const geometry = new BufferGeometry()
      .setAttribute('position', new Float32BufferAttribute(this.positions, 3))
      .setAttribute('normal', new Float32BufferAttribute(this.normals, 3))
      .setAttribute('color', new Float32BufferAttribute(this.colours, 3))
      .setIndex(this.indices);
    if (this.withUv) geometry.setAttribute('uv', new Float32BufferAttribute(this.uvs, 2));
    geometry.computeBoundingSphere();
    return geometry;
  }
}
