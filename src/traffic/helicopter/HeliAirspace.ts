/**
 * Where a helicopter may fly, read from the route alone: how much room the roadside leaves at a height, and how high
 * it must be to pass what spans the road.
 */
import { lerp } from '@/base/maths';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { type BiomeId, CHUNK_LENGTH, type PlainZone, type RouteSegment } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';

/** Something beside the road: metres beyond the shoulder, and its height. */
type Wall = readonly [beyondM: number, heightM: number];
type Walls = readonly Wall[];

// biome-ignore format: a table. The right side is like the left unless it is given.
const WALLS: Readonly<Record<PlainZone | BiomeId, { left: Walls; right?: Walls }>> = {
  city:        { left: [[5.5, 72]] },
  open:        { left: [[35, 21]] },
  autobahn:    { left: [[35, 21]] },
  interchange: { left: [[6, 15], [35, 21]] },
  beach:       { left: [],                     right: [[20, 19]] },
  tunnel:      { left: [[0.3, 21], [8, 58]] },
  viaduct:     { left: [] },
  velmir:      { left: [[2, 12], [28.4, 35]],  right: [[5.2, 35]] },
  marginal:    { left: [[80, 76]],             right: [[15, 11], [45, 71]] },
  orla:        { left: [[5, 10], [110, 160]],  right: [[6, 47]] },
  monumental:  { left: [[29, 57]] },
  serra:       { left: [[1.5, 18], [40, 190]] },
  neve:        { left: [[0.5, 10], [40, 200]] },
  descida:     { left: [[1, 26], [34, 90]],    right: [] },
  tunel:       { left: [[0.3, 19]] },
  ponte:       { left: [[0.5, 140]] },
};

/** The street lamps, which reach out over the outer lanes. */
const LAMPS = { overhangM: 2.5, outermostX: 6, heightM: 9.4, biomeHeightM: 13.3 } as const;

/** Something over the road: how far it reaches before and beyond its place, and its heights. */
type SpanShape = readonly [beforeM: number, beyondM: number, bottomM: number, topM: number];

/** By the role of a chunk, at its centre. */
const OVERHEAD_SPANS: Readonly<Partial<Record<string, SpanShape>>> = {
  deck: [10.5, 10.5, 11.8, 14.4],
  bridgeR: [8.5, 8.5, 11.8, 14.4],
  bridgeL: [8.5, 8.5, 11.8, 14.4],
  gantry: [1.5, 1.5, 9.5, 13.2],
  portico: [1.6, 1.6, 11.3, 13.1],
  'b3-e0': [3.5, 3.5, 89, 124],
};
const OVERPASS: SpanShape = [7, 7, 11.3, 14.2];
const SIGN_GANTRY: SpanShape = [1.5, 1.5, 9.4, 13.4];
const SIGN_PLACES = { intoHighwayM: 108, beforeInterchangeM: [900, 250] } as const;
const TUNNEL = { lipM: 4, tubeTopM: 10.4, hill: [4, 156, 0, 36.6], exit: [4, 4, 0, 20.2] } as const;

const HELI = {
  rotorM: 5.9,
  lengthM: 7.4,
  tailPadM: 0.6,
  /** With the rotor this far above a wall only the cabin needs room. */
  rotorOverM: 1.3,
  cabinM: 2.2,
  /** This far above anything, it is clear of it. */
  clearOverM: 3.4,
  /** This far under a span it flies through: nobody climbs over a bridge's pylon. */
  clearUnderM: 30,
} as const;
const SAMPLING = { everyM: 12, mostIntervals: 24, chunkSpillM: 16, spanWindowM: 400 } as const;

export const UNLIMITED = 10_000;

/** Metres of room from the road's centre to each side, and the lowest altitude allowed. */
export class AirLimits {
  left = UNLIMITED;
  right = UNLIMITED;
  floor = 0;
}

/** A stretch of road distances for the walls, a longer one for the spans, and how the helicopter flies there. */
export class AirQuery {
  from = 0;
  to = 0;
  spansFrom = 0;
  spansTo = 0;
  height = 0;
  yaw = 0;
}

interface Span {
  a: number;
  b: number;
  bottom: number;
  top: number;
}

export class HeliAirspace {
  /** The spans between two road distances of one route; listed anew every few hundred metres. */
  readonly spans: Span[] = [];
  spanFrom = 0;
  spanTo = 0;
  spanRoute: RouteGenerator | null = null;

  constructor(readonly road: { readonly route: RouteGenerator; readonly worldDistance: number }) {}
}

/** A tunnel has its mountain beside it, whatever biome it lies in. */
export function roadsideWalls({ type, biome }: RouteSegment, side: number): Walls {
  const row = type === 'tunnel' ? type : (biome ?? (type === 'biome' ? 'open' : type));
  const { left, right = left } = WALLS[row];
  return side < 0 ? left : right;
}

