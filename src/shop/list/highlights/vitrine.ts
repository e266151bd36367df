/** The window of exclusive cars: a few at a fixed price, until one is bought or the day ends. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { CAR_SPECS, carName } from '@/cars/catalogue/carCatalogue';
import { EXCLUSIVE_IDS, type ExclusiveTier, exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import { ownedRealOf } from '@/cars/owned/itemLoans';
import { thumbHtml } from '@/cars/thumbs/thumbKey';
import { dualPriceHtml, gemsHtml, goldHtml } from '@/economy/currency';
import { carThumbAttr } from '@/garage/icons/itemPictures';
import { icon } from '@/shell/look/icon';
import { tr, trHtml } from '@/shell/text/texts';
import type { ShopEntry, VitrineCar, VitrineState, VitrineTier } from '@/shop/catalogue/shopEntry';
import { TIER_TEXTS } from '@/shop/catalogue/shopTables';
import { countdownHtml } from '@/shop/list/countdowns';
import { tileHtml } from '@/shop/list/shopTiles';
import type { ShopUi } from '@/shop/ShopUi';

/**
 * A car without a known tier is treated as red, so the lookups in TIER_TEXTS below have a tier to
 * go by.
 */
const tierOf = (car: string): ExclusiveTier => exclusiveTier(car) ?? 'red';
const tierName = (tier: ExclusiveTier) => tr(TIER_TEXTS[tier].nameKey);

/** A car's own picture, in the paint and on the wheels that it is known for. */
export function carPictureHtml(car: string): Markup {
  // Only an own key of the table counts, so an inherited name such as `toString` is not taken for
  // a car. Unknown cars hand false to thumbHtml instead of a picture key.
  return thumbHtml(Object.hasOwn(CAR_SPECS, car) && carThumbAttr(car));
}

/** An exclusive car as an entry of the catalogue, for the sheet to show. */
export function exclItem({ stock }: Pick<ShopUi, 'stock'>, car: string): ShopEntry {
  const tier = tierOf(car);
  // The price is looked up by tier and not by car, so a car that is not in today's window still
  // gets one. Without the window's data, or without that tier in it, the gems are 0.
  const prices = stock.vitrine?.tiers.find((each) => each.tier === tier);
  // The id takes the `x:` prefix that marks exclusive cars. The gold field is left out altogether
  // when the tier has no gold price.
  return {
    id: `x:${car}`,
    kind: 'excl',
    name: CAR_SPECS[car]?.name ?? tr('loja.selo.exclCar'),
    desc: tr(TIER_TEXTS[tier].descKey),
    gems: prices?.price ?? 0,
    ...(prices?.gold && { gold: prices.gold }),
  };
}

export function ownedExclusives({ account: { user } }: Pick<ShopUi, 'account'>): readonly string[] {
  // Going through EXCLUSIVE_IDS gives the cars in that list's fixed order, whatever order they
  // were bought in. The owned items carry the `x:` prefix, the list does not.
  const owned = ownedRealOf(user);
  return EXCLUSIVE_IDS.filter((car) => owned.includes(`x:${car}`));
}

/**
 * What differs between a gift, an offer, a locked car and an owned one. Only the foot is required,
 * and the flags may be left out.
 */
interface CarCard {
  foot: HtmlValue;
  sub?: HtmlValue;
  locked?: boolean;
  owned?: boolean;
}

/**
 * The tier gives both the band's text and the `t-` class. A locked card gets a lock and a class,
 * yet keeps its item, so it still names the car to open.
 */
function carCardHtml(car: string, { foot, sub, locked, owned }: CarCard): Markup {
  const tier = tierOf(car);
  return tileHtml({
    item: `x:${car}`,
    classes: html`vit-card t-${tier} ${locked && 'is-locked'} ${owned && 'is-owned'}`,
    band: tierName(tier),
    mark: locked && icon('lock'),
    picture: carPictureHtml(car),
    name: carName(car),
    sub,
    foot,
  });
}

/** "1 carro Rubi e 2 carros Ouro" */
function giftList(picks: VitrineState['picks']): string {
  // Tiers with nothing to pick are dropped before the texts are made. One car takes the singular
  // text, and the same joining word stands between each two parts, also when there are three.
  return Object.entries(picks)
    .filter(([, n]) => n > 0)
    .map(([tier, n]) =>
      tr(n === 1 ? 'loja.vit.giftCar1' : 'loja.vit.giftCars', { n, tier: tierName(tier as ExclusiveTier) }),
    )
    .join(tr('loja.vit.and'));
}

function giftHtml({ pickable, picks }: VitrineState): HtmlValue {
  // The list of cars decides, not the counts: with none to pick the gift is left out, even if
  // `picks` still holds numbers.
  if (pickable.length === 0) return null;
  const cards = pickable.map((car) => carCardHtml(car, { foot: tr('loja.free') }));
  return html`<p class="vit-gift">${trHtml('loja.vit.gift', { list: giftList(picks) })}</p>
    <div class="shop-grid car-grid">${cards}</div>`;
}

