/** The eight shots of the siege: how long each lasts, and where it has the camera stand. Angles are radians, lenses degrees. */
import { Vector3 } from 'three';
import { clamp, lerp } from '@/base/maths';
import { type FilmedCar, fitDistance, type Picture } from './siegeFraming';

/** A value at the start of the shot and at its end. */
type Change = readonly [from: number, to: number];

interface Orbit {
  /** From the car's nose, or from its tail, toward the shot's side. */
  readonly from: 'nose' | 'tail';
  readonly yaw: Change;
  readonly pitch: Change;
  readonly fov: number;
  /** Times the distance at which the car fits, within these metres. */
  readonly distance: Change;
  readonly reachM: readonly [least: number, most: number];
  readonly leastY: number;
  readonly mostY?: number;
}

interface Shot {
  readonly name: string;
  readonly lasts: number;
  /** How unsteady the hand on the camera is. */
  readonly hand: number;
  /** The side of the car that it favours. Every other cycle it is the other one. */
  readonly side: 1 | -1;
  /** The share of the free area that the car fills. */
  readonly fill: number;
  /** Null for the view from among the pumps. */
  readonly orbit: Orbit | null;
}

// biome-ignore format: a table
export const SHOTS: readonly Shot[] = [
  { name: 'frente',   lasts: 6,   hand: 0.3,  side: 1,  fill: 0.8,  orbit: { from: 'nose', yaw: [0.55, 0.55], pitch: [0.075, 0.075], fov: 34, distance: [1.1, 0.98],  reachM: [3, 15],   leastY: 0.55 } },
  { name: 'roda',     lasts: 4.5, hand: 0,    side: 1,  fill: 0.98, orbit: { from: 'nose', yaw: [0.9, 1.04],  pitch: [0.02, 0.02],   fov: 50, distance: [0.8, 0.75],  reachM: [2.2, 9],  leastY: 0.4, mostY: 0.4 } },
  { name: 'lateral',  lasts: 5.5, hand: 0.25, side: -1, fill: 0.9,  orbit: { from: 'nose', yaw: [1.08, 0.95], pitch: [0.03, 0.03],   fov: 38, distance: [1, 1],       reachM: [3, 12],   leastY: 0.5 } },
  { name: 'cima',     lasts: 6,   hand: 0.5,  side: 1,  fill: 0.66, orbit: { from: 'nose', yaw: [0.38, 0.16], pitch: [0.95, 0.95],   fov: 38, distance: [1.06, 0.98], reachM: [6, 13.5], leastY: 4 } },
  { name: 'farol',    lasts: 4.5, hand: 0,    side: -1, fill: 0.97, orbit: { from: 'nose', yaw: [0.2, 0.28],  pitch: [0.04, 0.04],   fov: 24, distance: [1, 1],       reachM: [3, 12],   leastY: 0.55 } },
  { name: 'bombas',   lasts: 5.5, hand: 0.3,  side: 1,  fill: 0.62, orbit: null },
  { name: 'traseira', lasts: 5,   hand: 0.3,  side: -1, fill: 0.8,  orbit: { from: 'tail', yaw: [0.24, 0.3],  pitch: [0.085, 0.085], fov: 32, distance: [1.05, 0.98], reachM: [4, 8.5],  leastY: 0.7 } },
  { name: 'aberto',   lasts: 7,   hand: 0.5,  side: 1,  fill: 0.3,  orbit: { from: 'nose', yaw: [0.26, 0.16], pitch: [0.07, 0.05],   fov: 44, distance: [1, 0.95],    reachM: [9, 16],   leastY: 1.4 } },
];

/** Under the canopy, sliding toward the middle. */
const AMONG_PUMPS = { asideM: [3.35, 2.25], y: 1.25, z: [-10.5, -9.9] } as const;
const CAR_MIDDLE = 0.45;
/** A tall free area may be looked at from farther away. */
const TALL = { belowAspect: 1.3, most: 1.8, leastHeight: 0.2 } as const;

const centre = new Vector3();
const outward = new Vector3();
const inward = new Vector3();

/** Writes the camera's place at `progress` (0 to 1) through the shot, seen from `side`. */
export function shotPose(
  { orbit, fill }: Shot,
  progress: number,
  side: number,
  car: FilmedCar,
  picture: Picture,
  out: Vector3,
): void {
  const { carC, carH } = car;
  if (!orbit) {
    const { asideM, y, z } = AMONG_PUMPS;
    out.set(carC.x + side * lerp(asideM[0], asideM[1], progress), y, lerp(z[0], z[1], progress));
    return;
  }
  const yaw = side * lerp(orbit.yaw[0], orbit.yaw[1], progress);
  const pitch = lerp(orbit.pitch[0], orbit.pitch[1], progress);
  const alongCar = orbit.from === 'nose' ? 1 : -1;
  centre.set(carC.x, CAR_MIDDLE * carH, carC.z);
  outward.set(Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), alongCar * Math.cos(yaw) * Math.cos(pitch));

  const fitted = fitDistance(car, centre, inward.copy(outward).negate(), orbit.fov, picture, fill);
  const distance = fitted * lerp(orbit.distance[0], orbit.distance[1], progress);
  const [leastM, mostM] = orbit.reachM;
  out.copy(centre).addScaledVector(outward, clamp(distance, leastM, mostM * extraReach(picture)));
  out.y = clamp(out.y, orbit.leastY, orbit.mostY ?? Infinity);
}

function extraReach({ aspect, free }: Picture): number {
  const freeAspect = (aspect * free.w) / Math.max(TALL.leastHeight, free.h);
  return clamp(TALL.belowAspect / freeAspect, 1, TALL.most);
}
