/** Lays a person's face on their head: at rest, with a closed smile. */
import { type Object3D, SphereGeometry, TorusGeometry } from 'three';
import type { DollLook } from './dollLook';
import type { FigureDraft, Place } from './FigureDraft';
import { GOLD, mix, shade, WHITE } from './figureOutline';
import { ellipsoid, lathe, softBox } from './figureShapes';
import type { Skull } from './skull';

const SIDES = [-1, 1] as const;
/**
 * `spacing` is the distance of each eye from the middle, not between the two. `radius` also sizes
 * the socket of the lids.
 */
const EYE = { y: 0.118, spacing: { m: 0.037, f: 0.037 * 0.96 }, radius: 0.023 } as const;
const BROW_Y = 0.147;
/**
 * `openShare` is the part of the full opening that shows at rest: 0.0125 × 0.09 ≈ 0.0011 of half
 * height.
 */
const MOUTH = { y: 0.046, halfWidth: 0.0195, openShare: 0.09 } as const;
/** How far the lids are closed when nothing happens. */
const LIDS = { upper: 0.16, lower: 0.136 } as const;
const BLACK = 0x050407;
const LASHES = 0x1a1210;
const LENS = 0x07080b;

/**
 * Places the features by `skull.face`, the front of the skull at a point, so they follow its
 * shape. Smaller z is further forward: the eyes' +0.0065 sinks them in, while a brow's offset
 * would push the other way.
 */
export function addFace(draft: FigureDraft, look: DollLook, skull: Skull, head: Object3D): void {
  draft.skin(lathe(skull.rings, { sides: 16 }), head);
  draft.skin(softBox(0.014, 0.012, 0.0025), head, [0, 0.07, skull.face(0, 0.088).z + 0.0012]);
  addEars(draft, look, skull, head);
  for (const side of SIDES) {
    const x = side * EYE.spacing[look.body];
    addEye(draft, look, head, [x, EYE.y, skull.face(x, EYE.y).z + 0.0065]);
    addBrow(draft, look, skull, head, side);
  }
  addMouth(draft, look, skull, head);
  if (look.glasses) addGlasses(draft, look, skull, head);
  if (look.facial === 'bigode') addMoustache(draft, look, skull, head);
  if (look.facial === 'barba') addBeard(draft, look, skull, head);
}

/**
 * The ears sink 0.002 into the side of the skull, so no gap shows at their root.
 */
function addEars(draft: FigureDraft, { earring }: DollLook, skull: Skull, head: Object3D): void {
  const { rx } = skull.ringAt(0.105);
  for (const side of SIDES) {
    draft.skin(softBox(0.012, 0.044, 0.03), head, [side * (rx - 0.002), 0.105, 0], [0, 0, side * 0.08]);
  }
  // Hangs on the +x side alone, the person's right. The quarter turn lays the ring flat along the
  // head, and its top at about 0.092 reaches into the ear, which ends near 0.083.
  if (earring)
    draft.wear(new TorusGeometry(0.014, 0.003, 4, 10), GOLD, head, [rx + 0.004, 0.078, 0], [0, Math.PI / 2, 0]);
}

/** The lids are half balls that swing over the eye. */
function addEye(draft: FigureDraft, { eyeColor }: DollLook, head: Object3D, at: Place): void {
  // White, iris and pupil each reach a little further forward, to −0.009, −0.0117 and −0.0129, so
  // that none hides the next or flickers with it.
  const { radius } = EYE;
  const eye = draft.spot(head, at);
  draft.wear(ellipsoid(radius, radius, 0.013, 12, 8), WHITE, eye, [0, 0, 0.004]);
  draft.wear(ellipsoid(0.0118, 0.0118, 0.004), eyeColor, eye, [0, 0, -0.0077]);
  draft.wear(ellipsoid(0.0068, 0.0068, 0.0042), BLACK, eye, [0, 0, -0.0087]);
  // Scaled to just beyond the eyeball, 0.0246 against 0.023, so the lids can be half balls of
  // radius 1 and still slide over it.
  const socket = draft.spot(eye, [0, 0, 0.004], [0, 0, 0], [radius + 0.0016, radius + 0.0016, 0.0178]);
  const half = Math.PI / 2;
  // Turns a share of closing into an angle: 0 puts the front rim at the top of the eye, 1 at the
  // bottom. The resting 0.16 gives asin(0.68) ≈ 43°, with the rim at 0.68 of the radius.
  const upper = draft.spot(socket, [0, 0, 0], [Math.asin(1 - 2 * LIDS.upper), 0, 0]);
  draft.skin(new SphereGeometry(1, 14, 5, 0, 2 * Math.PI, 0, half), upper);
  // The first turn centres the arc, as 0.07 + 0.86 / 2 = 0.5 of half a turn, and the second brings
  // it down to the front rim of the lid. Hung on `upper`, the lashes move with the lid.
  const lashes = new TorusGeometry(1.015, 0.075, 4, 14, 0.86 * Math.PI).rotateZ(0.07 * Math.PI).rotateX(-half);
  draft.wear(lashes, LASHES, upper);
  // The same from below: 0.136 puts the rim at −0.728 of the radius.
  const lowerTurn = [Math.asin(2 * LIDS.lower - 1), 0, 0] as const;
  draft.skin(new SphereGeometry(1, 14, 5, 0, 2 * Math.PI, half, half), socket, [0, 0, 0], lowerTurn);
}

/**
 * Measured on the +x side and mirrored by `side`, which relies on a skull that is alike on both
 * sides.
 */
