/** The boxes of the station that the camera must stay out of. */
import { Box3, Vector3 } from 'three';
import { CONES } from '@/lobby/scenes/siege/forecourtParts';
import { FENCE_X, LAMP_XS } from '@/lobby/scenes/siege/streetParts';
import { ISLAND_XS, POSTO_COLUMNS } from '@/scenery/venues/postoParts';

type Extent = readonly [x0: number, x1: number, y0: number, y1: number, z0: number, z1: number];

/** Nothing may come closer to the lens. */
const GAP_M = 0.35;

// biome-ignore format: a table
const EXTENTS: readonly Extent[] = [
  [-11.1, 11.1, 5.1, 6.1, -14.6, -4.4],                                                  // The canopy with its band
  ...POSTO_COLUMNS.map(([x, z]): Extent => [x - 0.38, x + 0.38, 0, 5.1, z - 0.38, z + 0.38]),
  ...ISLAND_XS.map((x): Extent => [x - 0.8, x + 0.8, 0, 2.9, -13.45, -5.55]),            // With their pumps
  [-7.7, 7.7, 0, 5, -24.7, -18],                                                         // The shop
  [-16.6, -14.2, 0, 7, 8.1, 9.1],                                                        // The price totem
  [8.9, 9.5, 0, 1.8, -5.6, -5],                                                          // The air post
  ...LAMP_XS.map((x): Extent => [x - 0.2, x + 0.2, 0, 7.7, 12.7, 15.2]),
  ...CONES.map(([x, z]): Extent => [x - 0.21, x + 0.21, 0, 0.66, z - 0.21, z + 0.21]),
  ...[-FENCE_X, FENCE_X].map((x): Extent => [x - 0.2, x + 0.2, 0, 2.3, -27, 11]),
  [-45, 45, 0, 25, 28.5, 45],                                                            // The houses across the street
];

/** Room for the lens around something solid. The box is changed. */
export function withGap(box: Box3): Box3 {
  return box.expandByScalar(GAP_M);
}

export function stationObstacles(): Box3[] {
  return EXTENTS.map(([x0, x1, y0, y1, z0, z1]) => withGap(new Box3(new Vector3(x0, y0, z0), new Vector3(x1, y1, z1))));
}
