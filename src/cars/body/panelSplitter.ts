/**
 * Cuts the one-piece shell into panels, glass, lamps and grilles. Each region is a field over the surface; triangles
 * are refined where a border passes, clipped exactly along it, and handed to the first region that claims them.
 */
import type { BufferGeometry } from 'three';
import { cellHash } from '@/base/hashes';
import { lerp } from '@/base/maths';
import type { Axis } from '@/cars/geometry/SurfaceProbeGrid';
import type { PanelFinish } from '@/cars/paint/panelMaterials';
import { type Channel, type ChannelSet, channelsOf, type ReliefChannel } from './split/channels';
import { COLUMN, PointTable, type Vertex } from './split/PointTable';
import { Refinement } from './split/refinement';
import { emitPolygon } from './split/relief';
import { TriangleSoup } from './TriangleSoup';

/** A point of the shell and its unit normal. */
export interface SurfacePoint {
  x: number;
  y: number;
  z: number;
  nx: number;
  ny: number;
  nz: number;
}

/** Positive inside; in metres to the border wherever it can be, since refinement reads it as a distance. */
export type SurfaceField = (point: SurfacePoint) => number;

export type Slab = readonly [axis: Axis, low: number, high: number];

export interface Relief {
  /** Outwards (upwards for y) when positive. */
  depth: number;
  axis?: Axis;
  /** Field distance over which the displacement ramps in. */
  width?: number;
  /** More than one makes the ramp a smooth swell instead of a straight wall. */
  steps?: number;
  /** Shades a smooth ramp per vertex instead of per polygon. */
  vn?: boolean;
  /** Share of the depth along the car, for a smooth swell that dies out gently. */
  along?: (z: number) => number;
}

export interface RegionSpec {
  /** The part that receives the surface; regions may share one. */
  key: string;
  field: SurfaceField;
  /** What the part is drawn in, where the look has no say. The splitter itself does not read it. */
  mat?: PanelFinish;
  threshold?: number;
  /** Edge length down to which the border is refined; 1 or more for never. */
  detail?: number;
  /** Refines only where a straight cut would miss the border by more than this… */
  tol?: number;
  /** …or where a triangle longer than this could hide the whole region. */
  minSize?: number;
  /** A narrow band, easily missed between corners; `cover` searches for it more cheaply. */
  thin?: boolean;
  cover?: boolean;
  /** The border must stay exact: near it, no region takes a shortcut. */
  keep?: boolean;
  /** Levels of refinement that this region may have beyond the split's own depth. */
  extraDepth?: number;
  /** Only cuts and displaces: both sides go on to the later regions. */
  pass?: boolean;
  /** The region exists only between two planes, which are cut only within `slabIn`. Never with `relief`. */
  slab?: Slab;
  slabIn?: Slab;
  relief?: Relief;
}

const LEAVES_PER_STEP = 160;

/** One run of the splitter. Its inner loops count: `for … of` is dear until the browser has optimised the code. */
class Split {
  readonly soups = new Map<string, TriangleSoup>();
  /** Triangles that needed no more refining, counted to pace the steps. */
  leaves = 0;
  readonly table: PointTable;
  private readonly refinement: Refinement;
  /** The channels in which some corner of the triangle in hand lies, and their reliefs. */
  private readonly touched: Channel[] = [];
  private readonly reliefs: ReliefChannel[] = [];
  /** The corners of the input by a hash of their place: each is shared by about six triangles. */
  private readonly known: Int32Array;

  constructor(
    private readonly set: ChannelSet,
    private readonly defaultKey: string,
    corners: number,
  ) {
    this.table = new PointTable(set.fields, corners / 4);
    this.refinement = new Refinement(set.channels, this.table);
    this.known = new Int32Array(2 ** Math.ceil(Math.log2(corners + 1))).fill(-1);
  }

  corner(positions: ArrayLike<number>, normals: ArrayLike<number>, at: number): Vertex {
    const { known, table } = this;
    const { rows } = table;
    const x = positions[at];
    const y = positions[at + 1];
    const z = positions[at + 2];
    const nx = normals[at];
    const ny = normals[at + 1];
    const nz = normals[at + 2];
    const mask = known.length - 1;
    let place = cellHash(x * 1e4, y * 1e4, z * 1e4) & mask;
    for (; known[place] >= 0; place = (place + 1) & mask) {
      const twin = known[place];
      if (rows[twin] !== x || rows[twin + 1] !== y || rows[twin + 2] !== z) continue;
      const turned = Math.abs(rows[twin + 3] - nx) + Math.abs(rows[twin + 4] - ny) + Math.abs(rows[twin + 5] - nz);
      if (turned < 1e-4) return twin;
    }
    known[place] = table.add(x, y, z, nx, ny, nz);
    table.evaluate(known[place]);
    return known[place];
  }

