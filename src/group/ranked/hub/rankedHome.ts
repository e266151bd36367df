/** The markup of the hub's first view, from the ladder down to the button that searches. */
import { rankEmblemSvg } from '@/account/ranking/rankEmblem';
import { rankTierLabel } from '@/account/ranking/rankTierLabel';
import { RANK_TIERS, type RankTier } from '@/account/ranking/rankTiers';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { prizeName } from '@/cars/cosmetics/prizeName';
import { gemsHtml, goldHtml } from '@/economy/currency';
import { inAppShell, isIosApp, isStoreBuild } from '@/shell/appShell';
import { icon } from '@/shell/look/icon';
import { fmtInt } from '@/shell/text/formats';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import { isOtaReady } from '@/shell/update/overTheAir';
import { APP_UPDATE_LINK } from '@/shell/update/storeLinks';
import { squadSizeWord } from '../../squad/squadModes';
import type { PledgeStore } from '../pledge/PledgeStore';
import type { RankedPlayer, RankedView, RankReward } from '../rankedRecords';
import { nextStepLabel, stepShare } from '../tierSteps';
import {
  blockReason,
  endRewardsLabel,
  endRewardsText,
  goalKmText,
  type HubError,
  type HubView,
  seasonLeftText,
} from './hubView';

/**
 * Turns a `HubView` into the markup of the home view, block by block, without touching the page or
 * keeping state. `RankedUi.paintHome` calls the exported functions and puts each result in its own
 * element. What a button does is only named here, in `data-rk` or `data-size`, and carried out by
 * `RankedUi.press`, so both sides must agree on the names. A view without `me` is drawn for a
 * guest, and one in preview gets the pledge drive or a closed notice where the search would be.
 */
const EMBLEM = { ladder: 40, own: 112, guest: 104, prize: 38 } as const;
const ITEMS_NAMED = 2;
const SHIELD_MARK = icon('shield');

export function seasonHtml({ season }: RankedView): Markup {
  if (!season) return html``;
  // The time left is worked out as the markup is made, so it moves on only with a repaint.
  const left = season.over ? tr('rk.ended') : html`${icon('clock')}${seasonLeftText(season.end)}`;
  return html`<b>${season.name}</b><span>${left}</span>`;
}

export function ladderHtml({ me }: RankedView): Markup {
  // -1 stands for no player: no step has that index, so none is marked as current or reached.
  const mine = me ? RANK_TIERS.indexOf(me.tier) : -1;
  // Steps stay lit after a fall. Now at index 2 with a peak at 4, steps 0 to 4 are reached and
  // step 2 is the current one.
  const reached = me ? Math.max(mine, RANK_TIERS.indexOf(me.peak)) : -1;
  const steps = RANK_TIERS.map((tier, index) => {
    const isMine = index === mine;
    const name = rankTierLabel(tier);
    return html`<li class="${index <= reached && 'is-reached'}" title="${name}" ${isMine && html`aria-current="step"`}>
      ${rankEmblemSvg(tier, isMine ? me?.div : 0, EMBLEM.ladder)}<small>${name}</small></li>`;
  });
  return html`${steps}`;
}

export function heroHtml(view: RankedView): Markup {
  return view.me ? standingHtml(view, view.me) : guestHtml(view);
}

function guestHtml({ rules }: RankedView): Markup {
  return html`${rankEmblemSvg('asfalto', 2, EMBLEM.guest)}
    <div class="rk-who">
      <p class="kicker">${tr('rk.out.start', { n: fmtInt(rules.start) })}</p>
      <h2>${tr('rk.out.title')}</h2>
      <p>${tr('rk.out.dim')}</p>
      <button type="button" class="btn" id="rk-login" data-rk="login">${tr('rk.out.login')}</button>
    </div>`;
}

function standingHtml(view: RankedView, me: RankedPlayer): Markup {
  const { tier, div, pr, min, next, rank, shields } = me;
  const place = rank > 0 ? tr('rk.hero.rank', { n: rank }) : tr('rk.hero.mine');
  // Without a next step there is nothing to measure against, and the bar is full.
  const share = next ? stepShare(pr, min, next) : 100;
  const marks =
    shields > 0 &&
    html`<span class="rk-shields" title="${tr('rk.shieldsTitle')}">${Array.from({ length: shields }, () => SHIELD_MARK)}${tr('rk.shields', { n: shields })}</span>`;
  return html`${rankEmblemSvg(tier, div, EMBLEM.own)}
    <div class="rk-who">
      <p class="kicker">${place}${tier === 'challenger' && ' · CHALLENGER'}</p>
      <h2>${rankTierLabel(tier, div)}</h2>
      <p class="rk-pr"><b class="num">${fmtInt(Math.round(pr))}</b> ${tr('rk.pr')}${marks}</p>
      <div class="bar" role="progressbar" aria-label="${tr('rk.hero.progAria')}" aria-valuemin="0" aria-valuemax="100" aria-valuenow="${Math.round(share)}"><i style="--v:${share.toFixed(1)}%"></i></div>
      <p class="rk-left">${aheadHtml(view, me)}</p>
    </div>
    ${statsHtml(me)}`;
}

