/** One helicopter whole: its flight, its model and its searchlight, and how it sounds from where the camera is. */
import { type Camera, Quaternion, Vector3 } from 'three';
import { clamp, damp, lerp } from '@/base/maths';
import { a11yState } from '@/shell/a11y/a11yState';
import type { HeliSound } from '@/sound/world/worldVoices';
import { aimInMenu, aimInRace, BeamAim, type BeamScene, flicker, resetAim } from './beamAim';
import type { HeliAirspace } from './HeliAirspace';
import { HeliFlight, leaveFlight, updateFlight } from './HeliFlight';
import { HeliSearchlight } from './HeliSearchlight';
import { buildHeliModel, type HeliModel, spinRotors } from './heliModel';

const DISTANCE = { detailM: 170, flyByM: 22, radialEase: 6, goneM: 320 } as const;
const LAMP = { onRate: 1.2, offRate: 1.6, out: 0.01, tunnelCut: 1.6, inMenu: 0.8, fade: 1.3, fadeM: 380 } as const;
const SOUND = {
  level: 0.5,
  halfAtM: 24,
  falloff: 1.55,
  pan: { gain: 1.15, most: 0.92, nearestM: 7 },
  cutoff: { leastHz: 420, moreHz: 8200, fadesOverM: 75, behind: 0.6 },
  doppler: { soundSpeed: 343, slowest: 200 },
  slap: { most: 0.9, withinM: 50 },
} as const;

export interface HeliScene extends BeamScene {
  readonly rig: { readonly camera: Camera };
}

export class HeliUnit {
  readonly flight: HeliFlight;
  readonly model: HeliModel;
  readonly light: HeliSearchlight;
  readonly beam = new BeamAim();
  /** The lamp's switch, and its brightness easing after it. */
  lightOn = false;
  lightK = 0;
  readonly lamp = new Vector3();
  /** Where along the road its car is. The flight and the beam are measured from there. */
  carZ = 0;

  /** To the camera, in this tick and the one before; infinite until measured. */
  dist = Number.POSITIVE_INFINITY;
  distPrev = Number.POSITIVE_INFINITY;
  /** How fast that distance grows, smoothed. */
  vr = 0;
  /** In the one tick after its nearest point, how close a fly-by was: 0 to 1. */
  closest = 0;

  /** `beamHalfAngle` is that of the searchlight, in radians. */
  constructor(
    space: HeliAirspace,
    readonly lite: boolean,
    beamHalfAngle?: number,
  ) {
    this.flight = new HeliFlight(space);
    this.model = buildHeliModel(lite);
    this.light = new HeliSearchlight(lite, beamHalfAngle);
    hideUnit(this);
  }
}

export function hideUnit({ model, light }: HeliUnit): void {
  model.root.visible = light.group.visible = false;
}

/** Call it once the flight is spawned. */
export function showUnit(unit: HeliUnit): void {
  resetAim(unit.beam, unit.flight);
  unit.model.root.visible = unit.lightOn = true;
  unit.lightK = unit.vr = unit.closest = 0;
  unit.dist = unit.distPrev = Number.POSITIVE_INFINITY;
}

export function sendUnitAway(unit: HeliUnit): void {
  unit.lightOn = false;
  leaveFlight(unit.flight);
}

export function isUnitGone({ lightOn, lightK, flight, dist }: HeliUnit): boolean {
  return !lightOn && (flight.done || (lightK < LAMP.out && dist > DISTANCE.goneM));
}

const aim = new Vector3();

/** `tunnel` is how far the car is inside one, 0 to 1. */
export function updateUnit(unit: HeliUnit, dt: number, time: number, scene: HeliScene, tunnel: number): void {
  const { flight, beam } = unit;
  const { camera } = scene.rig;
  updateFlight(flight, dt, scene.player, time);
  placeModel(unit, dt);
  measureDistance(unit, dt, camera);
  (flight.menu ? aimInMenu : aimInRace)(beam, flight, scene, dt, time);

  unit.lightK = lerp(unit.lightK, Number(unit.lightOn), Math.min(1, (unit.lightOn ? LAMP.onRate : LAMP.offRate) * dt));
  const intensity = unit.lightK * lampFactor(unit, dt) * Math.max(0, 1 - LAMP.tunnelCut * tunnel);
  aim.copy(beam.aim).z += unit.carZ;
  unit.light.update(unit.lamp, aim, intensity, camera, clamp(LAMP.fade - unit.dist / LAMP.fadeM, 0, 1));
}

function lampFactor({ flight, beam }: HeliUnit, dt: number): number {
  if (flight.menu) return LAMP.inMenu;
  return flight.simple || a11yState.photo || flight.mode === 'inbound' ? 1 : flicker(beam, flight.rng, dt);
}

function placeModel({ flight, model, lamp, carZ }: HeliUnit, dt: number): void {
  const { root, body } = model;
  root.position.copy(flight.p).z += carZ;
  root.rotation.y = flight.yaw;
  body.rotation.set(flight.pitch, 0, flight.roll);
  spinRotors(model, dt);
  lamp.copy(model.lampAt).applyQuaternion(body.quaternion).applyQuaternion(root.quaternion).add(root.position);
}

function measureDistance(unit: HeliUnit, dt: number, camera: Camera): void {
  const { dist: last, distPrev: before } = unit;
  const now = unit.model.root.position.distanceTo(camera.position);
  if (dt > 0 && Number.isFinite(last)) unit.vr = damp(unit.vr, (now - last) / dt, DISTANCE.radialEase, dt);
  unit.closest = last < before && last < now ? Math.max(0, 1 - last / DISTANCE.flyByM) : 0;
  unit.distPrev = last;
  unit.dist = now;
  unit.model.detail.visible = now < DISTANCE.detailM;
}

const heard = new Vector3();
const toCameraSpace = new Quaternion();
const sound: HeliSound = { level: 0, pan: 0, cutoffHz: 0, rate: 1, slap: 0, low: false };

/** The answer is reused by the next call. */
export function unitSound({ flight, model, dist, vr, lite }: HeliUnit, camera: Camera, level: number): HeliSound {
  const { pan, cutoff, doppler, slap } = SOUND;
  heard
    .subVectors(model.root.position, camera.position)
    .applyQuaternion(toCameraSpace.copy(camera.quaternion).invert());
  const aside = heard.x / Math.max(pan.nearestM, Math.hypot(heard.x, heard.z));
  sound.level = (level * SOUND.level) / (1 + (dist / SOUND.halfAtM) ** SOUND.falloff);
  sound.pan = clamp(aside * pan.gain, -pan.most, pan.most);
  sound.cutoffHz = cutoff.leastHz + cutoff.moreHz * Math.exp(-dist / cutoff.fadesOverM);
  if (heard.z > 0) sound.cutoffHz *= cutoff.behind;
  sound.rate = doppler.soundSpeed / Math.max(doppler.slowest, doppler.soundSpeed + vr);
  sound.slap = slap.most * Math.max(0, 1 - dist / slap.withinM) ** 2;
  sound.low = lite || flight.simple;
  return sound;
}