function addBrow(draft: FigureDraft, look: DollLook, skull: Skull, head: Object3D, side: number): void {
  const x = EYE.spacing[look.body];
  const { yaw, z } = skull.face(x, BROW_Y);
  const at = [side * (x + 0.002), BROW_Y, z + 0.002] as const;
  draft.wear(softBox(0.05, 0.0105, 0.01), shade(look.hairColor, 0.78), head, at, [0, -side * yaw, 0]);
}

function addMouth(draft: FigureDraft, { facial, skin }: DollLook, skull: Skull, head: Object3D): void {
  const inside = mix(shade(skin, 0.2), 0x3a0d14, 0.6);
  const lip = mix(shade(skin, 0.62), 0xa04848, 0.35);
  const { z } = skull.face(0, MOUTH.y);
  // A full beard lies in front of the skin, so the mouth moves further forward with it. The
  // corners hang from this spot and come along.
  const mouth = draft.spot(head, [0, MOUTH.y, z - (facial === 'barba' ? 0.0075 : 0.0006)]);
  for (const side of SIDES) {
    const x = MOUTH.halfWidth * 0.86;
    const edge = skull.face(x, MOUTH.y);
    // The position is relative to the mouth, hence `edge.z - z`. The turn by 0.44 lifts the outer
    // end on both sides, which makes the smile.
    const corner = draft.spot(mouth, [side * x, 0, edge.z - z], [0, -side * 0.9 * edge.yaw, side * 0.44]);
    draft.wear(ellipsoid(0.0066, 0.0014, 0.0018, 6, 4), inside, corner, [side * 0.0036, 0, -0.0004]);
  }
  const open = 0.0125 * MOUTH.openShare;
  draft.wear(ellipsoid(MOUTH.halfWidth, open, 0.0034, 12, 6), inside, mouth, [0, 0, 0.0004]);
  draft.wear(ellipsoid(0.01209, 0.0024, 0.0016, 8, 4), lip, mouth, [0, -0.0054, 0.0004]);
}

/**
 * Each arm runs from the outer edge of its frame to beside the skull at z = 0. `outX` and `backZ`
 * are the two legs of that way, so `Math.hypot` gives the length and `Math.atan2` the turn.
 */
function addGlasses(draft: FigureDraft, { accentColor, body }: DollLook, skull: Skull, head: Object3D): void {
  const x = EYE.spacing[body];
  const { yaw, z: faceZ } = skull.face(x, EYE.y);
  const z = faceZ - 0.0175;
  const templeX = skull.ringAt(0.128).rx + 0.0065;
  const [outX, backZ] = [templeX - (x + 0.021), -(z + 0.003)];
  for (const side of SIDES) {
    const turn = [0, -side * 0.5 * yaw, 0] as const;
    draft.wear(softBox(0.046, 0.033, 0.005), accentColor, head, [side * x, 0.12, z], turn);
    // Slightly smaller than the frame but 0.001 proud of its front, so the lens shows inside a
    // rim.
    draft.wear(softBox(0.04, 0.027, 0.003), LENS, head, [side * x, 0.12, z - 0.002], turn);
    const middle = [(side * (x + 0.021 + templeX)) / 2, 0.128, (z + 0.003) / 2] as const;
    const arm = softBox(0.005, 0.006, Math.hypot(outX, backZ));
    draft.wear(arm, accentColor, head, middle, [0, side * Math.atan2(outX, backZ), 0]);
  }
  // Takes whichever is further forward, the face between the eyes or the frames, so the bridge
  // doesn't sink into the face. Its width overlaps each frame by about 0.001.
  const bridgeZ = Math.min(skull.face(0, EYE.y).z - 0.004, z);
  draft.wear(softBox(2 * (x - 0.022), 0.006, 0.006), accentColor, head, [0, 0.126, bridgeZ]);
}

/**
 * The two halves slope down toward the outside and overlap a little in the middle, where each
 * reaches about 0.003 past the centre.
 */
function addMoustache(draft: FigureDraft, { hairColor }: DollLook, skull: Skull, head: Object3D): void {
  const { yaw, z } = skull.face(0.016, 0.066);
  for (const side of SIDES) {
    const turn = [0, -0.9 * side * yaw, -0.18 * side] as const;
    draft.wear(softBox(0.04, 0.014, 0.014), hairColor, head, [side * 0.017, 0.064, z - 0.002], turn);
  }
}

/**
 * A plate over the chin, two pieces on the cheeks, two at the sides of the skull and a strip above
 * the mouth. The strip takes its depth from the height of the mouth, which `addMouth` has moved
 * forward to match.
 */
function addBeard(draft: FigureDraft, { hairColor }: DollLook, skull: Skull, head: Object3D): void {
  draft.wear(softBox(0.13, 0.055, 0.0045), hairColor, head, [0, 0.012, skull.face(0, 0.012).z + 0.0035]);
  for (const side of SIDES) {
    draft.wear(softBox(0.02, 0.085, 0.012), hairColor, head, [side * 0.058, 0.04, skull.face(0.05, 0.04).z]);
    const burnX = skull.ringAt(0.08).rx + 0.002;
    draft.wear(softBox(0.012, 0.07, 0.04), hairColor, head, [side * burnX, 0.08, 0.012]);
  }
  draft.wear(softBox(0.04, 0.012, 0.012), hairColor, head, [0, 0.062, skull.face(0, MOUTH.y).z - 0.008]);
}
