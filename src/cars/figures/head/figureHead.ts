/** Puts a head together, and answers what moves on it. */
import { type Bone, Group, TorusGeometry } from 'three';
import { GOLD, type Outfit, SIDES } from '../body/figureOutline';
import type { FigureDraft } from '../FigureDraft';
import type { FigureEye, FigureFace, FigureMouth } from '../FigureRig';
import { lathe, softBox } from '../figureShapes';
import { addBrow, addEye, EYE_Y } from './eyes';
import { addHair } from './figureHair';
import { type HeadDraft, headDraft } from './headDraft';
import { addMask } from './masks';
import { addMouth, MOUTH_Y } from './mouth';
import { SKULL_TOP } from './skull';

/**
 * Builds a head in stages on one shared HeadDraft: the skull and its features first, then the
 * hair, then the mask. The skull answers where the surface lies, and maskM pushes the glasses out
 * when a mask is worn. headSteps pauses between stages, so its caller has to run it to the end to
 * receive the joints. bareFace answers with the same shape of object but lays no geometry. The
 * front of a head is −z, so a smaller z lies further forward.
 */
const LENS = 0x07080b;
/** Without hair, a mask is the highest thing on a head. */
const MASK_TOP = 0.2335;

/**
 * The part name on the draft stands until it is set again, so the ears still run under 'face'.
 * Keep each assignment ahead of the pieces it covers.
 */
export function* headSteps(draft: FigureDraft, outfit: Outfit, neck: Bone, head: Bone): Generator<void, FigureFace> {
  const on = headDraft(draft, outfit, neck, head);
  const { look } = outfit;
  const { skull, masked } = on;
  draft.part = 'skull';
  draft.skin(lathe(skull.rings, { sides: 16 }), head);
  draft.part = 'face';
  draft.skin(softBox(0.014, 0.012, 0.0025), head, [0, 0.07, skull.face(0, 0.088).z + 0.0012]);
  if (!masked) addEars(on);
  // Left and right come from the order of SIDES alone; turning that order round would swap the
  // joints.
  const [eyeL, eyeR] = SIDES.map((side) => addEye(on, side));
  draft.part = 'brows';
  const [browL, browR] = SIDES.map((side) => addBrow(on, side));
  draft.part = 'mouth';
  const mouth = addMouth(on);
  const mouthAnchor = new Group();
  mouthAnchor.position.set(0, MOUTH_Y, skull.face(0, MOUTH_Y).z);
  head.add(mouthAnchor);
  draft.part = 'glasses';
  if (look.glasses) addGlasses(on);
  draft.part = 'beard';
  if (look.facial === 'bigode' && !masked) addMoustache(on);
  if (look.facial === 'barba' && !masked) addBeard(on);
  yield;
  const hair = addHair(on);
  yield;
  if (look.mask) addMask(on, look.mask);
  yield;
  // The mask's own height counts only when no hair was drawn; otherwise the height that addHair
  // answers stands, even with a mask on.
  const hairTop = look.mask && !hair.drawn ? MASK_TOP : hair.top;
  const { tail: hairTail, sway: hairSway, brim } = hair;
  return { eyeL, eyeR, browL, browR, mouth, mouthAnchor, hairTail, hairSway, brim, hairTop };
}

/** A driver sees the world from in here: nothing is laid, but whoever animates a face finds all of its joints. */
export function bareFace(draft: FigureDraft, head: Bone): FigureFace {
  const [eyeL, eyeR] = SIDES.map((): FigureEye => {
    // The names must stand in the order of the destructured joints. Both eyes use the same six
    // names, so a bone cannot be told from its twin by name.
    const [group, pupil, lidU, lidL, arc, lash] = ['de', 'dp', 'dlu', 'dll', 'dha', 'dlc'].map((name) =>
      draft.bone(name, head),
    );
    return { group, pupil, lidU, lidL, arc, lash };
  });
  const [browL, browR] = ['dbl', 'dbr'].map((name) => draft.bone(name, head));
  // All seven joints hang straight from the head, whereas addMouth hangs six of them from the
  // group.
  const [group, left, right, jaw, cavity, teeth, tongue] = Array.from({ length: 7 }, () => draft.bone('dm', head));
  const mouth: FigureMouth = { group, left, right, jaw, cavity, teeth, tongue };
  const mouthAnchor = new Group();
  head.add(mouthAnchor);
  return { eyeL, eyeR, browL, browR, mouth, mouthAnchor, hairTail: null, hairSway: [], brim: null, hairTop: SKULL_TOP };
}

