/** The levels: a column for each, with the premium cell over its number and the free cell under it. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { COIN_ICON_HTML, fmtAmount, goldHtml } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { fmtNumber } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { countCells, passGoldClaims, rewardReady } from '../passClaims';
import type { PassState, PassTrack } from '../passRecords';
import { passPriceHtml, xpInLevel } from './passHead';
import { rewardHtml } from './rewardHtml';

/**
 * The number named on the skip button when the shop entry gives no `levels` of its own.
 */
const SKIP_LEVELS = 5;

/**
 * What the cells need in common, built once in `levelsHtml` and handed down, so the gold claims
 * are not worked out again for each cell.
 */
interface Track {
  pass: PassState;
  gold: ReturnType<typeof passGoldClaims>;
  catalog: readonly ShopEntry[];
  isSignedIn: boolean;
}

/** Where a cell stands: what it still owes, and what holds that back. */
function cellState({ pass, gold, isSignedIn }: Track, level: number, track: PassTrack) {
  const isFree = track === 'free';
  // Both lists are indexed by the level number itself, and levels count from 1.
  const reward = (isFree ? pass.free : pass.rewards)[level];
  // Also false when the cell has no reward at all, so it means "a reward is there and still owed".
  const unclaimed = reward !== undefined && !(isFree ? pass.claimedFree : pass.claimedPremium).includes(level);
  // Says only that this gold has not been paid; it is true for levels far ahead as well. Whether
  // it can be had now is decided below.
  const goldDue = gold.per[track] > 0 && !gold.paid(level, track);
  const reached = level <= pass.tier;
  // A cell can owe two things, a reward and gold per level. With the reward claimed and the gold
  // unpaid it is `partly`; it is `taken` once neither is owed. `taken` would also hold for a cell
  // with nothing in it, which `cellHtml` turns away first. `waits` reaches further than
  // `goldWaits`: it also covers an unclaimed free reward that itself contains gold, on a level
  // beyond `gold.earned`.
  return {
    reward,
    goldDue,
    taken: !unclaimed && !goldDue,
    partly: reward !== undefined && !unclaimed && goldDue,
    locked: !isFree && !pass.premium,
    claimable: isSignedIn && (rewardReady(pass, level, track) || gold.ready(level, track)),
    /** Bought levels keep their gold until they are played up to. */
    goldWaits: reached && goldDue && level > gold.earned,
    waits: reached && level > gold.earned && (goldDue || (isFree && unclaimed && reward.gold !== undefined)),
  };
}

type Cell = ReturnType<typeof cellState>;

function goldChipHtml({ goldDue, goldWaits }: Cell, gold: number): Markup {
  const amount = { gold: fmtAmount(gold) };
  // The title tells three cases apart (waiting, due, paid), while the spoken label below knows
  // only due and paid.
  const title = goldDue ? tr(goldWaits ? 'passe.chipWait' : 'passe.chipAlso', amount) : tr('passe.chipPaid');
  const spoken = tr(goldDue ? 'passe.chipAria' : 'passe.chipAriaPaid', amount);
  return html`<span class="cell-gold ${!goldDue && 'is-paid'} ${goldWaits && 'is-wait'}" role="img" aria-label="${spoken}" title="${title}">${!goldDue && icon('ok')}+${amount.gold}${COIN_ICON_HTML}</span>`;
}

function stateHtml({ taken, locked, claimable, waits }: Cell, level: number, track: PassTrack): HtmlValue {
  // The order of the tests matters. What was taken shows as the player's own even when the cell is
  // locked, and a locked cell never reaches the claim button.
  if (taken) return html`<span class="cell-state">${icon('ok')}${tr('passe.yours')}</span>`;
  if (locked) return html`<span class="cell-state">${icon('lock')}${tr('passe.premium')}</span>`;
  if (claimable) {
    // The button carries its level and track as data, since the markup itself holds no handler.
    return html`<button type="button" class="cell-claim" data-act="tier" data-tier="${level}" data-track="${track}">${tr('passe.claim')}</button>`;
  }
  return waits && html`<span class="cell-state" title="${tr('passe.playLockTitle')}">${tr('passe.playLock')}</span>`;
}

function cellHtml(context: Track, level: number, track: PassTrack): Markup {
  const { gold, catalog, pass } = context;
  const perLevel = gold.per[track];
  const cell = cellState(context, level, track);
  // The empty cell is still written out, so the column keeps its premium part above the number and
  // its free part below.
  if (!cell.reward && perLevel === 0) return html`<div class="cell ${track} is-empty"></div>`;
  const classes = [
    cell.taken && 'is-claimed',
    cell.partly && 'is-part',
    cell.claimable && 'is-ready',
    cell.locked && 'is-locked',
    level > pass.tier && 'is-future',
  ];
  // Gold is a chip beside a reward, but takes the reward's place when the level pays nothing else.
  const content = cell.reward
    ? html`${rewardHtml(cell.reward, catalog)}${perLevel > 0 && goldChipHtml(cell, perLevel)}`
    : goldHtml(perLevel);
  return html`<div class="cell ${track} ${classes.filter(Boolean).join(' ')}"><span class="cell-what">${content}</span>${stateHtml(cell, level, track)}</div>`;
}

