/** What is overhead: pillars, lining, sun visors, the console with its lights, and the rear-view mirror. */
import { CylinderGeometry, type Group, type Mesh, MeshBasicMaterial, PlaneGeometry, Vector3 } from 'three';
import { clamp, lerp } from '@/base/maths';
import { curvePoints, gridSurface, roundedBox, sweepSection } from '../../cabinShapes';
import { interiorMaterial } from '../../materials/interiorMaterials';
import type { InteriorContext } from '../interiorContext';
import { addGroup, addPiece, faceTowards, SIDES } from './pieces';

/**
 * Hangs everything overhead from the layout's roof height, roof width and windscreen top.
 * `addRoof` adds the fixed parts in one call, while `addMirror` is called apart because its caller
 * needs the group and the glass back. The two still depend on each other: the visors work out
 * their room from the same `mirrorWidth` and layout values that place the mirror, so a change to
 * its size or position must reach both.
 */
const LINING_ROWS = 12;
/**
 * A second skin above the lining. On an upright screen the camera looks so far up that the nearest of a low roof lies
 * before its near plane, and the sky would show there.
 */
const BACKING_M = 0.07;
const HEADER_POINTS = 17;
const VISOR = { widthM: 0.3, leastM: 0.09, centre: 0.47 } as const;
/** Until somebody puts a live picture on it. */
const MIRROR_GREY = 0x9aa3ad;
const LENS = { color: 0xc9ccd2, roughness: 0.3, fill: 1.4 } as const;

export function addRoof(cabin: InteriorContext): void {
  addPillars(cabin);
  addLining(cabin);
  addHeader(cabin);
  addVisors(cabin);
  addOverheadConsole(cabin);
}

function addPillars({ inner, layout, counts, palette }: InteriorContext): void {
  const { wsBase, wsTop, halfZ, beltY, roofHalf, roofY } = layout;
  for (const side of SIDES) {
    const foot = new Vector3(side * (halfZ(wsBase.z + 0.04) - 0.012), beltY - 0.005, wsBase.z + 0.04);
    const head = new Vector3(side * (roofHalf - 0.03), roofY - 0.04, wsTop.z + 0.035);
    // The midpoint is moved 12 mm towards the middle of the car and 12 mm rearward, so the pillar
    // bows instead of running straight.
    const middle = foot
      .clone()
      .lerp(head, 0.5)
      .add(new Vector3(-0.012 * side, 0, 0.012));
    const inward = new Vector3(-side, 0.15, 0.35).normalize();
    const pillar = sweepSection(curvePoints([foot, middle, head], 18), false, counts.seg, () => [0.027, 0.014], {
      squircle: 2.6,
      normalRef: () => inward,
    });
    addPiece(inner, pillar, palette.headliner);
  }
}

function addLining({ inner, layout, counts, palette, spec }: InteriorContext): void {
  const { wsTop, roofHalf, roofY, half, halfZ, topY } = layout;
  // Must come to at least 2, since the columns are spread by dividing by `columns - 1`.
  const columns = Math.round(0.6 * counts.across);
  const endZ = Math.max(wsTop.z + 0.31, 0.12 - spec.roof[0]);
  const rows = Array.from({ length: LINING_ROWS }, (_, row) => {
    const z = lerp(wsTop.z + 0.01, endZ, row / (LINING_ROWS - 1));
    // Follows the body where it narrows: with `half` 0.7 and `halfZ` 0.6 the factor is 0.63 /
    // 0.72, or 0.875. It is capped at 1, so the lining does not grow wider than the roof allows.
    const reach = (roofHalf + 0.01) * Math.min(1, (halfZ(z) + 0.03) / (half + 0.02));
    return Array.from({ length: columns }, (_, column) => {
      const u = lerp(-1, 1, column / (columns - 1));
      // Takes the lower of two ceilings, then arches: the edges hang 5 cm below the middle, and
      // halfway out the drop is 1.25 cm.
      return new Vector3(u * reach, Math.min(roofY - 0.026, topY(z) - 0.012) - 0.05 * u * u, z);
    });
  });
  const lining = gridSurface(rows);
  addPiece(inner, lining, palette.headliner);
  addPiece(inner, lining.clone(), palette.headliner, [0, BACKING_M, 0]);
}

