/** Where the camera is in a cabin: at the driver's eye, or at a passenger's in the car of another player. */
import { Euler, MathUtils, Matrix4, type Quaternion, Vector3 } from 'three';
import { clamp, damp } from '@/base/maths';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import { planSeats } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { type BendOffset, bendOffset } from '@/render/bend/worldBend';
import type { CockpitDirector } from '../director/CockpitDirector';
import { mySeatIn } from '../people/crewInfo';
import { leanWithRoad, type SeatEye } from './carSpace';
import { mirrorZoom } from './lookBack';

/** Metres and radians that one step of the seat's settings moves the eye, and degrees that it widens the view. */
export const SEAT_STEP = { y: 0.015, z: 0.03, fovDeg: 4 } as const;
/** On an upright screen the eye sits a little higher and farther back, and looks down more. */
const TALL = { y: 0.025, z: 0.05, pitch: -0.15 } as const;
const PITCH = { wide: -0.13, usual: -0.1, kartRider: -0.12 } as const;
const WIDE_FROM_ASPECT = 1.9;
const FOV = { tallHalfDeg: 29, tall: [62, 92], halfDeg: 44, usual: [50, 68], wide: [53, 68], narrowest: 0.3 } as const;
/** How much of the body's own motion the head goes along with. */
const BODY = { pitch: 0.6, yaw: 0.88, roll: 0.35 } as const;
/** The eye goes at least so far towards the middle, and right into it, or the driver's own seat would hide the road. */
const OVER_SHOULDER = { leastIn: 0.17, up: 0.05, back: 0.04 } as const;
const RIDER = { eyeOverHip: 0.767, behindDriver: 0.02, leastX: 0.12, fromWall: 0.17, yawRate: 9 } as const;
const BEND_AHEAD_M = 2;

const eye = new Vector3();
const euler = new Euler(0, 0, 0, 'YXZ');

const isTall = (aspect: number): boolean => aspect < 1;

function basePitch(aspect: number): number {
  if (isTall(aspect)) return TALL.pitch;
  return aspect > WIDE_FROM_ASPECT ? PITCH.wide : PITCH.usual;
}

/** Vertical, in degrees. */
function fieldOfView(aspect: number, steps: number): number {
  const halfDeg = isTall(aspect) ? FOV.tallHalfDeg : FOV.halfDeg;
  const across = Math.tan(halfDeg * MathUtils.DEG2RAD) / Math.max(FOV.narrowest, aspect);
  const limits = isTall(aspect) ? FOV.tall : aspect > WIDE_FROM_ASPECT ? FOV.wide : FOV.usual;
  return clamp(2 * Math.atan(across) * MathUtils.RAD2DEG, limits[0], limits[1]) + SEAT_STEP.fovDeg * steps;
}

/** Writes the pose into the world's space, and answers the field of view. */
export function cockpitPose(director: CockpitDirector, pos: Vector3, rotation: Quaternion, aspect: number): number {
  return director.watched.spec
    ? passengerPose(director, pos, rotation, aspect)
    : driverPose(director, pos, rotation, aspect);
}

/** The rig keeps the pose that it has while there is no cabin to sit in. */
export function driverPose(director: CockpitDirector, pos: Vector3, rotation: Quaternion, aspect: number): number {
  const { cabin, car, seat, look, back } = director;
  const { pos: set, neck } = seat;
  const fov = fieldOfView(aspect, set.fov);
  if (!cabin.parts || !car.visual) return fov;
  const { layout } = cabin.parts;
  const shoulder = back.mode === 'shoulder' ? back.e : 0;
  const tall = isTall(aspect) ? 1 : 0;
  const { out } = neck;
  eye.copy(layout.eye);
  const { driverX } = layout;
  const lean = Math.max(OVER_SHOULDER.leastIn, Math.abs(driverX));
  eye.x += out.x + lean * shoulder * (driverX < 0 ? 1 : -1);
  eye.y += layout.dy + TALL.y * tall + out.y + SEAT_STEP.y * set.seatY + OVER_SHOULDER.up * shoulder;
  eye.z += TALL.z * tall + out.z + SEAT_STEP.z * set.seatZ + OVER_SHOULDER.back * shoulder;
  pos.copy(eye).applyMatrix4(car.carM);

  const body = car.visual.rotation;
  const pitch = basePitch(aspect) + BODY.pitch * body.x + out.pitch + look.pitch;
  euler.set(
    pitch * (1 - shoulder) + back.pitch * shoulder,
    BODY.yaw * body.y + out.yaw + look.yaw + back.yaw * shoulder,
    (BODY.roll * body.z + out.roll) * (1 - shoulder),
  );
  rotation.setFromEuler(euler);
  const zoomed = mirrorZoom(director, pos, rotation, fov, aspect);
  leanWithRoad(pos, rotation);
  return zoomed;
}

