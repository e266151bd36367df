/** The levels tab: how far the player is, what there is to buy, the special rewards, and the caption of the selected one. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { clamp } from '@/base/maths';
import { gemsHtml } from '@/economy/currency';
import { PASSE2_CONFIG } from '@/progress/pass/passe2/passe2Config';
import type { CellState, Passe2Cell, Passe2State } from '@/progress/pass/passe2/passe2Records';
import { rewardIcon } from '@/progress/pass/passe2/rewards/rewardIcons';
import type { Selection } from '@/progress/pass/passe2/rewards/rewardLook';
import { rewardName, rewardPicture, tagLabelOf } from '@/progress/pass/passe2/rewards/rewardViews';
import type { PassReward } from '@/progress/pass/passRecords';
import { dataText } from '@/shell/text/dataTexts';
import { fmtInt } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { clubeChannel } from '@/shop/club/clubeCard';
import { clubeOffered } from '@/shop/club/clubStore';

/**
 * The default applies only while the state leaves the count undefined, so a stored 0 stays 0.
 * `tierOf` below works the same way, with 0 as its fallback.
 */
export const tiersOf = ({ tiers = PASSE2_CONFIG.tiers }: Passe2State) => tiers;
export const tierOf = ({ tier = 0 }: Passe2State) => tier;
/**
 * A level beyond the last one counts as maxed too, which is why this is not a test for equality.
 */
const isMaxed = (state: Passe2State) => tierOf(state) >= tiersOf(state);

export const sideName = (side: Selection['side']) => tr(side === 'prem' ? 'passe.premium' : 'passe.free');
/**
 * The two sides of a cell keep their states apart, `ps` for the premium side and `fs` for the free
 * one. Read them through here wherever the side is a variable.
 */
export const stateOf = (cell: Passe2Cell, side: Selection['side']): CellState => (side === 'prem' ? cell.ps : cell.fs);

/** What can be collected comes first; else the next special level. */
export function defaultSelection(state: Passe2State): Selection {
  // Without a list of milestones the last level stands in as the only one. An empty list is not
  // replaced here, but the fallback of the last return covers it.
  const { cells = [], milestones = [tiersOf(state)] } = state;
  // All premium cells are searched before the first free one, so a ready premium cell at level 9
  // wins over a ready free cell at level 2.
  for (const side of ['prem', 'free'] as const) {
    const ready = cells.find((cell) => stateOf(cell, side) === 'ready');
    if (ready) return { t: ready.t, side };
  }
  // The comparison is strict: with milestones 10, 20 and 30, a player at level 10 gets 20. The
  // search takes the first match in list order, so "next" holds only while the milestones ascend.
  // Past the last milestone it falls back to the last level.
  return { t: milestones.find((level) => level > tierOf(state)) ?? tiersOf(state), side: 'prem' };
}

// ---- The side panel

function statusText({ plus, club, premium }: Passe2State): string {
  // Whoever went on to Plus as a member of the club has Premium only as long as that.
  if (plus && premium) return tr('p2.plusOn');
  // Plus without Premium also gets this far. An active club is named before plain Premium, so a
  // player who has both reads the club's text.
  if (club?.active) return tr('p2.clubOn');
  return premium ? tr('passe.premiumOn') : '';
}

