/**
 * The driver's hands on the rim. They turn with the wheel as far as arms can; then each lets go, and slides back to
 * where it rests.
 */
import { MathUtils, Matrix4, Quaternion, Vector3 } from 'three';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import type { SteeringWheel } from '../steeringWheel/wheelRecords';
import type { DriverGrip } from './doll/Passenger';

/** Angles are counted from the top of the rim, towards the right. */
const REST = 72 * MathUtils.DEG2RAD;
const LETS_GO = 2.45;
/** While the wheel stands straight, a hand that lies this far off goes back as well. */
const STRAIGHT = { wheel: 0.08, hand: 0.04 } as const;
const SLIDE = { least: 1.2, rate: 10, there: 0.001 } as const;
const LONGEST_STEP_S = 0.05;
/** The rim's share of the radius that the palm closes on; and the palm's place around it, in metres. */
const PALM = { radius: 0.97, z: 0.012, outward: 0.03, toDriver: 0.045 } as const;

/** `a` is its place on the rim, `v` the same as it is seen: less the wheel's turn. */
interface Hand {
  readonly rest: number;
  a: number;
  v: number;
  slides: boolean;
}

function moveHand(hand: Hand, turn: number, dt: number): void {
  const { rest } = hand;
  if (!hand.slides) {
    hand.v = hand.a - turn;
    const off = Math.abs(hand.v - rest);
    hand.slides = off > LETS_GO || (Math.abs(turn) < STRAIGHT.wheel && off > STRAIGHT.hand);
  }
  if (!hand.slides) return;
  const left = rest - hand.v;
  const step = Math.max(SLIDE.least * dt, Math.abs(left) * (1 - Math.exp(-SLIDE.rate * dt)));
  hand.v += Math.sign(left) * Math.min(Math.abs(left), step);
  if (Math.abs(rest - hand.v) <= SLIDE.there) {
    hand.v = rest;
    hand.slides = false;
  }
  hand.a = hand.v + turn;
}

/** The doll asks for its left hand first, and that moves both. */
export function makeGrip({ spin }: SteeringWheel, { wheelR }: CabinFrame): DriverGrip {
  const startHand = (rest: number): Hand => ({ rest, a: rest + spin.rotation.z, v: rest, slides: false });
  const left = startHand(-REST);
  const right = startHand(REST);
  const radius = wheelR * PALM.radius;
  const across = new Vector3();
  const toDriver = new Vector3();
  const outward = new Vector3();
  const basis = new Matrix4();
  const spinTurn = new Quaternion();
  let movedAt = performance.now();

  return (side, position, turn) => {
    if (side < 0) {
      const now = performance.now();
      const dt = Math.min(LONGEST_STEP_S, (now - movedAt) / 1000);
      movedAt = now;
      moveHand(left, spin.rotation.z, dt);
      moveHand(right, spin.rotation.z, dt);
    }
    const { v } = side < 0 ? left : right;
    const angle = v + spin.rotation.z;
    const sin = Math.sin(angle);
    const cos = Math.cos(angle);
    toDriver.set(-0.3 * sin, -0.3 * cos, 0.9).normalize();
    outward.set(0.9 * sin, 0.9 * cos, 0.3).normalize();
    across.crossVectors(toDriver, outward);
    turn.setFromRotationMatrix(basis.makeBasis(across, toDriver, outward));
    turn.premultiply(spin.getWorldQuaternion(spinTurn));
    position.set(sin * radius, cos * radius, PALM.z);
    position.addScaledVector(outward, PALM.outward).addScaledVector(toDriver, PALM.toDriver);
    position.applyMatrix4(spin.matrixWorld);
  };
}
