/** Lays hips, legs, torso, neck, arms and hands on a person's joints. */
import type { Object3D } from 'three';
import type { FigureDraft } from './FigureDraft';
import { mix, type Outfit, shade, torsoBetween, torsoRing, WHITE } from './figureOutline';
import { ellipsoid, lathe, limb, ring, softBox } from './figureShapes';

/**
 * Factor for x: −1 is the person's left, which lies at −x. Offsets with `-side` therefore point
 * toward the middle of the body.
 */
export type Side = -1 | 1;

/**
 * `hipWidth` widens the rings sideways only, so depth is the same for both bodies. The positive
 * centres set the hips slightly back, since the figure faces −z.
 */
export function addHips(draft: FigureDraft, { formal, hipWidth, look, pants }: Outfit, pelvis: Object3D): void {
  const hips = [
    ring(-0.095, 0.15 * hipWidth, 0.115, 0.012),
    ring(-0.03, 0.17 * hipWidth, 0.125, 0.012),
    ring(0.05, 0.16 * hipWidth, 0.115, 0.012),
    ring(0.105, 0.15 * hipWidth, 0.108, 0.014),
  ];
  draft.wear(lathe(hips), pants, pelvis);
  if (formal) draft.wear(lathe([ring(0.082, 0.153, 0.111, 0.014), ring(0.104, 0.151, 0.109, 0.014)]), 0x15110e, pelvis);
  else if (look.clothing !== 'moletom') {
    // Follows `hipWidth` as the hips do. 'moletom' reaches neither branch and goes without a belt.
    const belt = [ring(0.082, 0.153 * hipWidth, 0.111, 0.014), ring(0.108, 0.151 * hipWidth, 0.109, 0.014)];
    draft.wear(lathe(belt), 0x2a1d14, pelvis);
  }
}

/**
 * Thigh and shin hang from their own joints, and the ball at the knee fills the gap that opens
 * between them when the leg bends.
 */
export function addLeg(draft: FigureDraft, { look, pants }: Outfit, hip: Object3D, knee: Object3D): void {
  const loose = look.clothing === 'moletom';
  const width = loose ? 1.08 : 1;
  draft.wear(limb(0.37, 0.08 * width, 0.06 * width, 0.073 * width, 0.95), pants, hip, [0, 0.005, 0]);
  draft.wear(ellipsoid(0.062 * width, 0.06 * width, 0.062 * width, 8, 5), pants, knee);
  draft.wear(limb(0.365, 0.06 * width, loose ? 0.052 : 0.042, 0.054 * width, 0.95), pants, knee);
  // A band 0.04 long that starts 0.32 below the knee, so it ends at 0.36, just short of the shin's
  // end at 0.365.
  if (loose) draft.wear(limb(0.04, 0.056, 0.056), shade(pants, 0.8), knee, [0, -0.32, 0]);
}

/**
 * The pieces overlap so that no gap shows. Along z the upper spans −0.125 to 0.045, the toe about
 * −0.185 to −0.085, and the sole −0.195 to 0.075, past both. Only shoes that aren't formal get the
 * accent tab at the heel.
 */
export function addShoe(draft: FigureDraft, { formal, look }: Outfit, foot: Object3D): void {
  const upper = formal ? 0x1d1612 : mix(0xe7e4dc, look.clothColor, 0.12);
  draft.wear(softBox(0.088, 0.062, 0.17), upper, foot, [0, -0.048, -0.04]);
  draft.wear(softBox(0.086, 0.046, 0.1), upper, foot, [0, -0.057, -0.135], [0.12, 0, 0]);
  draft.wear(softBox(0.096, 0.02, 0.27), formal ? 0x0c0c0c : 0xf4f2ec, foot, [0, -0.07, -0.06]);
  if (!formal) draft.wear(softBox(0.03, 0.05, 0.02), look.accentColor, foot, [0, -0.045, 0.045]);
}

/** Bare under a vest, else in the colour of the clothes. */
export function addTorso(draft: FigureDraft, outfit: Outfit, chest: Object3D): void {
  const { cloth, look, torso, torsoWidth } = outfit;
  // Closed clothes are the torso itself in the colour of the cloth, with no skin beneath that
  // could show through.
  if (look.clothing !== 'regata') {
    draft.wear(lathe(torso), cloth, chest);
    return;
  }
  draft.skin(lathe(torso), chest);
  // The vest is the torso let out by 3.5 %, as two surfaces in the same place would flicker. The
  // neck ring at 0.465 is beyond the bounds, so the upper rim is taken at 0.445, between two
  // rings.
  const vest = [...torsoBetween(outfit, 1.035, -0.03, 0.43), torsoRing(outfit, 0.445, 1.04)];
  // Capped at the bottom only: the open top leaves the skin of shoulders and neck in view.
  draft.wear(lathe(vest, { caps: 'bottom' }), cloth, chest);
  draft.wear(
    lathe([ring(-0.02, 0.166 * torsoWidth, 0.114), ring(0.01, 0.162 * torsoWidth, 0.112)]),
    shade(cloth, 0.8),
    chest,
  );
}

/**
 * The wrist sits at the end of the forearm, found from the outfit's length, so a longer forearm
 * carries the hand along.
 */
export function addArm(draft: FigureDraft, outfit: Outfit, side: Side, shoulder: Object3D, elbow: Object3D): void {
  addUpperArm(draft, outfit, side, shoulder);
  addForearm(draft, outfit, elbow);
  const wrist = draft.spot(elbow, [0, -outfit.forearm.length, 0]);
  addHand(draft, outfit.female, side, wrist);
}

