/** Arms with their sleeves, and hands whose fingers can close around something. */
import type { Bone } from 'three';
import type { FigureDraft } from '../FigureDraft';
import type { FigureArm } from '../FigureRig';
import { ellipsoid, limb, softBox } from '../figureShapes';
import { addTattoo } from './armTattoos';
import { type Outfit, type Side, shade, WHITE } from './figureOutline';

const SHOULDER_X = { m: 0.2, f: 0.178 } as const;
const HAND_WIDTH = { m: 0.078, f: 0.07 } as const;
const FINGER = { gap: 0.0025, depth: 0.02, length: { m: 0.048, f: 0.044 }, others: [1.06, 0.98, 0.86] } as const;

/**
 * Four fingers and three gaps fill the palm's width: for 'm', (0.078 - 0.0075) / 4 = 0.0176 a
 * finger. `armBones` and `addHand` both measure here, so the joints stay under their fingers.
 */
function handMeasures({ look: { body } }: Outfit) {
  const width = HAND_WIDTH[body];
  return { width, finger: (width - 3 * FINGER.gap) / 4, length: FINGER.length[body] };
}

/**
 * The elbow hangs from the shoulder, not from `upperS`, and the hand from the elbow, not from
 * `foreS`. Scaling a stretch bone therefore leaves the next joint in place, and whoever lengthens
 * the arm has to move that joint too.
 */
export function armBones(draft: FigureDraft, outfit: Outfit, side: Side, chest: Bone): FigureArm {
  const upperLen = outfit.upperArm.length;
  const foreLen = outfit.forearm.length;
  const { width, finger } = handMeasures(outfit);
  const shoulder = draft.bone(`sh${side}`, chest, [side * SHOULDER_X[outfit.look.body], 0.368, 0]);
  const upperS = draft.bone(`up${side}`, shoulder);
  const elbow = draft.bone(`el${side}`, shoulder, [0, -upperLen, 0]);
  const foreS = draft.bone(`fo${side}`, elbow);
  const hand = draft.bone(`ha${side}`, elbow, [0, -foreLen, 0]);
  // Finger joints lie on the side of the palm that faces the body's middle, where the thumb is.
  // For 'm' the index sits 0.0302 from the centre and the joint of the others 0.0101, one finger
  // and one gap further in.
  const index = draft.bone(`fi${side}a`, hand, [(-side * (width - finger)) / 2, -0.076, 0]);
  const others = draft.bone(`fi${side}b`, hand, [(-side * (finger + FINGER.gap)) / 2, -0.076, 0]);
  const thumb = draft.bone(`th${side}`, hand, [-side * (width / 2 - 0.004), -0.026, -0.008], [0, 0, side * 0.5]);
  const lengths = { upperLen, foreLen, upperBase: upperLen, foreBase: foreLen };
  const fingers = [index, others] as const;
  // The shoulder's position is cloned because the bone's own vector changes when the shoulder is
  // moved, and the base has to keep the built value.
  return { shoulder, upperS, elbow, foreS, hand, fingers, thumb, ...lengths, shoulderBase: shoulder.position.clone() };
}

/**
 * Needs the bones from `armBones`. `draft.part` is set before the pieces it names, so a new piece
 * belongs after the matching assignment. A `tattoo` of 0 means none.
 */
export function addArm(draft: FigureDraft, outfit: Outfit, side: Side, arm: FigureArm): void {
  draft.part = 'arms';
  addUpperArm(draft, outfit, side, arm);
  addForearm(draft, outfit, arm);
  if (outfit.look.tattoo && !outfit.longSleeves) {
    draft.part = 'tattoo';
    addTattoo(draft, outfit, side, arm);
  }
  draft.part = 'hands';
  addHand(draft, outfit, side, arm);
}

/**
 * Skin is laid only where it can show: the whole upper arm with 'regata', none under a full
 * sleeve, and the whole arm beneath a short one. The ellipsoid at the shoulder fills the joint
 * when the arm is raised.
 */
