/**
 * Where a driver sits in a car that is known only by its outline: windscreen, belt and roof, eye and hip, steering
 * wheel, dash and mirror. In the car's frame, with the nose towards −z.
 */
import { Vector3 } from 'three';
import { once } from '@/base/loading/once';
import { clamp, lerp } from '@/base/maths';
import { carriolaCabin } from '@/cars/build/carriola/carriolaCabin';
import { type CarSpec, cabinSpan } from '@/cars/catalogue/CarSpec';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { BODY_BEVEL, cabinTaper, monotoneResample, SideProfile } from '@/cars/geometry/SideProfile';

/** Half the width of the narrowest front seat. */
export const SEAT_HALF_MIN = 0.19;

const CABIN = { wallM: 0.02, roofRatio: 0.8, narrowBelowM: 0.6, lowStanceM: -0.05, roofLineSteps: 160 } as const;
/** From the eye: to the windscreen's top, to the cabin's end, to the hip and to the steering wheel. */
const SEATED = {
  screenM: 0.56,
  rearM: 0.45,
  hipDownM: 0.74,
  hipBackM: 0.13,
  wheelDownM: 0.31,
  wheelAheadM: 0.5,
} as const;
/** What lies between a seat and the outer skin: the lining, the door panel and a gap. */
const DOOR_M = 0.083;
const WHEEL = { r: 0.182, narrowR: 0.155, tilt: 0.38 } as const;
const DASH = {
  aheadOfWheelM: 0.2,
  tries: 15,
  stepM: 0.01,
  clusterAheadM: 0.06,
  clusterAspect: 2.7,
  tilt: 0.2,
} as const;
const REAR_SEAT = { backM: 0.28, legRoomM: 0.58 } as const;
const GLASS_SEARCH = { share: 0.7, halvings: 24 } as const;

interface SidePoint {
  z: number;
  y: number;
}
export type AlongCar = (z: number) => number;

/** The room inside the body. */
interface CabinShell {
  /** By which a low stance sinks all that is seated. No height in the frame includes it. */
  dy: number;
  length: number;
  width: number;
  /** Half-widths at the belt and at the roof, and at the belt along the car. */
  half: number;
  roofHalf: number;
  halfZ: AlongCar;
  /** Too narrow for two, or not. */
  narrow: boolean;
  passenger: boolean;
  floorY: number;
  beltY: number;
  beltRearY: number;
  belt: AlongCar;
  roofY: number;
  /** The inner roof line, and the outside of the body below the windows. */
  topY: AlongCar;
  skinY: AlongCar;
  /** The windscreen: its base and top, its outer line, and where that comes out of the skin. */
  wsBase: SidePoint;
  wsTop: SidePoint;
  glassY: AlongCar;
  glassBase: SidePoint;
  rearZ: number;
}

interface DriverPlace {
  /** Negative: the driver sits on the left. */
  driverX: number;
  eye: Vector3;
  hip: Vector3;
  wheelC: Vector3;
  wheelTilt: number;
  wheelR: number;
}

interface Dashboard {
  dashRearZ: number;
  dashTopY: number;
  dashLowY: number;
  cluster: { c: Vector3; w: number; h: number; tilt: number };
  mirrorX: number;
  mirrorY: number;
  mirrorScale: number;
}

export interface CabinFrame extends CabinShell, DriverPlace, Dashboard {}

function windscreenOf(wsBase: SidePoint, wsTop: SidePoint, skinY: AlongCar) {
  const run = Math.max(1e-6, wsTop.z - wsBase.z);
  const rise = wsTop.y - wsBase.y;
  const glassY = (z: number) => wsBase.y + (rise * (z - wsBase.z) + BODY_BEVEL * Math.hypot(run, rise)) / run;
  const isBuried = (z: number) => glassY(z) < skinY(z);
  let [buriedZ, clearZ] = [wsBase.z, wsBase.z + GLASS_SEARCH.share * run];
  if (!isBuried(buriedZ) || isBuried(clearZ)) clearZ = buriedZ;
  for (let halving = 0; halving < GLASS_SEARCH.halvings; halving++) {
    const z = (buriedZ + clearZ) / 2;
    if (isBuried(z)) buriedZ = z;
    else clearZ = z;
  }
  return { wsBase, wsTop, glassY, glassBase: { z: clearZ, y: glassY(clearZ) } };
}

function cabinShell(spec: CarSpec, lowStance: boolean): CabinShell {
  const { cabin, cabinWidth, length, width } = spec;
  const { front, rear } = cabinSpan(spec);
  const body = new SideProfile(spec.body, spec.boxy);
  const greenhouse = once(() =>
    spec.boxy ? new SideProfile(cabin, true) : SideProfile.fromOutline(monotoneResample(cabin, CABIN.roofLineSteps)),
  );
  const half = ((spec.tubWidth ?? width) * cabinWidth) / 2 - CABIN.wallM;
  const roofY = Math.min(spec.roof[2], Math.max(...cabin.map(([, y]) => y)));
  const beltY = cabin[cabin.length - 1][1];
  const skinY = (z: number) => body.topY(-z) + BODY_BEVEL;
  const fromMiddle = (z: number) => Math.abs(z + (rear + front) / 2) / Math.max(0.1, (front - rear) / 2);
  return {
    dy: lowStance ? CABIN.lowStanceM : 0,
    length,
    width,
    half,
    roofHalf: half * (spec.roofRatio ?? CABIN.roofRatio),
    halfZ: (z) => Math.min(half, (width / 2) * cabinWidth * cabinTaper(fromMiddle(z)) - 0.03),
    narrow: half < CABIN.narrowBelowM,
    passenger: half >= CABIN.narrowBelowM,
    floorY: Math.max(spec.clearance + 0.1, 0.16),
    beltY,
    beltRearY: cabin[0][1],
    belt: (z) => Math.max(beltY, skinY(clamp(z, -front, -rear))),
    roofY,
    topY: (z) => (-z > rear && -z < front ? Math.max(body.topY(-z), greenhouse().topY(-z)) : body.topY(-z)),
    skinY,
    ...windscreenOf({ z: -front, y: beltY }, { z: -spec.roof[1], y: roofY }, skinY),
    rearZ: -rear,
  };
}