function levelBox(state: Passe2State): Markup {
  const { xp = 0, xpPerTier = PASSE2_CONFIG.xpPerTier } = state;
  const [tier, n, maxed, status] = [tierOf(state), tiersOf(state), isMaxed(state), statusText(state)];
  // `xp` is a running total and each level costs the same. With 1000 per level, level 2 and 2300
  // in all, 300 have gone into the current level. A level ahead of the total would give a negative
  // number, hence the floor of 0. At the last level the bar is simply full.
  const into = Math.max(0, maxed ? xpPerTier : xp - tier * xpPerTier);
  // The upper limit matters when the total is more than one level ahead of `tier`. In the example
  // above, 300 of 1000 gives "30.0".
  const share = clamp((into / xpPerTier) * 100, 0, 100).toFixed(1);
  const progress = maxed ? tr('p2.max') : tr('p2.xp', { a: fmtInt(into), b: fmtInt(xpPerTier) });
  // The spoken label never says less than level 1, while the number on screen shows a plain 0
  // before the first level.
  return html`<div class="p2-level" role="group" aria-label="${tr('passe.levelAria', { tier: Math.max(1, tier), tiers: n })}">
    <span class="p2-tier"><small>${tr('passe.level')}</small><b>${tier}</b></span>
    <span class="p2-xp">${status && html`<span class="p2-status">${rewardIcon('star')}${status}</span>`}
      <span class="bar" role="progressbar" aria-valuemin="0" aria-valuemax="${xpPerTier}" aria-valuenow="${into}"
        aria-label="${progress}"><i style="--v:${share}%"></i></span><small>${progress}</small></span>
    <button type="button" class="ico-btn p2-info" data-p2act="info" aria-label="${tr('p2.privileges')}">${rewardIcon('star')}</button>
  </div>`;
}

/**
 * The price goes in twice, as `data-price` for whoever handles the click and as the visible
 * amount, so that both come from the same number.
 */
function offerButton(kind: string, price: number, name: string, note?: string): Markup {
  return html`<button type="button" class="btn p2-offer" data-p2buy="${kind}" data-price="${price}"
    ><span>${name}${note && html`<small>${note}</small>`}</span>${gemsHtml(price)}</button>`;
}

export function skipButton(state: Passe2State): Markup | null {
  const { prices } = state;
  // A count of 0 levels hides the button just as missing prices do.
  if (!prices?.skipLevels) return null;
  return offerButton('skip', prices.skip, tr('p2.skip', { n: prices.skipLevels }));
}

/**
 * Signed out, a player sees the login button in place of all the offers. Otherwise the result is a
 * list in which an offer that does not apply leaves an empty value.
 */
function offers(state: Passe2State, isSignedIn: boolean): HtmlValue {
  if (!isSignedIn) {
    return html`<p class="p2-note">${tr('p2.login')}</p>
      <button type="button" class="primary" data-p2act="login">${tr('passe.login')}</button>`;
  }
  const { prices, premium, plus, club } = state;
  const offersClub = !club?.active && clubeOffered(clubeChannel());
  // Owning Plus sets this to 0, which switches off both ways to buy it below, since each asks for
  // `n > 0`.
  const n = plus ? 0 : (prices?.plusLevels ?? 0);
  // `premium` separates the first two offers from the third. Without it a player sees Premium and
  // Plus side by side; with it only the step up to Plus remains. The club does not depend on the
  // prices, so it can appear while they are absent.
  return [
    prices && !premium && offerButton('premium', prices.premium, tr('passe.premium'), tr('p2.premiumNote')),
    prices && !premium && n > 0 && offerButton('plus', prices.plus, tr('p2.plus'), tr('p2.plusNote', { n })),
    prices && premium && n > 0 && offerButton('up', prices.up, tr('p2.up'), tr('p2.upNote', { n })),
    offersClub &&
      html`<button type="button" class="btn p2-offer" data-p2act="club"
        ><span>${tr('p2.club')}<small>${tr('p2.clubNote')}</small></span></button>`,
    skipButton(state),
  ];
}

export function notes(state: Passe2State): Markup {
  const { inherited, converted, club, premiumOwn, old } = state;
  const t = club?.tier ?? 0;
  // The club's line is for a membership that is no longer active but had reached a tier. Tier 3,
  // inactive and without a Premium of one's own gives the note with 3; with `premiumOwn` it is
  // dropped.
  const lines = [
    inherited && tr('p2.inherited'),
    (converted?.xp ?? 0) > 0 && tr('p2.converted'),
    club && !club.active && t > 0 && !premiumOwn && tr('p2.clubWas', { t }),
  ];
  return html`${lines.map((line) => line && html`<p class="p2-note">${line}</p>`)}${
    old && html`<button type="button" class="btn" data-p2act="old">${tr('p2.old')}</button>`
  }`;
}

