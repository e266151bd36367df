// A car before it is merged, and the check that nothing on it hangs in the air.
import { Box3, type Mesh, Vector3 } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { type BuildContext, openBuild } from '@/cars/build/buildContext';
import type { CarTier } from '@/cars/build/builtCar';
import { planBody } from '@/cars/build/plan/bodyPlan';
import { addPanels, bodyPanelSteps } from '@/cars/build/steps/bodyPanels';
import { resolveUniqueLook } from '@/cars/build/uniquePartsLoader';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { FITTINGS } from '@/cars/fittings/bodyFittings';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';

const CELL_M = 0.02;
/** Cells across, up and along a box round the origin that holds any car with all its parts. */
const GRID = { x: 160, y: 160, z: 360, belowRoad: 16 } as const;
const cellAt = (x: number, y: number, z: number) => (x * GRID.y + y) * GRID.z + z;
const ORIGIN = cellAt(GRID.x / 2, GRID.belowRoad, GRID.z / 2);
const NEIGHBOURS = [0, -1, 1].flatMap((x) => [0, -1, 1].flatMap((y) => [0, -1, 1].map((z) => cellAt(x, y, z))));

/** A car with everything on it, before its pieces are merged. */
export function fitted(model: string, fields: Partial<CarLook> = {}, tier: CarTier = 'low'): BuildContext {
  const plan = planBody(CAR_SPECS[model], tier);
  const { look, state } = resolveUniqueLook({ ...LOOK_DEFAULTS, stance: 'stock', model, ...fields });
  const build = openBuild(plan, runSync(bodyPanelSteps(plan)), look, {}, state);
  for (const step of [addPanels, ...FITTINGS]) Array.from(step(build) ?? []);
  build.root.updateMatrixWorld(true);
  return build;
}

/** Walks the cells of space that a mesh's surface passes through, until `found` answers true. */
function someCell({ geometry: { index, attributes }, matrixWorld }: Mesh, found: (cell: number) => boolean): boolean {
  const [a, b, c, point] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  const read = (corner: Vector3, at: number) =>
    corner
      .fromBufferAttribute(attributes.position, index?.getX(at) ?? at)
      .applyMatrix4(matrixWorld)
      .divideScalar(CELL_M);
  for (let at = 0; at < (index ?? attributes.position).count; at += 3) {
    const [ab, ac] = [read(a, at).distanceTo(read(b, at + 1)), a.distanceTo(read(c, at + 2))];
    const [along, base] = [Math.ceil(Math.max(ab, ac)) || 1, b.distanceTo(c)];
    for (let i = 0; i <= along; i++) {
      const across = Math.ceil(base * (1 - i / along)) || 1;
      for (let j = 0; j <= across; j++) {
        point.lerpVectors(b, c, j / across).lerp(a, i / along);
        if (found(ORIGIN + cellAt(Math.round(point.x), Math.round(point.y), Math.round(point.z)))) return true;
      }
    }
  }
  return false;
}

const isPanel = ({ name }: Mesh) => name.startsWith('shell:');
export const piecesOf = ({ body }: BuildContext) => meshesUnder(body).filter((mesh) => !isPanel(mesh));

/** Where the pieces are that reach the body's panels neither themselves nor through other pieces. */
export function loosePieces(build: BuildContext): string[] {
  const solid = new Uint8Array(GRID.x * GRID.y * GRID.z);
  const fill = (cell: number) => {
    solid[cell] = 1;
    return false;
  };
  const touches = (cell: number) => NEIGHBOURS.some((step) => solid[cell + step] === 1);
  let held = meshesUnder(build.body).filter(isPanel);
  let loose = piecesOf(build);
  while (held.length > 0 && loose.length > 0) {
    for (const mesh of held) someCell(mesh, fill);
    held = loose.filter((piece) => someCell(piece, touches));
    loose = loose.filter((piece) => !held.includes(piece));
  }
  return loose.map((piece) =>
    new Box3()
      .setFromObject(piece)
      .getCenter(new Vector3())
      .toArray()
      .map((m) => m.toFixed(2))
      .join(),
  );
}
