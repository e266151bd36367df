/**
 * The camera on a watched car: two fixed views, and a film that cuts by itself. Poses are laid out on a straight road,
 * in metres of the track frame (behind the car is +z); `specView` puts them onto the real one.
 */
import { MathUtils, type Vector3 } from 'three';
import { clamp, damp, lerp, randPick, randRange, smoothstep } from '@/base/maths';
import { canFisheye, gapcam } from '@/cockpit/gapcam/gapcamLoader';
import type { GapcamInst } from '@/cockpit/gapcam/gapcamModel';
import type { Game } from '@/core/Game';
import { cineClear } from '@/lobby/scenes/cameraClearance';
import { WHEEL } from '@/lobby/scenes/shotPoses';
import { bendWithRoad } from '@/render/bend/worldBend';
import type { RemoteCar } from '../cars/RemoteCar';
import { findRemote } from '../cars/remoteStates';
import type { CinemaShot, SpecCamera, SpectateState } from './SpectateState';

const CAMERAS: readonly SpecCamera[] = ['tras', 'frente', 'auto'];

const REAR = {
  wide: { y: 4, behindM: 11, fov: 56 },
  portrait: { y: 5.6, behindM: 13.5, fov: 66 },
  look: { y: 1.1, aheadM: 14 },
} as const;
const FRONT = { y: 2.6, aheadM: 13, lookY: 1, fov: 52, portraitFov: 62 } as const;
const FIXED = { portraitBelow: 1, posRate: 2.4, lookRate: 4 } as const;

/** The pole's camera sees its own head from so near. */
const POLE_NEAR_M = 0.06;

const CAR_MIDDLE_Y = 0.75;
const FILM = { portraitBelow: 0.8, lookRate: 9, fovRate: 5, portraitWidens: 1.12 } as const;
const ORBIT = { rate: 0.55, radiusM: 6, mostX: 7.6, y: 1.5, fov: 48 } as const;
const FLYBY = { x: 6.6, y: 1.05, leastAheadM: 90, aheadS: 2.6, passedM: 18, sizeM: 5.5, fov: [22, 55] } as const;

/** Writes the pose that it wants into the record, and answers the field of view. */
type Pose = (cine: CinemaShot, car: RemoteCar, portrait: boolean, dt: number) => number;

function rear({ pos, look }: CinemaShot, { group }: RemoteCar, portrait: boolean): number {
  const { x, z } = group.position;
  const { y, behindM, fov } = portrait ? REAR.portrait : REAR.wide;
  pos.set(x, y, z + behindM);
  look.set(x, REAR.look.y, z - REAR.look.aheadM);
  return fov;
}

function front({ pos, look }: CinemaShot, { group }: RemoteCar, portrait: boolean): number {
  const { x, z } = group.position;
  pos.set(x, FRONT.y, z - FRONT.aheadM);
  look.set(x, FRONT.lookY, z);
  return portrait ? FRONT.portraitFov : FRONT.fov;
}

/** Slides forward along the car, and late in the shot turns from one wheel to the other. */
function wheel({ pos, look, side, age }: CinemaShot, { group }: RemoteCar, portrait: boolean): number {
  const { x, z } = group.position;
  const { asideM, y, fov } = portrait ? WHEEL.portrait : WHEEL.wide;
  const { slide, hub } = WHEEL;
  const progress = Math.min(1, age / slide.lasts);
  pos.set(x + side * asideM, y, z + lerp(slide.fromZ, slide.toZ, progress));
  const turned = smoothstep(slide.turnsFrom, slide.turnsTo, progress);
  look.set(x + side * hub.asideM, hub.y, z + lerp(hub.z, -hub.z, turned));
  return fov;
}

function orbit(cine: CinemaShot, { group }: RemoteCar, _portrait: boolean, dt: number): number {
  const { x, z } = group.position;
  cine.orbitA += ORBIT.rate * dt * cine.side;
  const aside = clamp(x + ORBIT.radiusM * Math.sin(cine.orbitA), -ORBIT.mostX, ORBIT.mostX);
  cine.pos.set(aside, ORBIT.y, z + ORBIT.radiusM * Math.cos(cine.orbitA));
  cine.look.set(x, CAR_MIDDLE_Y, z);
  return ORBIT.fov;
}

/** The one camera that stands on the ground. */
function flyby(cine: CinemaShot, { group, showV }: RemoteCar, _portrait: boolean, dt: number): number {
  const { pos, look } = cine;
  cine.flyZ += showV * dt;
  pos.set(cine.flyX, FLYBY.y, cine.flyZ);
  look.set(group.position.x, CAR_MIDDLE_Y, group.position.z);
  const degrees = 2 * Math.atan(FLYBY.sizeM / Math.max(1, pos.distanceTo(look))) * MathUtils.RAD2DEG;
  return clamp(degrees, FLYBY.fov[0], FLYBY.fov[1]);
}

const SHOTS: readonly { lasts: number; pose: Pose }[] = [
  { lasts: 4.5, pose: rear },
  { lasts: 5, pose: orbit },
  { lasts: WHEEL.slide.lasts, pose: wheel },
  { lasts: 4, pose: front },
  { lasts: 6, pose: flyby },
  { lasts: 5, pose: orbit },
];

/** The pole on the watched car, while that still drives. */
function specGapInst({ remotes }: Game): GapcamInst | null {
  const car = findRemote(remotes, remotes.watchId);
  return car?.st === 'run' ? (gapcam.module?.gapcamOf(car.model) ?? null) : null;
}

