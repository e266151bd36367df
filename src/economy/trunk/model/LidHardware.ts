/** What holds the lid up: two gas struts that stretch as it rises, and the gooseneck hinges that swing with it. */
import {
  Color,
  CylinderGeometry,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  Quaternion,
  Vector3,
  type Vector3Tuple,
} from 'three';
import { lerp } from '@/base/maths';
import { ColouredFaces } from './ColouredFaces';
import { LID_LIFT_M, type TrunkLid } from './trunkLid';
import type { TrunkBox } from './trunkTub';

/**
 * Names ending in M, the drops, bodyBehind and shortestRod are lengths; alongLid is a share of the
 * deck, bodyShare of the shut strut, rodStart of the body.
 */
const STRUT = {
  insetM: 0.03,
  bodyDrop: 0.17,
  bodyBehind: 0.05,
  lidDrop: 0.038,
  alongLid: 0.42,
  bodyShare: 0.7,
  rodStart: 0.5,
  shortestRod: 0.01,
} as const;
const RADIUS = { body: 0.011, rod: 0.0055 } as const;
const COLOURS = { body: [0.03, 0.03, 0.035], rod: [0.55, 0.58, 0.63] } as const;
const HINGE = { insetM: 0.075, halfWidth: 0.012, thickness: 0.006, colour: [0.05, 0.05, 0.058], lighter: 0.2 } as const;
/** The hinge's line in the lid's own frame. */
const GOOSENECK = [
  [-0.034, 0.2],
  [-0.034, 0.06],
  [-0.06, 0.035],
  [-0.12, 0.05],
] as const;

/**
 * The place in this list is also the index of a strut's anchors and of its instances.
 */
const SIDES = [-1, 1] as const;
const UP = new Vector3(0, 1, 0);
/**
 * Scratch objects shared by every strut, overwritten on each update. Nothing may keep a reference
 * to them; `way` also hands the direction from update to stand.
 */
const [anchor, way, size] = [new Vector3(), new Vector3(), new Vector3()];
const turn = new Quaternion();
const matrix = new Matrix4();

/** How far the shut lid's skin lies below its hinge there. What hangs under the lid must stay under it. */
function slopeAt(lid: TrunkLid, x: number, z: number): number {
  // z counts from the pivot, while heightAt wants the car's z, so the pivot's z is added first.
  // The result is never above 0, and 0 also stands in where the lid has no finite height.
  const { position } = lid.pivot;
  const height = lid.heightAt(x, position.z + z);
  return Number.isFinite(height) ? Math.min(0, height + LID_LIFT_M - position.y) : 0;
}

/** Struts stand in one instanced mesh: both cylinders, then both rods. */
export class GasStruts {
  readonly mesh: InstancedMesh;
  private readonly bodyAnchors: Vector3[];
  private readonly lidAnchors: Vector3[];
  private readonly bodyLength: number;

  constructor(
    private readonly lid: TrunkLid,
    { x1, yT, z0 }: TrunkBox,
  ) {
    const { zRear, zFront } = lid.deck;
    const x = x1 - STRUT.insetM;
    this.bodyAnchors = SIDES.map((side) => new Vector3(side * x, yT - STRUT.bodyDrop, z0 + STRUT.bodyBehind));
    const alongLid = STRUT.alongLid * (zRear - zFront);
    const lidY = slopeAt(lid, x, alongLid) - STRUT.lidDrop;
    this.lidAnchors = SIDES.map((side) => new Vector3(side * x, lidY, alongLid));
    // The body's length comes from the shut distance, measured on one side for both. With 0.4 m
    // between the anchors the body gets 0.28 m.
    const shut = this.lidPoint(this.lidAnchors[0], 0, new Vector3());
    this.bodyLength = STRUT.bodyShare * shut.distanceTo(this.bodyAnchors[0]);
    // The unit cylinder stands on its origin instead of around it, so scaling its y stretches it
    // away from the foot alone.
    const standing = new CylinderGeometry(1, 1, 1, 8).translate(0, 0.5, 0);
    this.mesh = new InstancedMesh(standing, new MeshBasicMaterial(), 2 * SIDES.length);
    this.mesh.frustumCulled = false;
    for (const n of SIDES.keys()) {
      this.mesh.setColorAt(n, new Color(...COLOURS.body));
      this.mesh.setColorAt(SIDES.length + n, new Color(...COLOURS.rod));
    }
    this.update(0);
  }

