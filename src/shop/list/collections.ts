/** The collections: sets of looks whose last piece earns a colour that is sold nowhere, completed with two taps. */
import { persoPack, shop as shopView } from '@/account/api/money/shop';
import { isUnanswered, withNonce } from '@/account/client/withNonce';
import { cssColor } from '@/base/cssColor';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { eventNeon, eventPaint } from '@/cars/cosmetics/eventLooks';
import { LOOK_SETS } from '@/cars/cosmetics/lookSets';
import { fmtAmount, gemsHtml, missingText, walletAmount } from '@/economy/currency';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import type { CollectionItem, PersoState, ShopCollection } from '../catalogue/shopEntry';
import type { ShopUi } from '../ShopUi';
import type { CollectionPurchase } from '../shopState';
import { shopPictureHtml } from './shopTiles';

/** The theme lines lead. */
const FIRST = ['sakura', 'toxico', 'tempestade'];
/**
 * Stands in where the bonus is not among the known event looks.
 */
const UNKNOWN_BONUS = '#8b3dff';

/**
 * An item such as 'paint:sakura' splits into its kind and the look's id. Every kind but 'paint' is
 * looked up as a neon. For an unknown look the id serves as the name, and the swatch falls back to
 * the plain colour.
 */
function bonusOf(item: string): { name: string; colour: string; swatch: string } {
  const [kind, id] = item.split(':');
  const look = kind === 'paint' ? eventPaint(id) : eventNeon(id);
  const colour = look ? cssColor(look.hex) : UNKNOWN_BONUS;
  const name = tr(kind === 'paint' ? 'perso.bonus.paint' : 'perso.bonus.neon', { name: dataText(look?.name ?? id) });
  return { name, colour, swatch: look?.swatch ?? colour };
}

/** What a purchase has completed, by the collection's id. */
export function collectionBonusName(id: string): string {
  const set = LOOK_SETS.find((candidate) => candidate.id === id);
  // An id that LOOK_SETS does not have gives an empty name, not an error.
  return set ? bonusOf(set.bonus).name : '';
}

const isFull = ({ have, total }: ShopCollection) => have >= total;

/**
 * The theme lines rank 0 to 2, other collections 3, and those both done and full 4, which puts
 * them last. Equal ranks keep the order they came in. The copy is needed because sort would
 * otherwise reorder the shop's own record.
 */
function inOrder(collections: readonly ShopCollection[]): ShopCollection[] {
  const rank = (collection: ShopCollection) => {
    if (collection.done && isFull(collection)) return FIRST.length + 1;
    const place = FIRST.indexOf(collection.id);
    return place < 0 ? FIRST.length : place;
  };
  return [...collections].sort((a, b) => rank(a) - rank(b));
}

/**
 * Ownership goes before a need, and a need before the price. A piece that has neither and costs no
 * gems shows no price.
 */
function stateHtml({ own, need, gems }: CollectionItem): HtmlValue {
  if (own) return html`✓ ${tr('perso.col.own')}`;
  return need ? tr('perso.col.needs') : gems > 0 && gemsHtml(gems);
}

function itemHtml(item: CollectionItem): Markup {
  const { id, name, own } = item;
  const shown = dataText(name);
  // The label replaces the button's contents for a screen reader, so ownership has to be said in
  // it too.
  const spoken = own ? `${shown}, ${tr('perso.col.has')}` : shown;
  return html`<button type="button" class="col-item ${own && 'is-owned'}" data-item="${id}" aria-label="${spoken}">
    ${shopPictureHtml(id)}<span>${shown}</span><small>${stateHtml(item)}</small></button>`;
}

/**
 * A pack on offer gives the button that buys everything missing. Without one, the button leads to
 * the first missing piece, and a full collection has no button.
 */
function actionHtml({ id, items, pack, ...collection }: ShopCollection, armed: string): HtmlValue {
  const missing = items.find(({ own }) => !own);
  if (pack) {
    const isArmed = armed === id;
    const price = html`<s>${fmtAmount(pack.was)}</s>${gemsHtml(pack.gems)}<small>-${pack.off}%</small>`;
    const label = isArmed ? tr('perso.col.confirm') : tr('perso.col.complete', { n: pack.n });
    // The price travels in data-gems, and colBuy reads it back from there, so the player confirms
    // the same amount that is sent.
    return html`<button type="button" class="btn ${isArmed && 'is-armed'}" data-col-buy="${id}" data-gems="${pack.gems}"
      ><span>${label}</span> ${price}</button>`;
  }
  if (!missing || isFull({ id, items, ...collection })) return null;
  // A piece that needs another item first sends the player to that item, not to the piece itself.
  const [item, given] = missing.need ? [missing.need, 'Gapcam'] : [missing.id, missing.name];
  const name = dataText(given);
  return html`<button type="button" class="btn" data-item="${item}">${tr('perso.col.last', { name })}</button>`;
}

/**
 * The armed state and the note are shared by all cards. Each card compares the id with its own, so
 * only the one that was tapped changes.
 */