function columnHtml(context: Track, level: number): Markup {
  const { tier } = context.pass;
  // At tier 0 level 1 is marked `now` without being `reached`. The `now` column is also the one
  // that `TrackDrag.take` looks for to choose the first scroll position.
  const classes = `${level <= tier ? 'reached' : ''} ${level === Math.max(1, tier) ? 'now' : ''}`;
  return html`<li class="col ${classes}" data-tier="${level}">${cellHtml(context, level, 'premium')}<div class="node"><b>${level}</b></div>${cellHtml(context, level, 'free')}</li>`;
}

const plusGoldHtml = (gold: number) => html`<b>${COIN_ICON_HTML}${tr('passe.plusGold', { gold: fmtAmount(gold) })}</b>`;

function hintHtml({ gold: { per } }: Track): Markup {
  // Without gold on either track, the plain hint is enough.
  if (per.free === 0 && per.premium === 0) return html`${tr('passe.hint')}`;
  const more = html`<b>${COIN_ICON_HTML}+${fmtAmount(per.premium)}</b>`;
  const prem = per.premium > 0 && trHtml('passe.hintPrem', { gold: more });
  return trHtml('passe.hintGold', { gold: plusGoldHtml(per.free), prem });
}

function skipHtml({ pass, catalog, isSignedIn }: Track): HtmlValue {
  const entry = catalog.find(({ kind }) => kind === 'passlv');
  // The offer needs a matching shop entry, a signed-in player, a running season and at least one
  // level left to buy.
  if (!entry || !isSignedIn || !pass.active || pass.tier >= pass.tiers) return null;
  return html`<button type="button" class="btn claim-all pass-skip" data-act="skip" data-id="${entry.id}">${tr('passe.skipNow', { n: entry.levels ?? SKIP_LEVELS })} <b>${passPriceHtml(entry)}</b></button>`;
}

/** After the last level, every further one pays gold. */
function extraHtml({ pass, gold: { per } }: Track): HtmlValue {
  // A state without these extra fields counts as zero progress and zero gold.
  const { tier, tiers, xpPerTier, extraTier = 0, extraXp = 0, exGoldFree = 0, exGoldPremium = 0 } = pass;
  // Until the last level is reached the whole section is left out.
  if (tier < tiers) return null;
  const into = Math.max(0, extraXp);
  // One button collects the gold of both tracks, so their sums are added; with nothing waiting
  // there is no button.
  const waiting = exGoldFree + exGoldPremium;
  const both = html`<b>${COIN_ICON_HTML}${fmtAmount(per.free + per.premium)}</b>`;
  const prem = per.premium > 0 && trHtml('passe.extraPrem', { gold: both });
  // The way to the next payment: 250 of 1000 XP fills 25%, and anything above a full level is held
  // at 100%.
  const share = Math.min(100, (into / xpPerTier) * 100);
  return html`<section class="pass-extra">
    <h3>${tr('passe.extraTitle')} <small>${extraTier > 0 ? tr('passe.extraN', { n: extraTier }) : tr('passe.afterLevel', { n: tiers })}</small></h3>
    <p>${trHtml('passe.extraHint', { xp: fmtNumber(xpPerTier), gold: plusGoldHtml(per.free), prem })}</p>
    <div class="bar"><i style="--v:${share.toFixed(1)}%"></i></div>
    <p>${tr('passe.extraNext', { into: fmtNumber(into), xp: fmtNumber(xpPerTier) })}</p>
    ${waiting > 0 && html`<button type="button" class="btn" data-act="extra">${trHtml('passe.take', { gold: goldHtml(waiting) })}</button>`}
  </section>`;
}

/** How much of the track is painted, in percent. */
function fillOf(pass: PassState): string {
  const { tier, tiers, xpPerTier } = pass;
  // Counts whole levels plus the share of the current one. At tier 4 of 10, with 500 of 1000 XP in
  // the level, that is 4.5 and the fill is 45.00.
  const levels = tier < tiers ? tier + xpInLevel(pass) / xpPerTier : tiers;
  // XP can run past the level that `tier` names, so the sum is held at `tiers` to keep the fill
  // within 100%.
  return ((Math.min(tiers, levels) / tiers) * 100).toFixed(2);
}

export function levelsHtml(pass: PassState, catalog: readonly ShopEntry[], isSignedIn: boolean): Markup {
  const context = { pass, catalog, isSignedIn, gold: passGoldClaims(pass) };
  // Signed out the count is 0, which also hides the button that collects everything.
  const ready = isSignedIn ? countCells(pass) : 0;
  // Makes 1 to `tiers`, matching the numbering that `cellState` uses for its lists.
  const levels = Array.from({ length: pass.tiers }, (_, index) => index + 1);
  return html`${
    ready > 0 &&
    html`<button type="button" class="btn claim-all" data-act="all">${trHtml('passe.collectAll', { n: html`<b>${ready}</b>` })}</button>`
  }
    <section class="track-wrap">
      <p class="track-legend" aria-hidden="true"><span>${tr('passe.premium')}</span><span>${tr('passe.free')}</span></p>
      <div id="pass-track" tabindex="0" role="region" aria-label="${tr('passe.trackAria')}">
        <ol class="track-cols" style="--fill:${fillOf(pass)}%">${levels.map((level) => columnHtml(context, level))}</ol>
      </div>
    </section>
    <p class="pass-hint">${hintHtml(context)}</p>${skipHtml(context)}${extraHtml(context)}`;
}
