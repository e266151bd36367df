/** The seats of a cabin, each with every limit that a figure sitting in it must keep. All heights include the stance. */
import { Vector3 } from 'three';
import { clamp, lerp, smoothstep } from '@/base/maths';
import { carriolaSeatPlan } from '@/cars/build/carriola/carriolaCabin';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { type AlongCar, type CabinFrame, cabinFrame, cabinHalfAt, hasRearSeats, shareOfRise } from './cabinFrame';
import { sampledAlong } from './sampledAlong';

/** Clutch, brake and accelerator, from the driver's x; and the lean of their faces. */
export const PEDAL_DX = [-0.085, 0, 0.075] as const;
export const PEDAL_TILT = -0.55;

/** A figure at full size: from the hip to the top of the head, and to the pedal. */
const FIGURE = { headRoomM: 0.9, legM: 0.72, smallestFit: 0.6 } as const;
const FOOT = { gasTilt: 0.75, restTilt: 0.3, pedalM: 0.115, soleM: 0.11, restBackM: 0.21 } as const;
const BACK_LEAN = { front: 0.36, rear: 0.28 } as const;
const ROOF = { liningM: 0.026, curveM: 0.05, visorM: 0.064 } as const;
const WALL = { glassM: 0.012, doorM: 0.046, rearPanelM: 0.054, armrestM: 0.068 } as const;

type SeatRole = 'driver' | 'front' | 'rearL' | 'rearR';

/** What only a seat in a closed cabin has. */
interface SeatSurroundings {
  /** From the centre line to the inner wall on this seat's side. */
  wallX(y: number, z: number): number;
  roofAt(x: number, z: number): number;
  /** The seat's back: its z at hip height, its lean, its height over the hip, half-width and the wings' depth. */
  back: { z: number; tan: number; top: number; w: number; wing: number };
  seatTop: { y: number; bolster: number; w: number; z0: number; z1: number };
  dashFront: { z: number; y: number };
  /** Its top is −∞ where it does not reach. */
  console: { w: number; top(z: number): number };
  /** In front: the firewall, and the windscreen at a height. */
  fireZ: number;
  frontZ(y: number): number;
  /** Behind: the head's limit, and the back of the seat ahead. */
  headZMax: number;
  frontSeat: { x: number; w: number; z: number; y: number; tan: number };
  /** The driver's. */
  wheel: { c: Vector3; n: Vector3; r: number };
  pedals: { gas: Vector3; rest: Vector3; gasTilt: number; restTilt: number };
}

export interface SeatSpot extends Partial<SeatSurroundings> {
  role: SeatRole;
  side: -1 | 1;
  hip: Vector3;
  /** Given only where it cannot be derived from the hip. */
  eye?: Vector3;
  /** The scale at which a figure fits. */
  fit: number;
  hipToFloor: number;
  sideRoom: number;
  roofRoom: number;
  /** The line that nobody leans across; NaN without a neighbour. */
  midX: number;
  /** How far forward the head and the hands may go; −∞ for no limit. */
  headZMin: number;
  handZMin: number;
  dashFoot: Vector3;
  dashZ: number;
  dashTopY: number;
  dashLowY: number;
}

export interface SeatPlan {
  /** The driver, the front passenger, rear left and rear right, as far as they exist. */
  seats: SeatSpot[];
  rear: boolean;
  soloOnly: boolean;
}

/** What all seats of one cabin share. */
interface Layout {
  frame: CabinFrame;
  headRoomM: number;
  seatHalf: number;
  consoleHalf: number;
  /** Behind this the roof follows the outline down. */
  roofEndZ: number;
  /** Of the frame, for whoever keeps asking. */
  lines: Pick<Record<keyof CabinFrame, AlongCar>, 'topY' | 'belt' | 'halfZ'>;
}

/** Where a seat stands, at stock stance, and the roof's height over it. */
interface SeatPlace {
  role: SeatRole;
  x: number;
  y: number;
  z: number;
  top: number;
}

const isRear = ({ role }: SeatPlace) => role === 'rearL' || role === 'rearR';

function layoutOf(spec: CarSpec | null, frame: CabinFrame, headRoomM: number): Layout {
  const { half, halfZ, hip, narrow, passenger, wsTop, rearZ } = frame;
  const offset = Math.abs(frame.driverX);
  const toDoor = Math.min(halfZ(hip.z - 0.25), halfZ(hip.z + 0.25)) - 0.083 - offset;
  const room = Math.min(narrow ? 0.24 : 0.26, toDoor);
  const consoleHalf = Math.max(0.075, Math.min(clamp(half * 0.17, 0.095, 0.13), offset - room - 0.056));
  return {
    frame,
    headRoomM,
    consoleHalf,
    seatHalf: Math.max(0.17, passenger ? Math.min(room, offset - consoleHalf - 0.056) : room),
    roofEndZ: Math.max(wsTop.z + 0.31, (spec ? -spec.roof[0] : rearZ) + 0.12),
    lines: { topY: sampledAlong(frame.topY), belt: sampledAlong(frame.belt), halfZ: sampledAlong(halfZ) },
  };
}

