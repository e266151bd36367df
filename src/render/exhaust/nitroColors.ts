/** The colours of the nitro flame: what the garage offers, how each glows and what it sheds. */
import { lerp } from '@/base/maths';
import type { ColorEntry } from '@/cars/cosmetics/colorTable';
import type { Settings } from '@/shell/settings/settings';

export interface NitroColor extends ColorEntry {
  /** The player's choice of one is a setting, which knows no others. */
  readonly id: Settings['nitroColor'];
  /** Belongs to a theme line: offered while those are switched on, or when owned. */
  readonly p2?: boolean;
  /** A prize: listed only when owned. */
  readonly excl?: boolean;
}

/** Linear RGB; above 1 it blooms. */
export type Glow = readonly [r: number, g: number, b: number];

export type NitroParticle = 'petal' | 'bubble' | 'spark';

export const NITRO_COLORS: readonly NitroColor[] = [
  { id: 'blue', name: 'Azul', hex: 0x3fa9ff },
  { id: 'purple', name: 'Roxo', hex: 0xa64dff },
  { id: 'green', name: 'Verde', hex: 0x3dff6a },
  { id: 'orange', name: 'Laranja', hex: 0xff7a1a },
  { id: 'red', name: 'Vermelho', hex: 0xff2a2a, item: 'nitro:red' },
  { id: 'pink', name: 'Rosa', hex: 0xff3fb4, item: 'nitro:pink' },
  { id: 'white', name: 'Branco', hex: 0xf4f7ff, item: 'nitro:white' },
  { id: 'yellow', name: 'Amarelo', hex: 0xffe23a, item: 'nitro:yellow' },
  { id: 'cyan', name: 'Ciano', hex: 0x2ef2ee, item: 'nitro:cyan' },
  { id: 'gold', name: 'Dourado', hex: 0xffc24a, item: 'nitro:gold' },
  { id: 'rgb', name: 'Arco-íris', hex: 0xffffff, item: 'nitro:rgb' },
  { id: 'sakura', name: 'Sakura', hex: 0xff8cc6, item: 'nitro:sakura', p2: true },
  { id: 'toxico', name: 'Tóxico', hex: 0x8dff1a, item: 'nitro:toxico', p2: true },
  { id: 'tempestade', name: 'Tempestade', hex: 0x58b8ff, item: 'nitro:tempestade', p2: true },
  { id: 'rks1_chall', name: 'Challenger S1', hex: 0xc9b4ff, item: 'nitro:rks1_chall', excl: true },
];

export const NITRO_COLOR_IDS: readonly string[] = NITRO_COLORS.map((color) => color.id);

/** `rgb` has no row: it turns through all hues. */
export const NITRO_GLOW: Readonly<Record<string, Glow>> = {
  blue: [0.4, 1.4, 3],
  purple: [1.9, 0.5, 3],
  green: [0.5, 3, 0.9],
  orange: [3, 1.1, 0.25],
  red: [3, 0.22, 0.18],
  pink: [3, 0.45, 1.7],
  white: [2.4, 2.5, 2.8],
  yellow: [2.8, 2.3, 0.3],
  cyan: [0.3, 2.6, 2.6],
  gold: [3, 1.75, 0.45],
  rks1_chall: [0.95, 0.6, 2],
  sakura: [3, 0.95, 1.85],
  toxico: [1.35, 3, 0.12],
  tempestade: [0.45, 1.5, 3.2],
};

const CHALLENGER_CYCLE_S = 5.2;
const CHALLENGER_CYCLE: readonly Glow[] = [
  [1.15, 0.85, 1.9],
  [0.35, 0.85, 1.9],
  [0.95, 0.6, 2],
  [0.55, 0.22, 1.95],
];
const CHALLENGER_ID = /^rks\d+_chall$/;

const PARTICLES = new Map<string, NitroParticle>([
  ['sakura', 'petal'],
  ['toxico', 'bubble'],
  ['tempestade', 'spark'],
]);

/** Writes the glow of the challenger flame, which drifts through four violets and blues, into `target`. */
export function rainbowNitroColor<Target extends { r: number; g: number; b: number }>(
  timeS: number,
  target: Target,
): Target {
  const turns = timeS / CHALLENGER_CYCLE_S;
  const position = (turns - Math.floor(turns)) * CHALLENGER_CYCLE.length;
  const index = Math.floor(position);
  const from = CHALLENGER_CYCLE[index % CHALLENGER_CYCLE.length];
  const to = CHALLENGER_CYCLE[(index + 1) % CHALLENGER_CYCLE.length];
  const f = position - index;
  const blend = f * f * (3 - 2 * f);
  target.r = lerp(from[0], to[0], blend);
  target.g = lerp(from[1], to[1], blend);
  target.b = lerp(from[2], to[2], blend);
  return target;
}

export function nitroParticle(id: string): NitroParticle | null {
  return PARTICLES.get(id) ?? null;
}

/** Whether this is the challenger's colour of any ranked season. */
export function isRankChallColor(id: string): boolean {
  return CHALLENGER_ID.test(id);
}
