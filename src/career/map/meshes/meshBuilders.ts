/**
 * Thousands of small pieces become a few meshes: house fronts with their window grid, solid pieces, and flat land.
 * Colours are given as `0xrrggbb`, and end up in the vertices.
 */
import { BoxGeometry, BufferAttribute, BufferGeometry, Color, Vector3 } from 'three';

export type Corner = readonly [x: number, y: number, z: number];

const GROUND_REPEAT_M = 7;

const tint = new Color();
const normal = new Vector3();
const edge = new Vector3();

/** Where something stands, and its turn about the vertical through that point. */
export interface Place {
  readonly x: number;
  readonly z: number;
  readonly y?: number;
  readonly ry?: number;
}

const ORIGIN: Place = { x: 0, z: 0 };
const UNSTRETCHED: Corner = [1, 1, 1];
const CENTRED: Corner = [0, 0, 0];

/** Numbers in one block of an attribute; whole vertices of any size fit into it. */
const BLOCK = 48_000;
/** How many blocks are copied, and how many vertices joined to faces, between two yields. */
const BLOCKS_PER_STEP = 6;
const VERTICES_PER_STEP = 60_000;

/** The numbers of one vertex attribute, while nobody knows yet how many there will be. */
class VertexNumbers {
  private blocks: Float32Array[] = [];
  /** The last of them. */
  private block = new Float32Array(0);
  private used = BLOCK;

  constructor(readonly itemSize: 1 | 2 | 3 | 4) {}

  get count(): number {
    return ((this.blocks.length - 1) * BLOCK + this.used) / this.itemSize;
  }

  /** What an attribute of this size has no room for is overwritten by the next vertex. */
  add(a: number, b = 0, c = 0, d = 0): void {
    if (this.used === BLOCK) {
      this.block = new Float32Array(BLOCK + 4);
      this.blocks.push(this.block);
      this.used = 0;
    }
    const { block, used } = this;
    block[used] = a;
    block[used + 1] = b;
    block[used + 2] = c;
    block[used + 3] = d;
    this.used += this.itemSize;
  }

  /** Hands the numbers over, and begins anew. */
  *take(): Generator<void, Float32Array> {
    const { blocks, count, itemSize, used } = this;
    this.blocks = [];
    this.used = BLOCK;
    const numbers = new Float32Array(count * itemSize);
    for (const [i, block] of blocks.entries()) {
      if (i % BLOCKS_PER_STEP === 0) yield;
      numbers.set(block.subarray(0, i === blocks.length - 1 ? used : BLOCK), i * BLOCK);
    }
    return numbers;
  }
}

/** Joins the attributes in steps, since a city's are large. */
function* joinAttributes(attributes: Readonly<Record<string, VertexNumbers>>): Generator<void, BufferGeometry> {
  const geometry = new BufferGeometry();
  for (const [name, numbers] of Object.entries(attributes)) {
    geometry.setAttribute(name, new BufferAttribute(yield* numbers.take(), numbers.itemSize));
  }
  return geometry;
}

/** The corners of a face, in the order in which its two triangles take them. */
const QUAD = [0, 1, 2, 0, 2, 3] as const;