/**
 * The list is optional in the state, so undefined has to be stripped before its element type can
 * be taken.
 */
type Privilege = NonNullable<Passe2State['privileges']>[number];

/**
 * Turns a privilege into the icon and text of its line. An id that matches none of the tests ends
 * up as the parts line, so a new kind needs its own test above the last return.
 */
function privilegeLine({ id, premium = 0, plus }: Privilege, state: Passe2State): [icon: string, text: string] {
  if (id === 'xp') return ['bolt', tr('p2.pv.xp', { a: premium, b: plus ?? 0 })];
  if (id === 'tag') return ['tag', tr('p2.pv.tag', { tag: state.tag ? tagLabelOf(state.tag.id, state) : '' })];
  if (id === 'gold') return ['star', tr('p2.pv.gold')];
  // `plus` is a number of levels here, whereas the `xp` line uses it as its second figure. The
  // configured count steps in only when it is missing.
  if (id === 'levels') return ['swap', tr('p2.pv.levels', { n: plus ?? PASSE2_CONFIG.plusLevels })];
  if (id === 'excl') return ['paint', tr('p2.pv.excl', { name: dataText(state.name ?? '') })];
  return ['vale', tr('p2.pv.parts')];
}

export function privileges(state: Passe2State): Markup {
  // Entries that are not `on` are left out altogether; they are not shown as switched off.
  const lines = (state.privileges ?? []).filter(({ on }) => on).map((one) => privilegeLine(one, state));
  return html`<ul class="p2-privileges">${lines.map(([icon, text]) => html`<li>${rewardIcon(icon)}<span>${text}</span></li>`)}</ul>`;
}

function sidePanel(state: Passe2State, isSignedIn: boolean, isWide: boolean): Markup {
  // On a wide screen the privileges start unfolded. Otherwise the player opens them through the
  // summary.
  return html`<aside class="p2-side">${levelBox(state)}
    <div class="p2-offers">${offers(state, isSignedIn)}</div>
    <div class="p2-more-info">${notes(state)}
      <details ${isWide && html`open`}><summary>${tr('p2.privileges')}</summary>${privileges(state)}</details></div></aside>`;
}

// ---- The caption

function subtitle(reward: PassReward): string {
  // The first match wins, so a reward that is both exclusive and a pack is captioned as exclusive.
  if (reward.vale) return tr('p2.sub.vale');
  // One exclusive part is enough to make a combined reward exclusive.
  if (reward.excl || reward.multi?.some(({ excl }) => excl)) return tr('p2.sub.excl');
  return reward.pack ? tr('p2.sub.car') : '';
}

function captionAction(status: CellState, state: Passe2State, isSignedIn: boolean): HtmlValue {
  if (status === 'ready') {
    return html`<button type="button" class="primary" data-p2act="claim">${tr('passe.claim')}</button>`;
  }
  // Premium is offered only for a locked cell, to a signed-in player who does not have it yet.
  // Every other state that is not ready leaves the caption without a button.
  if (status !== 'locked' || state.premium || !isSignedIn) return null;
  return offerButton('premium', state.prices?.premium ?? 0, tr('passe.premium'));
}

export interface CaptionView {
  sel: Selection;
  isSignedIn: boolean;
  /** There is no stage to show the reward on, so its picture stands there. */
  isFlat: boolean;
}

