/** Finds a wing's legs a smooth place to stand, bends their feet to it, and keeps its planes clear of the body. */
import type { BufferGeometry } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { clamp } from '@/base/maths';
import { bend, evenly, type Vec3 } from '@/cars/fittings/shapes/solids';
import { type Deck, median, STEP_M } from './Deck';
import { slab } from './wingShapes';

/** Whatever meets the body reaches this far into it. */
export const SUNK_M = 0.004;

const SEARCH = {
  shiftSteps: 45,
  inwardsM: [0, 0.04, 0.08, 0.12, 0.16, 0.2],
  lengthShares: [1, 0.9, 0.8, 0.7, 0.6],
  innermostM: 0.15,
  marginM: 0.015,
} as const;
/** What spoils a footprint: slopes against the deck's own, a slope sideways, and a ridge under the foot. */
const ROUGH = { sharp: 1.2, falling: 0.35, rising: -0.45, sideways: 0.45, ridgeM: 0.005 } as const;
const PAD = { widerM: 0.024, widerOnRailM: 0.006, longerM: 0.03, heightM: 0.008 } as const;
const CLEARANCE = { airM: 0.015, highestLiftM: 0.3, fromSideM: 0.12 } as const;

/** The right one of a pair of feet: its centre, its length along the car and its thickness across. */
export interface Leg {
  x: number;
  z: number;
  len: number;
  thick: number;
}

/** A plate of a wing for the clearance test. With `x` it is the right one of a pair. */
export interface WingPlane {
  size: Vec3;
  x?: number;
  y: number;
  z: number;
  tilt: number;
}

function padWidth(deck: Deck, { thick }: Leg): number {
  return thick + (deck.spec.bed ? PAD.widerOnRailM : PAD.widerM);
}

/** Answers, for a foot shifted by whole steps and of a given length, on how many rough samples it stands. */
function roughnessUnder(deck: Deck, leg: Leg): (shift: number, len: number) => number {
  const offset = padWidth(deck, leg) / 2;
  const reach = Math.ceil((leg.len / 2 + SEARCH.marginM) / STEP_M) + SEARCH.shiftSteps;
  const firstZ = leg.z - reach * STEP_M;
  const lines = [leg.x - offset, leg.x, leg.x + offset].map((x) => {
    const own = median(deck.slopes(x, leg.z - leg.len / 2 - 0.12, leg.len / 2 + 0.12));
    return deck.slopes(x, firstZ - STEP_M, (2 * reach + 1) * STEP_M).map((slope) => slope - own);
  });
  const bumpy = (slopes: number[], k: number) => {
    const neighbours = [slopes[k - 1], slopes[k + 1]];
    if (!(Math.abs(slopes[k]) <= ROUGH.sharp)) return true;
    if (slopes[k] > ROUGH.falling) return neighbours.some((slope) => slope > ROUGH.falling);
    return slopes[k] < ROUGH.rising && neighbours.some((slope) => slope < ROUGH.rising);
  };
  const tilted = (z: number) => {
    const [left, middle, right] = [-offset, 0, offset].map((dx) => deck.height(leg.x + dx, z));
    return (
      Math.abs(left - right) / (2 * offset) > ROUGH.sideways || Math.abs(middle - (left + right) / 2) > ROUGH.ridgeM
    );
  };
  const rough = lines[0].map((_, k) => {
    const z = firstZ + k * STEP_M;
    return deck.isAheadOfLid(z) || lines.some((slopes) => bumpy(slopes, k)) || tilted(z);
  });
  return (shift, len) => {
    const half = Math.round((len / 2 + SEARCH.marginM) / STEP_M);
    return rough.slice(reach + shift - half, reach + shift + half + 1).filter(Boolean).length;
  };
}

/** On a pick-up the legs take the bed's rails; elsewhere they step in from a shoulder that falls away. */
function startingLeg(deck: Deck, leg: Leg): Leg {
  const { bed, width } = deck.spec;
  if (bed) return { ...leg, x: width / 2 - 0.75 * bed.rail, thick: Math.min(leg.thick, 0.3 * bed.rail) };
  let { x } = leg;
  const slips = (end: number) => deck.steep(x + leg.thick / 2, leg.z + (end * leg.len) / 2);
  for (let tries = 0; tries < 30 && x > SEARCH.innermostM && [-1, 1].some(slips); tries++) x -= STEP_M;
  return { ...leg, x };
}