/** Two triangles for every four vertices. */
function* quadIndex(vertices: number): Generator<void, BufferAttribute> {
  const index = new Uint32Array(1.5 * vertices);
  for (let at = 0, first = 0; first < vertices; first += 4) {
    if (first % VERTICES_PER_STEP === 0) yield;
    for (const corner of QUAD) index[at++] = first + corner;
  }
  return new BufferAttribute(index, 1);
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

/** The ground that a house takes: its middle, and its size across and along before it is turned by `ry`. */
interface Footprint {
  readonly x: number;
  readonly z: number;
  readonly w: number;
  readonly d: number;
  readonly ry: number;
}

export interface FacadeBox extends Footprint {
  /** Its bottom. */
  readonly y0: number;
  readonly h: number;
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

/** The low wall around a roof: its thickness and height. */
interface Parapet {
  readonly colour: number;
  readonly t: number;
  readonly h: number;
}

const GRID = { wallMarginM: 0.6, roundOff: 0.1, endless: 1000, seedPerWall: 0.137 } as const;
/** Around the footprint so that every wall, drawn from one corner to the next, faces outward. */
const FOOTPRINT = [
  [-1, -1],
  [-1, 1],
  [1, 1],
  [1, -1],
] as const;

type Wall = readonly [style: number, seed: number, lit: number, bays: number];
const WINDOWLESS: Wall = [0, 0, 0, 0];

/** Houses as boxes, whose windows the facade material draws from the grid data of each vertex. */
export class FacadeBuilder {
  private readonly positions = new VertexNumbers(3);
  private readonly normals = new VertexNumbers(3);
  private readonly colours = new VertexNumbers(3);
  /** Where in the grid a vertex lies, in cells. */
  private readonly grid = new VertexNumbers(2);
  /** Style, seed, share of lit windows, and bays of its wall. */
  private readonly walls = new VertexNumbers(4);
  private readonly tops = new VertexNumbers(1);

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
      const [fromX, fromZ] = corners[wall];
      const [toX, toZ] = corners[(wall + 1) % 4];
      const length = wall % 2 === 0 ? d : w;
      const bays = Math.max(1, Math.floor((length - GRID.wallMarginM) / cell[0]));
      const start = -(length - bays * cell[0]) / (2 * cell[0]);
      const end = start + length / cell[0];
      const [normalX, normalZ] = [(fromZ - toZ) / length, (toX - fromX) / length];
      this.corner(fromX, y0, fromZ, start, up);
      this.corner(toX, y0, toZ, end, up);
      this.corner(toX, y0 + h, toZ, end, top);
      this.corner(fromX, y0 + h, fromZ, start, top);
      const wallSeed = (seed + GRID.seedPerWall * wall) % 1;
      this.face([normalX, 0, normalZ], [code, wallSeed, lit, bays], limit);
    }
    if (roof === undefined) return;
    tint.setHex(roof);
    for (const [cornerX, cornerZ] of corners) this.corner(cornerX, y0 + h, cornerZ, 0, 0);
    this.face([0, 1, 0], WINDOWLESS, 0);
  }

  /** Walls the edge of a roof at the height `y0`. */
  parapet({ x, z, w, d, ry }: Footprint, y0: number, { colour, t, h }: Parapet): void {
    const [cos, sin] = [Math.cos(ry), Math.sin(ry)];
    const wall = (localX: number, localZ: number, wallW: number, wallD: number) =>
      this.box({
        x: x + localX * cos + localZ * sin,
        z: z - localX * sin + localZ * cos,
        y0,
        h,
        w: wallW,
        d: wallD,
        ry,
        col: colour,
        style: 'liso',
        seed: 0,
        lit: 0,
        roof: colour,
      });
    for (const side of [-1, 1]) {
      wall(0, side * (d / 2 - t / 2), w, t);
      wall(side * (w / 2 - t / 2), 0, t, d - 2 * t);
    }
  }

  /** All houses so far; the builder is empty afterwards. */
  *geometry(): Generator<void, BufferGeometry | null> {
    if (this.positions.count === 0) return null;
    const { positions: position, normals: normal, colours: color, grid: aM, walls: aFac, tops: aTop } = this;
    const index = yield* quadIndex(position.count);
    return (yield* joinAttributes({ position, normal, color, aM, aFac, aTop })).setIndex(index);
  }

  private corner(x: number, y: number, z: number, across: number, floors: number): void {
    this.positions.add(x, y, z);
    this.colours.add(tint.r, tint.g, tint.b);
    this.grid.add(across, floors);
  }

  /** What the last four corners have in common. */
  private face([x, y, z]: Corner, [code, seed, lit, bays]: Wall, limit: number): void {
    for (let corner = 0; corner < 4; corner++) {
      this.normals.add(x, y, z);
      this.walls.add(code, seed, lit, bays);
      this.tops.add(limit);
    }
  }
}

/** A shape's vertices, and the triangles between them. */
interface Shape {
  readonly positions: ArrayLike<number>;
  readonly normals: ArrayLike<number>;
  readonly index: ArrayLike<number> | null;
}

function shapeOf(geometry: BufferGeometry): Shape {
  if (!geometry.hasAttribute('normal')) geometry.computeVertexNormals();
  const { position, normal } = geometry.attributes;
  return { positions: position.array, normals: normal.array, index: geometry.index?.array ?? null };
}

