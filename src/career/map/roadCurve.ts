/**
 * Where everything on the career map lies. One road winds from the first fase toward negative z; stages, gates and
 * region labels stand on it, and a table by depth tells every builder where the road runs and how it is turned.
 */
import { CatmullRomCurve3, Vector3 } from 'three';
import { clamp, lerp } from '@/base/maths';
import type { CarreiraMap3d } from './CarreiraMap3d';
import { type LandKey, REGION_LOOKS, type RegionLook } from './regionLooks';

/** A fase's place. */
export interface MapStage {
  /** The point on the road. */
  readonly p: Vector3;
  /** That point as a share of the road's length. */
  u: number;
}

/** The entrance of a chapter. */
export interface MapGate {
  /** The point on the road. */
  readonly p: Vector3;
  readonly nome: string;
  readonly id: number;
  readonly futuro: boolean;
}

export interface MapRegionLabel {
  /** The point on the road. */
  readonly p: Vector3;
  readonly nome: RegionLook['nome'];
}

/** The road's centre and direction at every half metre of its length. `z` falls from the first entry to the last. */
export interface DepthTable {
  readonly z: Float32Array;
  readonly x: Float32Array;
  readonly dx: Float32Array;
  readonly dz: Float32Array;
}

/** Of a road that has not been laid yet. */
export const NO_DEPTHS: DepthTable = {
  z: new Float32Array(1),
  x: new Float32Array(1),
  dx: new Float32Array(1),
  dz: new Float32Array(1),
};

/** Metres of road for each fase. */
export const STEP_M = 26;
/** The road's edge, and where the land beside it begins. */
export const ROAD = { width: 7.4, half: 3.7, inner: 3.92 } as const;

const LAYOUT = {
  leadIn: [196, 40, 18],
  leadOut: [40, 196],
  betweenChapters: 20,
  gateAhead: 0.6 * STEP_M,
  /** An announced chapter: its gate, and the bare road behind it. */
  future: { gate: 23, road: 110, sway: 0.5 },
} as const;
const SWAY = { metres: 11, rate: 0.9, phase: 0.4 } as const;

const SEARCH = { samples: 600, refinements: 20, stageSamples: 1200, nearM2: 4, stepBack: 2 } as const;
const TABLE = { spacingM: 0.5, least: 200, leastDz: 0.5, entriesPerStep: 1000 } as const;
/** How much of the road each fase beyond the ends is worth. */
const BEYOND = { before: 0.02, after: 0.035, focus: 0.6 } as const;
const AHEAD_OF_FIRST_M = 13;
const BEHIND_LAST_M = 20.8;
const CURVE_SEGMENTS_PER_POINT = 12;
const DIRECTION_REACH_M = 1.5;

const probe = new Vector3();

const swayAt = (k: number): number => SWAY.metres * Math.sin(SWAY.rate * k + SWAY.phase);

/** Draws the road through fases and gates, and measures it. */
export function* layout(map: CarreiraMap3d): Generator<void> {
  const points = placeChapters(map);
  map.curve = new CatmullRomCurve3(points, false, 'centripetal');
  map.curve.arcLengthDivisions = CURVE_SEGMENTS_PER_POINT * points.length;
  for (const { p } of map.gates) {
    yield;
    map.curve.getPointAt(nearestU(map, p), p);
  }
  yield* findStages(map);
  map.depths = yield* measureDepths(map);
  map.maxFocus = map.stages.length - 1 + BEYOND.focus;
}

/** Places fases, gates and region labels, and answers the points that the road runs through. */
function placeChapters(map: CarreiraMap3d): Vector3[] {
  const points = LAYOUT.leadIn.map((z) => new Vector3(0, 0, z));
  let z = 0;
  let k = 0;
  for (const { id, nome, futuro = false, nodes } of map.o.chapters) {
    const addGate = (p: Vector3) => map.gates.push({ p, nome, id, futuro });
    if (futuro) {
      const p = new Vector3(LAYOUT.future.sway * swayAt(k), 0, z - LAYOUT.future.gate);
      addGate(p.clone());
      z -= LAYOUT.future.road;
      k += 2;
      points.push(p, new Vector3(swayAt(k), 0, z));
      continue;
    }
    addGate(new Vector3(swayAt(k), 0, z + LAYOUT.gateAhead));
    for (const { reg } of nodes) {
      const p = new Vector3(swayAt(k), 0, z);
      const index = map.stages.length;
      if (index === 0 || map.nodes[index - 1].reg !== reg) {
        map.regioes.push({ p, nome: REGION_LOOKS[reg]?.nome ?? '' });
        map.regiaoIdx.push(index);
      }
      points.push(p);
      map.stages.push({ p, u: 0 });
      z -= STEP_M;
      k++;
    }
    z -= LAYOUT.betweenChapters;
  }
  for (const beyond of LAYOUT.leadOut) points.push(new Vector3(swayAt(k), 0, z - beyond));
  return points;
}

/** Walks the road once, since the stages stand on it in order. */
function* findStages(map: CarreiraMap3d): Generator<void> {
  const { stageSamples, nearM2, stepBack } = SEARCH;
  let from = 0;
  for (const stage of map.stages) {
    yield;
    let best = Number.POSITIVE_INFINITY;
    for (let sample = from; sample <= stageSamples; sample++) {
      const distance = map.curve.getPointAt(sample / stageSamples, probe).distanceToSquared(stage.p);
      if (distance < best) {
        best = distance;
        from = sample;
      } else if (distance > nearM2) break;
    }
    // On a long road the samples are metres apart, and the car would stand beside its marker.
    stage.u = refineU(map, stage.p, from / stageSamples, 1 / stageSamples);
    from = Math.max(0, from - stepBack);
  }
}

