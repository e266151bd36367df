/**
 * The sea beside the coast road, always on its left. Each stretch of coast is a bay: a promenade with its wall, sand,
 * the water with its foam, and a headland at either end that keeps the sea away from the land of the next region.
 */
import { BufferGeometry, DoubleSide, Float32BufferAttribute, MeshBasicMaterial, type Texture } from 'three';
import { scaleColour } from '@/base/cssColor';
import { clamp } from '@/base/maths';
import { addMerged, glow } from '@/career/map/meshes/mapObjects';
import { foamTexture, mapSeaTexture } from '@/career/map/meshes/mapTextures';
import type { Corner, FlatBuilder } from '@/career/map/meshes/meshBuilders';
import type { CarreiraMap3d } from '../CarreiraMap3d';
import { offX, ROAD, STEP_M } from '../roadCurve';
import { addLand, cutsOf, eachCell, type LandPatch } from './landGrid';
import { spotList } from './spots';

/** A stretch of coast. Its ends are depths of the map. */
export interface Beach {
  readonly z0: number;
  readonly z1: number;
  /** From here on there is water. */
  readonly m0: number;
  /** Here the water ends. */
  readonly m1: number;
}

/** In metres: the promenade, its wall, from the road's edge to the water, and the headlands. */
const PRAIA = { CALC: 4.2, MURETA: 0.35, MAR: 17.5, FIM: 300, PONTA: 9, CALC_PONTA: 3.2 } as const;
const HEADLAND = { least: 5.5, share: 0.2, leastWaterM: 4 } as const;

const SIDE = -1;
/** Distances from the road's centre. */
const WALL_INNER = ROAD.inner + PRAIA.CALC;
const WALL_OUTER = WALL_INNER + PRAIA.MURETA;
export const SEA_EDGE = ROAD.inner + PRAIA.MAR;
export const SEA_END = ROAD.inner + PRAIA.FIM;
const GROUND_FROM = 3.93;

const HEIGHTS = { wall: [-0.03, 0.6], sand: -0.02, ground: -0.025, sea: -0.05, foam: -0.03 } as const;
/** The wall's face toward the road, the one behind it, and its top. */
const WALL = { colour: 0xb4afa5, front: 0.85, back: 0.7, top: 1.1, endCellM: 6, cellM: 3 } as const;
const SAND = 0x8a7653;
const PAVING = 0x77736c;
/** How far the sand reaches into the water, and the width of the foam behind it. */
const SHORE = { sandM: 1.2, foamM: 3 } as const;
const TEXTURE_M = { sea: 26, foam: 8 } as const;
const FOAM = { colour: 0x9cc0ea, opacity: 0.5 } as const;

export function praiaList(map: CarreiraMap3d): readonly Beach[] {
  map.praias ??= listBeaches(map);
  return map.praias;
}

function listBeaches(map: CarreiraMap3d): Beach[] {
  const spots = spotList(map);
  const coasts: { z0: number; z1: number }[] = [];
  spots.forEach(({ z, nd }, i) => {
    if (nd.reg !== 'litoranea') return;
    const previous = spots[i - 1];
    const next = spots[i + 1];
    const z1 = next ? (z + next.z) / 2 : z - STEP_M / 2;
    if (previous?.nd.reg === 'litoranea') coasts[coasts.length - 1].z1 = z1;
    else coasts.push({ z0: previous ? (z + previous.z) / 2 : z + STEP_M / 2, z1 });
  });
  return coasts
    .map(({ z0, z1 }) => {
      const headland = clamp(HEADLAND.share * (z0 - z1), HEADLAND.least, PRAIA.PONTA);
      return { z0, z1, m0: z0 - headland, m1: z1 + headland };
    })
    .filter(({ m0, m1 }) => m0 - m1 > HEADLAND.leastWaterM);
}

/** How deep a point of the ground lies inside the sea; 0 on land. */
export function noMar(map: CarreiraMap3d, x: number, z: number): number {
  for (const { m0, m1 } of praiaList(map)) {
    if (z >= m0 || z <= m1) continue;
    const depth = Math.min(offX(map, z, SIDE, SEA_EDGE) - x, x - offX(map, z, SIDE, SEA_END), m0 - z, z - m1);
    if (depth > 0) return depth;
  }
  return 0;
}

/** Paving, walls and sand; the water is `buildSea`'s. */
export function* buildBeaches(map: CarreiraMap3d, faces: FlatBuilder): Generator<void> {
  const { CALC_PONTA, MURETA } = PRAIA;
  const wallEnd = CALC_PONTA + MURETA;
  const flat = (y: number, colour: number, z: LandPatch['z'], d: LandPatch['d']) =>
    addLand(map, faces, SIDE, { z, d, y }, colour);
  for (const { z0, z1, m0, m1 } of praiaList(map)) {
    yield;
    flat(HEIGHTS.sand, SAND, [z0 - wallEnd, z1 + wallEnd], [WALL_OUTER, SEA_EDGE + SHORE.sandM]);
    seaWall(map, faces, z0 - CALC_PONTA, z1 + CALC_PONTA);

    flat(HEIGHTS.ground, PAVING, [z0, z0 - CALC_PONTA], [GROUND_FROM, SEA_END]);
    flat(HEIGHTS.ground, PAVING, [z1 + CALC_PONTA, z1], [GROUND_FROM, SEA_END]);
    endWall(map, faces, z0 - CALC_PONTA);
    endWall(map, faces, z1 + wallEnd);
    flat(HEIGHTS.sand, SAND, [z0 - wallEnd, m0 - SHORE.sandM], [WALL_OUTER, SEA_END]);
    flat(HEIGHTS.sand, SAND, [m1 + SHORE.sandM, z1 + wallEnd], [WALL_OUTER, SEA_END]);
  }
}

