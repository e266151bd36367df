/** Eyes with lids that open and close, and the brows over them. */
import { type Bone, CatmullRomCurve3, SphereGeometry, TorusGeometry, TubeGeometry, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import { type Side, shade, WHITE } from '../body/figureOutline';
import type { FigureEye } from '../FigureRig';
import { ellipsoid, softBox } from '../figureShapes';
import type { HeadDraft } from './headDraft';

export const EYE_Y = 0.118;
const BROW_Y = 0.147;
/** An animator moves the pupil sideways and up, and keeps this depth. */
export const PUPIL_Z = -0.0005;
/** How far the upper lid is closed when nothing happens. */
export const LID_REST_UPPER = 0.16;
const LID_REST_LOWER = 0.136;
/** As good as gone. A scale of 0 could not be turned back. */
export const GONE = 0.0001;

/**
 * Chosen by `eyeShape`. The tilt is multiplied by the side, so both eyes mirror each other: 0.3
 * raises the outer corners and -0.3 lowers them.
 */
const SHAPES = [
  { wide: 1, high: 1, tilt: 0, pupilY: 0 },
  { wide: 0.95, high: 0.7, tilt: 0.3, pupilY: -0.004 },
  { wide: 0.9, high: 0.58, tilt: -0.3, pupilY: 0.002 },
] as const;
const RADIUS = 0.022;
const BLACK = 0x050407;
const LASHES = 0x1a1210;
const HALF = Math.PI / 2;

export function addEye({ draft, outfit, skull, head, eyeX }: HeadDraft, side: Side): FigureEye {
  const { eyeColor, eyeShape = 0 } = outfit.look;
  // A number without a shape falls back to the first one.
  const { wide, high, tilt, pupilY } = SHAPES[eyeShape] ?? SHAPES[0];
  const [a, b] = [RADIUS * wide + 0.001, RADIUS * high + 0.001];
  // The front is toward -z, so the added 0.0065 sinks the eye's centre into the face.
  const at = [side * eyeX, EYE_Y, skull.face(eyeX, EYE_Y).z + 0.0065] as const;
  draft.part = 'eyes';
  const group = draft.bone(`eye${side}`, head, at, [0, 0, side * tilt]);
  draft.wear(ellipsoid(a, b, 0.013, 12, 8), WHITE, group, [0, 0, 0.004]);
  const pupil = draft.bone(`pu${side}`, group, [0, pupilY, PUPIL_Z]);
  draft.wear(ellipsoid(0.0118, 0.0118, 0.004), eyeColor, pupil, [0, 0, -0.0072]);
  // The layers stand in front of each other: in the group's axes the white ends at z -0.009, the
  // coloured disc at -0.0117 and the black at -0.0129. Moving `PUPIL_Z` back by a few millimetres
  // would bury them in the white.
  draft.wear(ellipsoid(0.0068, 0.0068, 0.0042), BLACK, pupil, [0, 0, -0.0082]);

  // The lids are half balls that swing over the eye.
  draft.part = 'lids';
  const [lidA, lidB] = [a + 0.0016, b + 0.0016];
  // The stretch is on the socket and not on the lids. They turn as parts of a round unit ball
  // inside it, so they keep hugging the eye at every angle; stretched themselves, they would swing
  // out of its outline.
  const socket = draft.bone(`ls${side}`, group, [0, 0, 0.004], [0, 0, 0], [lidA, lidB, 0.0178]);
  const lidU = draft.bone(`lu${side}`, socket);
  draft.skin(new SphereGeometry(1, 14, 5, 0, 2 * Math.PI, 0, HALF), lidU);
  const lidL = draft.bone(`ll${side}`, socket);
  draft.skin(new SphereGeometry(1, 14, 5, 0, 2 * Math.PI, HALF, HALF), lidL);
  const lash = draft.bone(`lc${side}`, lidU);
  // The arc covers 0.86 of a half circle, and the first turn centres it. The second lays it
  // forward along the lid's front edge, with which it swings as a child of `lidU`.
  const lashes = new TorusGeometry(1.015, 0.075, 4, 14, 0.86 * Math.PI).rotateZ(0.07 * Math.PI).rotateX(-HALF);
  draft.wear(lashes, LASHES, lash);

  const arc = draft.bone(`ha${side}`, group);
  // Eleven points from 0.1 to 0.9 of a half circle draw the smiling line. Its depth follows a ball
  // of 0.0187, just in front of the lids' 0.0178, and the `max` keeps the root from going
  // negative.
  const line = Array.from({ length: 11 }, (_, nth) => {
    const angle = Math.PI * (0.1 + 0.08 * nth);
    const [x, y] = [0.82 * a * Math.cos(angle), 0.85 * 0.82 * a * Math.sin(angle) - 0.008];
    return new Vector3(x, y, 0.004 - 0.0187 * Math.sqrt(Math.max(0, 1 - (x / lidA) ** 2 - (y / lidB) ** 2)));
  });
  draft.wear(new TubeGeometry(new CatmullRomCurve3(line), 12, 0.0019, 4), LASHES, arc);
  return { group, pupil, lidU, lidL, arc, lash };
}

/** 0 is open and 1 is shut, for both lids; `arc` is how much the eye smiles instead. */
export function setEyelids({ lidU, lidL, arc: line, lash }: FigureEye, upper: number, lower: number, arc = 0): void {
  // The sine of the angle is the height of the lid's front edge, so the arcsine makes that edge
  // travel evenly. At 0.16 it stands at 1 - 0.32 = 0.68 of the lid's height, and at 1 it reaches
  // the bottom. The clamp keeps the arcsine from giving NaN. The lids meet once `upper` and
  // `lower` add up to 1.
  lidU.rotation.x = Math.asin(1 - 2 * clamp(upper, 0, 1));
  lidL.rotation.x = Math.asin(2 * clamp(lower, 0, 1) - 1);
  // The smile grows with `arc`, while the lashes go at once when it passes the half, so that two
  // dark lines do not compete.
  line.scale.setScalar(arc > 0.02 ? Math.min(1, arc) : GONE);
  lash.scale.setScalar(arc > 0.5 ? GONE : 1);
}

export function restEyelids(eye: FigureEye): void {
  setEyelids(eye, LID_REST_UPPER, LID_REST_LOWER);
}

/** Straight, thick, thin, angry. */
const BROWS = [
  { wide: 0.05, high: 0.0105, slant: 0 },
  { wide: 0.05, high: 0.016, slant: 0 },
  { wide: 0.044, high: 0.007, slant: 0 },
  { wide: 0.05, high: 0.0105, slant: 0.22 },
] as const;

export function addBrow({ draft, outfit, skull, head, eyeX }: HeadDraft, side: Side): Bone {
  const { browShape = 0, hairColor } = outfit.look;
  const { yaw, z } = skull.face(eyeX, BROW_Y);
  // The brow is turned by the face's yaw at that spot, mirrored per side, so that it lies along
  // the forehead.
  const brow = draft.bone(`br${side}`, head, [side * (eyeX + 0.002), BROW_Y, z + 0.002], [0, -side * yaw, 0]);
  const { wide, high, slant } = BROWS[browShape] ?? BROWS[0];
  // With the side in it, a positive slant lifts the outer ends and lowers the inner ones.
  draft.wear(softBox(wide, high, 0.01), shade(hairColor, 0.78), brow, [0, 0, 0], [0, 0, side * slant]);
  return brow;
}
