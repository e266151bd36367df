/** The tags that the best of a season and of a month win. There is no last one, so all that a tag is follows from its id. */
import { cssColor } from '@/base/cssColor';
import { keysOf } from '@/base/fields';
import { SEASON_TIERS, type SeasonTier, seasonColors, seasonTagLabel } from '@/cars/cosmetics/rankingSeasons';
import type { TagColors, TagStyle } from './fixedTags';

interface BoardTag {
  readonly id: string;
  readonly of: 'season' | 'month';
  readonly tier: SeasonTier;
  /** The season's number, or the month: 2703 is March 2027. */
  readonly n: number;
}

const SEASON_TAG = /^(camp|pod|top)s([1-9]\d{0,2})$/;
/** With the lowest place of the tier. */
const MONTH_TAG = /^mt(1|3|10)_(\d\d(?:0[1-9]|1[0-2]))$/;
const TIERS = keysOf(SEASON_TIERS);

const MONTH_COLORS: Readonly<Record<SeasonTier, TagColors>> = {
  camp: { from: '#ffe08a', to: '#b8801a', ink: '#2a1c00' },
  pod: { from: '#dfe8f5', to: '#5a7aa8', ink: '#0d1626' },
  top: { from: '#8a94a8', to: '#2a3040', ink: '#ffffff' },
};
// biome-ignore format: half a year a row
const MONTH_NAMES = [
  'JANEIRO', 'FEVEREIRO', 'MARÇO', 'ABRIL', 'MAIO', 'JUNHO',
  'JULHO', 'AGOSTO', 'SETEMBRO', 'OUTUBRO', 'NOVEMBRO', 'DEZEMBRO',
] as const;
const DARK_SHARE = 0.32;

/** @param month such as "2026-10" */
export function monthTagId(month: string, tier: SeasonTier): string {
  return `mt${SEASON_TIERS[tier].to}_${month.slice(2).replace('-', '')}`;
}

/** Null for any other tag. */
export function boardTag(id: string): BoardTag | null {
  const month = MONTH_TAG.exec(id);
  const [, won, n] = month ?? SEASON_TAG.exec(id) ?? [];
  const tier = TIERS.find((each) => won === (month ? String(SEASON_TIERS[each].to) : each));
  return tier ? { id, of: month ? 'month' : 'season', tier, n: Number(n) } : null;
}

/** Those among these ids: first the seasons' tags, the latest first, and of each the best place. */
export function boardTagsAmong(ids: readonly string[]): string[] {
  const tags = ids
    .flatMap((id) => boardTag(id) ?? [])
    .sort((a, b) => b.n - a.n || TIERS.indexOf(a.tier) - TIERS.indexOf(b.tier));
  return [...tags.filter(({ of }) => of === 'season'), ...tags.filter(({ of }) => of === 'month')].map(({ id }) => id);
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

export function boardTagStyle(id: string): TagStyle | undefined {
  const tag = boardTag(id);
  if (!tag) return undefined;
  const { of, tier, n } = tag;
  if (of === 'season') return { label: seasonTagLabel(tier, n), ...seasonTagColors(tier, n) };
  return { label: `TOP ${SEASON_TIERS[tier].to} DE ${MONTH_NAMES[(n % 100) - 1]}`, ...MONTH_COLORS[tier] };
}
