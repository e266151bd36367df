/**
 * Puts the pole camera on built cars, swings it in the wind, and takes it off again. A car is measured once; what is
 * known of it goes with its group.
 */
import { BufferGeometry, Euler, Float32BufferAttribute, Group, Mesh, Quaternion } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { clamp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { gapcamTheme, parseGapcam } from '@/cars/look/accessoryCodes';
import { addPmat } from '@/render/surfaces/pmatMaterial';
import { switchOn } from '@/shell/launch/launchSwitches';
import { type BodyHeightMap, bodyHeightMapSteps } from './bodyHeightMap';
import { GapcamInst, type GapcamParts, loadParts } from './gapcamModel';
import { fitGapcamMount } from './gapcamMount';
import { gapcamMaterial, gapcamThemeMaterial } from './gapcamThemes';

const modelUrl = (): string => new URL('./gapcam.glb', import.meta.url).href;

/** A spring that the wind pushes and the road shakes. Angles in radians, reached at `fullSpeed`. */
const SWING = {
  fullSpeed: 70,
  stiffness: 340,
  damping: 9,
  longestStep: 1 / 30,
  sink: -0.045,
  lean: -0.05,
  shakePitch: 0.006,
  shakeRoll: 0.005,
} as const;
const SPECK_M = 0.01;

class GapcamFit {
  inst: GapcamInst | null = null;
  map: BodyHeightMap | null = null;
}

const fits = new WeakMap<Group, GapcamFit>();
let parts: GapcamParts | null = null;

export async function loadGapcamParts(): Promise<void> {
  parts ??= await loadParts(modelUrl());
}

function fitOf({ group }: BuiltCar): GapcamFit {
  const fit = fits.get(group) ?? new GapcamFit();
  fits.set(group, fit);
  return fit;
}

/** Ahead of a fit, for a car that is built while others are driving. */
export function* measureForGapcam(car: BuiltCar): Generator<void, void> {
  fitOf(car).map ??= yield* bodyHeightMapSteps(car);
}

function removeGapcam(fit: GapcamFit): void {
  if (!fit.inst) return;
  const { root, base, boomNear, boomFar } = fit.inst;
  root.removeFromParent();
  for (const { geometry } of [base, boomNear, boomFar]) geometry.dispose();
  fit.inst = null;
}

/** Keeps the car's pole in line with the codes, and costs nothing while they stay the same. */
export function fitGapcam(car: BuiltCar, code: string | null, theme: string | null): GapcamInst | null {
  const fit = fitOf(car);
  const { inst } = fit;
  if (inst && inst.code === code && inst.tema === (theme ?? '')) return inst;
  const config = parseGapcam(code);
  if (!config || !code || !parts) {
    removeGapcam(fit);
    return null;
  }
  const tema = gapcamTheme(theme)?.code ?? '';
  if (inst?.code === code && inst.tema === tema) return inst;

  removeGapcam(fit);
  fit.map ??= runSync(bodyHeightMapSteps(car));
  fit.inst = new GapcamInst(parts, fitGapcamMount(fit.map, config), code, tema);
  car.group.add(fit.inst.root);
  return fit.inst;
}

export function gapcamOf(car: BuiltCar | null): GapcamInst | null {
  return (car && fits.get(car.group)?.inst) ?? null;
}

/** For another build of the same look: it need not be measured, unless it has been. */
export function shareGapcamMap(from: BuiltCar, to: BuiltCar): void {
  const known = fits.get(from.group)?.map;
  if (known) fitOf(to).map ??= known;
}

export function setGapcamLod(inst: GapcamInst, lod: GapcamInst['lod']): void {
  if (inst.lod === lod) return;
  inst.lod = lod;
  inst.root.visible = lod < 2;
  inst.base.visible = inst.boomNear.visible = lod === 0;
  inst.boomFar.visible = lod === 1;
}

const angles = new Euler();
const turn = new Quaternion();

/** `calm`, for players who ask for less motion, leaves the sinking with speed and stops the rest. */
export function swingGapcam(inst: GapcamInst, dt: number, speed: number, steer: number, calm: boolean): void {
  if (!(dt > 0)) return;
  const { sw, boom, rest } = inst;
  if (!Number.isFinite(sw.t + sw.p + sw.r + sw.vp + sw.vr)) sw.t = sw.p = sw.r = sw.vp = sw.vr = 0;
  const wind = Number.isFinite(speed) ? clamp(speed / SWING.fullSpeed, 0, 1) : 0;
  sw.t += dt;
  const { t } = sw;
  let pitch = SWING.sink * wind * wind;
  let roll = 0;
  if (!calm) {
    pitch += SWING.shakePitch * wind * (0.6 * Math.sin(17.3 * t) + 0.4 * Math.sin(29.1 * t + 1.7));
    roll = SWING.shakeRoll * wind * (0.6 * Math.sin(13.7 * t + 0.4) + 0.4 * Math.sin(23.9 * t));
    if (Number.isFinite(steer)) roll += SWING.lean * wind * steer;
  }
  const step = Math.min(dt, SWING.longestStep);
  sw.vp += ((pitch - sw.p) * SWING.stiffness - sw.vp * SWING.damping) * step;
  sw.vr += ((roll - sw.r) * SWING.stiffness - sw.vr * SWING.damping) * step;
  sw.p += sw.vp * step;
  sw.r += sw.vr * step;
  boom.quaternion.copy(rest).multiply(turn.setFromEuler(angles.set(sw.p, 0, sw.r)));
}

/** A speck of each surface, for compiling their programs. */
export function gapcamWarmMeshes(): Group {
  const corners = [0, 0, 0, SPECK_M, 0, 0, 0, SPECK_M, 0];
  const speck = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(corners, 3))
    .setAttribute('color', new Float32BufferAttribute(new Array(corners.length).fill(0), 3));
  addPmat(speck);
  const materials = [gapcamMaterial(), ...(switchOn('perso2') ? [gapcamThemeMaterial('s')] : [])];
  return new Group().add(...materials.map((material) => new Mesh(speck, material)));
}