function placeDriver({ wsTop, rearZ, half, halfZ, roofY, beltY, belt, floorY, narrow }: CabinShell): DriverPlace {
  const z = Math.min(wsTop.z + SEATED.screenM, rearZ - SEATED.rearM);
  const hipZ = z + SEATED.hipBackM;
  const x = -Math.min(clamp(half / 2, 0.2, 0.37), Math.max(0.12, halfZ(hipZ) - DOOR_M - SEAT_HALF_MIN));
  const underRoof = clamp((roofY - beltY) * 0.45, 0.14, 0.22);
  const y = Math.min(roofY - 0.11, Math.max(roofY - underRoof, belt(z) + 0.07));
  return {
    driverX: x,
    eye: new Vector3(x, y, z),
    hip: new Vector3(x, Math.max(floorY + 0.12, y - SEATED.hipDownM), hipZ),
    wheelC: new Vector3(x, y - SEATED.wheelDownM, z - SEATED.wheelAheadM),
    wheelTilt: WHEEL.tilt,
    wheelR: narrow ? WHEEL.narrowR : WHEEL.r,
  };
}

/** The instruments are seen through the steering wheel, between its hub and its top. */
function clusterAt({ eye, wheelC, wheelR, wheelTilt }: DriverPlace, dashRearZ: number): Dashboard['cluster'] {
  const sightTo = (up: number, ahead: number) => Math.atan2(wheelC.y + up - eye.y, eye.z - wheelC.z + ahead);
  const toTop = sightTo(wheelR * Math.cos(wheelTilt), wheelR * Math.sin(wheelTilt));
  const toHub = sightTo(0.06, 0.01);
  const z = dashRearZ - DASH.clusterAheadM;
  const h = clamp(Math.abs(Math.tan(toTop) - Math.tan(toHub)) * (eye.z - z) * 0.95, 0.07, 0.12);
  const y = eye.y + Math.tan(lerp(toHub, toTop, 0.55)) * (eye.z - z);
  return { c: new Vector3(eye.x, y, z), w: DASH.clusterAspect * h, h, tilt: DASH.tilt };
}

function fitDashboard({ topY, beltY, wsBase, floorY, roofY }: CabinShell, driver: DriverPlace): Dashboard {
  const { eye, wheelC, driverX } = driver;
  // Under a flat windscreen the dash comes towards the driver, until the cluster's hood fits below the glass.
  let dashRearZ = wheelC.z - DASH.aheadOfWheelM;
  for (let tries = 0; tries < DASH.tries; tries++) {
    const { c, h } = clusterAt(driver, dashRearZ);
    if (c.y + h / 2 + 0.06 <= topY(dashRearZ - 0.04) - 0.01) break;
    dashRearZ += DASH.stepM;
  }
  const sightSlope = (eye.y - beltY) / Math.max(0.3, eye.z - wsBase.z);
  return {
    dashRearZ,
    dashTopY: Math.min(beltY + 0.05, eye.y - (eye.z - dashRearZ) * sightSlope - 0.025, eye.y - 0.1),
    dashLowY: Math.max(floorY + 0.25, wheelC.y - 0.2),
    cluster: clusterAt(driver, dashRearZ),
    mirrorX: driverX + Math.min(0.15, Math.abs(driverX) * 0.45),
    mirrorY: Math.min(roofY - 0.05, Math.max(eye.y + 0.045, roofY - 0.105)),
    mirrorScale: clamp((roofY - eye.y - 0.06) / 0.1, 0.7, 1),
  };
}

export function cabinFrame(spec: CarSpec, lowStance = false): CabinFrame {
  if (isCarriola(spec.id)) return carriolaCabin();
  const shell = cabinShell(spec, lowStance);
  const driver = placeDriver(shell);
  return { ...shell, ...driver, ...fitDashboard(shell, driver) };
}

export function hasRearSeats(spec: CarSpec, { passenger, rearZ, hip }: CabinFrame): boolean {
  return spec.doors === 4 && passenger && rearZ - REAR_SEAT.backM - hip.z >= REAR_SEAT.legRoomM;
}

export function windscreenYAt({ wsBase, wsTop }: CabinFrame, z: number): number {
  return lerp(wsBase.y, wsTop.y, clamp((z - wsBase.z) / Math.max(1e-6, wsTop.z - wsBase.z), 0, 1));
}

/** How far y lies on the way from one height up to another, from 0 to 1. */
export function shareOfRise(y: number, from: number, to: number): number {
  return clamp((y - from) / Math.max(0.05, to - from), 0, 1);
}

export function cabinHalfAt({ half, roofHalf, beltY, roofY }: CabinFrame, y: number): number {
  return lerp(half, roofHalf, shareOfRise(y, beltY, roofY));
}
