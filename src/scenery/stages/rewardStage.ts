/** What a prize reveal is told, which 3D stage and still one take alike, and the vault that an amount of gems earns. */
import type { Markup } from '@/base/dom/html';
import type { StageOptions } from './stageOptions';

export type VaultModel = 'cofre_p' | 'cofre_m' | 'cofre_g' | 'cofre_l';
export type PrizeModel = VaultModel | 'presente' | 'pacote';

/** A line of the result card. */
export interface StageItem {
  icon: Markup;
  big: Markup;
  small?: string;
  kind?: string;
}

/** A short opening over a sheet, which then flies the sheet's own rows into place. */
export interface StageIntro {
  sheet: HTMLElement;
  panel: HTMLElement;
  rows: HTMLElement[];
  ms?: number;
  until?: number;
}

export interface StageSpec extends StageOptions {
  model: PrizeModel;
  color: number;
  title: string;
  tag?: string;
  items: StageItem[];
  note?: string;
  button?: string;
  /** How many pieces fly out. */
  gems?: number;
  coins?: number;
  /** A picture on the badge that floats over the prize. */
  itemSvg?: Markup;
  intro?: StageIntro;
}

/** The vault for an amount of gems. */
export interface VaultPick {
  model: VaultModel;
  /** How many fly out. */
  gems: number;
  color: number;
}

const VAULTS = {
  /** Each is a step up. */
  fromGems: [220, 480, 1300, 2800, 6000, 13_900],
  models: ['cofre_p', 'cofre_m', 'cofre_g', 'cofre_l'],
  pieces: { first: 5, perStep: 3 },
  blue: 0x5fe3ff,
  gold: 0xffb02e,
} as const;

export function vaultFor(amount: number): VaultPick {
  const { fromGems, models, pieces, blue, gold } = VAULTS;
  const step = fromGems.filter((from) => amount >= from).length;
  return {
    model: models[Math.floor(step / 2)],
    gems: pieces.first + pieces.perStep * step,
    color: step === fromGems.length ? gold : blue,
  };
}
