// What a season of the ranked duel brings, by the highest tier that was reached. It comes when the season ends, all in
// one letter: the items of every tier on the way, and the gold of the highest.
import { RANK_TIER_NAMES, RANK_TIERS, type RankTier } from '@/account/ranking/rankTiers';
import { RANKED_TAGS } from '@/account/tags/rankedTags';
import { ELIGIBLE } from '@/group/ranked/duel/duelPromises';
import type { RankReward } from '@/group/ranked/rankedRecords';
import type { BackEnd } from '../../BackEnd';
import { sendLetter } from '../../economy/letters';
import { defineReasons } from '../../http/reasons';
import { nameOfItem } from '../../shop/itemNames';
import { isSuspended } from '../../social/staff/silences';
import { playerByPlayer } from '../../time/playerByPlayer';
import { rivalsMet } from './duel/rankedResults';
import { heightOf } from './ladder';
import { nextRanked, type RankedPlayerRow, rankedSeason, stepOf, storedRanked } from './rankedPlayers';

const CHALLENGER_MASK = 'av:mask_challenger';

const GOLD: Readonly<Record<RankTier, number>> = {
  asfalto: 0,
  ignicao: 200,
  turbo: 400,
  nitro: 700,
  fantasma: 1000,
  lenda: 1500,
  mestre: 2000,
  graomestre: 3000,
  challenger: 5000,
};

/** The looks and cars of a season are made for it; so far, for the first. */
const ITEMS: Readonly<Record<number, Partial<Record<RankTier, readonly string[]>>>> = {
  1: {
    ignicao: ['neon:rks1_ignicao'],
    turbo: ['paint:rks1_turbo'],
    nitro: ['paint:rks1_nitro'],
    fantasma: ['neon:rks1_fantasma'],
    mestre: ['x:rk_s1_mestre'],
    graomestre: ['x:rk_s1_gm'],
    challenger: ['x:rk_s1_chall', 'trail:rks1_chall', 'paint:rks1_chall', 'nitro:rks1_chall', 'neon:rks1_chall'],
  },
};
const TAG_OF_TIER: Partial<Record<RankTier, string>> = { lenda: 'l', mestre: 'm', graomestre: 'g', challenger: 'c' };

const reason = defineReasons({
  'rk.endTitle': 'Duelo Ranqueado: prêmios da {season}',
  'rk.endText': 'Seu maior ranque da temporada foi {tier}. Estes prêmios são seus para sempre.',
});

function itemsOf(season: number, tier: RankTier): string[] {
  const tag = `rk${TAG_OF_TIER[tier]}${season}`;
  return [...(ITEMS[season]?.[tier] ?? []), ...(Object.hasOwn(RANKED_TAGS, tag) ? [`tag:${tag}`] : [])];
}

export function rewardsOf(season: number): Partial<Record<RankTier, RankReward>> {
  const rewarded = RANK_TIERS.filter((tier) => GOLD[tier] > 0);
  return Object.fromEntries(
    rewarded.map((tier) => {
      const items = itemsOf(season, tier).map((id) => ({ id, name: nameOfItem(id) }));
      return [tier, { gold: GOLD[tier], items }];
    }),
  );
}

/** Whom the staff has shut out wins nothing, as on the other boards. */
function reward(backEnd: BackEnd, row: RankedPlayerRow): void {
  const { accountId, season, peak, games, ban } = row;
  if (ban || isSuspended(backEnd, accountId)) return;
  if (games < ELIGIBLE.games || rivalsMet(backEnd, accountId, season) < ELIGIBLE.rivals || GOLD[peak] === 0) return;
  const items = RANK_TIERS.slice(0, heightOf(peak) + 1).flatMap((tier) => itemsOf(season, tier));
  if (stepOf(backEnd, row).tier === 'challenger') items.push(CHALLENGER_MASK);
  sendLetter(backEnd, accountId, {
    source: `ranked:s${season}`,
    title: reason('rk.endTitle', { season: `S${season}` }),
    text: reason('rk.endText', { tier: [RANK_TIER_NAMES[peak]] }),
    reward: { gold: GOLD[peak], items },
  });
}

export const rankedSeasonEnds = playerByPlayer({
  what: 'ranked',
  due: (backEnd) => Array.from({ length: rankedSeason(backEnd) - 1 }, (_, index) => String(index + 1)),
  next: (backEnd, season, lastId) => nextRanked(backEnd, Number(season), lastId),
  closeFor(backEnd, season, accountId) {
    const row = storedRanked(backEnd, accountId, Number(season));
    if (row) reward(backEnd, row);
  },
});
