/** Writes the splitter's finished polygons, pressed in or out by the reliefs that they lie in and shaded to match. */
import { Vector3 } from 'three';
import { clamp, smoothstep } from '@/base/maths';
import type { SurfaceField, SurfacePoint } from '@/cars/body/panelSplitter';
import type { TriangleSoup } from '@/cars/body/TriangleSoup';
import type { ReliefChannel } from './channels';
import type { PointTable, Vertex } from './PointTable';
import { linearGradient, readEdge } from './refinement';

/**
 * Half the span of the central difference below: a field is sampled this far to either side of a
 * vertex.
 */
const GRADIENT_STEP_M = 0.002;
/** A wall that climbs less than this is shaded like the surface round it. */
const FACET_SLOPE = 0.05;

/** Working records of one polygon's corners, reused from polygon to polygon. */
interface Corner {
  position: Vector3;
  normal: Vector3;
  /** Displacement by the straight-walled reliefs alone. */
  step: Vector3;
}

/**
 * This list only grows, so after a smaller polygon its tail still holds older corners. Loops must
 * stop at the polygon's own length.
 */
const corners: Corner[] = [];
const gradient = new Vector3();
const tangent = new Vector3();
const facet = new Vector3();
const edge = new Vector3();

function depthAt({ depth, along }: ReliefChannel, { z }: SurfacePoint): number {
  return along ? depth * along(z) : depth;
}

/** Reliefs push away from the car's middle planes, and upwards. */
function outwards({ axis }: ReliefChannel, point: SurfacePoint): number {
  // On the middle plane itself the sign is 0, so a vertex at exactly x = 0 is not moved by a
  // relief along x. At x = -0.8 a depth of 0.01 gives -0.01, which leads to -0.81; a negative
  // depth presses inwards.
  return axis === 'y' ? 1 : Math.sign(point[axis]);
}

function loadCorners({ rows }: PointTable, polygon: readonly Vertex[]): void {
  for (let i = 0; i < polygon.length; i++) {
    const vertex = polygon[i];
    corners[i] ??= { position: new Vector3(), normal: new Vector3(), step: new Vector3() };
    corners[i].position.set(rows[vertex], rows[vertex + 1], rows[vertex + 2]);
    corners[i].normal.set(rows[vertex + 3], rows[vertex + 4], rows[vertex + 5]);
    // Steps are added up relief by relief, so what the previous polygon left must go first.
    corners[i].step.set(0, 0, 0);
  }
}

/**
 * Adds the field's slope along `tangent` to `gradient`. Each sample gets a copy of the point,
 * because the table's single shown record is still needed afterwards.
 */
function addSlopeAlongTangent(field: SurfaceField, point: SurfacePoint): void {
  const at = (distance: number) =>
    field({
      ...point,
      x: point.x + tangent.x * distance,
      y: point.y + tangent.y * distance,
      z: point.z + tangent.z * distance,
    });
  gradient.addScaledVector(tangent, (at(GRADIENT_STEP_M) - at(-GRADIENT_STEP_M)) / (2 * GRADIENT_STEP_M));
}

/** The field's own gradient along the surface; unlike a polygon's, it is the same for all who share the vertex. */
function measureGradient(field: SurfaceField, point: SurfacePoint): void {
  const { nx, ny, nz } = point;
  gradient.set(0, 0, 0);
  // Either formula is perpendicular to the normal, but the second shrinks to nothing where the
  // normal points straight up or down, hence the switch.
  if (Math.abs(ny) > 0.9) tangent.set(0, nz, -ny).normalize();
  else tangent.set(-nz, 0, nx).normalize();
  addSlopeAlongTangent(field, point);
  // The second direction is square to the first and to the normal, so the two slopes sum to the
  // whole gradient within the surface. The first slope has to be added before its tangent is
  // overwritten here.
  tangent.crossVectors(edge.set(nx, ny, nz), tangent);
  addSlopeAlongTangent(field, point);
}

