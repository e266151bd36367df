/** What the screen shows: the way in, a fault, the closed doors with their countdown, or the week's offers. */
import { type HtmlValue, html, type Markup, setHtml } from '@/base/dom/html';
import { SECOND_MS, timeParts } from '@/base/durations';
import { keysOf } from '@/base/fields';
import { twoDigits } from '@/base/maths';
import { tr, trHtml } from '@/shell/text/texts';
import type { GalpaoUi } from './GalpaoUi';
import type { GalpaoOffer } from './galpaoState';
import { clockText } from './galpaoTexts';
import { oddsBlock, rulesHtml } from './oddsBlock';
import { cssCubeHtml, paintCard } from './offerCards';

/**
 * Stands in for `slots` and `off` when the server's info lacks them. The numbers equal those of
 * GALPAO_OFFERS and have to change together with them.
 */
const USUAL = { slots: 6, off: 50 } as const;

/**
 * Rounds up to whole seconds, so that zero shows only when no time is left: 1 ms still counts as
 * one second, and 128,200 ms reads 2:09.
 */
const partsOf = (ms: number) => timeParts(Math.ceil(ms / SECOND_MS) * SECOND_MS);

/** "3 d 12 h", "5 h 07 min" or "2:09". */
export function shortLeft(ms: number): string {
  const { d, h, m, s } = partsOf(ms);
  // From one day on, the minutes are dropped: 302,400 seconds give "3 d 12 h".
  if (d > 0) return `${d} d ${h} h`;
  return h > 0 ? `${h} h ${twoDigits(m)} min` : `${m}:${twoDigits(s)}`;
}

function countdownHtml(ms: number): Markup {
  const left = partsOf(ms);
  // The keys of the parts become text keys, so each unit that timeParts returns needs its
  // 'galpao.u.' wording.
  const cells = keysOf(left).map(
    (unit) => html`<span><b>${twoDigits(left[unit])}</b><small>${tr(`galpao.u.${unit}`)}</small></span>`,
  );
  return html`${cells}`;
}

/**
 * Runs at each tick and rewrites only the digits; a full renderBody would replace the cards as
 * well. The clock belongs to the open week and the countdown to the closed doors, so either may be
 * absent.
 */
export function paintTimes(ui: GalpaoUi): void {
  const left = ui.leftMs;
  const clock = ui.page?.body.querySelector('.gp-clock b');
  const countdown = ui.page?.body.querySelector('.gp-countdown');
  if (clock) clock.textContent = shortLeft(left);
  if (countdown) setHtml(countdown, countdownHtml(left));
}

export function subtitleText({ fixed }: GalpaoUi): string {
  return tr(fixed ? 'galpao.subFixed' : 'galpao.subMine');
}

const noteHtml = (...content: HtmlValue[]) => html`<section class="gp-note">${content}</section>`;

function loginHtml({ fixed, st }: GalpaoUi): Markup {
  return noteHtml(
    html`<h3>${tr('galpao.loginH')}</h3><p>${tr(fixed ? 'galpao.loginFixed' : 'galpao.loginMine')}</p>
      <button type="button" class="primary" data-a="login">${tr('galpao.login')}</button>`,
    rulesHtml(st?.info, fixed),
  );
}

function errorHtml({ msg }: GalpaoUi): Markup {
  return noteHtml(html`<h3>${tr('galpao.errH')}</h3><p>${msg}</p>
    <button type="button" class="primary" data-a="retry">${tr('galpao.retry')}</button>`);
}

/**
 * `oddsOpen` is passed along because each render builds the fold anew, and it would otherwise
 * forget whether it was unfolded.
 */
function oddsOf({ st, fixed, oddsOpen }: GalpaoUi): HtmlValue {
  return st?.info && oddsBlock(st.info, fixed, oddsOpen, 'screen');
}