/**
 * One of three: a bare arm, a sleeve down to the elbow, or a bare arm with a half sleeve over it.
 * The ball at the shoulder sits 0.006 toward the body and covers the joint when the arm turns.
 */
function addUpperArm(draft: FigureDraft, outfit: Outfit, side: Side, shoulder: Object3D): void {
  const { look, longSleeves, sleeve, upperArm } = outfit;
  const { length, radius } = upperArm;
  const joint = [-side * 0.006, -0.008, 0] as const;
  if (look.clothing === 'regata') {
    draft.skin(ellipsoid(1.16 * radius, 1.06 * radius, 1.14 * radius, 8, 5), shoulder, joint);
    draft.skin(limb(length, radius, 0.82 * radius, 1.02 * radius), shoulder);
    return;
  }
  draft.wear(ellipsoid(1.18 * radius, 1.08 * radius, 1.16 * radius, 8, 5), sleeve, shoulder, joint);
  // 'social' isn't among the long sleeves, yet its sleeve covers the upper arm. `addForearm` then
  // leaves the forearm bare and lays a fold at the elbow.
  if (longSleeves || look.clothing === 'social') {
    draft.wear(limb(length, radius, 0.82 * radius, radius), sleeve, shoulder);
    return;
  }
  // The skin is thinner than usual so that it stays inside the sleeve: for 'm' without swell about
  // 0.050 at the shoulder, under a sleeve of 0.059 that is 0.145 long.
  draft.skin(limb(length, 0.95 * radius, 0.8 * radius), shoulder);
  const colour = look.clothing === 'camisa-time' ? look.accentColor : sleeve;
  draft.wear(limb(0.5 * length, 1.12 * radius, radius), colour, shoulder, [0, 0.004, 0]);
}

function addForearm(draft: FigureDraft, outfit: Outfit, elbow: Object3D): void {
  const { cloth, forearm, formal, longSleeves, look, sleeve } = outfit;
  const { length, radius } = forearm;
  if (longSleeves) {
    draft.wear(ellipsoid(1.1 * radius, 1.05 * radius, 1.1 * radius, 8, 5), sleeve, elbow);
    draft.wear(limb(length, 1.02 * radius, 0.88 * radius), sleeve, elbow);
    // Of the formal clothes only 'terno' has long sleeves, so it alone gets the white cuff.
    const cuff = formal ? WHITE : shade(sleeve, 0.8);
    // The cuff is 0.03 long and ends 0.004 above the wrist: on 'm' it runs from −0.236 to −0.266,
    // with the wrist at −0.27.
    draft.wear(limb(0.03, 0.95 * radius, 0.95 * radius), cuff, elbow, [0, 0.034 - length, 0]);
    return;
  }
  draft.skin(ellipsoid(1.05 * radius, radius, 1.05 * radius, 8, 5), elbow);
  draft.skin(limb(length, radius, 0.78 * radius), elbow);
  if (look.clothing === 'social') draft.wear(limb(0.05, 1.25 * radius, 1.2 * radius), shade(cloth, 0.93), elbow);
}

const HAND_WIDTH = { m: 0.078, f: 0.07 } as const;
/**
 * Shares of the finger length, starting on the thumb's side. `addHand` divides the width by four
 * fingers and three gaps, so the list has to keep four entries.
 */
const FINGERS = { gap: 0.0025, depth: 0.02, lengths: [1, 1.06, 0.98, 0.86] } as const;

function addHand(draft: FigureDraft, female: boolean, side: Side, wrist: Object3D): void {
  const width = HAND_WIDTH[female ? 'f' : 'm'];
  // Four fingers and three gaps fill the palm exactly: (0.078 − 0.0075) / 4 ≈ 0.0176 for 'm'.
  const finger = (width - 3 * FINGERS.gap) / 4;
  const length = female ? 0.044 : 0.048;
  draft.skin(softBox(width, 0.08, 0.03), wrist, [0, -0.04, 0]);
  draft.skin(ellipsoid(0.44 * width, 0.022, 0.018, 8, 4), wrist, [0, -0.004, 0]);
  draft.skin(ellipsoid(0.017, 0.03, 0.011, 6, 4), wrist, [-side * 0.27 * width, -0.036, -0.012]);
  FINGERS.lengths.forEach((share, nth) => {
    // Steps from the thumb's side across the palm. For 'm' the centres run from 0.0302 to −0.0302,
    // in steps of about 0.0201.
    const x = -side * ((width - finger) / 2 - nth * (finger + FINGERS.gap));
    const reach = share * length;
    // Fingers start at −0.07, which is 0.01 inside the palm, so different lengths still share one
    // root line.
    draft.skin(softBox(finger, reach, FINGERS.depth), wrist, [x, -0.07 - reach / 2, 0]);
  });
  const thumb = draft.spot(wrist, [-side * (width / 2 - 0.004), -0.026, -0.008], [0, 0, side * 0.5]);
  const lean = -side * 0.9;
  // Moves the centre of the box 0.0216 along its own tilted axis. As half its length is 0.024, the
  // thumb turns about a point just inside its root.
  const at = [0.0216 * Math.sin(lean), -0.0216 * Math.cos(lean), 0] as const;
  draft.skin(softBox(0.02, 0.048, 0.019), thumb, at, [0, 0, lean]);
}