/** From the camera button. A car with a pole camera adds its own at the end of the round. */
export function nextSpecCamera(game: Game): void {
  const { spectate, online } = game;
  const cameras: SpecCamera[] = [...CAMERAS];
  if (game.ckGate) cameras.push('carona');
  if (online.match?.qn) cameras.push('pit');
  const next = cameras[(cameras.indexOf(spectate.specCam) + 1) % cameras.length];
  spectate.specCam = next === 'tras' && spectate.specCam !== 'gap' && specGapInst(game) ? 'gap' : next;
  spectate.specCine.shot = -1;
  if (spectate.specCam === 'carona' && !game.cockpit) game.ckGate?.load().catch(() => {});
}

function specCamera(game: Game, dt: number, car: RemoteCar): void {
  const { spectate, rig } = game;
  const onPole = spectate.specCam === 'gap' && specGapInst(game) !== null;
  // A car that has lost its pole is seen from behind at once.
  if (onPole !== spectate.specGapNow) spectate.specCamOn = false;
  spectate.specGapNow = onPole;
  spectate.out.near = onPole ? POLE_NEAR_M : undefined;
  if (spectate.specCam === 'auto') playFilm(spectate, rig.camera.aspect, dt, car);
  else holdView(spectate, rig.camera.aspect, dt, car);
  spectate.specCamOn = true;
}

export function releaseSpecCamera({ spectate, rig }: Game): void {
  spectate.specCine.shot = -1;
  spectate.specGapNow = false;
  if (!spectate.specCamOn) return;
  spectate.specCamOn = false;
  rig.override = null;
}

/**
 * One step of the camera, before the rig moves. By now the step's bend is sampled, and the watched car stands where it is
 * drawn: it may have been far up the road before. Whoever sits in it, or in the meet's pit, sees it from there.
 */
export function specView(game: Game): void {
  const { spectate, remotes, rig, state, tick, qnGlue } = game;
  const { specPos, specLook, out } = spectate;
  if (state !== 'spectating' || spectate.specInsideNow || qnGlue.pinned) return;
  const car = findRemote(remotes, remotes.watchId);
  if (car) specCamera(game, tick.dt, car);
  if (!spectate.specCamOn) return;
  // To look back, the rig needs no help.
  rig.override = rig.lookBack ? null : out;
  if (spectate.specGapNow) lookFromPole(game);
  out.pos.copy(specPos);
  if (!spectate.specGapNow) cineClear(game, out.pos);
  bendWithRoad(out.pos);
  bendWithRoad(out.look.copy(specLook));
}

function lookFromPole(game: Game): void {
  const { rig, spectate } = game;
  const { specGapPose, specPos, specLook, out } = spectate;
  const pole = specGapInst(game);
  if (!pole) return;
  gapcam.module?.gapcamPose(pole, rig.camera.aspect, canFisheye(game), specGapPose);
  specPos.copy(specGapPose.pos);
  specLook.copy(specGapPose.look);
  out.fov = specGapPose.fov;
}

function holdView(spectate: SpectateState, aspect: number, dt: number, car: RemoteCar): void {
  const { specCine: cine, specPos, specLook, out } = spectate;
  const pose = spectate.specCam === 'frente' ? front : rear;
  const portrait = aspect < FIXED.portraitBelow;
  pose(cine, car, portrait);
  out.fov = portrait ? REAR.portrait.fov : REAR.wide.fov;
  ease(specPos, cine.pos, spectate.specCamOn ? FIXED.posRate : Infinity, dt);
  ease(specLook, cine.look, spectate.specCamOn ? FIXED.lookRate : Infinity, dt);
}

function playFilm(spectate: SpectateState, aspect: number, dt: number, car: RemoteCar): void {
  const { specCine: cine, specPos, specLook, out } = spectate;
  const portrait = aspect < FILM.portraitBelow;
  cine.t -= dt;
  cine.age += dt;
  const cuts = cine.shot < 0 || cine.t <= 0 || (SHOTS[cine.shot].pose === flyby && cine.flyZ > FLYBY.passedM);
  if (cuts) nextShot(cine, car);
  const snaps = cuts || !spectate.specCamOn;
  const fov = SHOTS[cine.shot].pose(cine, car, portrait, dt);
  specPos.copy(cine.pos);
  ease(specLook, cine.look, snaps ? Infinity : FILM.lookRate, dt);
  cine.fov = snaps ? fov : damp(cine.fov, fov, FILM.fovRate, dt);
  out.fov = cine.fov * (portrait ? FILM.portraitWidens : 1);
}

function nextShot(cine: CinemaShot, { showV }: RemoteCar): void {
  cine.shot = (cine.shot + 1) % SHOTS.length;
  cine.t = SHOTS[cine.shot].lasts;
  cine.age = 0;
  cine.side = randPick([-1, 1]);
  cine.orbitA = randRange(0, 2 * Math.PI);
  cine.flyZ = -Math.max(FLYBY.leastAheadM, showV * FLYBY.aheadS);
  cine.flyX = cine.side * FLYBY.x;
}

/** An endless rate jumps there, also in a step of no time. */
function ease(point: Vector3, target: Vector3, rate: number, dt: number): void {
  point.lerp(target, rate === Infinity ? 1 : 1 - Math.exp(-rate * dt));
}
