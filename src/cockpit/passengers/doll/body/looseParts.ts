/** What moves along with a doll: the things that it holds or wears, its hair and clothes, and the colour of its skin. */
import { Color, Mesh } from 'three';
import { clamp } from '@/base/maths';
import { tintKitMat } from '@/cars/figures/MatKit';
import type { VoicePropId } from '../../emotes';
import type { Passenger } from '../Passenger';
import type { Moment } from './Moment';

/**
 * Shows the thing in a doll's hand, swings its hair, tie and hood strings, and tints its skin.
 * These steps don't call each other, but two of them lean on the torso step: the hair reads the
 * head's roll and pitch from the moment, and the shiver of a frozen head is written over the
 * position that step has reset. The tint's timers live in the doll's marks and are counted down
 * here.
 */
const BUBBLE = { apartM: 0.12, speed: 0.1, riseM: 0.3, bottomM: -0.04 } as const;
const BOOST_FLUTTER = 0.45;
const FROZEN = { colour: new Color(0x9fd0ff), share: 0.4, shiverM: 0.003, pace: 28 } as const;
const SLAPPED = { colour: new Color(0xff5a5a), share: 0.5 } as const;
/** These take both hands, or the right one at least. */
const HAND_VOICES: ReadonlySet<VoicePropId | 'none'> = new Set(['helio', 'megafone'] as const);

const tint = new Color();

export function showProps({ act, isDriver, rig, time, voiceId }: Passenger): void {
  const held = isDriver || HAND_VOICES.has(voiceId) ? null : act.prop;
  rig.phoneProp.visible = held === 'phone';
  rig.pastelProp.visible = held === 'pastel';
  rig.micProp.visible = held === 'mic';
  rig.drumProp.visible = held === 'drum';
  if (voiceId !== 'aquario') return;
  for (const part of rig.voiceProps.aquario.children) {
    if (!(part instanceof Mesh)) continue;
    const { bubble, fish } = part.userData;
    if (fish) part.rotation.y = 0.5 * Math.sin(1.6 * time);
    else if (bubble !== undefined) {
      // The remainder sends a bubble back to the bottom: number 2 at time 1 gives 0.34 % 0.3 =
      // 0.04, so it sits at 0.
      part.position.y = ((BUBBLE.apartM * bubble + BUBBLE.speed * time) % BUBBLE.riseM) + BUBBLE.bottomM;
    }
  }
}

/** Hair lags behind the head, and the wind of speed lifts whatever hangs. */
export function swingHair({ rig, sway, time, ys }: Passenger, moment: Moment, boosting: boolean): void {
  const { headPitch, headRoll, shakePitch, speedK } = moment;
  const flutter = Math.min(1, speedK + (boosting ? BOOST_FLUTTER : 0));
  const wind = 0.12 * flutter;
  const lagLat = clamp(sway.dHLat.x - sway.hairLat.x, -0.6, 0.6);
  const lagLon = clamp(sway.dHLon.x - sway.hairLon.x, -0.6, 0.6);
  const aside = 0.9 * lagLat - 0.22 * sway.dLat.x - 0.25 * headRoll;
  // The head's pitch already contains the shaking, which is taken out again so that it doesn't
  // tilt the hair.
  const ahead = 0.8 * lagLon - 0.18 * sway.dLon.x - 0.2 * (headPitch - shakePitch);
  for (const { bone, k, x0, x1, z } of rig.hairSway) {
    bone.rotation.z = clamp(aside * k, -z, z);
    bone.rotation.x = clamp(ahead * k, x0, x1);
  }
  if (rig.hairTail) {
    rig.hairTail.rotation.x = clamp(1.3 * ahead - wind - 0.05 + 0.03 * flutter * Math.sin(9 * time), -0.35, 0.04);
    // Never into the shoulder on the door's side.
    rig.hairTail.rotation.z = ys * clamp(1.3 * ys * aside, -0.45, 0);
  }
  if (rig.tie) {
    // At full flutter the wind alone gives 0.08 to 0.16; a dLon.x of -1 adds 0.25, and the clamp
    // stops it at 0.35.
    const swing = wind + 0.04 * flutter * Math.sin(11 * time) - 0.25 * sway.dLon.x;
    rig.tie.rotation.x = clamp(swing, 0, 0.35);
  }
  for (let nth = 0; nth < rig.hoodStrings.length; nth++) {
    const swing = 0.6 * wind + 0.04 * flutter * Math.sin(10 * time + nth) - 0.2 * sway.dLon.x;
    rig.hoodStrings[nth].rotation.x = clamp(swing, 0, 0.3);
  }
}

/** Blue with cold, or red where a slap has landed. */
export function tintSkin({ marks, rig, time }: Passenger, dt: number): void {
  // The flag outlives the timers by one call, and that call paints the plain skin back. After it,
  // nothing is done until a timer is set again.
  if (!marks.tinted && marks.acT <= 0 && marks.slapT <= 0) return;
  tint.copy(rig.skinBase);
  marks.tinted = marks.acT > 0 || marks.slapT > 0;
  if (marks.acT > 0) {
    marks.acT -= dt;
    // Full strength until the last second, then fading: 0.5 s left gives a blend of 0.2.
    const cold = clamp(marks.acT, 0, 1);
    tint.lerp(FROZEN.colour, FROZEN.share * cold);
    rig.head.position.x = FROZEN.shiverM * cold * Math.sin(FROZEN.pace * time);
  }
  if (marks.slapT > 0) {
    marks.slapT -= dt;
    // Laid over the cold tint, and fades during the last half second.
    tint.lerp(SLAPPED.colour, SLAPPED.share * clamp(2 * marks.slapT, 0, 1));
  }
  tintKitMat(rig.skinMat, tint);
}
