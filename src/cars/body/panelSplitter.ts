/**
 * Cuts the one-piece shell into panels, glass, lamps and grilles. Each region is a field over the surface; triangles
 * are refined where a border passes, clipped exactly along it, and handed to the first region that claims them.
 */
import type { BufferGeometry, Material } from 'three';
import { cellHash } from '@/base/hashes';
import { lerp } from '@/base/maths';
import type { Axis } from '@/cars/geometry/SurfaceProbeGrid';
import {
  type Channel,
  type ChannelSet,
  channelsOf,
  depthIn,
  pointBetween,
  type Vertex,
  withFieldValues,
} from './split/channels';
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
  mat?: Material;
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

/** The two sides of a convex polygon that a border crosses. */
function cut(polygon: readonly Vertex[], channel: Channel): { inside: Vertex[]; outside: Vertex[] } {
  const inside: Vertex[] = [];
  const outside: Vertex[] = [];
  for (let i = 0; i < polygon.length; i++) {
    const from = polygon[i];
    const to = polygon[(i + 1) % polygon.length];
    const here = depthIn(channel, from);
    const there = depthIn(channel, to);
    (here > 0 ? inside : outside).push(from);
    if (here > 0 === there > 0) continue;
    const t = here / (here - there);
    const crossing = pointBetween(from, to, t);
    for (let slot = 0; slot < from.f.length; slot++) crossing.f.push(lerp(from.f[slot], to.f[slot], t));
    inside.push(crossing);
    outside.push(crossing);
  }
  return { inside, outside };
}

function isInSlab(polygon: readonly Vertex[], [axis, low, high]: Slab): boolean {
  const centre = polygon.reduce((sum, vertex) => sum + vertex[axis], 0) / polygon.length;
  return centre > low && centre < high;
}

/** One run of the splitter. */
class Split {
  readonly soups = new Map<string, TriangleSoup>();
  /** Triangles that needed no more refining, counted to pace the steps. */
  leaves = 0;
  private readonly refinement: Refinement;
  /** Evaluated corners of the input by a hash of place and normal: each is shared by about six triangles. */
  private readonly known = new Map<number, Vertex[]>();

  constructor(
    private readonly set: ChannelSet,
    private readonly defaultKey: string,
  ) {
    this.refinement = new Refinement(set.channels);
  }

  corner(geometry: BufferGeometry, at: number): Vertex {
    const { position, normal } = geometry.attributes;
    const i = geometry.index ? geometry.index.getX(at) : at;
    const x = position.getX(i);
    const y = position.getY(i);
    const z = position.getZ(i);
    const nx = normal.getX(i);
    const ny = normal.getY(i);
    const nz = normal.getZ(i);
    const hash = cellHash(x * 1e4, y * 1e4, z * 1e4) >> 2;
    const chain = this.known.get(hash) ?? [];
    for (const twin of chain) {
      const turned = Math.abs(twin.nx - nx) + Math.abs(twin.ny - ny) + Math.abs(twin.nz - nz);
      if (twin.x === x && twin.y === y && twin.z === z && turned < 1e-4) return twin;
    }
    const vertex = withFieldValues({ x, y, z, nx, ny, nz, f: [] }, this.set.fields);
    chain.push(vertex);
    this.known.set(hash, chain);
    return vertex;
  }

  refine(triangle: readonly Vertex[], levelsLeft: number): void {
    if (!this.refinement.isTooCoarse(triangle, levelsLeft)) {
      this.leaves++;
      this.classify(triangle, 0);
      return;
    }
    const [a, b, c] = triangle;
    const ab = withFieldValues(pointBetween(a, b, 0.5), this.set.fields);
    const bc = withFieldValues(pointBetween(b, c, 0.5), this.set.fields);
    const ca = withFieldValues(pointBetween(c, a, 0.5), this.set.fields);
    this.refine([a, ab, ca], levelsLeft - 1);
    this.refine([ab, b, bc], levelsLeft - 1);
    this.refine([ca, bc, c], levelsLeft - 1);
    this.refine([ab, bc, ca], levelsLeft - 1);
  }

  /** Walks the channels from `first` on, each taking or cutting what is left of the polygon. */
  private classify(whole: readonly Vertex[], first: number): void {
    const { channels } = this.set;
    let polygon = whole;
    for (let at = first; at < channels.length; at++) {
      const channel = channels[at];
      let cornersInside = 0;
      for (let i = 0; i < polygon.length; i++) if (depthIn(channel, polygon[i]) > 0) cornersInside++;
      if (cornersInside === 0 || (channel.slab && !isInSlab(polygon, channel.slab))) continue;
      if (cornersInside === polygon.length) {
        if (channel.pass) continue;
        this.emit(channel.key, polygon);
        return;
      }
      const { inside, outside } = cut(polygon, channel);
      if (channel.pass) this.classify(inside, at + 1);
      else this.emit(channel.key, inside);
      polygon = outside;
    }
    this.emit(this.defaultKey, polygon);
  }

  private emit(key: string, polygon: readonly Vertex[]): void {
    let soup = this.soups.get(key);
    if (!soup) {
      soup = new TriangleSoup();
      this.soups.set(key, soup);
    }
    emitPolygon(soup, polygon, this.set.reliefs);
  }
}

/** One geometry without index for every key that received a triangle. `geometry` must have normals. */
export function* splitByFields(
  geometry: BufferGeometry,
  regions: readonly RegionSpec[],
  defaultKey: string,
  maxDepth = 4,
): Generator<void, Map<string, BufferGeometry>> {
  const split = new Split(channelsOf(regions), defaultKey);
  const corners = (geometry.index ?? geometry.attributes.position).count;
  try {
    for (let at = 0; at < corners; at += 3) {
      split.refine(
        [split.corner(geometry, at), split.corner(geometry, at + 1), split.corner(geometry, at + 2)],
        maxDepth,
      );
      if (split.leaves < LEAVES_PER_STEP) continue;
      split.leaves = 0;
      yield;
    }
    return new Map([...split.soups].map(([key, soup]) => [key, soup.toGeometry()]));
  } finally {
    for (const soup of split.soups.values()) soup.release();
  }
}
