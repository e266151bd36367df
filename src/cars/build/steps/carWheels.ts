/** Puts a car on the wheels that its look asks for: rims and tyres, spacers, camber and calipers. */
import { Group, MathUtils, Object3D } from 'three';
import type { BuildContext } from '@/cars/build/buildContext';
import { type CarSpec, SPEC_DEFAULTS } from '@/cars/catalogue/CarSpec';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { CALIPER_COLORS, WHEEL_COLORS } from '@/cars/cosmetics/wheels';
import { mergeGroupByMaterial } from '@/cars/geometry/mergeGroup';
import { camberInset, effectiveCamber, offsetAmount, wheelSpacer } from '@/cars/wheels/wheelFit';
import type { WheelOptions } from '@/cars/wheels/wheelOptions';
import { wheelSetFor, wheelTierOptions } from '@/cars/wheels/wheelPieces';

/**
 * Added on each side, so a low stance widens the whole track by 5 cm.
 */
const LOW_STANCE_TRACK_M = 0.025;
const AFTERMARKET_SPOKES = { multi: 6, other: 5 } as const;

/**
 * A rim of the style that the car already wears keeps the factory's count, if the record states
 * one: 7 spokes stay 7. Without a stated count the same choice gives 6 for `multi` and 5 for
 * others, not the default.
 */
function spokesOf(spec: CarSpec, rim: string): number {
  if (rim === 'stock') return spec.spokes ?? SPEC_DEFAULTS.spokes;
  if (spec.spokes && rim === (spec.rim ?? SPEC_DEFAULTS.rim)) return spec.spokes;
  return rim === 'multi' ? AFTERMARKET_SPOKES.multi : AFTERMARKET_SPOKES.other;
}

function wheelOptionsOf({ spec, look, measures, tier, options }: BuildContext): WheelOptions {
  // Calipers are left out only if the look keeps them stock and the record says null. A chosen
  // colour builds them even there.
  const stockCalipers = look.caliperColor === 'stock';
  return {
    radius: spec.wheelR,
    width: measures.tireWidth,
    rimHex: colorEntry(WHEEL_COLORS, look.wheels).hex,
    spokes: spokesOf(spec, look.rim),
    tire: look.tire,
    caliper: !(stockCalipers && spec.caliperHex === null),
    caliperHex: stockCalipers ? spec.caliperHex : colorEntry(CALIPER_COLORS, look.caliperColor).hex,
    style: look.rim === 'stock' ? spec.rim : look.rim,
    rimSize: look.rimSize,
    ...wheelTierOptions(tier, options.density, options.far === undefined),
  };
}

/** Calipers stand still while the wheel turns, and face the middle of the car on both axles. */
function moveCaliper(handle: Group, calipers: Group, frontAxle: boolean): void {
  const { caliper } = handle.userData;
  if (!(caliper instanceof Object3D)) return;
  // `add` changes the parent but keeps the local transform, so the handle's position has to be
  // added by hand. Its camber is not carried over.
  caliper.position.add(handle.position);
  if (frontAxle) caliper.scale.z *= -1;
  calipers.add(caliper);
}

export function* addWheels(build: BuildContext): Generator<void, void> {
  const { spec, look, root, spacer, lowStance } = build;
  const { frontZ, rearZ, tireWidth, halfTrack } = build.measures;
  const track = halfTrack + (lowStance ? LOW_STANCE_TRACK_M : 0);
  // The limit comes from the track with the low stance already in it, the same one that places the
  // wheels below.
  spacer.max = wheelSpacer(spec.width, track, tireWidth);
  spacer.now = offsetAmount(look.offset, spacer.max);
  const camberDeg = effectiveCamber(look.cb, spec.wheelR, tireWidth, lowStance);
  const lift = camberInset(camberDeg, spec.wheelR, tireWidth);

  const wheelSet = yield* wheelSetFor(wheelOptionsOf(build));
  const calipers = new Group();
  for (const axleZ of [frontZ, rearZ]) {
    for (const side of [-1, 1]) {
      const handle = wheelSet.handle(side);
      // With a half-track of 0.75, a low stance and a spacer of 0.02, the wheels stand at x =
      // ±0.795. This must come before `moveCaliper`, which reads the position.
      handle.position.set(side * (track + spacer.now), spec.wheelR + lift, axleZ);
      if (camberDeg > 0) {
        // Steering outermost and spin innermost, so that the tilt does not turn with the wheel.
        handle.rotation.set(0, 0, side * MathUtils.degToRad(camberDeg), 'YZX');
        handle.userData.p2Up = lift;
      }
      moveCaliper(handle, calipers, axleZ === frontZ);
      // The order is front −x, front +x, rear −x, rear +x.
      build.wheels.push(handle);
    }
  }
  root.add(...build.wheels, wheelSet);
  wheelSet.finish();
  // Without calipers no empty group joins the car, and `spacer.calipers` is left untouched.
  if (calipers.children.length === 0) return;
  root.add(calipers);
  spacer.calipers = calipers;
  yield* mergeGroupByMaterial(calipers);
}
