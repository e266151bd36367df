/** What a prize reveal is told. The 3D stage and the still one for weak devices take the same. */
import type { StageOptions } from './stageOptions';

export type VaultModel = 'cofre_p' | 'cofre_m' | 'cofre_g' | 'cofre_l';
export type PrizeModel = VaultModel | 'presente' | 'pacote';

/** A line of the result card. `icon` and `big` are markup: whoever builds them escapes names. */
export interface StageItem {
  icon: string;
  big: string;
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
  itemSvg?: string;
  intro?: StageIntro;
}
