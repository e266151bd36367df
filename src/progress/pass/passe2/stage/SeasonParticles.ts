/** What falls, rises or hangs in the air of a stage: petals, rain, snow, embers or stars, as one instanced mesh. */
import {
  AdditiveBlending,
  DoubleSide,
  InstancedMesh,
  Matrix4,
  MeshBasicMaterial,
  NormalBlending,
  type PerspectiveCamera,
  PlaneGeometry,
  Quaternion,
  type Texture,
  Vector3,
} from 'three';
import { drawWithin, type Random, seededXorshift } from '@/base/seededGenerators';
import { petalTexture } from '@/render/effects/sprites';
import type { Studio3D } from '@/render/stage/Studio3D';
import { GradTex } from '@/render/textures/GradTex';
import { softGlowTexture } from '@/scenery/stages/stageKit';
import type { ParticleEffect, StageAmbience } from './stageAmbience';

const SEED = 23_068;
const TOP_Y = 5.2;
const TURN = 2 * Math.PI;

/**
 * Each range is a pair from which spawn draws one value for each particle.
 */
interface Motion {
  /** Metres a second, up or down. */
  readonly speed: readonly [min: number, max: number];
  readonly x: readonly [min: number, max: number];
  readonly z: readonly [min: number, max: number];
  readonly y: readonly [min: number, max: number];
  /** Where one comes back. */
  readonly again: readonly [min: number, max: number];
  readonly additive?: boolean;
}

const AROUND = { x: [-6.5, 6.5], z: [-3.6, 1.8] } as const;
/**
 * At first they are spread over the whole height. Later they come back above the top, over a band
 * of 0.6, so that they do not return in one line.
 */
const FALLING = { y: [0, TOP_Y], again: [TOP_Y, TOP_Y + 0.6] } as const;
// biome-ignore format: a table
const MOTIONS: Readonly<Record<ParticleEffect, Motion>> = {
  petal: { ...AROUND, ...FALLING, speed: [0.45, 0.8] },
  snow:  { ...AROUND, ...FALLING, speed: [0.35, 0.65] },
  // It rains outside, behind the window.
  rain:  { ...FALLING, speed: [7, 10], x: [-3.6, 3.6], z: [-3.85, -4.25], additive: true },
  ember: { ...AROUND, speed: [0.4, 0.9], y: [0, TOP_Y], again: [-0.1, -0.1], additive: true },
  star:  { ...AROUND, speed: [0, 0], y: [0.4, TOP_Y], again: [0.4, TOP_Y], additive: true },
};
const MOST_SPIN = 1.5;
/**
 * Embers leave above the first height, and what falls leaves below the second. The upper one lies
 * over TOP_Y, so no ember is gone as soon as it is dealt.
 */
const GONE = { above: 5.4, below: 0.02 } as const;
/**
 * The "metres" are a speed, as step multiplies them by the time passed. With 0.25 at a rate of
 * 0.9, a flake swings about 0.28 to either side. "apart" shifts the phase from one particle to the
 * next, so they do not sway in step.
 */
const SWAY = {
  rising: { rate: 1.3, apart: 1, metres: 0.12 },
  falling: { rate: 0.9, apart: 1.7, metres: 0.25 },
  petalDrift: 0.12,
} as const;
const PETAL = { width: 1.6, height: 1.1, flutterRate: 0.7, thinnest: 0.35 } as const;
const TWINKLE = { rate: 2, apart: 5, middle: 0.6, depth: 0.4 } as const;
const STREAK = { width: 8, height: 64, line: [3, 2], length: 0.55 } as const;

/** Numbers that one particle has in each of the two lists. */
const PLACE = 3;
const MOTION = 4;

/**
 * Shared scratch objects, so that placing the particles allocates nothing for each one. Their
 * contents hold for one round of the loop in place; nothing may keep a reference to them.
 */
const position = new Vector3();
const scale = new Vector3();
const turn = new Quaternion();
const spin = new Quaternion();
const matrix = new Matrix4();
const UP = new Vector3(0, 1, 0);
const TO_VIEWER = new Vector3(0, 0, 1);

/** A value that needs no number drawn leaves the generator where it is. */
const within = (random: Random, range: readonly [number, number]) =>
  range[0] === range[1] ? range[0] : drawWithin(random, range);

/**
 * A slightly slanted line of light, clear at both ends and brightest at 0.7 of its length.
 */
function streakTexture(): Texture {
  const { width, height, line } = STREAK;
  const stops = [
    [0, 'rgba(255,255,255,0)'],
    [0.7, 'rgba(255,255,255,0.75)'],
    [1, 'rgba(255,255,255,0)'],
  ] as const;
  return new GradTex(width, height).linear(0, 0, 0, height, stops, [line[0], 0, line[1], height]).texture(true);
}

export class SeasonParticles {
  /** Deals the particles, and then whatever else happens by chance on the stage. */
  readonly random: Random;
  /** x, y and z of each. */
  readonly places: Float32Array;
  /** Speed, spin, angle and size of each. */
  private readonly motions: Float32Array;
  private readonly mesh: InstancedMesh;
  private readonly motion: Motion;
  private readonly effect: ParticleEffect;

