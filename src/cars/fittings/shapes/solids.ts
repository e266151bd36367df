/** The few kinds of surface that fittings are made of: skins over rings, outlines given a thickness, and rods. */
import {
  BufferGeometry,
  CylinderGeometry,
  ExtrudeGeometry,
  type ExtrudeGeometryOptions,
  Float32BufferAttribute,
  Quaternion,
  Shape,
  Vector2,
  Vector3,
} from 'three';
import { lerp } from '@/base/maths';
import type { Outline } from '@/cars/catalogue/CarSpec';

export type Vec3 = readonly [x: number, y: number, z: number];
export type Rings = readonly (readonly Vec3[])[];

const UP = new Vector3(0, 1, 0);

/** `steps` + 1 evenly spaced values from one end to the other. */
export function evenly(from: number, to: number, steps: number): number[] {
  return Array.from({ length: steps + 1 }, (_, k) => lerp(from, to, k / steps));
}

/** Every point twice, which makes each corner of a skin's section a sharp edge. */
export function sharp<Point>(section: readonly Point[]): Point[] {
  return section.flatMap((point) => [point, point]);
}

function middleOf(points: readonly Vec3[]): Vector3 {
  const sum = new Vector3();
  for (const [x, y, z] of points) sum.set(sum.x + x, sum.y + y, sum.z + z);
  return sum.divideScalar(points.length);
}

/** Quads between neighbouring rings; none between the two copies of a sharp corner. */
function bands(rings: Rings, closed: boolean): number[] {
  const size = rings[0].length;
  const index: number[] = [];
  for (let j = 0; j < (closed ? size : size - 1); j++) {
    const k = (j + 1) % size;
    if (rings.every((ring) => ring[j].every((value, axis) => value === ring[k][axis]))) continue;
    for (let row = 0; row < (rings.length - 1) * size; row += size) {
      index.push(row + j, row + k, row + size + k, row + j, row + size + k, row + size + j);
    }
  }
  return index;
}

/** Smooth triangles, all turned over when on the whole they face against `outwards`. */
function turnedOutwards(
  points: readonly Vec3[],
  index: number[],
  outwards: (point: Vector3) => Vector3,
): BufferGeometry {
  const [a, b, c] = [new Vector3(), new Vector3(), new Vector3()];
  let agreement = 0;
  for (let at = 0; at < index.length; at += 3) {
    a.fromArray(points[index[at]]);
    b.fromArray(points[index[at + 1]]).sub(a);
    c.fromArray(points[index[at + 2]]).sub(a);
    agreement += b.cross(c).dot(outwards(a));
  }
  const geometry = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(points.flat(), 3));
  geometry.setIndex(agreement < 0 ? index.reverse() : index).computeVertexNormals();
  return geometry;
}

/** An open surface over rows of equally many points. */
export function sheet(rows: Rings, facing: Vec3): BufferGeometry {
  const direction = new Vector3(...facing);
  return turnedOutwards(rows.flat(), bands(rows, false), () => direction);
}

/** A body over closed rings of equally many points, with a flat cap on both ends. */
export function solid(rings: Rings): BufferGeometry {
  const points = rings.flat();
  const index = bands(rings, true);
  for (const ring of [[...rings[0]].reverse(), rings[rings.length - 1]]) {
    const hub = points.push(middleOf(ring).toArray()) - 1;
    points.push(...ring);
    for (let j = 0; j < ring.length; j++) index.push(hub, hub + 1 + j, hub + 1 + ((j + 1) % ring.length));
  }
  const middle = middleOf(points);
  return turnedOutwards(points, index, (point) => point.sub(middle));
}

export function shapeOf(outline: Outline): Shape {
  return new Shape(outline.map(([u, v]) => new Vector2(u, v)));
}

/** An outline drawn as (z, y), given a thickness across the car and centred on x = 0. */
export function extrudeAcross(shape: Shape, thickness: number, options?: ExtrudeGeometryOptions): BufferGeometry {
  return new ExtrudeGeometry(shape, { depth: thickness, bevelEnabled: false, curveSegments: 4, ...options })
    .translate(0, 0, -thickness / 2)
    .rotateY(-Math.PI / 2)
    .deleteAttribute('uv');
}

/** Turns a shape that stands along +y onto a direction. */
export function pointAlong(geometry: BufferGeometry, direction: Vector3): BufferGeometry {
  return geometry.applyQuaternion(new Quaternion().setFromUnitVectors(UP, direction.clone().normalize()));
}

/** An open tube between two points, `radius` at its start. */
export function rod(from: Vec3, to: Vec3, radius: number, sides: number, endRadius = radius): BufferGeometry {
  const span = new Vector3(...to).sub(new Vector3(...from));
  const tube = new CylinderGeometry(endRadius, radius, span.length(), sides, 1, true).translate(
    0,
    span.length() / 2,
    0,
  );
  return pointAlong(tube, span).translate(...from);
}

/** Moves every vertex, and shades the result anew. */
export function bend(geometry: BufferGeometry, move: (x: number, y: number, z: number) => Vec3): BufferGeometry {
  const { position } = geometry.attributes;
  for (let vertex = 0; vertex < position.count; vertex++) {
    position.setXYZ(vertex, ...move(position.getX(vertex), position.getY(vertex), position.getZ(vertex)));
  }
  geometry.computeVertexNormals();
  return geometry;
}
