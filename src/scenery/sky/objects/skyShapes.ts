/** Where things hang in the sky: the point for a bearing and an elevation, and the figures of the constellations. */
import { MathUtils, Vector3 } from 'three';

const SKY_DISTANCE = 770;
const CONSTELLATION_DISTANCE = 745;

type Pair = readonly [number, number];

interface Constellation {
  azimuth: number;
  elevation: number;
  scale: number;
  /** Degrees to the right and up. */
  stars: readonly Pair[];
  /** Pairs of indices into `stars`. */
  lines: readonly Pair[];
}

// biome-ignore format: a list of stars reads best on one line
export const CONSTELLATIONS: readonly Constellation[] = [
  {
    azimuth: -30, elevation: 9, scale: 1.15,
    stars: [[0, 6], [0.4, 0], [-2.8, 3.6], [2.6, 3.1], [1.5, 1.7]],
    lines: [[0, 1], [2, 3]],
  },
  {
    azimuth: 26, elevation: 7.5, scale: 1,
    stars: [[-3, 8], [3, 7.4], [-1.2, 3.3], [0, 3.7], [1.2, 4.1], [-2.6, -1], [3, -0.4]],
    lines: [[0, 2], [1, 4], [2, 3], [3, 4], [2, 5], [4, 6], [0, 1]],
  },
  {
    azimuth: -70, elevation: 7, scale: 1,
    stars: [[0, 9], [1.4, 8], [2.2, 6.4], [2.6, 4.4], [2.2, 2.4], [1, 1], [-0.6, 0.6], [-1.6, 1.6], [-1.2, 2.8], [-0.6, 10.2], [1.2, 10.4]],
    lines: [[0, 1], [1, 2], [2, 3], [3, 4], [4, 5], [5, 6], [6, 7], [7, 8], [0, 9], [0, 10]],
  },
  {
    azimuth: 58, elevation: 12, scale: 0.6,
    stars: [[0, 0], [1, 0.6], [0.4, 1.4], [-0.8, 1], [-0.6, -0.4], [1.6, -0.2]],
    lines: [],
  },
];

/** Angles in degrees; azimuth 0 is straight ahead and grows to the right. */
export function skyDir(azimuth: number, elevation: number, radius = SKY_DISTANCE, out = new Vector3()): Vector3 {
  const bearing = MathUtils.degToRad(azimuth);
  const rise = MathUtils.degToRad(elevation);
  const level = Math.cos(rise);
  return out.set(Math.sin(bearing) * level, Math.sin(rise), -Math.cos(bearing) * level).multiplyScalar(radius);
}

export function constellationStars({ azimuth, elevation, scale, stars }: Constellation): Vector3[] {
  // Meridians close in toward the zenith: a figure is widened by as much, to keep its shape.
  const across = scale / Math.cos(MathUtils.degToRad(elevation));
  return stars.map(([x, y]) => skyDir(azimuth + x * across, elevation + y * scale, CONSTELLATION_DISTANCE));
}
