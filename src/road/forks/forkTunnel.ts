/** The tunnel that the busy side of a fork runs through, and the hill that lies over it. */
import { type BufferGeometry, ShapeUtils, Vector2 } from 'three';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { GROUND, lightStreak, MID_Z } from '@/road/chunk/roadShapes';
import { every } from '@/road/pieces/roadFurniture';
import { addTunnelWall } from '@/road/pieces/zones/tunnel';
import type { ZoneContext } from '@/road/pieces/zones/zoneContext';
import { DEFAULT_SLICE } from '@/scenery/chunk/ChunkBuilder';
import { BOX_FACE, FACES_NO_BOTTOM, FACES_NO_TOP, FACES_X, FACES_X_TOP, outerFace } from '@/scenery/chunk/sizedBox';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { indexedGeometry, markNoSlice } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH, type Side } from '@/track/routeModel';
import { FORK_TUNING } from './ForkPlanner';
import type { ForkChunk } from './forkChunkRecord';

/**
 * Both slopes share the height, so their crests meet the flat cover over the bore at the same
 * level. The median slope is added by `decorateFork` as a mesh of its own.
 */
export const TUNNEL_HILL = { height: 15, outerWidth: 34, medianWidth: 12, portalDepth: 1.2 } as const;
/** Shares of its width and height, from the crest to the foot. */
const HILL_PROFILE = [
  [0, 1],
  [0.18, 0.93],
  [0.42, 0.66],
  [0.7, 0.3],
  [1, 0],
] as const;

/**
 * Metres covered by one repeat of the ground texture along the road, so the grass on the hill has
 * the same scale there.
 */
const GRASS_REPEAT_M = CHUNK_LENGTH / GROUND.repeatAlong;

/**
 * `roofY` is the top of the roof slab, so its underside is at 9.4. The wall reaches 0.4 m up into
 * the slab, and the lights hang just below it.
 */
const BORE = {
  wallHeight: 9.8,
  roofY: 10,
  roofThickness: 0.6,
  beyondEdge: 0.9,
  lightY: 9.35,
  lightsX: [1.8, 5.4],
} as const;
const PORTAL = { headerHeight: 4.2, wingWidth: 10, wingHeight: 16 } as const;

/**
 * From the median outwards come the inner wall, the road under a roof with a flat layer of
 * mountain on top, the outer wall and the hill's outer slope. `mouth` closes the end that can be
 * seen from outside.
 */
export function addTunnelSide(zone: ZoneContext, side: Side, mouth: ForkChunk['mouth']): void {
  const { b, k, edge } = zone;
  const { wallIn, wallOut } = FORK_TUNING;
  const outer = edge + BORE.beyondEdge;
  const span = outer - wallIn;
  const middleX = (side * (outer + wallIn)) / 2;
  const wallX = (side * (wallIn + wallOut)) / 2;
  // Fills the 5 m between the roof at 10 and the crest at 15, so that the flat top runs level into
  // the slopes.
  const cover = TUNNEL_HILL.height - BORE.roofY;

  addTunnelWall(zone, side);
  b.box([wallOut - wallIn, BORE.wallHeight, CHUNK_LENGTH], k.tunnelWall, [wallX, BORE.wallHeight / 2, MID_Z], {
    faces: FACES_X,
  });
  // The strip is centred on the wall's road side and stands out from it by 0.02 m, enough to show
  // in front of it.
  b.box([0.04, 1.2, CHUNK_LENGTH], k.tunnelBand, [side * wallOut, 0.6, MID_Z], {
    faces: outerFace(side) | BOX_FACE.py,
  });
  b.box([span, BORE.roofThickness, CHUNK_LENGTH], k.tunnelWall, [middleX, BORE.roofY - BORE.roofThickness / 2, MID_Z], {
    faces: FACES_NO_TOP,
  });
  // The end faces are recorded only at a mouth; inside the tunnel they would be buried against the
  // neighbouring chunk.
  b.box([span, cover, CHUNK_LENGTH], k.mountain, [middleX, BORE.roofY + cover / 2, MID_Z], {
    faces: mouth ? FACES_NO_BOTTOM : FACES_X_TOP,
  });
  b.add(hillSlope(TUNNEL_HILL.outerWidth, side), k.ground, [side * outer, 0, 0]);
  addLights(zone, side);
  // The tunnel is entered at the chunk's near end and left at its far end.
  if (mouth) addPortal(zone, side, mouth === 1 ? 0 : -CHUNK_LENGTH);
}