  constructor(
    studio: Studio3D,
    private readonly ambience: StageAmbience,
    private readonly still: boolean,
  ) {
    const { effect, colour, counts } = ambience;
    const count = counts[studio.opts.quality];
    this.effect = effect;
    this.motion = MOTIONS[effect];
    // The same number of particles gives the same arrangement each time. Generator, motion and
    // both lists must be set before the loop below, because spawn uses them all.
    this.random = seededXorshift(SEED + count);
    this.places = new Float32Array(PLACE * count);
    this.motions = new Float32Array(MOTION * count);
    // The first deal uses the whole height, so the air is full from the start; step later brings
    // them back through the other range.
    for (let i = 0; i < count; i++) this.spawn(i, this.motion.y);

    const map =
      effect === 'petal' ? petalTexture() : studio.tex(effect === 'rain' ? streakTexture() : softGlowTexture());
    const material = studio.mat(
      new MeshBasicMaterial({
        map,
        color: colour,
        transparent: true,
        side: DoubleSide,
        fog: false,
        depthWrite: false,
        blending: this.motion.additive ? AdditiveBlending : NormalBlending,
      }),
    );
    // The plane measures 1 by 1, so the scale set in place is the size in metres.
    this.mesh = new InstancedMesh(studio.geo(new PlaneGeometry()), material, count);
    // The matrices are rewritten as the particles move, and the bounds that three.js would test do
    // not follow them. With culling on, the whole mesh could vanish while it is in view.
    this.mesh.frustumCulled = false;
    studio.scene.add(this.mesh);
  }

  get count(): number {
    return this.mesh.count;
  }

  private spawn(i: number, y: readonly [number, number]): void {
    const { random, places, motions, motion, ambience } = this;
    // The order of the draws is part of the arrangement: swapping two lines would deal another
    // picture from the same seed.
    places[PLACE * i] = within(random, motion.x);
    places[PLACE * i + 2] = within(random, motion.z);
    places[PLACE * i + 1] = within(random, y);
    motions[MOTION * i] = within(random, motion.speed);
    // Between -1.5 and 1.5 radians a second; a draw of 0.75 gives 0.75.
    motions[MOTION * i + 1] = (random() - 0.5) * 2 * MOST_SPIN;
    motions[MOTION * i + 2] = random() * TURN;
    motions[MOTION * i + 3] = within(random, ambience.size);
  }

  step(dt: number, time: number): void {
    const { places, motions, effect, count } = this;
    for (let i = 0; i < count; i++) {
      // The angle runs on for stars too, although they stay in place, because their twinkling
      // depends on it.
      motions[MOTION * i + 2] += motions[MOTION * i + 1] * dt;
      if (effect === 'star') continue;
      const fall = motions[MOTION * i] * dt;
      const at = PLACE * i;
      if (effect === 'ember') {
        const { rate, apart, metres } = SWAY.rising;
        places[at + 1] += fall;
        places[at] += Math.sin(rate * time + apart * i) * metres * dt;
        if (places[at + 1] > GONE.above) this.spawn(i, this.motion.again);
        continue;
      }
      places[at + 1] -= fall;
      if (effect !== 'rain') {
        const { rate, apart, metres } = SWAY.falling;
        // Rain falls straight. Petals get a steady push to the right on top of the swaying, so
        // they drift across the stage.
        places[at] += (Math.sin(rate * time + apart * i) * metres + (effect === 'petal' ? SWAY.petalDrift : 0)) * dt;
      }
      if (places[at + 1] < GONE.below) this.spawn(i, this.motion.again);
    }
  }

  /** Turns them all to the camera, where they are now. */
  place(camera: PerspectiveCamera, time: number): void {
    const { mesh, places, motions, effect, count } = this;
    for (let i = 0; i < count; i++) {
      const angle = motions[MOTION * i + 2];
      const size = motions[MOTION * i + 3];
      position.fromArray(places, PLACE * i);
      if (effect === 'rain') {
        // A streak turns about the vertical axis alone, so it faces the camera and yet stays
        // upright. Straight in front of the camera the angle is 0.
        turn.setFromAxisAngle(UP, Math.atan2(camera.position.x - position.x, camera.position.z - position.z));
        scale.set(size, STREAK.length, 1);
      } else {
        // The spin is applied in the plane's own frame and the camera's rotation after it, so the
        // particle rolls about the line of sight and keeps facing the viewer.
        turn.copy(camera.quaternion).multiply(spin.setFromAxisAngle(TO_VIEWER, angle));
        this.shape(angle, size, time);
      }
      mesh.setMatrixAt(i, matrix.compose(position, turn, scale));
    }
    // Without this the graphics card would keep the old matrices.
    mesh.instanceMatrix.needsUpdate = true;
  }

  /**
   * Leaves its result in the shared scale, which place composes right afterwards.
   */
  private shape(angle: number, size: number, time: number): void {
    if (this.effect === 'petal') {
      // The width follows the angle as if the petal were tumbling. At a size of 0.1 it goes from
      // 0.056 to 0.16, and thanks to the lower limit it does not shrink to a line.
      const open = PETAL.thinnest + (1 - PETAL.thinnest) * Math.abs(Math.cos(PETAL.flutterRate * angle));
      scale.set(size * open * PETAL.width, size * PETAL.height, 1);
      return;
    }
    const twinkles = this.effect === 'star' && !this.still;
    // A star's width swings between 0.2 and 1 of its size while its height stays. On a still stage
    // time stands, so the stars are shown whole instead of caught at chance widths.
    const share = twinkles ? TWINKLE.middle + TWINKLE.depth * Math.sin(TWINKLE.rate * time + TWINKLE.apart * angle) : 1;
    scale.set(size * share, size, 1);
  }
}
