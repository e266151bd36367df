/** What the sheet of a personal offer says: its heading, what is in it, or the packs to choose from. */
import { html, type Markup } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import { EXCLUSIVE_CARS, exclusiveTier, isRankedOrPass } from '@/cars/catalogue/exclusiveCars';
import { CAR_PACKS, PACK_MODELS, type PackKey } from '@/cars/catalogue/modelIds';
import { itemOwned, type OwnedList } from '@/cars/owned/ownedItems';
import { thumbHtml } from '@/cars/thumbs/thumbKey';
import { fmtAmount, fmtBRL } from '@/economy/currency';
import { carThumbAttr } from '@/garage/icons/itemPictures';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { type TextKey, tr } from '@/shell/text/texts';
import type { DailyOffer } from '../catalogue/shopEntry';
import { ONCE_PACK } from '../knownPrices';
import { shopImageUrl } from '../shopImageUrl';
import type { PackOffer } from './packOffers';
import '../texts/offerTexts';

/**
 * Turns a personal offer, or the choice among the car packs, into a plain view, and that view into
 * the markup of the sheet. Each kind of offer has its own builder, and a single renderer draws the
 * result without knowing where it came from. A view has either rows with a buy text or packs in
 * their place. Nothing is remembered between calls and no handlers are attached here; the ids and
 * data-pack attributes are what a caller can hold on to.
 */
interface Row {
  icon: string;
  title: string;
  sub: string;
  /** The best of it. */
  isHot?: boolean;
}

export interface GiftView {
  kicker: string;
  title: string;
  pictures: readonly Markup[];
  rows: readonly Row[];
  /** In place of rows and button: the packs, one of which is already paid for. */
  packs?: readonly Markup[];
  /**
   * The whole label of the button, price included. Without it the sheet has neither the button nor
   * the line with the time left.
   */
  buy?: string;
}

const MOST_PICTURES = 4;
/**
 * Each text needs a partner ending in Sub, since choiceView builds that key from this one:
 * 'oferta.packJdm' leads to 'oferta.packJdmSub'. The satisfies clause stops a new pack from
 * compiling until it is named here.
 */
const CHOICE = {
  jdm: 'oferta.packJdm',
  de: 'oferta.packDe',
  br: 'oferta.packBr',
  us: 'oferta.packUs',
} as const satisfies Record<PackKey, TextKey>;
/**
 * Four, as many as MOST_PICTURES lets through; a fifth would be cut off in giftHtml.
 */
const PACK_TRAILS = ['neon', 'blueflame', 'ghost', 'rainbow'];

const carPicture = (model: string) => thumbHtml(carThumbAttr(model));
const itemPicture = (item: string) => html`<img src="${shopImageUrl(item)}" alt="" draggable="false">`;
/**
 * The first model stands for the whole pack, so reordering PACK_MODELS changes the picture.
 */
const packPicture = (pack: PackKey) => carPicture(PACK_MODELS[pack][0]);
/** A car of each pack, around a present. */
const allPacksPicture = () => itemPicture('gift-roleta');

function exclusivePictures(tier: 'red' | 'gold'): Markup[] {
  // Cars for which isRankedOrPass holds are left out even when their tier fits, so the pictures
  // show fewer cars than the tier has.
  const cars = EXCLUSIVE_CARS.filter(({ id }) => exclusiveTier(id) === tier && !isRankedOrPass(id));
  return cars.map(({ id }) => carPicture(id));
}

/** @param storePrice takes the place of the price in reais */
export function packView({ item }: PackOffer, storePrice: string): GiftView {
  // The `||` matters: an empty store price, and not just a missing one, falls back to the price in
  // reais.
  const buy = tr('oferta.giftGo', { price: storePrice || fmtBRL(ONCE_PACK.reais) });
  const gems = { icon: 'gem', title: tr('oferta.gems', { gems: ONCE_PACK.gems }), sub: tr('oferta.packGemsSub') };
  // Only this item has a view of its own; whatever else comes in gets the welcome view below.
  if (item === 'comeback') {
    const trails = { icon: 'spark', title: tr('oferta.trails'), sub: tr('oferta.trailsSub'), isHot: true };
    const pictures = PACK_TRAILS.map((trail) => itemPicture(`trail:${trail}`));
    return { kicker: tr('oferta.backKick'), title: tr('oferta.backTitle'), pictures, rows: [trails, gems], buy };
  }
  // The switch changes two things together: it adds the row for all cars and picks another title
  // for the ruby row. The list has four rows with it on and three with it off.
  const withCars = switchOn('progCarros');
  const allCars = { icon: 'car', title: tr('oferta.allCars'), sub: tr('oferta.allCarsSub') };
  const rubies = tr(withCars ? 'oferta.rubies' : 'oferta.rowExclRuby');
  return {
    kicker: tr('oferta.welcomeKick'),
    title: tr('oferta.welcomeTitle'),
    pictures: exclusivePictures('red'),
    rows: [
      ...(withCars ? [allCars] : []),
      { icon: 'star', title: rubies, sub: tr('oferta.rubySub'), isHot: true },
      gems,
      { icon: 'pass', title: tr('oferta.vipDays', { n: ONCE_PACK.vipDays }), sub: tr('oferta.vipSub') },
    ],
    buy,
  };
}