/**
 * Locked cars carry their price as well, with a line on how they open.
 */
function offersHtml(shop: ShopUi, { offers, locked, pickable }: VitrineState): HtmlValue {
  const forSale = offers.map((car) => carCardHtml(car.id, { foot: dualPriceHtml(car) }));
  const shut = locked.map((car) =>
    carCardHtml(car.id, { foot: dualPriceHtml(car), sub: tr('loja.vit.unlock'), locked: true }),
  );
  const mine = ownedExclusives(shop).map((car) => carCardHtml(car, { foot: tr('loja.vit.inGarage'), owned: true }));
  // Locked cars are shown only beside something that can be bought. Once there are no offers they
  // go too, and the player's own exclusive cars fill the grid.
  const cards = forSale.length > 0 ? [...forSale, ...shut] : mine;
  if (cards.length === 0) return null;
  // The heading only parts the offers from the gift above them. Without a gift, or with owned cars
  // in the grid, it is left out.
  const label = forSale.length > 0 && pickable.length > 0 && html`<h3>${tr('loja.vit.onSale')}</h3>`;
  return html`${label}<div class="shop-grid car-grid">${cards}</div>`;
}

function progressHtml(tiers: readonly VitrineTier[]): Markup {
  // Adds up one field over the tiers, so the bar covers all exclusive cars together. With tiers of
  // 2 of 4 and 1 of 8 it shows 3/12, which is 25%.
  const sum = (of: 'owned' | 'total') => tiers.reduce((total, tier) => total + tier[of], 0);
  const [have, total] = [sum('owned'), sum('total')];
  // Without cars in the tiers the share is 0, where the division would give NaN.
  const share = total > 0 ? Math.round((have / total) * 100) : 0;
  return html`<p class="shop-progress"><span class="bar way" role="progressbar" aria-label="${tr('loja.vit.progAria')}"
    aria-valuenow="${have}" aria-valuemax="${total}" style="--v:${share}%"><i></i></span><b>${have}/${total}</b></p>`;
}

/**
 * The table is built from the tiers that the server sent, so it agrees with the prices that
 * exclItem reads. The number of slots goes to all four rules alike.
 */
function rulesHtml({ slots: n, tiers, maxCost }: VitrineState): Markup {
  const prices = tiers.map(
    ({ tier, gold, price }) =>
      html`<tr><th scope="row">${tierName(tier)}</th><td>${dualPriceHtml({ gold, gems: price })}</td></tr>`,
  );
  return html`<details class="fold shop-fold"><summary>${tr('loja.vit.how')}</summary>
    <ul>${([1, 2, 3, 4] as const).map((rule) => html`<li>${tr(`loja.vit.rule${rule}`, { n })}</li>`)}</ul>
    <table>${prices}</table>
    <p>${trHtml('loja.vit.max', { qty: gemsHtml(maxCost) })}</p></details>`;
}

/**
 * Null until the window's data is there. The gift comes before the offers, and the progress needs
 * a signed-in player, while the rules are shown to guests too.
 */
export function vitrineHtml(shop: ShopUi): Markup | null {
  const { vitrine } = shop.stock;
  if (!vitrine) return null;
  const seals = [tr('loja.vit.fixed'), tr('loja.vit.pick', { n: vitrine.slots }), tr('loja.vit.takeIt')];
  return html`<h2>${tr('loja.vitrine')}<span class="timer" role="timer" aria-label="${tr('loja.vit.timerAria')}"
      >${icon('clock')}${countdownHtml('deal', vitrine.ends)}</span></h2>
    <p class="shop-lead">${seals.join(' · ')}</p>
    ${giftHtml(vitrine)}${offersHtml(shop, vitrine)}
    ${shop.account.loggedIn && progressHtml(vitrine.tiers)}${rulesHtml(vitrine)}`;
}

/** For the strip among the highlights. */
export function vitrineStripCards(shop: ShopUi): Markup[] {
  const { vitrine } = shop.stock;
  if (!vitrine) return [];
  // The foot holds the gems alone, and the second line offers gold instead or says that only gems
  // are taken. On a locked car that line tells how it opens.
  const card = ({ id, gems, gold }: VitrineCar, locked: boolean) => {
    const other = gold ? trHtml('loja.orAmt', { amt: goldHtml(gold) }) : tr('loja.gemsOnlyShort');
    return carCardHtml(id, { locked, foot: gemsHtml(gems), sub: locked ? tr('loja.vit.with') : other });
  };
  const cards = [...vitrine.offers.map((car) => card(car, false)), ...vitrine.locked.map((car) => card(car, true))];
  // Owned cars stand in only when there are neither offers nor locked cars. This differs from
  // offersHtml, where locked cars alone do not keep them away.
  if (cards.length > 0) return cards;
  const mine = { foot: html`${tr('loja.inGarage')} ✓`, sub: tr('loja.vit.midnight'), owned: true };
  return ownedExclusives(shop).map((car) => carCardHtml(car, mine));
}
