/** The RAINBOW cars: twenty of one season, each on sale for a few days and never again. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { DAY_MS } from '@/base/durations';
import { twoDigits } from '@/base/maths';
import { serverNow } from '@/base/serverClock';
import { RAINBOW_S1, rainbowCarEntry } from '@/cars/owned/rainbowSale';
import { thumbAttr, thumbHtml } from '@/cars/thumbs/thumbKey';
import { gemsHtml } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { tr, trHtml } from '@/shell/text/texts';
import type { RainbowSale, RainbowSaleCar, ShopEntry } from '@/shop/catalogue/shopEntry';
import { countdownHtml } from '@/shop/list/countdowns';
import { tileHtml } from '@/shop/list/shopTiles';
import type { ShopUi } from '@/shop/ShopUi';

/** A car of the season as an entry of the catalogue, for the sheet to show. */
export function rbItem({ stock }: Pick<ShopUi, 'stock'>, car: string): ShopEntry {
  // Searched among all cars of the sale, not only those on sale now, so a coming or passed car
  // keeps its name and price. Without sale data the name comes from the local entry, then from a
  // general text, and the price is 0.
  const onSale = stock.rainbow?.cars.find(({ id }) => id === car);
  const { cars } = RAINBOW_S1;
  // Counted from 1. A car outside the season gives -1 + 1 = 0.
  const place = cars.findIndex(({ id }) => id === car) + 1;
  return {
    id: `car:${car}`,
    kind: 'rainbow',
    name: onSale?.name ?? rainbowCarEntry(car)?.name ?? tr('loja.rb.car'),
    desc: tr('loja.rb.desc', { n: place, total: cars.length }),
    gems: onSale?.gems ?? 0,
  };
}

/** Before the season the first cars of it, and then those that are on sale. */
function shownCars({ cars, start, visible, onSale }: RainbowSale): RainbowSaleCar[] {
  // Nothing is on sale yet, so the list of cars itself supplies the preview, cut to `visible`.
  if (serverNow() < start) return cars.slice(0, visible);
  // Keeps the order of the ids on sale. An id without a car adds an empty array, which flatMap
  // drops, so no gap reaches the cards.
  return onSale.flatMap((id) => cars.find((car) => car.id === id) ?? []);
}

function leftHtml({ status, start, end }: RainbowSaleCar, isLastDay: boolean): Markup {
  // A coming car counts down to its start and the others to their end. Both use the kind `rb`, so
  // one pass of paintCountdowns writes them.
  if (status === 'soon') return trHtml('loja.rb.arrives', { left: countdownHtml('rb', start) });
  return trHtml(isLastDay ? 'loja.rb.lastDay' : 'loja.rb.leaves', { left: countdownHtml('rb', end) });
}

/** In the strip among the highlights it says less. */
function carCardHtml(car: RainbowSaleCar, paint: string, inStrip: boolean): Markup {
  const { id, name, gems, index, owned, status, end } = car;
  // True for a car on sale with less than 24 hours left by the server's clock: 23 hours count,
  // exactly 24 do not. An owned or coming car has nothing to hurry for.
  const isLastDay = !owned && status !== 'soon' && end - serverNow() < DAY_MS;
  // In the strip the last day is not put into words, though the `is-last` class is still set
  // below.
  const forSale = { sub: leftHtml(car, isLastDay && !inStrip), foot: gemsHtml(gems) };
  // These fields take the place of the price and the countdown. The strip has no second line for
  // an owned car.
  const mine = inStrip
    ? { foot: html`${tr('loja.inGarage')} ✓` }
    : { sub: tr('loja.rb.mine'), foot: tr('loja.rb.limited') };
  // The index starts at 0, so the first car is shown as Nº 01. Owned and unowned cars differ in
  // the fields spread in at the end.
  return tileHtml({
    item: `car:${id}`,
    classes: html`rb-card ${owned && 'is-owned'} ${isLastDay && 'is-last'} ${status === 'soon' && 'is-soon'}`,
    band: html`Nº ${twoDigits(index + 1)}`,
    picture: thumbHtml(thumbAttr({ model: id, paint })),
    name,
    ...(owned ? mine : forSale),
  });
}

export function rbCardsHtml({ stock: { rainbow: sale } }: ShopUi, inStrip = false): Markup[] {
  // A sale that is missing or not open gives no cards, which also makes the strip among the
  // highlights null.
  return sale?.open ? shownCars(sale).map((car) => carCardHtml(car, sale.paint, inStrip)) : [];
}

/** Answers false when the last car has passed. */
function nextLine({ start, onSale, nextCar }: RainbowSale): HtmlValue {
  // The order matters: before the season its opening is announced, even if a next car is known.
  // After that comes the next arrival, and then the note that no more will come while some are
  // still on sale.
  if (serverNow() < start) return trHtml('loja.rb.opens', { left: countdownHtml('rb', start) });
  if (nextCar) return trHtml('loja.rb.next', { left: countdownHtml('rb', nextCar.start) });
  return onSale.length > 0 && tr('loja.rb.noMore');
}

function passedHtml({ passed, total, ownedCount }: RainbowSale, signedIn: boolean): Markup {
  // The divisor is at least 1, so a season without cars gives 0 instead of NaN. With 5 of 20
  // passed the bar stands at 25%.
  const share = Math.round((passed / Math.max(1, total)) * 100);
  // The player's own count is added only when signed in and above 0.
  const mine = signedIn && ownedCount > 0 && html` · ${tr('loja.rb.youHave', { n: ownedCount })}`;
  return html`<span class="bar lamp" role="progressbar" aria-label="${tr('loja.rb.progAria')}" aria-valuenow="${passed}"
      aria-valuemax="${total}" style="--v:${share}%"><i></i></span>
    <b>${tr('loja.rb.passed', { a: passed, b: total })}${mine}</b>`;
}

export const RAINBOW_NAME = html`<span class="rb-name" translate="no">RAINBOW</span> · S1`;

export function rainbowHtml(shop: ShopUi): Markup | null {
  const sale = shop.stock.rainbow;
  if (!sale?.open) return null;
  // This one value steers the section: false puts the closing text in place of the grid and leaves
  // out the timer. The bar of passed cars is drawn either way.
  const next = nextLine(sale);
  const cards = rbCardsHtml(shop);
  return html`<h2>${RAINBOW_NAME}<small>${tr('loja.rb.season')}</small></h2>
    <p class="shop-lead">${tr('loja.rb.limited')} · ${tr('loja.rb.never')}</p>
    ${next ? html`<div class="shop-grid car-grid">${cards}</div>` : html`<p>${tr('loja.rb.done', { n: sale.total })}</p>`}
    <p class="shop-progress">${next && html`<span class="timer">${icon('clock')}${next}</span>`}
      ${passedHtml(sale, shop.account.loggedIn)}</p>`;
}
