/** The two live screens of the dashboard, each in its bezel. */
import { Color, type Mesh, PlaneGeometry, Vector3 } from 'three';
import { extrudeShape, roundedRectShape } from '../../../cabinShapes';
import { DISPLAY_ASPECT, displayMaterial } from '../../../displays/displayMaterials';
import type { InteriorContext } from '../../interiorContext';
import { addPiece, faceTowards } from '../pieces';

/**
 * Makes the two display planes, sets a bezel behind each and returns the planes to the caller. The
 * instruments' screen has its place from the layout and is tilted by a computed angle, while the
 * centre screen asks the dashboard's surface for its seat and is then turned to the driver's eye.
 * Both also add an entry to the cabin's glows, a stretch from `a` to `b` with a colour and a
 * reach, so moving a screen moves its glow too.
 */
const CLUSTER_BEND_M = 0.018;
/** Linear. */
const GLOWS = {
  cluster: { color: new Color(0.55, 0.7, 1), radius: 0.24, k: 0.3 },
  center: { color: new Color(0.45, 0.55, 0.9), radius: 0.16, k: 0.18 },
} as const;

export function addScreens(cabin: InteriorContext): { cluster: Mesh; center: Mesh } {
  return { cluster: addCluster(cabin), center: addCenter(cabin) };
}

/** Bent around the driver. */
function addCluster({ inner, layout, palette, glows }: InteriorContext): Mesh {
  const { cluster, driverX, eye, dy } = layout;
  const { c, w } = cluster;
  const height = w / DISPLAY_ASPECT.cluster;
  // The 24 columns are what lets the plane bend across its width. It stays straight from top to
  // bottom, so one row is enough.
  const plane = new PlaneGeometry(w, height, 24, 1);
  const { position } = plane.attributes;
  // The bend grows with the square of the distance from the middle: 0 there, 4.5 mm halfway out
  // and 18 mm at the edges, towards the driver. The normals have to be computed again afterwards,
  // as they still belong to the flat plane.
  for (let i = 0; i < position.count; i++) position.setZ(i, CLUSTER_BEND_M * (position.getX(i) / (w / 2)) ** 2);
  plane.computeVertexNormals();

  const z = c.z - 0.012;
  // Leans the screen back until it faces the eye. An eye 0.2 m above and 0.6 m behind it gives
  // about -0.32 radians.
  const tilt = -Math.atan2(eye.y - c.y, eye.z - z);
  const bezel = extrudeShape(roundedRectShape(w + 0.02, height + 0.016, 0.01), 0.008, 0.002, 5);
  addPiece(inner, bezel, palette.piano, [driverX, c.y, z - 0.01], tilt);
  const end = (side: number) => new Vector3(driverX + side * 0.35 * w, c.y + dy, c.z + 0.02);
  glows.push({ a: end(-1), b: end(1), ...GLOWS.cluster });
  return addPiece(inner, plane, displayMaterial('cluster'), [driverX, c.y, z], tilt);
}

/** Half sunk into the dashboard's top. */
function addCenter({ inner, layout, palette, dash, glows }: InteriorContext): Mesh {
  const { half, driverX, eye, dy } = layout;
  // A half-width of 0.6 gives 0.204 m, and from about 0.71 the limit of 0.24 holds.
  const width = Math.min(0.24, 0.34 * half);
  const height = width / DISPLAY_ASPECT.center;
  const seat = dash.dashPoint(0, 0.6, 0);
  // The middle is 0.18 of the height above the surface, so before the turn about a third of the
  // screen is below it.
  const at = new Vector3(0.12 * driverX, seat.y + 0.18 * height, seat.z + 0.012);
  const screen = addPiece(inner, new PlaneGeometry(width, height), displayMaterial('center'), at.toArray());
  faceTowards(screen, eye);

  const plate = extrudeShape(roundedRectShape(width + 0.016, height + 0.016, 0.012), 0.012, 0.003, 5);
  const bezel = addPiece(inner, plate, palette.piano, at.toArray());
  // The turn has to be copied first, because `translateZ` moves along the bezel's own axis, here
  // straight back from the screen.
  bezel.quaternion.copy(screen.quaternion);
  bezel.translateZ(-0.014);
  const lit = at.clone().add(new Vector3(0, dy, 0.02));
  // Both ends are the same vector, which makes this glow a point.
  glows.push({ a: lit, b: lit, ...GLOWS.center });
  return screen;
}
