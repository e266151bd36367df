/** What stands on a hood, from the factory or from the garage: vents, scoops, and pop-up and fender lamps. */
import { type Material, PlaneGeometry } from 'three';
import { hoodVentList } from '@/cars/body/hoodDome';
import { addMesh, type BuildContext, surfaceY } from '@/cars/build/buildContext';
import type { CarSpec, HoodVent } from '@/cars/catalogue/CarSpec';
import { hoodScoopShell } from '@/cars/fittings/bodyAddOns';
import { isHoodBusy, isHoodOpen } from '@/cars/fittings/shapes/hoodState';
import { addBox, addTopPiece, layOnTop, onBothSides } from '@/cars/fittings/shapes/placing';
import { evenly } from '@/cars/fittings/shapes/solids';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { headMat } from '@/cars/paint/lampMaterials';

type Scoop = NonNullable<CarSpec['scoop']>;

/** Scoops stand this far ahead of the windscreen, unless the hood ends sooner. */
const SCOOP_STATION = { aheadM: 0.6, fromNoseM: 0.6 } as const;
/**
 * `aheadM` is added to the scoops' station, `lateralM` is the distance from the centre line, and
 * `widthShare` is a share of the car's width.
 */
const LOUVRES = { aheadM: 0.15, lateralM: 0.3, lengthM: 0.36, widthShare: 0.16, count: 4 } as const;
const VENT_SLAT_PITCH_M = 0.05;
const POPUP = { depthM: 0.28, flatWithinM: 0.06, flatOverM: 0.3, behindFlatM: 0.03 } as const;
const LAMP_SUNK_M = 0.005;

/**
 * Stations count forwards, so the matching z is the negated station. With a cabin front at 0.9 and
 * a length of 4.4 the choice is between 1.5 and 1.6, and the smaller one, further from the nose,
 * wins.
 */
function scoopStation({ spec, measures }: BuildContext): number {
  return Math.min(measures.cabinFront + SCOOP_STATION.aheadM, spec.length / 2 - SCOOP_STATION.fromNoseM);
}

/** The scoops on this hood, each with its finish and its station. */
function scoopsOf(build: BuildContext): { scoop: Scoop; station: number; material: Material }[] {
  const { spec, look, finishes } = build;
  const station = scoopStation(build);
  if (isHoodBusy(look)) return [];
  // A scoop from the garage replaces the factory's own, because this branch returns before those
  // are looked at.
  if (look.hood === 'scoop') {
    return [
      {
        scoop: { kind: 'ram', w: 0.3 * spec.width, l: 0.5, h: 0.07 },
        station: station - 0.05,
        material: finishes.hood,
      },
    ];
  }
  // A fresh list, so that the push below leaves the catalogue's spec alone.
  const own = spec.scoop ? [spec.scoop] : [];
  if (spec.extras.includes('hoodScoop')) own.push({ kind: 'shaker', w: 0.26 * spec.width, l: 0.45, h: 0.06 });
  return own.map((scoop) => ({
    scoop,
    station: scoop.x ?? station,
    material: scoop.paint ? finishes.hood : CAR_MATS.trimGloss,
  }));
}

function louvresOf(build: BuildContext): HoodVent[] {
  const { aheadM, lateralM, lengthM, widthShare } = LOUVRES;
  return build.look.hood === 'vents'
    ? [[scoopStation(build) + aheadM, lateralM, lengthM, widthShare * build.spec.width]]
    : [];
}

/** The footprint of everything that this module puts on the hood. */
export function hoodObstacles(build: BuildContext): HoodVent[] {
  // Order matters here: a footprint is station, lateral offset, length, width, the same tuple that
  // the vents use.
  const scoops = scoopsOf(build).map(({ scoop, station }): HoodVent => [station, 0, scoop.l, scoop.w]);
  return [...hoodVentList(build.spec), ...louvresOf(build), ...scoops];
}

function addLouvres(build: BuildContext, [station, x, length, width]: HoodVent): void {
  onBothSides(addTopPiece(build, CAR_MATS.grille, [width, 0.012, length], [x, 0.002, -station]));
  for (let k = 0; k < LOUVRES.count; k++) {
    // Slats sit in the middle of equal parts, which keeps them off the ends. For four over 0.36 m
    // the offsets are -0.135, -0.045, 0.045 and 0.135.
    const z = -station + ((k + 0.5) / LOUVRES.count - 0.5) * length;
    onBothSides(addTopPiece(build, build.finishes.hood, [width, 0.02, 0.03], [x, 0.01, z]));
  }
}

