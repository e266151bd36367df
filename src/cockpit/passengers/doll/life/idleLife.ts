/** What a doll does while nothing happens: it looks to its neighbour, shifts about, blinks, and plays the fool. */
import { randRange } from '@/base/maths';
import type { PassengerSignals } from '../dollRecords';
import type { Passenger } from '../Passenger';
import { lookAtCamera, reportGlance, startPose } from '../poseModes';
import { IDLE_GAGS, type IdleGag, pickWeighted } from '../poses/idleGags';

/**
 * Writes the targets of an idle doll's pose frame by frame, from countdowns kept in idling that
 * are drawn anew from a range when they run out. Looking aside, flicking the eyes and shifting
 * about each set their own channels, and now and then a gag takes over through startPose. Blinking
 * runs on a clock of its own and touches no channel: blinkClosure works out the closing from the
 * time left.
 */
type Range = readonly [least: number, most: number];

/** How long the doll looks to its neighbour, and straight ahead. A driver keeps their eyes on the road. */
const LOOKS = {
  driver: { aside: [0.7, 1.6], ahead: [5, 12] },
  others: { aside: [1.1, 2.6], ahead: [2.2, 6.2] },
} as const satisfies Record<string, Record<string, Range>>;
/** The eyes go first, the head follows. */
const HEAD_AFTER_S = 0.17;
const ASIDE = { yaw: 0.78, eyesFirst: -0.62, eyesAfter: -0.22 } as const;
const LOOKED = { atCamera: 0.35, cameraS: [1.4, 3], blinks: 0.7 } as const;
const SACCADE = { everyS: [0.6, 2.4], x: 0.35, y: 0.25 } as const;
const SHIFT = { everyS: [6, 15], tilt: 0.03, roll: 0.02 } as const;
const GAG_EVERY_S: Range = [8, 18];
const CONTENT_CHEEK = 0.3;
const BLINK = { lastsS: 0.16, everyS: [2.2, 6.7], twice: 0.15, twiceS: 0.32 } as const;
const FRIDAY = 5;

const within = ([least, most]: Range): number => randRange(least, most);

export function stepIdle(doll: Passenger, signals: PassengerSignals, dt: number): void {
  // Must come before flickEyes, which adds to the pupX target set here.
  lookAside(doll, dt);
  flickEyes(doll, dt);
  shiftAbout(doll, dt);
  doll.pose.cheek.tgt = CONTENT_CHEEK;
  const { idling } = doll;
  idling.gagCooldown -= dt;
  if (idling.gagCooldown > 0) return;
  // Starts over even when no gag suits. The gag comes last in the frame, since startPose sets the
  // targets of all channels anew.
  idling.gagCooldown = within(GAG_EVERY_S);
  playTheFool(doll, signals);
}

function lookAside(doll: Passenger, dt: number): void {
  const { headed, idling, pose } = doll;
  idling.lookAt -= dt;
  if (idling.lookAt <= 0) {
    idling.lookingPilot = !idling.lookingPilot;
    const looks = headed ? LOOKS.driver : LOOKS.others;
    idling.lookAt = within(idling.lookingPilot ? looks.aside : looks.ahead);
    idling.yawDelay = HEAD_AFTER_S;
    if (!idling.lookingPilot) lookAtCamera(doll, within(LOOKED.cameraS), LOOKED.atCamera);
    if (Math.random() < LOOKED.blinks) startBlink(doll);
  }
  if (idling.yawDelay > 0) idling.yawDelay -= dt;
  // For the first 0.17 s of a look aside the yaw is still 0 and the pupils go to -0.62; then the
  // head turns to 0.78 and they fall back to -0.22.
  if (idling.yawDelay <= 0) idling.idleYaw = idling.lookingPilot ? ASIDE.yaw : 0;
  pose.yaw.tgt = idling.idleYaw;
  const eyes = idling.idleYaw > 0 ? ASIDE.eyesAfter : ASIDE.eyesFirst;
  pose.pupX.tgt = idling.lookingPilot ? eyes : 0;
}

/** For one frame only, which the springs turn into a twitch. */
function flickEyes({ idling, pose }: Passenger, dt: number): void {
  pose.pupY.tgt = 0;
  idling.sacc -= dt;
  if (idling.sacc > 0) return;
  idling.sacc = within(SACCADE.everyS);
  pose.pupX.tgt += (Math.random() - 0.5) * SACCADE.x;
  pose.pupY.tgt = (Math.random() - 0.5) * SACCADE.y;
}

function shiftAbout({ delay, idling, pose, time }: Passenger, dt: number): void {
  idling.shiftAt -= dt;
  if (idling.shiftAt <= 0) {
    idling.shiftAt = within(SHIFT.everyS);
    idling.shiftK = randRange(-1, 1);
  }
  pose.tilt.tgt = SHIFT.tilt * idling.shiftK;
  // The roll leans against the tilt, and delay shifts the waves so that dolls with different
  // delays don't sway in step.
  pose.roll.tgt = 0.015 * Math.sin(0.6 * time + 9 * delay) - SHIFT.roll * idling.shiftK;
  pose.pitch.tgt = 0.012 * Math.sin(0.43 * time + delay);
}

function playTheFool(doll: Passenger, { idleRoad }: PassengerSignals): void {
  const isFriday = new Date().getDay() === FRIDAY;
  // With rare at 20, a draw passes only up to 0.05, once in 20 times. What fails here also drops
  // out of the total weight.
  const suits = ({ fridayOnly, needsIdle, rare }: IdleGag): boolean =>
    (isFriday || !fridayOnly) && (idleRoad || !needsIdle) && !(rare && Math.random() * rare > 1);
  const gag = pickWeighted(Math.random, IDLE_GAGS.filter(suits));
  if (!gag) return;
  startPose(doll, 'gag', gag.pose);
  if (gag.glance) reportGlance(doll);
}

function startBlink({ idling }: Passenger): void {
  // A blink under way is not started again, which would make the lids jump.
  if (idling.blink <= 0) idling.blink = BLINK.lastsS;
}

export function stepBlink(doll: Passenger, dt: number): void {
  const { idling } = doll;
  if (idling.blink > 0) idling.blink -= dt;
  idling.blinkAt -= dt;
  if (idling.blinkAt > 0) return;
  startBlink(doll);
  // A second blink after 0.32 s finds the first one over, as that lasts 0.16 s.
  idling.blinkAt = Math.random() < BLINK.twice ? BLINK.twiceS : within(BLINK.everyS);
}

/** How far a blink has closed the eyes. */
export function blinkClosure({ idling }: Passenger): number {
  // Half a sine wave: 0 with 0.16 s left, 1 at 0.08 s, and 0 again at the end.
  return idling.blink > 0 ? Math.sin((Math.PI * idling.blink) / BLINK.lastsS) : 0;
}
