/**
 * Opens the car's body over the trunk's interior, and lets a rear wing rise with the lid. The car shares its materials
 * and buffers with others: the buffers are left alone, and the materials get back what they had.
 */
import { Box3, BufferGeometry, type Material, Mesh, type Object3D, Plane, Vector3, type WebGLRenderer } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import { indexAttribute } from '@/cars/geometry/vertexBuffers';
import { objectMarks } from '@/render/marks';
import { CarFrame, cornersOf } from './CarFrame';
import { LID_NAME, type TrunkLid } from './trunkLid';
import type { TrunkBox } from './trunkTub';

const WING_NAME = 'trunk-wing';
const LEFT_ALONE = new Set(['wheels', LID_NAME, WING_NAME]);
const BELOW_FLOOR_M = 0.02;
/** Where a wing's triangles are: above the opening, and round it. */
const WING = { above: 0.01, highest: 0.91, behindHinge: 0.04, overhang: 0.4, widthShare: 0.62 } as const;

type Clipping = Pick<Material, 'clippingPlanes' | 'clipIntersection'>;

/** A mesh whose wing rises: two parts that draw the same buffers stand in for it. */
interface SplitMesh {
  mesh: Mesh;
  parts: Mesh[];
}

function* shellMeshes(node: Object3D, pivot: Object3D): Generator<Mesh> {
  if (!node.visible || node === pivot || LEFT_ALONE.has(node.name)) return;
  if (node instanceof Mesh && node.geometry.attributes.position) yield node;
  for (const child of node.children) yield* shellMeshes(child, pivot);
}

const boxOf = ({ x0, x1, z0, z1, yB, yT }: TrunkBox) =>
  new Box3(new Vector3(x0, yB - BELOW_FLOOR_M, z0), new Vector3(x1, yT, z1));

/** The box's six planes, which face outwards: what lies behind all of them is inside. */
function planesOf({ min, max }: Box3): Plane[] {
  return (['x', 'y', 'z'] as const).flatMap((axis) => {
    const outwards = new Vector3();
    outwards[axis] = 1;
    return [new Plane(outwards, -max[axis]), new Plane(outwards.clone().negate(), min[axis])];
  });
}

/** Whether any triangle's own box meets the opening. */
function crosses(mesh: Mesh, frame: CarFrame, opening: Box3): boolean {
  if (!frame.boundsOf(mesh).intersectsBox(opening)) return false;
  const [points, corners] = [frame.pointsOf(mesh), cornersOf(mesh)];
  const [low, high] = [opening.min.toArray(), opening.max.toArray()];
  for (let at = 0; at + 2 < corners.length; at += 3) {
    let apart = false;
    for (let axis = 0; axis < 3 && !apart; axis++) {
      const a = points[3 * corners[at] + axis];
      const b = points[3 * corners[at + 1] + axis];
      const c = points[3 * corners[at + 2] + axis];
      apart = Math.max(a, b, c) < low[axis] || Math.min(a, b, c) > high[axis];
    }
    if (!apart) return true;
  }
  return false;
}

export class ShellOpening {
  private readonly local: Plane[];
  private readonly world: Plane[];
  private readonly before = new Map<Material, Clipping>();
  private readonly waiting: Material[] = [];
  private readonly split: SplitMesh[] = [];
  private readonly frame: CarFrame;
  private engine: WebGLRenderer | null = null;
  private localClipping = false;

  constructor(
    private readonly car: BuiltCar,
    private readonly lid: TrunkLid,
    private readonly box: TrunkBox,
  ) {
    this.local = planesOf(boxOf(box));
    this.world = this.local.map((plane) => plane.clone());
    this.frame = new CarFrame(car.group);
    if (lid.winged) this.liftWing();
    this.findClipped();
    this.syncPlanes();
  }

  /** Before the interior is drawn: the opening goes where the car goes. */
  follow(engine: WebGLRenderer): void {
    if (engine !== this.engine) {
      this.releaseEngine();
      this.engine = engine;
      this.localClipping = engine.localClippingEnabled;
      engine.localClippingEnabled = true;
    }
    this.syncPlanes();
    this.clipNext();
  }

  /** Each clipped material needs a new shader. While the lid is shut, one in each frame is soon enough. */
  clipNext(): boolean {
    const material = this.waiting.pop();
    if (!material) return false;
    const { clippingPlanes, clipIntersection } = material;
    this.before.set(material, { clippingPlanes, clipIntersection });
    Object.assign(material, { clippingPlanes: this.world, clipIntersection: true } satisfies Clipping);
    return true;
  }

  clipAll(): void {
    while (this.clipNext());
  }

