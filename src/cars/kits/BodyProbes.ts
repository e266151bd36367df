/**
 * The questions that a factory part asks of the body that it goes on: where the faces are and how they curve, where
 * bonnet and deck end, how much room the arches leave. `front` picks the nose, which lies at −z, or the tail.
 */
import { getOrMake } from '@/base/collections/getOrMake';
import { lerp } from '@/base/maths';
import { type BuildContext, surfaceY, surfaceZ, topAt } from '@/cars/build/buildContext';
import { cabinSpan, type Outline, type Point2 } from '@/cars/catalogue/CarSpec';
import { plateHeight } from '@/cars/fittings/numberPlates';
import { barOf } from '@/cars/fittings/wrapBumper';
import { FaceMask } from './FaceMask';

/** A ray that misses is tried again this many times, each nearer to the centre line. */
const RETRIES = 30;
const FACE = { midStepM: 0.025, bottomStepM: 0.005, withinM: 0.16, highestBottomM: 0.45 } as const;
const CONTOUR = { stepM: 0.02, fromWheelM: 0.06, jumpM: 0.16 } as const;
const DECK = { stepM: 0.01, steps: 120, slopeOverM: 0.03, roomStepM: 0.02, fromGlassM: 0.08 } as const;
const BONNET = { stepM: 0.03, fallM: 0.04 } as const;

/** The sign of z that points out of that end. */
export function outwardsOf(front: boolean): number {
  return front ? -1 : 1;
}

/** Of several z, the one furthest out of that end. */
export function outermost(front: boolean, zs: readonly number[]): number {
  return front ? Math.min(...zs) : Math.max(...zs);
}

/** The z of a line of (x, z) points at |x|; beyond its end, that of its last point. */
export function zOn(contour: Outline, x: number): number {
  const across = Math.abs(x);
  const next = contour.findIndex(([pointX], k) => k > 0 && pointX >= across);
  if (next < 0) return contour[contour.length - 1][1];
  const [[x0, z0], [x1, z1]] = [contour[next - 1], contour[next]];
  return lerp(z0, z1, (across - x0) / (x1 - x0 || 1));
}

export function halfSpan(contour: Outline): number {
  return contour[contour.length - 1][0];
}

function firstHitInwards(x: number, hit: (x: number) => number | null): number | null {
  for (let k = 0; k <= RETRIES; k++) {
    const found = hit(x * (1 - k / RETRIES));
    if (found !== null) return found;
  }
  return null;
}

export class BodyProbes {
  /** The height of the underside. */
  readonly clearance: number;
  /** Along the doors; the record's width may include flares and loose fenders. */
  readonly width: number;
  private readonly masks = new Map<boolean, FaceMask>();

  constructor(private readonly build: BuildContext) {
    const { spec, measures } = build;
    const { frontZ, rearZ } = measures;
    this.clearance = spec.clearance;
    const doors = [rearZ - 0.25, (frontZ + rearZ) / 2, frontZ + 0.25];
    const halves = doors.flatMap((z) => [0.28, 0.42].map((up) => this.side(spec.clearance + up, z)));
    this.width = Math.min(spec.width, 2 * Math.max(...halves));
  }

  hitZ(front: boolean, x: number, y: number): number | null {
    const outwards = outwardsOf(front);
    return this.build.entry.probeZ.hit(x, y, outwards * this.build.spec.length, -outwards);
  }

  hitY(x: number, z: number): number | null {
    return topAt(this.build, x, z);
  }

  faceZ(front: boolean, x: number, y: number): number {
    return firstHitInwards(x, (at) => this.hitZ(front, at, y)) ?? surfaceZ(this.build, front, 0, y);
  }

  topY(x: number, z: number): number {
    return firstHitInwards(x, (at) => this.hitY(at, z)) ?? surfaceY(this.build, 0, z);
  }

  /** The body's half-width. */
  side(y: number, z: number): number {
    return this.build.entry.shell.halfWidth(y, z);
  }

  /** The outermost z of the centre line between two heights. */
  private faceMid(front: boolean, y0: number, y1: number): number {
    const hits: number[] = [];
    for (let y = y0; y <= y1; y += FACE.midStepM) {
      const z = this.hitZ(front, 0, y);
      if (z !== null) hits.push(z);
    }
    const { profile } = this.build.measures;
    if (hits.length > 0) return outermost(front, hits);
    return front ? profile.frontZ((y0 + y1) / 2) : profile.rearZ((y0 + y1) / 2);
  }

