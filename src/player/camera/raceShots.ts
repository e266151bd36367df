/** What the race makes of the plain chase pose: framing a leader, looking back, swinging with a drift, the crash. */
import { MathUtils, Vector3 } from 'three';
import { clamp, damp, lerp, smoothstep } from '@/base/maths';
import type { CameraRig } from './CameraRig';
import { fitPitchFov, fovToShow, verticalFov } from './framing';

const LEADER = {
  /** A leader is framed between these distances ahead, and the camera pulls back as the gap grows. */
  fadeIn: [12, 40],
  fadeOut: [280, 340],
  pullBack: [30, 160],
  rate: 2.2,
  tailZ: 2.6,
  roofY: 1.7,
  spanScale: 1.3,
  spanMargin: 0.14,
  aimM: 40,
  minFov: 20,
  extraFov: 6,
  /** `below` and `above` are the screen heights of the own car and of the leader. */
  wide: { follow: 0.7, y: 3.4, duck: 0, z: 13, pull: 0.5, below: -0.5, above: 0.42 },
  narrow: { follow: 0.62, y: 5, duck: 1.2, z: 15.5, pull: 0.6, below: -0.44, above: 0.32 },
} as const;

const LOOK_BACK = {
  distanceM: 10,
  follow: 0.9,
  y: 3.3,
  duck: 0.7,
  carY: 0.7,
  chaserY: 0.8,
  emptyRoadZ: 70,
  /** Pairs run from no chaser to a chaser at full weight. */
  aimY: [0.8, 0.9],
  towardCar: [0.1, 0.18],
  narrowTowardCar: [0.65, 0.35],
  closeChaserZ: [4, 24],
  halfSpanM: 7,
  leastDepthM: 4,
  narrowerFov: 8,
  minFov: 20,
  maxFov: 58,
} as const;

/** Ahead of the wreck and toward the middle of the road, looking back at it. */
const CRASH = {
  rate: 3.2,
  centralX: 0.5,
  swingM: 6,
  reachX: 6.8,
  y: 2.2,
  z: -3.6,
  lookY: 0.45,
  lookZ: 0.2,
  fov: 46,
  /** It looks over a car that stands between. The longer that is, the taller. */
  riseByLength: 0.6,
  highestY: 8,
} as const;
const NEGLIGIBLE = 0.001;

/**
 * Scratch objects shared by the functions below and overwritten in place, so nothing may hold on
 * to them after a call.
 */
const spot = new Vector3();
const toCar = new Vector3();
const toLeader = new Vector3();
const fit = { pitch: 0, fov: 0 };

/**
 * The far view of a wide screen counts as at least square, so a 0.5 aspect is taken as 1 and does
 * not widen the framing.
 */
function viewAspect({ camera, chase }: CameraRig): number {
  return chase.view === 'pc' ? Math.max(1, camera.aspect) : camera.aspect;
}

/**
 * Ahead is negative z. `leadK` is eased before the early return, so it keeps fading when the
 * leader is gone, although the target pose is then left alone.
 */
export function frameLeader(rig: CameraRig, dt: number): void {
  const { chase, leader, target } = rig;
  const aheadM = leader ? -leader.z : 0;
  const near = smoothstep(LEADER.fadeIn[0], LEADER.fadeIn[1], aheadM);
  const gone = smoothstep(LEADER.fadeOut[0], LEADER.fadeOut[1], aheadM);
  // A leader 26 m ahead is halfway through the fade-in and gives 0.5; at 310 m, halfway through
  // the fade-out, it is 0.5 again.
  rig.leadK = damp(rig.leadK, near * (1 - gone), LEADER.rate, dt);
  if (!leader || rig.leadK <= NEGLIGIBLE) return;

  const mount = chase.wide ? LEADER.wide : LEADER.narrow;
  const pulledZ = mount.z + mount.pull * chase.speedK * chase.profile.pullSpeed;
  spot.set(mount.follow * chase.x, mount.y - mount.duck * chase.tunnel, pulledZ);
  // The position must move before the directions below are taken, because they are measured from
  // it.
  target.pos.lerp(spot, smoothstep(LEADER.pullBack[0], LEADER.pullBack[1], aheadM) * rig.leadK);

  toCar.set(chase.x, 0, LEADER.tailZ).sub(target.pos);
  toLeader.set(leader.x, leader.y + LEADER.roofY, leader.z).sub(target.pos);
  fitPitchFov(toCar, toLeader, mount, fit);
  const carYaw = Math.atan2(toCar.x, -toCar.z);
  const leaderYaw = Math.atan2(toLeader.x, -toLeader.z);
  // The fixed margin keeps the span above zero when the leader is straight in line with the car.
  const span = LEADER.spanScale * Math.abs(carYaw - leaderYaw) + LEADER.spanMargin;
  const neededFov = Math.max(fit.fov, verticalFov(span, viewAspect(rig))) * MathUtils.RAD2DEG;

  const yaw = (carYaw + leaderYaw) / 2;
  spot.set(Math.sin(yaw) * Math.cos(fit.pitch), Math.sin(fit.pitch), -Math.cos(yaw) * Math.cos(fit.pitch));
  target.look.lerp(spot.multiplyScalar(LEADER.aimM).add(target.pos), rig.leadK);
  // Framing may widen the view by 6 degrees at most: from 60 at full `leadK`, a need of 80 gives
  // 66 and a need of 10 gives 20.
  target.fov = lerp(target.fov, clamp(neededFov, LEADER.minFov, target.fov + LEADER.extraFov), rig.leadK);
}

