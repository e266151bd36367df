/** Wraps both flanks of a model that comes in a livery with its painted sheet. */
import { BufferGeometry, Float32BufferAttribute } from 'three';
import { addMesh, type BuildContext, surfaceZ } from '@/cars/build/buildContext';
import { evenly } from '@/cars/fittings/shapes/solids';
import { sideMapOf } from '@/cars/fittings/sideMap';
import { NOSE, TAIL } from '@/cars/geometry/SideProfile';
import { liveryMaterial, liverySheet } from '@/cars/paint/liverySheet';

const SHEET = { columns: 90, rows: 12, columnsPerStep: 15, proudM: 0.005, overArchM: 0.06, underTopM: 0.04 } as const;
/** The sheet's ends are measured at `endHeightM`; it stays this far from them, from the underside and from the glass. */
const MARGINS = { endHeightM: 0.6, endsM: 0.06, bottomM: 0.04, topM: 0.015 } as const;

function sheetWidthPx({ options, density, tier }: BuildContext): number {
  if (options.far || density === 'micro') return 512;
  return tier === 'high' ? 2048 : 1024;
}

function isOverWheel({ spec, measures }: BuildContext, y: number, z: number): boolean {
  return measures.arches.some(
    (arch) => Math.hypot(z - arch.z, Math.max(0, y - spec.wheelR)) < arch.r + SHEET.overArchM,
  );
}

/** The right flank, with u running from the tail to the nose. */
function* flankOf(build: BuildContext, zs: number[], ys: number[]): Generator<void, BufferGeometry> {
  const side = sideMapOf(build);
  const positions: number[] = [];
  const uvs: number[] = [];
  const index: number[] = [];
  for (const [column, z] of zs.entries()) {
    // The hood falls away below the sheet's upper edge, and nothing is to be painted on the air above it.
    const highest = build.entry.shell.top(-z) - SHEET.underTopM;
    for (const [row, y] of ys.entries()) {
      positions.push(side.x(y, z) + SHEET.proudM, y, z);
      uvs.push(1 - column / SHEET.columns, row / SHEET.rows);
      if (column === SHEET.columns || row === SHEET.rows) continue;
      if (isOverWheel(build, y, z) || isOverWheel(build, y, zs[column + 1])) continue;
      if (ys[row + 1] > highest) continue;
      const [here, behind] = [column * ys.length + row, (column + 1) * ys.length + row];
      index.push(here, here + 1, behind, behind, here + 1, behind + 1);
    }
    if (column % SHEET.columnsPerStep === 0) yield;
  }
  const flank = new BufferGeometry()
    .setIndex(index)
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  flank.computeVertexNormals();
  return flank;
}

export function* addLiverySides(build: BuildContext): Generator<void, void> {
  const { livery, clearance, cabin } = build.spec;
  if (!livery) return;
  const { endHeightM, endsM, bottomM, topM } = MARGINS;
  const [frontZ, rearZ] = [surfaceZ(build, NOSE, 0, endHeightM) + endsM, surfaceZ(build, TAIL, 0, endHeightM) - endsM];
  const [bottom, top] = [clearance + bottomM, Math.min(...cabin.map(([, y]) => y)) - topM];
  const right = yield* flankOf(build, evenly(frontZ, rearZ, SHEET.columns), evenly(bottom, top, SHEET.rows));
  const left = right.clone();
  const { uv } = left.attributes;
  for (let vertex = 0; vertex < uv.count; vertex++) uv.setX(vertex, 1 - uv.getX(vertex));

  for (const flank of [left, right]) {
    yield;
    const sheet = liverySheet((rearZ - frontZ) / (top - bottom), flank === right, sheetWidthPx(build));
    addMesh(build, flank, liveryMaterial(sheet)).scale.x = flank === right ? 1 : -1;
  }
}