  /** The height at which the bumper's face begins, above whatever is cut away under it. */
  faceBottom(front: boolean): number {
    const { clearance } = this;
    const tip = this.faceMid(front, clearance + 0.12, clearance + 0.4);
    for (let y = clearance + 0.004; y < clearance + FACE.highestBottomM; y += FACE.bottomStepM) {
      const z = this.hitZ(front, 0, y);
      if (z !== null && outwardsOf(front) * (tip - z) < FACE.withinM) return y;
    }
    return clearance + 0.05;
  }

  /** A face in plan view as (x, z), from the centre line to where it turns into the flank or nears the wheel. */
  contour(front: boolean, y: number): Outline {
    const { spec, measures } = this.build;
    const outwards = outwardsOf(front);
    const limit = outwards * (front ? measures.frontZ : measures.rearZ) + spec.wheelR + CONTOUR.fromWheelM;
    const points: Point2[] = [];
    for (let x = 0; x <= spec.width / 2 + 0.05; x += CONTOUR.stepM) {
      const z = this.hitZ(front, x, y);
      if (z === null || outwards * z < limit || Math.abs(z - (points.at(-1)?.[1] ?? z)) > CONTOUR.jumpM) break;
      points.push([x, z]);
    }
    return points.length > 0 ? points : [[0, this.faceZ(front, 0, y)]];
  }

  /** Coming from the tail, the first point of the top that is flatter than `slope`. */
  deckEdge(x: number, slope = 0.75): { y: number; z: number } {
    const tail = this.build.spec.length / 2;
    let z = tail + 0.05;
    while (z > 0 && this.hitY(x, z) === null) z -= DECK.stepM;
    if (z <= 0) return { y: this.topY(x, tail - 0.2), z: tail - 0.2 };
    for (let step = 0; step < DECK.steps && z > 0; step++, z -= DECK.stepM) {
      const [y, ahead] = [this.hitY(x, z), this.hitY(x, z - DECK.slopeOverM)];
      if (y !== null && ahead !== null && Math.abs(ahead - y) < slope * DECK.slopeOverM) return { y, z };
    }
    return { y: this.topY(x, z), z };
  }

  /** How far ahead of its edge the deck stays no more than `tolerance` higher, and clear of the rear window. */
  deckRoom(x: number, edge: { y: number; z: number }, tolerance: number): number {
    const room = Math.max(0, edge.z + cabinSpan(this.build.spec).rear - DECK.fromGlassM);
    for (let ahead: number = DECK.roomStepM; ahead < room; ahead += DECK.roomStepM) {
      const y = this.hitY(x, edge.z - ahead);
      if (y === null || y > edge.y + tolerance) return ahead - DECK.roomStepM;
    }
    return room;
  }

  /** Half the length of a wheel arch's opening at a height. */
  archHalf(front: boolean, y: number): number {
    const { spec, measures } = this.build;
    const { r } = measures.arches[front ? 0 : 1];
    const belowHub = spec.wheelR - y;
    return Math.abs(belowHub) >= r ? 0 : Math.max(0.6 * spec.wheelR, Math.sqrt(r * r - belowHub * belowHub));
  }

  /** The z at which the flat of the bonnet ends and the nose falls away. */
  bonnetFront(): number {
    const { spec, measures } = this.build;
    let front = -measures.cabinFront - 0.4;
    for (let z = -measures.cabinFront - 0.3; z > -spec.length / 2; z -= BONNET.stepM) {
      const [here, behind] = [this.hitY(0, z), this.hitY(0, z + BONNET.stepM)];
      if (here === null || behind === null || behind - here > BONNET.fallM) break;
      front = z;
    }
    return front;
  }

  /** The lower edge of a bolt-on bumper; null on a car whose bumpers are formed in the body. */
  bumperBottom(front: boolean): number | null {
    const { bumpers } = this.build.spec;
    if (!bumpers) return null;
    const { y, h } = barOf(bumpers, front);
    return y - h / 2;
  }

  /** The height of a number plate's middle; null when the car wears none. */
  plateY(front: boolean): number | null {
    return this.build.look.plates === 'off' ? null : plateHeight(this.build, front);
  }

  /** Whether a lamp, a grille or a vent lies within `margin` of this spot of a face. */
  busy(front: boolean, x: number, y: number, margin = 0.01): boolean {
    const mask = getOrMake(this.masks, front, () => new FaceMask(this.build, front));
    return mask.busy(x, y, margin);
  }
}
