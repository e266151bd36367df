/** The V8 under an open hood, the blower through a closed one, and an intercooler. Each is built once and shared. */
import { BoxGeometry, type BufferGeometry, CircleGeometry, CylinderGeometry, TorusGeometry } from 'three';
import { evenly } from '@/cars/fittings/shapes/solids';
import { boxAt, cylinderX, cylinderZ, mergeStripped } from '@/cars/geometry/shapes/strippedShapes';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';

/**
 * The left and right factor: multiplying x and the angle by it mirrors a part.
 */
const SIDES = [-1, 1];
/**
 * In radians, about 34° from upright for each bank. Block and valve covers both use it, which
 * keeps the covers square on the banks.
 */
const BANK_ANGLE = 0.6;
/**
 * Shared by the blower's case and trim, so that each butterfly stays in its throat.
 */
const THROATS_X = [-0.17, 0, 0.17];
/** The intercooler's long pieces have this many segments, so that they can be bent to a nose. */
const BEND_STEPS = 10;

/**
 * The name is the key of the shared piece, so it must be unique. Callers receive the same geometry
 * and must not change it in place.
 */
function merged(name: string, pieces: () => BufferGeometry[]): BufferGeometry {
  return sharedPiece(name, () => mergeStripped(pieces()));
}

function drum(radius: number, height: number, sides: number, footRadius = radius): BufferGeometry {
  return new CylinderGeometry(radius, footRadius, height, sides);
}

function block(): BufferGeometry[] {
  // Each bank is turned while still at the origin and moved afterwards; the other way round, the
  // turn would swing it about the engine's centre line. The negative sign leans the top outwards.
  const banks = SIDES.map((side) =>
    boxAt(0.14, 0.1, 0.6)
      .rotateZ(-BANK_ANGLE * side)
      .translate(0.17 * side, 0.17, 0.02),
  );
  const strutTops = SIDES.map((side) => drum(0.07, 0.1, 16, 0.08).translate(0.4 * side, 0.22, 0.26));
  return [boxAt(0.34, 0.14, 0.62, 0, 0.07, 0.02), ...banks, ...strutTops];
}

function valveCovers(): BufferGeometry[] {
  // Each cover sits about 0.065 m out from its bank's centre along the lean. Half the two heights
  // add up to 0.075, so it sinks 1 cm in and leaves no gap. The four ribs stand about 1 cm proud
  // of it.
  return SIDES.flatMap((side) => [
    boxAt(0.12, 0.05, 0.56)
      .rotateZ(-BANK_ANGLE * side)
      .translate(0.205 * side, 0.225, 0.02),
    ...evenly(-0.2, 0.22, 3).map((z) =>
      boxAt(0.1, 0.012, 0.03)
        .rotateZ(-BANK_ANGLE * side)
        .translate(0.215 * side, 0.254, z),
    ),
  ]);
}

function induction(): BufferGeometry[] {
  const runners = SIDES.flatMap((side) =>
    evenly(-0.2, 0.19, 3).map((z) => cylinderX(0.022, 0.12, 0.3 * side, 0.1, z, 8)),
  );
  // These lean inwards, against the banks, so that their upper ends finish inside the plenum.
  const horns = SIDES.flatMap((side) =>
    evenly(-0.16, 0.2, 3).map((z) =>
      drum(0.016, 0.1, 8)
        .rotateZ(0.9 * side)
        .translate(0.1 * side, 0.24, z),
    ),
  );
  const plenum = boxAt(0.16, 0.07, 0.5, 0, 0.25, 0.02);
  const throttle = cylinderZ(0.05, 0.1, 0, 0.26, -0.26);
  // The lid of the air cleaner in `ancillaries`, kept apart because it is chrome. It reaches down
  // to 0.3275 while the drum ends at 0.33, so both must move together.
  const cleanerLid = drum(0.12, 0.025, 24).translate(0, 0.34, -0.2);
  return [...runners, ...horns, plenum, throttle, cleanerLid];
}

