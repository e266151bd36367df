/** Body paints: the free ones, the special finishes, those of the exclusive cars, and the zones a paint can go on. */
import type { ZoneColors } from '@/cars/look/carLook';
import { type ColorEntry, findById } from './colorTable';

/** Free, and the only paints that a single panel may wear. */
export const PAINTS: readonly ColorEntry[] = [
  { id: 'lava', name: 'Laranja Lava', hex: 0xff5a1f },
  { id: 'ssorange', name: 'Laranja SS', hex: 0xe8661c },
  { id: 'red', name: 'Vermelho Corrida', hex: 0xc8102e },
  { id: 'wine', name: 'Vinho', hex: 0x5e0f1f },
  { id: 'pink', name: 'Rosa Neon', hex: 0xff3d8e },
  { id: 'yellow', name: 'Amarelo Solar', hex: 0xffc20e },
  { id: 'gold', name: 'Dourado Clássico', hex: 0xa8742c },
  { id: 'lime', name: 'Verde Lima', hex: 0x6bd425 },
  { id: 'green', name: 'Verde Britânico', hex: 0x0f3d2a },
  { id: 'teal', name: 'Verde-água', hex: 0x14b8a6 },
  { id: 'blue', name: 'Azul Pista', hex: 0x1e5bd8 },
  { id: 'navy', name: 'Azul Marinho', hex: 0x101d45 },
  { id: 'sky', name: 'Azul Céu', hex: 0x3fb6ff },
  { id: 'purple', name: 'Roxo Corvena', hex: 0x6a2bd9 },
  { id: 'white', name: 'Branco Gelo', hex: 0xeeeeea },
  { id: 'silver', name: 'Prata', hex: 0xa9adb3 },
  { id: 'arctic', name: 'Cinza Ártico', hex: 0x7f8891 },
  { id: 'concrete', name: 'Cinza Concreto', hex: 0x6f7479 },
  { id: 'black', name: 'Preto', hex: 0x141518 },
];

/**
 * Every one of these is also a piece of a set in `LOOK_SETS`, so an item renamed here must be
 * renamed there. The `hex` is a single colour even for finishes that shift or mirror.
 */
export const SPECIAL_PAINTS: readonly ColorEntry[] = [
  { id: 'rgb', name: 'RGB (muda de cor)', hex: 0xff2bd6, item: 'paint:rgb' },
  { id: 'chrome', name: 'Cromado preto', hex: 0xd8dde4, item: 'paint:chrome' },
  { id: 'chrome2', name: 'Cromado espelho', hex: 0xe9edf2, item: 'paint:chrome2' },
  { id: 'chameleon', name: 'Camaleão', hex: 0x3b2a8a, item: 'paint:chameleon' },
  { id: 'matte', name: 'Preto fosco', hex: 0x18191b, item: 'paint:matte' },
];

/** Only the RAINBOW S1 cars wear it. */
export const RAINBOW_PAINT: ColorEntry = { id: 'rainbow_s1', name: 'Rainbow S1', hex: 0xff3d8e };

/** The swatch value that gives a repainted car its fixed paint back. */
export const ORIGINAL_PAINT = 'original';

/**
 * What is needed to show a paint that has no single colour to draw it with.
 */
export interface PaintStyle {
  readonly name: string;
  /**
   * A CSS gradient in every entry of this file, so it works as a `background` but not as a
   * `background-color`.
   */
  readonly swatch: string;
}

/**
 * An exclusive paint is a colour entry with a tier and a look of its own. It has no `item`: what
 * unlocks it is the car, not a purchase.
 */
export interface ExclusivePaint extends ColorEntry {
  /** Owning any exclusive car of this tier unlocks the paint for all cars. */
  readonly tier: 'gold' | 'red' | 'secret';
  /**
   * The condition as the player reads it; it has to agree with `tier`, which the text repeats in
   * words.
   */
  readonly how: string;
  readonly swatch: string;
}

/**
 * Read the tier from its field, not from the id: two ids start with `excl-`, but the paint of the
 * `secret` tier is called `phantom`.
 */
