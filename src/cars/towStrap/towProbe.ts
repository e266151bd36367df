/** Measures how far a built car's nose and tail reach, bumpers and kits included, at the places where a strap may hang. */
import { BufferGeometry, Float32BufferAttribute } from 'three';
import { clamp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { bodyMeshes } from '@/cars/geometry/bodyMeshes';
import { SurfaceProbeGrid } from '@/cars/geometry/SurfaceProbeGrid';
import { elementCount, floatAttribute } from '@/cars/geometry/vertexBuffers';

/** Shares of the car's half width, the best place first. */
const PLACES = [0.56, 0.48, 0.66, 0.4, 0.34, 0.76] as const;
const KEEPS_M = { fromCentre: 0.3, fromSide: 0.14 } as const;
const BUMPER_Y = { low: 0.08, high: 0.72 } as const;
/** The nose and the tail begin this share of the car's length from its middle. */
const ENDS_FROM = 0.225;
const OUTSIDE_M = 10;

export interface TowProbe {
  /** Distances from the centre line, the best first. */
  places: readonly number[];
  ends: SurfaceProbeGrid;
}

/** Whether a triangle, given by the places of its corners, reaches into the nose or the tail at a bumper's height. */
function isAtBumper(at: ArrayLike<number>, a: number, b: number, c: number, endZ: number): boolean {
  return (
    Math.max(Math.abs(at[a + 2]), Math.abs(at[b + 2]), Math.abs(at[c + 2])) >= endZ &&
    Math.min(at[a + 1], at[b + 1], at[c + 1]) <= BUMPER_Y.high &&
    Math.max(at[a + 1], at[b + 1], at[c + 1]) >= BUMPER_Y.low
  );
}

/** Null for a car that has nothing at the height of a bumper. */
export function probeTowCar(car: BuiltCar): TowProbe | null {
  const half = car.width / 2;
  const places = PLACES.map((share) => clamp(share * half, KEEPS_M.fromCentre, half - KEEPS_M.fromSide));
  const planes = places.flatMap((x) => [-x, x]);
  const endZ = ENDS_FROM * car.length;
  car.group.updateWorldMatrix(true, true);
  const toCar = car.group.matrixWorld.clone().invert();

  const kept: number[] = [];
  for (const { geometry, matrixWorld } of bodyMeshes(car)) {
    const { array: at } = floatAttribute(geometry.attributes.position).applyMatrix4(
      toCar.clone().multiply(matrixWorld),
    );
    const index = geometry.index?.array;
    for (let corner = 0, count = elementCount(geometry); corner < count; corner += 3) {
      const a = 3 * (index?.[corner] ?? corner);
      const b = 3 * (index?.[corner + 1] ?? corner + 1);
      const c = 3 * (index?.[corner + 2] ?? corner + 2);
      if (!isAtBumper(at, a, b, c, endZ)) continue;
      const [left, right] = [Math.min(at[a], at[b], at[c]), Math.max(at[a], at[b], at[c])];
      if (!planes.some((x) => left <= x && x <= right)) continue;
      for (const vertex of [a, b, c]) kept.push(at[vertex], at[vertex + 1], at[vertex + 2]);
    }
  }
  if (kept.length === 0) return null;
  const triangles = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(kept, 3));
  return { places, ends: new SurfaceProbeGrid(triangles, 'z') };
}

/** How far from its middle the car reaches at (x, y), towards the nose (−1) or the tail (1); −∞ where it does not. */
export function bodyExtentAt({ ends }: TowProbe, x: number, y: number, end: number): number {
  const z = ends.hit(x, y, end * OUTSIDE_M, -end);
  // Under a high bumper the ray goes through to the other end of the car.
  return z === null || end * z <= 0 ? -Infinity : end * z;
}