function tiltNormal(
  relief: ReliefChannel,
  table: PointTable,
  polygon: readonly Vertex[],
  i: number,
  ramp: number,
): void {
  const point = table.show(polygon[i]);
  if (relief.vn) measureGradient(relief.channel.field, point);
  else if (!linearGradient(gradient, relief.channel, table, polygon, 1e-14)) return;
  // 6r(1 - r) is the derivative of smoothstep, and dividing by the width turns it into slope per
  // unit of field. Halfway up, with depth 0.01 and width 0.03, this is 0.01 * 1.5 / 0.03 = 0.5.
  const slope = (depthAt(relief, point) * 6 * ramp * (1 - ramp)) / relief.width;
  const facing = outwards(relief, point) * point[`n${relief.axis}`];
  corners[i].normal.addScaledVector(gradient, -slope * facing).normalize();
}

/** Answers whether a straight-walled relief touched the polygon. */
function applyReliefs(table: PointTable, polygon: readonly Vertex[], reliefs: readonly ReliefChannel[]): boolean {
  let stepped = false;
  for (let k = 0; k < reliefs.length; k++) {
    const relief = reliefs[k];
    const { slot, threshold } = relief.channel;
    for (let i = 0; i < polygon.length; i++) {
      // Read from the table, which keeps the unpressed surface, so an earlier relief does not
      // shift where a later one begins. With threshold 0 and width 0.01, a value of 0.004 gives
      // 0.4.
      const ramp = clamp((table.rows[polygon[i] + slot] - threshold) / relief.width, 0, 1);
      if (ramp === 0) continue;
      const point = table.show(polygon[i]);
      const amount = depthAt(relief, point) * (relief.smooth ? smoothstep(0, 1, ramp) : ramp) * outwards(relief, point);
      corners[i].position[relief.axis] += amount;
      if (!relief.smooth) {
        corners[i].step[relief.axis] += amount;
        stepped = true;
      } else if (ramp < 1) {
        // At a ramp of 1 the smoothstep is level again, so only vertices on the slope itself need
        // tilting.
        tiltNormal(relief, table, polygon, i, ramp);
      }
    }
  }
  return stepped;
}

/**
 * Looks for an edge whose ends were displaced by clearly different amounts, measured along the
 * mean of their normals. On an edge 0.01 long, a difference of 0.002 exceeds 0.0005 and makes a
 * wall. `edge` serves twice, so the climb must be worked out before the edge's length is read into
 * it.
 */
function isWall({ rows }: PointTable, polygon: readonly Vertex[]): boolean {
  return polygon.some((from, i) => {
    const next = (i + 1) % polygon.length;
    const to = polygon[next];
    const across = facet.set(
      rows[from + 3] + rows[to + 3],
      rows[from + 4] + rows[to + 4],
      rows[from + 5] + rows[to + 5],
    );
    const step = edge.subVectors(corners[next].step, corners[i].step);
    const climb = across.lengthSq() > 0 ? Math.abs(step.dot(across.normalize())) : step.length();
    return climb > FACET_SLOPE * readEdge(edge, rows, from, to).length() + 1e-9;
  });
}

/** Sets `facet` to the triangle's own normal; false when it has no area. */
function measureFacet(a: Corner, b: Corner, c: Corner): boolean {
  facet.subVectors(b.position, a.position).cross(edge.subVectors(c.position, a.position));
  if (facet.length() <= 1e-12) return false;
  // Polygon winding is not relied on: the facet is turned to the side that the first corner's
  // normal faces.
  if (facet.normalize().dot(a.normal) < 0) facet.negate();
  return true;
}

/**
 * The corners must be loaded before the reliefs move them, and the wall test needs the steps which
 * that leaves behind. The polygon is then written as a fan round its first corner, so five corners
 * give three triangles and fewer than three give none.
 */
export function emitPolygon(
  soup: TriangleSoup,
  table: PointTable,
  polygon: readonly Vertex[],
  reliefs: readonly ReliefChannel[],
): void {
  loadCorners(table, polygon);
  const wall = applyReliefs(table, polygon, reliefs) && isWall(table, polygon);
  for (let i = 2; i < polygon.length; i++) {
    const a = corners[0];
    const b = corners[i - 1];
    const c = corners[i];
    const faceted = wall && measureFacet(a, b, c);
    soup.addCorner(a.position, faceted ? facet : a.normal);
    soup.addCorner(b.position, faceted ? facet : b.normal);
    soup.addCorner(c.position, faceted ? facet : c.normal);
  }
}
