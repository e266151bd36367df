/** What a player may choose for the inside of one car. Every field is optional in a saved record. */

export type WheelStyleId = 'flat' | 'round' | 'gt' | 'drift' | 'rally' | 'classic' | 'hyper' | 'yoke';
export type InsertKind = 'leather' | 'perforated' | 'quilted' | 'suede';
export type TrimKind = 'carbon' | 'alu' | 'wood' | 'piano';

/** Colours are 24-bit sRGB numbers. */
export interface InteriorLook {
  wheel: WheelStyleId;
  leather: number;
  insert: InsertKind;
  insertColor: number;
  stitch: number;
  /** Follows `stitch`. */
  accent: number;
  trim: TrimKind;
  headliner: number;
  carpet: number;
  led: number;
  /** The brightness of the light strips, 0 to 1. */
  ledK: number;
  shell: 'leather' | 'carbon';
}

export interface InteriorExtras {
  pedals: 'alu' | 'black';
  belt: number;
  item: 'none' | 'bag' | 'helmet' | 'toolbox';
  charm: string;
  horn: string;
  plaque: string;
}

export type InteriorPick = Partial<InteriorLook & InteriorExtras>;

/** What the builder takes: a complete look with the player's picks laid over it. */
export type InteriorChoice = InteriorLook & Partial<InteriorExtras>;