/**
 * Rows are not added in the order they appear. The items come first, then the exclusive car and
 * after it the pack are put in front, and gems and VIP go to the end. An offer with a pack, a gold
 * car, one item and 7 VIP days reads: pack, car, item, gems, VIP.
 */
function dayRows({ bundlePackPick, bundleExclPick, items, bundleGems = 0, vipDays }: DailyOffer): Row[] {
  const rows: Row[] = items.map(({ name, owned }) => ({
    icon: 'look',
    title: dataText(name),
    sub: tr(owned ? 'oferta.owned' : 'oferta.forever'),
  }));
  if (bundleExclPick) {
    const title = tr(bundleExclPick === 'gold' ? 'oferta.rowExclGold' : 'oferta.rowExclRuby');
    // Gives up the highlight when a pack is also to be picked, so that at most one row is hot.
    rows.unshift({ icon: 'star', title, sub: tr('oferta.rowExclSub'), isHot: !bundlePackPick });
  }
  if (bundlePackPick) {
    rows.unshift({ icon: 'car', title: tr('oferta.rowPack'), sub: tr('oferta.rowPackSub'), isHot: true });
  }
  rows.push({ icon: 'gem', title: tr('oferta.gems', { gems: fmtAmount(bundleGems) }), sub: tr('oferta.gemsSub') });
  if (vipDays) rows.push({ icon: 'pass', title: tr('oferta.vipDays', { n: vipDays }), sub: tr('oferta.vipSub') });
  return rows;
}

function dayPictures({ bundlePackPick, bundleExclPick, items }: DailyOffer): Markup[] {
  // The present stands for everything in the offer: with a pack to pick, the pictures of items and
  // exclusive cars are left out too.
  if (bundlePackPick) return [allPacksPicture()];
  const cars = bundleExclPick ? exclusivePictures(bundleExclPick === 'gold' ? 'gold' : 'red') : [];
  // The items lead because giftHtml keeps the first four pictures: with three items and five cars,
  // all three items are seen and one car.
  return [...items.map(({ id }) => itemPicture(id)), ...cars];
}

export function dayView(offer: DailyOffer, storePrice: string): GiftView {
  // Looked up by odKind without a fallback, so each kind of daily offer needs an entry here.
  const kickers = { sc: 'fr.sc.kick', reserve: 'oferta.kickYou', day: 'oferta.title' } as const;
  return {
    kicker: tr(kickers[offer.odKind]),
    title: dataText(offer.name),
    pictures: dayPictures(offer),
    rows: dayRows(offer),
    buy: tr('oferta.get', { price: storePrice || fmtBRL(offer.price) }),
  };
}

/**
 * Sets no buy, as there is nothing to pay at this step; the pack buttons take the place of the
 * main one. A pack already owned stays in the list but is disabled, and its second line says so
 * instead of giving the number of cars.
 */
export function choiceView(owned: OwnedList): GiftView {
  const packs = keysOf(CHOICE).map((pack) => {
    const key = CHOICE[pack];
    const { item } = CAR_PACKS[pack];
    const isOwned = itemOwned(item, false, owned);
    const sub = isOwned ? tr('oferta.packOwned') : tr(`${key}Sub`, { n: PACK_MODELS[pack].length });
    // The attribute carries the item id from CAR_PACKS, not the short key such as 'jdm', so a
    // handler that reads it gets the item.
    return html`<button type="button" class="btn" data-pack="${item}" ${isOwned && 'disabled'}>${packPicture(pack)}
      <span>${tr(key)}<small>${sub}</small></span></button>`;
  });
  return {
    kicker: tr('oferta.kickPick'),
    title: tr('oferta.pickTitle'),
    pictures: [allPacksPicture()],
    rows: [],
    packs,
  };
}

/**
 * The icon name becomes part of a symbol's id, 'gem' giving #i-gem, so a new name needs a symbol
 * of that id in the page.
 */
const rowHtml = ({ icon, title, sub, isHot }: Row) => html`<li class="gift-row ${isHot && 'is-hot'}">
  <svg class="ico"><use href="#i-${icon}"/></svg><span><b>${title}</b><small>${sub}</small></span></li>`;

/**
 * The element for the time left is drawn empty, next to endsLabel, and has to be filled from
 * outside. When packs is set, rows are ignored, even if there are some.
 */
export function giftHtml({ kicker, title, pictures, rows, packs, buy }: GiftView, endsLabel: string): Markup {
  const shown = pictures.slice(0, MOST_PICTURES);
  return html`<button type="button" class="ico-btn" id="gift-close" aria-label="${tr('oferta.close')}"><svg class="ico"><use href="#i-x"/></svg></button>
    <p class="kicker">${kicker}</p>
    <h2 id="gift-title">${title}</h2>
    ${shown.length > 0 && html`<div class="gift-cars" aria-hidden="true">${shown}</div>`}
    ${packs ? html`<div id="gift-od-packs" role="group" aria-labelledby="gift-title">${packs}</div>` : html`<ul class="gift-list">${rows.map(rowHtml)}</ul>`}
    ${buy && html`<p class="gift-ends">${endsLabel} <b class="gift-left"></b></p>`}
    <div class="acts">
      <button type="button" class="ghost" id="gift-later">${tr('oferta.later')}</button>
      ${buy && html`<button type="button" class="primary" id="gift-go">${buy}</button>`}
    </div>`;
}
