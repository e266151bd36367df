/** A car made in a millisecond, to stand in until the real one is built or to fill a car park: its outline, extruded. */
import { type BufferGeometry, CylinderGeometry, Group, type Material, Mesh } from 'three';
import { type CarSpec, type Point2, SPEC_DEFAULTS } from '@/cars/catalogue/CarSpec';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { PAINTS } from '@/cars/cosmetics/paints';
import { SIDE_DIRECTION } from '@/cars/fittings/engine/exhaustOutlets';
import { unitBox } from '@/cars/fittings/shapes/placing';
import { evenly, extrudeAcross, shapeOf } from '@/cars/fittings/shapes/solids';
import { BODY_BEVEL } from '@/cars/geometry/SideProfile';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { type CarLook, paintOf } from '@/cars/look/carLook';
import { CAR_MATS, plainPaintMat } from '@/cars/paint/carMaterials';
import { headMat, tailMat } from '@/cars/paint/lampMaterials';
import { specialPaintMat } from '@/cars/paint/specialPaints';
import { offsetAmount, wheelSpacer } from '@/cars/wheels/wheelFit';
import { LOW_STANCE_DROP_M } from './buildContext';
import type { BuiltCar, ExhaustOutlet } from './builtCar';
import { otherCarLod } from './carDetail';
import { buildCarriola } from './carriola/carriolaModel';
import { type CarMeasures, measureCar } from './plan/carMeasures';
import { wheelFitSpec } from './plan/wheelFitSpec';
import { absentLight, sharedMesh } from './sharedMesh';
import { neonOf } from './steps/carLights';

const OUTLINE = { toleranceM: 0.01, archSteps: 8, smallestArchM: 0.1 } as const;
/**
 * Shares of the car's width; `lampX` is measured from the centre line to the middle of a lamp.
 */
const WIDTH_SHARE = { body: 0.97, glass: 0.92, lampX: 0.3 } as const;
const WHEEL_SIDES = 14;
const PIPE_INSET_M = 0.1;
/** The outline's faces are those of a bevelled body, and this one has no bevel: the lamps come in by that much more. */
const LAMP = { depthM: 0.03, insetM: 0.01 + BODY_BEVEL } as const;
const LAMP_SIZES = { head: { widthShare: 0.2, heightM: 0.07 }, tail: { widthShare: 0.22, heightM: 0.06 } } as const;

/** Keeps the ends, and every point that stands further than `tolerance` off the line that would replace it. */
export function simplifyPolyline(points: readonly Point2[], tolerance: number): readonly Point2[] {
  if (points.length <= 3) return points;
  const kept = new Set([0, points.length - 1]);
  const spans = [[0, points.length - 1]];
  // The loop also visits spans pushed while it runs, which takes the place of recursion. It ends
  // because both halves of a split are shorter than the span they came from.
  for (const [first, last] of spans) {
    const [x, y] = points[first];
    const [dx, dy] = [points[last][0] - x, points[last][1] - y];
    // Starting from the tolerance means that `farthest` stays -1 unless some point exceeds it, and
    // the span is then left as one straight line.
    let [farthest, most] = [-1, tolerance];
    for (let i = first + 1; i < last; i++) {
      // The cross product divided by the chord's length is the distance from the chord: between
      // (0, 0) and (4, 0), the point (2, 0.03) gives 0.12 / 4 = 0.03 and is kept. The tiny divisor
      // avoids 0 / 0 when both ends coincide.
      const distance = Math.abs(dx * (points[i][1] - y) - dy * (points[i][0] - x)) / (Math.hypot(dx, dy) || 1e-9);
      if (distance > most) [farthest, most] = [i, distance];
    }
    if (farthest < 0) continue;
    kept.add(farthest);
    spans.push([first, farthest], [farthest, last]);
  }
  return points.filter((_, i) => kept.has(i));
}

/**
 * One closed loop: along the top from tail to nose, down to the clearance height, then back along
 * the underside through the front arch and the rear one. `upper` must run that way, and `arches`
 * front first, or the outline would cross itself.
 */
function bodyOutline({ clearance, wheelR }: CarSpec, { profile, arches }: CarMeasures): Point2[] {
  // In the order in which it was drawn: sorted along the car, a nose that tucks under would become a saw.
  const upper = simplifyPolyline(profile.upper, OUTLINE.toleranceM);
  // Stations fall along each arc, from the arch's front edge to its rear one: an axle at z = -1.3
  // with radius 0.4 goes from 1.7 to 0.9. The smallest radius matters where a low body has left
  // `r` tiny or negative.
  const cutOuts = arches.flatMap(({ z, r }): Point2[] => {
    const radius = Math.max(OUTLINE.smallestArchM, r);
    const arc = evenly(0, Math.PI, OUTLINE.archSteps).map(
      (angle): Point2 => [radius * Math.cos(angle) - z, wheelR + radius * Math.sin(angle)],
    );
    return [[radius - z, clearance], ...arc, [-radius - z, clearance]];
  });
  return [...upper, [upper[upper.length - 1][0], clearance], ...cutOuts, [upper[0][0], clearance]];
}

