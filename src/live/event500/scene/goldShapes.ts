/** The measures that the event's parts share, its curves, and the faceted shapes that its golden things are cut from. */
import { BufferAttribute, BufferGeometry, IcosahedronGeometry, Triangle, Vector3 } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { clamp } from '@/base/maths';

/** Lengths in metres, times in seconds, angles in radians. */
export const E5_SCENE = {
  /** From the camera, and this far to the right of where it heads. */
  distanceM: 520,
  bearing: 0.2,
  scale: 0.72,
  gravity: -320,
  countS: 2.4,
  emergeS: 3.4,
  /** The rock breaks out in one more cluster of crystals each time that the leader has driven this far. */
  clusterM: 50_000,
} as const;

/** The half-axes of the rock, and how far it is raised. */
export const ROCK = { across: 72, height: 54, raised: 6 } as const;

export type Rgb = readonly [red: number, green: number, blue: number];

/** Where the light on all facets comes from. */
const E5_LIGHT = new Vector3(0.45, 0.8, 0.4).normalize();
const FACET = { dark: 0.38, lit: 0.85, rim: 0.25 } as const;
/** Positions nearer to one another than a millionth of a radius are one corner. */
const SAME_CORNER = 1e6;
const VEIN_WIDTH = 0.075;
const VEIN_DIRS = [
  [1, 0.25, 0.1],
  [0.2, 0.3, 1],
  [-0.7, 0.2, 0.6],
  [0.6, -0.1, -0.8],
  [0.1, 1, 0.15],
].map(([x, y, z]) => new Vector3(x, y, z).normalize());

export const clamp01 = (x: number): number => clamp(x, 0, 1);

export const easeOutQuad = (x: number): number => 1 - (1 - x) ** 2;

/** From 0 to 1, by way of 1.12. */
export function overshootEase(x: number): number {
  const left = x - 1;
  return 1 + 2.9 * left ** 3 + 1.9 * left ** 2;
}

/** A ball of radius 1 with dents and bumps, in separate triangles. */
export function lumpySphere(detail: number, seed: number, amplitude: number): BufferGeometry {
  const ball = new IcosahedronGeometry(1, detail);
  const { position } = ball.attributes;
  const corner = new Vector3();
  for (let i = 0; i < position.count; i++) {
    corner.fromBufferAttribute(position, i);
    corner.multiplyScalar(1 + amplitude * (2 * cornerNoise(corner, seed) - 1));
    position.setXYZ(i, corner.x, corner.y, corner.z);
  }
  return ball;
}

/** Neighbouring triangles know a common corner only to the last digit, and must still move it alike. */
function cornerNoise({ x, y, z }: Vector3, seed: number): number {
  const snapped = (value: number): number => Math.round(value * SAME_CORNER) / SAME_CORNER;
  const wave = Math.sin(12.9898 * snapped(x) + 78.233 * snapped(y) + 37.719 * snapped(z) + seed) * 43758.5453;
  return wave - Math.floor(wave);
}

/** How brightly the rock's veins glow in a direction from its middle: they are five circles around it. */
export function veinMask(direction: Vector3): number {
  let nearest = 0;
  for (const axis of VEIN_DIRS) nearest = Math.max(nearest, 1 - Math.abs(direction.dot(axis)) / VEIN_WIDTH);
  return nearest ** 2;
}

/** Plain triangles with a colour for every corner. */
export function colouredShape(positions: ArrayLike<number>, colors: ArrayLike<number>): BufferGeometry {
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(Float32Array.from(positions), 3))
    .setAttribute('color', new BufferAttribute(Float32Array.from(colors), 3));
}

/** Colours a shape corner by corner. */
export function tintCorners(shape: BufferGeometry, colorAt: (corner: Vector3) => Rgb): BufferGeometry {
  const { array, count } = soupOf(shape).attributes.position;
  const corner = new Vector3();
  const colors = Array.from({ length: count }, (_, i) => colorAt(corner.fromArray(array, 3 * i)));
  return colouredShape(array, colors.flat());
}

/** Cuts a shape into facets, each lit as a whole. The shape's middle is at the origin. */
export function shadeFacets(shape: BufferGeometry, colorOf: (facet: number, normal: Vector3) => Rgb): BufferGeometry {
  const { position } = soupOf(shape).attributes;
  const facet = new Triangle();
  const normal = new Vector3();
  const colors: number[] = [];
  for (let first = 0; first < position.count; first += 3) {
    facet.setFromAttributeAndIndices(position, first, first + 1, first + 2).getNormal(normal);
    if (normal.dot(facet.a) < 0) normal.negate();
    const rim = (1 - Math.abs(normal.z)) ** 3;
    const light = FACET.dark + FACET.lit * Math.max(0, normal.dot(E5_LIGHT)) + FACET.rim * rim;
    const color = colorOf(first / 3, normal).map((channel) => channel * light);
    colors.push(...color, ...color, ...color);
  }
  return colouredShape(position.array, colors);
}

/** Several shapes as one, in separate triangles. */
export function joined(...shapes: BufferGeometry[]): BufferGeometry {
  return mergeGeometries(shapes.map(soupOf));
}

function soupOf(shape: BufferGeometry): BufferGeometry {
  return shape.index ? shape.toNonIndexed() : shape;
}