/** The beam over the windscreen. */
function addHeader({ inner, layout, counts, palette }: InteriorContext): void {
  const { wsTop, roofHalf, roofY } = layout;
  const path = Array.from({ length: HEADER_POINTS }, (_, k) => {
    const u = lerp(-1, 1, k / (HEADER_POINTS - 1));
    return new Vector3(u * (roofHalf - 0.02), roofY - 0.034 - 0.045 * u * u, wsTop.z + 0.03);
  });
  const down = new Vector3(0, -1, 0.4).normalize();
  const header = sweepSection(path, false, counts.seg, () => [0.028, 0.017], { squircle: 2.4, normalRef: () => down });
  addPiece(inner, header, palette.headliner);
}

function mirrorWidth(roofHalf: number): number {
  // A `roofHalf` of 0.6 gives 0.216 m; below about 0.53 the lower bound holds, above about 0.64
  // the upper one.
  return clamp(0.36 * roofHalf, 0.19, 0.23);
}

/** The one beside the mirror makes room for it, or goes. */
function addVisors({ inner, layout, palette }: InteriorContext): void {
  const { roofHalf, roofY, wsTop, mirrorX, mirrorY, mirrorScale } = layout;
  const width = Math.min(VISOR.widthM, 0.75 * roofHalf);
  const outer = VISOR.centre * roofHalf + width / 2;
  // 0.031 is half the height of the mirror's housing, so this compares its upper edge with a level
  // just under the visors.
  const mirrorIsHigh = mirrorY + 0.031 * mirrorScale > roofY - 0.068;
  const clearance = mirrorIsHigh ? (mirrorWidth(roofHalf) * mirrorScale) / 2 + 0.014 : 0.03;
  for (const side of SIDES) {
    // A mirror on the centre line has sign 0 and matches neither side, so both visors keep their
    // full width.
    const besideMirror = side === Math.sign(mirrorX);
    const inmost = outer - width;
    // With `roofHalf` 0.6 a visor runs from 0.132 to 0.432. A high mirror at 0.1, scale 1, needs
    // 0.122 beyond its centre, which moves the start to 0.222 and leaves 0.21 m.
    const from = besideMirror ? Math.max(inmost, Math.abs(mirrorX) + clearance) : inmost;
    if (outer - from < VISOR.leastM) continue;
    const visor = roundedBox(outer - from, 0.014, 0.15, 0.006, 4);
    addPiece(inner, visor, palette.headliner, [(side * (outer + from)) / 2, roofY - 0.05, wsTop.z + 0.12], 0.08);
  }
}

function addOverheadConsole({ inner, layout, palette }: InteriorContext): void {
  const { roofHalf, roofY, wsTop } = layout;
  const housing = roundedBox(Math.min(0.2, 0.5 * roofHalf), 0.022, 0.1, 0.009, 5, 0.002);
  addPiece(inner, housing, palette.piano, [0, roofY - 0.036, wsTop.z + 0.15]);
  const lens = roundedBox(0.045, 0.004, 0.026, 0.0018, 3);
  for (const side of SIDES) {
    // The housing's underside lies at 0.047 below the roof, so each lens is half sunk into it and
    // shows about 2.5 mm.
    addPiece(inner, lens, interiorMaterial('plastic', LENS), [side * 0.05, roofY - 0.0475, wsTop.z + 0.152]);
  }
}

/** The mirror under the roof, turned to the driver. */
export function addMirror(cabin: InteriorContext): { mirror: Group; mirrorGlass: Mesh } {
  const { inner, layout, palette, materials } = cabin;
  const { mirrorX, mirrorY, mirrorScale, wsTop, roofHalf, eye } = layout;
  const mirror = addGroup(inner, [mirrorX, mirrorY, wsTop.z + 0.085]);
  mirror.scale.setScalar(mirrorScale);
  const width = mirrorWidth(roofHalf);
  addPiece(mirror, roundedBox(width, 0.062, 0.034, 0.016, 6), palette.piano);
  const grey = new MeshBasicMaterial({ color: MIRROR_GREY });
  // Made here and not taken from the palette, so it is entered in the cabin's own list of
  // materials.
  materials.push(grey);
  // The housing's front is at 0.017; the 0.2 mm in front of it keeps the two faces from flickering
  // through each other.
  const mirrorGlass = addPiece(mirror, new PlaneGeometry(width - 0.014, 0.05), grey, [0, 0, 0.0172]);
  addPiece(mirror, new CylinderGeometry(0.0055, 0.0075, 0.075, 10), palette.piano, [0, 0.062, -0.008], -0.12);
  // Reads the group's position, so it must come after the group is placed; `eye` has to be in the
  // frame of `inner`.
  faceTowards(mirror, eye);
  return { mirror, mirrorGlass };
}
