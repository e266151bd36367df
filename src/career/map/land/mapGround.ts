/** The ground under everything: a grid that follows the road and takes the colours of the regions. */
import { BufferAttribute, BufferGeometry, Color, MeshLambertMaterial, type Texture } from 'three';
import { smoothstep } from '@/base/maths';
import { addMerged } from '@/career/map/meshes/mapObjects';
import { grainTexture } from '@/career/map/meshes/mapTextures';
import type { CarreiraMap3d } from '../CarreiraMap3d';
import { type LandKey, REGION_LOOKS } from '../regionLooks';
import { roadX, STEP_M } from '../roadCurve';

/**
 * Each column is a distance from the road's centre, close together near the road and wider apart
 * farther out. No column is 0, so the sign of each one decides which side's colour it takes; the
 * two at 3.7 fall within the 3.8 m road shade. At -0.08 the grid lies below the sea at -0.05 and
 * the other land layers, which would be hidden if it rose above them.
 */
const GRID = {
  nearZ: 256,
  beyondRoadM: 80,
  rowM: 6,
  columns: [-300, -200, -140, -90, -45, -20, -3.7, 3.7, 20, 45, 90, 140, 200, 300],
  y: -0.08,
  textureM: 9,
} as const;
const ROWS_PER_STEP = 50;
/** Darker under the road, and where the land fades away. */
const SHADES = { road: { withinM: 3.8, k: 0.55 }, far: { fromM: 100, k: 0.8 } } as const;
const BLEND = { from: 0.35, to: 0.95 } as const;
const NO_LAND = 0x08090c;

/**
 * Scratch colours, reused for every row. `groundColor` overwrites `next` while it blends, so
 * `next` must not be passed to it as `out`.
 */
const next = new Color();
const left = new Color();
const right = new Color();

/**
 * Sets `map.grain` before anything else, and `buildDetail` reads that field for its own material,
 * so the ground has to be built first.
 */
export function* buildGround(map: CarreiraMap3d): Generator<void> {
  map.grain = map.own<Texture>(yield* grainTexture());
  const { nearZ, beyondRoadM, rowM, columns, y, textureM } = GRID;
  const endZ = -map.curve.getLength() - beyondRoadM;
  // Rounds up and adds the closing row, so the grid reaches at least `endZ`. A road of 1000 m ends
  // at -1080: 1336 / 6 gives 223 cells and 224 rows, the last at -1082.
  const rows = Math.ceil((nearZ - endZ) / rowM) + 1;
  const vertices = rows * columns.length;
  const positions = new Float32Array(3 * vertices);
  const normals = new Float32Array(3 * vertices);
  const colours = new Float32Array(3 * vertices);
  const uvs = new Float32Array(2 * vertices);
  const index = new Uint32Array(6 * (rows - 1) * (columns.length - 1));
  let indexEnd = 0;
  for (let row = 0; row < rows; row++) {
    if (row % ROWS_PER_STEP === 0) yield;
    const z = nearZ - row * rowM;
    const centre = roadX(map, z);
    groundColor(map, z, -1, left);
    groundColor(map, z, 1, right);
    columns.forEach((across, column) => {
      const at = row * columns.length + column;
      const x = centre + across;
      positions.set([x, y, z], 3 * at);
      normals[3 * at + 1] = 1;
      // Taken from the position in the world and not from the column, so the grain keeps its size
      // where columns are far apart and does not shear in bends.
      uvs.set([x / textureM, z / textureM], 2 * at);
      const { r, g, b } = across < 0 ? left : right;
      const shade = shadeAt(Math.abs(across));
      colours.set([r * shade, g * shade, b * shade], 3 * at);
      if (row === rows - 1 || column === columns.length - 1) return;
      const behind = at + columns.length;
      // Turns anticlockwise seen from above, so the faces look up; reversed, they would be culled.
      index.set([at, at + 1, behind, at + 1, behind + 1, behind], indexEnd);
      indexEnd += 6;
    });
  }
  const ground = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(positions, 3))
    .setAttribute('normal', new BufferAttribute(normals, 3))
    .setAttribute('color', new BufferAttribute(colours, 3))
    .setAttribute('uv', new BufferAttribute(uvs, 2))
    .setIndex(new BufferAttribute(index, 1));
  yield* addMerged(map, ground, new MeshLambertMaterial({ vertexColors: true, map: map.grain }));
}

function shadeAt(fromRoadM: number): number {
  if (fromRoadM <= SHADES.road.withinM) return SHADES.road.k;
  return fromRoadM > SHADES.far.fromM ? SHADES.far.k : 1;
}

/** The land's colour at a depth, left of the road (`side` below 0) or right of it. */
export function groundColor(map: CarreiraMap3d, z: number, side: number, out: Color): Color {
  const { stages, nodes, o } = map;
  const column = side < 0 ? 0 : 1;
  const colourOf = (land: LandKey) => REGION_LOOKS[land]?.ground[column] ?? NO_LAND;
  const last = stages.length - 1;
  if (last < 0) return out.setHex(NO_LAND);
  if (z >= stages[0].p.z) return out.setHex(colourOf(nodes[0].reg));
  // Has to come before the next test, which is also true here and would give this land the last
  // region's colour.
  if (z < stages[last].p.z - STEP_M && o.chapters.some(({ futuro }) => futuro)) return out.setHex(colourOf('futuro'));
  if (z <= stages[last].p.z) return out.setHex(colourOf(nodes[last].reg));
  // Depth falls along the road. The search keeps `stages[before]` nearer than `z` and
  // `stages[after]` at `z` or farther; the returns above make this true at the start and rule out
  // a single stage.
  let before = 0;
  let after = last;
  while (after - before > 1) {
    const middle = (before + after) >> 1;
    if (stages[middle].p.z > z) before = middle;
    else after = middle;
  }
  // 0 at the nearer stage and 1 at the farther. The nearer colour holds up to 0.35, the two are
  // even at 0.65, and the farther one has taken over by 0.95.
  const share = (stages[before].p.z - z) / (stages[before].p.z - stages[after].p.z);
  out.setHex(colourOf(nodes[before].reg));
  return out.lerp(next.setHex(colourOf(nodes[after].reg)), smoothstep(BLEND.from, BLEND.to, share));
}
