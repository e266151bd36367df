/** A build of the player's own, beside the car that wears it: what the market would ask for it, and listing it. */
import { type MarketAnswer, market } from '@/account/api/money/economy';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { carName } from '@/cars/catalogue/carCatalogue';
import { exclusiveVariant } from '@/cars/catalogue/exclusiveCars';
import { CAR_PACKS, packOf } from '@/cars/catalogue/modelIds';
import { gemsHtml } from '@/economy/currency';
import { PRESET_NAME_LENGTH } from '@/garage/presets/savedLooks';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { tr, trHtml } from '@/shell/text/texts';
import { actHtml, messageHtml, reducedHtml } from './listingSheet';
import type { MarketUi } from './MarketUi';
import { percent } from './marketCards';
import type { Build } from './marketEntrance';
import { THE_CAR } from './marketRecords';
import { failureHtml } from './marketTabs';

/**
 * The object is also the mark of one opening: late answers are matched by comparing it with
 * ui.sheet, so it is changed in place and must not be replaced by a copy.
 */
export interface QuoteSheet {
  readonly about: 'build';
  readonly build: Build;
  /** As the player has typed it. */
  name: string;
  /** Null until the server has answered. */
  quote: MarketAnswer | null;
}

export async function openQuote(ui: MarketUi, build: Build): Promise<void> {
  const sheet: QuoteSheet = { about: 'build', build, name: build.name, quote: null };
  // The sheet is opened before the request, so that ui.sheet already holds it when the answer is
  // compared below.
  ui.openSheet(sheet, html`<p class="market-msg">${tr('mkt.calculating')}</p>`);
  ui.showOnCar(build.look);
  const quote = await market(ui.account, { act: 'quote', look: build.look });
  // The player has closed the sheet or opened another in the meantime. The same build opened twice
  // makes two sheets, and each takes only its own answer.
  if (ui.sheet !== sheet) return;
  sheet.quote = quote;
  renderQuote(ui, sheet);
}

/** What the shop has of that which the seller lacks. */
function shopTarget(model: string, { items = [], lacking = [] }: MarketAnswer): string {
  // A lacking car comes first: its pack is the target even if items are lacking too. If the model
  // belongs to no pack, the first listed item whose name is lacking is taken instead.
  const pack = packOf(model);
  if (lacking.includes(THE_CAR) && pack) return CAR_PACKS[pack].item;
  return items.find(({ name }) => lacking.includes(name))?.item ?? '';
}

function lackingText({ items = [], lacking = [] }: MarketAnswer): string {
  // Names found among the items go through dataText; one that is not found is shown as the server
  // sent it.
  const nameOf = (name: string) => {
    const item = items.find((each) => each.name === name);
    return item ? dataText(name) : name;
  };
  // THE_CAR is a marker and not an item, so it gets a text of its own. With nothing lacking the
  // result is empty, and renderQuote then leaves out the message.
  return lacking.map((name) => (name === THE_CAR ? tr('mkt.theCar') : nameOf(name))).join(', ');
}

function actionHtml({ rules, deal: { busy } }: MarketUi, { build }: QuoteSheet, quote: MarketAnswer): HtmlValue {
  const { model } = build.look;
  // Here payout is the amount in gems from the quote. When it is absent it counts as 0, which ends
  // in the text without a button.
  const { lacking = [], active = 0, fee = rules.fee, payout = 0 } = quote;
  // The first case that fits decides. A seller who lacks an item and also has all places taken is
  // sent to the shop, and hears of the limit only once nothing is lacking.
  if (exclusiveVariant(model)) return null;
  if (lacking.length > 0) return actHtml('shop', tr('mkt.seeShop'), { target: shopTarget(model, quote) });
  if (active >= rules.maxActive) return messageHtml(tr('mkt.maxAds', { n: rules.maxActive }));
  if (payout === 0) return html`<p class="market-msg">${tr('mkt.noPayout')}</p>`;
  // During a deal the button stays in its place, disabled and with a waiting text.
  return actHtml('list', busy ? tr('mkt.listing') : trHtml('mkt.listFee', { fee: gemsHtml(fee) }), { disabled: busy });
}