const bendHere: BendOffset = { x: 0, y: 0 };
const bendAhead: BendOffset = { x: 0, y: 0 };
const ahead = new Vector3();
const origin = new Vector3();
const up = new Vector3(0, 1, 0);
const facing = new Matrix4();

/** The watched car may be far up the road, so the view follows the bend there, as the scenery does. */
function passengerPose(director: CockpitDirector, pos: Vector3, rotation: Quaternion, aspect: number): number {
  const { cabin, car, watched, look } = director;
  // How the player has set their own seat does not matter in somebody else's car.
  const fov = fieldOfView(aspect, 0);
  if (!cabin.parts || !watched.spec) return fov;
  const seatEye = seatEyeOf(director, cabin.parts.layout, eye);
  if (isTall(aspect)) eye.set(eye.x, eye.y + TALL.y, eye.z + TALL.z);
  pos.copy(eye).applyMatrix4(car.carM);

  watched.specYaw = damp(watched.specYaw, watched.spec.root.rotation.y, RIDER.yawRate, watched.specDt);
  const yaw = BODY.yaw * watched.specYaw + look.yaw;
  const pitch = basePitch(aspect) + (seatEye.own ? PITCH.kartRider : 0) + look.pitch;
  ahead.set(-Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), -Math.cos(yaw) * Math.cos(pitch));
  bendOffset(pos.x, pos.z, bendHere);
  bendOffset(pos.x, pos.z - BEND_AHEAD_M, bendAhead);
  pos.x += bendHere.x;
  pos.y += bendHere.y;
  ahead.x += ((bendAhead.x - bendHere.x) / BEND_AHEAD_M) * -ahead.z;
  ahead.y += ((bendAhead.y - bendHere.y) / BEND_AHEAD_M) * -ahead.z;
  rotation.setFromRotationMatrix(facing.lookAt(origin, ahead, up));
  return fov;
}

/** The eye of the seat that the player has in the watched car, in the cabin's space. */
export function seatEyeOf(director: CockpitDirector, layout: CabinFrame, out: Vector3): SeatEye {
  const { watched } = director;
  const seat = watched.eye;
  const role = mySeatIn(director, watched.specId) ?? 'front';
  if (seat.layout !== layout || seat.role !== role) findSeatEye(director, layout, role);
  out.copy(seat.at);
  // Level with the driver's, who may be taller than the seat allows.
  if (seat.role === 'front' && !seat.own && watched.specEyeY !== null) out.y = watched.specEyeY;
  return seat;
}

function findSeatEye(director: CockpitDirector, layout: CabinFrame, role: SeatEye['role']): void {
  const { eye: seat, spec } = director.watched;
  const { seats } = planSeats(CAR_SPECS[spec?.look.model ?? ''] ?? null, layout);
  const spot = seats.find((each) => each.role === role) ?? seats.find((each) => each.role === 'front');
  const z = layout.eye.z + RIDER.behindDriver;
  seat.layout = layout;
  seat.role = role;
  seat.own = spot?.eye !== undefined;
  if (spot?.eye) {
    seat.at.copy(spot.eye);
    seat.at.y += layout.dy;
  } else if (spot) {
    const back = spot.role === 'front' ? 0 : spot.hip.z - layout.hip.z;
    seat.at.set(spot.hip.x, spot.hip.y + RIDER.eyeOverHip * spot.fit, z + back);
  } else {
    const x = Math.min(Math.abs(layout.driverX), layout.halfZ(z) - RIDER.fromWall);
    seat.at.set(Math.max(RIDER.leastX, x), layout.eye.y + layout.dy, z);
  }
}