/** How far the roof has curved down this far from the centre line. */
function roofDrop({ roofHalf }: CabinFrame, x: number): number {
  return Math.min(1, Math.abs(x) / (roofHalf + 0.01)) ** 2 * ROOF.curveM;
}

function roofOf({ frame, roofEndZ, lines: { topY } }: Layout): SeatSurroundings['roofAt'] {
  const { roofY, wsTop, dy } = frame;
  return (x, z) => {
    if (z > roofEndZ) return topY(z) - 0.006 + dy;
    const lining = Math.min(roofY - ROOF.liningM, topY(z) - WALL.glassM) - roofDrop(frame, x);
    return Math.min(lining, z < wsTop.z + 0.22 ? roofY - ROOF.visorM : Infinity) + dy;
  };
}

function wallOf({ frame, lines: { halfZ, belt } }: Layout, rear: boolean): SeatSurroundings['wallX'] {
  const { roofHalf, roofY, dy } = frame;
  const doorEndZ = Math.min(frame.rearZ - 0.12, frame.eye.z + 0.5);
  return (y, z) => {
    const sill = belt(z) + dy;
    if (y > sill) return lerp(halfZ(z), roofHalf, shareOfRise(y, sill, roofY + dy)) - WALL.glassM;
    if (rear && z > doorEndZ) return halfZ(z) - WALL.rearPanelM;
    return halfZ(z) - WALL.doorM - (y > sill - 0.3 && y < sill - 0.15 ? WALL.armrestM : 0);
  };
}

/** The console slopes down from the dash, and rises again into an armrest. */
function consoleOf({ frame, consoleHalf }: Layout): SeatSurroundings['console'] {
  const { hip, dashRearZ, dashLowY, dy } = frame;
  const [fromZ, toZ] = [dashRearZ + 0.1, hip.z + 0.22];
  return {
    w: consoleHalf + 0.02,
    top(z) {
      if (z > hip.z + 0.23 || z < dashRearZ) return -Infinity;
      const along = (z - fromZ) / (toZ - fromZ);
      const tunnel = lerp(dashLowY - 0.03, hip.y + 0.07, smoothstep(0, 0.25, along));
      return tunnel + 0.1 * smoothstep(0.7, 0.85, along) + dy + 0.01;
    },
  };
}

function frontSeatParts({ frame, seatHalf: w }: Layout, { role, y, z }: SeatPlace) {
  const { wsBase, wsTop, dy } = frame;
  return {
    back: { z: z + 0.042, tan: Math.tan(BACK_LEAN.front), top: 0.8, w, wing: 0.07 },
    seatTop: { y: y + dy - 0.034, bolster: 0.074, w, z0: z - 0.45, z1: z + 0.05 },
    fireZ: wsBase.z + 0.24,
    frontZ: (height: number) =>
      height - dy < wsBase.y ? -Infinity : lerp(wsBase.z, wsTop.z, shareOfRise(height - dy, wsBase.y, wsTop.y)) + 0.02,
    headZMin: role === 'driver' ? frame.wheelC.z + 0.03 : frame.dashRearZ + 0.1,
    handZMin: -Infinity,
  };
}

function rearSeatParts({ frame, seatHalf }: Layout, hip: Vector3) {
  const { hip: driverHip, driverX, dy } = frame;
  const ahead = { x: Math.sign(hip.x) * Math.abs(driverX), y: driverHip.y + dy, z: driverHip.z + 0.19 };
  return {
    back: { z: hip.z + 0.057, tan: Math.tan(BACK_LEAN.rear), top: 0.66, w: 0.4, wing: 0 },
    seatTop: { y: hip.y - 0.02, bolster: 0, w: 0.6, z0: hip.z - 0.29, z1: hip.z + 0.21 },
    frontSeat: { ...ahead, w: seatHalf + 0.02, tan: Math.tan(BACK_LEAN.front) },
    headZMax: frame.rearZ - 0.07,
    headZMin: -Infinity,
    handZMin: ahead.z + 0.8 * Math.sin(BACK_LEAN.front),
  };
}

function makeSeat(layout: Layout, place: SeatPlace): SeatSpot {
  const { frame, headRoomM, seatHalf } = layout;
  const { dy, halfZ, dashRearZ, glassBase, passenger } = frame;
  const { role, x, y, top } = place;
  const side = role === 'driver' || role === 'rearL' ? -1 : 1;
  const hip = new Vector3(x, y + dy, place.z - 0.03);
  const offset = Math.abs(x);
  const overHip = top - ROOF.liningM - roofDrop(frame, offset + 0.1) - y;
  const shoulderFit = clamp(Math.min(Math.max(0.2, halfZ(hip.z) - offset) + 0.06, offset) / 0.22, 0.78, 1);
  const cushionFit = isRear(place) ? 1 : clamp(seatHalf / 0.25, 0.8, 1);
  return {
    role,
    side,
    hip,
    fit: Math.max(FIGURE.smallestFit, Math.min((overHip - 0.045) / headRoomM, shoulderFit, cushionFit)),
    hipToFloor: Math.max(0.12, y - frame.floorY),
    sideRoom: Math.max(0.2, Math.min(halfZ(hip.z), cabinHalfAt(frame, y + 0.55)) - offset),
    roofRoom: Math.max(0.5, overHip),
    midX: passenger ? 0 : Number.NaN,
    wallX: wallOf(layout, isRear(place)),
    roofAt: roofOf(layout),
    console: passenger ? consoleOf(layout) : undefined,
    dashFront: { z: glassBase.z, y: glassBase.y + dy },
    dashFoot: new Vector3(side * 0.7 * offset, frame.dashTopY + dy + 0.015, dashRearZ + 0.12),
    dashZ: dashRearZ,
    dashTopY: frame.dashTopY + dy,
    dashLowY: frame.dashLowY + dy,
    ...(isRear(place) ? rearSeatParts(layout, hip) : frontSeatParts(layout, place)),
  };
}