function rowsHtml(model: string, { car = 0, items = [] }: MarketAnswer): Markup {
  // A car value of 0, or none in the answer, reads as a free car and not as zero gems.
  const value = car > 0 ? gemsHtml(car) : html`<b>${tr('mkt.carFree')}</b>`;
  const itemRows = items.map((item) => html`<li><span>${dataText(item.name)}</span>${reducedHtml(item)}</li>`);
  const noItems = html`<li><span>${tr('mkt.shopItems')}</span><b>${tr('mkt.none')}</b></li>`;
  return html`<ul class="market-rows">
    <li><span>${tr('mkt.carLine', { car: carName(model) })}</span>${value}</li>${items.length > 0 ? itemRows : noItems}</ul>`;
}

function noteName({ root }: MarketUi, sheet: QuoteSheet): string {
  // At the first drawing the field does not exist yet, so the name stays that of the build. Later
  // the typed text is kept on the sheet, an emptied field included.
  sheet.name = root.querySelector<HTMLInputElement>('#market-name')?.value ?? sheet.name;
  return sheet.name;
}

export function renderQuote(ui: MarketUi, sheet: QuoteSheet, message = ''): void {
  const { quote, build } = sheet;
  if (!quote) return;
  // The name is read before paintSheet replaces the field; afterwards, what the player typed would
  // be lost.
  const name = noteName(ui, sheet);
  const title = html`<p class="kicker">${tr('mkt.sell')}</p><h2 id="msheet-name" translate="no">${build.name}</h2>`;
  if (!quote.ok) {
    ui.paintSheet(html`<div class="msheet-text">${title}${failureHtml(quote)}</div>`);
    return;
  }
  // This payout is the share from the rules, shown as a percentage, whereas quote.payout below is
  // an amount in gems.
  const { itemShare, payout, days } = ui.rules;
  const [share, pct] = [percent(itemShare), percent(payout)];
  const lacking = lackingText(quote);
  ui.paintSheet(html`
    <div class="msheet-text">${title}
      <label class="market-name"><span>${tr('mkt.adName')}</span>
        <input class="field" id="market-name" maxlength="${PRESET_NAME_LENGTH}" autocomplete="off" value="${name}" translate="no"></label>
      <h3>${tr('mkt.priceTitle')}</h3>
      ${rowsHtml(build.look.model, quote)}
      <p class="market-note">${tr('mkt.priceNote', { share, pct })}</p>
    </div>
    <div class="msheet-buy">
      ${lacking !== '' && messageHtml(tr('mkt.needHave', { list: lacking }))}
      <p class="msheet-price"><b>${gemsHtml(quote.price ?? 0)}</b>
        <small>${trHtml('mkt.youGetUpTo', { gems: gemsHtml(quote.payout ?? 0), pct })}</small></p>
      ${messageHtml(message)}
      ${actionHtml(ui, sheet, quote)}
      <p class="market-note msheet-safe">${tr('mkt.sellSafe', { days, perf: switchOn('perf') ? tr('mkt.sellSafePerf') : '' })}</p>
    </div>`);
}

/** Pressed again after a lost answer, it is listed and paid for once. */
export async function listBuild(ui: MarketUi, sheet: QuoteSheet): Promise<void> {
  const { quote, build } = sheet;
  // Only a quote that succeeded can be listed, and not while another deal is running.
  if (!quote?.ok || ui.deal.busy) return;
  // The order is fixed before the sheet is drawn again. It carries the price of the quote on show,
  // so the server is told what the player agreed to.
  const order = { act: 'sell', look: build.look, name: noteName(ui, sheet), price: quote.price ?? 0 } as const;
  const answer = await ui.runDeal(sheet, () => {
    // Drawn within the deal, so that actionHtml can show the busy state while the request is under
    // way.
    renderQuote(ui, sheet);
    return market(ui.account, order);
  });
  if (!answer) return;
  if (answer.ok) {
    // If another sheet has been opened meanwhile, the player is not pulled away from it; the lists
    // are only marked stale. An error likewise appears only on the sheet it belongs to.
    if (ui.sheet === sheet || !ui.sheet) await ui.show('mine');
    else ui.stale = true;
  } else if (ui.sheet === sheet) renderQuote(ui, sheet, answer.error || tr('mkt.listFail'));
}