/** Fills `out` with the tightest limits of the stretch. */
export function airLimits(space: HeliAirspace, query: AirQuery, out: AirLimits): AirLimits {
  const { route } = space.road;
  const intervals = Math.min(SAMPLING.mostIntervals, Math.ceil((query.to - query.from) / SAMPLING.everyM) || 1);
  out.left = out.right = UNLIMITED;
  for (let i = 0; i <= intervals; i++) {
    const d = lerp(query.from, query.to, i / intervals);
    const here = segmentOfChunk(route, d);
    // Buildings reach a little way into the next chunk.
    const before = segmentOfChunk(route, d - SAMPLING.chunkSpillM);
    narrowTo(out, route, here, d, query);
    if (before !== here) narrowTo(out, route, before, d, query);
  }
  out.floor = floorOver(space, query);
  return out;
}

function segmentOfChunk(route: RouteGenerator, d: number): RouteSegment {
  return route.segmentAt((Math.floor(d / CHUNK_LENGTH) + 0.5) * CHUNK_LENGTH);
}

function narrowTo(out: AirLimits, route: RouteGenerator, segment: RouteSegment, d: number, query: AirQuery): void {
  out.left = Math.min(out.left, roomBeside(segment, -1, ROAD_HALF_WIDTH + route.shoulderAt(d, -1), query));
  out.right = Math.min(out.right, roomBeside(segment, 1, ROAD_HALF_WIDTH + route.shoulderAt(d, 1), query));
}

function roomBeside(segment: RouteSegment, side: number, edgeX: number, query: AirQuery): number {
  let room = UNLIMITED;
  if (segment.type !== 'tunnel') {
    const lampsX = Math.min(edgeX - LAMPS.overhangM, LAMPS.outermostX);
    room = roomUpTo(lampsX, segment.biome ? LAMPS.biomeHeightM : LAMPS.heightM, query);
  }
  for (const wall of roadsideWalls(segment, side)) room = Math.min(room, roomUpTo(edgeX + wall[0], wall[1], query));
  return room;
}

function roomUpTo(wallX: number, wallHeight: number, { height, yaw }: AirQuery): number {
  if (height > wallHeight + HELI.clearOverM) return UNLIMITED;
  const across = Math.max(HELI.rotorM, HELI.lengthM * Math.abs(Math.sin(yaw)) + HELI.tailPadM);
  return Math.max(0, wallX - (height > wallHeight + HELI.rotorOverM ? HELI.cabinM : across));
}

function floorOver(space: HeliAirspace, { spansFrom, spansTo, height }: AirQuery): number {
  if (space.spanRoute !== space.road.route || spansFrom < space.spanFrom || spansTo > space.spanTo) {
    collectSpans(space, spansFrom - SAMPLING.spanWindowM, spansTo + SAMPLING.spanWindowM);
  }
  let floor = 0;
  for (const { a, b, bottom, top } of space.spans) {
    const near = b > spansFrom - HELI.lengthM && a < spansTo + HELI.lengthM;
    if (near && height > bottom - HELI.clearUnderM) floor = Math.max(floor, top + HELI.clearOverM);
  }
  return floor;
}

function collectSpans(space: HeliAirspace, from: number, to: number): void {
  const { route } = space.road;
  space.spans.length = 0;
  space.spanFrom = from;
  space.spanTo = to;
  space.spanRoute = route;
  for (const d of route.overpasses) if (route.segmentAt(d).type !== 'city') addSpan(space, d, OVERPASS);
  for (const { start } of route.highways) addSpan(space, start + SIGN_PLACES.intoHighwayM, SIGN_GANTRY);
  for (const segment of route.segments) addSpansOf(space, segment);
}

function addSpansOf(space: HeliAirspace, { type, start, end, roles }: RouteSegment): void {
  if (end + HELI.lengthM + TUNNEL.hill[1] < space.spanFrom) return;
  if (type === 'interchange') {
    for (const beforeM of SIGN_PLACES.beforeInterchangeM) addSpan(space, start - beforeM, SIGN_GANTRY);
  } else if (type === 'tunnel') {
    addSpan(space, start, [TUNNEL.lipM, end - start + TUNNEL.lipM, 0, TUNNEL.tubeTopM]);
    addSpan(space, start, TUNNEL.hill);
    addSpan(space, end, TUNNEL.exit);
  }
  for (let chunk = 0; roles && chunk < roles.length; chunk++) {
    const shape = OVERHEAD_SPANS[roles[chunk]];
    if (shape) addSpan(space, start + (chunk + 0.5) * CHUNK_LENGTH, shape);
  }
}

function addSpan({ spans, spanFrom, spanTo }: HeliAirspace, d: number, [beforeM, beyondM, bottom, top]: SpanShape) {
  const a = d - beforeM;
  const b = d + beyondM;
  if (b > spanFrom - HELI.lengthM && a < spanTo + HELI.lengthM) spans.push({ a, b, bottom, top });
}