/** As far ahead as the leg of a driver of this size reaches, but no deeper than the dash allows. */
export function pedalZ(frame: CabinFrame, fit: number = planSeats(null, frame).seats[0].fit): number {
  const { hip, floorY, dashRearZ } = frame;
  const reach = FIGURE.legM * fit * 0.92;
  const across = PEDAL_DX[2] - 0.088 * fit;
  const drop = hip.y - 0.015 * fit - (floorY + 0.066);
  const ahead = Math.sqrt(Math.max(0.04, reach ** 2 - across ** 2 - drop ** 2));
  return Math.max(Math.min(dashRearZ + 0.12, hip.z - 0.62), hip.z - 0.13 - 0.02 * fit - ahead - 0.114);
}

function driverControls(frame: CabinFrame, fit: number): Pick<SeatSurroundings, 'wheel' | 'pedals'> {
  const { driverX, floorY, dy, wheelC, wheelTilt, halfZ } = frame;
  const { gasTilt, restTilt, pedalM, soleM } = FOOT;
  const z = pedalZ(frame, fit);
  const heelY = Math.max(0.06, 0.12 - pedalM * Math.sin(PEDAL_TILT) - soleM * Math.sin(gasTilt));
  const heelZ = z + pedalM * Math.cos(PEDAL_TILT) + soleM * Math.cos(gasTilt);
  const restZ = z + FOOT.restBackM;
  const restX = Math.min(Math.max(driverX - 0.12, 0.26 - halfZ(restZ)), driverX - 0.05);
  const normal = new Vector3(0, Math.sin(wheelTilt), Math.cos(wheelTilt));
  return {
    wheel: { c: wheelC.clone().setY(wheelC.y + dy), n: normal, r: frame.wheelR },
    pedals: {
      gas: new Vector3(driverX + PEDAL_DX[2], floorY + heelY + dy, heelZ),
      rest: new Vector3(restX, floorY + 0.075 + dy, restZ),
      gasTilt,
      restTilt,
    },
  };
}

/** Under a sloping roof the bench sinks a little. That gains room for the head, but makes nobody larger. */
function rearSeats(layout: Layout): SeatSpot[] {
  const { hip, rearZ, roofY, topY, halfZ, driverX } = layout.frame;
  const z = Math.min(hip.z + 0.82, rearZ - 0.3);
  const sink = clamp((roofY - 0.1 - topY(z + 0.05)) / 2, 0, 0.04);
  const offset = Math.min(Math.abs(driverX), Math.min(halfZ(z - 0.1), halfZ(z + 0.1)) - 0.32);
  return (['rearL', 'rearR'] as const).map((role) => {
    const place = { role, x: role === 'rearL' ? -offset : offset, y: hip.y + 0.04, z, top: roofY - 0.05 };
    const seat = makeSeat(layout, { ...place, y: place.y - sink });
    return { ...seat, fit: Math.min(seat.fit, makeSeat(layout, place).fit) };
  });
}

/** Without a record there are no rear seats. */
export function planSeats(spec: CarSpec | null, frame: CabinFrame, headRoomM: number = FIGURE.headRoomM): SeatPlan {
  if (isCarriola(spec?.id)) return carriolaSeatPlan();
  const layout = layoutOf(spec, frame, headRoomM);
  const inFront = { y: frame.hip.y, z: frame.hip.z, top: frame.roofY };
  const driver = makeSeat(layout, { role: 'driver', x: frame.driverX, ...inFront });
  const seats: SeatSpot[] = [{ ...driver, ...driverControls(frame, driver.fit) }];
  if (frame.passenger) seats.push(makeSeat(layout, { role: 'front', x: -frame.driverX, ...inFront }));
  const rear = spec !== null && hasRearSeats(spec, frame);
  if (rear) seats.push(...rearSeats(layout));
  return { seats, rear, soloOnly: !frame.passenger };
}

/** How many people a car can take along. */
export function rideSeats(model: string, lowStance = false): number {
  const spec = CAR_SPECS[model];
  return spec ? planSeats(spec, cabinFrame(spec, lowStance)).seats.length - 1 : 0;
}
