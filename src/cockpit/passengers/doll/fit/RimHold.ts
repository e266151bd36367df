/**
 * What a hand on the steering wheel keeps from frame to frame. In a narrow car the door leaves it another place on the rim
 * all of a sudden, and its elbow another way around: the hand slides there, and the elbow follows.
 */
import { Vector3 } from 'three';
import { approach } from '@/base/maths';

const SLIDES_RAD_PER_S = 5;
const ELBOW_RATE = 12;

export class RimHold {
  /** How far along the rim it is from where the wheel has turned it to, in radians. */
  slide = 0;
  /** Toward the elbow, from the shoulder. Nowhere until the hand takes the wheel. */
  private readonly elbow = new Vector3();

  private get isNew(): boolean {
    return this.elbow.lengthSq() === 0;
  }

  slideTo(angle: number, dt: number): void {
    this.slide = this.isNew ? angle : approach(this.slide, angle, SLIDES_RAD_PER_S * dt);
  }

  /** Turns `pole` back to where the elbow has got by now. */
  followElbow(pole: Vector3, dt: number): void {
    pole.normalize();
    const { elbow, isNew } = this;
    elbow.lerp(pole, isNew ? 1 : 1 - Math.exp(-ELBOW_RATE * dt)).normalize();
    pole.copy(elbow);
  }
}
