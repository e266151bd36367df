/** Frames any car, from a kart to a pickup, as large as fits: from the front right and a little above. */
import { Box3, Mesh, type Object3D, type PerspectiveCamera, Vector3 } from 'three';

const DIRECTION = new Vector3(0.72, 0.22, -1).normalize();
const SEARCH = { nearestM: 2, farthestM: 40, halvings: 22 } as const;
/** How much of the view the car's box may fill. */
const FILL = { x: 0.94, y: 0.86 } as const;
/** Anything longer is a beam of light, not a piece of the car. */
const LONGEST_PIECE_M = 9;
const ANY_CAR = new Box3().setFromCenterAndSize(new Vector3(0, 0.6, 0), new Vector3(2, 1.3, 4.5));

function boxOf(car: Object3D, leftOut: readonly Object3D[]): Box3 {
  const whole = new Box3();
  const piece = new Box3();
  car.updateWorldMatrix(true, true);
  car.traverseVisible((node) => {
    if (!(node instanceof Mesh) || leftOut.includes(node)) return;
    piece.setFromObject(node, true);
    if (piece.min.distanceTo(piece.max) < LONGEST_PIECE_M) whole.union(piece);
  });
  return whole.isEmpty() ? ANY_CAR : whole;
}

function cornersAboveGround({ min, max }: Box3): Vector3[] {
  const heights = [Math.max(0, min.y), max.y];
  return [min.x, max.x].flatMap((x) => heights.flatMap((y) => [min.z, max.z].map((z) => new Vector3(x, y, z))));
}

export function fitCamera(camera: PerspectiveCamera, car: Object3D, leftOut: readonly Object3D[]): void {
  const box = boxOf(car, leftOut);
  const centre = box.getCenter(new Vector3());
  const corners = cornersAboveGround(box);
  const onFilm = new Vector3();
  const standAt = (distance: number): void => {
    camera.position.copy(centre).addScaledVector(DIRECTION, distance);
    camera.lookAt(centre);
    camera.updateMatrixWorld();
  };
  const inView = (corner: Vector3): boolean => {
    onFilm.copy(corner).project(camera);
    return Math.abs(onFilm.x) < FILL.x && Math.abs(onFilm.y) < FILL.y;
  };

  let tooNear: number = SEARCH.nearestM;
  let fits: number = SEARCH.farthestM;
  for (let halving = 0; halving < SEARCH.halvings; halving++) {
    const between = (tooNear + fits) / 2;
    standAt(between);
    if (corners.every(inView)) fits = between;
    else tooNear = between;
  }
  standAt(fits);
}
