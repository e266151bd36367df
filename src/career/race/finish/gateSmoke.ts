/** The purple smoke at both posts of the finish gate. It bursts when the player comes through. */
import { AdditiveBlending, BufferAttribute, BufferGeometry, Points, PointsMaterial } from 'three';
import { randRange } from '@/base/maths';
import { glowTexture } from '@/render/textures/glowTextures';

const COUNT = { low: 24, usual: 64 } as const;
const SIZE = { low: 5.5, usual: 5 } as const;
const PALE = { every: 16, colour: [0.85, 0.7, 1] } as const;
const PURPLE = { colour: [0.545, 0.239, 1], scale: [0.55, 0.9] } as const;
/**
 * `x` is measured from the middle of the road, and `start` mirrors it for the other post.
 */
const START = { x: 8.6, spreadX: 0.15, y: 0.6, z: 1.2, spreadZ: 0.3 } as const;
const SPEED = { out: [0.2, 0.9], up: [1.4, 3], along: [0.2, 1] } as const;
/** Lost in a second, as shares. */
const DRAG = { up: 0.35, side: 0.2 } as const;
/**
 * The shorter life during a burst makes particles older than 1.6 s start again at once, which
 * gives the sudden puff at the posts.
 */
const LIFE = { usual: 3, burst: 1.6 } as const;
const BURST = { lasts: 1.2, faster: 1.8 } as const;
const CALM_SHARE = 0.5;
const WARM_STEP = 0.1;

export class GateSmoke {
  readonly points: Points<BufferGeometry, PointsMaterial>;
  private readonly places: Float32Array;
  /** For each particle its speed in x, y and z, and its age. */
  private readonly motion: Float32Array;
  private readonly count: number;
  private burstLeft = 0;

  constructor(low: boolean) {
    this.count = low ? COUNT.low : COUNT.usual;
    this.places = new Float32Array(3 * this.count);
    this.motion = new Float32Array(4 * this.count);
    const colours = new Float32Array(3 * this.count);
    for (let i = 0; i < this.count; i++) {
      const isPale = i % PALE.every === 0;
      // Blending is additive, so a smaller scale makes a fainter particle, not a darker one.
      const scale = isPale ? 1 : randRange(...PURPLE.scale);
      for (let c = 0; c < 3; c++) colours[3 * i + c] = scale * (isPale ? PALE : PURPLE).colour[c];
      this.start(i);
      const age = randRange(0, LIFE.usual);
      // Ages each particle by a random amount, so the cloud is already spread out when first seen.
      // An age of 0.25 s takes three steps of 0.1.
      for (let t = 0; t < age; t += WARM_STEP) this.move(i, WARM_STEP);
    }
    const cloud = new BufferGeometry()
      .setAttribute('position', new BufferAttribute(this.places, 3))
      .setAttribute('color', new BufferAttribute(colours, 3));
    this.points = new Points(
      cloud,
      new PointsMaterial({
        map: glowTexture(),
        size: low ? SIZE.low : SIZE.usual,
        vertexColors: true,
        transparent: true,
        opacity: 0.3,
        blending: AdditiveBlending,
        depthWrite: false,
      }),
    );
    // The particles move on without the bounds being computed anew, so culling could hide smoke
    // that is in view.
    this.points.frustumCulled = false;
  }

  burst(): void {
    // Set, not added: a second burst starts the time again.
    this.burstLeft = BURST.lasts;
  }

  update(seconds: number, calm: boolean): void {
    this.burstLeft = Math.max(0, this.burstLeft - seconds);
    const bursts = this.burstLeft > 0;
    // The burst's own clock above runs in plain seconds; only the motion is scaled. A calm burst
    // moves at 0.5 * 1.8 = 0.9 of the usual pace.
    const dt = seconds * (calm ? CALM_SHARE : 1) * (bursts ? BURST.faster : 1);
    const life = bursts ? LIFE.burst : LIFE.usual;
    for (let i = 0; i < this.count; i++) {
      if (this.motion[4 * i + 3] > life) this.start(i);
      this.move(i, dt);
    }
    // Without this the graphics card would keep the old positions, as the array is changed in
    // place.
    this.points.geometry.attributes.position.needsUpdate = true;
  }

  dispose(): void {
    this.points.geometry.dispose();
    this.points.material.dispose();
  }

  private start(i: number): void {
    const { places, motion } = this;
    // Even particles belong to the post at negative x, odd ones to the other.
    const side = i % 2 === 0 ? -1 : 1;
    places[3 * i] = side * START.x + randRange(-START.spreadX, START.spreadX);
    places[3 * i + 1] = START.y;
    places[3 * i + 2] = START.z + randRange(-START.spreadZ, START.spreadZ);
    // Times `side`, so the smoke drifts outwards, away from the road.
    motion[4 * i] = side * randRange(...SPEED.out);
    motion[4 * i + 1] = randRange(...SPEED.up);
    motion[4 * i + 2] = randRange(...SPEED.along);
    motion[4 * i + 3] = 0;
  }

  private move(i: number, dt: number): void {
    const { places, motion } = this;
    for (let axis = 0; axis < 3; axis++) places[3 * i + axis] += motion[4 * i + axis] * dt;
    // Drag slows the sideways and upward speeds after the step was taken; the speed along the road
    // is kept. At 0.1 s an upward 2 becomes 1.93.
    motion[4 * i] *= 1 - DRAG.side * dt;
    motion[4 * i + 1] *= 1 - DRAG.up * dt;
    motion[4 * i + 3] += dt;
  }
}
