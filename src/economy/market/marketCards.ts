/** How the market writes a build: its car, its seller, its time left, its price; and the plates of its three lists. */
import { leadsToProfile } from '@/account/profile/profileLinks';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { HOUR_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import { carName } from '@/cars/catalogue/carCatalogue';
import { CAR_PACKS, packOf } from '@/cars/catalogue/modelIds';
import { fmtAmount, gemsHtml } from '@/economy/currency';
import { lookPictureHtml, lookSummary } from '@/garage/presets/lookPicture';
import { dataText } from '@/shell/text/dataTexts';
import { fmtNumber } from '@/shell/text/formats';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import type { Build } from './marketEntrance';
import type { ListingStatus, MarketItem, MarketListing } from './marketRecords';

/** From here on whole days say enough. */
const DAYS_FROM_HOURS = 48;

const STATUS_KEYS: Readonly<Record<ListingStatus, TextKey>> = {
  active: 'mkt.stActive',
  sold: 'mkt.stSold',
  expired: 'mkt.stExpired',
  removed: 'mkt.stRemoved',
};

/** "85" for a share of 0.85. */
export const percent = (share: number) => Math.round(share * 100);

export const nameOfItem = (item: MarketItem | string) => (typeof item === 'string' ? item : dataText(item.name));

export function leftText(exp: number): string {
  const hours = Math.max(0, Math.round((exp - serverNow()) / HOUR_MS));
  if (hours >= DAYS_FROM_HOURS) return tr('mkt.leftDays', { d: Math.round(hours / 24) });
  return hours >= 1 ? tr('mkt.leftHours', { h: hours }) : tr('mkt.leftLess');
}

/** Nothing for a build that nobody has bought yet. */
export function salesText(sales: number): string | false {
  return sales > 0 && tr('mkt.sales', { n: fmtNumber(sales) });
}

/** Whatever there is to say, with dots between. */
export function dotted(...parts: HtmlValue[]): HtmlValue {
  return parts.filter(Boolean).map((part, nth) => [nth > 0 && ' · ', part]);
}

/** Leads to the player's profile. A card is a button already, and can hold no other. */
export function sellerHtml(key: 'mkt.by' | 'mkt.builtBy', name: string): Markup {
  const marks = key === 'mkt.by' ? html`class="pf-link" data-profile="${name}" translate="no"` : leadsToProfile(name);
  return trHtml(key, { name: html`<b ${marks}>${name}</b>` });
}

function packName(model: string): string | undefined {
  const pack = packOf(model);
  return pack ? dataText(CAR_PACKS[pack].short) : undefined;
}

/** What this player pays; and the full price, where that is another. */
function priceTagHtml({ price, myPrice = price }: MarketListing): Markup {
  if (myPrice === price) return gemsHtml(price);
  const full = html`<s>${fmtAmount(price)}</s>`;
  return html`${myPrice === 0 ? html`<b>${tr('mkt.free')}</b>` : gemsHtml(myPrice)}<small>${trHtml('mkt.forYou', { full })}</small>`;
}

interface Plate {
  band: HtmlValue;
  /** At the band's end. */
  mark?: HtmlValue;
  picture: Markup;
  name: string;
  sub: HtmlValue;
  foot: HtmlValue;
}

const plateHtml = ({ band, mark, picture, name, sub, foot }: Plate) => html`
  <span class="band"><span>${band}</span>${mark && html`<span>${mark}</span>`}</span>
  ${picture}
  <b class="name" translate="no">${name}</b>
  <span class="sub">${sub}</span>
  <span class="foot">${foot}</span>`;

export function listingCardHtml(listing: MarketListing): Markup {
  const { id, name, model, look, seller, sales, items, mine } = listing;
  const names = items.map(nameOfItem).join(', ');
  const extras = items.length > 0 && tr('mkt.items', { n: items.length });
  const plate = plateHtml({
    band: dotted(carName(model), packName(model)),
    mark: mine && tr('mkt.yours'),
    picture: lookPictureHtml(look),
    name,
    sub: dotted(sellerHtml('mkt.by', seller), salesText(sales)),
    foot: [priceTagHtml(listing), extras && html`<small class="market-extras" title="${names}">${extras}</small>`],
  });
  return html`<button type="button" class="tile" data-listing="${id}">${plate}</button>`;
}

/** Something that the player could sell. The first is the car as it stands. */
export function buildCardHtml({ name, look }: Build, index: number): Markup {
  const isNow = index === 0;
  const plate = plateHtml({
    band: carName(look.model),
    mark: isNow && tr('mkt.now'),
    picture: lookPictureHtml(look),
    name: isNow ? tr('mkt.carNow') : name,
    sub: lookSummary(look),
    foot: tr('mkt.seePrice'),
  });
  return html`<button type="button" class="tile" data-build="${index}">${plate}</button>`;
}

/** One that the player sells or has sold. */
export function ownCardHtml({ id, name, model, look, sales, status, exp, price }: MarketListing): Markup {
  const isActive = status === 'active';
  const plate = plateHtml({
    band: tr(STATUS_KEYS[status ?? 'active']),
    picture: lookPictureHtml(look),
    name,
    sub: dotted(carName(model), salesText(sales), isActive && tr('mkt.leavesIn', { left: leftText(exp) })),
    foot: [
      gemsHtml(price),
      isActive &&
        html`<button type="button" class="chip" id="market-remove-${id}" data-remove="${id}">${tr('mkt.remove')}</button>`,
    ],
  });
  return html`<li class="tile ${isActive && 'r1'}">${plate}</li>`;
}
