/** Little ghosts that hitch a ride on the roofs of the traffic. A car keeps its rider when it goes back to the pool. */
import { Box3, type BufferGeometry, Mesh, MeshBasicMaterial } from 'three';
import { seededRandom } from '@/base/seededGenerators';
import { materialMarks } from '@/render/marks';
import { quietly } from '../decorTools';
import type { Mount, VisitContext } from '../visits';

const RIDERS = { seed: 395863, oneCarIn: 5, lowOneCarIn: 8, lookEveryS: 0.4 } as const;
/** In metres. What measures otherwise is no car to sit on. */
const ROOF = { lowest: 0.8, highest: 4.5, shortestBack: 0.8, longestBack: 9, tallFrom: 2.6, tallScale: 1.5 } as const;

interface Rider {
  readonly mesh: Mesh;
  readonly baseY: number;
  readonly phase: number;
}

/**
 * Scratch space shared by all calls of seat, which overwrites it each time; nothing may hold on to
 * it.
 */
const bounds = new Box3();

export class GhostRiders {
  readonly riderMat = new MeshBasicMaterial({ vertexColors: true });
  readonly riders: Rider[] = [];
  private readonly random = seededRandom(RIDERS.seed);
  /**
   * Each build is judged once, whether it gets a rider or not, so the odds do not add up as a car
   * comes round again. Being weak, the set keeps no car alive.
   */
  private readonly seen = new WeakSet<Mount['build']>();
  private readonly every: number;
  private clock = 0;
  private lookAt = 0;

  constructor(
    private readonly shape: BufferGeometry,
    low: boolean,
  ) {
    this.every = low ? RIDERS.lowOneCarIn : RIDERS.oneCarIn;
    // A batch takes the parts of a car for rigid.
    materialMarks(this.riderMat).noBatch = true;
  }

  visit(dt: number, { cars, calm }: VisitContext): void {
    this.clock += dt;
    if (this.clock >= this.lookAt) this.lookOver(cars);
    if (calm) return;
    for (let i = 0; i < this.riders.length; i++) {
      const { mesh, baseY, phase } = this.riders[i];
      // The mesh hangs on a car's group, so both that group and its parent must be visible for the
      // rider to be worth moving.
      if (!mesh.parent?.visible || !mesh.parent.parent?.visible) continue;
      // The bob is added to the stored baseY and not to the current height, so it cannot drift.
      mesh.position.y = baseY + 0.05 * Math.sin(3 * this.clock + phase);
      mesh.rotation.z = 0.12 * Math.sin(1.7 * this.clock + phase);
      mesh.updateMatrix();
    }
  }

  dispose(): void {
    // The splice empties the list while its riders are taken off their cars. The shape came from
    // outside and is left to its owner.
    for (const { mesh } of this.riders.splice(0)) mesh.removeFromParent();
    this.riderMat.dispose();
  }

  private lookOver(cars: readonly Mount[]): void {
    this.lookAt = this.clock + RIDERS.lookEveryS;
    for (let i = 0; i < cars.length; i++) {
      const { kind, build } = cars[i];
      if (this.seen.has(build)) continue;
      this.seen.add(build);
      // With one car in five, a draw of 0.15 gives 0.75 and seats a rider, while 0.2 gives 1 and
      // does not. Police cars use up no draw.
      if (kind !== 'police' && this.random() * this.every < 1) this.seat(build);
    }
  }

  private seat({ group, near }: Mount['build']): void {
    const { random } = this;
    // The box below is measured in world space, so the matrices of parents and children must be up
    // to date first.
    group.updateWorldMatrix(true, true);
    bounds.setFromObject(near);
    // Taking off the group's own position turns world values into local ones, which holds while
    // the group is not turned and its parents add no offset.
    const height = bounds.max.y - group.position.y;
    const back = bounds.max.z - group.position.z;
    // An empty group is turned away here too, since the top of an empty box is minus infinity.
    if (height <= ROOF.lowest || height >= ROOF.highest || back <= ROOF.shortestBack || back >= ROOF.longestBack)
      return;

    const mesh = quietly(() => new Mesh(this.shape, this.riderMat));
    mesh.scale.setScalar((0.5 + random() * 0.18) * (height > ROOF.tallFrom ? ROOF.tallScale : 1));
    // The rider sinks 6 cm into the roof and sits toward the rear, but no further than 1.1 m back:
    // a back of 2 m gives 0.9, one of 5 m gives 1.1.
    mesh.position.set((random() - 0.5) * 0.3, height - 0.06, Math.min(0.45 * back, 1.1));
    mesh.rotation.y = (random() - 0.5) * 0.5;
    mesh.frustumCulled = false;
    mesh.updateMatrix();
    group.add(mesh);
    this.riders.push({ mesh, baseY: mesh.position.y, phase: random() * 6 });
  }
}