/** The nearest smooth footprint: slid along the car, then shortened, then moved inwards; else the least rough one. */
export function* placeWingLegs(deck: Deck, wanted: Leg): Generator<void, Leg> {
  const start = startingLeg(deck, wanted);
  const shifts = Array.from({ length: 2 * SEARCH.shiftSteps + 1 }, (_, k) => (k % 2 ? (k + 1) / 2 : -k / 2));
  for (const inwards of deck.spec.bed ? [0] : SEARCH.inwardsM) {
    const leg = { ...start, x: Math.max(SEARCH.innermostM, start.x - inwards) };
    const roughness = roughnessUnder(deck, leg);
    for (const share of SEARCH.lengthShares) {
      const shift = shifts.find((steps) => roughness(steps, share * leg.len) === 0);
      if (shift !== undefined) return { ...leg, z: leg.z + shift * STEP_M, len: share * leg.len };
    }
    yield;
  }
  const len = Math.min(...SEARCH.lengthShares) * start.len;
  const roughness = roughnessUnder(deck, start);
  const least = shifts.reduce((best, shift) => (roughness(shift, len) < roughness(best, len) ? shift : best));
  return { ...start, z: start.z + least * STEP_M, len };
}

/** How far the planes must be raised to clear the body. */
export function wingClearance(deck: Deck, planes: readonly WingPlane[]): number {
  let lift = 0;
  for (const { size, x: centreX = 0, y, z, tilt } of planes) {
    const [w, h, chord] = size;
    for (const x of evenly(centreX - w / 2, centreX + w / 2, 6)) {
      if (Math.abs(x) > deck.spec.width / 2 - CLEARANCE.fromSideM) continue;
      for (const along of evenly(-chord / 2, chord / 2, 4)) {
        const underY = y - (h / 2) * Math.cos(tilt) - along * Math.sin(tilt);
        const underZ = z - (h / 2) * Math.sin(tilt) + along * Math.cos(tilt);
        lift = Math.max(lift, deck.height(x, underZ) + CLEARANCE.airM - underY);
      }
    }
  }
  return Math.min(CLEARANCE.highestLiftM, lift);
}

/** From which height a leg rises, by how much, and how far its top leans towards the tail for each metre of that. */
export interface LegRise {
  base: number;
  height: number;
  lean: number;
}

/** Stands a shape on the deck: its top stays level while its foot follows the surface. Answers it and its foot pad. */
export function legOnSurface(
  deck: Deck,
  shape: BufferGeometry,
  leg: Leg,
  { base, height, lean }: LegRise,
): BufferGeometry[] {
  const reach = leg.len / 2 + STEP_M;
  const upright = bend(shape, (x, y, z) => {
    const ground = Math.min(deck.height(leg.x + x, leg.z + clamp(z, -reach, reach)) - SUNK_M, base + height - 0.03);
    return [leg.x + x, base + y + (ground - base) * (1 - y / height), leg.z + z + lean * y];
  });
  const pad = slab([padWidth(deck, leg), PAD.heightM, leg.len + PAD.longerM], 1, 3);
  return [upright, bend(pad, (x, y, z) => [leg.x + x, deck.height(leg.x + x, leg.z + z) - 0.003 + y, leg.z + z])];
}

export interface Drape {
  /** The z at which the shape leaves the surface, at a lateral position. */
  edge(x: number): number;
  /** How far it drops for each metre beyond that edge. */
  droop: number;
  /** The surface is read no further out than this. */
  half: number;
  /** Where a vertex of the shape goes, its y counted from the surface. */
  place(x: number, y: number, z: number): Vec3;
}

export function drapeOnSurface(deck: Deck, shape: BufferGeometry, { edge, droop, half, place }: Drape): BufferGeometry {
  const edges = new Map<number, number>();
  return bend(shape, (...vertex) => {
    const [x, y, z] = place(...vertex);
    const onBody = Math.min(Math.abs(x), half);
    const edgeZ = getOrMake(edges, onBody, edge);
    return [x, deck.height(onBody, Math.min(z, edgeZ)) - SUNK_M + y - Math.max(0, z - edgeZ) * droop, z];
  });
}
