/**
 * Finds the flat rear deck of a built car, from which a lid can be cut. Pure geometry in the car's own frame: x runs
 * across, y up, and z along the car with the rear end at positive z.
 */
import { type Box3, BufferAttribute, BufferGeometry, type Mesh, MeshBasicMaterial } from 'three';
import { lerp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { SurfaceProbeGrid } from '@/cars/geometry/SurfaceProbeGrid';
import { elementCount, meshesUnder } from '@/cars/geometry/vertexBuffers';
import { CarFrame, cornersOf } from './CarFrame';

export type MeasuredCar = Pick<BuiltCar, 'group' | 'length' | 'width'>;

/** The deck from its rear edge to its front edge. */
export interface TrunkDeck {
  zRear: number;
  zFront: number;
  /** Half-widths at the stations `zs`. */
  hw: number[];
  zs: number[];
  yDeck: number;
}

/** The body's triangles near the rear end. */
export interface DeckTris {
  count: number;
  /** Roughly the top of the body. */
  maxY: number;
  /** Only what lies below this height counts as surface. */
  cap: number;
  probe: SurfaceProbeGrid;
}

export interface FoundDeck {
  deck: TrunkDeck;
  tris: DeckTris;
  /** A rear wing stands above the deck. */
  winged: boolean;
}

const SOUP = { rearM: 1.7, panelShare: 0.45, fewest: 20, smallestArea: 1e-9 } as const;
const WING_CAP = 0.8;
const ROOF_SHARE = 0.8;
const ABOVE_ANY_CAR = 100;
const HAIRLINE = 1e-4;
const PROFILE = { stepM: 0.02, behindM: 0.2, rearM: 1.6, bumperTopM: 0.6 } as const;
const FLAT = {
  slope: 0.3,
  sameHeight: 0.14,
  steepestUp: 0.5,
  steepestDown: -0.6,
  edgeDrop: 0.06,
  ledgeSamples: 6,
} as const;
const DECK = { shortestM: 0.32, roofShare: 0.84, stations: 7 } as const;
const WIDTH = { fromM: 0.05, stepM: 0.03, drop: 0.045, insetM: 0.07, leastM: 0.25, flareM: 0.16 } as const;
/** The rectangle that the interior sinks into the deck. */
export const DECK_INSET = { share: 0.9, front: 0.05, rear: 0.06 } as const;
const EVENNESS = { across: 7, along: 5, most: 0.2 } as const;

/** Only long panels count: what else there is lies on them. */
function longPanels({ group, length }: MeasuredCar): Mesh[] {
  return meshesUnder(group).filter(({ name, material, geometry }) => {
    if (name === 'wheels' || [material].flat().some((one) => one instanceof MeshBasicMaterial)) return false;
    if (!geometry.attributes.position) return false;
    if (!geometry.boundingBox) geometry.computeBoundingBox();
    const { min, max } = geometry.boundingBox as Box3;
    return max.z - min.z >= SOUP.panelShare * length;
  });
}

/** Writes the triangles that reach behind `zLimit`, but for upright ones, and answers where the next may go. */
function keepRear(points: Float32Array, corners: ArrayLike<number>, zLimit: number, soup: Float32Array, from: number) {
  let next = from;
  for (let at = 0; at + 2 < corners.length; at += 3) {
    const a = 3 * corners[at];
    const b = 3 * corners[at + 1];
    const c = 3 * corners[at + 2];
    const z = points[a + 2];
    if (z < zLimit && points[b + 2] < zLimit && points[c + 2] < zLimit) continue;
    const x = points[a];
    const area = (points[b + 2] - z) * (points[c] - x) - (points[b] - x) * (points[c + 2] - z);
    if (Math.abs(area) < SOUP.smallestArea) continue;
    for (let axis = 0; axis < 3; axis++) {
      soup[next + axis] = points[a + axis];
      soup[next + 3 + axis] = points[b + axis];
      soup[next + 6 + axis] = points[c + axis];
    }
    next += 9;
  }
  return next;
}

export function collectDeckTris(car: MeasuredCar, zLimit: number): DeckTris {
  const frame = new CarFrame(car.group);
  const panels = longPanels(car).map((mesh) => ({ mesh, top: frame.boundsOf(mesh).max }));
  const rear = panels.filter(({ top }) => top.z >= zLimit).map(({ mesh }) => mesh);
  const soup = new Float32Array(3 * rear.reduce((sum, { geometry }) => sum + elementCount(geometry), 0));
  let end = 0;
  for (const mesh of rear) end = keepRear(frame.pointsOf(mesh), cornersOf(mesh), zLimit, soup, end);
  const geometry = new BufferGeometry().setAttribute('position', new BufferAttribute(soup.subarray(0, end), 3));
  return {
    count: end / 9,
    maxY: Math.max(0, ...panels.map(({ top }) => top.y)),
    cap: Number.POSITIVE_INFINITY,
    probe: new SurfaceProbeGrid(geometry, 'y'),
  };
}

/** −∞ where there is no surface. */
export function surfaceHeight({ probe, cap }: DeckTris, x: number, z: number): number {
  const from = Math.min(cap, ABOVE_ANY_CAR);
  const hit = probe.hit(x, z, from, -1) ?? Number.NEGATIVE_INFINITY;
  // A ray may slip through the hairline between two panels, but not beside it too.
  return Math.max(hit, probe.hit(x + HAIRLINE, z + HAIRLINE, from, -1) ?? hit);
}

/** The samples [rear, front] of the first even stretch of the profile, which begins at the rear end. */
function flatRun(heights: readonly number[], from: number): [rear: number, front: number] | null {
  const { stepM } = PROFILE;
  const last = heights.length - 3;
  let start = from;
  const isFlat = (i: number) => heights[i + 2] > 0 && Math.abs(heights[i + 2] - heights[i]) / (2 * stepM) < FLAT.slope;
  while (start < last && !isFlat(start)) start++;
  if (start >= last) return null;
  const height = heights[start];
  let rear = from;
  while (rear < start && (heights[rear] < height - FLAT.edgeDrop || heights[rear] > height + FLAT.sameHeight)) rear++;
  let front = start;
  for (let next = start + 1; next < last; next++) {
    const slope = (heights[next + 3] - heights[next]) / (3 * stepM);
    if (!Number.isFinite(heights[next]) || Math.abs(heights[next] - height) > FLAT.sameHeight) break;
    if (slope > FLAT.steepestUp || slope < FLAT.steepestDown) break;
    front = next;
  }
  return [rear, front];
}

/** How far the surface reaches to the side before it drops away or meets a wall. The body is taken as symmetric. */
function halfWidthAt(tris: DeckTris, z: number, width: number): number {
  const middle = surfaceHeight(tris, 0, z);
  const goesOn = (height: number) => height >= middle - WIDTH.drop && height <= middle + FLAT.sameHeight;
  let x: number = WIDTH.fromM;
  while (x < width / 2 && goesOn(surfaceHeight(tris, x, z))) x += WIDTH.stepM;
  return Math.max(WIDTH.leastM, x - WIDTH.insetM);
}

/** The heights of the surface over the rectangle that the interior takes. */
export function deckHeights({ hw, zFront, zRear }: TrunkDeck, heightAt: (x: number, z: number) => number): number[] {
  const half = DECK_INSET.share * Math.min(...hw);
  const [front, rear] = [zFront + DECK_INSET.front, zRear - DECK_INSET.rear];
  const heights: number[] = [];
  for (let column = 0; column < EVENNESS.across; column++) {
    const x = lerp(-half, half, column / (EVENNESS.across - 1));
    for (let row = 0; row < EVENNESS.along; row++) {
      heights.push(heightAt(x, lerp(front, rear, row / (EVENNESS.along - 1))));
    }
  }
  return heights.filter((height) => height > 0 && Number.isFinite(height));
}

export function measureDeck({ length, width }: MeasuredCar, tris: DeckTris): TrunkDeck | null {
  const { stepM } = PROFILE;
  const zOf = (sample: number) => length / 2 + PROFILE.behindM - sample * stepM;
  const samples = Math.ceil((PROFILE.behindM + PROFILE.rearM) / stepM);
  const heights = Array.from({ length: samples }, (_, i) => surfaceHeight(tris, 0, zOf(i)));
  const begin = heights.findIndex((height) => height > PROFILE.bumperTopM);
  if (begin < 0) return null;

  let run = flatRun(heights, begin);
  // A short ledge, such as a bumper's top, is passed over.
  if (run && (run[1] - run[0]) * stepM < DECK.shortestM) run = flatRun(heights, run[1] + FLAT.ledgeSamples);
  if (!run) return null;
  const [rear, front] = run;
  const yDeck = heights[rear + Math.floor((front - rear) / 2)];
  const [zRear, zFront] = [zOf(rear), zOf(front)];
  if (yDeck > DECK.roofShare * tris.maxY || zRear - zFront < DECK.shortestM) return null;

  const zs = Array.from({ length: DECK.stations }, (_, n) => lerp(zRear, zFront, n / (DECK.stations - 1)));
  const widths = zs.map((z) => halfWidthAt(tris, z, width));
  const widest = Math.min(...widths) + WIDTH.flareM;
  const deck = { zRear, zFront, hw: widths.map((half) => Math.min(half, widest)), zs, yDeck };
  const surface = deckHeights(deck, (x, z) => surfaceHeight(tris, x, z));
  return Math.max(...surface) - Math.min(...surface) > EVENNESS.most ? null : deck;
}

/** A wing leaves some of the deck open to the sky. */
function isUnderRoof(deck: TrunkDeck, tris: DeckTris): boolean {
  const open = { ...tris, cap: Number.POSITIVE_INFINITY };
  const heights = deckHeights(deck, (x, z) => surfaceHeight(open, x, z));
  return heights.filter((height) => height > tris.cap).length > ROOF_SHARE * heights.length;
}

export function findDeck(car: MeasuredCar): FoundDeck | null {
  const tris = collectDeckTris(car, car.length / 2 - SOUP.rearM);
  if (tris.count < SOUP.fewest) return null;
  const plain = measureDeck(car, tris);
  if (plain) return { deck: plain, tris, winged: false };
  tris.cap = WING_CAP * tris.maxY;
  const covered = measureDeck(car, tris);
  return covered && !isUnderRoof(covered, tris) ? { deck: covered, tris, winged: true } : null;
}
