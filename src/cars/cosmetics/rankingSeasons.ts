/** The calendar of the ranking seasons, and the paints, neons and tags that their top ten win and nobody can buy. */
import { DAY_MS, SECOND_MS } from '@/base/durations';
import { keysOf } from '@/base/fields';

export interface Season {
  readonly id: string;
  /** The season's number, from 1. */
  readonly n: number;
  readonly name: string;
  readonly short: string;
  /** Subtitle; most seasons have none. */
  readonly sub: string;
  /** First and last second, in ms. */
  readonly start: number;
  readonly end: number;
}

export interface SeasonColors {
  readonly name: string;
  readonly main: number;
  readonly glow: number;
}

export type SeasonTier = keyof typeof SEASON_TIERS;

export interface SeasonReward {
  readonly tier: SeasonTier;
  readonly look: { readonly kind: 'paint' | 'neon'; readonly id: string; readonly item: string };
  readonly tag: string;
  readonly items: readonly [look: string, tag: string];
  readonly names: readonly [look: string, tag: string];
}

export interface SeasonPrizeRow {
  readonly from: number;
  readonly to: number;
  readonly label: string;
  readonly tier: SeasonTier;
  readonly items: readonly string[];
}

const SEASON_MS = 45 * DAY_MS;
const MAX_SEASON = 1000;

/** Days in Brasília, which has no daylight saving. After these, every season lasts 45 days. */
export const SEASON_SCHEDULE = [
  {
    n: 1,
    start: Date.parse('2026-10-01T00:00:00-03:00'),
    end: Date.parse('2026-11-15T23:59:59-03:00'),
    sub: 'Noite Neon',
  },
  { n: 2, start: Date.parse('2026-11-16T00:00:00-03:00'), end: Date.parse('2026-12-30T23:59:59-03:00'), sub: '' },
] as const;

const SEASON_COLORS: readonly SeasonColors[] = [
  { name: 'violeta', main: 0x8b3dff, glow: 0xf3c552 },
  { name: 'ciano', main: 0x22c7dd, glow: 0xffd978 },
  { name: 'carmim', main: 0xe3262f, glow: 0xffd978 },
  { name: 'verde', main: 0x23b26a, glow: 0xf3c552 },
  { name: 'rosa', main: 0xff4fa3, glow: 0xffe9a8 },
  { name: 'azul', main: 0x3a74ff, glow: 0xffd978 },
  { name: 'laranja', main: 0xff8a2a, glow: 0xfff1c2 },
  { name: 'pérola', main: 0xe9e4d8, glow: 0xf3c552 },
];

/** Who wins a prize, by place; the days and the months go by it too. Players own looks and tags called "Top 10". */
// biome-ignore format: a tier reads better in one row
export const SEASON_TIERS = {
  camp: { from: 1, to: 1, label: '1º', place: '1º lugar', title: 'Campeão', kind: 'paint', lookPrefix: 'camp' },
  pod: { from: 2, to: 3, label: '2º e 3º', place: '2º ou 3º lugar', title: 'Pódio', kind: 'paint', lookPrefix: 'podio' },
  top: { from: 4, to: 10, label: '4º ao 10º', place: 'top 10', title: 'Top 10', kind: 'neon', lookPrefix: 'top10' },
} as const;
const TIER_ORDER = keysOf(SEASON_TIERS);

const KIND_NAMES = { paint: 'Pintura', neon: 'Neon' } as const;

const SEASON_PRIZE_ITEMS = {
  first: 'Balaclava Campeão (ouro)',
  second: 'Balaclava Vice (prata)',
  third: 'Balaclava Pódio (bronze e brasa)',
} as const;

const SEASON_LOOK_ID = /^(camp|podio|top10)_s([1-9]\d{0,2})$/;

function seasonNumber(value: number | string): number {
  const n = Math.floor(Number(value));
  return Number.isFinite(n) ? Math.max(1, n) : 1;
}

function knownTier(tier: string): SeasonTier | undefined {
  return TIER_ORDER.find((known) => known === tier);
}

function seasonDates(n: number): Pick<Season, 'start' | 'end' | 'sub'> {
  if (n <= SEASON_SCHEDULE.length) return SEASON_SCHEDULE[n - 1];
  const last = SEASON_SCHEDULE[SEASON_SCHEDULE.length - 1];
  const start = last.end + SECOND_MS + (n - last.n - 1) * SEASON_MS;
  return { start, end: start + SEASON_MS - SECOND_MS, sub: '' };
}

export function seasonRecord(season: number | string): Season {
  const n = seasonNumber(season);
  const { sub, start, end } = seasonDates(n);
  return { id: `s${n}`, n, name: `Temporada ${n}`, short: `S${n}`, sub, start, end };
}

export function currentSeason(time = Date.now()): Season {
  let n = 1;
  while (n < MAX_SEASON && seasonDates(n).end < time) n++;
  return seasonRecord(n);
}

export function seasonColors(season: number | string): SeasonColors {
  return SEASON_COLORS[(seasonNumber(season) - 1) % SEASON_COLORS.length];
}

export function seasonTagId(tier: string, n: number): string {
  return `${knownTier(tier) ?? 'top'}s${n}`;
}

export function seasonLookId(tier: string, n: number): string {
  return `${SEASON_TIERS[knownTier(tier) ?? 'top'].lookPrefix}_s${n}`;
}

export function seasonTagLabel(tier: string, n: number): string {
  return `${SEASON_TIERS[knownTier(tier) ?? 'top'].title.toUpperCase()} S${n}`;
}

function rewardOf(n: number, tier: SeasonTier): SeasonReward {
  const { kind, title } = SEASON_TIERS[tier];
  const id = seasonLookId(tier, n);
  const item = `${kind}:${id}`;
  const tag = seasonTagId(tier, n);
  return {
    tier,
    look: { kind, id, item },
    tag,
    items: [item, `tag:${tag}`],
    names: [`${KIND_NAMES[kind]} ${title} S${n}`, `Tag ${seasonTagLabel(tier, n)}`],
  };
}

export function seasonReward(season: number | string, tier: string): SeasonReward | null {
  const known = knownTier(tier);
  return known ? rewardOf(seasonNumber(season), known) : null;
}

/** The three rows of the season screen. */
export function seasonPrizeTable(season: number | string): SeasonPrizeRow[] {
  const { first, second, third } = SEASON_PRIZE_ITEMS;
  const masks = { camp: [first], pod: [`${second} (2º) ou ${third} (3º)`], top: [] };
  return TIER_ORDER.map((tier) => {
    const { from, to, label } = SEASON_TIERS[tier];
    return { from, to, label, tier, items: [...rewardOf(seasonNumber(season), tier).names, ...masks[tier]] };
  });
}

/** Which reward a paint or neon id is. There is no list of them: a season's number tells their names and colours. */
export function parseSeasonLook(id: string): { tier: SeasonTier; n: number; kind: 'paint' | 'neon' } | null {
  const match = SEASON_LOOK_ID.exec(id);
  const tier = TIER_ORDER.find((known) => SEASON_TIERS[known].lookPrefix === match?.[1]);
  return tier ? { tier, n: Number(match?.[2]), kind: SEASON_TIERS[tier].kind } : null;
}