export function collectionCardHtml(
  collection: ShopCollection,
  { sure, note }: Pick<CollectionPurchase, 'sure' | 'note'>,
): Markup {
  const { id, have, total, done, items } = collection;
  const bonus = bonusOf(collection.bonus);
  const name = dataText(collection.name);
  return html`<article class="collection ${isFull(collection) && 'is-full'}" data-col="${id}" style="--bonus:${bonus.colour}">
    <header><h3>${name}</h3><span aria-label="${tr('perso.col.progressAria', { a: have, b: total })}"><b>${have}</b>/${total}</span></header>
    <span class="bar way" style="--v:${Math.round((have / Math.max(1, total)) * 100)}%" aria-hidden="true"><i></i></span>
    <p>${dataText(collection.desc)}</p>
    <div class="col-items" role="group" aria-label="${tr('perso.col.items')}">
      ${items.map(itemHtml)}</div>
    <p class="col-bonus"><i style="background:${bonus.swatch}"></i>
      <span><small>${tr(done ? 'perso.col.bonusGot' : 'perso.col.bonusAt')}</small><b>${bonus.name}</b></span>
      <em>${done ? '✓' : tr('perso.col.excl')}</em></p>
    ${actionHtml(collection, sure.armed)}
    ${note?.id === id && html`<p class="col-note ${note.bad && 'bad'}" data-spoken>${note.text}</p>`}
  </article>`;
}

/** The collections stand on two panes, so `suffix` tells their headings apart. */
export function collectionsHtml({ stock: { perso }, collection }: ShopUi, suffix = ''): Markup | null {
  if (!perso?.colecoes.length) return null;
  const off = { off: perso.packOff };
  const steps = [tr('perso.col.how1'), tr('perso.col.how2'), tr('perso.col.how3', off)];
  const title = `col-title${suffix}`;
  return html`<section class="grp is-extra" data-grp="colecoes" aria-labelledby="${title}">
    <h2 id="${title}">${tr('perso.col.title')}</h2>
    <p class="shop-lead" aria-label="${tr('perso.col.sub', off)}">${steps.join(' → ')}</p>
    <div class="collections">${inOrder(perso.colecoes).map((each) => collectionCardHtml(each, collection))}</div>
  </section>`;
}

/** Keeps a record of the collections, and the earlier one in place of none. */
export function takePerso({ stock }: Pick<ShopUi, 'stock'>, perso: PersoState | null | undefined): void {
  // Switching the feature off also clears a record taken earlier. While it is on, a record lacking
  // either list is refused whole and the earlier one stays.
  if (!switchOn('perso2Temas')) stock.perso = null;
  else if (Array.isArray(perso?.colecoes) && Array.isArray(perso.vitrine?.items)) stock.perso = perso;
}

/** The catalogue with its prices of now; answers whether there is news. */
export async function reloadPerso(shop: ShopUi): Promise<boolean> {
  const view = await shop.persoReload.run(() => shopView(shop.account));
  // No result and a string both mean that no catalogue came, and the shop keeps the one it has.
  if (!view || typeof view === 'string') return false;
  takeCatalogue(shop, view);
  return true;
}

type CatalogueView = Exclude<Awaited<ReturnType<typeof shopView>>, string>;

/** The offer of the day takes the place of every other one in the catalogue. An open sheet goes on with the new prices. */
export function takeCatalogue(shop: ShopUi, { catalog, deals, dealItems, oferta, perso }: CatalogueView): void {
  const { stock, selected } = shop;
  stock.catalog = oferta ? [...catalog.filter(({ od }) => !od), oferta] : catalog;
  stock.deals = deals;
  stock.dealExtra = dealItems;
  takePerso(shop, perso);
  // Finds the open entry again by id among the lists just stored, so this has to follow the
  // assignments above. An entry that is gone from both stays open as it was.
  shop.selected = [...stock.catalog, ...dealItems].find(({ id }) => id === selected?.id) ?? selected;
}

/** What a tap on a collection's button came to, for the list to follow. */
export type CollectionTap = 'ignored' | 'signIn' | 'armed' | 'short' | 'answered';

/** The first tap asks, and a second one within four seconds buys all that is missing. */
export async function colBuy(shop: ShopUi, button: HTMLElement, redraw: () => void): Promise<CollectionTap> {
  const { collection, account } = shop;
  const id = button.dataset.colBuy ?? '';
  const gems = Number(button.dataset.gems) || 0;
  // While one purchase is under way, further taps do nothing, whichever collection they are on.
  if (!id || collection.request.busy) return 'ignored';
  // Asked before the press is counted, so a tap without an account does not arm the button.
  if (!account.loggedIn) return 'signIn';
  if (!collection.sure.press(id, redraw)) {
    collection.note = null;
    return 'armed';
  }

  // The price is part of the key, so the same collection at a new price counts as a different
  // purchase.
  const purchase = `collection ${id} ${gems}`;
  const missing = gems - walletAmount(account.user, 'gems');
  // An earlier try that got no answer may already have taken the gems. With 500 gems and a price
  // of 400, the wallet could now hold 100, and refusing here would keep the player from learning
  // how that try ended. So it is sent again.
  if (missing > 0 && !isUnanswered(account, purchase)) {
    collection.note = { id, text: missingText('gems', missing), bad: true };
    return 'short';
  }
  const reply = await collection.request.run(() => {
    // The tapped button itself is changed at once, without waiting for a redraw. Setting the text
    // also removes the price inside it.
    button.setAttribute('disabled', '');
    button.textContent = tr('perso.col.buying');
    return withNonce(account, purchase, (nonce) => persoPack(account, id, gems, nonce));
  });
  if (!reply) return 'ignored';
  // A refusal carries the collections as they stand.
  if (reply.perso) takePerso(shop, reply.perso);
  // Only the first bonus is named. A purchase that completed nothing gets the plain message.
  const bonus = reply.ok && reply.bonus[0];
  const text = bonus ? tr('perso.col.done', { bonus: collectionBonusName(bonus) }) : tr('perso.col.bought');
  collection.note = reply.ok ? { id, text, bad: false } : { id, text: reply.error || tr('perso.col.fail'), bad: true };
  return 'answered';
}