export const EXCLUSIVE_PAINTS: readonly ExclusivePaint[] = [
  {
    id: 'excl-gold',
    name: 'Ouro',
    hex: 0xf0bf4a,
    tier: 'gold',
    how: 'Desbloqueia ao ganhar um carro Ouro',
    swatch: 'linear-gradient(135deg, #7a4a10 0%, #f0bf4a 38%, #fff1c2 52%, #e3a12c 66%, #8a5a14 100%)',
  },
  {
    id: 'excl-red',
    name: 'Rubi',
    hex: 0x9c0616,
    tier: 'red',
    how: 'Desbloqueia ao ganhar um carro Rubi',
    swatch: 'linear-gradient(135deg, #3a0008 0%, #9c0616 35%, #ff4d6d 52%, #b0125a 68%, #40000c 100%)',
  },
  {
    id: 'phantom',
    name: 'Fantasma',
    hex: 0x0b0b12,
    tier: 'secret',
    how: 'Desbloqueia ao ganhar um carro Fantasma',
    swatch: 'radial-gradient(circle at 35% 30%, #2b2840 0%, #0b0b12 60%, #040406 100%)',
  },
];

/** Fixed paints that never leave their car. */
export const VARIANT_PAINT_STYLES: Readonly<Record<string, PaintStyle>> = {
  'rkc-mestre': {
    name: 'Violeta Mestre',
    swatch: 'linear-gradient(135deg, #2a0f55 0%, #8b3dff 45%, #f3c552 60%, #3a1a8c 100%)',
  },
  'rkc-gm': {
    name: 'Carmim Grão-Mestre',
    swatch: 'linear-gradient(135deg, #3a0508 0%, #c8102e 45%, #f3c552 60%, #4a0610 100%)',
  },
  'rkc-chall': {
    name: 'Noite Challenger',
    swatch: 'linear-gradient(135deg, #050508 0%, #3a1a8c 40%, #f3c552 55%, #14121c 100%)',
  },
  'rkc-neon': {
    name: 'Noite Neon',
    swatch: 'linear-gradient(135deg, #5a0838 0%, #c2187a 40%, #7a2bd8 60%, #1fa8d8 100%)',
  },
  'rkc-vento': {
    name: 'Grafite Passe S2',
    swatch: 'linear-gradient(135deg, #14181c 0%, #2a3036 45%, #3fe0c0 60%, #1f6f66 100%)',
  },
  'carriola-ferrugem': {
    name: 'Ferrugem de obra',
    swatch: 'radial-gradient(circle at 35% 30%, #b5652a 0%, #7a3f1d 50%, #3e2414 100%)',
  },
};

/**
 * The fallback for a fixed paint that neither table above knows, so a car with an unlisted one
 * still gets a name and a swatch.
 */
const PEARL_STYLE: PaintStyle = {
  name: 'Pérola fantasma',
  swatch: 'radial-gradient(circle at 35% 30%, #ffffff 0%, #d8f6ff 40%, #7fd6f0 75%, #3a8fb0 100%)',
};

/**
 * `paint` is the body as a whole and is no field of `ZoneColors`; the other keys are. The type
 * ties them together, so a new panel needs its field there before it can be listed here.
 */
export const PAINT_ZONES: readonly { readonly key: 'paint' | keyof ZoneColors; readonly name: string }[] = [
  { key: 'paint', name: 'Lataria' },
  { key: 'hoodColor', name: 'Capô' },
  { key: 'roofColor', name: 'Teto' },
  { key: 'mirrorColor', name: 'Retrovisores' },
  { key: 'bumperFColor', name: 'Para-choque dianteiro' },
  { key: 'bumperRColor', name: 'Para-choque traseiro' },
  { key: 'skirtColor', name: 'Saias laterais' },
  { key: 'wingColor', name: 'Aerofólio' },
];

/**
 * Finds only the paints that can be unlocked for other cars. A variant paint such as `rkc-gm`
 * gives null, because it stays on its own car.
 */
export function exclusivePaint(id: string): ExclusivePaint | null {
  return findById(EXCLUSIVE_PAINTS, id);
}

/** Name and swatch of a car's fixed paint. */
export function exclusivePaintStyle(id: string): PaintStyle {
  // The unlockable paints go first, then the variants, then the pearl, so the caller gets a style
  // for any id and has no null to handle.
  const paint = exclusivePaint(id);
  // Picks out the two fields, so the tier and the unlocking text do not travel along with the
  // style.
  if (paint) return { name: paint.name, swatch: paint.swatch };
  // `hasOwn` matters because a plain object also inherits names: an id such as `constructor` would
  // otherwise return a function instead of a style. `rkc-gm` gives 'Carmim Grão-Mestre', an
  // unlisted id the pearl.
  return Object.hasOwn(VARIANT_PAINT_STYLES, id) ? VARIANT_PAINT_STYLES[id] : PEARL_STYLE;
}
