/** The lit loop beside an interchange, and the ramp that peels off the highway into it. Nobody drives it. */
import { type BufferGeometry, CubicBezierCurve, type Curve, type Group, Mesh, RingGeometry, Vector2 } from 'three';
import { lerp, smoothstep } from '@/base/maths';
import { ASPHALT_REPEAT } from '@/road/chunk/roadShapes';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { ChunkBuilder } from '@/scenery/chunk/ChunkBuilder';
import { FACES_NO_TOP, FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { indexedGeometry } from '@/scenery/kit/kitGeometry';
import { SIDES, type Side } from '@/track/routeModel';
import { placedMesh, type Spot, special } from './specialBuilders';

/**
 * Radii are in metres. The sweep is 288°, which leaves an opening of 72° in the ring.
 */
const LOOP = {
  /** The centre, from the edge of the highway and ahead of the spot. */
  setBack: 46,
  ahead: 40,
  inner: 30,
  outer: 38,
  lines: [30.25, 37.6],
  sweep: 1.6 * Math.PI,
  segments: 64,
} as const;
/**
 * Posts stand 1 m outside the asphalt. They end at 3.85 m, the underside of a head 0.3 m high
 * centred at 4.
 */
const LAMPS = { count: 10, radius: 39, height: 4, postHeight: 3.85 } as const;
/**
 * The ramp grows to 8 m, the width of the loop between its inner and outer radius, so the two join
 * flush. `widensUntil` and `linesFrom` are parameters of the curve, not metres.
 */
const RAMP = { startBehind: 14, handle: 0.45, width: [0.3, 8], widensUntil: 0.35, linesFrom: 0.12, steps: 48 } as const;
const LINE = { width: 0.15, inset: 0.3 } as const;

/** Points of the ground are vectors whose y is the world's z. */
export function cloverleaf(kit: WorldMaterials, { edge, z }: Spot, side: Side): Group {
  const centre = new Vector2(side * (edge + LOOP.setBack), z - LOOP.ahead);
  const b = new ChunkBuilder();
  const pose = { yaw: loopTurn(side) };
  b.add(flatArc(LOOP.inner, LOOP.outer), kit.asphalt, [centre.x, 0.02, centre.y], pose);
  for (const radius of LOOP.lines)
    b.add(flatArc(radius, radius + LINE.width), kit.line, [centre.x, 0.03, centre.y], pose);
  for (const lamp of lampPoints(side)) {
    // `add` changes the vector itself, which does no harm because `lampPoints` makes new ones on
    // each call.
    const at = lamp.add(centre);
    b.box([0.5, 0.3, 0.5], kit.lampHead, [at.x, LAMPS.height, at.y], { faces: FACES_NO_TOP });
  }
  addRamp(b, kit, rampCurve(new Vector2(side * (edge - 0.2), z + RAMP.startBehind), centre, side));
  // The poles are shaped around the origin and moved to the centre here, so that one geometry can
  // serve each interchange on the same side.
  return special(kit, b.build()).add(placedMesh(cloverPoles(kit, side), kit.dark, [centre.x, 0, centre.y]));
}

/**
 * The arcs, the lamps and the ramp's end all use this turn; if one of them left it out, it would
 * no longer match the ring.
 */
function loopTurn(side: Side): number {
  return (side > 0 ? 0.7 : -0.3) * Math.PI;
}

/**
 * Divides by the count, so lamps stand 28.8° apart and the last one stops a step short of the
 * loop's end.
 */
function cloverAngle(lamp: number, side: Side): number {
  return (lamp / LAMPS.count) * LOOP.sweep + loopTurn(side);
}

/**
 * The minus matches a ring laid flat by `rotateX(-π/2)`, which sends its y to −z. Angles here
 * therefore agree with the yaw given to the arcs.
 */
function aroundLoop(angle: number, radius: number): Vector2 {
  return new Vector2(radius * Math.cos(angle), -radius * Math.sin(angle));
}

function lampPoints(side: Side): Vector2[] {
  return Array.from({ length: LAMPS.count }, (_, lamp) => aroundLoop(cloverAngle(lamp, side), LAMPS.radius));
}

function flatArc(inner: number, outer: number): BufferGeometry {
  // The key holds the radii alone, since sweep and segments are constants; anything else that came
  // to vary would have to join it.
  return kitGeometry(`arc|${inner}|${outer}`, () =>
    new RingGeometry(inner, outer, LOOP.segments, 1, 0, LOOP.sweep).rotateX(-Math.PI / 2),
  );
}

/** The posts of the loop's lamps: one shape per side, for every interchange. */
function cloverPoles(kit: WorldMaterials, side: Side): BufferGeometry {
  return kitGeometry(`cloverPoles|${side}`, () => {
    const b = new ChunkBuilder();
    for (const { x, y } of lampPoints(side)) {
      b.box([0.12, LAMPS.postHeight, 0.12], kit.dark, [x, LAMPS.postHeight / 2, y], { faces: FACES_SIDES });
    }
    // Takes the first mesh and no other, so the posts must share one material and come out as a
    // single mesh.
    return b.build().children.filter((child) => child instanceof Mesh)[0].geometry;
  });
}

/** Leaves the highway straight ahead and meets the nearer end of the loop along its tangent. */
function rampCurve(start: Vector2, centre: Vector2, side: Side): CubicBezierCurve {
  const onLoop = (angle: number) => aroundLoop(angle + loopTurn(side), (LOOP.inner + LOOP.outer) / 2).add(centre);
  const entersAtStart = Math.abs(onLoop(0).x) <= Math.abs(onLoop(LOOP.sweep).x);
  // The second angle lies 0.01 rad inside the loop from the chosen end, and gives the direction in
  // which the ring continues.
  const [angle, furtherIn] = entersAtStart ? [0, 0.01] : [LOOP.sweep, LOOP.sweep - 0.01];
  const end = onLoop(angle);
  const handle = RAMP.handle * end.distanceTo(start);
  // `setLength` with a negative length flips the vector, so this control point lies outside the
  // ring, and the curve arrives heading along it.
  const beforeEnd = onLoop(furtherIn).sub(end).setLength(-handle).add(end);
  return new CubicBezierCurve(start, new Vector2(start.x, start.y - handle), beforeEnd, end);
}

function addRamp(b: ChunkBuilder, kit: WorldMaterials, curve: Curve<Vector2>): void {
  const halfWidth = (t: number) => lerp(...RAMP.width, smoothstep(0, RAMP.widensUntil, t)) / 2;
  const surface = curveStrip(curve, (t) => [-halfWidth(t), halfWidth(t)], RAMP.steps);
  b.add(surface, kit.asphalt, [0, 0.015, 0]);
  for (const side of SIDES) {
    // Lines lie 0.3 m inside the ramp's edge. At its start the ramp is just 0.15 m to each side,
    // so they would swap sides; from t = 0.12 it is about 2.4 m wide.
    const lineAt = (t: number): Offsets => {
      const middle = side * (halfWidth(t) - LINE.inset);
      return [middle - LINE.width / 2, middle + LINE.width / 2];
    };
    b.add(curveStrip(curve, lineAt, RAMP.steps, RAMP.linesFrom), kit.line, [0, 0.025, 0]);
  }
}

type Offsets = readonly [left: number, right: number];

/** A flat band along a curve of the ground from parameter `from` to its end, every face up, textured like asphalt. */
function curveStrip(curve: Curve<Vector2>, offsetsAt: (t: number) => Offsets, steps: number, from = 0): BufferGeometry {
  const corners: Vector2[] = [];
  const uv: number[] = [];
  let previous = curve.getPoint(from);
  let travelled = 0;
  for (let step = 0; step <= steps; step++) {
    const t = lerp(from, 1, step / steps);
    const point = curve.getPoint(t);
    const heading = curve.getTangent(t);
    // Sums the chords between points, so the texture keeps its scale where equal steps of t cover
    // unequal distances.
    travelled += point.distanceTo(previous);
    previous = point;
    for (const offset of offsetsAt(t)) {
      // Turns the heading a quarter: for a heading of −z a positive offset falls on +x, the
      // right-hand side.
      corners.push(new Vector2(-heading.y, heading.x).multiplyScalar(offset).add(point));
      uv.push(offset / ASPHALT_REPEAT.across, travelled / ASPHALT_REPEAT.along);
    }
  }

  // In x and z a negative cross product means a normal along +y, so triangles that turn the other
  // way have two corners swapped. Otherwise they would be culled from above.
  const facingUp = (a: number, b: number, c: number) => {
    const turn = corners[b].clone().sub(corners[a]).cross(corners[c].clone().sub(corners[a]));
    return turn <= 0 ? [a, b, c] : [a, c, b];
  };
  const index: number[] = [];
  // Each step adds two corners, so corners a to a + 3 form one quad: 48 steps give 98 corners and
  // 96 triangles.
  for (let a = 0; a < 2 * steps; a += 2) index.push(...facingUp(a, a + 1, a + 2), ...facingUp(a + 2, a + 1, a + 3));
  const positions = corners.flatMap(({ x, y }) => [x, 0, y]);
  return indexedGeometry(positions, uv, index);
}
