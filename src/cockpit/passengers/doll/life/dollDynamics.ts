/** How a doll feels the road and looks around: the springs of its pose, the sway of its body, and where its eyes go. */
import { Vector3, type Vector3Like } from 'three';
import { clamp, damp } from '@/base/maths';
import type { PassengerSignals } from '../dollRecords';
import type { Passenger } from '../Passenger';
import { lookAtCamera } from '../poseModes';
import { tickGlances } from './sharedGlance';

/**
 * Moves a doll on by one frame of dt seconds, working on the passenger it is handed. One step
 * pulls the pose channels towards their tgt, another passes the car's forces from spring to spring
 * down to the hair. The two gaze steps turn a point of the world into yaw and pitch as the doll
 * sees it, and fade a blend in and out, so that a look never starts or stops with a jerk. Both go
 * through the one vector seen, so its content must be used before the next point is measured.
 */
const SPRING = { stepS: 0.012, face: { pull: 420, drag: 33 }, body: { pull: 125, drag: 15.5 } } as const;
/** Startled, a body moves faster and overshoots. */
const STARTLED = { pull: 1.35, drag: Math.sqrt(1.35) * 0.78 } as const;

const SWAY_STEP_S = 0.01;
/** The eyes, over the doll's root. */
const EYE_M = 0.735;
const CAMERA = { behind: 2.2, seen: 0.002, easeIn: 9, easeOut: 5 } as const;
const SHARED_LOOK = { leastS: 1.8, moreS: 0.8, stagger: 1.2, jitterS: 0.25 } as const;
const POINT = {
  farthest: 2.4,
  deadBand: 0.06,
  fresh: 0.02,
  easeIn: 3.5,
  easeOut: 2.2,
  headShare: 1.2,
} as const;

const seen = new Vector3();

export function stepSprings({ act, channels }: Passenger, dt: number): void {
  const startled = act.mode === 'slap' || act.mode === 'reaction';
  const pullK = startled ? STARTLED.pull : 1;
  const dragK = startled ? STARTLED.drag : 1;
  const facePull = SPRING.face.pull * pullK;
  const faceDrag = SPRING.face.drag * dragK;
  const bodyPull = SPRING.body.pull * pullK;
  const bodyDrag = SPRING.body.drag * dragK;
  // A long frame is cut up, as stiff springs go unstable in big steps: 0.05 s makes 5 steps of
  // 0.01 s. At least one step keeps a dt of 0 from dividing 0 by 0.
  const steps = Math.max(1, Math.ceil(dt / SPRING.stepS));
  const h = dt / steps;
  for (const channel of channels) {
    const pull = channel.isFace ? facePull : bodyPull;
    const drag = channel.isFace ? faceDrag : bodyDrag;
    for (let step = 0; step < steps; step++) {
      // Velocity first, then position with the new velocity; the other way round the swinging
      // would gain energy.
      channel.vel += (pull * (channel.tgt - channel.cur) - drag * channel.vel) * h;
      channel.cur += channel.vel * h;
    }
  }
}

export function stepBody({ sway }: Passenger, { latG = 0, longG = 0 }: PassengerSignals, dt: number): void {
  const { dLat, dLon, dHLat, dHLon, dBump, hairLat, hairLon } = sway;
  dLat.to = clamp(latG, -1, 1);
  dLon.to = clamp(longG, -1, 1);
  const steps = Math.max(1, Math.ceil(dt / SWAY_STEP_S));
  const h = dt / steps;
  for (let step = 0; step < steps; step++) {
    dLat.step(h);
    dLon.step(h);
    // Each spring aims at where the one before it is now, so the order within a step makes the
    // hair trail last.
    dHLat.to = dLat.x;
    dHLat.step(h);
    dHLon.to = dLon.x;
    dHLon.step(h);
    // Gets no target here; impulse sets it going by adding to its velocity.
    dBump.step(h);
    hairLat.to = dHLat.x;
    hairLat.step(h);
    hairLon.to = dHLon.x - 0.6 * dBump.x;
    hairLon.step(h);
  }
}

