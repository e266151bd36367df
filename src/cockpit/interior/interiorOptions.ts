/** What the garage offers for the inside of a car. */
import type { InsertKind, TrimKind } from './interiorChoice';

/**
 * One row of a colour table: the choice stores the number, and the garage shows the name.
 */
export interface ColourOption {
  /**
   * Saved as it is and matched exactly by `readInterior`. If this number changes, records that
   * hold the old one lose the field and fall back to the factory's colour.
   */
  readonly hex: number;
  /**
   * In Portuguese; the panes pass it through `dataText` before showing it.
   */
  readonly name: string;
}

/** Of the seats' sides and of their middle. */
export const LEATHER_COLORS: readonly ColourOption[] = [
  { hex: 0x26272b, name: 'Preto' },
  { hex: 0x3b3d42, name: 'Grafite' },
  { hex: 0x8a5532, name: 'Caramelo' },
  { hex: 0x5e2f1c, name: 'Conhaque' },
  { hex: 0x7e1418, name: 'Vermelho' },
  { hex: 0x1d2840, name: 'Azul-marinho' },
  { hex: 0x1f3a2c, name: 'Verde inglês' },
  { hex: 0xb8a07e, name: 'Bege' },
  { hex: 0xd6d3cc, name: 'Branco gelo' },
];

/**
 * `LISTED` checks both `stitch` and `accent` against this table, so removing a colour drops it
 * from saved records of either field.
 */
export const STITCH_COLORS: readonly ColourOption[] = [
  { hex: 0xe0102a, name: 'Vermelha' },
  { hex: 0x4fb4ff, name: 'Azul' },
  { hex: 0xf2c21b, name: 'Amarela' },
  { hex: 0xff7a1a, name: 'Laranja' },
  { hex: 0x3ddc84, name: 'Verde' },
  { hex: 0x9d5cff, name: 'Roxa' },
  { hex: 0xeeeae2, name: 'Branca' },
  { hex: 0x3b3d42, name: 'Grafite' },
];

/**
 * Only the hue is chosen here; how strong the light is lies apart, in `ledK`.
 */
export const LED_COLORS: readonly ColourOption[] = [
  { hex: 0x3fa9ff, name: 'Azul' },
  { hex: 0xff2a3c, name: 'Vermelho' },
  { hex: 0x9d5cff, name: 'Roxo' },
  { hex: 0xff4fb8, name: 'Rosa' },
  { hex: 0xffb46a, name: 'Âmbar' },
  { hex: 0x3ddc84, name: 'Verde' },
  { hex: 0x2ee6e6, name: 'Ciano' },
  { hex: 0xe8f0ff, name: 'Branco' },
];

/** The first is what a car comes with. */
export const BELT_COLORS: readonly ColourOption[] = [
  { hex: 0x18191c, name: 'Preto' },
  { hex: 0xc0141c, name: 'Vermelho' },
  { hex: 0x2357d6, name: 'Azul' },
  { hex: 0xe8b81a, name: 'Amarelo' },
  { hex: 0xf06a12, name: 'Laranja' },
  { hex: 0x6b6e75, name: 'Cinza' },
];

export const HEADLINER_COLORS: readonly ColourOption[] = [
  { hex: 0x1c1d20, name: 'Preto' },
  { hex: 0x2b2c31, name: 'Grafite' },
  { hex: 0x8d8f94, name: 'Cinza claro' },
  { hex: 0xb3a58c, name: 'Bege' },
];

/**
 * `quilted` and `suede` have an entry in `INTERIOR_ITEMS` and are sold; the other two have none
 * and are therefore free.
 */
export const INSERT_MATERIALS: readonly { readonly id: InsertKind; readonly name: string }[] = [
  { id: 'leather', name: 'Couro liso' },
  { id: 'perforated', name: 'Perfurado' },
  { id: 'quilted', name: 'Matelassê' },
  { id: 'suede', name: 'Camurça esportiva' },
];

/**
 * `wood` and `piano` are sold through `INTERIOR_ITEMS`. An id added here alone would be free.
 */
export const TRIM_MATERIALS: readonly { readonly id: TrimKind; readonly name: string }[] = [
  { id: 'carbon', name: 'Fibra de carbono' },
  { id: 'alu', name: 'Alumínio escovado' },
  { id: 'wood', name: 'Madeira escura' },
  { id: 'piano', name: 'Piano black' },
];
