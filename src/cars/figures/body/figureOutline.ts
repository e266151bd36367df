/** What the pieces of a person go by: the outlines of torso and skull, and the colours that their look comes to. */
import { Color } from 'three';
import type { Clothing, DollLook } from '../dollLook';
import { type Ring, ring, ringAt } from '../figureShapes';

/** The person's own left, and right. */
export type Side = -1 | 1;
/**
 * Left comes first, so `SIDES.map(...)` can be taken apart as `[left, right]`, as `addJoints`
 * does.
 */
export const SIDES = [-1, 1] as const;

export const WHITE = new Color(0xece8df);
export const GOLD = new Color(0xd6ad3e);

/**
 * Works on a fresh Color, so neither argument changes. A share of 0 gives `colour`, 1 gives
 * `other`.
 */
export const mix = (colour: Color | number, other: Color | number, share: number): Color =>
  new Color(colour).lerp(new Color(other), share);
/**
 * Factors above 1 brighten, so each channel is cut off at 1. The copy made first keeps the colour
 * passed in as it was.
 */
export function shade(colour: Color | number, factor: number): Color {
  const { r, g, b } = new Color(colour).multiplyScalar(factor);
  return new Color(Math.min(1, r), Math.min(1, g), Math.min(1, b));
}

function clothColour({ clothing, clothColor }: DollLook): Color {
  if (clothing === 'social') return mix(clothColor, WHITE, 0.62);
  if (clothing === 'jaqueta') return shade(mix(clothColor, 0x2a2a30, 0.5), 0.9);
  return new Color(clothColor);
}

/**
 * The person's own choice wins, then the clothing decides, and the body only where neither does.
 * The test is against undefined because 0 is black, a valid choice.
 */
function pantsColour({ clothing, body, pants }: DollLook): number {
  if (pants !== undefined) return pants;
  if (isFormal(clothing)) return 0x24262e;
  if (clothing === 'moletom') return 0x4c4f58;
  return body === 'f' ? 0x2c3040 : 0x34445e;
}

function shoeColour({ clothing, clothColor, shoes }: DollLook): Color {
  if (shoes !== undefined) return new Color(shoes);
  return isFormal(clothing) ? new Color(0x1d1612) : mix(0xe7e4dc, clothColor, 0.12);
}

const isFormal = (clothing: Clothing): boolean => clothing === 'terno' || clothing === 'social';

/** How far some tops stand off the body. */
const TOP_SWELL: Partial<Record<string, { torso: number; arm: number }>> = {
  puffer: { torso: 1.07, arm: 1.15 },
  larga: { torso: 1.04, arm: 1 },
};
/**
 * Stands in for no top and for tops that `TOP_SWELL` doesn't list, and leaves the measures
 * unchanged.
 */
const SNUG = { torso: 1, arm: 1 };

const TORSO_WIDTH = { m: 1, f: 0.89 } as const;
/**
 * In `torsoRings` this comes on top of `TORSO_WIDTH`: 0.89 × 1.06 ≈ 0.943 for 'f' at the hips.
 * `Outfit.hipWidth` carries the 1.06 alone.
 */
const HIP_WIDTH = { m: 1, f: 1.06 } as const;
const UPPER_ARM = { m: { length: 0.29, radius: 0.053 }, f: { length: 0.27, radius: 0.045 } } as const;
const FOREARM = { m: { length: 0.27, radius: 0.042 }, f: { length: 0.25, radius: 0.036 } } as const;

/** The measures and colours of one person, worked out once. */
export interface Outfit {
  readonly look: DollLook;
  readonly female: boolean;
  readonly formal: boolean;
  readonly longSleeves: boolean;
  readonly torso: readonly Ring[];
  readonly torsoWidth: number;
  readonly hipWidth: number;
  readonly upperArm: Limb;
  readonly forearm: Limb;
  readonly cloth: Color;
  readonly sleeve: Color;
  /** Of the top's details. */
  readonly trim: Color;
  readonly pants: Color;
  readonly shoes: Color;
}

/**
 * Reads only the look, so the same look gives the same measures and colours. The top's swell goes
 * into the torso rings and the arm radii here, so users of the outfit must not apply it again.
 */
