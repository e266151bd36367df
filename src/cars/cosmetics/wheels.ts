/** What can be chosen at a car's corners: rims, their size and colour, tyres and brake calipers. */
import { type ColorEntry, findById } from './colorTable';

/**
 * Each hex is a plain 0xRRGGBB number, and the entry is found by its id. Ids overlap with the
 * caliper table without meaning the same colour: red is 0xc8102e here and 0xc81d25 there, so an id
 * has to be looked up in its own table.
 */
export const WHEEL_COLORS: readonly ColorEntry[] = [
  { id: 'black', name: 'Preto', hex: 0x1a1b1e },
  { id: 'silver', name: 'Prata', hex: 0xc0c4ca },
  { id: 'graphite', name: 'Grafite', hex: 0x44484f },
  { id: 'white', name: 'Branco', hex: 0xe8e8e6 },
  { id: 'bronze', name: 'Bronze', hex: 0x8a6a3a },
  { id: 'gold', name: 'Dourado', hex: 0xc9a227 },
  { id: 'red', name: 'Vermelho', hex: 0xc8102e },
  { id: 'blue', name: 'Azul', hex: 0x1e5bd8 },
  { id: 'purple', name: 'Roxo', hex: 0x6a2bd9 },
  { id: 'lime', name: 'Verde', hex: 0x6bd425 },
];

/**
 * The names take the feminine form, Vermelha where the rims have Vermelho, so the two tables
 * cannot share their entries even where the hex is equal.
 */
export const CALIPER_COLORS: readonly ColorEntry[] = [
  { id: 'red', name: 'Vermelha', hex: 0xc81d25 },
  { id: 'yellow', name: 'Amarela', hex: 0xf2c318 },
  { id: 'blue', name: 'Azul', hex: 0x1e5bd8 },
  { id: 'lime', name: 'Verde', hex: 0x6bd425 },
  { id: 'purple', name: 'Roxa', hex: 0x6a2bd9 },
  { id: 'lava', name: 'Laranja', hex: 0xff5a1f },
  { id: 'silver', name: 'Prata', hex: 0xc0c4ca },
  { id: 'black', name: 'Preta', hex: 0x1a1b1e },
];

/**
 * A rim without `shop` is free. The id of a shop rim also becomes part of its item's name, so
 * changing one changes which item unlocks it.
 */
export const RIM_STYLES: readonly { readonly id: string; readonly name: string; readonly shop?: boolean }[] = [
  { id: 'stock', name: 'Original' },
  { id: 'multi', name: 'Raios finos' },
  { id: 'twin', name: 'Raios em V' },
  { id: 'rally', name: '5 raios largos' },
  { id: 'mesh', name: 'Trançada' },
  { id: 'turbine', name: 'Turbina' },
  { id: 'hubcap', name: 'Calota clássica' },
  { id: 'star5', name: 'Estrela 5 raios fundo', shop: true },
  { id: 'split10', name: 'Duplo 10', shop: true },
  { id: 'mesh3', name: 'Colmeia 3 peças', shop: true },
  { id: 'blade', name: 'Lâmina', shop: true },
  { id: 'steelie', name: 'Oito furos', shop: true },
  { id: 'deep3', name: '3 raios tala funda', shop: true },
];

/**
 * Generic over the id, because tyres are keyed by words and rim sizes by numbers.
 */
interface Choice<Id> {
  readonly id: Id;
  readonly name: string;
  readonly description: string;
}

export const TIRES: readonly Choice<string>[] = [
  { id: 'street', name: 'Rua', description: 'Pneu de rua, desenho comum.' },
  { id: 'semislick', name: 'Semi-slick', description: 'Poucos sulcos, ombro de pista.' },
  { id: 'slick', name: 'Slick', description: 'Liso, de corrida.' },
  { id: 'drift', name: 'Drift', description: 'Banda agressiva e lateral esticada.' },
];

/**
 * The id counts the steps above the factory size. The factory choice is 0, which is falsy, so test
 * a chosen size against undefined or null and not for truth.
 */
export const RIM_SIZES: readonly Choice<number>[] = [
  { id: 0, name: 'Original', description: 'Aro e pneu de fábrica.' },
  { id: 1, name: '+1', description: 'Aro uma polegada maior, pneu um pouco mais baixo.' },
  { id: 2, name: '+2', description: 'Aro duas polegadas maior, pneu baixo.' },
  { id: 3, name: '+3', description: 'Aro três polegadas maior, pneu bem baixo.' },
  { id: 4, name: '+4', description: 'Aro enorme, pneu de perfil baixíssimo.' },
];

/** The item that unlocks a rim; free rims have none. */
export function rimItem(rim: string): string | null {
  // 'star5' gives 'rim:star5' and 'mesh' gives null. An id without an entry also ends at null, and
  // so looks like a free rim.
  return findById(RIM_STYLES, rim)?.shop ? `rim:${rim}` : null;
}
