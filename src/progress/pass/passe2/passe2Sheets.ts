/** The sheets over the second pass: a purchase, the player's vouchers and kits, and what Premium gives. */
import { levelsOf } from '@/account/api/carPerformance';
import type { Passe2Order, Passe2Purchase } from '@/account/api/progression';
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { carName } from '@/cars/catalogue/carCatalogue';
import { PART_MAX_LEVEL, PERF_PARTS, type PerfPart } from '@/cars/upgrades/carPerf';
import { PART_TEXTS } from '@/cars/upgrades/perfTexts';
import { gemsHtml, walletAmount } from '@/economy/currency';
import { dataText } from '@/shell/text/dataTexts';
import { CLOCK, DAY_MONTH, fmtDayMonth } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import type { Passe2Ui } from './Passe2Ui';
import type { Passe2State } from './passe2Records';
import { rewardIcon } from './rewards/rewardIcons';
import { notes, privileges, skipButton } from './tabs/levelsTab';

/**
 * The mark lands among the attributes of the button, not in its text, which is how openPurchase
 * hands in autofocus.
 */
const closeButton = (text = tr('p2.close'), mark?: Markup) =>
  html`<button type="button" class="ghost" id="p2-sheet-close" data-p2modal="close" ${mark}>${text}</button>`;

/** In the place of the one that was open. */
function openSheet(ui: Passe2Ui, title: string, content: HtmlValue): void {
  // The old sheet has to go first: closeSheet finds it through ui.sheet alone, and that field is
  // overwritten below.
  closeSheet(ui);
  const sheet =
    mountMarkup(html`<div class="support p2-modal hidden" role="dialog" aria-modal="true" aria-labelledby="p2-sheet-title">
    <div class="dialog p2-sheet"><h2 id="p2-sheet-title">${title}</h2>${content}</div></div>`);
  // Escape and a press on the backdrop both go through closeSheet, so ui.sheet is emptied along
  // with the dialog.
  const close = () => closeSheet(ui);
  const signal = openDialog(sheet, { onEscape: close, onBackdrop: close });
  // The listener is tied to the signal that openDialog returned, so it ends when that signal
  // aborts and needs no removal by hand.
  sheet.addEventListener('click', ui.onClick, { signal });
  ui.sheet = sheet;
}

export function closeSheet(ui: Passe2Ui): void {
  const { sheet } = ui;
  // Emptied before the dialog is dropped, so whatever runs during the drop already finds no open
  // sheet.
  ui.sheet = null;
  dropDialog(sheet);
}

// ---- A purchase

function purchaseName({ kind, levels = 0 }: Passe2Order): string {
  // Skipping is the one purchase whose name carries a number. Returning here also narrows the
  // kind, so the table below is complete without a "skip" entry.
  if (kind === 'skip') return tr('p2.skip', { n: levels });
  return tr(({ premium: 'passe.premium', plus: 'p2.plus', up: 'p2.up' } as const)[kind]);
}

export function openPurchase(ui: Passe2Ui, state: Passe2State, kind: Passe2Purchase, gems: number): void {
  const { season, tier, prices } = state;
  // Premium brings no levels. A skip takes its count from skipLevels, the other kinds from
  // plusLevels. Without prices in the state the count stays undefined, which purchaseName reads as
  // 0.
  const levels = kind === 'premium' ? 0 : prices?.[kind === 'skip' ? 'skipLevels' : 'plusLevels'];
  const order = { kind, gems, season, levels, tier };
  // The buy button carries just the name of its action, so the order waits here for whoever
  // carries it out. It is stored even when the player cannot pay.
  ui.pendingBuy = order;
  // A balance equal to the price is enough: with a price of 500, a wallet of 500 gets the buy
  // button and one of 499 the button for gems.
  const canPay = walletAmount(ui.account.user, 'gems') >= gems;
  const go = canPay
    ? html`<button type="button" class="primary" data-p2act="buyok">${tr('p2.buy')}</button>`
    : html`<button type="button" class="primary" data-p2act="gems">${tr('p2.gems')}</button>`;
  const ask = trHtml('p2.buyAsk', { what: purchaseName(order), price: gemsHtml(gems) });
  // A second press of Enter must not pay.
  const cancel = closeButton(tr('p2.cancel'), html`autofocus`);
  openSheet(
    ui,
    tr('p2.buyTitle', { name: dataText(state.name ?? '') }),
    html`<p>${ask}</p><div class="acts">${cancel}${go}</div>`,
  );
}

