/** The road itself: its asphalt, its glowing edges, and the line along which the player has come. */
import { BufferGeometry, Float32BufferAttribute, Mesh, MeshLambertMaterial, Vector3 } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { runSync } from '@/base/loading/slicedJobs';
import { addMerged, asPainted, glow, OVER_ROAD } from '@/career/map/meshes/mapObjects';
import { asphaltTexture } from '@/career/map/meshes/mapTextures';
import type { CarreiraMap3d } from '../CarreiraMap3d';
import { ROAD, uAt } from '../roadCurve';

const SEGMENT_M = 3;
const SEGMENTS_PER_STEP = 200;
const TEXTURE_M = 9;
const ASPHALT_Y = 0.02;
const EDGE = { at: 3.85, width: 0.32, y: 0.06, colour: 0x7d6bff, opacity: 0.55 } as const;
const DONE = { width: 0.7, y: 0.16, lead: 0.01, colour: 0x9d5cff, opacity: 0.9, leastSegments: 8 } as const;

/**
 * Shared by all ribbons. Each pass of the loop fills and reads them with no `yield` in between, so
 * ribbons whose steps alternate cannot spoil each other's points.
 */
const centre = new Vector3();
const ahead = new Vector3();

interface RibbonShape {
  readonly width: number;
  readonly y: number;
  /** To the right of the road's centre. */
  readonly offset?: number;
  readonly textured?: boolean;
}

/** A flat strip along the road, between two shares of its length. */
function* ribbon(
  map: CarreiraMap3d,
  u0: number,
  u1: number,
  segments: number,
  shape: RibbonShape,
): Generator<void, BufferGeometry> {
  const { width, y, offset = 0, textured = false } = shape;
  const length = map.curve.getLength();
  const positions: number[] = [];
  const normals: number[] = [];
  const uvs: number[] = [];
  const index: number[] = [];
  for (let i = 0; i <= segments; i++) {
    if (i % SEGMENTS_PER_STEP === 0) yield;
    const u = u0 + ((u1 - u0) * i) / segments;
    map.curve.getPointAt(u, centre);
    map.curve.getTangentAt(u, ahead);
    // The tangent has length 1 in space, so on a slope its part on the ground is shorter. Dividing
    // by that part keeps the strip's full width; `|| 1` avoids a division by zero.
    const scale = 1 / (Math.hypot(ahead.x, ahead.z) || 1);
    for (const side of [-1, 1]) {
      const across = (offset + (side * width) / 2) * scale;
      // The tangent turned a quarter on the ground, so a positive `across` lies to the right:
      // heading toward -z, it adds to x. The height is the shape's own, whatever the curve's is.
      positions.push(centre.x - ahead.z * across, y, centre.z + ahead.x * across);
      normals.push(0, 1, 0);
      // Counts metres from the start of the strip, so the texture repeats every 9 m however long
      // the segments are: 18 m along, the value is 2.
      uvs.push((side + 1) / 2, ((u - u0) * length) / TEXTURE_M);
    }
    const at = 2 * i;
    if (i < segments) index.push(at, at + 1, at + 2, at + 1, at + 3, at + 2);
  }
  const geometry = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('normal', new Float32BufferAttribute(normals, 3));
  if (textured) geometry.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  geometry.setIndex(index);
  return geometry;
}

export function* buildRoad(map: CarreiraMap3d): Generator<void> {
  const segments = Math.round(map.curve.getLength() / SEGMENT_M);
  const asphalt = new MeshLambertMaterial({
    map: map.own(yield* asphaltTexture()),
    polygonOffset: true,
    polygonOffsetFactor: -1,
  });
  const road = yield* ribbon(map, 0, 1, segments, { width: ROAD.width, y: ASPHALT_Y, textured: true });
  yield* addMerged(map, road, asphalt);

  const { at, width, y, colour, opacity } = EDGE;
  const edges: BufferGeometry[] = [];
  for (const offset of [-at, at]) edges.push(yield* ribbon(map, 0, 1, segments, { width, y, offset }));
  yield* addMerged(map, mergeGeometries(edges), glow({ color: colour, opacity }));
  // The merged geometry has copies of the data, so the two sources can go, but not before the
  // merge.
  for (const edge of edges) edge.dispose();

  setDone(map, map.o.atual);
}

/** Draws the line up to a fase. At the first one there is nothing behind the player yet. */
export function setDone(map: CarreiraMap3d, i: number): void {
  // Can be called again whenever the player moves on: the old line leaves the scene and its
  // geometry is freed, while the material stays in `map.doneMat` for the next one.
  if (map.done) {
    map.done.removeFromParent();
    map.done.geometry.dispose();
    map.done = null;
  }
  if (i <= 0 || map.stages.length === 0) return;
  if (!map.doneMat) {
    map.doneMat = map.own(asPainted(glow({ color: DONE.colour, opacity: DONE.opacity })));
    Object.assign(map.doneMat, OVER_ROAD);
  }
  const from = map.stages[0].u;
  const to = uAt(map, i);
  // A stretch of 100 m gets 33 segments; one of 9 m would get 3 and is raised to 8 so that it
  // still bends with the road.
  const segments = Math.max(DONE.leastSegments, Math.round(((to - from) * map.curve.getLength()) / SEGMENT_M));
  // Runs the generator to its end at once, so the new line is there when this returns. `Math.max`
  // keeps the lead from reaching back before the road's start.
  const line = runSync(ribbon(map, Math.max(0, from - DONE.lead), to, segments, { width: DONE.width, y: DONE.y }));
  map.done = new Mesh(line, map.doneMat);
  map.done.frustumCulled = false;
  map.scene.add(map.done);
}