/** The place on the road that is nearest to a point, as a share of its length. */
export function nearestU(map: CarreiraMap3d, point: Vector3): number {
  let nearest = 0;
  let best = Number.POSITIVE_INFINITY;
  for (let sample = 0; sample <= SEARCH.samples; sample++) {
    const distance = map.curve.getPointAt(sample / SEARCH.samples, probe).distanceToSquared(point);
    if (distance >= best) continue;
    best = distance;
    nearest = sample / SEARCH.samples;
  }
  return refineU(map, point, nearest, 1 / SEARCH.samples);
}

function refineU({ curve }: CarreiraMap3d, point: Vector3, around: number, reach: number): number {
  const distanceAt = (u: number) => curve.getPointAt(u, probe).distanceToSquared(point);
  let low = Math.max(0, around - reach);
  let high = Math.min(1, around + reach);
  for (let i = 0; i < SEARCH.refinements; i++) {
    const third = (high - low) / 3;
    if (distanceAt(low + third) < distanceAt(high - third)) high -= third;
    else low += third;
  }
  return (low + high) / 2;
}

/** The share of the road's length at a fase index, which may lie between two fases. */
export function uAt({ stages }: CarreiraMap3d, f: number): number {
  if (stages.length === 0) return 0;
  const index = clamp(f, 0, stages.length - 1);
  const before = Math.floor(index);
  const after = Math.min(before + 1, stages.length - 1);
  return lerp(stages[before].u, stages[after].u, index - before);
}

/** The point of the road at a fase index; a little of the road lies before the first fase and after the last. */
export function at(map: CarreiraMap3d, f: number, out: Vector3): Vector3 {
  const last = map.stages.length - 1;
  if (last < 0) return out.set(0, 0, 0);
  const beyond = f <= 0 ? BEYOND.before * f : f > last ? BEYOND.after * (f - last) : 0;
  return map.curve.getPointAt(clamp(uAt(map, f) + beyond, 0, 1), out);
}

/** The look-ups by depth are asked for every tree and every window, so they don't search the curve. */
function* measureDepths({ curve }: CarreiraMap3d): Generator<void, DepthTable> {
  const count = Math.max(TABLE.least, Math.ceil(curve.getLength() / TABLE.spacingM));
  const make = () => new Float32Array(count + 1);
  const depths: DepthTable = { z: make(), x: make(), dx: make(), dz: make() };
  for (let k = 0; k <= count; k++) {
    if (k % TABLE.entriesPerStep === 0) yield;
    curve.getPointAt(k / count, probe);
    depths.x[k] = probe.x;
    depths.z[k] = probe.z;
  }
  for (let k = 0; k <= count; k++) {
    const [before, after] = [Math.max(0, k - 1), Math.min(count, k + 1)];
    const dx = depths.x[after] - depths.x[before];
    const dz = depths.z[after] - depths.z[before];
    const length = Math.hypot(dx, dz) || 1;
    depths.dx[k] = dx / length;
    depths.dz[k] = dz / length;
  }
  return depths;
}

/** The place of a depth in the table, between two of its entries. */
function tAt({ z: depths }: DepthTable, z: number): number {
  const last = depths.length - 1;
  if (z >= depths[0]) return 0;
  if (z <= depths[last]) return last;
  let low = 0;
  let high = last;
  while (high - low > 1) {
    const middle = (low + high) >> 1;
    if (depths[middle] > z) low = middle;
    else high = middle;
  }
  return low + (depths[low] - z) / Math.max(1e-6, depths[low] - depths[high]);
}

function lerpT(values: Float32Array, t: number): number {
  const before = Math.floor(t);
  return lerp(values[before], values[Math.min(before + 1, values.length - 1)], t - before);
}

/** The road's centre at a depth. */
export function roadX(map: CarreiraMap3d, z: number): number {
  if (map.stages.length === 0) return 0;
  const { depths } = map;
  return lerpT(depths.x, tAt(depths, z));
}

/** The point at a depth that lies `d` metres from the road's centre, measured square to the road. */
export function offX(map: CarreiraMap3d, z: number, side: number, d: number): number {
  const { depths } = map;
  const t = tAt(depths, z);
  return lerpT(depths.x, t) + (side * d) / Math.max(TABLE.leastDz, Math.abs(lerpT(depths.dz, t)));
}

/** How the road is turned about the vertical. */
export function ang(map: CarreiraMap3d, z: number): number {
  const { depths } = map;
  const t = tAt(depths, z);
  return Math.atan2(lerpT(depths.dx, t), lerpT(depths.dz, t));
}

/** The direction of travel. */
export function dirAt(map: CarreiraMap3d, z: number, out: Vector3): Vector3 {
  const dx = roadX(map, z - DIRECTION_REACH_M) - roadX(map, z + DIRECTION_REACH_M);
  return out.set(dx, 0, -2 * DIRECTION_REACH_M).normalize();
}

/** The fase at a depth: -1 without fases, and their number beyond the last one. */
export function idxAt({ stages }: CarreiraMap3d, z: number): number {
  if (stages.length === 0) return -1;
  if (z >= stages[0].p.z + AHEAD_OF_FIRST_M) return 0;
  if (z < stages[stages.length - 1].p.z - BEHIND_LAST_M) return stages.length;
  let low = 0;
  let high = stages.length - 1;
  while (high - low > 1) {
    const middle = (low + high) >> 1;
    if (stages[middle].p.z >= z) low = middle;
    else high = middle;
  }
  return Math.abs(stages[low].p.z - z) <= Math.abs(stages[high].p.z - z) ? low : high;
}

export function regAt(map: CarreiraMap3d, z: number): LandKey {
  return map.nodes[idxAt(map, z)]?.reg ?? 'futuro';
}