  restore(): void {
    this.waiting.length = 0;
    for (const [material, clipping] of this.before) Object.assign(material, clipping);
    this.before.clear();
    for (const { mesh, parts } of this.split.splice(0)) {
      mesh.visible = true;
      for (const part of parts) {
        part.removeFromParent();
        // The buffers are the car's own, and stay on the GPU.
        for (const name of Object.keys(part.geometry.attributes)) part.geometry.deleteAttribute(name);
        part.geometry.dispose();
      }
    }
    this.releaseEngine();
  }

  private releaseEngine(): void {
    if (this.engine) this.engine.localClippingEnabled = this.localClipping;
    this.engine = null;
  }

  private syncPlanes(): void {
    const { matrixWorld } = this.car.group;
    for (let n = 0; n < this.local.length; n++) this.world[n].copy(this.local[n]).applyMatrix4(matrixWorld);
  }

  private findClipped(): void {
    const opening = boxOf(this.box);
    const found = new Set<Material>();
    for (const mesh of shellMeshes(this.car.group, this.lid.pivot)) {
      const materials = [mesh.material].flat();
      if (materials.every((material) => found.has(material))) continue;
      if (crosses(mesh, this.frame, opening)) for (const material of materials) found.add(material);
    }
    this.waiting.push(...found);
  }

  private liftWing(): void {
    const space = this.wingSpace();
    for (const mesh of [...shellMeshes(this.car.group, this.lid.pivot)]) {
      const { geometry, material } = mesh;
      if (!geometry.index || geometry.groups.length > 0 || Array.isArray(material)) continue;
      if (!this.frame.boundsOf(mesh).intersectsBox(space)) continue;
      const { wing, rest } = this.sortTriangles(mesh, space);
      if (wing.length === 0) continue;
      const [lifted, left] = [this.partOf(mesh, wing), this.partOf(mesh, rest)];
      const { x, y, z } = this.lid.pivot.position;
      lifted.name = WING_NAME;
      lifted.frustumCulled = false;
      lifted.matrix.makeTranslation(-x, -y, -z).multiply(this.frame.matrixOf(mesh));
      left.matrix.copy(mesh.matrix);
      this.lid.pivot.add(lifted);
      mesh.parent?.add(left);
      mesh.visible = false;
      this.split.push({ mesh, parts: [lifted, left] });
    }
  }

  private wingSpace(): Box3 {
    const { zFront, zRear } = this.lid.deck;
    const sideways = WING.widthShare * this.car.width;
    const { yT } = this.box;
    return new Box3(
      new Vector3(-sideways, yT + WING.above, zFront + WING.behindHinge),
      new Vector3(sideways, yT + WING.highest, zRear + WING.overhang),
    );
  }

  /** The corners of the triangles that belong to a wing, and of all others. */
  private sortTriangles(mesh: Mesh, space: Box3): { wing: Uint32Array; rest: Uint32Array } {
    const [points, corners] = [this.frame.pointsOf(mesh), cornersOf(mesh)];
    const [wing, rest] = [new Uint32Array(corners.length), new Uint32Array(corners.length)];
    const middle = new Vector3();
    let [inWing, inRest] = [0, 0];
    for (let at = 0; at + 2 < corners.length; at += 3) {
      middle.set(0, 0, 0);
      let top = 0;
      for (let corner = at; corner < at + 3; corner++) {
        const point = 3 * corners[corner];
        middle.x += points[point] / 3;
        middle.y += points[point + 1] / 3;
        middle.z += points[point + 2] / 3;
        top = Math.max(top, points[point + 1]);
      }
      // Over the opening, a wing's foot goes with it, or its upper part would be left in the air.
      if (top > space.min.y && this.isOverOpening(middle)) middle.y = Math.max(middle.y, space.min.y);
      const isWing = space.containsPoint(middle);
      for (let corner = at; corner < at + 3; corner++) {
        if (isWing) wing[inWing++] = corners[corner];
        else rest[inRest++] = corners[corner];
      }
    }
    return { wing: wing.subarray(0, inWing), rest: rest.subarray(0, inRest) };
  }

  private isOverOpening({ x, z }: Vector3): boolean {
    const { x0, x1, z0, z1 } = this.box;
    return x > x0 && x < x1 && z > z0 && z < z1;
  }

  private partOf({ geometry, material, renderOrder }: Mesh, order: Uint32Array): Mesh {
    const shape = new BufferGeometry().setIndex(indexAttribute(order, geometry.attributes.position.count));
    for (const [name, attribute] of Object.entries(geometry.attributes)) shape.setAttribute(name, attribute);
    const part = Object.assign(new Mesh(shape, material), {
      renderOrder,
      matrixAutoUpdate: false,
      matrixWorldNeedsUpdate: true,
    });
    objectMarks(part).sharedGeo = true;
    return part;
  }
}