/** Most pieces are boxes: they are all stretched from this one. */
const UNIT_BOX = shapeOf(new BoxGeometry());

export interface PieceBox {
  readonly size: readonly [w: number, h: number, d: number];
  readonly colour: number;
  /** Its own middle, as seen from the place before that is turned. */
  readonly middle?: Corner;
}

/** Solid pieces of one material. */
export class PieceBuilder {
  private readonly positions = new VertexNumbers(3);
  private readonly normals = new VertexNumbers(3);
  private readonly colours = new VertexNumbers(3);
  private readonly index = new VertexNumbers(1);

  /** Puts the piece there, and releases it. */
  add(piece: BufferGeometry, colour: number, place = ORIGIN): void {
    this.join(shapeOf(piece), colour, place);
    piece.dispose();
  }

  boxAt(place: Place, { size, colour, middle }: PieceBox): void {
    this.join(UNIT_BOX, colour, place, size, middle);
  }

  /** All pieces so far; the builder is empty afterwards. */
  *geometry(): Generator<void, BufferGeometry | null> {
    if (this.positions.count === 0) return null;
    const { positions: position, normals: normal, colours: color } = this;
    const index = new BufferAttribute(new Uint32Array(yield* this.index.take()), 1);
    return (yield* joinAttributes({ position, normal, color })).setIndex(index);
  }

  /** The shape is stretched, and moved to its middle, before it is turned with the place. */
  private join(
    { positions, normals, index }: Shape,
    colour: number,
    { x, y = 0, z, ry = 0 }: Place,
    [w, h, d] = UNSTRETCHED,
    [dx, dy, dz] = CENTRED,
  ): void {
    const [cos, sin] = [Math.cos(ry), Math.sin(ry)];
    const first = this.positions.count;
    const vertices = positions.length / 3;
    tint.setHex(colour);
    for (let at = 0; at < positions.length; at += 3) {
      const localX = w * positions[at] + dx;
      const localZ = d * positions[at + 2] + dz;
      const height = y + dy + h * positions[at + 1];
      this.positions.add(x + localX * cos + localZ * sin, height, z - localX * sin + localZ * cos);
      const [normalX, normalZ] = [normals[at], normals[at + 2]];
      this.normals.add(normalX * cos + normalZ * sin, normals[at + 1], -normalX * sin + normalZ * cos);
      this.colours.add(tint.r, tint.g, tint.b);
    }
    if (index) for (let i = 0; i < index.length; i++) this.index.add(first + index[i]);
    else for (let i = 0; i < vertices; i++) this.index.add(first + i);
  }
}

/** Land, paint and walls out of single faces, textured by the metre. */
export class FlatBuilder {
  private readonly positions = new VertexNumbers(3);
  private readonly normals = new VertexNumbers(3);
  private readonly colours = new VertexNumbers(3);
  private readonly uvs = new VertexNumbers(2);

  /** Four corners of one plane, in order around it. It faces the side from which they run counter-clockwise. */
  quad(a: Corner, b: Corner, c: Corner, d: Corner, colour: number): void {
    tint.setHex(colour);
    edge.set(d[0] - b[0], d[1] - b[1], d[2] - b[2]);
    normal
      .set(c[0] - a[0], c[1] - a[1], c[2] - a[2])
      .cross(edge)
      .normalize();
    this.corner(a);
    this.corner(b);
    this.corner(c);
    this.corner(d);
  }

  /** All faces so far; the builder is empty afterwards. */
  *geometry(): Generator<void, BufferGeometry | null> {
    if (this.positions.count === 0) return null;
    const { positions: position, normals: normal, colours: color, uvs: uv } = this;
    const index = yield* quadIndex(position.count);
    return (yield* joinAttributes({ position, normal, color, uv })).setIndex(index);
  }

  private corner([x, y, z]: Corner): void {
    this.positions.add(x, y, z);
    this.normals.add(normal.x, normal.y, normal.z);
    this.colours.add(tint.r, tint.g, tint.b);
    this.uvs.add(x / GROUND_REPEAT_M, (z + y) / GROUND_REPEAT_M);
  }
}
