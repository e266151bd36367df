/**
 * Where a hand reaches for, in the chest's frame. In the middle of a gesture the next one may want it elsewhere, or
 * nowhere: it gets there from where it was.
 */
import { Vector3 } from 'three';

type Place = readonly [x: number, y: number, z: number];

const LEAST = 0.01;
const FOLLOWS_PER_S = 10;
const ELBOW: Place = [1, -0.3, 0.2];

const mirrored = new Vector3();

export class HandReach {
  readonly goal = new Vector3();
  /** Toward which the elbow points. */
  readonly pole = new Vector3();
  isUp = false;

  constructor(private readonly side: -1 | 1) {}

  /** `weight` is how much the pose wants it there. Places are those of a right hand. */
  aim(weight: number, dt: number, to?: Place, elbowTo = ELBOW): void {
    const share = this.isUp ? 1 - Math.exp(-FOLLOWS_PER_S * dt) : 1;
    this.isUp = weight > LEAST && (this.isUp || to !== undefined);
    if (!to) return;
    this.goal.lerp(mirrored.set(this.side * to[0], to[1], to[2]), share);
    this.pole.lerp(mirrored.set(this.side * elbowTo[0], elbowTo[1], elbowTo[2]), share);
  }
}
