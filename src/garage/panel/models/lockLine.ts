/** The line under a car's name that says where it comes from, and whether it is the player's. */
import type { AccountUser } from '@/account/accountUser';
import { html, type Markup } from '@/base/dom/html';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { type ExclusiveCar, exclusiveVariant } from '@/cars/catalogue/exclusiveCars';
import { CAR_PACKS, type CarPack, isCarriola, packOf } from '@/cars/catalogue/modelIds';
import { isS2Car } from '@/cars/catalogue/passS2Cars';
import { carOwned } from '@/cars/owned/carOwnership';
import { isProgLocked, progEntry } from '@/cars/owned/carProgression';
import { isJourneyLoan, loanLeftFor, loanLeftText, ownedRealOf } from '@/cars/owned/itemLoans';
import { itemId } from '@/cars/owned/ownedItems';
import { countdownText, isRainbowCar, rainbowState, rainbowWindow } from '@/cars/owned/rainbowSale';
import { dataText } from '@/shell/text/dataTexts';
import { tr, trHtml } from '@/shell/text/texts';
import type { GarageView } from '../panelPart';

/**
 * Picks the one line of text that explains a car's origin and the player's claim to it. `lockLine`
 * tries the kinds of car from the most particular to the plain pack, and the first match decides,
 * so the order of its tests matters. `locked` comes from the caller and chooses between the two
 * wordings; only the pack line looks further, to tell a car that is owned from one that is lent. A
 * null result means that there is no line to show.
 */
export const RAINBOW_NAME = html`<b class="rb-rgb">RAINBOW</b>&nbsp;· S1`;

/** The collection keeps every such element ticking. */
export function countdown(endsAt: number): Markup {
  // The raw end time stays in the attribute, so the text can be worked out again without redrawing
  // the line.
  return html`<b data-rb-ends="${endsAt}">${countdownText(endsAt)}</b>`;
}

/** Null for the cars that everybody has. */
export function lockLine(view: GarageView, locked: boolean, user: AccountUser | null): Markup | null {
  const { model } = view.look;
  if (isRainbowCar(model)) return html`${RAINBOW_NAME}&nbsp;· ${rainbowStatus(model, locked)}`;
  // Comes before the pack test, so a car waiting for its level shows that level and not its pack's
  // name.
  if (isProgLocked(model, view.owned)) return levelLine(model, user);
  if (isS2Car(model)) return trHtml(locked ? 'garh.exclS2' : 'garh.exclS2Own');
  if (isCarriola(model)) return trHtml(locked ? 'garh.exclDorvi' : 'garh.exclDorviOwn');
  const exclusive = exclusiveVariant(model);
  if (exclusive) return exclusiveLine(exclusive, locked);
  const pack = packOf(model);
  return pack && html`${locked ? dataText(CAR_PACKS[pack].name) : openPackLine(CAR_PACKS[pack], view, user)}`;
}

function rainbowStatus(model: string, locked: boolean): Markup {
  const sale = rainbowWindow(model);
  if (!locked) return trHtml('garh.rbForever');
  // The window is tested as well because its `end` feeds the countdown.
  return sale && rainbowState(model) === 'sale'
    ? trHtml('garh.rbSaleLow', { left: countdown(sale.end) })
    : trHtml('garh.rbGoneLow');
}

function levelLine(model: string, user: AccountUser | null): Markup | null {
  const car = progEntry(user?.pc, model);
  // Null without a progression entry, as for a player who is not signed in.
  return car && html`${trHtml('garh.progLevel', { l: car.l })}${trHtml('garh.progYou', { n: user?.pc?.n })}`;
}

function exclusiveLine({ id, rarity, secret }: ExclusiveCar, locked: boolean): Markup {
  const origin = trHtml(locked ? 'garh.exclShowcase' : 'garh.exclOwn', { rarity: dataText(rarity) });
  // The small note is added for a secret car or one with `perf`; when both hold, the secret
  // wording wins.
  if (!secret && !CAR_SPECS[id].perf) return origin;
  return html`${origin}<small class="model-perf">${trHtml(secret ? 'garh.perfSecret' : 'garh.perfHyper')}</small>`;
}

function openPackLine(
  { name, item }: CarPack,
  { look: { model }, rights }: GarageView,
  user: AccountUser | null,
): string {
  const pack = dataText(name);
  // The same ownership test, with the list swapped for the one from `ownedRealOf`. If the car is
  // still owned, it does not depend on a loan and no time is shown.
  if (carOwned(model, { ...rights, owned: ownedRealOf(user) })) return tr('garh.packFree', { pack });
  const carItem = itemId('car', model);
  // A loan may cover the pack, all cars or this car alone, and the longest counts: 3, 0 and 8 left
  // give 8.
  const left = loanLeftText(Math.max(...[item, 'cars:all', carItem].map(loanLeftFor)));
  return tr(isJourneyLoan(carItem) ? 'fr.j.garageLoan' : 'garh.packLoan', { pack, left });
}
