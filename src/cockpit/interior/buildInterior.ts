/**
 * Builds a car's cabin from nothing but the car's measures and the player's choices: no model files, and no size that
 * would fit one car only. It is a generator in short steps, since players build it while they drive.
 */
import { Color, Group, type Object3D, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import { type CabinFrame, cabinFrame, SEAT_HALF_MIN } from '@/cars/cabin/cabinFrame';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { stitchInstances } from '../cabinShapes';
import { setLiteMaterials } from '../materials/interiorMaterials';
import { cabinPalette } from './cabinPalette';
import { disposerOf, freezeMatrices, thinOut, trianglesUnder } from './finish/finishCabin';
import { addReflections } from './finish/glassReflections';
import { mergeByMaterial } from './finish/mergeByMaterial';
import type { InteriorChoice } from './interiorChoice';
import type { CabinWidths, DetailCounts, InteriorContext } from './interiorContext';
import type { CabinDetail, InteriorParts } from './interiorRecords';
import { addConsole } from './parts/centreConsole';
import { addCowl, addDashboard, addInstrumentHood } from './parts/dash/dashboard';
import { addDashDetails } from './parts/dash/dashDetails';
import { dashSurface } from './parts/dash/dashSurface';
import { addScreens } from './parts/dash/screens';
import { addColumn, addSteeringWheel } from './parts/dash/steeringColumn';
import { addDoors } from './parts/doorPanels';
import { addFloor, addPedals } from './parts/floorAndPedals';
import { addMirror, addRoof } from './parts/roofLining';
import { addBelt, type BeltPaths } from './parts/seatBelts';
import { buildSeatItem } from './parts/seatItems';
import { buildSeat, seatBackOf } from './parts/seats';

/**
 * Each step down lowers all six counts, so a builder may scale any of its loops by them.
 */
export const INTERIOR_DETAIL: Readonly<Record<CabinDetail, DetailCounts>> = {
  high: { across: 44, prof: 30, seg: 18, path: 150, door: 34, seat: 22 },
  mid: { across: 32, prof: 22, seg: 14, path: 112, door: 24, seat: 16 },
  low: { across: 22, prof: 15, seg: 10, path: 80, door: 16, seat: 12 },
};

/** What a door takes of the cabin's half-width, and the gaps beside a seat: to the door and to the console. */
const GAPS = { doorM: 0.048, toDoorM: 0.035, toConsoleM: 0.056 } as const;
const SEAT = { halfM: 0.26, narrowHalfM: 0.24 } as const;
const FOOTWELL = { radius: 0.3, strength: 0.45, upM: 0.22, behindDashM: 0.12, reachM: 0.12 } as const;

/**
 * Shares the width between door, seat and console. With the driver 0.36 m off centre, `half` 0.7
 * and the door at 0.65, the seat starts at 0.255; the console wants 0.119, finds 0.049 and takes
 * its least, 0.075; the seat then gives way to 0.229. `SEAT_HALF_MIN` has the last word, even over
 * the gaps.
 */
function cabinWidths({ halfZ, hip, driverX, narrow, passenger, half, wsBase, rearZ, eye }: CabinFrame): CabinWidths {
  const offset = Math.abs(driverX);
  // The narrower of two places, a quarter of a metre before and behind the hip, so that a tapering
  // body still leaves room along the whole seat.
  const door = Math.min(halfZ(hip.z - 0.25), halfZ(hip.z + 0.25)) - GAPS.doorM;
  let seatHalf = Math.min(narrow ? SEAT.narrowHalfM : SEAT.halfM, door - offset - GAPS.toDoorM);
  let consoleHalf = 0;
  if (passenger) {
    consoleHalf = Math.max(0.075, Math.min(clamp(0.17 * half, 0.095, 0.13), offset - seatHalf - GAPS.toConsoleM));
    // Needed a second time because the console's minimum may have taken more than the first seat
    // width left over.
    seatHalf = Math.min(seatHalf, offset - consoleHalf - GAPS.toConsoleM);
  }
  return {
    seatHalf: Math.max(SEAT_HALF_MIN, seatHalf),
    consoleHalf,
    doorFrontZ: wsBase.z + 0.2,
    doorRearZ: Math.min(rearZ - 0.12, eye.z + 0.5),
  };
}

function startCabin(spec: CarSpec, lowered: boolean, choice: InteriorChoice, detail: CabinDetail): InteriorContext {
  // Comes before `cabinPalette` asks for the first material; mid and low detail both set it.
  setLiteMaterials(detail !== 'high');
  const counts = INTERIOR_DETAIL[detail];
  const layout = cabinFrame(spec, lowered);
  const root = Object.assign(new Group(), { name: 'interior', matrixAutoUpdate: false });
  const belts: BeltPaths = {};
  // The root carries this record from the start, still empty; it has an entry for each belted side
  // once the belts are built.
  root.userData.belts = belts;
  const inner = new Group();
  // The parts below `inner` are placed without `dy`, and this group lifts them all at once. What
  // is not hung below it has to add `dy` itself.
  inner.position.y = layout.dy;
  root.add(inner);
  const ledColor = new Color(choice.led);
  const palette = cabinPalette(choice, ledColor);
  // The lists start almost empty and are filled by the part builders. `materials` and `textures`
  // name what `dispose` frees, and of the palette just `led` is entered here.
  return {
    spec,
    choice,
    detail,
    counts,
    layout,
    root,
    inner,
    palette,
    ledColor,
    dash: dashSurface(layout, counts),
    widths: cabinWidths(layout),
    ledLines: [],
    glows: [],
    seams: [],
    materials: [palette.led],
    textures: [],
  };
}

/** The driver's first. */
function frontSeats({ driverX, passenger }: CabinFrame): number[] {
  return passenger ? [driverX, -driverX] : [driverX];
}

/** What lies on the passenger's seat, if anything does. */
function addSeatItem({ inner, layout, choice, palette }: InteriorContext): Group | null {
  const { item, accent } = choice;
  // Factory looks have no `item` at all, so a missing one counts the same as 'none'.
  if (!layout.passenger || !item || item === 'none') return null;
  const piece = buildSeatItem(item, accent, palette);
  piece.position.set(-layout.driverX, layout.hip.y, layout.hip.z - 0.16);
  inner.add(piece);
  return piece;
}

function addFootwellGlows({ glows, layout, ledColor, choice }: InteriorContext): void {
  const { floorY, dy, dashRearZ } = layout;
  for (const x of frontSeats(layout)) {
    // The glows are bare points and not children of `inner`, so `dy` is added by hand. Z grows
    // towards the rear: the glow runs from 0.12 to 0.24 m behind the dashboard's edge.
    const a = new Vector3(x, floorY + FOOTWELL.upM + dy, dashRearZ + FOOTWELL.behindDashM);
    const b = a.clone().setZ(a.z + FOOTWELL.reachM);
    // With `ledK` at 0.75 the strength is 0.3375, and at 0 the glow is dark. Both seats' glows
    // hold the same `ledColor` object.
    glows.push({ a, b, radius: FOOTWELL.radius, color: ledColor, k: FOOTWELL.strength * choice.ledK });
  }
}

/**
 * Each `yield` lets the caller stop until its next slice, and the cabin is handed out with the
 * final step alone. Parts come first, since they fill the lists that reflections and stitches
 * read; then freezing, merging and thinning, in that order.
 */
export function* buildInterior(
  spec: CarSpec,
  lowered: boolean,
  choice: InteriorChoice,
  detail: CabinDetail,
): Generator<void, InteriorParts> {
  const cabin = startCabin(spec, lowered, choice, detail);
  const { root, inner, layout, palette } = cabin;
  yield;
  addDashboard(cabin);
  yield;
  addCowl(cabin);
  addInstrumentHood(cabin);
  const { cluster, center } = addScreens(cabin);
  yield;
  addDashDetails(cabin);
  yield;
  addColumn(cabin);
  const wheel = yield* addSteeringWheel(cabin);
  yield;
  yield* addDoors(cabin);
  addRoof(cabin);
  const { mirror, mirrorGlass } = addMirror(cabin);
  yield;
  addConsole(cabin);
  yield;
  // One backrest serves the seats and the belts, so that the belts follow the shape they lie on.
  const back = seatBackOf(cabin);
  for (const x of frontSeats(layout)) yield* buildSeat(cabin, back, x);
  for (const x of frontSeats(layout)) addBelt(cabin, back, x);
  const seatItem = addSeatItem(cabin);
  yield;
  addFloor(cabin);
  addPedals(cabin);
  yield;
  addFootwellGlows(cabin);
  // Has to wait for the parts that add light strips, and to come before the merge, which gathers
  // the new ribbons as well.
  addReflections(cabin, cluster, center);
  const stitches = stitchInstances(cabin.seams, palette.thread);
  if (stitches) inner.add(stitches);
  // Writes each local matrix one last time. A part moved after this needs its matrix updated by
  // hand, except `wheel.spin`.
  freezeMatrices(inner, wheel.spin);
  yield;

  // These must stay objects of their own. The set may hold null when the seat is empty, which
  // matches no object.
  const apart = new Set<Object3D | null>([wheel.mount, mirror, cluster, center, seatItem]);
  yield* mergeByMaterial(inner, (object) => apart.has(object));
  if (seatItem) yield* mergeByMaterial(seatItem, () => false);
  // Merged within its own frame, so the wheel's pieces still turn with `spin`; the screen on it is
  // left out.
  yield* mergeByMaterial(wheel.spin, (object) => object === wheel.screen);
  // Thinning replaces geometries, so the meshes, triangles and disposer below are gathered after
  // it, when the list is final.
  yield* thinOut(root);
  return {
    root,
    layout,
    wheel,
    cluster,
    center,
    mirror,
    mirrorGlass,
    seatItem,
    glows: cabin.glows,
    pillarMat: palette.headliner,
    grilleMat: palette.grille,
    ledMeshes: meshesUnder(root).filter(({ material }) => material === palette.led),
    tris: trianglesUnder(root),
    dispose: disposerOf(root, [...cabin.materials, ...cabin.textures]),
  };
}
