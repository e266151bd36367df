/**
 * Thousands of small pieces become a few meshes: house fronts with their window grid, solid pieces, and flat land.
 * Colours are given as `0xrrggbb`, and end up in the vertices.
 */
import { BoxGeometry, BufferAttribute, BufferGeometry, Color, Float32BufferAttribute, Matrix4 } from 'three';
import { clamp } from '@/base/maths';

export type Corner = readonly [x: number, y: number, z: number];

const GROUND_REPEAT_M = 7;

const tint = new Color();
const placement = new Matrix4();

/** The colour with each channel multiplied by `k`. */
export function scaleColour(colour: number, k: number): number {
  const channel = (shift: number) => clamp(Math.round(((colour >> shift) & 255) * k), 0, 255) << shift;
  return channel(16) | channel(8) | channel(0);
}

/** The numbers of one vertex attribute, while nobody knows yet how many there will be. */
class VertexNumbers {
  private numbers = new Float32Array(3 * 1024);
  length = 0;

  add(a: number, b: number): void;
  add(a: number, b: number, c: number): void;
  add(a: number, b: number, c?: number): void {
    if (this.length + 3 > this.numbers.length) this.grow();
    this.numbers[this.length++] = a;
    this.numbers[this.length++] = b;
    if (c !== undefined) this.numbers[this.length++] = c;
  }

  attribute(itemSize: number): BufferAttribute {
    return new BufferAttribute(this.numbers.slice(0, this.length), itemSize);
  }

  private grow(): void {
    const larger = new Float32Array(2 * this.numbers.length);
    larger.set(this.numbers);
    this.numbers = larger;
  }
}

/** Gives every vertex the colour. The geometry loses its index and its texture coordinates, so that all can be merged. */
export function tintGeometry(geometry: BufferGeometry, colour: number): BufferGeometry {
  const soup = geometry.index ? geometry.toNonIndexed() : geometry;
  if (soup !== geometry) geometry.dispose();
  soup.deleteAttribute('uv');
  tint.setHex(colour);
  const colours = new Float32Array(3 * soup.getAttribute('position').count);
  for (let at = 0; at < colours.length; at += 3) tint.toArray(colours, at);
  return soup.setAttribute('color', new BufferAttribute(colours, 3));
}

/** The window grid of a wall style: its number in the shader, and the size of one cell in metres. */
// biome-ignore format: a table
const FACADES = {
  liso:        { code: 0, cell: [3, 3] },
  vidro:       { code: 1, cell: [1.25, 3.3] },
  residencial: { code: 2, cell: [2, 2.9] },
  comercial:   { code: 3, cell: [1.8, 3.4] },
  coroa:       { code: 4, cell: [1, 1] },
  faixa:       { code: 5, cell: [1.1, 3.4] },
  frisos:      { code: 6, cell: [1.2, 2.9] },
} as const;

export type FacadeStyle = keyof typeof FACADES;

export interface FacadeBox {
  /** The middle of its footprint, and its bottom. */
  readonly x: number;
  readonly z: number;
  readonly y0: number;
  readonly h: number;
  /** Across, and along, before it is turned by `ry`. */
  readonly w: number;
  readonly d: number;
  readonly ry: number;
  readonly col: number;
  readonly style: FacadeStyle;
  /** 0 to 1: which windows are lit. */
  readonly seed: number;
  /** The share of lit windows. */
  readonly lit: number;
  /** Its colour; absent without a roof. */
  readonly roof?: number;
  /** Where the window grid begins, unless at the bottom. */
  readonly base?: number;
}

const GRID = { wallMarginM: 0.6, roundOff: 0.1, endless: 1000, seedPerWall: 0.137 } as const;
/** Around the footprint so that every wall, drawn from one corner to the next, faces outward. */
const FOOTPRINT = [
  [-1, -1],
  [-1, 1],
  [1, 1],
  [1, -1],
] as const;
const QUAD = [0, 1, 2, 0, 2, 3] as const;

/** Houses as boxes, whose windows the facade material draws from the grid data of each vertex. */
export class FacadeBuilder {
  private readonly positions = new VertexNumbers();
  private readonly normals = new VertexNumbers();
  private readonly colours = new VertexNumbers();
  /** Where in the grid a vertex lies, in cells. */
  private readonly grid = new VertexNumbers();
  /** Style, seed, share of lit windows, and bays of its wall. */
  private readonly walls: number[] = [];
  private readonly tops: number[] = [];

  get empty(): boolean {
    return this.positions.length === 0;
  }

  box({ x, z, y0, h, w, d, ry, col, style, seed, lit, roof, base = y0 }: FacadeBox): void {
    const [cos, sin] = [Math.cos(ry), Math.sin(ry)];
    const corners = FOOTPRINT.map(([across, along]) => {
      const [localX, localZ] = [(across * w) / 2, (along * d) / 2];
      return [x + localX * cos + localZ * sin, z - localX * sin + localZ * cos] as const;
    });
    const { code, cell } = FACADES[style];
    const up = (y0 - base) / cell[1];
    const top = up + h / cell[1];
    const limit = style === 'coroa' ? GRID.endless : Math.floor(top - GRID.roundOff);
    tint.setHex(col);
    for (let wall = 0; wall < 4; wall++) {
      const from = corners[wall];
      const to = corners[(wall + 1) % 4];
      const length = wall % 2 === 0 ? d : w;
      const bays = Math.max(1, Math.floor((length - GRID.wallMarginM) / cell[0]));
      const start = -(length - bays * cell[0]) / (2 * cell[0]);
      const end = start + length / cell[0];
      const wallSeed = (seed + GRID.seedPerWall * wall) % 1;
      const normal = [(from[1] - to[1]) / length, 0, (to[0] - from[0]) / length];
      const quad = [
        [from[0], y0, from[1], start, up],
        [to[0], y0, to[1], end, up],
        [to[0], y0 + h, to[1], end, top],
        [from[0], y0 + h, from[1], start, top],
      ];
      for (const corner of QUAD) {
        const [px, py, pz, across, floors] = quad[corner];
        this.vertex(px, py, pz, normal, across, floors);
        this.walls.push(code, wallSeed, lit, bays);
        this.tops.push(limit);
      }
    }
    if (roof === undefined) return;
    tint.setHex(roof);
    for (const corner of QUAD) {
      this.vertex(corners[corner][0], y0 + h, corners[corner][1], [0, 1, 0], 0, 0);
      this.walls.push(0, 0, 0, 0);
      this.tops.push(0);
    }
  }

