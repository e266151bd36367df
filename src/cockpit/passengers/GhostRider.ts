/**
 * The see-through blue rider that stands for whoever watches a ranked race. It fades in with the first of them, and
 * glows brighter with each of the next three.
 */
import { AdditiveBlending, Mesh, MeshBasicMaterial, type Object3D, SkinnedMesh } from 'three';
import { damp } from '@/base/maths';
import type { SeatSpot } from '@/cars/cabin/seatPlan';
import { type DollLook, dollLookFromSeed } from '@/cars/figures/dollLook';
import type { PassengerSignals } from './doll/dollRecords';
import { Passenger } from './doll/Passenger';
import { updateDoll } from './doll/updateDoll';

export const GHOST_TINT = 0x8fd2ff;
/** Its own moves come after those of the people in the car. */
const CREW_INDEX = 4;
const FADE = { in: 1.6, out: 2.4, seen: 0.01 } as const;
const OPACITY = { least: 0.2, each: 0.05, most: 4 } as const;
/** The depth of the body first, so that the glow shows its front alone and not every layer of it. */
const ORDER = { depth: 1, glow: 2 } as const;

/** The ghost glows by its own colours, and in dark clothes would be a head without a body. */
const PALE = { hairColor: 0xb7b7ba, clothColor: 0xe4e8ee, pants: 0xb4bccb, shoes: 0xffffff } as const;

/** What every ghost looks like. */
function ghostLook(): DollLook {
  return {
    ...dollLookFromSeed('espectador|fantasma', 'm'),
    ...PALE,
    hair: 'curto',
    glasses: false,
    earring: false,
    chain: false,
    facial: 'none',
    clothing: 'moletom',
  };
}

function ghostMaterial(vertexColors: boolean): MeshBasicMaterial {
  return new MeshBasicMaterial({
    name: 'passenger:ghost',
    color: GHOST_TINT,
    vertexColors,
    transparent: true,
    opacity: 0,
    blending: AdditiveBlending,
    depthWrite: false,
  });
}

export class GhostRider {
  readonly doll: Passenger;
  private readonly mats = [ghostMaterial(false), ghostMaterial(true)] as const;
  private readonly depthMat = new MeshBasicMaterial({ name: 'passenger:ghost-depth', colorWrite: false });
  /** 0 to 1. */
  private k = 0;
  /** Who watches. */
  private n = 0;

  /** Throws when no figure can be built. */
  constructor(seat: SeatSpot) {
    this.doll = new Passenger(ghostLook(), seat, undefined, CREW_INDEX);
    // Drawn with the see-through things, or the glow would come before it.
    this.depthMat.transparent = true;
    const { meshes, propSlotR, root } = this.doll.rig;
    for (const [nth, mesh] of meshes.entries()) this.haunt(mesh, this.mats[nth]);
    propSlotR.traverse((held) => this.fadeProp(held));
    root.visible = false;
  }

  setCount(count: number): void {
    this.n = Math.max(0, Math.floor(count) || 0);
  }

  /** Nobody watches any more, and it has faded. */
  get gone(): boolean {
    return this.n === 0 && this.k < FADE.seen;
  }

  update(dt: number, signals: PassengerSignals, inView: boolean): void {
    this.k = damp(this.k, this.n > 0 ? 1 : 0, this.n > 0 ? FADE.in : FADE.out, dt);
    const opacity = this.k * (OPACITY.least + OPACITY.each * Math.min(OPACITY.most, this.n || 1));
    for (const material of this.mats) material.opacity = opacity;
    const { root } = this.doll.rig;
    root.visible = inView && this.k > FADE.seen;
    if (root.visible) updateDoll(this.doll, dt, signals);
  }

  dispose(): void {
    this.doll.rig.root.removeFromParent();
    this.doll.dispose();
    for (const material of [...this.mats, this.depthMat]) material.dispose();
  }

  private haunt(mesh: SkinnedMesh, material: MeshBasicMaterial): void {
    mesh.material = material;
    mesh.renderOrder = ORDER.glow;
    const depth = new SkinnedMesh(mesh.geometry, this.depthMat);
    depth.name = 'passenger:ghost-depth';
    depth.bind(mesh.skeleton, mesh.bindMatrix);
    depth.frustumCulled = false;
    depth.renderOrder = ORDER.depth;
    mesh.parent?.add(depth);
  }

  /** What a ghost holds is a ghost of it. */
  private fadeProp(held: Object3D): void {
    if (held instanceof Mesh) {
      held.material = this.mats[0];
      held.renderOrder = ORDER.glow;
    }
  }
}
