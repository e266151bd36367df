/** What a player may choose for the inside of one car, and how each car leaves the factory. */
import type { CarSpec } from '@/cars/catalogue/CarSpec';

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

/** A saved record. */
export type InteriorPick = Partial<InteriorLook & InteriorExtras>;

/** What the builder takes: a complete look with the player's picks laid over it. */
export type InteriorChoice = InteriorLook & Partial<InteriorExtras>;

type FactoryLook = 'hyper' | 'chrome' | 'standard';

const SPORTY_STYLE = /prot[óo]tipo|superesportivo|hiper/i;

// biome-ignore format: three looks side by side
const FACTORY_LOOKS: Readonly<Record<FactoryLook, InteriorLook>> = {
  hyper: {
    wheel: 'gt', leather: 0x2a2b2f, insert: 'suede', insertColor: 0x2e2f34, stitch: 0xe0102a, accent: 0xe0102a,
    trim: 'carbon', headliner: 0x2a2b30, carpet: 0x1d1e21, led: 0xff2a3c, ledK: 0.75, shell: 'carbon',
  },
  chrome: {
    wheel: 'round', leather: 0x8a5532, insert: 'quilted', insertColor: 0x7c4a2c, stitch: 0xe6d6b4, accent: 0xe6d6b4,
    trim: 'wood', headliner: 0x3a3631, carpet: 0x2a221c, led: 0xffb46a, ledK: 0.55, shell: 'leather',
  },
  standard: {
    wheel: 'flat', leather: 0x2b2c30, insert: 'perforated', insertColor: 0x323338, stitch: 0x4fb4ff, accent: 0x4fb4ff,
    trim: 'carbon', headliner: 0x2b2c31, carpet: 0x1e1f22, led: 0x3fa9ff, ledK: 0.75, shell: 'leather',
  },
};

/** How a car leaves the factory. */
export function factoryInterior({ perf, style, chromeTrim }: CarSpec): Readonly<InteriorLook> {
  if (perf === 'hyper' || SPORTY_STYLE.test(style)) return FACTORY_LOOKS.hyper;
  return FACTORY_LOOKS[chromeTrim ? 'chrome' : 'standard'];
}
