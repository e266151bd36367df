/** The slats in a model's grilles and the fins in its diffuser, bent to the face and cut to their opening. */
import { openingDistance, type SlattedOpening } from '@/cars/body/regions/faceOpenings';
import { polygonSpan } from '@/cars/body/regions/surfaceFields';
import { addMesh, type BuildContext } from '@/cars/build/buildContext';
import { addFacePiece, type Face, faceHit, faceOf, nearOnly, onBothSides } from '@/cars/fittings/shapes/placing';
import { evenly, sharp, solid, type Vec3 } from '@/cars/fittings/shapes/solids';
import { CAR_MATS } from '@/cars/paint/carMaterials';

const SLAT = { thickM: 0.012, depthM: 0.018, finDepthM: 0.088, uprightProudM: 0.015, levelProudM: 0.006 } as const;
/** Shares of the opening that a slat spans, how far a fitted one stays from the edge, and how deep it lies. */
const FIT = { upright: 0.86, level: 0.9, insetM: 0.012, sunkShare: 0.35, usualDepthM: 0.04, shortestM: 0.03 } as const;
const FINISHES = { dark: 'darkChrome', gloss: 'trimGloss', chrome: 'chrome' } as const;

function uprightSlat(build: BuildContext, face: Face, opening: SlattedOpening, offset: number) {
  const { y, w, h, rear } = opening;
  const x = opening.x + offset * w;
  // Under a drawn-up end an opening runs on along the underside, where a slat would hang in the air.
  const isOnFace = (height: number) =>
    Math.abs((faceHit(build, !rear, x, height) ?? 0) - face(x, height)) < SLAT.finDepthM;
  const heights = evenly(y - (FIT.upright * h) / 2, y + (FIT.upright * h) / 2, 16).filter(
    (height) => openingDistance(opening, x, height) > 0 && isOnFace(height),
  );
  if (heights.length < 2) return null;
  const outwards = rear ? 1 : -1;
  const rings = evenly(heights[0], heights[heights.length - 1], 3).map((height) => {
    const outer = face(x, height) + outwards * SLAT.uprightProudM;
    const inner = outer - outwards * (rear ? SLAT.finDepthM : 3 * SLAT.depthM);
    const [left, right] = [x - SLAT.thickM / 2, x + SLAT.thickM / 2];
    return sharp<Vec3>([
      [left, height, inner],
      [left, height, outer],
      [right, height, outer],
      [right, height, inner],
    ]);
  });
  const slat = addMesh(build, solid(rings), CAR_MATS[FINISHES[opening.slat ?? 'dark']]);
  if (rear) slat.userData.rearFin = true;
  return slat;
}

function levelSlat(build: BuildContext, face: Face, opening: SlattedOpening, offset: number) {
  const { x, w, h, poly, slatFit, depth = FIT.usualDepthM } = opening;
  const y = opening.y + offset * h;
  const usual = [x - (FIT.level * w) / 2, x + (FIT.level * w) / 2];
  const chord = poly ? polygonSpan(poly, y, slatFit ? FIT.insetM : 0) : usual;
  if (!chord) return null;
  const [left, right] = slatFit ? chord : [Math.max(chord[0], usual[0]), Math.min(chord[1], usual[1])];
  if (right - left < FIT.shortestM || faceHit(build, !opening.rear, (left + right) / 2, y) === null) return null;
  const edge = SLAT.depthM / 2 + (slatFit ? -FIT.sunkShare * depth : SLAT.levelProudM);
  // It runs back to the floor of the recess, or it would hang in the opening.
  const reach = edge + (opening.rear ? SLAT.finDepthM : depth);
  const at = [(left + right) / 2, y, edge - reach / 2] as const;
  return addFacePiece(build, face, CAR_MATS[FINISHES[opening.slat ?? 'dark']], [right - left, SLAT.thickM, reach], at);
}

export function* addGrilleSlats(build: BuildContext): Generator<void, void> {
  for (const opening of build.entry.slats) {
    const face = faceOf(build, !opening.rear);
    for (let k = 0; k < opening.slats; k++) {
      const slat = (opening.vertical ? uprightSlat : levelSlat)(build, face, opening, (k + 0.5) / opening.slats - 0.5);
      if (slat) nearOnly(slat);
      if (slat && opening.mirror) onBothSides(slat);
    }
    yield;
  }
}
