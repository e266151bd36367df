/** The mouth: at rest a closed smile, with all that shows when it opens. */
import { mix, SIDES, shade, WHITE } from '../body/figureOutline';
import type { FigureMouth } from '../FigureRig';
import { ellipsoid, softBox } from '../figureShapes';
import { GONE } from './eyes';
import type { HeadDraft } from './headDraft';

/**
 * Builds the mouth's joints and, on an unmasked face, the pieces they move. Corners, cavity,
 * teeth, tongue and jaw all hang from one group, so moving the group carries the whole mouth.
 * addMouth lays it wide open; restMouth and shutMouth then close it by scaling and turning joints.
 */
export const MOUTH_Y = 0.046;
/** The cavity's half height when it is wide open. An animator scales it, and hangs the jaw from it. */
export const MOUTH_CAVITY_HALF_H = 0.0125;
const HALF_WIDTH = 0.0195;
const WIDTHS = [1, 0.9, 1, 1.22] as const;
const LIPS = [1, 0.6, 1.6, 1] as const;
const REST = { open: 0.09, smile: 0.44 } as const;

export function addMouth({ draft, outfit, skull, head, masked }: HeadDraft): FigureMouth {
  const { facial, mouthShape = 0, skin } = outfit.look;
  // A shape beyond the table falls back to 1. Shape 3 gives 0.0195 × 1.22 = 0.0238.
  const wide = HALF_WIDTH * (WIDTHS[mouthShape] ?? 1);
  const full = LIPS[mouthShape] ?? 1;
  const inside = mix(shade(skin, 0.2), 0x3a0d14, 0.6);
  const { z } = skull.face(0, MOUTH_Y);
  // With 'barba' the mouth comes further forward, or the beard's strip around it would cover it.
  const group = draft.bone('mouth', head, [0, MOUTH_Y, z - (facial === 'barba' ? 0.0075 : 0.0006)]);
  const [left, right] = SIDES.map((side) => {
    const x = wide * 0.86;
    const edge = skull.face(x, MOUTH_Y);
    // The depth is measured from the face's middle, so the corners keep to its curve wherever the
    // group is put.
    const corner = draft.bone(`mc${side}`, group, [side * x, 0, edge.z - z], [0, -side * 0.9 * edge.yaw, 0]);
    if (!masked) draft.wear(ellipsoid(0.0066, 0.0014, 0.0018, 6, 4), inside, corner, [side * 0.0036, 0, -0.0004]);
    return corner;
  });
  const cavity = draft.bone('cav', group);
  const teeth = draft.bone('teeth', group);
  const tongue = draft.bone('tongue', group);
  const jaw = draft.bone('jaw', group, [0, 0, 0.0004]);
  // A masked face still gets every joint, so an animator needs no special case.
  if (!masked) {
    draft.wear(ellipsoid(wide, MOUTH_CAVITY_HALF_H, 0.0034, 12, 6), inside, cavity, [0, 0, 0.0004]);
    draft.wear(softBox(1.3 * wide, 0.0042, 0.0016), WHITE, teeth, [0, -0.0024, -0.0026]);
    draft.wear(ellipsoid(0.62 * wide, 0.0052, 0.0022, 8, 5), 0xc2565f, tongue, [0, 0, -0.0024]);
    const lip = mix(shade(skin, 0.62), 0xa04848, 0.35);
    // Fuller lips grow mostly downward: from 1 to 1.6 the lower edge drops by about 0.0022 and the
    // upper one rises by 0.0007.
    draft.wear(ellipsoid(0.62 * wide, 0.0024 * full, 0.0016, 8, 4), lip, jaw, [0, -0.0042 - 0.0012 * full, 0]);
  }
  return { group, left, right, jaw, cavity, teeth, tongue };
}

export function restMouth({ left, right, cavity, teeth, tongue }: FigureMouth): void {
  // The cavity's half height shrinks to 0.0125 × 0.09, about 0.0011, which leaves a thin dark
  // line.
  cavity.scale.y = REST.open;
  teeth.scale.set(GONE, GONE, 1);
  tongue.scale.set(GONE, GONE, 1);
  left.rotation.z = -REST.smile;
  right.rotation.z = REST.smile;
}

/** Without the dark line between the lips. */
export function shutMouth({ cavity, teeth, tongue }: FigureMouth): void {
  // Jaw and corners keep whatever pose they had.
  for (const part of [cavity, teeth, tongue]) part.scale.set(GONE, GONE, 1);
}
