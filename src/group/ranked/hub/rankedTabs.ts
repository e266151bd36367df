/** The panels of the hub's tabs. */
import { flagImg } from '@/account/names/countryFlags';
import { leadsToProfile } from '@/account/profile/profileLinks';
import { rankEmblemSvg } from '@/account/ranking/rankEmblem';
import { rankPointsText, rankTierLabel } from '@/account/ranking/rankTierLabel';
import { RANK_TIERS, type RankTier } from '@/account/ranking/rankTiers';
import { contestRulesHtml } from '@/account/terms/contestRules';
import { html, type Markup } from '@/base/dom/html';
import { prizeName } from '@/cars/cosmetics/prizeName';
import { icon } from '@/shell/look/icon';
import { skeletonHtml } from '@/shell/menu/skeletons';
import { DAY_MONTH, fmtInt, fmtTimeOfDay } from '@/shell/text/formats';
import { tr, trHtml, trKnown } from '@/shell/text/texts';
import { shopImageUrl } from '@/shop/shopImageUrl';
import { ALIKE_FROM } from '../duel/duelPromises';
import type { RankedGame, RankedTopEntry, RankedView, RankReward } from '../rankedRecords';
import { endRewardsText, kmText } from './hubView';
import { rewardHtml } from './rankedHome';
import './tabTexts';

/**
 * Adding a name here widens HubTab, but tabHtml tests three names and treats whatever is left as
 * 'hist'. A new tab without its own branch there would therefore show the player's games.
 */
export const HUB_TABS = ['top', 'rewards', 'hist', 'rules'] as const;
export type HubTab = (typeof HUB_TABS)[number];

const SKELETON_ROWS = 6;
const EMBLEM = { top: 30, reward: 36 } as const;
/** A trail, a paint or a nitro of a season, for its Challengers alone. */
const CHALLENGER_ONLY_ITEM = /^(trail|paint|nitro):rks\d+_chall$/;

/** `top` is null until it has come. */
export function tabHtml(tab: HubTab, view: RankedView, top: readonly RankedTopEntry[] | null): Markup {
  // The list of the top comes apart from the view, so this branch alone takes `top`; the other
  // tabs are drawn from the view and do not wait for it.
  if (tab === 'top') return topHtml(view, top);
  if (tab === 'rewards') return rewardsHtml(view);
  if (tab === 'rules') return rulesHtml(view);
  // Without `me` the history counts as empty, so such a player gets the same sentence as one who
  // has not played yet.
  const games = view.me?.hist ?? [];
  return games.length > 0 ? html`<ol>${games.map(gameHtml)}</ol>` : html`<p class="nothing">${tr('rk.histEmpty')}</p>`;
}

/**
 * Null and an empty list mean different things here: null draws grey rows while the answer is
 * awaited, an empty list says that nobody is ranked yet. Passing [] for "not loaded" would show
 * the wrong message.
 */
function topHtml({ rules, me }: RankedView, top: readonly RankedTopEntry[] | null): Markup {
  if (!top) return skeletonHtml(SKELETON_ROWS, 'row', 'div', tr('rk.loadingTop'));
  if (top.length === 0) return html`<p class="nothing">${tr('rk.emptyTop')}</p>`;
  // Taken places are counted from the rows received. With 3 challengers among them and challengerN
  // at 50 the head reads "Challenger · 3 de 50 vagas"; with none it says that the places are open
  // and from how many points.
  const taken = top.filter(({ tier }) => tier === 'challenger').length;
  const head = taken > 0 ? tr('rk.chSlots', { n: taken, max: rules.challengerN }) : tr('rk.chOpen');
  // The player's own row is found by position, not by name. Without `me` the rank is undefined,
  // which equals no position, so no row is marked.
  return html`<p class="kicker">${head}</p><ol>${top.map((entry) => topRowHtml(entry, entry.pos === me?.rank))}</ol>`;
}