/** What the next step asks, or how to keep the highest. */
function aheadHtml(view: RankedView, { tier, div, pr, next }: RankedPlayer): Markup {
  // Three cases: points missing to the next step; no next step but not yet Challenger, which takes
  // a place among the top as well as points; and Challenger itself.
  if (next) {
    // With `next` 1200 and `pr` 1187.4 it says 13. Points already past the step give 0 instead of
    // a negative number.
    return trHtml('rk.hero.left', { n: fmtInt(Math.max(0, Math.round(next - pr))), tier: nextStepLabel(tier, div) });
  }
  if (tier !== 'challenger') return trHtml('rk.hero.chReq', { n: view.rules.challengerN });
  return view.endRewards ? trHtml('rk.hero.chEnd', { end: endRewardsLabel(view) }) : trHtml('rk.hero.top');
}

function statsHtml({ games, wins, streak, peak }: RankedPlayer): Markup {
  // No games gives 0% rather than a division by zero; 7 wins in 12 games give 58%.
  const rate = games > 0 ? Math.round((wins / games) * 100) : 0;
  // The sign tells the kind of streak: 3 reads "3V", -2 reads "2D", and 0 a dash.
  const row = streak === 0 ? '-' : tr(streak > 0 ? 'rk.st.w' : 'rk.st.l', { n: Math.abs(streak) });
  const stats: [TextKey, HtmlValue][] = [
    ['rk.st.games', games],
    ['rk.st.wins', html`${wins} <small>${rate}%</small>`],
    ['rk.st.streak', row],
    ['rk.st.best', rankTierLabel(peak)],
  ];
  return html`<dl class="rk-stats">${stats.map(([key, value]) => html`<div><dt>${tr(key)}</dt><dd class="num">${value}</dd></div>`)}</dl>`;
}

/** The first prize above the best tier of the season. */
export function prizeHtml(view: RankedView): Markup {
  const { rewards, me } = view;
  if (Object.keys(rewards).length === 0) return html``;
  // Counted from the peak and not the present tier, so a fall does not offer a lower prize again.
  // A guest starts at the bottom of the ladder.
  const above = RANK_TIERS.slice(me ? RANK_TIERS.indexOf(me.peak) + 1 : 0);
  // Tiers without a reward are passed over. If none above has one, the block becomes a plain note
  // instead of a button.
  const tier = above.find((id) => rewards[id]);
  if (!tier) {
    return html`<p class="rk-prize"><b>${tr('rk.prize.k')}</b><small>${endRewardsText(view) || tr('rk.prize.all')}</small></p>`;
  }
  return html`<button type="button" class="rk-prize" id="rk-prize" data-rk="prize">
    ${rankEmblemSvg(tier, 0, EMBLEM.prize)}
    <span><small>${prizeTitle(view, tier)}</small><b>${rewardHtml(rewards[tier] ?? {}, ITEMS_NAMED)}</b></span>
    ${icon('right')}
  </button>`;
}

function prizeTitle(view: RankedView, tier: RankTier): string {
  const name = rankTierLabel(tier);
  return view.endRewards
    ? tr('rk.prize.nextEnd', { tier: name, end: endRewardsLabel(view) })
    : tr('rk.prize.next', { tier: name });
}

/** Gems, gold and the names of the first items, with the number of the others. */
export function rewardHtml({ gems = 0, gold = 0, items = [] }: RankReward, named = items.length): Markup {
  // Five items with two named end in "+3". One item gives -1 and so no remainder, and by default
  // all are named.
  const more = items.length - named;
  const parts = [
    gems > 0 && gemsHtml(gems),
    gold > 0 && goldHtml(gold),
    ...items.slice(0, named).map(({ id, name }) => html`<span>${prizeName(id, name)}</span>`),
    more > 0 && html`<span>+${more}</span>`,
  ];
  return html`${parts}`;
}

export function playHtml(hub: HubView): Markup {
  const { view } = hub;
  const goal = view.preview ? tr('rk.soonLc') : tr('rk.goal', { km: goalKmText(view) });
  return html`<p class="rk-queue"><b>${tr('rk.queue')}</b> ${goal}</p>
    ${sizeHtml(hub)}
    ${view.preview ? previewHtml(hub) : searchHtml(hub)}`;
}