/** The floor and the slats of a vent that is pressed into the shell. */
function addVentSlats(build: BuildContext, [station, x, length, width]: HoodVent): void {
  // A vent of 0.36 m gets 7 slats; a short one of 0.1 m would get 2 and is raised to 3.
  const count = Math.max(3, Math.round(length / VENT_SLAT_PITCH_M));
  const pieces = [addTopPiece(build, CAR_MATS.trimMatte, [0.95 * width, 0.004, 0.95 * length], [x, -0.018, -station])];
  for (let k = 0; k < count; k++) {
    const z = -station + ((k + 0.5) / count - 0.5) * length;
    pieces.push(addTopPiece(build, CAR_MATS.trimGloss, [0.92 * width, 0.012, 0.01], [x, -0.01, z]));
  }
  // A vent on the centre line must not be mirrored, or its pieces would be doubled in the same
  // place.
  if (x !== 0) pieces.forEach(onBothSides);
}

function addPopups(build: BuildContext, { x, w, h, d = POPUP.depthM }: NonNullable<CarSpec['popups']>): void {
  const noseZ = -build.spec.length / 2;
  // Flat means that the centre line's height changes by less than 6 cm over the next 30 cm towards
  // the rear.
  const isFlat = (z: number) =>
    Math.abs(surfaceY(build, 0, z) - surfaceY(build, 0, z + POPUP.flatOverM)) < POPUP.flatWithinM;
  // Searches backwards from 5 cm to 65 cm behind the nose in steps of 2 cm and takes the first
  // flat spot. If there is none, it falls back to 10 cm behind the nose. The lamp's face then goes
  // 3 cm further back.
  const faceZ = (evenly(noseZ + 0.05, noseZ + 0.65, 30).find(isFlat) ?? noseZ + 0.1) + POPUP.behindFlatM;
  // The lower of the heights at the lamp's front and back is used, sunk by 5 mm, so that a sloping
  // hood leaves no gap under either end.
  const foot = Math.min(surfaceY(build, x, faceZ), surfaceY(build, x, faceZ + d)) - LAMP_SUNK_M;
  const y = foot + h / 2;
  // The box reaches as far down again, so that its outer corner still meets a hood that curves away.
  onBothSides(addBox(build, build.finishes.hood, [w, 1.5 * h, d], [x, y - h / 4, faceZ + d / 2]));
  onBothSides(addBox(build, CAR_MATS.trimGloss, [0.92 * w, 0.78 * h, 0.01], [x, y, faceZ]));
  // The dark panel's front face is 5 mm ahead of `faceZ`, and the lens is 2 mm ahead of that, so
  // it isn't buried.
  const lens = { x, y, w: 0.84 * w, h: 0.62 * h, z: faceZ - 0.007, front: true, round: false };
  // A plane faces +z when made, and the nose points to -z, so the glass has to be turned round.
  const glass = new PlaneGeometry(lens.w, lens.h).rotateY(Math.PI);
  build.headLights.push(...onBothSides(addMesh(build, glass, headMat, x, y, lens.z)));
  build.extraLamps.push(lens);
}

function addFenderLamps(build: BuildContext, { px, x, w, l, h }: NonNullable<CarSpec['fenderLamps']>): void {
  // Measured at the lamp's middle and at its front end, so the foot follows the lower of the two.
  const y = Math.min(surfaceY(build, x, -px), surfaceY(build, x, -px - l / 2)) - LAMP_SUNK_M + h / 2;
  onBothSides(addBox(build, CAR_MATS.lensHousing, [w, h, l], [x, y, -px]));
  // Centred on the housing's front face, so half of its 12 mm stands out ahead of it.
  onBothSides(addBox(build, CAR_MATS.amber, [0.86 * w, 0.62 * h, 0.012], [x, y, -px - l / 2]));
}

export function* addHoodFittings(build: BuildContext): Generator<void, void> {
  const { spec, look } = build;
  for (const louvres of louvresOf(build)) addLouvres(build, louvres);
  for (const { scoop, station, material } of scoopsOf(build)) {
    const { shell, mouth } = hoodScoopShell(scoop);
    const spot = { z: -station, length: scoop.l, lift: -0.004 };
    layOnTop(build, shell, material, spot);
    layOnTop(build, mouth, CAR_MATS.grille, spot);
  }
  // An open hood gets no vent slats and no pop-ups. The pause before each vent lets the caller
  // spread the work.
  for (const vent of isHoodOpen(look) ? [] : hoodVentList(spec)) {
    yield;
    addVentSlats(build, vent);
  }
  if (spec.popups && !isHoodOpen(look)) addPopups(build, spec.popups);
  if (spec.fenderLamps) addFenderLamps(build, spec.fenderLamps);
}