  refine(triangle: readonly Vertex[], levelsLeft: number): void {
    if (!this.refinement.isTooCoarse(triangle, levelsLeft)) {
      this.leaves++;
      this.findTouched(triangle);
      this.classify(triangle, 0);
      return;
    }
    const [a, b, c] = triangle;
    const [ab, bc, ca] = this.refinement.samplePoints();
    this.table.evaluate(ab);
    this.table.evaluate(bc);
    this.table.evaluate(ca);
    this.refine([a, ab, ca], levelsLeft - 1);
    this.refine([ab, b, bc], levelsLeft - 1);
    this.refine([ca, bc, c], levelsLeft - 1);
    this.refine([ab, bc, ca], levelsLeft - 1);
  }

  /** No other channel can take, cut or displace any of the triangle, and most lie elsewhere on the car. */
  private findTouched(triangle: readonly Vertex[]): void {
    const { channels } = this.set;
    const { rows } = this.table;
    const a = triangle[0];
    const b = triangle[1];
    const c = triangle[2];
    this.touched.length = 0;
    this.reliefs.length = 0;
    for (let i = 0; i < channels.length; i++) {
      const channel = channels[i];
      const { slot, threshold } = channel;
      if (rows[a + slot] <= threshold && rows[b + slot] <= threshold && rows[c + slot] <= threshold) continue;
      this.touched.push(channel);
      if (channel.relief) this.reliefs.push(channel.relief);
    }
  }

  /** Walks the touched channels from `first` on, each taking or cutting what is left of the polygon. */
  private classify(whole: readonly Vertex[], first: number): void {
    const { touched } = this;
    let polygon = whole;
    for (let at = first; at < touched.length; at++) {
      const channel = touched[at];
      const { slot, threshold } = channel;
      const { rows } = this.table;
      let cornersInside = 0;
      for (let i = 0; i < polygon.length; i++) if (rows[polygon[i] + slot] > threshold) cornersInside++;
      if (cornersInside === 0 || (channel.slab && !this.isInSlab(polygon, channel.slab))) continue;
      if (cornersInside === polygon.length) {
        if (channel.pass) continue;
        this.emit(channel.key, polygon);
        return;
      }
      const { inside, outside } = this.cut(polygon, channel);
      if (channel.pass) this.classify(inside, at + 1);
      else this.emit(channel.key, inside);
      polygon = outside;
    }
    this.emit(this.defaultKey, polygon);
  }

  private isInSlab(polygon: readonly Vertex[], [axis, low, high]: Slab): boolean {
    const { rows } = this.table;
    const centre = polygon.reduce((sum, vertex) => sum + rows[vertex + COLUMN[axis]], 0) / polygon.length;
    return centre > low && centre < high;
  }

  /** The two sides of a convex polygon that a border crosses. */
  private cut(polygon: readonly Vertex[], { slot, threshold }: Channel): { inside: Vertex[]; outside: Vertex[] } {
    const { table, touched } = this;
    const inside: Vertex[] = [];
    const outside: Vertex[] = [];
    for (let i = 0; i < polygon.length; i++) {
      const from = polygon[i];
      const to = polygon[(i + 1) % polygon.length];
      const here = table.rows[from + slot] - threshold;
      const there = table.rows[to + slot] - threshold;
      (here > 0 ? inside : outside).push(from);
      if (here > 0 === there > 0) continue;
      const t = here / (here - there);
      const crossing = table.addBetween(from, to, t);
      const { rows } = table;
      for (let k = 0; k < touched.length; k++) {
        const at = touched[k].slot;
        rows[crossing + at] = lerp(rows[from + at], rows[to + at], t);
      }
      inside.push(crossing);
      outside.push(crossing);
    }
    return { inside, outside };
  }

  private emit(key: string, polygon: readonly Vertex[]): void {
    let soup = this.soups.get(key);
    if (!soup) {
      soup = new TriangleSoup();
      this.soups.set(key, soup);
    }
    emitPolygon(soup, this.table, polygon, this.reliefs);
  }
}

/** One geometry without index for every key that received a triangle. `geometry` must have normals. */
export function* splitByFields(
  geometry: BufferGeometry,
  regions: readonly RegionSpec[],
  defaultKey: string,
  maxDepth = 4,
): Generator<void, Map<string, BufferGeometry>> {
  const { position, normal } = (geometry.index ? geometry.toNonIndexed() : geometry).attributes;
  const split = new Split(channelsOf(regions), defaultKey, position.count);
  try {
    for (let at = 0; at < position.array.length; at += 9) {
      const a = split.corner(position.array, normal.array, at);
      const b = split.corner(position.array, normal.array, at + 3);
      const c = split.corner(position.array, normal.array, at + 6);
      const { end } = split.table;
      split.refine([a, b, c], maxDepth);
      split.table.end = end;
      if (split.leaves < LEAVES_PER_STEP) continue;
      split.leaves = 0;
      yield;
    }
    return new Map([...split.soups].map(([key, soup]) => [key, soup.toGeometry()]));
  } finally {
    for (const soup of split.soups.values()) soup.release();
  }
}
