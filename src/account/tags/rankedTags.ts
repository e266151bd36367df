/** The tags of the four highest tiers of ranked play. Each season has a gemstone of its own. */
import type { TagStyle, TagTable } from './fixedTags';

interface ChallengerLook {
  readonly tier: 'c';
  /**
   * `styleOf` reads the entries at index 1 and 3, so a list needs at least four colours; those in
   * the table have five.
   */
  readonly stops: readonly string[];
  readonly ink: string;
  readonly crown: string;
  readonly edge: string;
}

/**
 * The literal `tier` tells the two shapes of `RankedLook` apart: once it is known not to be 'c',
 * the compiler allows `a` and `b` and forbids `stops`.
 */
interface TierLook {
  readonly tier: 'g' | 'm' | 'l';
  readonly a: string;
  readonly b: string;
  readonly ink: string;
  readonly edge: string;
}

export type RankedLook = ChallengerLook | TierLook;

/**
 * The keys are the letters that stand in the tag ids, so a new tier also needs its letter in the
 * pattern of `rankedLook` and in the look types.
 */
const RANKED_TIER_NAMES = { c: 'CHALLENGER', g: 'GRÃO-MESTRE', m: 'MESTRE', l: 'LENDA' } as const;

function challenger(stops: string, ink: string, crown: string, edge: string): ChallengerLook {
  // Splits at single spaces: a doubled one would add an empty entry and shift the stops after it.
  return { tier: 'c', stops: stops.split(' '), ink, crown, edge };
}

function below(tier: TierLook['tier'], a: string, b: string, ink: string, edge: string): TierLook {
  return { tier, a, b, ink, edge };
}

/** By season, from the first. */
const RANKED_LOOKS: readonly (readonly RankedLook[])[] = [
  // Ice and prism
  [
    challenger('#f7fcff #bff1ff #8fd0ff #c9b4ff #f6f0ff', '#0c1236', '#5b34e6', '#e9fbff'),
    below('g', '#5b3df0', '#130b3c', '#eef6ff', '#a9e6ff'),
    below('m', '#3a86d6', '#0e2850', '#eaf6ff', '#8fcfff'),
    below('l', '#dfe8f2', '#8193aa', '#101a28', '#ffffff'),
  ],
  // Ruby and obsidian
  [
    challenger('#24060d #7e0e2a #ff3d64 #8a0d29 #160307', '#fff1f4', '#ffd2dc', '#ff9ab0'),
    below('g', '#c01a3a', '#28050e', '#fff0f3', '#ff8fa6'),
    below('m', '#76283a', '#1c090f', '#ffe6ec', '#d86a82'),
    below('l', '#dcbcc3', '#7a5560', '#1c0a10', '#ffffff'),
  ],
  // Emerald
  [
    challenger('#effff7 #a6f7d4 #3fd49a #b5ffe3 #f0fff9', '#032a1c', '#0b7a52', '#e6fff4'),
    below('g', '#1a9a68', '#04281a', '#eafff5', '#8ff5c8'),
    below('m', '#2c7560', '#0a2219', '#e4fff4', '#6fd6b0'),
    below('l', '#d2e9de', '#6e8e80', '#0c1f17', '#ffffff'),
  ],
  // Amethyst
  [
    challenger('#fcf5ff #e4c6ff #a65fff #ead3ff #fdf8ff', '#230a3e', '#6a1fc4', '#f6ebff'),
    below('g', '#8a3df0', '#1c0838', '#f6eeff', '#d6b0ff'),
    below('m', '#6a4a9a', '#1a1028', '#f2eaff', '#b896e6'),
    below('l', '#e2d8ee', '#87799c', '#1a1326', '#ffffff'),
  ],
];

/** The look of a tag such as `rkc1`; none for any other tag. */
export function rankedLook(id: string): RankedLook | undefined {
  // Takes one season digit from 1 to 9 and nothing after it, so `rkc0` and `rkc10` both give
  // undefined.
  const match = /^rk([cgml])([1-9])$/.exec(id);
  // For `rkg2` this picks row 1, the second season, and in it the look whose tier is 'g' and whose
  // `a` is '#c01a3a'. A season without a row, such as `rkg7`, ends at `?.` with undefined.
  return match ? RANKED_LOOKS[Number(match[2]) - 1]?.find(({ tier }) => tier === match[1]) : undefined;
}

function styleOf(look: RankedLook, season: number): TagStyle {
  // A `TagStyle` holds just two background colours, so a challenger gives its second and fourth
  // stops: '#bff1ff' and '#c9b4ff' in season 1. Its other stops, crown and edge are reached
  // through `rankedLook`.
  const [from, to] = look.tier === 'c' ? [look.stops[1], look.stops[3]] : [look.a, look.b];
  return { label: `${RANKED_TIER_NAMES[look.tier]} S${season}`, from, to, ink: look.ink };
}

/**
 * The season number comes from the row's position, so new seasons go at the end; a row put in
 * earlier would rename every later tag. Insertion order matters too: `RANKED_TAG_IDS` reverses
 * these keys to list the latest season first.
 */
export const RANKED_TAGS: TagTable = Object.fromEntries(
  RANKED_LOOKS.flatMap((looks, index) => looks.map((look) => [`rk${look.tier}${index + 1}`, styleOf(look, index + 1)])),
);