function chaserWeight({ backTarget, backWeight }: CameraRig): number {
  return backTarget ? clamp(backWeight, 0, 1) : 0;
}

/** From ahead of the car, over its roof, at whoever follows. */
export function aimLookBack(rig: CameraRig): void {
  const { backTarget, target } = rig;
  const { baseFov, tunnel, x } = rig.chase;
  const { aimY, closeChaserZ, distanceM, follow, narrowTowardCar, towardCar } = LOOK_BACK;
  const weight = chaserWeight(rig);
  const aspect = viewAspect(rig);
  const behindM = backTarget?.z ?? LOOK_BACK.emptyRoadZ;

  target.look.set(backTarget?.x ?? x, lerp(aimY[0], aimY[1], weight), behindM);
  // The car sits at z 0, so this also draws the aim nearer: on an empty road from 70 m to 63 m.
  target.look.lerp(spot.set(x, LOOK_BACK.carY, 0), lerp(towardCar[0], towardCar[1], weight));
  if (aspect < 1) {
    const closeness = weight * (1 - smoothstep(closeChaserZ[0], closeChaserZ[1], behindM));
    // An upright screen is narrow, so the aim goes 65% of the way to the car's x, but only 35%
    // when a chaser at full weight is within 4 m.
    target.look.x = lerp(target.look.x, x, lerp(narrowTowardCar[0], narrowTowardCar[1], closeness));
  }

  // A chaser 10 m behind is 20 m from the camera, which makes the span about 39 degrees. The least
  // depth keeps the divisor positive.
  const span = 2 * Math.atan(LOOK_BACK.halfSpanM / Math.max(LOOK_BACK.leastDepthM, behindM + distanceM));
  const neededFov = clamp(verticalFov(span, aspect) * MathUtils.RAD2DEG, LOOK_BACK.minFov, LOOK_BACK.maxFov);
  target.fov = lerp(baseFov - LOOK_BACK.narrowerFov, neededFov, weight);
  target.pos.set(follow * x, LOOK_BACK.y - LOOK_BACK.duck * tunnel, -Math.sqrt((x - follow * x) ** 2 + distanceM ** 2));
}

/** Widens the smoothed view until the own car and its chaser are both in it. */
export function keepLookBackInView(rig: CameraRig): void {
  const { backTarget, camera } = rig;
  // The rig itself serves as the pose, so this measures from its current `pos` and `look`, not
  // from the target.
  rig.fov = Math.max(rig.fov, fovToShow(rig, camera.aspect, spot.set(rig.chase.x, LOOK_BACK.carY, 0)));
  if (!backTarget) return;
  const withChaser = fovToShow(rig, camera.aspect, spot.set(backTarget.x, LOOK_BACK.chaserY, backTarget.z));
  rig.fov = Math.max(rig.fov, lerp(rig.fov, withChaser, chaserWeight(rig)));
}

/**
 * The bumper view is not turned, but still takes the drift's setback and widening.
 */
export function swingWithDrift({ chase, drift, target }: CameraRig): void {
  if (drift.yaw !== 0 && chase.view !== 'bumper') {
    turnAboutCar(target.pos, chase.x, drift.yaw);
    turnAboutCar(target.look, chase.x, drift.yaw);
  }
  target.pos.z += drift.back;
  target.fov += drift.fov;
}

/**
 * Turns about the vertical line through the car at z 0. `acrossM` is saved first because x is
 * overwritten before z needs it.
 */
function turnAboutCar(point: Vector3, carX: number, yaw: number): void {
  const acrossM = point.x - carX;
  point.x = carX + acrossM * Math.cos(yaw) + point.z * Math.sin(yaw);
  point.z = -acrossM * Math.sin(yaw) + point.z * Math.cos(yaw);
}

export function swingToCrash(rig: CameraRig, dt: number): void {
  const { crashSide, target } = rig;
  const { x } = rig.chase;
  rig.crashK = damp(rig.crashK, crashSide === null ? 0 : 1, CRASH.rate, dt);
  if (rig.crashK <= NEGLIGIBLE || rig.showroom.on) return;
  // Off centre, the car's own side decides, so the camera swings inward: x 3 gives -3. Near the
  // middle `crashSide` decides, or 1 once it is null and the shot is fading out.
  const side = Math.abs(x) > CRASH.centralX ? Math.sign(x) : (crashSide ?? 1);
  spot.set(clamp(x - CRASH.swingM * side, -CRASH.reachX, CRASH.reachX), CRASH.y, CRASH.z);
  toCar.set(x, CRASH.lookY, CRASH.lookZ);
  // A blocker of length 4 raises the camera from 2.2 to 4.6.
  spot.y = Math.min(CRASH.highestY, CRASH.y + CRASH.riseByLength * rig.blockerLength(spot, toCar));
  target.pos.lerp(spot, rig.crashK);
  target.look.lerp(toCar, rig.crashK);
  target.fov = lerp(target.fov, CRASH.fov, rig.crashK);
}
