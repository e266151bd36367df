/** A player's doll as it is stored and sent: the places of their choices in the lists of options. */
import { keysOf } from '@/base/fields';
import type { Random } from '@/base/seededGenerators';
import * as options from './avatarOptions';
import { AVATAR_LIMITED, AVATAR_SLOTS, type AvatarSlot } from './avatarPieces';

/** How many options each choice has. A random doll draws them in this order. */
export const AVATAR_SIZES = Object.freeze({
  /** Skin, eyes, brows, mouth. */
  sk: options.SKIN_COLORS.length,
  ey: options.EYE_LABELS.length,
  br: options.BROW_LABELS.length,
  mo: options.MOUTH_LABELS.length,
  /** Hair and beard, each with its colour. */
  ha: options.HAIR_STYLES.length,
  hc: options.AVATAR_HAIR_COLORS.length,
  fa: options.FACIAL_STYLES.length,
  fc: options.AVATAR_HAIR_COLORS.length,
  /** Top, trousers, shoes. */
  to: options.TOP_STYLES.length,
  tc: options.AVATAR_TOP_COLORS.length,
  pa: options.PANTS_COLORS.length,
  sh: options.SHOE_COLORS.length,
  /** Cap or beanie, glasses, chain, earring. */
  hat: options.HAT_LABELS.length,
  hk: options.CAP_COLORS.length,
  gl: options.WITH_LABELS.length,
  ch: options.WITH_LABELS.length,
  er: options.WITH_LABELS.length,
});

type AvatarChoice = keyof typeof AVATAR_SIZES;

export type AvatarRecord = { b: 'm' | 'f' } & Record<AvatarChoice, number> & {
    /** A tattoo and the special pieces; without one, the field is missing. */
    tt?: number;
  } & Partial<Record<AvatarSlot, number>>;

export type AvatarField = Exclude<keyof AvatarRecord, 'b'>;

// biome-ignore format: a table
export const AVATAR_DEFAULTS: Readonly<AvatarRecord> = Object.freeze({
  b: 'm', sk: 2, ey: 0, br: 0, mo: 0, ha: 0, hc: 1, fa: 0, fc: 1, to: 0,
  tc: 0, pa: 1, sh: 1, hat: 0, hk: 0, gl: 0, ch: 0, er: 0,
} as const);

const CHOICES = keysOf(AVATAR_SIZES);
const TATTOOS = options.AVATAR_TATTOOS.length;

const isPlace = (value: unknown, from: number, size: number): value is number =>
  Number.isInteger(value) && (value as number) >= from && (value as number) < size;

/** A doll from the wire or the device: what is wrong in it falls back, and what is unknown goes. Null for no doll. */
export function sanitizeAvatar(sent: unknown): AvatarRecord | null {
  if (typeof sent !== 'object' || sent === null) return null;
  const raw = (field: string): unknown => (Object.hasOwn(sent, field) ? Reflect.get(sent, field) : undefined);
  const avatar: AvatarRecord = { ...AVATAR_DEFAULTS, b: raw('b') === 'f' ? 'f' : 'm' };
  for (const field of CHOICES) {
    const value = raw(field);
    if (isPlace(value, 0, AVATAR_SIZES[field])) avatar[field] = value;
  }
  for (const slot of AVATAR_SLOTS) {
    const value = raw(slot);
    if (isPlace(value, 1, AVATAR_LIMITED[slot].length)) avatar[slot] = value;
  }
  const tattoo = raw('tt');
  if (isPlace(tattoo, 1, TATTOOS)) avatar.tt = tattoo;
  return avatar;
}

/** How often a random doll goes without. */
const WITHOUT = { beard: 0.6, dyedBeard: 0.8, hat: 0.75, glasses: 0.7, chain: 0.75, earring: 0.75 } as const;
const TATTOOED = 0.25;

/** Never with special pieces. */
export function randomAvatar(random: Random = Math.random): AvatarRecord {
  const avatar: AvatarRecord = { ...AVATAR_DEFAULTS, b: random() < 0.5 ? 'm' : 'f' };
  for (const field of CHOICES) avatar[field] = Math.floor(random() * AVATAR_SIZES[field]);
  if (avatar.b === 'f' || random() < WITHOUT.beard) avatar.fa = 0;
  if (random() < WITHOUT.dyedBeard) avatar.fc = avatar.hc;
  if (random() < WITHOUT.hat) avatar.hat = 0;
  avatar.gl = random() < WITHOUT.glasses ? 0 : 1;
  avatar.ch = random() < WITHOUT.chain ? 0 : 1;
  avatar.er = random() < WITHOUT.earring ? 0 : 1;
  if (random() < TATTOOED) avatar.tt = 1 + Math.floor(random() * (TATTOOS - 1));
  return avatar;
}
