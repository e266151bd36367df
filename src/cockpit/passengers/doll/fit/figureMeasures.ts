/** Measures a built figure from its own vertices, whatever hair, hat or jacket it wears. */
import { type Bone, Box3, Matrix4, type SkinnedMesh, Vector3 } from 'three';
import type { SeatSpot } from '@/cars/cabin/seatPlan';
import type { FigurePart } from '@/cars/figures/FigureDraft';
import type { FigureRig } from '@/cars/figures/FigureRig';

const UNITS = [-1, 0, 1] as const;
const DIRECTIONS = UNITS.flatMap((x) => UNITS.flatMap((y) => UNITS.map((z) => new Vector3(x, y, z))))
  .filter((direction) => direction.lengthSq() > 0)
  .map((direction) => direction.normalize());

/** How a doll sits when its head is measured against the roof, and what must stay free above it. */
const UNDER_ROOF = { leanBack: 0.08, gapM: 0.02, smallest: 0.6, halvings: 14 } as const;

const point = new Vector3();

/** Every vertex of a mesh that follows one of the bones, in the frame of `home`. The point is reused. */
function* verticesOn(
  { skeleton, geometry, bindMatrix }: SkinnedMesh,
  home: Bone,
  follows: (bone: Bone) => boolean,
  tags?: readonly FigurePart['tag'][],
): Generator<Vector3> {
  const homeIndex = skeleton.bones.indexOf(home);
  if (homeIndex < 0) return;
  const toHome = new Matrix4().multiplyMatrices(skeleton.boneInverses[homeIndex], bindMatrix);
  const following = skeleton.bones.map(follows);
  const { position, skinIndex } = geometry.attributes;
  for (const { tag, start, count } of geometry.userData.parts as readonly FigurePart[]) {
    if (tags && !tags.includes(tag)) continue;
    for (let nth = start; nth < start + count; nth++) {
      if (following[skinIndex.getX(nth)]) yield point.fromBufferAttribute(position, nth).applyMatrix4(toHome);
    }
  }
}

/** The outermost points of a head with all that it wears, in the head's frame. None for a figure without a head. */
export function headPoints({ head, meshes }: FigureRig): readonly Vector3[] {
  const onHead = new Set<unknown>();
  head.traverse((joint) => onHead.add(joint));
  const farthest = DIRECTIONS.map(() => ({ reach: Number.NEGATIVE_INFINITY, at: new Vector3() }));
  let found = false;
  for (const mesh of meshes) {
    for (const vertex of verticesOn(mesh, head, (bone) => onHead.has(bone))) {
      found = true;
      for (const [nth, direction] of DIRECTIONS.entries()) {
        const reach = vertex.dot(direction);
        if (reach <= farthest[nth].reach) continue;
        farthest[nth].reach = reach;
        farthest[nth].at.copy(vertex);
      }
    }
  }
  return found ? farthest.map(({ at }) => at) : [];
}

/** The box around what of these parts follows the bone, in the bone's frame. */
export function boneBox({ meshes }: FigureRig, bone: Bone, tags: readonly FigurePart['tag'][]): Box3 {
  const box = new Box3();
  for (const mesh of meshes) {
    for (const vertex of verticesOn(mesh, bone, (one) => one === bone, tags)) box.expandByPoint(vertex);
  }
  return box;
}

/**
 * How large a figure may be, from 0.6 to 1, for its head to fit below the roof that slopes down over a rear seat. It is
 * measured at full size, before it is moved.
 */
export function fitUnderRoof({ root, head, waist }: FigureRig, seat: SeatSpot, headPts: readonly Vector3[]): number {
  const { hip, roofAt, frontSeat } = seat;
  if (!roofAt || !frontSeat || headPts.length === 0) return 1;
  root.updateMatrixWorld(true);
  const fromWorld = root.matrixWorld.clone().invert();
  const fromHead = fromWorld.clone().multiply(head.matrixWorld);
  const joint = new Vector3().setFromMatrixPosition(waist.matrixWorld).applyMatrix4(fromWorld);
  const leaning = new Matrix4().makeRotationX(UNDER_ROOF.leanBack);
  const points = headPts.map((at) => at.clone().applyMatrix4(fromHead).sub(joint).applyMatrix4(leaning).add(joint));
  const fits = (size: number) =>
    points.every(({ x, y, z }) => hip.y + size * y <= roofAt(hip.x + size * x, hip.z + size * z) - UNDER_ROOF.gapM);
  if (fits(1)) return 1;
  let [fitting, tooLarge] = [UNDER_ROOF.smallest as number, 1];
  for (let halving = 0; halving < UNDER_ROOF.halvings; halving++) {
    const size = (fitting + tooLarge) / 2;
    if (fits(size)) fitting = size;
    else tooLarge = size;
  }
  return fitting;
}