function addEars({ draft, outfit, skull, head }: HeadDraft): void {
  const { rx } = skull.ringAt(0.105);
  for (const side of SIDES) {
    draft.skin(softBox(0.012, 0.044, 0.03), head, [side * (rx - 0.002), 0.105, 0], [0, 0, side * 0.08]);
  }
  // It stands outside the loop, so one ear wears it, the one at +x. A masked head has none, as its
  // ears are never added.
  if (outfit.look.earring)
    draft.wear(new TorusGeometry(0.014, 0.003, 4, 10), GOLD, head, [rx + 0.004, 0.078, 0], [0, Math.PI / 2, 0]);
}

function addGlasses({ draft, outfit, skull, head, eyeX, maskM }: HeadDraft): void {
  const { accentColor } = outfit.look;
  const { yaw, z: faceZ } = skull.face(eyeX, EYE_Y);
  // A mask moves the frame forward by 0.3 × 0.009 = 0.0027, on top of the usual 0.0175.
  const z = faceZ - 0.0175 - 0.3 * maskM;
  const frameX = eyeX + 0.021 + 0.3 * maskM;
  const templeX = skull.ringAt(0.128).rx + 0.0065 + 1.5 * maskM;
  // Each arm runs from just behind the frame, at z + 0.003, back to z = 0, going outward by outX
  // on the way. With outX 0.03 and backZ 0.04 it would be 0.05 long.
  const [outX, backZ] = [templeX - frameX, -(z + 0.003)];
  for (const side of SIDES) {
    const turn = [0, -side * 0.5 * yaw, 0] as const;
    draft.wear(softBox(0.046, 0.033, 0.005), accentColor, head, [side * eyeX, 0.12, z], turn);
    draft.wear(softBox(0.04, 0.027, 0.003), LENS, head, [side * eyeX, 0.12, z - 0.002], turn);
    const middle = [(side * (frameX + templeX)) / 2, 0.128, (z + 0.003) / 2] as const;
    const arm = softBox(0.005, 0.006, Math.hypot(outX, backZ));
    draft.wear(arm, accentColor, head, middle, [0, side * Math.atan2(outX, backZ), 0]);
  }
  // The smaller z is the one further forward, so the bridge clears the middle of the face and
  // never falls behind the lenses. Its width reaches about a millimetre into each frame.
  const bridgeZ = Math.min(skull.face(0, EYE_Y).z - 0.004 - maskM, z);
  draft.wear(softBox(2 * (eyeX - 0.022), 0.006, 0.006), accentColor, head, [0, 0.126, bridgeZ]);
}

function addMoustache({ draft, outfit, skull, head }: HeadDraft): void {
  const { facialColor, hairColor } = outfit.look;
  const { yaw, z } = skull.face(0.016, 0.066);
  for (const side of SIDES) {
    const turn = [0, -0.9 * side * yaw, -0.18 * side] as const;
    // Each half is 0.04 wide and centred 0.017 from the middle, so the two overlap there. A facial
    // colour of 0 is black and still wins over the hair's colour.
    draft.wear(softBox(0.04, 0.014, 0.014), facialColor ?? hairColor, head, [side * 0.017, 0.064, z - 0.002], turn);
  }
}

function addBeard({ draft, outfit, skull, head }: HeadDraft): void {
  const colour = outfit.look.facialColor ?? outfit.look.hairColor;
  draft.wear(softBox(0.13, 0.055, 0.0045), colour, head, [0, 0.012, skull.face(0, 0.012).z + 0.0035]);
  for (const side of SIDES) {
    draft.wear(softBox(0.02, 0.085, 0.012), colour, head, [side * 0.058, 0.04, skull.face(0.05, 0.04).z]);
    const burnX = skull.ringAt(0.08).rx + 0.002;
    draft.wear(softBox(0.012, 0.07, 0.04), colour, head, [side * burnX, 0.08, 0.012]);
  }
  // This strip lies 0.008 ahead of the face at mouth height, which is why addMouth brings the
  // mouth forward for 'barba'.
  draft.wear(softBox(0.04, 0.012, 0.012), colour, head, [0, 0.062, skull.face(0, MOUTH_Y).z - 0.008]);
}