export function outfitOf(look: DollLook): Outfit {
  const { body, clothing } = look;
  const cloth = clothColour(look);
  const swell = TOP_SWELL[look.top ?? ''] ?? SNUG;
  return {
    look,
    female: body === 'f',
    formal: isFormal(clothing),
    longSleeves: clothing === 'terno' || clothing === 'moletom' || clothing === 'jaqueta',
    torso: torsoRings(look, swell.torso),
    torsoWidth: TORSO_WIDTH[body],
    hipWidth: HIP_WIDTH[body],
    upperArm: swollen(UPPER_ARM[body], swell.arm),
    forearm: swollen(FOREARM[body], swell.arm),
    cloth,
    sleeve: clothing === 'jaqueta' ? shade(cloth, 0.95) : cloth,
    trim: look.trim === undefined ? shade(look.clothColor, 0.7) : new Color(look.trim),
    pants: new Color(pantsColour(look)),
    shoes: shoeColour(look),
  };
}

interface Limb {
  readonly length: number;
  readonly radius: number;
}

/**
 * Only the radius grows. The length has to stay, since the wrist is placed by it: a 'puffer' on
 * 'm' takes the upper arm from 0.053 to about 0.061 and leaves it 0.29 long.
 */
const swollen = ({ length, radius }: Limb, swell: number): Limb => ({ length, radius: radius * swell });

/**
 * Rings from this height up keep their size, so a wide top doesn't widen the neck opening at
 * 0.465.
 */
const NECK_Y = 0.44;

/**
 * Rings run from the bottom up, and a new one must go in at its height. Widths scale with the body
 * while depths are given outright. Negative centres move a ring forward, as for the extra chest
 * ring of 'f'.
 */
function torsoRings({ body, top }: DollLook, swell: number): Ring[] {
  const width = TORSO_WIDTH[body];
  const hips = width * HIP_WIDTH[body];
  const female = body === 'f';
  const rings = [
    ring(-0.03, 0.16 * hips, 0.108),
    ring(0.06, 0.15 * width, 0.102),
    ring(0.17, 0.168 * width, 0.113),
    ...(female ? [ring(0.235, 0.183 * width, 0.13, -0.012)] : []),
    female ? ring(0.3, 0.196 * width, 0.128, -0.006) : ring(0.3, 0.196 * width, 0.122),
    ring(0.39, 0.212 * width, 0.115),
    ring(0.43, 0.176 * width, 0.094),
    ring(0.465, 0.06),
  ];
  // The hem lies below the lowest ring, so it goes first. It isn't let out with the others, being
  // already wider: 0.172 against 0.16 × 1.04 ≈ 0.166 on 'm'.
  const hem = top === 'larga' ? [ring(-0.085, 0.172 * hips, 0.122)] : [];
  return [...hem, ...rings.map((one) => (one.y < NECK_Y ? letOut(one, swell) : one))];
}

/** How far forward the chest reaches, for what lies on the clothes. */
export function chestZ({ torso }: Outfit, x: number, y: number): number {
  const { rx, rz, cz } = ringAt(torso, y);
  // Solves the ellipse for its front, which is toward −z. The floor of 0.05 keeps the root real
  // when x lies beyond the torso's half width. For 'f' without swell at x = 0, y = 0.3 this gives
  // −0.006 − 0.128 × 0.97 ≈ −0.130.
  return cz - rz * Math.sqrt(Math.max(0.05, 1 - (x / rx) ** 2)) * 0.97;
}

/** The torso's outline at a height, let out by `factor`. */
export function torsoRing({ torso }: Outfit, y: number, factor: number): Ring {
  return letOut(ringAt(torso, y), factor);
}

/**
 * Picks the rings that exist within the bounds, both included, and adds none at the bounds
 * themselves. A caller that needs an edge at another height takes it from `torsoRing`.
 */
export function torsoBetween({ torso }: Outfit, factor: number, from: number, to: number): Ring[] {
  return torso.filter(({ y }) => y >= from && y <= to).map((one) => letOut(one, factor));
}

/**
 * The centre stays put, so a ring grows evenly to front and back around its own middle.
 */
function letOut({ y, rx, rz, cz }: Ring, factor: number): Ring {
  return ring(y, rx * factor, rz * factor, cz);
}
