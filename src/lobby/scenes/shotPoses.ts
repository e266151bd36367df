/**
 * Every shot of the film behind the menu: how long it lasts, how steady the hand is, and where the camera stands and
 * looks. Places are metres in the track frame, and fields of view are degrees.
 */
import { MathUtils, Vector3 } from 'three';
import { clamp, lerp, smoothstep } from '@/base/maths';
import { a11yState } from '@/shell/a11y/a11yState';
import type { CineState } from './CineState';
import { moveByHand } from './unsteadyHand';

/** What a shot has before it in this step. */
export class FilmSet {
  /** The middle of the car's body. */
  readonly car = new Vector3(0, 0.75, 0);
  speed = 0;
  readonly heli = new Vector3();
  portrait = false;
  dt = 0;
}

/** So many metres to each side of the subject stay in the picture, within these fields of view. */
interface Framing {
  readonly sizeM: number;
  readonly fov: readonly [least: number, most: number];
}

/** The car and the helicopter both stay in the picture, with this many degrees to spare. */
interface PairFraming {
  readonly margin: number;
  readonly fov: readonly [least: number, most: number];
}

/** High enough to see the pursuer over the roof and the wing. */
const LOOKBACK = { asideM: 0.95, y: 1.6, z: -3.6, lookY: 0.95, sizeM: 3.4, fov: [18, 58] } as const;
/** The camera slides forward along the car, and late in the shot turns from the rear wheel to the front one. */
export const WHEEL = {
  wide: { asideM: 3.6, y: 0.55, fov: 40 },
  portrait: { asideM: 7, y: 0.75, fov: 34 },
  slide: { fromZ: 1.8, toZ: -1.2, lasts: 3.6, turnsFrom: 0.55, turnsTo: 0.85 },
  hub: { asideM: 0.95, y: 0.34, z: 1.35 },
} as const;
const COP_POV = { asideM: 0.6, y: 3.4, behindM: 7.5, sizeM: 4.2, fov: [16, 52] } as const;
const ORBIT = {
  wide: { radiusM: 5.3, fov: 48 },
  portrait: { radiusM: 7.5, fov: 56 },
  rate: 0.55,
  mostX: 7.6,
  y: 1.35,
} as const;
const FLYBY = { x: 6.6, y: 1.05, sizeM: 5.5, fov: [22, 55] } as const;
/** Both stand on the far side of the car from the helicopter, and look this share of the way up to it. */
const HELI_UP = { backM: 4.6, asideM: 1.2, y: 0.42, lookShare: 0.5, margin: 16, fov: [50, 84] } as const;
const HELI_WIDE = { backM: 21, asideM: 3, y: 2.6, lookShare: 0.42, margin: 12, fov: [32, 72] } as const;
const HELI_PAIR = { mostX: 11, spread: 1.12 } as const;
const HELI_TRACK = { asideM: 3.4, y: 1, z: 2.2, fov: 52, portraitFov: 60 } as const;
/** From above, swinging from one side of the car to the other. */
const HELI_TOP = {
  wide: { y: 18.5, radiusM: 5.5, leadM: 3.2, fov: 48 },
  portrait: { y: 23, radiusM: 6.5, leadM: 4, fov: 54 },
  swing: { angle: 0.3, calmAngle: 0.12, lasts: 8.4, lookAsideM: 2.5 },
  /** The shares of the car's weaving that the camera and its aim follow. */
  follows: { pos: 0.7, look: 0.85 },
} as const;

function frameSubject(cine: CineState, { sizeM, fov }: Framing): void {
  const degrees = 2 * Math.atan(sizeM / Math.max(1, cine.tPos.distanceTo(cine.tLook))) * MathUtils.RAD2DEG;
  cine.tFov = clamp(degrees, fov[0], fov[1]);
}

const toCar = new Vector3();
const toHeli = new Vector3();

function framePair(cine: CineState, { car, heli }: FilmSet, { margin, fov }: PairFraming): void {
  const apart = toCar.subVectors(car, cine.tPos).angleTo(toHeli.subVectors(heli, cine.tPos)) * MathUtils.RAD2DEG;
  cine.tFov = clamp(apart * HELI_PAIR.spread + margin, fov[0], fov[1]);
}

function lookback(cine: CineState, { car }: FilmSet): void {
  if (!cine.copRef) return;
  cine.tPos.set(car.x + cine.side * LOOKBACK.asideM, LOOKBACK.y, LOOKBACK.z);
  cine.tLook.set(cine.copRef.x, LOOKBACK.lookY, cine.copRef.z);
  frameSubject(cine, LOOKBACK);
}

function wheel(cine: CineState, { car, portrait }: FilmSet): void {
  const { asideM, y, fov } = portrait ? WHEEL.portrait : WHEEL.wide;
  const { slide, hub } = WHEEL;
  const progress = Math.min(1, cine.shotAge / slide.lasts);
  // Upright, the whole car is in the picture, and the wheels with it.
  const lookZ = portrait ? 0 : lerp(hub.z, -hub.z, smoothstep(slide.turnsFrom, slide.turnsTo, progress));
  cine.tPos.set(car.x + cine.side * asideM, y, lerp(slide.fromZ, slide.toZ, progress));
  cine.tLook.set(car.x + cine.side * hub.asideM, hub.y, lookZ);
  cine.tFov = fov;
}

