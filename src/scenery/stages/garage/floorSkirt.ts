/** Goes on with the floor of the showroom beyond its model, and lets it fade into the dark. */
import { BufferGeometry, Float32BufferAttribute, type Mesh, type Object3D } from 'three';
import { meshesOf } from '@/render/stage/modelFiles';

const FLOOR_NAME = 'piso';
/** The model's own floor. */
const HALL = { left: -6, right: 41, back: -4.2, front: 8 } as const;
/**
 * Both lists must ascend, or the triangles would face down, and must contain the edges of HALL,
 * which `skirtGeometry` looks for by equality.
 */
const BREAKS_X = [-46, -15, HALL.left, HALL.right, 50, 81] as const;
const BREAKS_Z = [HALL.back, HALL.front, 15, 48] as const;

function meanColour({ geometry }: Mesh): [number, number, number] {
  const colours = geometry.getAttribute('color');
  const mean: [number, number, number] = [0, 0, 0];
  for (let vertex = 0; vertex < colours.count; vertex++) {
    for (const axis of mean.keys()) mean[axis] += colours.getComponent(vertex, axis) / colours.count;
  }
  return mean;
}

/**
 * Builds a grid of 6 by 4 points. The four on the corners of the hall get the floor's mean colour
 * and the rest are black, so interpolation makes the fade. The floor must carry `color` and
 * `pmat`; its first `pmat` value serves the whole skirt.
 */
function skirtGeometry(floor: Mesh): BufferGeometry {
  const mean = meanColour(floor);
  const pmat = floor.geometry.getAttribute('pmat');
  const surface = [pmat.getX(0), pmat.getY(0), pmat.getZ(0)];
  const [positions, colours, surfaces, index]: number[][] = [[], [], [], []];
  for (const z of BREAKS_Z) {
    for (const x of BREAKS_X) {
      const meetsFloor = x >= HALL.left && x <= HALL.right && z <= HALL.front;
      positions.push(x, 0, z);
      colours.push(...(meetsFloor ? mean : [0, 0, 0]));
      surfaces.push(...surface);
    }
  }
  const columns = BREAKS_X.length;
  for (let row = 0; row < BREAKS_Z.length - 1; row++) {
    for (let column = 0; column < columns - 1; column++) {
      // The cell the model's floor fills is left open, which leaves 14 of 15 cells.
      if (BREAKS_Z[row] === HALL.back && BREAKS_X[column] === HALL.left) continue;
      const corner = row * columns + column;
      const below = corner + columns;
      // Wound to face up: the cell in front of the hall has corner 8 and gives 8, 14, 9 and 9, 14,
      // 15.
      index.push(corner, below, corner + 1, corner + 1, below, below + 1);
    }
  }
  return new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('color', new Float32BufferAttribute(colours, 3))
    .setAttribute('pmat', new Float32BufferAttribute(surfaces, 3))
    .setIndex(index);
}

/** The skirt hangs beside the floor, in its material. */
export function addFloorSkirt(hall: Object3D): void {
  const floor = meshesOf(hall).find(({ name }) => name.includes(FLOOR_NAME));
  if (!floor) return;
  // The clone keeps the floor's transform and shares its material. Replacing its geometry leaves
  // the floor's own untouched.
  const skirt = floor.clone(false);
  skirt.name = 'piso_degrade';
  skirt.geometry = skirtGeometry(floor);
  floor.parent?.add(skirt);
}
