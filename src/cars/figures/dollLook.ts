/**
 * How a person of the game looks. A seed such as a role with a player's name gives the same person on every device, so
 * the order of the draws and of the lists is fixed for good.
 */
import { fnv1a } from '@/base/hashes';
import { pickOne, seededRandom } from '@/base/seededGenerators';

export interface DollLook {
  readonly body: 'm' | 'f';
  readonly skin: number;
  readonly hair: HairStyle;
  readonly hairColor: number;
  readonly clothing: Clothing;
  readonly clothColor: number;
  readonly accentColor: number;
  readonly glasses: boolean;
  readonly facial: FacialHair;
  readonly earring: boolean;
  readonly chain: boolean;
  readonly eyeColor: number;
  /** 1 to 98. Whoever wears a shirt puts on a tie when it is odd. */
  readonly jersey: number;

  // What only a player's own doll chooses. Without it, each follows from the rest.
  readonly facialColor?: number;
  /** Round, drooping, slanted, wide-set. */
  readonly eyeShape?: number;
  /** Straight, thick, thin, angry. */
  readonly browShape?: number;
  /** Normal, thin, full, wide. */
  readonly mouthShape?: number;
  /** Hood up, lightning, padded, loose. */
  readonly top?: 'capuz' | 'raio' | 'puffer' | 'larga';
  readonly trim?: number;
  readonly hatColor?: number;
  readonly mask?: DollMask;
  readonly pants?: number;
  readonly legs?: 'cargo';
  readonly legTrim?: number;
  readonly shoes?: number;
  readonly feet?: 'crocs';
  /** Tribal, bands, star, rose, lightning: 1 to 5. */
  readonly tattoo?: number;
}

export interface DollMask {
  readonly kind: 'balaclava' | 'top' | 'challenger';
  readonly color: number;
  readonly trim: number;
  /** What glows on it. */
  readonly fire?: number;
}

export type HairStyle = 'curto' | 'topete' | 'careca' | 'afro' | 'rabo' | 'gorro' | 'bone' | 'longo' | 'coque';
export type Clothing = 'terno' | 'social' | 'moletom' | 'regata' | 'camiseta' | 'camisa-time' | 'jaqueta';
export type FacialHair = 'none' | 'bigode' | 'barba';

const SKIN_TONES = [0xf0c8a4, 0xdfa97c, 0xc48a5c, 0x8f5d3c, 0x5c3a28, 0xd8b48c] as const;
export const DOLL_HAIR_COLORS = [
  0x1c1612, 0x2f2118, 0x4a3222, 0x6b4426, 0x9a6a34, 0xc8a15a, 0x8a8a8c, 0xb7b7ba, 0x7a2f1f,
] as const;
export const DOLL_CLOTH_COLORS = [
  0x2d3a52, 0x5c2b30, 0x34503d, 0x8c6a3a, 0x3c3e46, 0x6a6e76, 0x1d222c, 0x7b3d2e, 0xb4ac9c, 0x4a3b5c, 0x2a5560,
] as const;
export const DOLL_ACCENT_COLORS = [0x9a2f2f, 0xc9a24b, 0x2f6f8a, 0xe6e1d6, 0x66763a, 0xc4622d] as const;
export const DOLL_EYE_COLORS = [0x2a1c12, 0x4a3320, 0x3d6a8a, 0x486a3c] as const;
/** What stands twice is drawn twice as often. */
const STYLES = {
  m: {
    hair: ['curto', 'curto', 'topete', 'careca', 'afro', 'rabo', 'gorro', 'bone'],
    clothing: ['terno', 'social', 'moletom', 'regata', 'camiseta', 'camiseta', 'camisa-time', 'jaqueta'],
    facial: ['none', 'none', 'bigode', 'barba'],
    chain: 0.3,
  },
  f: {
    hair: ['longo', 'longo', 'rabo', 'coque', 'afro', 'curto', 'gorro', 'bone'],
    clothing: ['terno', 'social', 'moletom', 'regata', 'camiseta', 'camisa-time', 'jaqueta'],
    facial: ['none'],
    chain: 0.2,
  },
} as const;
const JERSEYS = 98;

/** A body that is given is not drawn, so the rest comes out otherwise than for the seed alone. */
export function dollLookFromSeed(seed: string, given?: DollLook['body']): DollLook {
  const random = seededRandom(fnv1a(seed));
  const body = given ?? (random() < 0.5 ? 'm' : 'f');
  const styles = STYLES[body];
  const hair = pickOne<HairStyle>(random, styles.hair);
  return {
    body,
    hair,
    skin: pickOne(random, SKIN_TONES),
    hairColor: pickOne(random, DOLL_HAIR_COLORS),
    clothing: pickOne<Clothing>(random, styles.clothing),
    clothColor: pickOne(random, DOLL_CLOTH_COLORS),
    accentColor: pickOne(random, DOLL_ACCENT_COLORS),
    glasses: random() < 0.3,
    facial: pickOne<FacialHair>(random, styles.facial),
    earring: random() < 0.3,
    chain: random() < styles.chain,
    eyeColor: pickOne(random, DOLL_EYE_COLORS),
    jersey: 1 + Math.floor(random() * JERSEYS),
  };
}
