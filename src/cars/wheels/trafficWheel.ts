/** The cheap wheel of traffic cars: a 16-sided tyre around a recessed metal disc with dark patches for holes. */
import { type BufferGeometry, Group, type Material, Mesh } from 'three';
import { type Corner, orientedGeometry, quadCorners } from '@/cars/geometry/shapes/orientedGeometry';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { axleDisc, axleLathe, axleTube, FULL_TURN } from './axleShapes';

export type HolePattern = 'alloy' | 'cap' | 'steel';

/** A ring of dark patches; radii are shares of the rim radius. */
type HoleRing = readonly [count: number, inner: number, outer: number, halfAngle: number, phase: number];

// biome-ignore format: one row for each pattern
const HOLES: Record<HolePattern, readonly HoleRing[]> = {
  alloy: [[6, 0.3, 0.86, 0.2, 0], [3, 0, 0.16, Math.PI / 3, 0]],
  cap: [[10, 0.6, 0.86, 0.09, 0], [2, 0.2, 0.25, Math.PI / 2, 0]],
  steel: [[6, 0.5, 0.7, 0.16, 0.5], [3, 0, 0.22, Math.PI / 3, 0]],
};
const SEGMENTS = 16;
const RIM_SHARE = 0.68;
const RIM_DEPTH = 0.035;

function holeGeometry(pattern: HolePattern, rim: number, x: number): BufferGeometry {
  const at = (share: number, angle: number): Corner => [
    x,
    share * rim * Math.cos(angle),
    share * rim * Math.sin(angle),
  ];
  const corners: Corner[] = [];
  for (const [count, inner, outer, halfAngle, phase] of HOLES[pattern]) {
    // A straight-edged patch of half a turn has no area, so wide ones are cut into steps that follow the curve.
    const steps = Math.ceil(halfAngle / 0.55);
    const step = (2 * halfAngle) / steps;
    for (let patch = 0; patch < count * steps; patch++) {
      const from = phase + (FULL_TURN * Math.floor(patch / steps)) / count - halfAngle + step * (patch % steps);
      const quad = quadCorners(at(inner, from), at(inner, from + step), at(outer, from + step), at(outer, from));
      corners.push(...(inner > 0 ? quad : quad.slice(3)));
    }
  }
  return orientedGeometry(corners, () => [1, 0, 0]);
}

export function trafficWheel(radius: number, width: number, pattern: HolePattern, side: number): Group {
  const rim = RIM_SHARE * radius;
  const wallX = width / 2 + 0.002;
  const discX = wallX - RIM_DEPTH;
  const turned = new Group();
  const add = (name: string, material: Material, make: () => BufferGeometry) =>
    turned.add(new Mesh(sharedPiece(`traffic-${name}:${radius}:${width}`, make), material));

  add('tread', CAR_MATS.rubber, () => axleTube(radius, width, SEGMENTS));
  add('back', CAR_MATS.rubber, () =>
    axleDisc(radius, SEGMENTS)
      .rotateY(Math.PI)
      .translate(0.01 - width / 2, 0, 0),
  );
  add('wall', CAR_MATS.sidewall, () => axleDisc(0.99 * radius, SEGMENTS, rim).translate(wallX, 0, 0));
  // biome-ignore format: a section reads best as one line
  add('barrel', CAR_MATS.trimMatte, () => axleLathe([[rim, wallX], [rim, discX]], SEGMENTS));
  add('disc', CAR_MATS.metalLite, () => axleDisc(rim, SEGMENTS).translate(discX, 0, 0));
  add(pattern, CAR_MATS.trimMatte, () => holeGeometry(pattern, rim, discX + 0.003));

  if (side < 0) turned.rotation.y = Math.PI;
  return new Group().add(turned);
}
