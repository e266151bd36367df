/** What borders the road on its whole way: shoulders, guard rails, beaches, and the neon floor of the glitch. */
import { BufferGeometry, DoubleSide, Float32BufferAttribute, MeshLambertMaterial } from 'three';
import { addMerged, glow } from '@/career/map/meshes/mapObjects';
import { glitchGridTexture } from '@/career/map/meshes/mapTextures';
import { type Corner, FlatBuilder } from '@/career/map/meshes/meshBuilders';
import type { CarreiraMap3d } from '../CarreiraMap3d';
import { REGION_LOOKS } from '../regionLooks';
import { offX, ROAD, regAt, roadX, STEP_M } from '../roadCurve';
import { buildBeaches, buildSea } from './beaches';
import { cutsOf } from './landGrid';

const SEGMENT_M = 3;
const SEGMENTS_PER_STEP = 200;
const SHOULDER_Y = -0.03;
const RAIL = { at: 4.47, top: 0.62, colour: 0x9aa2ad, band: { from: 0.341, to: 0.3844, colour: 0xd8dde4 } } as const;
const RAILED = new Set(['serra', 'neve']);
/** In metres, but for the opacity. Ranges that nearly touch are one floor. */
const GLITCH = { from: 5.92, to: 120, y: 0.01, cell: 4, joinWithin: 1, opacity: 0.55 } as const;

/**
 * Shoulders and beaches collect their quads in one builder and become a single mesh, so both must
 * be finished before `faces.geometry()` runs. The material takes `map.grain`, which `buildGround`
 * has to have set by then. The sea and the glitch floor follow with materials of their own.
 */
export function* buildDetail(map: CarreiraMap3d): Generator<void> {
  const faces = new FlatBuilder();
  yield* addShoulders(map, faces);
  yield* buildBeaches(map, faces);
  // Offset toward the camera like the asphalt, but by half its factor, so the road wins where the
  // two nearly coincide.
  const material = new MeshLambertMaterial({
    vertexColors: true,
    map: map.grain,
    side: DoubleSide,
    polygonOffset: true,
    polygonOffsetFactor: -0.5,
  });
  yield* addMerged(map, yield* faces.geometry(), material);
  yield* buildSea(map);
  yield* buildGlitchFloor(map);
}

function* addShoulders(map: CarreiraMap3d, faces: FlatBuilder): Generator<void> {
  if (map.stages.length === 0) return;
  const { curve } = map;
  const segments = Math.round(curve.getLength() / SEGMENT_M);
  // Equal lengths of road, turned into depths. A road of 1000 m gives 333 segments and 334 depths,
  // which lie closer together where the road runs sideways.
  const depths = Array.from({ length: segments + 1 }, (_, i) => curve.getPointAt(i / segments).z);
  for (let i = 1; i <= segments; i++) {
    if (i % SEGMENTS_PER_STEP === 0) yield;
    const [near, far] = [depths[i - 1], depths[i]];
    // The middle decides for the whole segment, so a change of region falls on a segment's edge,
    // not exactly on the border.
    const region = regAt(map, (near + far) / 2);
    for (const side of [-1, 1]) {
      const at = (z: number, d: number, y: number): Corner => [offX(map, z, side, d), y, z];
      // The first entry is for the left, the second for the right. Without one, the ground itself
      // shows there.
      const shoulder = REGION_LOOKS[region].shoulders[side < 0 ? 0 : 1];
      if (shoulder) {
        const end = ROAD.inner + shoulder.width;
        faces.quad(
          at(near, ROAD.inner, SHOULDER_Y),
          at(near, end, SHOULDER_Y),
          at(far, end, SHOULDER_Y),
          at(far, ROAD.inner, SHOULDER_Y),
          shoulder.colour,
        );
      }
      // Comes after the shoulder, so that regions without rails still get theirs.
      if (!RAILED.has(region)) continue;
      const face = (bottom: number, top: number, colour: number) =>
        faces.quad(
          at(near, RAIL.at, bottom),
          at(far, RAIL.at, bottom),
          at(far, RAIL.at, top),
          at(near, RAIL.at, top),
          colour,
        );
      // Three faces that meet: one over the other would flicker.
      face(0, RAIL.band.from, RAIL.colour);
      face(RAIL.band.from, RAIL.band.to, RAIL.band.colour);
      face(RAIL.band.to, RAIL.top, RAIL.colour);
    }
  }
}

/**
 * Each glitch fase covers half a step to either side, and neighbours are joined. With steps of 26
 * m, fases at -26 and -52 give -13 to -39 and then -39 to -65: the gap is 0, so they become -13 to
 * -65. If the second were at -72, its range would start at -59, leaving a gap of 20 m and a second
 * range.
 */
function glitchRanges({ stages, nodes }: CarreiraMap3d): [from: number, to: number][] {
  const ranges: [number, number][] = [];
  stages.forEach(({ p }, i) => {
    if (nodes[i].reg !== 'glitch') return;
    const last = ranges.at(-1);
    const from = p.z + STEP_M / 2;
    if (last && last[1] - from < GLITCH.joinWithin) last[1] = p.z - STEP_M / 2;
    else ranges.push([from, p.z - STEP_M / 2]);
  });
  return ranges;
}

function* buildGlitchFloor(map: CarreiraMap3d): Generator<void> {
  const positions: number[] = [];
  const uvs: number[] = [];
  for (const range of glitchRanges(map)) {
    // A range of 26 m is cut into 7 cells of about 3.7 m, since the count is rounded up.
    const depths = cutsOf(range, GLITCH.cell);
    for (let i = 1; i < depths.length; i++) {
      const [near, far] = [depths[i - 1], depths[i]];
      for (const side of [-1, 1]) {
        const corner = (z: number, d: number) => [roadX(map, z) + side * d, z];
        const inner = [corner(near, GLITCH.from), corner(far, GLITCH.from)];
        const outer = [corner(near, GLITCH.to), corner(far, GLITCH.to)];
        // Two triangles that share the diagonal from the near inner to the far outer corner. Their
        // turn is opposite on the two sides of the road, so the left half would vanish from above
        // without `DoubleSide`.
        for (const [x, z] of [inner[0], outer[0], outer[1], inner[0], outer[1], inner[1]]) {
          positions.push(x, GLITCH.y, z);
          // World position over 4 m, so the grid lines run on across cells whose own length is not
          // quite 4 m.
          uvs.push(x / GLITCH.cell, z / GLITCH.cell);
        }
      }
    }
  }
  if (positions.length === 0) return;
  const floor = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  const light = glow({ map: map.own(glitchGridTexture()), opacity: GLITCH.opacity, side: DoubleSide });
  yield* addMerged(map, floor, light);
}
