/** Writes the splitter's finished polygons, pressed in or out by the reliefs that they lie in and shaded to match. */
import { Vector3 } from 'three';
import { clamp, smoothstep } from '@/base/maths';
import type { SurfaceField } from '@/cars/body/panelSplitter';
import type { TriangleSoup } from '@/cars/body/TriangleSoup';
import { depthIn, type ReliefChannel, type Vertex } from './channels';
import { linearGradient } from './refinement';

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

const corners: Corner[] = [];
const gradient = new Vector3();
const tangent = new Vector3();
const facet = new Vector3();
const edge = new Vector3();

function rampOf(relief: ReliefChannel, vertex: Vertex): number {
  return clamp(depthIn(relief.channel, vertex) / relief.width, 0, 1);
}

function depthAt({ depth, along }: ReliefChannel, { z }: Vertex): number {
  return along ? depth * along(z) : depth;
}

/** Reliefs push away from the car's middle planes, and upwards. */
function outwards({ axis }: ReliefChannel, vertex: Vertex): number {
  return axis === 'y' ? 1 : Math.sign(vertex[axis]);
}

function loadCorners(polygon: readonly Vertex[]): void {
  for (let i = 0; i < polygon.length; i++) {
    const vertex = polygon[i];
    corners[i] ??= { position: new Vector3(), normal: new Vector3(), step: new Vector3() };
    corners[i].position.copy(vertex);
    corners[i].normal.set(vertex.nx, vertex.ny, vertex.nz);
    corners[i].step.set(0, 0, 0);
  }
}

function addSlopeAlongTangent(field: SurfaceField, vertex: Vertex): void {
  const at = (distance: number) =>
    field({
      ...vertex,
      x: vertex.x + tangent.x * distance,
      y: vertex.y + tangent.y * distance,
      z: vertex.z + tangent.z * distance,
    });
  gradient.addScaledVector(tangent, (at(GRADIENT_STEP_M) - at(-GRADIENT_STEP_M)) / (2 * GRADIENT_STEP_M));
}

/** The field's own gradient along the surface; unlike a polygon's, it is the same for all who share the vertex. */
function measureGradient(field: SurfaceField, vertex: Vertex): void {
  const { nx, ny, nz } = vertex;
  gradient.set(0, 0, 0);
  if (Math.abs(ny) > 0.9) tangent.set(0, nz, -ny).normalize();
  else tangent.set(-nz, 0, nx).normalize();
  addSlopeAlongTangent(field, vertex);
  tangent.crossVectors(edge.set(nx, ny, nz), tangent);
  addSlopeAlongTangent(field, vertex);
}

function tiltNormal(relief: ReliefChannel, polygon: readonly Vertex[], i: number, ramp: number): void {
  const vertex = polygon[i];
  if (relief.vn) measureGradient(relief.channel.field, vertex);
  else if (!linearGradient(gradient, relief.channel, polygon, 1e-14)) return;
  const slope = (depthAt(relief, vertex) * 6 * ramp * (1 - ramp)) / relief.width;
  const facing = outwards(relief, vertex) * vertex[`n${relief.axis}`];
  corners[i].normal.addScaledVector(gradient, -slope * facing).normalize();
}

/** Answers whether a straight-walled relief touched the polygon. */
function applyReliefs(polygon: readonly Vertex[], reliefs: readonly ReliefChannel[]): boolean {
  let stepped = false;
  for (const relief of reliefs) {
    for (let i = 0; i < polygon.length; i++) {
      const ramp = rampOf(relief, polygon[i]);
      if (ramp === 0) continue;
      const amount =
        depthAt(relief, polygon[i]) * (relief.smooth ? smoothstep(0, 1, ramp) : ramp) * outwards(relief, polygon[i]);
      corners[i].position[relief.axis] += amount;
      if (!relief.smooth) {
        corners[i].step[relief.axis] += amount;
        stepped = true;
      } else if (ramp < 1) {
        tiltNormal(relief, polygon, i, ramp);
      }
    }
  }
  return stepped;
}

function isWall(polygon: readonly Vertex[]): boolean {
  return polygon.some((from, i) => {
    const next = (i + 1) % polygon.length;
    const to = polygon[next];
    const across = facet.set(from.nx + to.nx, from.ny + to.ny, from.nz + to.nz);
    const step = edge.subVectors(corners[next].step, corners[i].step);
    const climb = across.lengthSq() > 0 ? Math.abs(step.dot(across.normalize())) : step.length();
    return climb > FACET_SLOPE * edge.subVectors(to, from).length() + 1e-9;
  });
}

/** Sets `facet` to the triangle's own normal; false when it has no area. */
function measureFacet(a: Corner, b: Corner, c: Corner): boolean {
  facet.subVectors(b.position, a.position).cross(edge.subVectors(c.position, a.position));
  if (facet.length() <= 1e-12) return false;
  if (facet.normalize().dot(a.normal) < 0) facet.negate();
  return true;
}

export function emitPolygon(soup: TriangleSoup, polygon: readonly Vertex[], reliefs: readonly ReliefChannel[]): void {
  loadCorners(polygon);
  const wall = applyReliefs(polygon, reliefs) && isWall(polygon);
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