function addUpperArm(draft: FigureDraft, outfit: Outfit, side: Side, { shoulder, upperS }: FigureArm): void {
  const { look, longSleeves, sleeve, upperArm } = outfit;
  const { length, radius } = upperArm;
  const joint = [-side * 0.006, -0.008, 0] as const;
  if (look.clothing === 'regata') {
    draft.skin(ellipsoid(1.16 * radius, 1.06 * radius, 1.14 * radius, 8, 5), shoulder, joint);
    draft.skin(limb(length, radius, 0.82 * radius, { middle: 1.02 * radius }), upperS);
    return;
  }
  draft.wear(ellipsoid(1.18 * radius, 1.08 * radius, 1.16 * radius, 8, 5), sleeve, shoulder, joint);
  if (longSleeves || look.clothing === 'social') {
    draft.wear(limb(length, radius, 0.82 * radius, { middle: radius }), sleeve, upperS);
    return;
  }
  draft.skin(limb(length, 0.95 * radius, 0.8 * radius), upperS);
  // The loose sleeve covers 82% of the upper arm, the usual one half of it. At that half the skin
  // has narrowed to 0.875 of the radius, which leaves the sleeve's edge standing clear at 1.
  const short =
    look.top === 'larga'
      ? limb(0.82 * length, 1.32 * radius, 1.24 * radius)
      : limb(0.5 * length, 1.12 * radius, radius);
  draft.wear(short, look.clothing === 'camisa-time' ? look.accentColor : sleeve, upperS, [0, 0.004, 0]);
}

function addForearm(draft: FigureDraft, outfit: Outfit, { elbow, foreS }: FigureArm): void {
  const { cloth, forearm, formal, longSleeves, look, sleeve } = outfit;
  const { length, radius } = forearm;
  if (longSleeves) {
    draft.wear(ellipsoid(1.1 * radius, 1.05 * radius, 1.1 * radius, 8, 5), sleeve, elbow);
    draft.wear(limb(length, 1.02 * radius, 0.88 * radius), sleeve, foreS);
    const cuff = formal ? WHITE : shade(sleeve, 0.8);
    // The cuff starts 0.034 above the wrist and is 0.03 long, so it ends 0.004 short of the hand.
    // It is wider than the sleeve's end, 0.95 against 0.88 of the radius, and so stays visible.
    draft.wear(limb(0.03, 0.95 * radius, 0.95 * radius), cuff, foreS, [0, 0.034 - length, 0]);
    return;
  }
  draft.skin(ellipsoid(1.05 * radius, radius, 1.05 * radius, 8, 5), elbow);
  draft.skin(limb(length, radius, 0.78 * radius), foreS);
  // The sleeve of 'social' ends in this band just below the elbow. It hangs on `foreS` and so
  // bends with the forearm.
  if (look.clothing === 'social') draft.wear(limb(0.05, 1.25 * radius, 1.2 * radius), shade(cloth, 0.93), foreS);
}

function addHand(draft: FigureDraft, outfit: Outfit, side: Side, { hand, fingers, thumb }: FigureArm): void {
  const { width, finger, length } = handMeasures(outfit);
  draft.skin(softBox(width, 0.08, 0.03), hand, [0, -0.04, 0]);
  draft.skin(ellipsoid(0.44 * width, 0.022, 0.018, 8, 4), hand, [0, -0.004, 0]);
  draft.skin(ellipsoid(0.017, 0.03, 0.011, 6, 4), hand, [-side * 0.27 * width, -0.036, -0.012]);
  // Puts the finger's upper end 0.006 above its joint, inside the palm, so that no gap opens when
  // it bends.
  const addFinger = (bone: Bone, reach: number, x: number): void =>
    draft.skin(softBox(finger, reach, FINGER.depth), bone, [x, 0.006 - reach / 2, 0]);
  addFinger(fingers[0], length, 0);
  FINGER.others.forEach((share, nth) => {
    // All three hang on one bone and close together. They step away from the index by a finger and
    // a gap, with lengths of 1.06, 0.98 and 0.86 times the index finger's.
    addFinger(fingers[1], share * length, side * nth * (finger + FINGER.gap));
  });
  const lean = -side * 0.9;
  // Moves the box's centre 0.0216 along its own tilted axis. Half its length is 0.024, so the
  // upper end passes the joint by 0.0024 and the thumb turns about its root.
  const at = [0.0216 * Math.sin(lean), -0.0216 * Math.cos(lean), 0] as const;
  draft.skin(softBox(0.02, 0.048, 0.019), thumb, at, [0, 0, lean]);
}