/** A point of the world, from the doll's eyes. */
function fromEyes({ rig }: Passenger, point: Vector3Like): Vector3 {
  rig.root.worldToLocal(seen.copy(point));
  seen.y -= EYE_M;
  return seen;
}

/**
 * In radians, 0 along -z and positive towards -x: a point at x -1, z -1 gives about 0.79.
 */
const yawTo = ({ x, z }: Vector3): number => Math.atan2(-x, -z);
const pitchTo = ({ x, y, z }: Vector3): number => Math.atan2(y, Math.sqrt(x * x + z * z));

export function stepCamLook(doll: Passenger, { camPos }: PassengerSignals, dt: number): void {
  const { act, delay, gaze } = doll;
  const token = tickGlances();
  // A doll that is busy uses up the token too, so it skips this glance instead of catching up
  // later.
  if (gaze.seenToken !== token) {
    gaze.seenToken = token;
    if (act.mode === 'idle') {
      const stagger = SHARED_LOOK.stagger * delay + SHARED_LOOK.jitterS * Math.random();
      lookAtCamera(doll, SHARED_LOOK.leastS + SHARED_LOOK.moreS * Math.random(), 1, stagger);
    }
  }
  if (gaze.camDelay > 0) gaze.camDelay -= dt;
  // camLookT includes the delay and runs down during it, so the look itself still lasts the
  // seconds asked for.
  const looks = gaze.camLookT > 0 && gaze.camDelay <= 0 && act.mode !== 'eject' && !!camPos;
  if (gaze.camLookT > 0) gaze.camLookT -= dt;
  gaze.camBlend = damp(gaze.camBlend, looks ? 1 : 0, looks ? CAMERA.easeIn : CAMERA.easeOut, dt);
  if (!camPos || !(looks || gaze.camBlend > CAMERA.seen)) return;
  fromEyes(doll, camPos);
  gaze.camYaw = yawTo(seen);
  gaze.camPitch = pitchTo(seen);
  // Beyond 2.2 radians, about 126 degrees to either side, the look is dropped at once, and fades
  // in from 0 when the camera comes round again.
  if (Math.abs(gaze.camYaw) <= CAMERA.behind) return;
  gaze.camYaw = 0;
  gaze.camPitch = 0;
  gaze.camBlend = 0;
}

/** Follows something on the road, slowly and not for every twitch of it. */
export function stepAim(doll: Passenger, { lookAt }: PassengerSignals, dt: number): void {
  const { act, gaze, pose, ys } = doll;
  const aims = !!lookAt && (act.mode === 'idle' || act.mode === 'reaction');
  if (lookAt && aims) {
    const isFresh = gaze.poiBlend < POINT.fresh;
    fromEyes(doll, lookAt);
    let yaw = yawTo(seen);
    // Right behind, the head stays turned to the side that it is on.
    if (Math.abs(yaw) > POINT.farthest) yaw = POINT.farthest * Math.sign(gaze.poiYawT || yaw);
    const pitch = pitchTo(seen);
    // The target stays put until the point has moved by more than 0.06 radians; a fresh look takes
    // it as it is.
    if (isFresh || Math.abs(yaw - gaze.poiYawT) > POINT.deadBand) gaze.poiYawT = yaw;
    if (isFresh || Math.abs(pitch - gaze.poiPitchT) > POINT.deadBand) gaze.poiPitchT = pitch;
    if (isFresh) {
      // A new look sets out from the yaw of the pose, not from where the last one ended.
      gaze.aimYaw.jump(ys * pose.yaw.cur * POINT.headShare);
      gaze.aimPitch.jump(0);
    }
  }
  gaze.poiBlend = damp(gaze.poiBlend, aims ? 1 : 0, aims ? POINT.easeIn : POINT.easeOut, dt);
  gaze.aimYaw.to = gaze.poiYawT;
  gaze.aimYaw.step(dt);
  gaze.aimPitch.to = gaze.poiPitchT;
  gaze.aimPitch.step(dt);
}
