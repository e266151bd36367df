/** What a trail's rule knows of the car in one frame, and the few moves that all the rules are written with. */
import { Vector3 } from 'three';
import { randRange } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { particleScales } from '@/render/effects/particles';
import type { TrailParts } from './TrailParts';
import type { TrailStrip } from './TrailRibbons';

export type TrailCar = Pick<
  BuiltCar,
  'group' | 'glow' | 'reflection' | 'wheels' | 'wheelR' | 'pipes' | 'length' | 'width'
>;

export class TrailFrame {
  dt = 0;
  /** Seconds that the trail has run. */
  time = 0;
  /** The speed at which the road passes, and whether that is enough to lay anything on it. */
  scroll = 0;
  moving = false;
  boost = false;
  throttle = false;
  fx = particleScales();
  /** Just behind each rear tyre, and under the middle of the rear bumper. */
  readonly left = new Vector3();
  readonly right = new Vector3();
  readonly tail = new Vector3();
  /** Written by the heat trail: how strongly the air shimmers, and where. */
  heat = 0;
  readonly heatPoint = new Vector3();
}

export interface TrailRule {
  frame?(frame: TrailFrame): void;
  /** The car has grazed another on this side, −1 or 1. */
  burst?(side: number): void;
}

/** Builds the parts of one kind of trail and answers the rule that feeds them. */
export type TrailKind = (parts: TrailParts) => TrailRule;

/** Paces an emission: at most one round a frame, and no catching up after a long one. */
export class Pace {
  private waitedS = 0;

  due(dt: number, allowed: boolean, intervalS: number): boolean {
    this.waitedS += dt;
    if (!allowed || this.waitedS <= intervalS) return false;
    this.waitedS = 0;
    return true;
  }
}

/** Scratch vectors, for the place and the velocity of whatever is emitted next. */
export const at = new Vector3();
export const velocity = new Vector3();

/** A random offset within a range `width` wide. */
export const spread = (width: number): number => randRange(-width / 2, width / 2);

export const eitherSide = (): number => (Math.random() < 0.5 ? -1 : 1);

export const tyreOn = ({ left, right }: TrailFrame, side: number): Vector3 => (side < 0 ? left : right);

export const eitherTyre = (frame: TrailFrame): Vector3 => tyreOn(frame, eitherSide());

/** The first `perTyre` strips follow the left tyre, and as many after them the right. */
export function followTyres(strips: readonly TrailStrip[], frame: TrailFrame, perTyre = strips.length / 2): void {
  for (let i = 0; i < 2 * perTyre; i++) {
    const { x, z } = i < perTyre ? frame.left : frame.right;
    strips[i].follow(x, z, frame.dt, frame.moving);
  }
}