/**
 * Stations become z by changing sign, which puts the nose at negative z as in a full build.
 */
function extruded(outline: readonly Point2[], width: number): BufferGeometry {
  return extrudeAcross(shapeOf(outline.map(([station, y]) => [-station, y])), width);
}

function addLamps(body: Group, spec: CarSpec, { profile }: CarMeasures, end: 'head' | 'tail', lit: Material): Mesh[] {
  const front = end === 'head';
  const y = spec[end].at(0)?.y ?? (front ? SPEC_DEFAULTS.headLineY : SPEC_DEFAULTS.tailLineY);
  // Inwards is towards positive z at the nose and towards negative z at the tail, hence the
  // opposite signs.
  const z = front ? profile.frontZ(y) + LAMP.insetM : profile.rearZ(y) - LAMP.insetM;
  return [-1, 1].map((side) => {
    const lamp = sharedMesh(unitBox(), lit, end, body);
    // The size goes on the mesh, since the unit box is shared and resizing its geometry would
    // change every other user. On a car 1.8 wide, a head lamp is 0.36 wide and centred 0.54 from
    // the middle.
    lamp.scale.set(LAMP_SIZES[end].widthShare * spec.width, LAMP_SIZES[end].heightM, LAMP.depthM);
    lamp.position.set(side * WIDTH_SHARE.lampX * spec.width, y, z);
    return lamp;
  });
}

function addWheels(root: Group, { wheelR }: CarSpec, { arches, tireWidth }: CarMeasures, wheelX: number): Group[] {
  // A cylinder stands along y, so it is turned to lie along the axle. Its radius and width are
  // both 1, which lets the scale below be read directly as tyre width and wheel radius.
  const shape = sharedPiece('standInWheel', () => new CylinderGeometry(1, 1, 1, WHEEL_SIDES).rotateZ(Math.PI / 2));
  return arches.flatMap(({ z }) =>
    [-1, 1].map((side) => {
      const wheel = new Group();
      // Position goes on the group and scale on the mesh inside it, so whatever turns or moves the
      // wheel works on an unscaled object. The front pair comes first, and in each pair the
      // negative x side.
      wheel.position.set(side * wheelX, wheelR, z);
      sharedMesh(shape, CAR_MATS.darkLite, 'wheels', wheel).scale.set(tireWidth, wheelR, wheelR);
      root.add(wheel);
      return wheel;
    }),
  );
}

/**
 * Outlets are given in the root's space, so the body's drop is added to their height. A rear pipe
 * yields one outlet just inside the tail; a side pipe yields a mirrored pair with a direction, and
 * its `x` is a station, hence z = -x.
 */
function outletsOf({ pipes, width }: CarSpec, { profile }: CarMeasures, bodyY: number): ExhaustOutlet[] {
  const [out, up, back] = SIDE_DIRECTION;
  return pipes.flatMap(({ x, y, r, side }): ExhaustOutlet[] => {
    if (!side) return [{ x, y: y + bodyY, z: profile.rearZ(y) - PIPE_INSET_M, r }];
    const flankX = width / 2 - PIPE_INSET_M;
    return [-1, 1].map((sign) => ({ x: sign * flankX, y: y + bodyY, z: -x, r, dir: [sign * out, up, back] }));
  });
}

export function buildStandInModel(look: CarLook): BuiltCar {
  if (isCarriola(look.model)) return buildCarriola(look, otherCarLod());
  // The same lifted record as in a full build, so that outline, arches and lamps follow the same
  // body.
  const spec = wheelFitSpec(CAR_SPECS[look.model]);
  const measures = measureCar(spec);
  const paintId = paintOf(look, spec.fixedPaint);
  const paint = specialPaintMat(paintId) ?? plainPaintMat(colorEntry(PAINTS, paintId).hex);
  const hull = new Mesh(extruded(bodyOutline(spec, measures), WIDTH_SHARE.body * spec.width), paint);
  const cabinWidth = WIDTH_SHARE.glass * spec.width * spec.cabinWidth;
  const body = new Group().add(hull, new Mesh(extruded(spec.cabin, cabinWidth), CAR_MATS.glassLite));
  // Only the body sinks, and the lamps and glow hung on it go along; the wheels belong to the root
  // and stay on the road.
  body.position.y = look.stance === 'low' ? -LOW_STANCE_DROP_M : 0;
  const root = new Group().add(body);
  // The limit is worked out from the stock track, before any offset, and `now` is then added to
  // that track to place the wheels.
  const max = wheelSpacer(spec.width, measures.halfTrack, measures.tireWidth);
  const now = offsetAmount(look.offset, max);
  return {
    group: root,
    paintMeshes: [hull],
    headLights: addLamps(body, spec, measures, 'head', headMat),
    tailLights: addLamps(body, spec, measures, 'tail', tailMat),
    glow: absentLight('glow', body),
    reflection: absentLight('reflection', root),
    wheels: addWheels(root, spec, measures, measures.halfTrack + now),
    wheelR: spec.wheelR,
    pipes: outletsOf(spec, measures, body.position.y),
    length: spec.length,
    width: spec.width,
    spacer: { now, max, calipers: null },
    ...neonOf(look.neon),
  };
}
