/** Rain: streaks that fall through a box around the car, and lean back the faster it goes. */
import {
  AdditiveBlending,
  type BufferAttribute,
  BufferGeometry,
  Color,
  Group,
  LineBasicMaterial,
  LineSegments,
} from 'three';
import { lerp } from '@/base/maths';
import { randomBetween } from '@/base/seededGenerators';
import { dynamicAttribute } from '@/render/effects/pools/ParticlePool';

/** In metres from the car. */
export const RAIN_VOLUME = { halfWidth: 24, top: 15, farZ: -70, nearZ: 10, bornWithinM: 10, fallSpeed: 24 } as const;

const STREAK = {
  heightM: 0.9,
  slantPerSpeed: 0.011,
  mostSlantM: 0.9,
  /** Nearer drops would cross the whole screen as one hard line. */
  drawnToZ: 2,
  opacity: 0.34,
  colour: [0.6, 0.72, 1],
} as const;
/** Streaks dim with distance and toward their tail; all alike, they look like scratches on the screen. */
const SHADE = { far: 0.12, near: 1.7, tail: 0.08 } as const;
const FAINTEST = 0.02;

const anyX = (): number => randomBetween(-RAIN_VOLUME.halfWidth, RAIN_VOLUME.halfWidth);

class Drop {
  x = anyX();
  y = randomBetween(0, RAIN_VOLUME.top);
  z = randomBetween(RAIN_VOLUME.farZ, RAIN_VOLUME.nearZ);
}

export class RainFx {
  readonly group = new Group();
  readonly drops: readonly Drop[];
  /** The level of the last update, from 0 to 1. */
  intensity = 0;
  readonly mat = new LineBasicMaterial({
    color: new Color(...STREAK.colour),
    vertexColors: true,
    transparent: true,
    opacity: 0,
    blending: AdditiveBlending,
    depthWrite: false,
    fog: false,
  });
  /** Two for each drop: its head, and the end of the streak above it. */
  readonly ends: BufferAttribute;
  private readonly shades: BufferAttribute;

  constructor(count: number) {
    this.drops = Array.from({ length: count }, () => new Drop());
    this.ends = dynamicAttribute(2 * count, 3);
    this.shades = dynamicAttribute(2 * count, 3);
    const geometry = new BufferGeometry().setAttribute('position', this.ends).setAttribute('color', this.shades);
    const streaks = new LineSegments(geometry, this.mat);
    streaks.frustumCulled = false;
    this.group.add(streaks);
    this.group.visible = false;
  }

  update(dt: number, intensity: number, speed: number): void {
    const { drops, ends, shades } = this;
    this.intensity = intensity;
    this.group.visible = intensity > FAINTEST;
    if (!this.group.visible) return;

    this.mat.opacity = STREAK.opacity * intensity;
    const slantM = Math.min(STREAK.mostSlantM, STREAK.slantPerSpeed * speed);
    for (let i = 0; i < drops.length; i++) {
      const drop = drops[i];
      drop.y -= RAIN_VOLUME.fallSpeed * dt;
      drop.z += speed * dt;
      if (drop.y < 0 || drop.z > RAIN_VOLUME.nearZ) recycle(drop);
      const drawn = drop.z > STREAK.drawnToZ ? 0 : 1;
      ends.setXYZ(2 * i, drop.x, drop.y, drop.z);
      ends.setXYZ(2 * i + 1, drop.x, drop.y + drawn * STREAK.heightM, drop.z - drawn * slantM);
      const head = lerp(SHADE.far, SHADE.near, (1 - drop.z / RAIN_VOLUME.farZ) ** 2);
      const tail = SHADE.tail * head;
      shades.setXYZ(2 * i, head, head, head).setXYZ(2 * i + 1, tail, tail, tail);
    }
    ends.needsUpdate = shades.needsUpdate = true;
  }
}

function recycle(drop: Drop): void {
  const { top, farZ, nearZ, bornWithinM } = RAIN_VOLUME;
  drop.x = anyX();
  drop.y = drop.y < 0 ? top : randomBetween(0, top);
  if (drop.z > nearZ) drop.z = farZ + randomBetween(0, bornWithinM);
}
