/** The dashboard itself, the panel under the windscreen and the hood over the instruments. */
import { Vector3 } from 'three';
import { lerp } from '@/base/maths';
import { gridSurface, sweepSection } from '../../../cabinShapes';
import type { InteriorContext } from '../../interiorContext';
import { stepsBetween } from '../ledStrips';
import { addPiece, REARWARD, UP } from '../pieces';

/**
 * Skins the dashboard's three bands from the rows of the shared surface and adds what trims them:
 * a seam on the top, piping along the edge, the panel under the glass and a padded hood over the
 * instruments. Seam and piping read the same surface as the bands, so they follow its shape, and
 * both use `hoodAt` to stop where the hood rises. The seam makes no mesh here but goes to the
 * cabin's list of seams. The panel and the padded hood take their places from the layout alone.
 */
const SEAM = { edgeM: 0.05, stepM: 0.01, u: 0.62, ahead: 0.66 } as const;
const PIPING = { sides: 10, edgeM: 0.012, backM: 0.002, leastR: 0.0035, r: 0.0042, squircle: 3.2 } as const;
const HOOD = { reachM: 0.205, points: 26, wallM: 0.075, width: 0.072, height: 0.025, squircle: 2.6 } as const;
/**
 * Shares of the cabin's half-width. With 0.7 the slots run from -0.574 to -0.042 and from -0.014
 * to 0.504.
 */
const SLOTS = [
  [-0.82, -0.06],
  [-0.02, 0.72],
] as const;

export function addDashboard(cabin: InteriorContext): void {
  const { dash, inner, palette } = cabin;
  addPiece(inner, gridSurface(dash.rowsOf(0)), palette.dashLeather);
  addPiece(inner, gridSurface(dash.rowsOf(1)), palette.trim);
  addPiece(inner, gridSurface(dash.rowsOf(2)), palette.plastic);
  sewTop(cabin);
  addPiping(cabin, -1);
  addPiping(cabin, 1);
}

/** One seam from side to side, which the instruments' hood interrupts. */
function sewTop({ dash, layout: { half }, seams }: InteriorContext): void {
  let line = { pts: [] as Vector3[], nrm: [] as Vector3[] };
  // Closes the current stretch and starts a new one. Stretches of fewer than three points are
  // dropped, so repeated calls under the hood add nothing.
  const end = (): void => {
    if (line.pts.length > 2) seams.push(line);
    line = { pts: [], nrm: [] };
  };
  for (const x of stepsBetween(SEAM.edgeM - half, half - SEAM.edgeM, SEAM.stepM)) {
    if (dash.hoodAt(x) > 0.02) {
      end();
      continue;
    }
    const point = dash.dashPoint(0, SEAM.u, x);
    // A second point a little further along the profile gives the slope. Turned by a right angle
    // it becomes the normal, and the absolute value and the sign keep it from pointing down
    // whichever way the profile runs.
    const ahead = dash.dashPoint(0, SEAM.ahead, x).sub(point);
    line.pts.push(point);
    line.nrm.push(new Vector3(0, Math.abs(ahead.z), -ahead.y * Math.sign(ahead.z || 1)).normalize());
  }
  // The last stretch ends at the door, not at the hood, and would be lost without this call.
  end();
}