function topRowHtml({ pos, name, tier, div, pr, wins, games, cc }: RankedTopEntry, isMe: boolean): Markup {
  return html`<li class="row ${tier === 'challenger' && 'is-ch'} ${isMe && 'me'}">
    <b class="num">${pos}</b>${rankEmblemSvg(tier, div, EMBLEM.top)}
    <span><b ${leadsToProfile(name)}>${name}</b><small>${flagImg(cc)}${rankTierLabel(tier, div)} · ${tr('rk.winsOf', { w: wins, g: games })}</small></span>
    <b class="num">${rankPointsText(pr)}</b>
  </li>`;
}

/**
 * `endRewards` chooses between two ways of giving prizes, and the head, the line about the best
 * tier and the small print must agree on it. With it, prizes come at the season's end for the
 * highest tier reached; without it, they come on reaching a tier, once `minGames` have been
 * played.
 */
function rewardsHtml(view: RankedView): Markup {
  const { rewards, me, endRewards, rules } = view;
  const best = me && endRewards && trHtml('rk.rw.best', { tier: rankTierLabel(me.peak) });
  const head = endRewards
    ? trHtml('rk.rw.end', { end: endRewardsText(view) })
    : trHtml('rk.rw.now', { n: rules.minGames });
  // Compares places in RANK_TIERS, so that list has to run from the lowest tier to the highest.
  // The peak is used, not the present tier, so a fall unmarks nothing. A peak at index 2 marks
  // rows 0, 1 and 2; without `me`, -1 marks none.
  const reached = me ? RANK_TIERS.indexOf(me.peak) : -1;
  // A tier without a reward gives no row, but it still counts in the index, which keeps the
  // comparison with `reached` right.
  const rows = RANK_TIERS.map((tier, index) => {
    const reward = rewards[tier];
    return reward && rewardRowHtml(tier, reward, index <= reached, rules.challengerN);
  });
  return html`<p>${head} ${best}</p><ul class="rk-rewards">${rows}</ul>
    <p class="rk-fine">${tr('rk.rw.noBuy')} ${tr(endRewards ? 'rk.rw.goldMax' : 'rk.rw.gemsMax')} ${contestRulesHtml()}</p>`;
}

/**
 * Splits the Challenger's items in two: those the pattern accepts go to challengerHtml with
 * pictures, the rest stay in the ordinary reward line. Other tiers keep their items together,
 * whatever their ids.
 */
function rewardRowHtml(tier: RankTier, reward: RankReward, isReached: boolean, challengers: number): Markup {
  const items = reward.items ?? [];
  // 'trail:rks3_chall' is taken out here, while 'trail:rks3' stays with the others.
  const own = tier === 'challenger' ? items.filter(({ id }) => CHALLENGER_ONLY_ITEM.test(id)) : [];
  // A copy, because the reward belongs to the view and is read again at the next drawing.
  // `includes` compares by identity, which works since `own` was filtered from this same array.
  const others = { ...reward, items: items.filter((item) => !own.includes(item)) };
  const note = tier === 'challenger' && html` <small>top ${challengers}</small>`;
  // The exclusive items become a second list item after the tier's own, so the result may hold two
  // siblings and has to be placed straight inside the list.
  return html`<li class="row ${isReached && 'is-reached'}">
    ${rankEmblemSvg(tier, 0, EMBLEM.reward)}
    <span><b>${rankTierLabel(tier)}${note}</b><span class="rk-reward">${rewardHtml(others)}</span></span>
    ${isReached && icon('ok')}
  </li>${own.length > 0 && challengerHtml(own)}`;
}