function sizeHtml({ view, size, isSizeFixed, party }: HubView): Markup {
  if (isSizeFixed) return html`<p class="rk-fixed">${trHtml('rk.fixed', { word: squadSizeWord(size), n: size })}</p>`;
  // A party has to fit on one side: with three members, 1x1 and 2x2 are disabled.
  const least = party.inParty ? party.n : 1;
  const choices = view.sizes.map(
    (k) =>
      html`<button type="button" id="rk-size-${k}" data-size="${k}" class="${k === size && 'active'}" aria-pressed="${String(k === size)}" ${k < least && 'disabled'}>${k}x${k}</button>`,
  );
  return html`<div class="seg rk-sizes" role="group" aria-label="${tr('rk.sizeAria')}">${choices}</div>`;
}

function searchHtml({ view, isSignedIn, party, error }: HubView): Markup {
  // Stays empty for a guest, who is held back by the missing `me` below.
  const block = view.me ? blockReason(view, view.me) : '';
  const isMember = party.inParty && !party.leader;
  const mayGo = isSignedIn && view.me !== undefined && !block && !isMember;
  const company = party.inParty && tr(isMember ? 'rk.party.member' : 'rk.party.leader', { n: party.n });
  // One note at a time: an error replaces the others, then comes the block, then the word about
  // the party, and the short rules only when nothing else is to be said.
  return html`<button type="button" class="primary chev" id="rk-go" data-rk="go" ${!mayGo && 'disabled'}>${tr('rk.search')}</button>
    ${error ? errorHtml(error) : html`<p class="rk-note ${!mayGo && 'is-why'}">${block || company || tr('rk.rulesShort')}</p>`}`;
}

function errorHtml({ text, code }: HubError): Markup {
  // The way to update is offered only inside the app's shell, and only for that code.
  return html`<p class="rk-note is-bad" role="alert">${text}</p>${code === 'update' && inAppShell() && updateHtml()}`;
}

/** The new game may be on the device already; otherwise it comes from the store. */
function updateHtml(): Markup {
  if (isOtaReady()) {
    return html`<button type="button" class="btn" id="rk-update" data-rk="update">${tr('rk.upd.now')}</button>`;
  }
  // The link is the same in all three cases; only the words change with where the app came from.
  const place = isIosApp() ? 'rk.upd.apple' : isStoreBuild() ? 'rk.upd.play' : 'rk.upd.apk';
  return html`<a class="btn" id="rk-update" href="${APP_UPDATE_LINK}" target="_blank" rel="noopener">${tr(place)}</a>`;
}

function previewHtml(hub: HubView): Markup {
  const { view, pledges } = hub;
  // An open drive takes precedence over the server's text and the disabled button.
  if (pledges.open) return pledgeHtml(hub);
  return html`<button type="button" class="primary" disabled>${tr('rk.soon')}</button>
    <p class="rk-note">${view.text || tr('rk.prevText')}</p>`;
}

/** How many have confirmed of those that the mode still needs. */
function pledgeHtml({ view: { marks = [] }, pledges, pledging, isSignedIn }: HubView): Markup {
  const { n, view } = pledges;
  // At least 1, because the marks are divided by it.
  const goal = Math.max(1, pledges.goal);
  const ticks = marks
    .filter((mark) => mark < goal)
    .map((mark) => html`<s class="${n >= mark && 'on'}" style="--at:${((mark / goal) * 100).toFixed(1)}%"></s>`);
  // Needs an explicit `false` and a reason to show: while the pledge view is not loaded, nobody
  // counts as refused.
  const isRefused = isSignedIn && !view?.pledged && view?.can === false && Boolean(view.why);
  return html`<div class="rk-pledge">
    <p class="kicker">${tr('rk.pl.k')}</p>
    <p class="rk-count"><b class="num">${fmtInt(n)}</b> / ${fmtInt(goal)} ${tr('rk.pl.confirmed')}</p>
    <div class="rk-meter"><div class="bar lamp" role="progressbar" aria-label="${tr('rk.pl.confirmedAria')}" aria-valuemin="0" aria-valuemax="${goal}" aria-valuenow="${n}"><i style="--v:${pledges.share}%"></i></div>${ticks}</div>
    <button type="button" class="primary" id="rk-want" data-rk="pledge" ${(view?.pledged || isRefused || pledging) && 'disabled'}>${pledgeLabel(isSignedIn, view?.pledged)}</button>
    <p class="rk-note">${pledgeNote(pledges, goal, isRefused)}</p>
  </div>`;
}

function pledgeLabel(isSignedIn: boolean, pledged?: boolean): string {
  // Comes first, as a signed-out player is sent to the account before anything can be confirmed.
  if (!isSignedIn) return tr('rk.pl.loginConfirm');
  return tr(pledged ? 'rk.pl.done' : 'rk.pl.want');
}

function pledgeNote({ view, n }: PledgeStore, goal: number, isRefused: boolean): HtmlValue {
  // The number still missing stops at 0 once the goal is passed.
  if (view?.pledged) return trHtml('rk.pl.thanks', { n: fmtInt(Math.max(0, goal - n)) });
  return isRefused ? view?.why : trHtml('rk.pl.goal', { n: fmtInt(goal) });
}