// ---- Privileges

export function openPrivileges(ui: Passe2Ui, state: Passe2State): void {
  // The skip button is left out for a visitor who is not logged in.
  const content = html`${privileges(state)}${notes(state)}${ui.account.loggedIn && skipButton(state)}${closeButton()}`;
  openSheet(ui, tr('p2.privileges'), content);
}

// ---- Vouchers and kits

const partName = (part: PerfPart) => dataText(PART_TEXTS[part].name);

/**
 * One button for each part, carrying the part, its shown name and its present level as data
 * attributes, so a click can be answered from the button itself. With a count of 0 the heading
 * stands alone.
 */
function vouchers(count: number, levels: Record<PerfPart, number>, car: string, perf: boolean): Markup {
  const button = (part: PerfPart) => {
    const [name, level] = [partName(part), levels[part]];
    // A level above the maximum counts as full too. Below it the button shows the step it would
    // make, such as "3 → 4" for level 3.
    const full = level >= PART_MAX_LEVEL;
    const next = full ? tr('p2.partMax') : `${level} → ${level + 1}`;
    return html`<button type="button" class="btn" data-part="${part}" data-pname="${name}" data-lv="${level}" ${(full || !perf) && html`disabled`}><span>${name}</span><b>${next}</b></button>`;
  };
  return html`<h3>${rewardIcon('vale')}${tr('p2.valesOwned', { n: count })}</h3>${
    count > 0 && html`<p>${tr('p2.partsPick', { car })}</p><div class="p2-part-list">${PERF_PARTS.map(button)}</div>`
  }`;
}

function kitList({ kits = [], perfT = {}, perf }: Passe2State, car: string): Markup {
  // The record is keyed by car model, so each car with a kit running gets a line of its own,
  // whichever car is selected.
  const running = Object.entries(perfT).map(([model, { s, until }]) => {
    const when = fmtDayMonth(until, { ...DAY_MONTH, ...CLOCK });
    return html`<p class="p2-note">${tr('p2.kitRuns', { car: carName(model), s, when })}</p>`;
  });
  // The button names its kit by position in state.kits. Sorting or filtering the list here would
  // make a press use another kit.
  const kit = (
    { s, d }: { s: number; d: number },
    i: number,
  ) => html`<li class="row"><span>${tr('p2.kit', { s })}<small>${tr('p2.kitDays', { n: d })}</small></span>
    <button type="button" class="btn" data-kit="${i}" ${!perf && html`disabled`}>${tr('p2.kitUse', { car })}</button></li>`;
  return html`<h3>${rewardIcon('kit')}${tr('p2.kits')}</h3>${running}<ul>${kits.map(kit)}</ul>`;
}

export function openParts(ui: Passe2Ui, state: Passe2State): void {
  const { vales = 0, kits = [], perfT = {}, perf = false } = state;
  // Part levels and the kit buttons are about this one car, the one in the game's present look.
  const { model } = ui.game.look;
  // A running kit counts as content, so a player who has used the last one still sees until when
  // it runs.
  const isEmpty = vales === 0 && kits.length === 0 && Object.keys(perfT).length === 0;
  const content = isEmpty
    ? html`<p>${tr('p2.partsNone')}</p>`
    : html`${!perf && html`<p class="p2-note">${tr('p2.perfSoon')}</p>`}${vouchers(vales, levelsOf(ui.account, model), carName(model), perf)}${kitList(state, carName(model))}`;
  openSheet(ui, tr('p2.partsTitle'), html`${content}${closeButton()}`);
}