  /** A low wall around the edge of a roof at height `y`. */
  parapet(x: number, z: number, y: number, w: number, d: number, ry: number, col: number, t = 0.35, h = 0.9): void {
    const [cos, sin] = [Math.cos(ry), Math.sin(ry)];
    const wall = (localX: number, localZ: number, wallW: number, wallD: number) =>
      this.box({
        x: x + localX * cos + localZ * sin,
        z: z - localX * sin + localZ * cos,
        y0: y,
        h,
        w: wallW,
        d: wallD,
        ry,
        col,
        style: 'liso',
        seed: 0,
        lit: 0,
        roof: col,
      });
    for (const side of [-1, 1]) {
      wall(0, side * (d / 2 - t / 2), w, t);
      wall(side * (w / 2 - t / 2), 0, t, d - 2 * t);
    }
  }

  geometry(): BufferGeometry | null {
    if (this.empty) return null;
    return new BufferGeometry()
      .setAttribute('position', this.positions.attribute(3))
      .setAttribute('normal', this.normals.attribute(3))
      .setAttribute('color', this.colours.attribute(3))
      .setAttribute('aM', this.grid.attribute(2))
      .setAttribute('aFac', new Float32BufferAttribute(this.walls, 4))
      .setAttribute('aTop', new Float32BufferAttribute(this.tops, 1));
  }

  private vertex(x: number, y: number, z: number, normal: readonly number[], across: number, floors: number): void {
    this.positions.add(x, y, z);
    this.normals.add(normal[0], normal[1], normal[2]);
    this.colours.add(tint.r, tint.g, tint.b);
    this.grid.add(across, floors);
  }
}

/** Solid pieces of one material. */
export class PieceBuilder {
  private readonly positions = new VertexNumbers();
  private readonly normals = new VertexNumbers();
  private readonly colours = new VertexNumbers();

  get empty(): boolean {
    return this.positions.length === 0;
  }

  /** Turns the piece by `ry`, moves it, and releases it. */
  add(piece: BufferGeometry, colour: number, x = 0, y = 0, z = 0, ry = 0): void {
    const soup = piece.index ? piece.toNonIndexed() : piece;
    if (!soup.hasAttribute('normal')) soup.computeVertexNormals();
    soup.applyMatrix4(placement.makeRotationY(ry).setPosition(x, y, z));
    const { array: positions } = soup.getAttribute('position');
    const { array: normals } = soup.getAttribute('normal');
    tint.setHex(colour);
    for (let at = 0; at < positions.length; at += 3) {
      this.positions.add(positions[at], positions[at + 1], positions[at + 2]);
      this.normals.add(normals[at], normals[at + 1], normals[at + 2]);
      this.colours.add(tint.r, tint.g, tint.b);
    }
    piece.dispose();
    soup.dispose();
  }

  /** A box with its middle at (x, y, z), turned by `ry` about the vertical through (px, pz). */
  boxAt(
    w: number,
    h: number,
    d: number,
    colour: number,
    x: number,
    y: number,
    z: number,
    ry = 0,
    px = x,
    pz = z,
  ): void {
    this.add(new BoxGeometry(w, h, d).translate(x - px, y, z - pz), colour, px, 0, pz, ry);
  }

  /** All pieces so far; the builder is empty afterwards. */
  geometry(): BufferGeometry | null {
    if (this.empty) return null;
    const merged = new BufferGeometry()
      .setAttribute('position', this.positions.attribute(3))
      .setAttribute('normal', this.normals.attribute(3))
      .setAttribute('color', this.colours.attribute(3));
    this.positions.length = this.normals.length = this.colours.length = 0;
    return merged;
  }
}

/** Land, paint and walls out of single faces, textured by the metre. */
export class FlatBuilder {
  private readonly positions = new VertexNumbers();
  private readonly colours = new VertexNumbers();
  private readonly uvs = new VertexNumbers();

  get empty(): boolean {
    return this.positions.length === 0;
  }

  tri(a: Corner, b: Corner, c: Corner, colour: number): void {
    tint.setHex(colour);
    this.corner(a);
    this.corner(b);
    this.corner(c);
  }

  quad(a: Corner, b: Corner, c: Corner, d: Corner, colour: number): void {
    this.tri(a, b, c, colour);
    this.tri(a, c, d, colour);
  }

  geometry(): BufferGeometry | null {
    if (this.empty) return null;
    const merged = new BufferGeometry()
      .setAttribute('position', this.positions.attribute(3))
      .setAttribute('color', this.colours.attribute(3))
      .setAttribute('uv', this.uvs.attribute(2));
    merged.computeVertexNormals();
    return merged;
  }

  private corner([x, y, z]: Corner): void {
    this.positions.add(x, y, z);
    this.colours.add(tint.r, tint.g, tint.b);
    this.uvs.add(x / GROUND_REPEAT_M, (z + y) / GROUND_REPEAT_M);
  }
}
