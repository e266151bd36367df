/** The twenty RAINBOW cars in the order of their sale, shown while one of them stands in the garage. */
import { elById, markActive, onClickIn, setShown } from '@/base/dom/elements';
import { hScroller } from '@/base/dom/hScroller';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { twoDigits } from '@/base/maths';
import { serverNow } from '@/base/serverClock';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { itemId, type OwnedList } from '@/cars/owned/ownedItems';
import { lookFrom } from '@/cars/owned/pageLooks';
import {
  countdownText,
  isRainbowCar,
  RAINBOW_S1,
  type RainbowCar,
  rainbowState,
  rainbowWindow,
} from '@/cars/owned/rainbowSale';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { thumbAttr, thumbHtml } from '@/cars/thumbs/thumbKey';
import { activeLang, tr, trHtml } from '@/shell/text/texts';
import { openShop } from '@/shop/shopEntrance';
import { refreshGarage } from '../../look/applyLook';
import { selectModel } from '../../look/modelSwitch';
import type { GaragePanel } from '../GaragePanel';
import type { GarageView, PanelPart } from '../panelPart';
import { countdown, RAINBOW_NAME } from './lockLine';

/**
 * Draws a row of cards for the rainbow cars and keeps their countdowns running while such a car is
 * on show. `paint` starts the timer, has the cards drawn and then marks the current one; for any
 * other car it calls `close`, which stops the timer. The cards are rebuilt only when their
 * signature changes, and between rebuilds `tick` rewrites just the countdown texts. A countdown
 * that has run out makes `tick` refresh the garage, so that the states are worked out anew.
 */
const TICK_MS = 1000;

type CardState = 'own' | 'sale' | 'soon' | 'gone';

export class RainbowCollection implements PanelPart {
  private readonly root = elById('rb-coll');
  private readonly row = elById('rb-coll-row');
  private readonly scroller = hScroller(this.row);
  /** What the cards were drawn from. */
  private signature = '';
  /**
   * The car last scrolled to; it keeps repaints from moving the row under the player.
   */
  private shownModel = '';
  private ticker: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly panel: GaragePanel) {
    onClickIn(this.row, '[data-rb-car]', ({ dataset }) => selectModel(panel.game, dataset.rbCar ?? ''));
    onClickIn(this.row, '[data-rb-shop]', ({ dataset }) => void openShop(panel.game, dataset.rbShop));
  }

  paint({ look: { model }, owned }: GarageView): void {
    setShown(this.root, isRainbowCar(model));
    if (!isRainbowCar(model)) {
      this.close();
      return;
    }
    // Repaints come often, and `??=` keeps the one running timer; a plain assignment would start
    // another each time and lose hold of the old one.
    this.ticker ??= setInterval(() => this.tick(), TICK_MS);
    // Must come before the marking below, since freshly drawn cards carry no active mark.
    this.drawCards(owned);
    for (const card of this.row.querySelectorAll<HTMLElement>('[data-rb-car]')) {
      markActive(card, card.dataset.rbCar === model);
      if (card.dataset.rbCar === model && model !== this.shownModel) this.scroller.reveal(card, 'smooth');
    }
    this.shownModel = model;
  }

  close(): void {
    clearInterval(this.ticker);
    // Needed as well as `clearInterval`: a leftover handle would stop `??=` in `paint` from
    // starting the timer again.
    this.ticker = undefined;
    this.shownModel = '';
  }

  private drawCards(owned: OwnedList): void {
    const { cars } = RAINBOW_S1;
    // Ownership outranks the sale, so an owned car reads `own` even while it is still sold. A car
    // with no sale state counts as `gone`.
    const states = cars.map(
      ({ id }): CardState => (owned.includes(itemId('car', id)) ? 'own' : (rainbowState(id) ?? 'gone')),
    );
    const have = states.filter((state) => state === 'own').length;
    redraw(
      elById('rb-coll-head'),
      html`<span>${RAINBOW_NAME}</span><em>${tr('garh.rbHave', { have, total: cars.length })}</em>`,
    );
    // The language is part of it because the cards hold translated text. States such as
    // `own,sale,soon` follow in car order, so a change in any one of them redraws the row.
    const signature = activeLang() + states.join();
    if (signature === this.signature) return;
    this.signature = signature;
    setHtml(this.row, html`${cars.map((car, index) => card(car, index, states[index]))}`);
    // The thumbnails and the scroller are brought up to date after each rebuild, as the old card
    // elements are gone.
    scanThumbs(this.row);
    this.scroller.update();
  }

  /** The lock line's countdown too. When one runs out, a car has come on sale or left it. */
  private tick(): void {
    // Searched from the panel's root, not the row, to reach the countdown under the car's name.
    const counters = [...this.panel.root.querySelectorAll<HTMLElement>('[data-rb-ends]')];
    const endOf = (counter: HTMLElement) => Number(counter.dataset.rbEnds);
    for (const counter of counters) setText(counter, countdownText(endOf(counter)));
    if (counters.some((counter) => endOf(counter) <= serverNow())) refreshGarage(this.panel.game);
  }
}

function card({ id, name }: RainbowCar, index: number, state: CardState): Markup {
  // Order matters: `paint` and `neon` come after the spread signature and override it, so the
  // cards share the collection's paint with the neon off.
  const look = lookFrom({ model: id, ...CAR_SPECS[id].signature, paint: RAINBOW_S1.paint, neon: 'off' });
  const secret = state === 'soon';
  // Placed beside the card's button, not in it, because HTML does not allow a button inside
  // another.
  const shopLink = html`<button type="button" class="cv-sec" data-rb-shop="${itemId('car', id)}">${tr('garh.seeShop')}</button>`;
  return html`<div class="rb-place">
    <button type="button" class="rb-ccard is-${state}" data-rb-car="${id}" ${secret && 'disabled'}>
      ${thumbHtml(thumbAttr(look), 'rb-shot')}
      <b translate="no"><i>#${twoDigits(index + 1)}</i> ${secret ? '???' : name}</b>
      <small>${status(id, state)}</small></button>
    ${state === 'sale' && shopLink}</div>`;
}

function status(id: string, state: CardState): Markup {
  // The zeros only fill in for a car without a window; `own` and `gone` show no countdown and
  // never read them.
  const { start = 0, end = 0 } = rainbowWindow(id) ?? {};
  if (state === 'sale') return trHtml('garh.rbSale', { left: countdown(end) });
  if (state === 'soon') return trHtml('garh.rbSoon', { left: countdown(start) });
  return trHtml(state === 'own' ? 'garh.rbOwn' : 'garh.rbGone');
}
