/** Where people sit in the kart, which has no cabin to derive that from: the driver on a bucket, a rider in the tray. */
import { Vector3 } from 'three';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import type { SeatPlan } from '@/cars/cabin/seatPlan';
import { CARRIOLA_SPEC } from '@/cars/catalogue/models/carriola';
import { KART } from './carriolaShapes';

const HALF_M = 0.62;
/** High enough that nothing ever ducks under it. */
const OPEN_SKY_Y = 2.4;
const DASH = { dashTopY: 0.92, dashLowY: 0.59 } as const;

// biome-ignore format: one line for each part of the cabin
export function carriolaCabin(): CabinFrame {
  const { beltY, floorY, hip, steerCentre, steerR, columnFoot } = KART;
  const tilt = Math.atan2(steerCentre[1] - columnFoot[1], steerCentre[2] - columnFoot[2]);
  const rim = () => beltY;
  return {
    dy: 0, length: CARRIOLA_SPEC.length, width: CARRIOLA_SPEC.width, narrow: false, passenger: true,
    half: HALF_M, roofHalf: HALF_M, halfZ: () => HALF_M, rearZ: 1.25, floorY,
    beltY, beltRearY: beltY, belt: rim, skinY: rim, glassY: rim, roofY: OPEN_SKY_Y, topY: () => OPEN_SKY_Y,
    wsBase: { z: -1.2, y: beltY }, wsTop: { z: -0.14, y: 1.9 }, glassBase: { z: -1.2, y: beltY },
    driverX: 0, eye: new Vector3(0, 1.5, 0.66), hip: new Vector3(...hip),
    wheelC: new Vector3(...steerCentre), wheelTilt: tilt, wheelR: steerR,
    dashRearZ: -0.5, ...DASH, cluster: { c: new Vector3(0, beltY, -0.26), w: 0.07, h: 0.045, tilt },
    mirrorY: 1.32, mirrorScale: 0.42, mirrorX: -0.4,
  };
}

// biome-ignore format: one seat in two lines
export function carriolaSeatPlan(): SeatPlan {
  const inTheOpen = { fit: 1, roofRoom: 1.6, handZMin: -Infinity, headZMin: -Infinity, midX: Number.NaN };
  return {
    seats: [
      {
        ...inTheOpen, role: 'driver', side: -1, hip: new Vector3(...KART.hip), hipToFloor: 0.35, sideRoom: 0.42,
        dashFoot: new Vector3(-0.15, 0.59, -0.23), dashZ: -0.6, ...DASH,
      },
      {
        ...inTheOpen, role: 'front', side: 1, hip: new Vector3(0, 1.09, -1.39), hipToFloor: 0.5, sideRoom: 0.6,
        dashFoot: new Vector3(0.12, 0.89, -1.94), dashZ: -2.39, dashTopY: 0.59, dashLowY: 0.29, eye: new Vector3(0, 1.73, -1.41),
      },
    ],
    rear: false,
    soloOnly: false,
  };
}
