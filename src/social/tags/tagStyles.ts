/** Every name tag with its colours, the order in which tags are listed, and the colours of clans and the podium. */
import { cssColor } from '@/base/cssColor';
import {
  currentSeason,
  type SEASON_TIERS,
  type SeasonTier,
  seasonColors,
  seasonTagId,
  seasonTagList,
} from '@/cars/cosmetics/rankingSeasons';
import { CONQUEST_TAGS, DISTANCE_TAGS, PASSE2_SEASON_TAGS, SINGLE_TAGS, type TagStyle } from './fixedTags';
import { LEVEL_TAG_IDS, LEVEL_TAGS } from './levelTags';
import { RANKED_TAGS } from './rankedTags';

type TagColors = Omit<TagStyle, 'label'>;

type MonthlyTier = (typeof SEASON_TIERS)[SeasonTier]['to'];
/** By the lowest place of each, which stands in the ids of tags that players own. */
const MONTHLY_TIERS: readonly MonthlyTier[] = [1, 3, 10];

const MONTHLY_TIER_STYLES: Readonly<Record<MonthlyTier, TagColors>> = {
  1: { from: '#ffe08a', to: '#b8801a', ink: '#2a1c00' },
  3: { from: '#dfe8f5', to: '#5a7aa8', ink: '#0d1626' },
  10: { from: '#8a94a8', to: '#2a3040', ink: '#ffffff' },
};
// biome-ignore format: half a year a row
const MONTH_NAMES = [
  'JANEIRO', 'FEVEREIRO', 'MARÇO', 'ABRIL', 'MAIO', 'JUNHO',
  'JULHO', 'AGOSTO', 'SETEMBRO', 'OUTUBRO', 'NOVEMBRO', 'DEZEMBRO',
] as const;
/** October 2026 to December 2038. */
const TAGGED_MONTHS = { lastYear: 2038, count: 147 } as const;
const DARK_SHARE = 0.32;

/** The tags of the monthly rankings, the latest month first. `k` is the month, such as "2026-10". */
export function monthlyTopTags(): { id: string; tier: MonthlyTier; k: string; label: string }[] {
  return Array.from({ length: TAGGED_MONTHS.count }, (_, back) => {
    const date = new Date(Date.UTC(TAGGED_MONTHS.lastYear, 11 - back));
    const k = date.toISOString().slice(0, 7);
    return MONTHLY_TIERS.map((tier) => ({
      id: `mt${tier}_${k.slice(2).replace('-', '')}`,
      tier,
      k,
      label: `TOP ${tier} DE ${MONTH_NAMES[date.getUTCMonth()]}`,
    }));
  }).flat();
}

/** Its channels are cut to whole numbers, where `scaleColour` would round them. */
function darkened(color: number): number {
  const channel = (shift: number) => Math.trunc(((color >> shift) & 0xff) * DARK_SHARE) << shift;
  return channel(16) | channel(8) | channel(0);
}

function seasonTagColors(tier: SeasonTier, season: number): TagColors {
  const { main } = seasonColors(season);
  if (tier === 'camp') return { from: '#ffd978', to: cssColor(main), ink: '#1f1404' };
  return { from: tier === 'pod' ? cssColor(main) : '#c9ced6', to: cssColor(darkened(main)), ink: '#ffffff' };
}

/** The latest season first. */
const SEASON_TAGS = new Map<string, TagStyle>(
  seasonTagList().map(({ id, tier, n, label }) => [id, { label, ...seasonTagColors(tier, n) }]),
);
const MONTHLY_TAGS = new Map<string, TagStyle>(
  monthlyTopTags().map(({ id, tier, label }) => [id, { label, ...MONTHLY_TIER_STYLES[tier] }]),
);

/** An id that is not in here is never shown. */
export const TAG_STYLES: ReadonlyMap<string, TagStyle> = new Map([
  ...[SINGLE_TAGS, DISTANCE_TAGS, CONQUEST_TAGS, PASSE2_SEASON_TAGS, RANKED_TAGS, LEVEL_TAGS].flatMap(
    Object.entries<TagStyle>,
  ),
  ...SEASON_TAGS,
  ...MONTHLY_TAGS,
]);

/** The highest tier first, and of each the latest season. */
export const RANKED_TAG_IDS: readonly string[] = [...'cgml'].flatMap((tier) =>
  Object.keys(RANKED_TAGS)
    .filter((id) => id[2] === tier)
    .reverse(),
);

/** The tags that can be owned and chosen, in the order in which they are offered. */
export const TAG_ORDER: readonly string[] = [
  ...['ceo', 'admin', 'sup', 'ghostg', 'ghost', 't333', 'pro'],
  ...SEASON_TAGS.keys(),
  ...MONTHLY_TAGS.keys(),
  ...['pros1', ...RANKED_TAG_IDS, 'tester', 'verif', 'influencer', 's1', 'kids26', 'hw26', 'reiq'],
  ...Object.keys(PASSE2_SEASON_TAGS),
  ...LEVEL_TAG_IDS,
  ...Object.keys(CONQUEST_TAGS),
  ...Object.keys(DISTANCE_TAGS),
  ...['ban', 'clube', 'supporter', 'pass', 'vip'],
];

/** Only their owners learn that they exist. */
export const UNLISTED_TAGS: readonly string[] = ['ghostg', 'ghost', 'ban', 'sup'];

export const CLAN_COLORS = {
  violet: '#8b3dff',
  red: '#e3262f',
  blue: '#3a74ff',
  green: '#23b26a',
  gold: '#f3c552',
  pink: '#ff4fa3',
  cyan: '#22c7dd',
  white: '#e9e4d8',
} as const;
export type ClanColor = keyof typeof CLAN_COLORS;
/** These take dark lettering. */
export const CLAN_LIGHT_COLORS: readonly ClanColor[] = ['gold', 'white', 'cyan'];

export const PODIUM_COLORS: Readonly<Partial<Record<number, TagColors>>> = {
  1: { from: '#ffe28a', to: '#e0a526', ink: '#3a2600' },
  2: { from: '#f4f6fa', to: '#9aa3b2', ink: '#1d2230' },
  3: { from: '#f2b98a', to: '#b0642e', ink: '#2e1506' },
};

export function isKnownTag(id: unknown): id is string {
  return typeof id === 'string' && TAG_STYLES.has(id);
}

export function isSeasonTag(id: string): boolean {
  return SEASON_TAGS.has(id);
}

/** What the winner of the running season will get. */
export function currentChampionTag(): string {
  return seasonTagId('camp', currentSeason().n);
}
