/** Coxinhas that fall onto the road, bounce, and lie there. */
import { DynamicDrawUsage, InstancedMesh, LatheGeometry, MeshStandardMaterial, Object3D, Vector2 } from 'three';
import { randRange } from '@/base/maths';
import { markRange } from '@/render/effects/particles';
import { a11yState } from '@/shell/a11y/a11yState';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { drawnCount } from './fxLook';

const SNACKS = { count: 34, fewest: 8 } as const;
/** Metres and seconds. */
const FALL = {
  sideM: ROAD_HALF_WIDTH - 0.6,
  /** Some land beside the road. */
  wide: { share: 0.2, times: 1.8 },
  first: { y: [2, 26], z: [-150, -10] },
  again: { y: [16, 28], z: [-160, -60] },
  behind: 12,
  gravity: 9.8,
  calmSpeed: 3,
  spin: 4,
} as const;
/**
 * The widest radius of the shape is 0.36 * 1.25 = 0.45 m, the height at which a snack touches
 * down. `liesAt` is lower, so one at rest is sunk in a little.
 */
const BOUNCE = { y: 0.45, keeps: 0.42, most: 2, leastSpeed: 2, liesAt: 0.36 } as const;
/**
 * Bouncing alone brings the count to 2 at most, so 3 can only mean that the snack lies still.
 */
const AT_REST = BOUNCE.most + 1;

/** Radius and height of the outline, from the bottom to the tip. */
const OUTLINE = [
  [0, 0],
  [0.22, 0.03],
  [0.33, 0.12],
  [0.36, 0.25],
  [0.31, 0.4],
  [0.2, 0.56],
  [0.09, 0.7],
  [0.03, 0.78],
  [0, 0.8],
] as const;
/**
 * The scaled outline is 1 m tall, so moving it down by 0.5 puts the centre at the origin and the
 * snack tumbles about its middle.
 */
const SHAPE = { scale: 1.25, sides: 12, middle: 0.5 } as const;

interface Snack {
  x: number;
  y: number;
  z: number;
  vy: number;
  /** Its turn about the three axes, and how fast it tumbles about two of them. */
  ax: number;
  ay: number;
  az: number;
  spinX: number;
  spinZ: number;
  bounces: number;
}

function coxinhaGeometry(): LatheGeometry {
  const outline = OUTLINE.map(([radius, height]) => new Vector2(radius, height).multiplyScalar(SHAPE.scale));
  return new LatheGeometry(outline, SHAPE.sides).translate(0, -SHAPE.middle, 0);
}

const newSnack = (): Snack => ({ x: 0, y: 0, z: 0, vy: 0, ax: 0, ay: 0, az: 0, spinX: 0, spinZ: 0, bounces: 0 });

/**
 * Sets every field anew. Putting `bounces` back to 0 is what lets a snack that lay still fall
 * again. A wide throw stretches the sideways place by 1.8, so one that started near the middle
 * still lands on the road.
 */
function drop(snack: Snack, { y, z }: (typeof FALL)['first' | 'again']): void {
  const side = randRange(-FALL.sideM, FALL.sideM);
  snack.x = Math.random() < FALL.wide.share ? side * FALL.wide.times : side;
  snack.y = randRange(y[0], y[1]);
  snack.z = randRange(z[0], z[1]);
  snack.vy = -randRange(0, 3);
  snack.ax = randRange(0, 2 * Math.PI);
  snack.ay = randRange(0, 2 * Math.PI);
  snack.az = randRange(0, 2 * Math.PI);
  snack.spinX = randRange(-FALL.spin, FALL.spin);
  snack.spinZ = randRange(-FALL.spin, FALL.spin);
  snack.bounces = 0;
}

/**
 * Reduced motion replaces gravity with a steady 3 m/s and leaves out tumbling and bouncing, so the
 * first touch is the last.
 */
function fall(snack: Snack, dt: number): void {
  const isCalm = a11yState.reduceMotion;
  if (isCalm) snack.vy = -FALL.calmSpeed;
  else {
    snack.vy -= FALL.gravity * dt;
    snack.ax += snack.spinX * dt;
    snack.az += snack.spinZ * dt;
  }
  snack.y += snack.vy * dt;
  if (snack.y >= BOUNCE.y) return;
  snack.y = BOUNCE.y;
  // A landing at 10 m/s rebounds at 4.2, the next one at about 1.8, and the third touch ends it. A
  // landing slower than 2 m/s ends it at once.
  if (isCalm || snack.bounces >= BOUNCE.most || Math.abs(snack.vy) < BOUNCE.leastSpeed) lieDown(snack);
  else {
    snack.vy *= -BOUNCE.keeps;
    snack.bounces++;
  }
}

function lieDown(snack: Snack): void {
  snack.bounces = AT_REST;
  snack.vy = 0;
  snack.y = BOUNCE.liesAt;
  // A quarter turn about x lays the long axis level. `az` has to be 0, because it is applied
  // before the other turns and would tip the axis.
  snack.ax = Math.PI / 2;
  snack.az = 0;
}

/**
 * Shared scratch object: setMatrixAt copies its matrix into the buffer, so one is enough for all
 * snacks.
 */
const pose = new Object3D();

export class SnackRain {
  readonly mesh: InstancedMesh<LatheGeometry, MeshStandardMaterial>;
  readonly snacks = Array.from({ length: SNACKS.count }, newSnack);

  constructor() {
    for (const snack of this.snacks) drop(snack, FALL.first);
    const crust = new MeshStandardMaterial({
      color: '#d98a3a',
      roughness: 0.55,
      metalness: 0,
      emissive: '#6a3408',
      emissiveIntensity: 0.9,
    });
    this.mesh = new InstancedMesh(coxinhaGeometry(), crust, SNACKS.count);
    this.mesh.name = 'live-coxinha';
    this.mesh.frustumCulled = false;
    this.mesh.instanceMatrix.setUsage(DynamicDrawUsage);
  }

  update(dt: number, delta: number): void {
    const { mesh, snacks } = this;
    mesh.count = drawnCount(SNACKS.count, SNACKS.fewest);
    for (let i = 0; i < mesh.count; i++) {
      const snack = snacks[i];
      // A snack at rest skips the fall but still moves by `delta` below, so it stays put on the
      // road until it is 12 m behind the player.
      if (snack.bounces < AT_REST) fall(snack, dt);
      snack.z += delta;
      if (snack.z > FALL.behind) drop(snack, FALL.again);
      pose.position.set(snack.x, snack.y, snack.z);
      pose.rotation.set(snack.ax, snack.ay, snack.az);
      pose.updateMatrix();
      mesh.setMatrixAt(i, pose.matrix);
    }
    markRange(mesh.instanceMatrix, 0, mesh.count * 16);
  }
}
