/** Short-lived lightning: jagged bands that arch over the road or strike it from the car. */
import { type BufferAttribute, BufferGeometry, type Color, Mesh, type MeshBasicMaterial, Vector3 } from 'three';
import { randRange } from '@/base/maths';
import { PARK_Y } from '@/render/effects/particles';
import { dynamicAttribute, PARTICLE_ORDER, unculled } from '@/render/effects/pools/ParticlePool';
import { a11yState } from '@/shell/a11y/a11yState';
import { bandIndex, trailMaterial } from './trailMaterial';

/** Where a bolt meets the road. */
export const BOLT_FOOT_Y = 0.048;

const SEGMENTS = 8;
const VERTICES = 2 * (SEGMENTS + 1);
const ARCH = { heightM: 0.12, jitterM: 0.45, thinnestM: 0.014, thickestM: 0.034 } as const;
const FALL = { upJitter: 0.6, thinnestM: 0.02, thickestM: 0.04, atStart: 1.25, taper: 0.6 } as const;
/** A bolt that covers less ground than this has no direction of its own. */
const UPRIGHT_WITHIN_M = 0.05;

const across = new Vector3();
const point = new Vector3();

function aimAcross(from: Vector3, to: Vector3): void {
  across.set(from.z - to.z, 0, to.x - from.x);
  if (across.length() > UPRIGHT_WITHIN_M) across.normalize();
  else across.set(1, 0, 0);
}

/** Both ends stay where they were aimed. */
const jitterAt = (joint: number, jitterM: number): number => (joint % SEGMENTS ? randRange(-0.5, 0.5) * jitterM : 0);

export class BoltPool {
  readonly mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  private readonly pos: BufferAttribute;
  /** Seconds left of each bolt; 0 while it is off. */
  private readonly life: Float64Array;

  constructor(count: number, colour: Color) {
    this.pos = dynamicAttribute(count * VERTICES, 3);
    this.life = new Float64Array(count);
    const index = Array.from({ length: count }, (_, bolt) => bandIndex(bolt * VERTICES, SEGMENTS + 1)).flat();
    const geometry = new BufferGeometry().setAttribute('position', this.pos).setIndex(index);
    this.mesh = unculled(new Mesh(geometry, trailMaterial(colour)), PARTICLE_ORDER);
    this.clear();
  }

  /** The first bolt that is off; when all are on, the first is struck again. */
  free(): number {
    return Math.max(0, this.life.indexOf(0));
  }

  /** An arch between two points of the road. */
  strike(bolt: number, from: Vector3, to: Vector3, life: number): void {
    aimAcross(from, to);
    for (let joint = 0; joint <= SEGMENTS; joint++) {
      const along = joint / SEGMENTS;
      point.lerpVectors(from, to, along).addScaledVector(across, jitterAt(joint, ARCH.jitterM));
      point.y = BOLT_FOOT_Y + Math.sin(along * Math.PI) * ARCH.heightM;
      this.putJoint(bolt, joint, randRange(ARCH.thinnestM, ARCH.thickestM));
    }
    this.switchOn(bolt, life);
  }

  /** From any point to any other, thinning toward its end. */
  strike3(bolt: number, from: Vector3, to: Vector3, life: number, jitterM: number): void {
    aimAcross(from, to);
    for (let joint = 0; joint <= SEGMENTS; joint++) {
      const along = joint / SEGMENTS;
      point.lerpVectors(from, to, along).addScaledVector(across, jitterAt(joint, jitterM));
      point.y += jitterAt(joint, jitterM * FALL.upJitter);
      this.putJoint(bolt, joint, randRange(FALL.thinnestM, FALL.thickestM) * (FALL.atStart - FALL.taper * along));
    }
    this.switchOn(bolt, life);
  }

  /** In photosensitive mode a bolt ends here, in the frame that struck it, and is never drawn. */
  update(dt: number, scroll: number): void {
    const { life, pos, mesh } = this;
    if (!mesh.visible) return;
    mesh.visible = false;
    for (let bolt = 0; bolt < life.length; bolt++) {
      if (life[bolt] === 0) continue;
      life[bolt] -= dt;
      if (a11yState.photo || life[bolt] <= 0) {
        this.off(bolt);
        continue;
      }
      for (let vertex = bolt * VERTICES; vertex < (bolt + 1) * VERTICES; vertex++) {
        pos.setZ(vertex, pos.getZ(vertex) + scroll * dt);
      }
      mesh.visible = true;
    }
    if (mesh.visible) pos.needsUpdate = true;
  }

  clear(): void {
    for (let bolt = 0; bolt < this.life.length; bolt++) this.off(bolt);
    this.mesh.visible = false;
  }

  private off(bolt: number): void {
    this.life[bolt] = 0;
    for (let vertex = bolt * VERTICES; vertex < (bolt + 1) * VERTICES; vertex++) this.pos.setXYZ(vertex, 0, PARK_Y, 0);
  }

  private putJoint(bolt: number, joint: number, halfWidthM: number): void {
    const vertex = bolt * VERTICES + 2 * joint;
    this.pos.setXYZ(vertex, point.x - across.x * halfWidthM, point.y, point.z - across.z * halfWidthM);
    this.pos.setXYZ(vertex + 1, point.x + across.x * halfWidthM, point.y, point.z + across.z * halfWidthM);
  }

  private switchOn(bolt: number, life: number): void {
    this.life[bolt] = life;
    this.mesh.visible = this.pos.needsUpdate = true;
  }
}
