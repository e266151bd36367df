/** Hangs a tow strap on any built car and swings it. A car is measured once; what is known of it goes with its group. */
import { type Group, Mesh } from 'three';
import { clamp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { parseTow, type Tow } from '@/cars/look/accessoryCodes';
import { findTowMount, type TowMount } from './towFit';
import { colorTowStrap, makeTowMaterial, TOW_PATTERN, towUniforms } from './towMaterial';
import { buildTowGeometry } from './towMesh';
import { probeTowCar, type TowProbe } from './towProbe';

const ENDS = { f: [-1], r: [1], a: [-1, 1] } as const;
const SIDES = { l: [-1], r: [1], b: [-1, 1] } as const;
/** Angles in radians, reached at `fullSpeed`. */
const WIND = { fullSpeed: 75, followRate: 4, lift: 1.05, roll: -0.32, restFlutter: 0.035, flutter: 0.13 } as const;
const CLOCK = { atRest: 0.6, inWind: 1.6, wrapSeconds: 1000 } as const;
const HUE = { cycleSeconds: 4, lightness: 0.55 } as const;

export class TowStrap {
  readonly u = towUniforms();
  readonly mat = makeTowMaterial(this.u);
  readonly mesh: Mesh;
  /** The colour cycles. */
  rgb = false;

  constructor(mounts: readonly TowMount[], lite: boolean) {
    this.mesh = Object.assign(new Mesh(buildTowGeometry(mounts, lite), this.mat), { name: 'towstrap' });
    // A car is disposed by its geometries.
    this.mesh.geometry.addEventListener('dispose', () => this.mat.dispose());
  }
}

class TowFit {
  /** Undefined until the car has been measured. */
  probe: TowProbe | null | undefined;
  /** By "end,side". */
  ends = new Map<string, TowMount | null>();
  inst: TowStrap | null = null;
  /** What was last asked for, also where the car had no place for it. */
  ts: string | null = null;
  lite = false;
}

const fits = new WeakMap<Group, TowFit>();
let builds = 0;

function fitOf({ group }: BuiltCar): TowFit {
  const fit = fits.get(group) ?? new TowFit();
  fits.set(group, fit);
  return fit;
}

/** The corners that have a place for a strap. */
export function towMounts(car: BuiltCar, { where, side }: Tow): TowMount[] {
  const fit = fitOf(car);
  if (fit.probe === undefined) fit.probe = probeTowCar(car);
  const { probe, ends } = fit;
  return ENDS[where].flatMap((end) =>
    SIDES[side].flatMap((hand) => {
      const corner = `${end},${hand}`;
      if (probe && !ends.has(corner)) ends.set(corner, findTowMount(probe, car.pipes, end, hand));
      return ends.get(corner) ?? [];
    }),
  );
}

function hangStrap(car: BuiltCar, tow: Tow, lite: boolean): TowStrap | null {
  const mounts = towMounts(car, tow);
  if (mounts.length === 0) return null;
  const strap = new TowStrap(mounts, lite);
  car.group.add(strap.mesh);
  builds++;
  return strap;
}

function disposeTowStrap({ mesh }: TowStrap): void {
  mesh.removeFromParent().geometry.dispose();
}

/** Keeps the car's strap in line with the code, and costs nothing while that stays the same. */
export function ensureTowStrap(car: BuiltCar, code: string | null, lite: boolean): TowStrap | null {
  const fit = fitOf(car);
  if (fit.ts === code && fit.lite === lite) return fit.inst;
  const [worn, tow] = [parseTow(fit.ts), parseTow(code)];
  if (worn?.where !== tow?.where || worn?.side !== tow?.side || fit.lite !== lite) {
    if (fit.inst) disposeTowStrap(fit.inst);
    fit.inst = tow && hangStrap(car, tow, lite);
  }
  if (fit.inst && tow) fit.inst.rgb = colorTowStrap(fit.inst.mat, fit.inst.u, tow.color);
  fit.ts = code;
  fit.lite = lite;
  return fit.inst;
}

export function hasTowStrap({ group }: BuiltCar): boolean {
  return Boolean(fits.get(group)?.inst);
}

/** For another build of the same look: it need not be measured, unless it has been. */
export function shareTowFit(from: BuiltCar, to: BuiltCar): void {
  const [known, fit] = [fitOf(from), fitOf(to)];
  if (known.ends.size === 0 || fit.ends.size > 0) return;
  fit.probe = known.probe;
  fit.ends = known.ends;
}

export function showTowStrap({ mesh }: TowStrap, visible: boolean): void {
  mesh.visible = visible;
}

/** How many straps have been built since the start: a picture of a car is out of date when this has changed. */
export function towBuildCount(): number {
  return builds;
}

/** `calm`, for players who ask for less motion, leaves the lift with speed and stops the rest. */
export function animateTowStrap(
  { u, mat, rgb }: TowStrap,
  dt: number,
  speed: number,
  steer: number,
  calm: boolean,
): void {
  if (!(dt > 0)) return;
  const wind = Number.isFinite(speed) ? clamp(speed / WIND.fullSpeed, 0, 1) : 0;
  const roll = calm || !Number.isFinite(steer) ? 0 : WIND.roll * steer * wind;
  const flutter = calm ? 0 : WIND.restFlutter + WIND.flutter * wind;
  const follow = 1 - Math.exp(-WIND.followRate * dt);
  const sway = u.uTowSway.value;
  sway.x += (WIND.lift * wind * wind - sway.x) * follow;
  sway.y += (roll - sway.y) * follow;
  sway.z += (flutter - sway.z) * follow;
  u.uTowClock.value = (u.uTowClock.value + dt * (CLOCK.atRest + CLOCK.inWind * wind)) % CLOCK.wrapSeconds;
  if (!rgb && u.uTowTheme.value === 0) return;

  const seconds = performance.now() / 1000;
  TOW_PATTERN.uTowTime.value = seconds % CLOCK.wrapSeconds;
  TOW_PATTERN.uTowCalm.value = calm ? 1 : 0;
  if (rgb) mat.emissive.copy(mat.color.setHSL((seconds / HUE.cycleSeconds) % 1, 1, HUE.lightness));
}
