// A car before it is merged, and the check that nothing on it hangs in the air.
import { Box3, type Mesh, Vector3 } from 'three';
import { runSync } from '@/base/slicedJobs';
import { type BuildContext, openBuild, planBody } from '@/cars/build/buildContext';
import type { CarTier } from '@/cars/build/builtCar';
import { addPanels, bodyPanelSteps } from '@/cars/build/steps/bodyPanels';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { FITTINGS } from '@/cars/fittings/bodyFittings';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';

/**
 * Builds an unmerged car and finds the pieces that no chain of contact joins to its shell panels.
 * Each surface is sampled into cells of a grid, packed as single numbers, and two surfaces touch
 * when they share a cell or have neighbouring ones.
 */
const CELL_M = 0.02;
/**
 * Packing stays unambiguous only while y and z lie within 256 cells of the origin, about 5.12
 * units. Cell (1, -2, 3) becomes (512 - 2) * 512 + 3 = 261123.
 */
const ROW = 512;
/**
 * Packing is linear, so adding one of these 27 offsets moves to a neighbour, or stays put.
 */
const NEIGHBOURS = [-1, 0, 1].flatMap((i) => [-1, 0, 1].flatMap((j) => [-1, 0, 1].map((k) => (i * ROW + j) * ROW + k)));

/** A car with everything on it, before its pieces are merged. */
export function fitted(model: string, fields: Partial<CarLook> = {}, tier: CarTier = 'low'): BuildContext {
  const plan = planBody(CAR_SPECS[model], tier);
  const build = openBuild(
    plan,
    runSync(bodyPanelSteps(plan)),
    { ...LOOK_DEFAULTS, stance: 'stock', model, ...fields },
    {},
  );
  // A step may be a generator, which does nothing until it is drained.
  for (const step of [addPanels, ...FITTINGS]) Array.from(step(build) ?? []);
  // `cellsOf` reads `matrixWorld`, and no renderer is here to refresh it.
  build.root.updateMatrixWorld(true);
  return build;
}

/** The cells of space that a mesh's surface passes through. */
function cellsOf({ geometry: { index, attributes }, matrixWorld }: Mesh): number[] {
  const cells = new Set<number>();
  const [a, b, c, point] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  for (let at = 0; at < (index ?? attributes.position).count; at += 3) {
    for (const [k, corner] of [a, b, c].entries()) {
      corner
        .fromBufferAttribute(attributes.position, index?.getX(at + k) ?? at + k)
        .applyMatrix4(matrixWorld)
        .divideScalar(CELL_M);
    }
    // Corners are already in cell units, so samples lie at most one cell apart: an edge of 3.2
    // takes 4 steps. The 1 avoids dividing by zero when corners coincide.
    const [along, across] = [
      Math.ceil(Math.max(a.distanceTo(b), a.distanceTo(c))) || 1,
      Math.ceil(b.distanceTo(c)) || 1,
    ];
    for (let i = 0; i <= along; i++) {
      for (let j = 0; j <= across; j++) {
        point
          .lerpVectors(b, c, j / across)
          .lerp(a, i / along)
          .round();
        cells.add((point.x * ROW + point.y) * ROW + point.z);
      }
    }
  }
  return [...cells];
}

export const piecesOf = ({ body }: BuildContext) => meshesUnder(body).filter(({ name }) => !name.startsWith('shell:'));
const bodyCells = new Map<string, Set<number>>();

/** Where the pieces are that reach the body's panels neither themselves nor through other pieces. */
export function loosePieces(build: BuildContext): string[] {
  const panels = () =>
    new Set(
      meshesUnder(build.body)
        .filter(({ name }) => name.startsWith('shell:'))
        .flatMap(cellsOf),
    );
  // Panels are sampled once per key, so builds that share a key must share their shell's shape.
  const body = bodyCells.get(build.key) ?? panels();
  bodyCells.set(build.key, body);
  const held = new Set<number>();
  const loose = new Map(piecesOf(build).map((piece) => [piece, cellsOf(piece)]));
  // A piece may hang on one that comes later in the map, so passes repeat until one frees nothing.
  for (let before = Infinity; loose.size < before; ) {
    before = loose.size;
    for (const [piece, cells] of loose) {
      if (!cells.some((cell) => NEIGHBOURS.some((step) => body.has(cell + step) || held.has(cell + step)))) continue;
      for (const cell of cells) held.add(cell);
      loose.delete(piece);
    }
  }
  return [...loose.keys()].map((piece) =>
    new Box3()
      .setFromObject(piece)
      .getCenter(new Vector3())
      .toArray()
      .map((m) => m.toFixed(2))
      .join(),
  );
}
