/**
 * What plain zones and biome pieces both put on and beside the road, so that nothing changes its look where they
 * meet: lane paint, studs, street lamps, the nose of a barrier.
 */
import { type Material, PlaneGeometry } from 'three';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { lightStreak, MID_Z } from '@/road/chunk/roadShapes';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import type { ChunkBuilder, Point } from '@/scenery/chunk/ChunkBuilder';
import {
  BOX_FACE,
  FACES_ALL,
  FACES_NO_BOTTOM,
  FACES_NO_TOP,
  FACES_X_TOP,
  FACES_Z_TOP,
  innerFace,
  outerFace,
} from '@/scenery/chunk/sizedBox';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { markNoSlice, rampBlock } from '@/scenery/kit/kitGeometry';
import { sceneryKit } from '@/scenery/kit/SceneryKitMaterials';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { LANE_WIDTH, ROAD_HALF_WIDTH } from '@/track/tuning';

/** Where pieces go and what they are made of: the part that every recording context has. */
export interface Site {
  readonly b: ChunkBuilder;
  readonly k: WorldMaterials;
}

export const LANE_CENTRE_X = [-1.5, -0.5, 0.5, 1.5].map((lanes) => lanes * LANE_WIDTH);
export const DASH = { length: 3.6, centresZ: [-3, -15, -27, -39] } as const;
export const STUD = { size: [0.16, 0.05, 0.1], y: 0.03, edgeX: ROAD_HALF_WIDTH + 0.35, zs: [-9, -33] } as const;
/** A shoulder this wide could be taken for a lane, and is hatched. */
export const HATCHED_SHOULDER_M = 2.5;

const PAINT = { thickness: 0.02, y: 0.012 } as const;
const BARRIER_NOSE = { length: 4, lip: 0.06, stripesAt: [0.35, 0.72] } as const;

/** The z of things that repeat every `spacing` metres, from `first` metres into the chunk to its end. */
export function every(spacing: number, first = spacing / 2): number[] {
  return Array.from({ length: Math.ceil((CHUNK_LENGTH - first) / spacing) }, (_, n) => -first - n * spacing);
}

/** The faces of a small thing fixed to a wall or barrier on that side. */
export function wallMounted(side: number): number {
  return FACES_ALL & ~outerFace(side);
}

/** The faces of a far light that can be seen from the road. */
export function seenFromRoad(x: number): number {
  return FACES_Z_TOP | innerFace(x);
}

/** The faces of a low ledge along a wall. */
export function ledgeFaces(side: number): number {
  return innerFace(side) | BOX_FACE.py;
}

export function addLaneLine({ b, k }: Site, x: number, z: number, length: number): void {
  b.box([0.14, PAINT.thickness, length], k.line, [x, PAINT.y, z], { faces: FACES_X_TOP });
}

export function addDashes(site: Site, x: number): void {
  for (const z of DASH.centresZ) addLaneLine(site, x, z, DASH.length);
}

export function addEdgeLine({ b, k }: Site, side: number): void {
  const x = side * (ROAD_HALF_WIDTH + 0.05);
  b.box([0.16, PAINT.thickness, CHUNK_LENGTH], k.line, [x, PAINT.y, MID_Z], { faces: FACES_X_TOP });
}

export function addStuds({ b }: Site, material: Material, x: number): void {
  for (const z of STUD.zs) b.box(STUD.size, material, [x, STUD.y, z], { faces: FACES_Z_TOP });
}

export function addHatchMark({ b, k }: Site, side: number, shoulder: number, z: number): void {
  const x = side * (ROAD_HALF_WIDTH + 0.55 * shoulder);
  b.box([0.25, PAINT.thickness, 2.6], k.line, [x, 0.011, z], { faces: FACES_X_TOP, yaw: 0.6 * side });
}

/** The striped ramp that leads up to a barrier, just before the chunk starts. */
export function addBarrierNose({ b, k }: Site, material: Material, x: number, width: number, height: number): void {
  const { length, lip, stripesAt } = BARRIER_NOSE;
  b.add(rampBlock(width, lip, height, length), material, [x, 0, length / 2]);
  for (const share of stripesAt) {
    const y = height * (1 - share) + 0.035;
    b.box([width + 0.02, 0.012, 0.45], sceneryKit(k).yellow, [x, y, length * share], {
      pitch: Math.atan2(height, length),
    });
  }
}

/** A pool of light stood upright: on a wall that faces the viewer, or on one turned by `yaw`. */
export function addWallWash(
  { b }: Site,
  light: Material,
  [width, height]: readonly [number, number],
  at: Point,
  yaw = 0,
): void {
  const wash = kitGeometry(`wash|${width}|${height}`, () =>
    markNoSlice(
      lightPoolDisc(width, height)
        .clone()
        .rotateX(Math.PI / 2),
    ),
  );
  b.add(wash, light, at, { yaw });
}

export interface LampLight {
  head: Material;
  pool: Material;
  streak: Material;
}

export interface LampPlace {
  postX: number;
  headX: number;
  z: number;
  height: number;
}

/** The glow in the air around a lamp's head. It is of the pool's material, and so costs no draw of its own. */
const lampHalo = () => kitGeometry('lampHalo', () => markNoSlice(new PlaneGeometry(1, 0.74)));
/** Laid over each other, they make a hot core in a wide veil. */
const LAMP_HALO_WIDTHS_M = [2, 3.6, 6];

/** Everything of a street lamp but its post: foot, arm, head, and its light in the air and on the road. */
export function addLampFittings({ b, k }: Site, light: LampLight, { postX, headX, z, height }: LampPlace): void {
  const armLength = Math.abs(postX - headX) + 0.3;
  b.box([0.42, 0.35, 0.42], k.concrete, [postX, 0.17, z], { faces: FACES_NO_BOTTOM });
  b.box([armLength, 0.1, 0.12], k.dark, [(postX + headX) / 2, height, z], { faces: FACES_NO_TOP });
  b.box([1.1, 0.12, 0.42], light.head, [headX, height - 0.12, z], { faces: FACES_NO_TOP });
  for (const scale of LAMP_HALO_WIDTHS_M) b.add(lampHalo(), light.pool, [headX, height - 0.2, z + 0.3], { scale });
  b.add(lightPoolDisc(16, 20), light.pool, [headX - 1.2 * Math.sign(headX), 0.03, z]);
  b.add(lightStreak(1.6, 18), light.streak, [headX, 0.04, z + 9]);
}