function addLights({ b, k, edge }: ZoneContext, side: Side): void {
  for (const x of BORE.lightsX) {
    for (const z of every(8))
      b.box([0.35, 0.08, 3.4], k.tunnelLight, [side * x, BORE.lightY, z], { faces: FACES_NO_TOP });
    for (const z of every(16, 4)) b.add(lightStreak(1.2, 12), k.tunnelStreak, [side * x, 0.04, z + 6]);
  }
  // The pool is as wide as the floor between wall and edge and centred on it: with an edge at 10
  // and a wall at 2 it would be 8 wide, around x = 6.
  const floor = edge - FORK_TUNING.wallOut;
  for (const z of every(16)) b.add(lightPoolDisc(floor, 14), k.tunnelPool, [side * (edge - floor / 2), 0.03, z]);
}

/**
 * `z` must be 0 or −CHUNK_LENGTH, since its value also tells which way the mouth faces. The wing
 * on the median side is not built here but in `addMedianHill`, where the bend can move it whole.
 */
function addPortal({ b, k, edge }: ZoneContext, side: Side, z: number): void {
  const { wallIn, wallOut } = FORK_TUNING;
  const { headerHeight, wingWidth, wingHeight } = PORTAL;
  const { portalDepth } = TUNNEL_HILL;
  const outer = edge + BORE.beyondEdge;
  const jambX = edge + 0.28;
  b.box([outer - wallIn, headerHeight, portalDepth], k.portal, [
    (side * (outer + wallIn)) / 2,
    BORE.roofY + headerHeight / 2,
    z,
  ]);
  // At 16 m the wing stands 1 m above the hill's crest and hides the hill's end behind it.
  b.box([wingWidth, wingHeight, portalDepth + 0.1], k.portal, [side * (jambX + wingWidth / 2), wingHeight / 2, z]);

  // The lit frame goes on the outer face: at z = 0 it sits at +0.7, at the far end 0.7 m beyond
  // the chunk.
  const frameZ = z + (z === 0 ? 1 : -1) * (portalDepth / 2 + 0.1);
  const mouthHeight = BORE.roofY - BORE.roofThickness;
  b.box([jambX - wallOut, 0.25, 0.3], k.tunnelLight, [(side * (jambX + wallOut)) / 2, mouthHeight, frameZ]);
  for (const x of [wallOut - 0.1, jambX + 0.1])
    b.box([0.25, mouthHeight, 0.3], k.tunnelLight, [side * x, mouthHeight / 2, frameZ]);
}

/** A chunk's length of hillside with closed ends. Its crest is over its origin, and it falls away `toward` one side. */
export function hillSlope(width: number, toward: Side): BufferGeometry {
  // Cached by width and direction, so callers share one geometry and must not alter it.
  return kitGeometry(`forkHill|${width}|${toward}`, () => {
    const outline = HILL_PROFILE.map(([x, y]) => new Vector2(x * width, y * TUNNEL_HILL.height));
    const corners: [Vector2, number][] = [];
    // The slope is cut into short lengths so that there are vertices along the road for the bend
    // to move; one long quad would stay straight between its ends.
    for (const near of every(DEFAULT_SLICE, 0)) {
      const far = near - DEFAULT_SLICE;
      outline.slice(1).forEach((low, i) => {
        // The slice starts at the second point, so `i` is the index of the point above `low`.
        const high = outline[i];
        corners.push([high, near], [low, near], [high, far], [low, near], [low, far], [high, far]);
      });
    }
    // A corner on the ground below the crest closes the profile into a polygon for the end faces.
    const end = [...outline, new Vector2()];
    for (const triangle of ShapeUtils.triangulateShape(end, [])) {
      for (const corner of triangle) corners.push([end[corner], 0]);
      // The far end looks the other way and needs the opposite winding. `reverse` changes the
      // triangle in place, so the near end has to be pushed first.
      for (const corner of triangle.reverse()) corners.push([end[corner], -CHUNK_LENGTH]);
    }
    // Mirroring x turns every triangle inside out; reversing the whole list reverses the corners
    // within each triangle too, which turns them back.
    if (toward < 0) corners.reverse();
    const positions = corners.flatMap(([{ x, y }, z]) => [toward * x, y, z]);
    // The texture follows the horizontal distance and not the length of the slope. It uses the x
    // from before mirroring, so both directions get the same coordinates.
    const uvs = corners.flatMap(([{ x }, z]) => [x / GRASS_REPEAT_M, -z / GRASS_REPEAT_M]);
    // Corners are not shared between triangles, so the index simply counts them in order.
    return markNoSlice(indexedGeometry(positions, uvs, [...corners.keys()]));
  });
}
