/**
 * Primitives that lie around the axle, which is the x axis with +x outward. Angles in the wheel plane start at +y:
 * turning a shape by `rotateX(angle)` carries its top to that angle.
 */
import {
  type BufferGeometry,
  CircleGeometry,
  CylinderGeometry,
  LatheGeometry,
  RingGeometry,
  SphereGeometry,
  TorusGeometry,
  Vector2,
} from 'three';

export const FULL_TURN = 2 * Math.PI;

/** Points of a lathed section. Falling radius faces outward along the axle; rising offset faces away from it. */
export type Section = readonly (readonly [radius: number, offset: number])[];

/** Lays a shape that stands along +y onto the axle. */
function ontoAxle(shape: BufferGeometry): BufferGeometry {
  return shape.rotateZ(-Math.PI / 2);
}

export function axleLathe(section: Section, segments: number): BufferGeometry {
  const points = section.map(([radius, offset]) => new Vector2(radius, offset));
  return ontoAxle(new LatheGeometry(points, segments));
}

/** An open tube, centred on the origin. */
export function axleTube(radius: number, length: number, segments: number): BufferGeometry {
  return ontoAxle(new CylinderGeometry(radius, radius, length, segments, 1, true));
}

/** A closed cylinder, centred on the origin; it may widen toward the car. */
export function axleDrum(radius: number, length: number, segments: number, innerRadius = radius): BufferGeometry {
  return ontoAxle(new CylinderGeometry(radius, innerRadius, length, segments));
}

/** A flat disc, or with a hole a flat ring, that faces outward. */
export function axleDisc(radius: number, segments: number, holeRadius = 0): BufferGeometry {
  const disc = holeRadius > 0 ? new RingGeometry(holeRadius, radius, segments) : new CircleGeometry(radius, segments);
  return disc.rotateY(Math.PI / 2);
}

export function axleTorus(radius: number, tube: number, tubeSegments: number, segments: number): BufferGeometry {
  return new TorusGeometry(radius, tube, tubeSegments, segments).rotateY(Math.PI / 2);
}

/** A half sphere that bulges outward, squashed along the axle to `flatten` of its radius. */
export function axleDome(radius: number, flatten: number, segments: number, rings: number): BufferGeometry {
  return ontoAxle(new SphereGeometry(radius, segments, rings, 0, FULL_TURN, 0, Math.PI / 2)).scale(flatten, 1, 1);
}

/** `count` copies of a shape, evenly spread around the axle. */
export function aroundAxle(shape: BufferGeometry, count: number, phase = 0): BufferGeometry[] {
  return Array.from({ length: count }, (_, k) => shape.clone().rotateX(phase + (FULL_TURN * k) / count));
}
