/** How a car joins the row: a cloud of smoke goes up in its place, and the car rolls forward out of it. */
import { Group, Mesh, MeshBasicMaterial, type Vector3 } from 'three';
import { easeOutCubic } from '@/base/easing';
import { spriteDisc } from '@/render/effects/particles';
import { radialTexture } from '@/render/textures/GradTex';
import type { VenueTier } from '@/scenery/venueTier';
import { SQUAD_SLOTS } from './squadRow';

/**
 * With 24 puffs, two arrivals fit whole and a third at once takes back 3 of the first one's. With
 * 12, a second arrival already takes back 6.
 */
const POOL = { usual: 24, micro: 12, perArrival: 9 } as const;
/**
 * Longer than a puff's 2.6 s. The car appears after about 0.62 s, rolls from 0.7 s and stands
 * still by 2.38 s.
 */
const ARRIVAL_S = 2.8;
/** Shares of the arrival: when the car can be seen, and from when and for how long it rolls. */
const ROLL = { seenAfter: 0.22, from: 0.25, lasts: 0.6, behindM: 3 } as const;
const PUFF = {
  lifeS: 2.6,
  fromScale: 1.6,
  toScale: 4.2,
  opacity: 0.85,
  fadesIn: 0.15,
  color: 0x9aa0a8,
  order: 3,
} as const;
const TEXTURE = { sizePx: 64, outerPx: 30 } as const;

/** Where a car stands: metres, and radians from looking into the camera. */
export interface CarPose {
  x: number;
  z: number;
  /**
   * poseOf does not write this, so whatever the caller put there stays.
   */
  yaw: number;
  visible: boolean;
}

interface Puff {
  /**
   * The geometry is shared by all puffs, the material is the puff's own, since each fades at its
   * own time.
   */
  readonly mesh: Mesh<ReturnType<typeof spriteDisc>, MeshBasicMaterial>;
  /**
   * Counts down; at 0 or below the puff is hidden and idle.
   */
  lifeS: number;
  vx: number;
  vy: number;
  vz: number;
}

/**
 * Centred on zero: a width of 0.5 gives −0.25 to 0.25.
 */
const spread = (width: number): number => (Math.random() - 0.5) * width;

/**
 * start sets a seat's clock, update moves it on, and poseOf only reads it, so without update an
 * arriving car stays hidden.
 */
export class ArrivalPuffs {
  readonly group = new Group();
  /** Seconds since each seat's car began to arrive, or −1. */
  private readonly clocks = SQUAD_SLOTS.map(() => -1);
  private readonly disc = spriteDisc();
  private readonly texture = radialTexture(
    TEXTURE.sizePx,
    [
      [0, 'rgba(255,255,255,1)'],
      [0.45, 'rgba(255,255,255,0.55)'],
      [1, 'rgba(255,255,255,0)'],
    ],
    { outer: TEXTURE.outerPx },
  );
  private readonly puffs: Puff[];
  private next = 0;

  constructor(tier: VenueTier) {
    this.group.name = 'squad-arrivals';
    // All meshes are made here once; start only reuses them.
    this.puffs = Array.from({ length: tier === 'micro' ? POOL.micro : POOL.usual }, () => this.makePuff());
  }

  /** For players who want no motion the car is simply there. */
  start(seat: number, calm: boolean): void {
    // The clock is left alone, and an idle one makes poseOf report a car that has arrived.
    if (calm) return;
    const { x, z } = SQUAD_SLOTS[seat];
    this.clocks[seat] = 0;
    for (let n = 0; n < POOL.perArrival; n++) {
      const puff = this.puffs[this.next];
      // Goes round the pool, so the puff taken next is the one started longest ago, even if it is
      // still in the air.
      this.next = (this.next + 1) % this.puffs.length;
      puff.lifeS = PUFF.lifeS;
      puff.vx = spread(0.5);
      puff.vy = 0.35 + 0.3 * Math.random();
      puff.vz = spread(0.4);
      puff.mesh.position.set(x + spread(2.6), 0.5 + 0.6 * Math.random(), z + spread(2.4));
      puff.mesh.scale.setScalar(PUFF.fromScale);
      // Starts unseen, and drift raises it from the next update.
      puff.mesh.material.opacity = 0;
      puff.mesh.visible = true;
    }
  }

  /** Writes where the seat's car is now. */
  poseOf(seat: number, pose: CarPose): void {
    const { x, z } = SQUAD_SLOTS[seat];
    const clock = this.clocks[seat];
    const progress = clock < 0 ? 1 : clock / ARRIVAL_S;
    pose.x = x;
    // Lower z is further back. Halfway through the roll, at progress 0.55, the easing gives 0.875
    // and the car is 0.375 m behind its place.
    pose.z = z - ROLL.behindM * (1 - easeOutCubic((progress - ROLL.from) / ROLL.lasts));
    // By then the puffs are past their thickest, reached at 0.39 s, so the car comes into view
    // inside the smoke.
    pose.visible = progress > ROLL.seenAfter;
  }

  update(dt: number, eye: Vector3): void {
    for (let seat = 0; seat < this.clocks.length; seat++) {
      if (this.clocks[seat] < 0) continue;
      this.clocks[seat] += dt;
      // Back to idle, which poseOf reads as progress 1.
      if (this.clocks[seat] >= ARRIVAL_S) this.clocks[seat] = -1;
    }
    for (let i = 0; i < this.puffs.length; i++) if (this.puffs[i].lifeS > 0) drift(this.puffs[i], dt, eye);
  }

  dispose(): void {
    this.group.removeFromParent();
    // Each puff has its own material, while the disc and texture are shared and go once.
    for (const { mesh } of this.puffs) mesh.material.dispose();
    this.disc.dispose();
    this.texture.dispose();
  }

  private makePuff(): Puff {
    // Without depth writing, overlapping puffs blend instead of cutting into each other.
    const look = { map: this.texture, color: PUFF.color, transparent: true, opacity: 0, depthWrite: false, fog: false };
    const mesh = new Mesh(this.disc, new MeshBasicMaterial(look));
    mesh.renderOrder = PUFF.order;
    mesh.frustumCulled = false;
    mesh.visible = false;
    this.group.add(mesh);
    return { mesh, lifeS: 0, vx: 0, vy: 0, vz: 0 };
  }
}

function drift(puff: Puff, dt: number, eye: Vector3): void {
  const { mesh } = puff;
  puff.lifeS -= dt;
  if (puff.lifeS <= 0) {
    mesh.visible = false;
    return;
  }
  const age = 1 - puff.lifeS / PUFF.lifeS;
  mesh.position.x += puff.vx * dt;
  mesh.position.y += puff.vy * dt;
  mesh.position.z += puff.vz * dt;
  mesh.scale.setScalar(PUFF.fromScale + (PUFF.toScale - PUFF.fromScale) * age);
  const { fadesIn, opacity } = PUFF;
  // Rises to 0.85 over the first 15% of life, then falls evenly to 0: age 0.075 gives 0.425, and
  // so does 0.575.
  mesh.material.opacity = opacity * (age < fadesIn ? age / fadesIn : 1 - (age - fadesIn) / (1 - fadesIn));
  // Turned after the move, so the flat disc faces the eye from where it now is.
  mesh.lookAt(eye);
}
