/**
 * The ids of all car models, by family, without their shapes: looks, ownership and the server need to know which
 * cars exist, and none of them should have to load the catalogue for that.
 */
import { EXCLUSIVE_IDS } from './exclusiveCars';

/** The cars that everybody owns. */
// biome-ignore format: rows read better than one id a line
export const HAND_MADE_IDS: readonly string[] = [
  'falke12', 'aero', 'falke8', 'falke9', 'falke2', 'aeroturbo', 'fulmine',
  'quadrado', 'tubarao', 'duna', 'astro', 'gemass', 'perua',
  'falke', 'kaze', 'ryu', 'stallion', 'vento',
];

export type PackKey = 'jdm' | 'de' | 'br' | 'us';

export interface CarPack {
  readonly name: string;
  readonly short: string;
  readonly item: string;
}

export const CAR_PACKS: Readonly<Record<PackKey, CarPack>> = {
  jdm: { name: 'Pacote JDM', short: 'JDM', item: 'cars:jdm' },
  de: { name: 'Pacote Alemães', short: 'Alemães', item: 'cars:de' },
  br: { name: 'Pacote Brasileiros', short: 'Brasileiros', item: 'cars:br' },
  us: { name: 'Pacote Americanos', short: 'Americanos', item: 'cars:us' },
};

const PACK_KEYS: readonly PackKey[] = ['jdm', 'de', 'br', 'us'];

export const PACK_MODELS: Readonly<Record<PackKey, readonly string[]>> = {
  jdm: ['kitsune7', 'shiro15', 'senko', 'hachi', 'raijin', 'hoshi', 'zeta35', 'tsubasa', 'ryu35', 'seika'],
  de: ['vierrs', 'vierr8', 'sterngt', 'stern63', 'wolf7', 'wolf2', 'aerocay', 'falke4', 'falkee3', 'aero930'],
  br: ['besouro', 'brasa', 'mavero', 'onca', 'moncao', 'escorpiao', 'unico', 'santo', 'cadete', 'alfacd'],
  us: ['toross', 'desafio', 'carga69', 'corsario', 'galgo', 'impalo', 'chevaux', 'fenix', 'stallion67', 'barra70'],
};

/** The pack that a player is still to choose brings so many. */
export const PACK_SIZE = { cars: Math.min(...Object.values(PACK_MODELS).map(({ length }) => length)) };

/** The RAINBOW S1 cars, in the order in which they go on sale. */
// biome-ignore format: rows read better than one id a line
export const RAINBOW_IDS: readonly string[] = [
  'rb_a3', 'rb_c180', 'rb_m5', 'rb_jetta', 'rb_golfr', 'rb_tiguan', 'rb_civic', 'rb_fk8', 'rb_gr86', 'rb_corolla',
  'rb_evox', 'rb_wrx', 'rb_a45', 'rb_e46', 'rb_panamera', 'rb_evoque', 'rb_hellcat', 'rb_amarok', 'rb_urus', 'rb_g63',
];

/** How many gears each of them has. */
// biome-ignore format: rows read better than one id a line
export const RAINBOW_GEARS: ReadonlyMap<string, number> = new Map(Object.entries({
  rb_a3: 8, rb_c180: 8, rb_m5: 8, rb_jetta: 8, rb_golfr: 8, rb_tiguan: 8, rb_a45: 8, rb_panamera: 8, rb_evoque: 8,
  rb_hellcat: 8, rb_amarok: 8, rb_urus: 8, rb_g63: 8,
  rb_civic: 6, rb_fk8: 6, rb_gr86: 6, rb_corolla: 6, rb_evox: 6, rb_wrx: 6, rb_e46: 6,
}));

/**
 * The models that are always valid, in the garage's order. The Pass-S2 cars and the kart are not among them: they
 * exist only while the server switches them on.
 */
export const MODEL_IDS: readonly string[] = [
  ...HAND_MADE_IDS,
  ...PACK_KEYS.flatMap((pack) => PACK_MODELS[pack]),
  ...EXCLUSIVE_IDS,
  ...RAINBOW_IDS,
];

export function packOf(model: string): PackKey | null {
  return PACK_KEYS.find((pack) => PACK_MODELS[pack].includes(model)) ?? null;
}

/** In no list of models: it exists only while the server has it switched on. */
export const CARRIOLA_ID = 'carriola';
export const CARRIOLA_ITEM = 'xc:carriola';

export function isCarriola(id: unknown): boolean {
  return id === CARRIOLA_ID;
}