/** The piping fills the step between the dashboard's top and its face, beside the instruments. */
function addPiping({ dash, inner, palette, layout }: InteriorContext, side: -1 | 1): void {
  const { half, driverX } = layout;
  const end = half - PIPING.edgeM;
  // As far as the door, wherever the last station may be.
  const stations = [-end, ...dash.stations.filter((x) => Math.abs(x) < end), end].filter(
    (x) => (x - driverX) * side > 0 && dash.hoodAt(x) <= 0.97,
  );
  // A sweep needs two points, and a side may have fewer once the hood's part is taken out.
  if (stations.length < 2) return;
  // The end of the top and the start of the face. They lie 12 mm apart on the plain profile and
  // coincide on the hood's.
  const edges = stations.map((x) => [dash.dashPoint(0, 1, x), dash.dashPoint(1, 0, x)]);
  const path = edges.map(([top, face]) => top.clone().lerp(face, 0.5).addScaledVector(REARWARD, PIPING.backM));
  // Half the step plus 2.5 mm covers both edges: 8.5 mm beside the hood. The step closes as the
  // hood rises, and the minimum then keeps the piping from thinning away.
  const radii = edges.map(([top, face]) => Math.max(PIPING.leastR, top.distanceTo(face) / 2 + 0.0025));
  const shape = sweepSection(path, false, PIPING.sides, (i) => [radii[i], PIPING.r], {
    squircle: PIPING.squircle,
    normalRef: () => REARWARD,
  });
  addPiece(inner, shape, palette.alu);
}

/** The panel where the wipers rest, with its two air slots. */
export function addCowl({ inner, palette, layout }: InteriorContext): void {
  const { wsBase, half, halfZ } = layout;
  const reach = halfZ(wsBase.z) + 0.03;
  // Four rows run 0.17 m forwards from just behind the glass's base. The drop grows with the
  // square of the way, from 6 mm above the base to 29 mm below it, and the sides lie 10 mm lower
  // than the middle.
  const rows = [0, 1, 2, 3].map((k) => {
    const f = k / 3;
    const [y, z] = [wsBase.y + 0.006 - 0.035 * f * f, wsBase.z + 0.02 - 0.17 * f];
    return [new Vector3(-reach, y - 0.01, z), new Vector3(0, y, z), new Vector3(reach, y - 0.01, z)];
  });
  addPiece(inner, gridSurface(rows), palette.darkPlastic);
  for (const [from, to] of SLOTS) {
    const start = new Vector3(from * half, wsBase.y + 0.016, wsBase.z - 0.055);
    const end = new Vector3(to * half, wsBase.y + 0.024, wsBase.z - 0.02);
    const path = [start, start.clone().lerp(end, 0.5), end];
    const slot = sweepSection(path, false, 6, () => [0.006, 0.004], { squircle: 3, normalRef: () => UP });
    addPiece(inner, slot, palette.darkPlastic);
  }
}

export function addInstrumentHood({ inner, palette, layout, counts }: InteriorContext): void {
  const { driverX, halfZ, cluster } = layout;
  const wall = halfZ(cluster.c.z) - HOOD.wallM;
  // The hood reaches 0.205 m to each side of the driver unless the cabin's wall comes first. With
  // `driverX` at -0.35 and a wall at 0.525 it runs from -0.525 to -0.145.
  const [left, right] = [Math.max(driverX - HOOD.reachM, -wall), Math.min(driverX + HOOD.reachM, wall)];
  const last = HOOD.points - 1;
  const path = Array.from({ length: HOOD.points }, (_, i) => {
    const x = lerp(left, right, i / last);
    // Measured against the full reach, so an end cut short by the wall keeps the same arch. At
    // full reach the hood is 10 mm lower and 12 mm further back than over the driver.
    const offset = ((x - driverX) / HOOD.reachM) ** 2;
    const y = cluster.c.y + cluster.h / 2 + 0.034 - 0.01 * offset;
    return new Vector3(x, y, cluster.c.z + 0.022 + 0.012 * offset);
  });
  const radii = (i: number): [number, number] => {
    // The sixth power keeps the section almost full until near the ends: 1 in the middle, 0.99 a
    // quarter of the way in, 0.22 at the tips. The floor of 0.05 stops the tips from shrinking to
    // nothing.
    const round = Math.sqrt(Math.max(0.05, 1 - (2 * Math.abs(i / last - 0.5)) ** 6));
    return [HOOD.width * (0.6 + 0.4 * round), HOOD.height * round];
  };
  const shape = sweepSection(path, false, counts.seg, radii, { squircle: HOOD.squircle, normalRef: () => UP });
  addPiece(inner, shape, palette.leather);
}
