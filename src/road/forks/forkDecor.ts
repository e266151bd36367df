/**
 * Adds to a chunk what a fork has at that place only: its signs, and what stands in the open median. Each thing in
 * the median is a mesh with an origin of its own, so that the bend moves it whole where it would stretch a template.
 */
import { BoxGeometry, type Group } from 'three';
import { forkHash } from '@/base/hashes';
import { lerp } from '@/base/maths';
import { seededRandom } from '@/base/seededGenerators';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { placedMesh } from '@/road/pieces/specialBuilders';
import { ambienteKeep } from '@/scenery/ambiente';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { FORK_TUNING, type ForkPlanner, type RoadFork } from './ForkPlanner';
import { forkTree } from './forkChunk';
import { forkGantry, radarCamera, radarWarning } from './forkSigns';
import { hillSlope, TUNNEL_HILL } from './forkTunnel';

const RADAR_WARNING_M = 130;
const MEDIAN_PORTAL_WIDTH = 9;
/** `across` is a share of the way from the median's middle to a carriageway; the counts are for full detail. */
const MEDIAN_TREES = {
  wood: { count: 4, across: [0.42, 0.66], firstM: 0, everyM: null, jitterM: 8, scale: 1 },
  open: { count: 2, across: [0.22, 0.52], firstM: 6, everyM: 24, jitterM: 14, scale: 0.8 },
} as const;
const TREE_SCALE_SPREAD = 0.5;

export function decorateFork(
  planner: ForkPlanner,
  chunk: Group,
  index: number,
  kit: WorldMaterials,
  low: boolean,
): void {
  const start = index * CHUNK_LENGTH;
  const fork = planner.around(start, FORK_TUNING.signs[0] + CHUNK_LENGTH, 0);
  if (!fork) return;
  const place = (d: number, build: typeof forkGantry) => {
    if (d < start || d >= start + CHUNK_LENGTH) return;
    const shoulder = Math.max(planner.route.shoulderAt(d, -1), planner.route.shoulderAt(d, 1));
    chunk.add(build(kit, { edge: ROAD_HALF_WIDTH + shoulder, z: start - d }, fork));
  };
  for (const beforeM of FORK_TUNING.signs) {
    // A gantry is taller than a tunnel's roof.
    if (planner.route.segmentAt(fork.a - beforeM).type !== 'tunnel') place(fork.a - beforeM, forkGantry);
  }
  if (fork.radar !== null) {
    place(fork.radar - RADAR_WARNING_M, radarWarning);
    place(fork.radar, radarCamera);
  }
  if (start < fork.ta || start >= fork.tb) return;
  if (fork.kind === 'tunel') addMedianHill(chunk, start, fork, kit);
  plantMedian(chunk, index, fork, kit, low);
}

function addMedianHill(chunk: Group, start: number, { busy, open, ta, tb }: RoadFork, kit: WorldMaterials): void {
  const { height, medianWidth, portalDepth } = TUNNEL_HILL;
  // Inside the tunnel's wall, so that no face of theirs shows in the bore.
  const x = busy * (FORK_TUNING.wallOut - 0.05);
  chunk.add(placedMesh(hillSlope(medianWidth, open), kit.ground, [x, 0, 0]));
  const portal = kitGeometry(`forkPortal|${open}`, () =>
    new BoxGeometry(MEDIAN_PORTAL_WIDTH, height, portalDepth + 0.1).translate(
      (open * MEDIAN_PORTAL_WIDTH) / 2,
      height / 2,
      0,
    ),
  );
  if (start === ta) chunk.add(placedMesh(portal, kit.portal, [x, 0, 0]));
  if (start + CHUNK_LENGTH === tb) chunk.add(placedMesh(portal, kit.portal, [x, 0, -CHUNK_LENGTH]));
}

function plantMedian(chunk: Group, index: number, fork: RoadFork, kit: WorldMaterials, low: boolean): void {
  const random = seededRandom(forkHash(31 * index + 7));
  const { crown, trunk } = forkTree();
  const plantRow = (side: number, row: (typeof MEDIAN_TREES)[keyof typeof MEDIAN_TREES]) => {
    const count = low ? row.count / 2 : row.count;
    for (let n = 0; n < count; n++) {
      const x = side * FORK_TUNING.band * lerp(row.across[0], row.across[1], random());
      const z = -(row.firstM + n * (row.everyM ?? CHUNK_LENGTH / count) + row.jitterM * random());
      const scale = row.scale + TREE_SCALE_SPREAD * random();
      if (!ambienteKeep('arvores', n)) continue;
      const parts = [placedMesh(crown, kit.leaf, [x, 0, z]), placedMesh(trunk, kit.trunk, [x, 0, z])];
      for (const part of parts) part.scale.setScalar(scale);
      chunk.add(...parts);
    }
  };
  if (fork.kind === 'mata') plantRow(fork.busy, MEDIAN_TREES.wood);
  plantRow(fork.open, MEDIAN_TREES.open);
}