type GroundPoint = readonly [x: number, z: number];

/** One piece of wall, from its front at `a` to `b`, with its back at `c` and `d` behind them. */
function wallPiece(faces: FlatBuilder, a: GroundPoint, b: GroundPoint, c: GroundPoint, d: GroundPoint): void {
  const [bottom, top] = HEIGHTS.wall;
  const low = ([x, z]: GroundPoint): Corner => [x, bottom, z];
  const high = ([x, z]: GroundPoint): Corner => [x, top, z];
  faces.quad(low(a), low(b), high(b), high(a), scaleColour(WALL.colour, WALL.front));
  faces.quad(low(c), low(d), high(d), high(c), scaleColour(WALL.colour, WALL.back));
  faces.quad(high(a), high(b), high(d), high(c), scaleColour(WALL.colour, WALL.top));
}

/** Along the promenade. */
function seaWall(map: CarreiraMap3d, faces: FlatBuilder, fromZ: number, toZ: number): void {
  const depths = cutsOf([fromZ, toZ], WALL.cellM);
  const at = (z: number, d: number): GroundPoint => [offX(map, z, SIDE, d), z];
  for (let i = 1; i < depths.length; i++) {
    const [near, far] = [depths[i - 1], depths[i]];
    wallPiece(faces, at(near, WALL_INNER), at(far, WALL_INNER), at(near, WALL_OUTER), at(far, WALL_OUTER));
  }
}

/** From the promenade out along a headland. */
function endWall(map: CarreiraMap3d, faces: FlatBuilder, z: number): void {
  const distances = cutsOf([WALL_INNER, SEA_END], WALL.endCellM);
  const at = (depth: number, d: number): GroundPoint => [offX(map, depth, SIDE, d), depth];
  for (let i = 1; i < distances.length; i++) {
    const [inner, outer] = [distances[i - 1], distances[i]];
    const back = z - PRAIA.MURETA;
    wallPiece(faces, at(z, inner), at(z, outer), at(back, inner), at(back, outer));
  }
}

/** Faces with texture coordinates of their own. */
class WaterBuilder {
  private readonly positions: number[] = [];
  private readonly uvs: number[] = [];

  add(
    map: CarreiraMap3d,
    patch: LandPatch,
    uvOf: (x: number, z: number, d: number) => readonly [number, number],
  ): void {
    eachCell(map, SIDE, patch, (corners, distances) => {
      for (const i of [0, 1, 2, 0, 2, 3]) {
        const [x, , z] = corners[i];
        this.positions.push(...corners[i]);
        this.uvs.push(...uvOf(x, z, distances[i]));
      }
    });
  }

  geometry(): BufferGeometry | null {
    if (this.positions.length === 0) return null;
    return new BufferGeometry()
      .setAttribute('position', new Float32BufferAttribute(this.positions, 3))
      .setAttribute('uv', new Float32BufferAttribute(this.uvs, 2));
  }
}

export function* buildSea(map: CarreiraMap3d): Generator<void> {
  const beaches = praiaList(map);
  if (beaches.length === 0) return;
  const sea = new WaterBuilder();
  const foam = new WaterBuilder();
  const foamFrom = SEA_EDGE + SHORE.sandM;
  for (const { m0, m1 } of beaches) {
    yield;
    sea.add(map, { z: [m0, m1], d: [SEA_EDGE, SEA_END], y: HEIGHTS.sea }, (x, z) => [
      x / TEXTURE_M.sea,
      z / TEXTURE_M.sea,
    ]);
    const shore = [m0 - SHORE.sandM, m1 + SHORE.sandM] as const;
    foam.add(map, { z: shore, d: [foamFrom, foamFrom + SHORE.foamM], y: HEIGHTS.foam }, (_, z, d) => [
      (d - foamFrom) / SHORE.foamM,
      z / TEXTURE_M.foam,
    ]);
    for (const [edge, out] of [
      [shore[0], -1],
      [shore[1], 1],
    ]) {
      foam.add(map, { z: [edge, edge + out * SHORE.foamM], d: [foamFrom, SEA_END], y: HEIGHTS.foam }, (_, z, d) => [
        (out * (z - edge)) / SHORE.foamM,
        d / TEXTURE_M.foam,
      ]);
    }
  }
  map.seaTex = map.own<Texture>(mapSeaTexture());
  map.seaMesh = yield* addMerged(map, sea.geometry(), new MeshBasicMaterial({ map: map.seaTex, side: DoubleSide }));
  const { colour: color, opacity } = FOAM;
  yield* addMerged(map, foam.geometry(), glow({ map: map.own(foamTexture()), color, opacity, side: DoubleSide }));
}