  update(k: number): void {
    for (let n = 0; n < SIDES.length; n++) {
      const base = this.bodyAnchors[n];
      this.lidPoint(this.lidAnchors[n], Math.min(1, k), anchor);
      const length = way.subVectors(anchor, base).length();
      // Anchors that coincide would divide by zero and put NaN into the matrix, hence the 1.
      way.divideScalar(length || 1);
      this.stand(n, base, RADIUS.body, Math.min(this.bodyLength, length));
      way.negate();
      // The rod hangs from the lid's anchor back into the body, hence the negated direction. With
      // a 0.28 m body and 0.6 m between anchors it is 0.6 - 0.14 = 0.46 m long and ends halfway
      // inside the body.
      const rod = Math.max(STRUT.shortestRod, length - STRUT.rodStart * this.bodyLength);
      this.stand(SIDES.length + n, anchor, RADIUS.rod, rod);
    }
    this.mesh.instanceMatrix.needsUpdate = true;
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    (this.mesh.material as Material).dispose();
    this.mesh.dispose();
  }

  /**
   * Expects `way` to be a unit vector set just before by update; the length goes into the scale
   * instead.
   */
  private stand(instance: number, foot: Vector3, radius: number, length: number): void {
    turn.setFromUnitVectors(UP, way);
    this.mesh.setMatrixAt(instance, matrix.compose(foot, turn, size.set(radius, length, radius)));
  }

  /** Where a point of the lid is in the car's frame when the lid is that far open. */
  private lidPoint({ x, y, z }: Vector3, k: number, out: Vector3): Vector3 {
    // A turn about the x axis through the pivot: at 30 degrees a point 0.5 behind it, at y 0,
    // rises to 0.25 and comes forward to 0.433.
    const angle = k * this.lid.openAngle;
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    return out.set(x, y * cos + z * sin, z * cos - y * sin).add(this.lid.pivot.position);
  }
}

/** To hang under the lid's pivot. */
export function buildHinges(lid: TrunkLid, { x1 }: TrunkBox, material: Material): Mesh {
  const faces = new ColouredFaces();
  const line = GOOSENECK.map(([y, z]) => [y + slopeAt(lid, x1 - HINGE.insetM, z), z] as const);
  for (const side of SIDES) {
    const x = side * (x1 - HINGE.insetM);
    for (let bar = 0; bar + 1 < line.length; bar++) addBar(faces, x, line, bar);
  }
  // The material belongs to the caller, and so does disposing of the new geometry.
  return Object.assign(new Mesh(faces.geometry(), material), { frustumCulled: false });
}

function addBar(
  faces: ColouredFaces,
  x: number,
  line: readonly (readonly [y: number, z: number])[],
  bar: number,
): void {
  // Two neighbouring points must differ, or the length is 0. A bar running straight along z gets
  // an across of y 1, z 0, so its thickness is vertical.
  const [[fromY, fromZ], [toY, toZ]] = [line[bar], line[bar + 1]];
  const length = Math.hypot(toY - fromY, toZ - fromZ);
  const [acrossY, acrossZ] = [-(toZ - fromZ) / length, (toY - fromY) / length];
  /** The bar's end at one of its four edges. */
  const edge = (end: 0 | 1, sideways: number, out: number): Vector3Tuple => [
    x + sideways * HINGE.halfWidth,
    lerp(fromY, toY, end) + (out * acrossY * HINGE.thickness) / 2,
    lerp(fromZ, toZ, end) + (out * acrossZ * HINGE.thickness) / 2,
  ];
  // The corners go round the face, as quad splits them along the diagonal from first to third.
  // Later bars are brighter: 1, 1.2, 1.4.
  const face = (from: readonly [number, number], to: readonly [number, number]) =>
    faces.quad(
      [edge(0, ...from), edge(0, ...to), edge(1, ...to), edge(1, ...from)],
      HINGE.colour,
      1 + HINGE.lighter * bar,
    );
  // Four long sides make a tube; its ends stay open.
  face([-1, 1], [1, 1]);
  face([1, 1], [1, -1]);
  face([1, -1], [-1, -1]);
  face([-1, -1], [-1, 1]);
}
