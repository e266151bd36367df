/** The season pass among the shop's cards: its seals, and the strip of what its Premium track gives. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { fmtAmount, gemsHtml } from '@/economy/currency';
import { carModelOf } from '@/garage/icons/itemPictures';
import type { PassReward } from '@/progress/pass/passRecords';
import { isStoreBuild } from '@/shell/appShell';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { tr, trHtml } from '@/shell/text/texts';
import type { ShopEntry } from '../catalogue/shopEntry';
import type { ShopUi } from '../ShopUi';
import { owned } from '../shopOwnership';
import '../texts/seasonPassTexts';
import { carPictureHtml } from './highlights/vitrine';
import { shopPictureHtml, tileHtml } from './shopTiles';

/**
 * Applied after ranking, so the eight that remain are the best ones and not the first levels.
 */
const MOST_REWARDS = 8;

/** What the pass is said to hold, told from its description. The server writes that in pt-BR. */
const GIVES = [
  { says: /ouro/i, icon: 'star', seal: 'loja.selo.gold', line: 'loja.pg.goldLine2' },
  { says: /carro exclusivo/i, icon: 'car', seal: 'loja.selo.exclCar', line: 'loja.pg.carsLine' },
  { says: /carros?\b/i, icon: 'car', seal: 'loja.selo.cars', line: 'loja.pg.carsLine' },
  { says: /pintura|neon|rastro/i, icon: 'drop', seal: 'loja.selo.visuals', line: 'loja.pg.visualLine' },
  { says: /diamante/i, icon: 'gem', seal: 'loja.selo.gems', line: 'loja.pg.gemsLine' },
  { says: /tag PASSE/, icon: 'pencil', seal: 'loja.selo.tag', line: 'loja.pg.tagLine' },
] as const;

/** The gold that Premium adds to every level; 0 while the pass is not known. */
export function premiumGold({ progressState }: ShopUi['account']): number {
  return progressState?.pass.goldPerTier.premium ?? 0;
}

/** Of two that speak of the same, such as cars, the first stands. */
function givenBy({ desc = '' }: ShopEntry) {
  // Tested in the order of GIVES. A text with "carro exclusivo" also fits the plainer pattern for
  // cars, so the exclusive one has to come first in the list.
  const said = GIVES.filter(({ says }) => says.test(desc));
  // Two entries count as the same when they share a line. For "1 carro exclusivo" both car entries
  // match, and the second falls away because the first already holds that line.
  return said.filter((one, index) => said.findIndex(({ line }) => line === one.line) === index);
}

/**
 * Null for other kinds of entry, and also for a pass with nothing to tell, so that no empty row of
 * seals is drawn.
 */
export function passSealsHtml(entry: ShopEntry, perLevel: number): Markup | null {
  if (entry.kind !== 'pass') return null;
  const gold =
    perLevel > 0 && html`<span>${icon('star')}${tr('loja.selo.perLevel', { qty: fmtAmount(perLevel) })}</span>`;
  // With a known amount per level the exact seal speaks of the gold, so the general one is
  // dropped. At 0 the general seal stays, if the description mentions gold.
  const others = givenBy(entry).filter(({ seal }) => !gold || seal !== 'loja.selo.gold');
  if (!gold && others.length === 0) return null;
  return html`<span class="pass-seals">${gold}${others.map((one) => html`<span>${icon(one.icon)}${tr(one.seal)}</span>`)}</span>`;
}

/** The best of the track. */
function rankOf({ item = '', excl, pack }: PassReward): number {
  // The tests run from best to least and the first that fits counts, so an exclusive car gets 5
  // and not the 4 of other cars. Items of an unlisted sort get 1, and a reward of gems alone gets
  // 0.
  if (excl || item.startsWith('x:')) return 5;
  if (pack || item.startsWith('car')) return 4;
  if (item.startsWith('paint')) return 3;
  if (item.startsWith('tag') || item.startsWith('neon')) return 2;
  return item ? 1 : 0;
}

export function passItemPicture(item: string): Markup {
  // Cars are drawn like those in the exclusive window. An item without a car model gets the shop's
  // general picture.
  const model = carModelOf(item);
  return model ? carPictureHtml(model) : shopPictureHtml(item);
}