function challengerHtml(items: NonNullable<RankReward['items']>): Markup {
  const pictures = items.map(({ id, name }) => {
    // The kind is the part of the id before the colon: 'paint:rks3_chall' asks for
    // 'rk.kind.paint', which is "Pintura". A kind added to CHALLENGER_ONLY_ITEM needs its word in
    // tabTexts too.
    const kind = trKnown(`rk.kind.${id.split(':')[0]}`, '');
    return html`<figure><img src="${shopImageUrl(id)}" alt="" width="96" height="72" loading="lazy"><figcaption><small>${kind}</small>${prizeName(id, name)}</figcaption></figure>`;
  });
  return html`<li class="rk-only"><b>${tr('rk.rw.chOnly')}</b><div>${pictures}</div><small>${tr('rk.rw.chNote')}</small></li>`;
}

function gameHtml(game: RankedGame): Markup {
  const { at, won, T, place, n, opp, d } = game;
  // A void game outranks `won`: it gets a dash and neither colour, whatever the result says.
  const mark = game.void ? '-' : tr(won ? 'rk.h.w' : 'rk.h.l');
  const label = gameLabel(game);
  // The text 'rk.h.vs' brings its own separator, so nothing is put between it and the time, and no
  // stray dot remains when there are no opponents.
  const against = opp.length > 0 && tr('rk.h.vs', { names: opp.join(', ') });
  return html`<li class="row rk-game">
    <b class="num ${!game.void && (won ? 'is-up' : 'is-down')}">${mark}</b>
    <span><b>${tr('rk.h.place', { T, place, n })}${label && ` · ${label}`}</b><small>${fmtTimeOfDay(at, DAY_MONTH)}${against}</small></span>
    <b class="num ${d > 0 && 'is-up'} ${d < 0 && 'is-down'}">${signed(d)}</b>
  </li>`;
}

/**
 * The first match wins, so the order is the priority: a void game says nothing else, and a player
 * who dropped out is shown as such even if `mvp` is set. An empty string makes gameHtml leave out
 * the separator as well.
 */
function gameLabel(game: RankedGame): string {
  if (game.void) return tr('rk.h.void');
  if (game.dc) return tr(game.strike ? 'rk.h.dc' : 'rk.h.dcOk');
  // Each name is both a field of the game and the end of a text key, so renaming one means
  // renaming the other.
  for (const fault of ['left', 'afk', 'cheat'] as const) if (game[fault]) return tr(`rk.h.${fault}`);
  if (game.wo) return 'W.O.';
  return game.mvp ? 'MVP' : '';
}

/** With the typographic minus. */
export function signed(points: number): string {
  // The sign is written by hand and the number formatted without one: -12.6 becomes "−13" and 0
  // becomes "+0".
  return `${points < 0 ? '−' : '+'}${fmtInt(Math.abs(Math.round(points)))}`;
}

function rulesHtml({ rules, justo }: RankedView): Markup {
  const { start, floor, gold, goals, challengerN } = rules;
  // The order here is the order on the page. The season's numbers are filled in here, while those
  // of the duel itself, such as {win} in 'rk.r.pts', were already set when tabTexts registered the
  // words. `justo` swaps one paragraph for another, so the two descriptions of gain and loss never
  // stand together.
  const paragraphs = [
    trHtml('rk.r.start', { start: fmtInt(start), floor: fmtInt(floor) }),
    justo ? trHtml('rk.r.justo', { tier: rankTierLabel(ALIKE_FROM), max: justo.maxLoss }) : trHtml('rk.r.pts'),
    trHtml('rk.r.walk'),
    trHtml('rk.r.win', { from: kmText(goals.asfalto), to: kmText(goals.challenger) }),
    ...(['mark', 'teams', 'tie', 'fair', 'leave'] as const).map((rule) => trHtml(`rk.r.${rule}`)),
    trHtml('rk.r.gold', { win: gold.win, loss: gold.loss, first: gold.firstWin, cap: gold.capGames }),
    trHtml('rk.r.ch', { n: challengerN }),
  ];
  return html`<div class="rk-rules">${paragraphs.map((text) => html`<p>${text}</p>`)}</div>`;
}
