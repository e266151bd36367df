/** One listing, beside the car that wears it: what the buyer gets, what it costs, and buying it. */
import { type MarketAnswer, market } from '@/account/api/money/economy';
import { randomId } from '@/account/client/deviceId';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { carName } from '@/cars/catalogue/carCatalogue';
import { fmtAmount, gemsHtml, walletAmount } from '@/economy/currency';
import { showToast } from '@/hud/race/Notices';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { tr, trHtml } from '@/shell/text/texts';
import { playEscape } from '@/sound/cues/gameCues';
import type { MarketUi } from './MarketUi';
import { dotted, leftText, percent, salesText, sellerHtml } from './marketCards';
import { buyerPriceOf, readListing } from './marketListing';
import type { MarketBuyerPrice, MarketListing } from './marketRecords';
import { failureHtml } from './marketTabs';

const NONCE_LENGTH = 12;

/**
 * Code that waits for the server compares this object with `ui.sheet` by identity, so each opening
 * needs an object of its own, even for the same listing. It is changed in place and not copied, or
 * a late answer would no longer know its sheet.
 */
export interface ListingSheet {
  readonly about: 'listing';
  readonly id: string;
  /** Null until the server has answered. */
  listing: MarketListing | null;
  /** A purchase that is pressed again after a lost answer goes by the same one, and is paid once. */
  nonce: string;
  /** The listing was bought here. */
  done: boolean;
}

/**
 * The table of presses in the controls is a record over these names, so a new one does not compile
 * until it has a handler there.
 */
export type SheetAct = 'buy' | 'login' | 'use' | 'list' | 'shop';

/** @param target what the shop is opened at */
export const actHtml = (act: SheetAct, label: HtmlValue, { disabled = false, target = '' } = {}) =>
  html`<button type="button" class="primary" id="market-go" data-act="${act}" data-target="${target}" ${disabled && 'disabled'}>${label}</button>`;

/**
 * An empty text gives `false`, which the template leaves out, so callers can pass a message
 * without asking whether there is one.
 */
export const messageHtml = (text: string, good = false): HtmlValue =>
  text !== '' && html`<p class="market-msg ${good ? 'ok' : 'bad'}" data-spoken>${text}</p>`;

/** An item at the shop's price, and at the market's. */
export const reducedHtml = ({ coins, value }: { coins: number; value: number }) =>
  html`<span><s>${fmtAmount(coins)}</s> → ${gemsHtml(value)}</span>`;

/**
 * The sheet is opened with a loading line before the request, so that `ui.sheet` already holds it
 * when the answer is checked. If the answer brings no listing, `listing` stays null, and drawing
 * or buying from this sheet does nothing.
 */
export async function openListing(ui: MarketUi, id: string): Promise<void> {
  const sheet: ListingSheet = { about: 'listing', id, listing: null, nonce: randomId(NONCE_LENGTH), done: false };
  ui.openSheet(sheet, html`<p class="market-msg">${tr('mkt.loading')}</p>`);
  const answer = await market(ui.account, { act: 'get', id });
  // Closing sets `ui.sheet` to null and another opening puts a new object there. Either way this
  // answer must not touch the page or the car.
  if (ui.sheet !== sheet) return;
  if (!answer.listing) {
    ui.paintSheet(failureHtml(answer));
    return;
  }
  sheet.listing = readListing(answer.listing);
  ui.showOnCar(sheet.listing.look);
  renderListing(ui, sheet);
}

/**
 * A car worth more than 0 gets a row with its price. At 0 the row speaks of the look alone and is
 * free. Owned things show that the player has them in place of a price, and a share of 0.85 is
 * written as 85 in the note.
 */
function breakdownHtml({ model }: MarketListing, { car, items }: MarketBuyerPrice, share: number): Markup {
  const name = carName(model);
  const have = tr('mkt.haveIt');
  const row = (owned: boolean, label: string, value: HtmlValue) =>
    html`<li class="${owned && 'is-owned'}"><span>${label}</span>${owned ? html`<b>${have}</b>` : value}</li>`;
  const free = html`<b>${tr('mkt.free')}</b>`;
  return html`<h3>${tr('mkt.youGet')}</h3><ul class="market-rows">
      ${car.value > 0 ? row(car.owned, tr('mkt.carLine', { car: name }), gemsHtml(car.value)) : row(false, tr('mkt.lookLine', { car: name }), free)}
      ${items.map((item) => row(item.owned, dataText(item.name), reducedHtml(item)))}
      ${row(false, tr('mkt.presetLine'), free)}
    </ul><p class="market-note">${tr('mkt.itemsAt', { pct: percent(share) })}</p>`;
}

/**
 * The first case that fits wins, so the order matters. A finished purchase comes before the
 * status, and an ended listing before the sign-in, so nobody is sent to sign in for something that
 * is gone. `deal.busy` covers the whole market: a sheet opened during another deal also gets the
 * disabled button, until `runDeal` paints it again.
 */
function actionHtml({ account, deal }: MarketUi, { listing, done }: ListingSheet, price: number): Markup {
  const { status = 'active', mine } = listing ?? {};
  if (done) return actHtml('use', tr('mkt.useNow'));
  if (status !== 'active') {
    // Whatever is neither active nor sold is told as removed, an expired listing too.
    return html`<p class="market-msg bad">${tr(status === 'sold' ? 'mkt.wasSold' : 'mkt.wasRemoved')}</p>`;
  }
  if (mine) return html`<p class="market-msg">${tr('mkt.isYours')}</p>`;
  if (!account.loggedIn) return actHtml('login', tr('mkt.loginBuy'));
  if (deal.busy) return actHtml('buy', tr('mkt.buying'), { disabled: true });
  return actHtml('buy', price === 0 ? tr('mkt.getFree') : trHtml('mkt.buyFor', { price: gemsHtml(price) }));
}

