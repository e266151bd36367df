/** What players make the dolls in a car do: gestures, dances, jokes of the dashboard, slaps, and things for the voice. */
import { keysOf } from '@/base/fields';
import { randPick } from '@/base/maths';
import { GONE } from '@/cars/figures/head/eyes';
import { EMOTES, READY_DANCES, type VoicePropId } from '../emotes';
import type { DollPose } from './dollRecords';
import { landAtOnce } from './ejectSeat';
import { coversHead } from './fit/headProps';
import type { Passenger } from './Passenger';
import { endMode, hardReset, impulse, lookAtCamera, reportGlance, startPose } from './poseModes';
import { EMOTE_POSES } from './poses/emotePoses';
import { DANCE_SCRIPTS } from './poses/motionScripts';
import { CHEER_POSE } from './poses/reactionPoses';

/** All dances are this pose; what tells them apart is how it moves. */
const DANCE_POSE: DollPose = {
  hold: 5.2,
  antic: 0.16,
  eyes: 'happy',
  brows: 'up',
  mouth: 'grin',
  handL: 'fist',
  handR: 'fist',
  fx: [{ t: 0.3, kind: 'note', at: 'top', every: 0.9, until: 5 }],
};

const HORN_POSE: DollPose = {
  hold: 0.7,
  eyes: 'wide',
  brows: 'up',
  mouth: 'o',
  n: { squash: -0.14, hop: 0.05, lL: 1.1, oL: 0.8, bL: 1.1, lR: 1.1, oR: 0.8, bR: 1.1, shL: 1, shR: 1 },
  fx: [{ t: 0, kind: 'bang', at: 'top' }],
};

const AIRCON_POSE: DollPose = {
  hold: 4.2,
  eyes: 'tremble',
  brows: 'worried',
  mouth: 'teeth',
  n: { lL: 0.5, oL: -0.9, bL: 2.4, lR: 0.5, oR: -0.9, bR: 2.4, squash: 0.05, shL: 0.8, shR: 0.8 },
  script: 'panic',
  fx: [{ t: 0.2, kind: 'drop', at: 'mouth', every: 1.1, until: 4 }],
};

const SLAPPING_POSE: DollPose = {
  hold: 0.75,
  antic: 0.1,
  eyes: 'angry',
  brows: 'angry',
  mouth: 'teeth',
  handR: 'flat',
  n: { yaw: 0.55, lR: 1.25, oR: -0.7, bR: 0.25, twist: -0.12, lean: 0.08 },
  script: 'swat',
};

const SLAPPED_POSE: DollPose = {
  hold: 1.3,
  eyes: 'swirl',
  brows: 'worried',
  mouth: 'worry',
  n: { pitch: 0.1 },
  fx: [
    { t: 0, kind: 'boom' },
    { t: 0.1, kind: 'dizzy', n: 2 },
  ],
};

const TALKING_POSE: DollPose = {
  hold: 2.2,
  brows: 'up',
  mouth: 'open',
  n: { yaw: 0.5, cheek: 0.6 },
  script: 'talk',
};

/** What a slap does to the head at once, before the springs catch it. */
const KNOCK = { roll: 0.5, rollSpeed: 6, yaw: 0.55, yawSpeed: 5, squash: 0.2, sway: 0.5 } as const;
const GLANCE = { emote: { seconds: 2.2, chance: 0.35 }, slap: { seconds: 1.6, chance: 0.5 } } as const;
const HORN_JOLT = 0.6;
const COLD_S = 4.5;
const RED_CHEEK_S = 1;

/** Whatever a doll does by itself gives way to its player. */
function yieldToPlayer(doll: Passenger): void {
  const { mode } = doll.act;
  if (mode === 'gag' || mode === 'reaction' || mode === 'dance') endMode(doll);
}

export function emote(doll: Passenger, id: string): void {
  yieldToPlayer(doll);
  const chosen = EMOTES.find((one) => one.id === id);
  if (!chosen) {
    startPose(doll, 'gag', CHEER_POSE);
    return;
  }
  startPose(doll, 'gag', EMOTE_POSES[chosen.id]);
  lookAtCamera(doll, GLANCE.emote.seconds, GLANCE.emote.chance);
  if ('sound' in chosen) doll.host.play(chosen.sound);
  reportGlance(doll);
}

/** Any dance, unless the player asks for one. */
export function dance(doll: Passenger, id?: string): void {
  if (id !== undefined) yieldToPlayer(doll);
  const chosen = id === undefined ? randPick(READY_DANCES) : READY_DANCES.find((one) => one.id === id);
  if (!chosen) {
    startPose(doll, 'dance', CHEER_POSE);
    return;
  }
  if (startPose(doll, 'dance', DANCE_POSE)) doll.act.script = DANCE_SCRIPTS[chosen.id];
  reportGlance(doll);
}

/** The funny horn, or the air conditioning at full blast. It shakes everybody, but only one of them sounds it. */
export function gadget(doll: Passenger, kind: 'buzina' | 'ar', { quiet = false } = {}): void {
  if (kind === 'ar') {
    doll.marks.acT = COLD_S;
    startPose(doll, 'gag', AIRCON_POSE);
    return;
  }
  if (!quiet) doll.host.play(Math.random() < 0.5 ? 'hornDuck' : 'hornClown');
  if (doll.act.mode !== 'idle') return;
  startPose(doll, 'gag', HORN_POSE);
  doll.sway.dBump.v += HORN_JOLT;
}

export function talk(doll: Passenger): void {
  yieldToPlayer(doll);
  startPose(doll, 'gag', TALKING_POSE);
}

export function slapGive(doll: Passenger): void {
  yieldToPlayer(doll);
  startPose(doll, 'gag', SLAPPING_POSE);
}

/** Nothing is more important than a slap. */
export function slap(doll: Passenger): void {
  const { pose, ys, marks, host } = doll;
  if (doll.ejecting) landAtOnce(doll);
  hardReset(doll);
  startPose(doll, 'slap', SLAPPED_POSE);
  pose.roll.cur += KNOCK.roll * ys;
  pose.roll.vel += KNOCK.rollSpeed * ys;
  pose.yaw.cur -= KNOCK.yaw * ys;
  pose.yaw.vel -= KNOCK.yawSpeed * ys;
  pose.squash.cur += KNOCK.squash;
  impulse(doll, 0, -KNOCK.sway * ys);
  marks.slapT = RED_CHEEK_S;
  lookAtCamera(doll, GLANCE.slap.seconds, GLANCE.slap.chance);
  host.play('slap');
  reportGlance(doll);
}

/** A driver's hands stay on the wheel. */
export function voiceVisual(doll: Passenger, id: VoicePropId | 'none'): void {
  doll.voiceId = id;
  // A hand that rests would not come up for it.
  doll.idling.calmT = 0;
  const { brim, voiceProps } = doll.rig;
  brim?.scale.setScalar(coversHead(id) ? GONE : 1);
  for (const name of keysOf(voiceProps)) {
    const inHand = name === 'helio' || name === 'megafone';
    voiceProps[name].visible = name === id && !(inHand && doll.isDriver);
  }
}