export function passItemName(item: string, catalog: readonly ShopEntry[]): string {
  // The catalogue's name goes first. A car that it does not list is named from its specs, and what
  // has neither is simply called a prize.
  const listed = catalog.find(({ id }) => id === item);
  if (listed) return dataText(listed.name);
  return CAR_SPECS[carModelOf(item) ?? '']?.name ?? tr('loja.pass.prize');
}

function rewardCardHtml(entry: ShopEntry, level: string, reward: PassReward, catalog: readonly ShopEntry[]): Markup {
  // A reward can hold both an item and gems. The item then supplies the picture and the name, and
  // the gems are not mentioned. The card itself opens the pass, not the reward.
  const { item, gems = 0 } = reward;
  return tileHtml({
    item: entry.id,
    classes: 'sp-card is-perk',
    band: tr('loja.pass.level', { n: level }),
    picture: item ? passItemPicture(item) : gemsHtml(gems),
    name: item ? passItemName(item, catalog) : tr('loja.cur.gems', { qty: fmtAmount(gems) }),
    foot: html`${icon('star')}<small>${tr('loja.pass.track')}</small>`,
  });
}

function rewardCards({ account, stock }: ShopUi, entry: ShopEntry): Markup[] {
  // Levels that give neither an item nor gems are left out, so they cannot take up one of the
  // places.
  const rewards = Object.entries(account.progressState?.pass.rewards ?? {}).filter(
    ([, { item, gems }]) => item || gems,
  );
  // Sorted twice: first by rank, with more gems ahead among equals, to choose the best eight, then
  // by level to show them in order. Levels are object keys and so strings, and comparing them as
  // numbers puts 9 before 10. Object.entries made a new array, so the account's rewards keep their
  // order.
  return rewards
    .sort(([, a], [, b]) => rankOf(b) - rankOf(a) || (b.gems ?? 0) - (a.gems ?? 0))
    .slice(0, MOST_REWARDS)
    .sort(([a], [b]) => Number(a) - Number(b))
    .map(([level, reward]) => rewardCardHtml(entry, level, reward, stock.catalog));
}

function perkCards({ account }: ShopUi, entry: ShopEntry): Markup[] {
  // The gold is 0 until the account's progress is known, and the cards then rely on the pass's
  // description alone.
  const perLevel = premiumGold(account);
  const card = (picture: string, name: string, sub: string) =>
    tileHtml({
      item: entry.id,
      classes: 'sp-card is-perk',
      band: tr('loja.passGives'),
      picture: icon(picture),
      name,
      sub,
      foot: '',
    });
  const gold = tr('loja.pg.gold', { qty: fmtAmount(perLevel) });
  // The same rule as in passSealsHtml: a known amount replaces the general gold card, so gold is
  // not told twice.
  return [
    ...(perLevel > 0 ? [card('star', gold, tr('loja.pg.goldLine'))] : []),
    ...givenBy(entry)
      .filter(({ seal }) => perLevel === 0 || seal !== 'loja.selo.gold')
      .map((one) => card(one.icon, tr(one.seal), tr(one.line))),
  ];
}

/** The pass, the best of its rewards, and what else it gives. */
export function passStripCards(shop: ShopUi, priceOf: (entry: ShopEntry) => HtmlValue): Markup[] {
  const entry = shop.stock.catalog.find(({ kind }) => kind === 'pass');
  // Without a pass in the catalogue the rewards and perks are dropped too, since their cards carry
  // its id.
  if (!entry) return [];
  const isOwned = owned(shop, entry);
  const { price = 0, gems = 0 } = entry;
  // The price in gems is added as a second way to pay only where money is the main one. In a store
  // build, or without a price in money, that line would repeat the foot. An owned pass shows no
  // price in its foot.
  const card = tileHtml({
    item: entry.id,
    classes: html`sp-card ${isOwned && 'is-owned'}`,
    band: tr('loja.kind.pass'),
    picture: shopPictureHtml(entry.id),
    name: tr('loja.passPremium'),
    sub: price > 0 && !isStoreBuild() && trHtml('loja.orAmt', { amt: gemsHtml(gems) }),
    foot: isOwned ? html`${icon('ok')}${tr('loja.unlocked')}` : priceOf(entry),
  });
  return [card, ...rewardCards(shop, entry), ...perkCards(shop, entry)];
}
