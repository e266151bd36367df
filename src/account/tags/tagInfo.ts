/** What each tag is and how to get it, for the tag picker. A tag that is not described here is not offered there. */
import { HOUR_MS, MINUTE_MS } from '@/base/durations';
import { keysOf } from '@/base/fields';
import { SEASON_TIERS, type SeasonTier, seasonRecord } from '@/cars/cosmetics/rankingSeasons';
import { isIosApp, isStoreBuild } from '@/shell/appShell';
import { fmtDayMonth, fmtInt } from '@/shell/text/formats';
import { type TextParams, tr, trKnown } from '@/shell/text/texts';
import { PRIZE_PLACES } from '../ranking/boards';
import { rankTierLabel } from '../ranking/rankTierLabel';
import { RANK_TIERS } from '../ranking/rankTiers';
import { boardTag } from './boardTags';
import { DISTANCE_TAGS } from './fixedTags';
import { LEVEL_TAG_IDS } from './levelTags';
import { TAG_GOALS } from './tagGoals';
import { RANKED_TAG_IDS } from './tagStyles';
import './tagInfoTexts';

interface TagInfo {
  /** Text keys. */
  readonly what: string;
  readonly how: string;
  /** Only the staff can have it. */
  readonly staff?: boolean;
  /** The values of a wording that a whole family shares. */
  readonly v?: () => TextParams;
}

const SECRET = 'tags.secret';
// biome-ignore format: a list of names reads better in rows
const WORDED_ONE_BY_ONE = [
  'pro', 't333', 'pros1', 'tester', 'rkc1', 'rkg1', 'rkm1', 'rkl1', 'verif', 'influencer', 's1', 'kids26', 'hw26',
  'reiq', 'supporter', 'clube', 'pass', 'vip',
];

const RANKED_TIERS: Readonly<Record<string, string>> = { c: 'challenger', g: 'graomestre', m: 'mestre', l: 'lenda' };

/** The marks around a name that are no tags. Their texts are `tags.emb.<id>` with `.n`, `.w` and `.h`. */
export const EMBLEMS = ['pod', 'gold', 'title', 'crown'] as const;
export type Emblem = (typeof EMBLEMS)[number];

function worded(name: string, v?: TagInfo['v']): TagInfo {
  return { what: `tags.${name}.w`, how: `tags.${name}.h`, v };
}

function rows<Item>(items: readonly Item[], row: (item: Item) => [string, TagInfo]): Record<string, TagInfo> {
  return Object.fromEntries(items.map(row));
}

/** A season's tier, or the lowest place of a month's. */
function tagPositionText(tier: SeasonTier | number): string {
  if (tier === 'camp' || tier === 1) return tr('tags.pos.first');
  return tier === 'pod' ? tr('tags.pos.pod') : tr('tags.pos.top', { n: tier === 'top' ? PRIZE_PLACES : tier });
}

/** All but those that the boards give. */
const TAG_INFO: Readonly<Record<string, TagInfo>> = {
  ...rows(['ceo', 'admin', 'sup'], (id) => [id, { ...worded(id), staff: true }]),
  ...rows(WORDED_ONE_BY_ONE, (id) => [id, worded(id)]),
  ...rows(keysOf(TAG_GOALS), (id) => [id, worded(id, () => ({ n: fmtInt(TAG_GOALS[id]) }))]),
  cqnitro: worded('cqnitro', () => ({ n: (TAG_GOALS.cqnitro * MINUTE_MS) / HOUR_MS })),
  cqsober: worded('cqsober', () => ({ tier: rankTierLabel(RANK_TIERS[TAG_GOALS.cqsober - 1]) })),
  ghost: { what: SECRET, how: SECRET },
  ghostg: { what: SECRET, how: SECRET },
  ban: { what: 'tags.ban.w', how: SECRET },
  ...rows(Object.keys(DISTANCE_TAGS), (id) => [
    id,
    worded('km', () => ({ km: fmtInt(1000 * Number(id.slice(2, -1))) })),
  ]),
  km1k: { what: 'tags.km.w', how: 'tags.km1k.h', v: () => ({ km: fmtInt(1000) }) },
  km1m: worded('km1m'),
  ...rows(LEVEL_TAG_IDS, (id) => [id, worded('lv', () => ({ n: id.slice(2) }))]),
  // Those of the first season are worded one by one.
  ...rows(
    RANKED_TAG_IDS.filter((id) => !WORDED_ONE_BY_ONE.includes(id)),
    (id) => [
      id,
      worded('rk', () => ({
        tier: rankTierLabel(RANKED_TIERS[id[2]]),
        n: id[3],
        end: fmtDayMonth(seasonRecord(id[3]).end),
      })),
    ],
  ),
};

function boardTagInfo(id: string): TagInfo | undefined {
  const tag = boardTag(id);
  if (!tag) return undefined;
  const { of, tier, n } = tag;
  if (of === 'season') {
    return worded('ssn', () => ({ n, pos: tagPositionText(tier), end: fmtDayMonth(seasonRecord(n).end) }));
  }
  const [yy, mm] = [id.slice(-4, -2), id.slice(-2)];
  return worded('mt', () => ({ pos: tagPositionText(SEASON_TIERS[tier].to), mm, yyyy: `20${yy}` }));
}

/** None for a tag that is not offered. */
export function tagInfo(id: string): TagInfo | undefined {
  return Object.hasOwn(TAG_INFO, id) ? TAG_INFO[id] : boardTagInfo(id);
}

export function tagText(id: string, field: 'what' | 'how'): string {
  const info = tagInfo(id);
  return info ? trKnown(info[field], '', info.v?.()) : '';
}

/** A store's build may not point to payments or programmes outside the store. */
export function tagHowText(id: string): string {
  if (!isStoreBuild()) return tagText(id, 'how');
  if (id === 'supporter') return tr('tags.storeSupporter');
  if (id === 'influencer') return tr('tags.storeInfluencer');
  if (id === 'tester') return isIosApp() ? tr('tags.appStoreTester') : tr('tags.playTester');
  return tagText(id, 'how');
}