function copPov(cine: CineState, { car }: FilmSet): void {
  if (!cine.chaserRef) return;
  cine.tPos.set(cine.chaserRef.x + COP_POV.asideM, COP_POV.y, cine.chaserRef.z + COP_POV.behindM);
  cine.tLook.copy(car);
  frameSubject(cine, COP_POV);
}

function orbit(cine: CineState, { car, portrait, dt }: FilmSet): void {
  const { radiusM, fov } = portrait ? ORBIT.portrait : ORBIT.wide;
  cine.orbitA += dt * ORBIT.rate * cine.side;
  const x = clamp(car.x + radiusM * Math.sin(cine.orbitA), -ORBIT.mostX, ORBIT.mostX);
  cine.tPos.set(x, ORBIT.y, radiusM * Math.cos(cine.orbitA));
  cine.tLook.copy(car);
  cine.tFov = fov;
}

/** The one camera that stands on the ground. */
function flyby(cine: CineState, { car, speed, dt }: FilmSet): void {
  cine.flyZ += speed * dt;
  cine.tPos.set(cine.side * FLYBY.x, FLYBY.y, cine.flyZ);
  cine.tLook.copy(car);
  frameSubject(cine, FLYBY);
}

function acrossFromHeli(cine: CineState, set: FilmSet, shot: typeof HELI_UP | typeof HELI_WIDE): void {
  const { x: dx, z: dz } = cine.toHeli;
  const asideM = shot.asideM * cine.side;
  const x = clamp(set.car.x - shot.backM * dx - asideM * dz, -HELI_PAIR.mostX, HELI_PAIR.mostX);
  cine.tPos.set(x, shot.y, -shot.backM * dz + asideM * dx);
  cine.tLook.lerpVectors(set.car, set.heli, shot.lookShare);
  framePair(cine, set, shot);
}

function heliTrack(cine: CineState, { car, heli, portrait }: FilmSet): void {
  cine.tPos.set(car.x + cine.side * HELI_TRACK.asideM, HELI_TRACK.y, HELI_TRACK.z);
  cine.tLook.copy(heli);
  cine.tFov = portrait ? HELI_TRACK.portraitFov : HELI_TRACK.fov;
}

function heliTop(cine: CineState, { car, portrait }: FilmSet): void {
  const { y, radiusM, leadM, fov } = portrait ? HELI_TOP.portrait : HELI_TOP.wide;
  const { swing, follows } = HELI_TOP;
  const swung = lerp(swing.angle, -swing.angle, smoothstep(0, swing.lasts, cine.shotAge));
  const angle = cine.side * (a11yState.reduceMotion ? swing.calmAngle : swung);
  cine.tPos.set(follows.pos * car.x + radiusM * Math.sin(angle), y, radiusM * Math.cos(angle));
  cine.tLook.set(follows.look * car.x - swing.lookAsideM * Math.sin(angle), 0, -leadM * Math.cos(angle));
  cine.tFov = fov;
}

const heliUp = (cine: CineState, set: FilmSet) => acrossFromHeli(cine, set, HELI_UP);
const heliWide = (cine: CineState, set: FilmSet) => acrossFromHeli(cine, set, HELI_WIDE);

/** `ofCar`: the player's car is what the shot is about, from close by. */
// biome-ignore format: a table
export const SHOTS = {
  lookback:  { lasts: 4.2, hand: 0.35, ofCar: false, showsHeli: false, pose: lookback },
  wheel:     { lasts: 3.6, hand: 0,    ofCar: true,  showsHeli: false, pose: wheel },
  copPov:    { lasts: 4.6, hand: 0.5,  ofCar: false, showsHeli: false, pose: copPov },
  orbit:     { lasts: 5,   hand: 0.6,  ofCar: true,  showsHeli: false, pose: orbit },
  flyby:     { lasts: 4,   hand: 1,    ofCar: true,  showsHeli: false, pose: flyby },
  heliTop:   { lasts: 7,   hand: 0.5,  ofCar: false, showsHeli: false, pose: heliTop },
  heliUp:    { lasts: 5,   hand: 0.8,  ofCar: false, showsHeli: true,  pose: heliUp },
  heliWide:  { lasts: 5.2, hand: 1,    ofCar: false, showsHeli: true,  pose: heliWide },
  heliTrack: { lasts: 4.6, hand: 0.9,  ofCar: false, showsHeli: true,  pose: heliTrack },
} as const;

export type ShotKind = keyof typeof SHOTS;

/** The aim wavers too. */
export function holdByHand(cine: CineState, dt: number): void {
  cine.handT += dt;
  const { hand, handT: t, tPos, tLook } = cine;
  moveByHand(tPos, hand, t);
  tLook.x += hand * 0.12 * Math.sin(0.52 * t + 0.7);
  tLook.y += hand * 0.08 * Math.sin(0.71 * t + 1.9);
}