function closedHtml(ui: GalpaoUi): Markup {
  const { slots: count = USUAL.slots, off = USUAL.off } = ui.st?.info ?? {};
  const cubes = Array.from({ length: count }, (_, slot) => cssCubeHtml(slot));
  // The shelf of sealed cubes appears only where offers are drawn for each player; with fixed
  // offers nothing is sealed.
  return html`${noteHtml(
    !ui.fixed && html`<div class="gp-shelf">${cubes}</div>`,
    html`<h3>${tr('galpao.closedH')}</h3><p class="gp-when">${clockText('galpao.opensAt')}</p>
      <div class="gp-countdown" role="timer" aria-label="${tr('galpao.timeToOpen')}">${countdownHtml(ui.leftMs)}</div>
      <p>${tr(ui.fixed ? 'galpao.weekFixed' : 'galpao.weekMine', { count, off })}</p>`,
  )}${oddsOf(ui)}`;
}

/** What opens all cubes that are left. */
function actionsHtml(offers: readonly GalpaoOffer[]): HtmlValue {
  const count = offers.filter(({ rev }) => !rev).length;
  // With 6 offers and none opened the label says all; with 2 opened it says that 4 are left. At
  // zero the button is left out.
  const label = count === offers.length ? tr('galpao.openAll') : tr('galpao.openLeft', { count });
  return (
    count > 0 &&
    html`<button type="button" class="primary" data-a="all"><span>${label} <small>${tr('galpao.free')}</small></span></button>`
  );
}

/**
 * Used after a reveal, when the cards already have their new faces and only the button's count is
 * out of date.
 */
export function refreshActions({ page, st }: GalpaoUi): void {
  const row = page?.body.querySelector('.gp-acts');
  if (row) setHtml(row, html`${actionsHtml(st?.offers ?? [])}`);
}

/**
 * The cards leave here as empty list items that carry their slot in `data-i`. renderBody fills
 * them through paintCard once they are in the page.
 */
function openHtml(ui: GalpaoUi): Markup {
  const { st, msg } = ui;
  const { off = USUAL.off } = st?.info ?? {};
  const offers = st?.offers ?? [];
  const time = html`<b>${shortLeft(ui.leftMs)}</b>`;
  return html`<div class="gp-bar">
      <p class="gp-clock" role="timer">${trHtml('galpao.closesIn', { time })}<small>${clockText('galpao.closesAt')}</small></p>
      <span class="gp-off" role="img" aria-label="${tr('galpao.offAria', { off })}">-${off}%</span>
    </div>
    ${msg && html`<p class="gp-msg" data-spoken>${msg}</p>`}
    <div class="gp-deck"><ul class="gp-grid" aria-label="${tr('galpao.gridAria')}">
      ${offers.map(({ i }) => html`<li class="gp-card" data-i="${i}"></li>`)}</ul></div>
    <div class="gp-acts">${actionsHtml(offers)}</div>
    ${oddsOf(ui)}`;
}

/**
 * Replaces the whole body, so cards held from before are no longer in the page. The order matters:
 * the markup first, then the faces, and last the 3D cubes, which syncCubes finds by the classes
 * that paintCard sets.
 */
export function renderBody(ui: GalpaoUi, mode: 'login' | 'error' | 'week'): void {
  const { page, st } = ui;
  if (!page) return;
  const subtitle = page.root.querySelector('.gp-sub');
  if (subtitle) subtitle.textContent = subtitleText(ui);
  const week = st?.open ? openHtml : closedHtml;
  setHtml(page.body, { login: loginHtml, error: errorHtml, week }[mode](ui));
  const offers = st?.offers ?? [];
  for (const offer of offers) {
    // There may be offers in the state but no cards, as on the error page.
    const card = ui.cardAt(offer.i);
    if (card) paintCard(card, offer, offers.length);
  }
  syncCubes(ui);
}

/** A cube in 3D for each card that is still sealed. */
export function syncCubes({ page }: GalpaoUi): void {
  const deck = page?.body.querySelector<HTMLElement>('.gp-deck');
  if (!page || !deck) return;
  // `is-down` marks a sealed card. The slot is read back from `data-i`, so that each cube keeps
  // its slot's number even when others are already open.
  const stages = [...deck.querySelectorAll<HTMLElement>('.is-down .gp-stage')].map((element) => {
    return { element, slot: Number(element.closest<HTMLElement>('.gp-card')?.dataset.i) };
  });
  page.cubes.sync(deck, stages);
}