/**
 * With a full price of 200 and 170 to pay, 200 is struck through and 170 follows. With nothing to
 * pay, the word for free follows instead.
 */
function priceHtml({ price, full }: MarketBuyerPrice): HtmlValue {
  if (price === full) return gemsHtml(price);
  return [html`<s>${fmtAmount(full)}</s> `, price === 0 ? tr('mkt.free') : gemsHtml(price)];
}

/**
 * Draws the whole sheet from its present state, so it can be called after every change. It paints
 * into the one sheet body without asking whose it is: after a wait, the caller must first check
 * that `ui.sheet` is still this one. The message counts as good only once `done` is set.
 */
export function renderListing(ui: MarketUi, sheet: ListingSheet, message = ''): void {
  const { listing, done } = sheet;
  if (!listing) return;
  const { name, model, seller, sales, status = 'active', exp } = listing;
  const price = buyerPriceOf(listing);
  const left = status === 'active' && tr('mkt.leavesIn', { left: leftText(exp) });
  const balance = gemsHtml(walletAmount(ui.account.user, 'gems'));
  ui.paintSheet(html`
    <div class="msheet-text">
      <p class="kicker">${tr('mkt.title')}</p>
      <h2 id="msheet-name" translate="no">${name}</h2>
      <p class="market-note">${dotted(carName(model), sellerHtml('mkt.builtBy', seller), salesText(sales), left)}</p>
      ${breakdownHtml(listing, price, ui.rules.itemShare)}
    </div>
    <div class="msheet-buy">
      <p class="msheet-price">${!done && html`<b>${priceHtml(price)}</b>`}
        ${ui.account.loggedIn && html`<small>${trHtml('mkt.balance', { gems: balance })}</small>`}</p>
      ${messageHtml(message, done)}
      ${actionHtml(ui, sheet, price.price)}
      <p class="market-note msheet-safe">${tr(switchOn('perf') ? 'mkt.safePerf' : 'mkt.safe')}</p>
    </div>`);
}

/**
 * `runDeal` leaves the painting of this sheet to its caller, so each outcome for the same player
 * has to end in a repaint here, or the button would stay disabled.
 */
export async function buy(ui: MarketUi, sheet: ListingSheet): Promise<void> {
  const { listing } = sheet;
  if (!listing) return;
  const { id, forMe } = listing;
  // Kept from before the wait. If somebody else is signed in when the answer comes, the purchase
  // is not theirs and the answer is dropped.
  const { playerKey } = ui.account;
  const answer = await ui.runDeal(sheet, () => {
    renderListing(ui, sheet);
    return market(ui.account, { act: 'buy', id, nonce: sheet.nonce, price: forMe?.price });
  });
  if (!answer || ui.account.playerKey !== playerKey) return;
  if (answer.ok) {
    takeBought(ui, sheet, listing, answer);
    return;
  }
  // A refusal uses up the nonce, and the next press is a new purchase. When `net` is set the nonce
  // stays, so pressing again repeats the same one.
  if (!answer.net) {
    sheet.nonce = randomId(NONCE_LENGTH);
    // A refusal may bring the price for this player. It is taken over, so the repaint shows it and
    // the next press sends it.
    if (answer.forMe) listing.forMe = answer.forMe;
    else await lookAgain(ui, sheet, listing);
  }
  // Checked again, because `lookAgain` has waited too and the sheet may have changed meanwhile.
  if (ui.sheet === sheet) renderListing(ui, sheet, answer.error || tr('mkt.buyFail'));
}

/** A purchase was refused, perhaps because the listing has ended meanwhile. */
async function lookAgain(ui: MarketUi, sheet: ListingSheet, listing: MarketListing): Promise<void> {
  const answer = await market(ui.account, { act: 'get', id: listing.id });
  if (ui.sheet !== sheet) return;
  // Written into the same object, since `buy` and the sheet both hold it. An answer without a
  // listing means it is gone, unless `net` is set: then the status stays as it was.
  if (answer.listing) Object.assign(listing, readListing(answer.listing));
  else if (!answer.net) listing.status = 'removed';
  if (listing.status !== 'active') ui.stale = true;
}

function takeBought(ui: MarketUi, sheet: ListingSheet, listing: MarketListing, { free, got = [] }: MarketAnswer): void {
  const { game } = ui;
  const price = buyerPriceOf(listing);
  const items = price.items.map((item) => ({ ...item, owned: true }));
  // The sheet stays open after the purchase, so everything is marked as owned and the price set to
  // 0 here, without asking the server again.
  listing.forMe = { ...price, car: { ...price.car, owned: true }, items, price: 0, payout: 0 };
  if (!free) listing.sales++;
  sheet.done = true;
  ui.stale = true;
  playEscape(game.audio);
  void game.presetStore.load(true);
  const gained = got.length > 0 ? tr('mkt.youGot', { list: got.map(dataText).join(', ') }) : '';
  const message = free ? tr('mkt.hadAll') : tr('mkt.bought', { got: gained });
  // If the sheet is gone, a toast tells the result. Its closing came before `stale` was set, so
  // the list has to be reloaded from here; with another sheet open, that waits until it closes.
  if (ui.sheet === sheet) renderListing(ui, sheet, message);
  else {
    showToast(game.hud, message);
    ui.reloadStale();
  }
}