export function captionHtml(state: Passe2State, view: CaptionView): Markup | null {
  const { t, side } = view.sel;
  // Levels count from 1 and the array from 0. The lookup goes by position, so `cells` must be in
  // level order without gaps, and `t` must be at least 1, because `at(-1)` would return the last
  // cell.
  const cell = state.cells?.at(t - 1);
  if (!cell) return null;
  const status = stateOf(cell, side);
  const sub = subtitle(cell[side]);
  // How many levels are still to go: level 12 seen from level 9 gives 3. For a level already
  // reached it stays at 1.
  const n = Math.max(1, t - tierOf(state));
  return html`${view.isFlat && html`<div class="p2-picture">${rewardPicture(cell[side], state)}</div>`}
    <div class="p2-cap st-${status}" data-spoken>
    <small class="kicker">${tr('p2.cell', { t, side: sideName(side) })}</small>
    <h2>${rewardName(cell[side], state)}</h2>${sub && html`<p>${sub}</p>`}
    <p class="p2-state">${tr(`p2.st.${status}`, { n })}</p>${captionAction(status, state, view.isSignedIn)}</div>`;
}

// ---- The rest of the tab

export const isSelected = (sel: Selection | null, t: number, side: Selection['side']) =>
  sel?.t === t && sel.side === side;

function specials(state: Passe2State, sel: Selection | null): Markup {
  // A milestone without a cell adds an empty list, which `flatMap` swallows, so the buttons below
  // can rely on having a cell.
  const cells = (state.milestones ?? []).flatMap((level) => state.cells?.at(level - 1) ?? []);
  const button = ({ t, prem, ps }: Passe2Cell) => {
    // The button shows only a picture and a number, so the side and the reward's name have to be
    // spoken. These buttons stand for the premium side alone, hence `ps` as their state.
    const label = `${tr('p2.cell', { t, side: sideName('prem') })}: ${rewardName(prem, state)}`;
    return html`<button type="button" class="p2-sp st-${ps} ${isSelected(sel, t, 'prem') && 'on'}" data-p2sel="${t}"
      data-side="prem" aria-label="${label}">${rewardPicture(prem, state)}<b>${t}</b></button>`;
  };
  return html`<section class="p2-specials" aria-label="${tr('p2.specials')}"><h3>${tr('p2.specials')}</h3>
    <div>${cells.map(button)}</div></section>`;
}

function trackBar({ vales = 0, kits = [], cells = [] }: Passe2State): Markup {
  // Vales are a number and kits a list: 2 vales and 3 kits show a count of 5. At 0 the badge is
  // left out.
  const stock = vales + kits.length;
  // One ready cell on either side is enough to enable the button that collects everything.
  const hasReady = cells.some(({ fs, ps }) => fs === 'ready' || ps === 'ready');
  return html`<div class="p2-bar">
    <button type="button" class="btn p2-parts" data-p2act="parts">${rewardIcon('vale')}${tr('p2.parts')}${
      stock > 0 && html`<span class="count">${stock}</span>`
    }</button>
    <button type="button" class="btn" data-p2act="all" ${!hasReady && html`disabled`}>${tr('p2.collectAll')}</button></div>`;
}

/**
 * Extends the caption's view so that `levelsHtml` can pass its own on to `captionHtml` unchanged.
 */
export interface LevelsView extends CaptionView {
  isWide: boolean;
}

/** The list itself is filled by `LevelTrack`. */
export function levelsHtml(state: Passe2State, view: LevelsView): Markup {
  const label = tr('passe.levelAria', { tier: Math.max(1, tierOf(state)), tiers: tiersOf(state) });
  // The premium label comes before the free one. The caption may be null for a selection without a
  // cell, and the stage then stays empty.
  return html`<div class="p2-body p2-levels">${sidePanel(state, view.isSignedIn, view.isWide)}
    <div class="p2-stage">${captionHtml(state, view)}</div>
    ${specials(state, view.sel)}${trackBar(state)}
    <div class="p2-road"><span class="p2-row">${sideName('prem')}</span><span class="p2-row">${sideName('free')}</span>
      <ul class="p2-track" aria-label="${label}"></ul></div></div>`;
}