function ancillaries(): BufferGeometry[] {
  const airCleaner = drum(0.11, 0.06, 24).translate(0, 0.3, -0.2);
  const crankPulley = cylinderZ(0.07, 0.03, 0, 0.1, -0.31, 18);
  const pulleys = SIDES.map((side) => cylinderZ(0.04, 0.03, 0.14 * side, 0.18, -0.31, 12));
  const radiator = boxAt(0.7, 0.26, 0.05, 0, 0.13, -0.44);
  // Both hoses run from z = −0.46 to −0.26, which starts them inside the radiator.
  const hoses = [cylinderZ(0.022, 0.2, 0.12, 0.22, -0.36, 8), cylinderZ(0.022, 0.2, -0.12, 0.12, -0.36, 8)];
  return [airCleaner, crankPulley, ...pulleys, radiator, ...hoses];
}

/**
 * Parts are grouped by finish rather than by function, so each group can be drawn with one
 * material.
 */
export function engineShapes(): Record<'block' | 'covers' | 'chrome' | 'dark', BufferGeometry> {
  return {
    block: merged('engine:block', block),
    covers: merged('engine:covers', valveCovers),
    chrome: merged('engine:chrome', induction),
    dark: merged('engine:dark', ancillaries),
  };
}

function blowerCase(): BufferGeometry[] {
  const housing = boxAt(0.32, 0.16, 0.54, 0, 0.12, 0);
  const hat = boxAt(0.52, 0.06, 0.2, 0, 0.23, -0.04);
  const throats = THROATS_X.flatMap((x) => [
    cylinderZ(0.078, 0.16, x, 0.33, -0.1, 20),
    new TorusGeometry(0.078, 0.011, 6, 20).translate(x, 0.33, -0.18),
  ]);
  const linkage = cylinderX(0.008, 0.56, 0, 0.27, -0.2, 6);
  return [housing, hat, ...throats, linkage];
}

function blowerTrim(): BufferGeometry[] {
  const base = boxAt(0.42, 0.04, 0.62, 0, 0.02, 0);
  // Seven bars, 18 mm apart, centred 1 mm ahead of the case's front face. Half of each is sunk in,
  // and the ribs sit on the flanks in the same way.
  const frontBars = evenly(0.07, 0.178, 6).map((y) => boxAt(0.34, 0.012, 0.012, 0, y, -0.271));
  const ribs = SIDES.flatMap((side) =>
    evenly(-0.22, 0.23, 5).map((z) => boxAt(0.012, 0.13, 0.012, 0.161 * side, 0.12, z)),
  );
  // A circle faces +z, so half a turn points it at the nose. It lies 2 mm ahead of the throat's
  // end, which would otherwise cover it.
  const butterflies = THROATS_X.flatMap((x) => [
    new CircleGeometry(0.075, 18).rotateY(Math.PI).translate(x, 0.33, -0.182),
    boxAt(0.15, 0.008, 0.012, x, 0.33, -0.186),
  ]);
  const pulley = cylinderZ(0.07, 0.04, 0, 0.1, -0.3, 18);
  // Reaches from the pulley's centre down to y = −0.1, below the base, so that it seems to pass
  // through the hood.
  const belt = boxAt(0.06, 0.2, 0.03, 0, 0, -0.3);
  return [base, ...frontBars, ...ribs, ...butterflies, pulley, belt];
}

export function blowerShapes(): Record<'chrome' | 'dark', BufferGeometry> {
  return { chrome: merged('blower:chrome', blowerCase), dark: merged('blower:dark', blowerTrim) };
}

/** Both are 1 m wide, to be stretched to the opening. */
export function intercoolerShapes(): Record<'core' | 'fins', BufferGeometry> {
  // Only the pieces that run the full width carry the bend segments; the 13 short uprights are
  // narrow enough to do without. The eight strips stand 6 mm further forward than the uprights, so
  // they cross in front of them.
  return {
    core: merged('intercooler:core', () => [new BoxGeometry(1, 0.12, 0.03, BEND_STEPS, 2)]),
    fins: merged('intercooler:fins', () => [
      ...evenly(-0.056, 0.056, 7).map((y) => new BoxGeometry(1, 0.004, 0.02, BEND_STEPS).translate(0, y, -0.018)),
      ...evenly(-0.48, 0.48, 12).map((x) => boxAt(0.006, 0.12, 0.012, x, 0, -0.016)),
    ]),
  };
}
