/** Hips, legs and whatever a person wears on their feet. */
import { type Bone, TorusGeometry } from 'three';
import type { FigureDraft } from '../FigureDraft';
import type { FigureLeg } from '../FigureRig';
import { ellipsoid, lathe, limb, ring, softBox } from '../figureShapes';
import { type Outfit, type Side, shade } from './figureOutline';

const HIP_X = { m: 0.088, f: 0.092 } as const;
/**
 * Length of the thigh and of the shin alike, which puts the foot 0.72 below the hip. The limbs in
 * `addLeg` and `addShorts` have lengths of their own that must follow if this changes.
 */
const BONE_M = 0.36;
const CROCS = {
  radii: [0.05, 0.034, 0.13],
  holes: [
    [-0.022, -0.06],
    [0, -0.06],
    [0.022, -0.06],
    [-0.012, -0.1],
    [0.012, -0.1],
    [0, -0.135],
  ],
} as const;

/**
 * Returns joints without any surface; `addLeg` hangs the pieces on them. The lengths handed out
 * are the same distances that separate the joints.
 */
export function legBones(draft: FigureDraft, { look }: Outfit, side: Side, pelvis: Bone): FigureLeg {
  const hip = draft.bone(`hip${side}`, pelvis, [side * HIP_X[look.body], -0.015, -0.02]);
  const knee = draft.bone(`knee${side}`, hip, [0, -BONE_M, 0]);
  const foot = draft.bone(`foot${side}`, knee, [0, -BONE_M, 0]);
  return { hip, knee, foot, upperLen: BONE_M, lowerLen: BONE_M };
}

/**
 * `hipWidth` widens the trousers sideways and leaves their depth alone. With 'moletom' there is no
 * belt.
 */
export function addHips(draft: FigureDraft, { formal, hipWidth, look, pants }: Outfit, pelvis: Bone): void {
  const hips = [
    ring(-0.095, 0.15 * hipWidth, 0.115, 0.012),
    ring(-0.03, 0.17 * hipWidth, 0.125, 0.012),
    ring(0.05, 0.16 * hipWidth, 0.115, 0.012),
    ring(0.105, 0.15 * hipWidth, 0.108, 0.014),
  ];
  draft.wear(lathe(hips), pants, pelvis);
  if (formal) draft.wear(lathe([ring(0.082, 0.153, 0.111, 0.014), ring(0.104, 0.151, 0.109, 0.014)]), 0x15110e, pelvis);
  else if (look.clothing !== 'moletom') {
    const belt = [ring(0.082, 0.153 * hipWidth, 0.111, 0.014), ring(0.108, 0.151 * hipWidth, 0.109, 0.014)];
    draft.wear(lathe(belt), 0x2a1d14, pelvis);
  }
}

/**
 * The thigh and knee are the same for long trousers and shorts; below the knee the two part.
 * `width` makes loose trousers 8% thicker but no longer.
 */
export function addLeg(draft: FigureDraft, outfit: Outfit, side: Side, leg: FigureLeg): void {
  const { look, pants } = outfit;
  const { hip, knee } = leg;
  const loose = look.clothing === 'moletom';
  const width = loose ? 1.08 : 1;
  const thigh = limb(0.37, 0.08 * width, 0.06 * width, { middle: 0.073 * width, depth: 0.95 });
  // Raised by 0.005, the thigh of 0.37 ends 0.005 past the knee joint, inside the ellipsoid that
  // covers the bend.
  draft.wear(thigh, pants, hip, [0, 0.005, 0]);
  draft.wear(ellipsoid(0.062 * width, 0.06 * width, 0.062 * width, 8, 5), pants, knee);
  if (look.legs === 'cargo') addShorts(draft, outfit, side, leg);
  else {
    const shin = limb(0.365, 0.06 * width, loose ? 0.052 : 0.042, { middle: 0.054 * width, depth: 0.95 });
    draft.wear(shin, pants, knee);
    // The gathered hem runs from 0.32 to 0.36 below the knee and so ends at the foot's joint, a
    // little wider than the shin's end of 0.052.
    if (loose) draft.wear(limb(0.04, 0.056, 0.056), shade(pants, 0.8), knee, [0, -0.32, 0]);
  }
  // The fallback colour applies when `look.shoes` is null or undefined; a black of 0 is kept.
  // Other shoes take their colour from the outfit instead.
  if (look.feet === 'crocs') addCrocs(draft, look.shoes ?? 0x151518, leg.foot);
  else addShoe(draft, outfit, leg.foot);
}

/**
 * The lower part of the shorts hangs on the knee, from 0.01 above it to 0.12 below, so it turns
 * with the shin. It is wider than the leg, 0.064 at the hem against a shin of at most 0.046.
 */
function addShorts(draft: FigureDraft, { look, pants }: Outfit, side: Side, { hip, knee }: FigureLeg): void {
  draft.wear(limb(0.13, 0.068, 0.064, { depth: 0.95 }), pants, knee, [0, 0.01, 0]);
  const pocket = look.legTrim ?? shade(pants, 0.8);
  draft.wear(softBox(0.022, 0.085, 0.07), pocket, hip, [side * 0.069, -0.2, 0]);
  draft.skin(limb(0.365, 0.046, 0.036, { middle: 0.044, depth: 0.95 }), knee);
}

function addCrocs(draft: FigureDraft, colour: number, foot: Bone): void {
  const [rx, ry, rz] = CROCS.radii;
  draft.wear(ellipsoid(rx, ry, rz, 10, 6), colour, foot, [0, -0.052, -0.075]);
  draft.wear(softBox(0.1, 0.018, 0.27), shade(colour, 0.8), foot, [0, -0.072, -0.065]);
  const strap = new TorusGeometry(0.045, 0.006, 4, 10, Math.PI);
  draft.wear(strap, shade(colour, 1.3), foot, [0, -0.05, 0], [0, Math.PI / 2, Math.PI / 2]);
  for (const [x, z] of CROCS.holes) {
    // Height of the shoe's upper surface over its centre, from the ellipsoid's equation; 0.075 is
    // added because the holes are measured from the foot and the ellipsoid lies that far ahead.
    // For the hole at (0, -0.06) the rise is 0.0338, which puts its centre 0.001 under the surface
    // and leaves a shallow dark dot showing. The clamp keeps a hole placed beyond the outline from
    // giving NaN.
    const rise = ry * Math.sqrt(Math.max(0, 1 - (x / rx) ** 2 - ((z + 0.075) / rz) ** 2));
    draft.wear(ellipsoid(0.006, 0.003, 0.006, 6, 3), 0x050506, foot, [x, -0.053 + rise, z]);
  }
}

/**
 * Toes point towards negative z. The toe box overlaps the main one by about 0.04, so its slight
 * tilt opens no seam, and the sole reaches past both at either end.
 */
function addShoe(draft: FigureDraft, { formal, look, shoes }: Outfit, foot: Bone): void {
  draft.wear(softBox(0.088, 0.062, 0.17), shoes, foot, [0, -0.048, -0.04]);
  draft.wear(softBox(0.086, 0.046, 0.1), shoes, foot, [0, -0.057, -0.135], [0.12, 0, 0]);
  draft.wear(softBox(0.096, 0.02, 0.27), formal ? 0x0c0c0c : 0xf4f2ec, foot, [0, -0.07, -0.06]);
  if (!formal) draft.wear(softBox(0.03, 0.05, 0.02), look.accentColor, foot, [0, -0.045, 0.045]);
}
