/** The sparks that fly when a reward is claimed. One burst at a time, in two arrays that are never replaced. */
import { Color, type MeshBasicMaterial, PlaneGeometry, type Quaternion, Vector3 } from 'three';
import { randRange } from '@/base/maths';
import type { Studio3D } from '@/render/stage/Studio3D';
import type { RoadCol } from './roadColumns';
import { RoadLayer } from './roadLayers';

/**
 * Sets the room in the layer as well as the length of both arrays: 3 × 64 = 192 numbers, an x, y
 * and z for each spark.
 */
const COUNT = 64;
const LASTS_S = 1.1;
const COLOUR = new Color(0xffc84a);
const SIZE = { lying: 0.42, upright: 0.6 } as const;
const START = { speed: [2, 6.5], jitter: 0.6, aside: [0.4, 2], rise: [1.6, 4.2], y: 0.15 } as const;
const FLIGHT = { gravity: 9, drag: 1.5, lowest: 0.05 } as const;

const colour = new Color();
const at = new Vector3();

export class RoadSparks {
  readonly layer: RoadLayer;
  private readonly position = new Float32Array(3 * COUNT);
  private readonly velocity = new Float32Array(3 * COUNT);
  /**
   * In ms on the clock of `performance.now()`, so the `now` given to `fly` must come from the same
   * clock. -1 means that nothing is flying.
   */
  private startedAt = -1;
  private upright = false;

  constructor(stage: Studio3D, sprite: MeshBasicMaterial) {
    this.layer = new RoadLayer(stage.geo(new PlaneGeometry()), sprite, COUNT, 3, COLOUR);
    stage.scene.add(this.layer.mesh);
  }

  get flying(): boolean {
    return this.startedAt >= 0;
  }

  /** From the road in front of the claimed cell; to both sides when both were claimed. */
  burst({ cells }: RoadCol, centre: Vector3, upright: boolean, turn: Quaternion): void {
    const { premium, free } = cells;
    this.upright = upright;
    for (let nth = 0; nth < COUNT; nth++) {
      // Premium lies on the negative side and free on the positive one. When both were claimed,
      // even sparks go to premium and odd ones to free, 32 each.
      const side = premium.flashed && (!free.flashed || nth % 2 === 0) ? -1 : 1;
      const angle = randRange(0, 2 * Math.PI);
      const speed = randRange(START.speed[0], START.speed[1]);
      const jitter = randRange(-START.jitter, START.jitter);
      const aside = side * randRange(START.aside[0], START.aside[1]);
      const rise = randRange(START.rise[0], START.rise[1]);
      const [along, sideways] = [speed * Math.cos(angle), speed * Math.sin(angle)];
      // Upright, the two sides lie along x, measured from `centre`. Lying, they lie along z, and
      // `aside` is the z itself: sparks start 0.4 to 2 away from z = 0, and `centre.z` plays no
      // part.
      this.position.set(
        upright ? [centre.x + aside, START.y, centre.z + jitter] : [centre.x + jitter, START.y, aside],
        3 * nth,
      );
      this.velocity.set(upright ? [0.6 * sideways, rise, along] : [along, rise, 0.4 * sideways], 3 * nth);
    }
    // Both arrays have just been overwritten in full, so a burst that was still flying ends here
    // and the new one starts at age 0.
    this.startedAt = performance.now();
    // Draws the first picture at once, at full brightness, without waiting for the next `fly`.
    this.draw(0, turn);
  }

  /** Answers whether anything moved. */
  fly(dt: number, now: number, turn: Quaternion): boolean {
    if (!this.flying) return false;
    const { position, velocity } = this;
    // The share of speed left after drag: a `dt` of 0.016 s keeps 1 - 0.024 = 0.976. The inner
    // minimum stops a frame longer than about 0.67 s from turning the sparks round.
    const kept = 1 - Math.min(1, FLIGHT.drag * dt);
    for (let n = 0; n < position.length; n += 3) {
      velocity[n] *= kept;
      velocity[n + 1] -= FLIGHT.gravity * dt;
      velocity[n + 2] *= kept;
      for (let axis = 0; axis < 3; axis++) position[n + axis] += velocity[n + axis] * dt;
      // Only the height is held, not the falling speed, so a spark that lands slides on along the
      // ground and does not bounce.
      position[n + 1] = Math.max(FLIGHT.lowest, position[n + 1]);
    }
    const age = (now - this.startedAt) / 1000;
    // The frame that ends the burst still answers true, because taking the sparks away changes the
    // picture too.
    if (age > LASTS_S) this.end();
    else this.draw(age, turn);
    return true;
  }

  private end(): void {
    this.startedAt = -1;
    this.layer.clear();
    this.layer.commit();
  }

  private draw(age: number, turn: Quaternion): void {
    const { layer, position, upright } = this;
    const size = upright ? SIZE.upright : SIZE.lying;
    // Fades evenly to black: at 0.55 s of the 1.1 s a spark has half its brightness.
    colour.copy(COLOUR).multiplyScalar(Math.max(0, 1 - age / LASTS_S));
    layer.clear();
    for (let nth = 0; nth < COUNT; nth++) {
      // The layer is emptied and refilled on each draw, so `paint` has to use the slot that this
      // `add` returned. Only upright sparks get the `turn`.
      const slot = layer.add(at.fromArray(position, 3 * nth), size, size, 1, upright ? turn : undefined);
      layer.paint(slot, colour);
    }
    layer.commit();
    layer.commitColours();
  }
}
