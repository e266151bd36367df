/** What the doll's editor offers, in its order. */
import { keysOf } from '@/base/fields';
import * as options from './avatarOptions';
import { AVATAR_LIMITED, type AvatarPiece, type AvatarSlot } from './avatarPieces';
import type { AvatarField } from './avatarRecord';

/**
 * Each row below fills just one of labels, colors and pieces, though the type doesn't demand it.
 */
interface AvatarRow {
  readonly title: string;
  /**
   * 'b' is added by hand because AvatarField leaves it out: it holds a letter, where the other
   * fields hold places.
   */
  readonly field: AvatarField | 'b';
  /** By the place that the doll stores. */
  readonly labels?: readonly string[];
  readonly colors?: readonly number[];
  /**
   * The same list that the doll's places point into, with null at place 0. A doll without a piece
   * lacks the field, and sanitizeAvatar keeps only places from 1 up.
   */
  readonly pieces?: readonly (AvatarPiece | null)[];
}

interface AvatarSection {
  readonly title: string;
  readonly rows: readonly AvatarRow[];
}

export const NO_PIECE = { label: 'Nenhum' } as const;
/**
 * The body row shows only the labels, so a place there has to be turned into the id before it fits
 * the record: place 1 is 'f'.
 */
export const BODIES = [
  { id: 'm', label: 'Homem' },
  { id: 'f', label: 'Mulher' },
] as const;

/**
 * Keeps the order, so a label's index is still the place that the doll stores.
 */
const labelsOf = (styles: readonly { label: string }[]): string[] => styles.map(({ label }) => label);

/**
 * The Record type asks for a title for every slot, so a new slot doesn't compile until it has one
 * here. The rows of special pieces are made from these keys.
 */
const PIECE_TITLES: Readonly<Record<AvatarSlot, { title: string }>> = {
  xt: { title: 'De cima (especial)' },
  xl: { title: 'Bermuda' },
  xh: { title: 'Boné ou gorro (especial)' },
  xs: { title: 'Tênis (especial)' },
  mk: { title: 'Máscara' },
};

/**
 * The rows point at the option lists themselves, so a new option shows up without a change here,
 * while a new field needs a row of its own. The labels are taken once, when the module loads.
 */
export const AVATAR_SECTIONS: readonly AvatarSection[] = [
  {
    title: 'Corpo e pele',
    rows: [
      { title: '', field: 'b', labels: labelsOf(BODIES) },
      { title: 'Tom de pele', field: 'sk', colors: options.SKIN_COLORS },
    ],
  },
  {
    title: 'Rosto',
    rows: [
      { title: 'Olhos', field: 'ey', labels: options.EYE_LABELS },
      { title: 'Sobrancelhas', field: 'br', labels: options.BROW_LABELS },
      { title: 'Boca', field: 'mo', labels: options.MOUTH_LABELS },
    ],
  },
  {
    title: 'Cabelo e barba',
    rows: [
      { title: 'Cabelo', field: 'ha', labels: labelsOf(options.HAIR_STYLES) },
      { title: 'Cor do cabelo', field: 'hc', colors: options.AVATAR_HAIR_COLORS },
      { title: 'Barba', field: 'fa', labels: labelsOf(options.FACIAL_STYLES) },
      { title: 'Cor da barba', field: 'fc', colors: options.AVATAR_HAIR_COLORS },
    ],
  },
  {
    title: 'Roupa',
    rows: [
      { title: 'De cima', field: 'to', labels: labelsOf(options.TOP_STYLES) },
      { title: 'Cor de cima', field: 'tc', colors: options.AVATAR_TOP_COLORS },
      { title: 'Calça', field: 'pa', colors: options.PANTS_COLORS },
      { title: 'Tênis', field: 'sh', colors: options.SHOE_COLORS },
    ],
  },
  {
    title: 'Acessórios',
    rows: [
      { title: 'Boné ou gorro', field: 'hat', labels: options.HAT_LABELS },
      { title: 'Cor do boné ou gorro', field: 'hk', colors: options.CAP_COLORS },
      { title: 'Óculos', field: 'gl', labels: options.WITH_LABELS },
      { title: 'Corrente', field: 'ch', labels: options.WITH_LABELS },
      { title: 'Brinco', field: 'er', labels: options.WITH_LABELS },
      { title: 'Tatuagem nos braços', field: 'tt', labels: options.AVATAR_TATTOOS },
    ],
  },
  {
    title: 'Peças especiais',
    rows: keysOf(PIECE_TITLES).map((slot) => ({
      title: PIECE_TITLES[slot].title,
      field: slot,
      pieces: AVATAR_LIMITED[slot],
    })),
  },
];
