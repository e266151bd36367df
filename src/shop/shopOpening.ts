/** Opening the shop: at its highlights, or at the one thing that the player came for. */
import { shop as shopView } from '@/account/api/money/shop';
import { call } from '@/account/client/serverCall';
import { elById, isUnhidden } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { serverNow } from '@/base/serverClock';
import { exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import { isRainbowCar } from '@/cars/owned/rainbowSale';
import { partItemLooks } from '@/cars/parts/partSlots';
import { animateEntrance, hasSkeleton, skeletonHtml } from '@/shell/menu/skeletons';
import { tr } from '@/shell/text/texts';
import { primaryPlacement } from './catalogue/placements';
import type { ShopEntry } from './catalogue/shopEntry';
import type { ShopCategory } from './catalogue/shopTables';
import { takeCatalogue } from './list/collections';
import type { CountdownKind } from './list/countdowns';
import { rbItem } from './list/highlights/rainbowSection';
import { exclItem } from './list/highlights/vitrine';
import { renderShop } from './list/shopPanes';
import type { ShopUi } from './ShopUi';
import { ALL_GROUPS, catOn, goGroup, showPane } from './shopNavigation';

const SKELETON_CARDS = 4;
const RENEWAL_REST_MS = 5000;

/** What a link into the shop means, once the catalogue is there. */
interface Goal {
  cat?: ShopCategory;
  /** The entry to open. */
  entry?: ShopEntry;
  /** The block of the cars to scroll to. */
  block?: 'vitrine' | 'rainbow';
  /** Why there is nothing to open. */
  note?: string;
}

/** An item of the catalogue, of a deal or of a showcase. */
export function entryOf(shop: Pick<ShopUi, 'stock'>, id: string): ShopEntry | undefined {
  const { catalog, dealExtra } = shop.stock;
  const listed = [...catalog, ...dealExtra].find((entry) => entry.id === id);
  if (listed) return listed;
  const [kind, car = ''] = id.split(':');
  if (kind === 'x' && exclusiveTier(car)) return exclItem(shop, car);
  return kind === 'car' && isRainbowCar(car) ? rbItem(shop, car) : undefined;
}

function goalOf(shop: ShopUi, target: string): Goal {
  if (target === 'vitrine' || target === 'rainbow') return { cat: 'carros', block: target };
  if (target === 'clube') return { cat: 'passe' };
  const entry = entryOf(shop, target);
  if (entry && !entry.basic) return { cat: primaryPlacement(entry)?.cat, entry };
  if (target.startsWith('rim')) return { note: tr('loja.soon.rims') };
  return partItemLooks(target) ? { note: tr('loja.soon.parts') } : {};
}

/** Shows what was there before, or the shape of what comes. */
function prepareList(shop: ShopUi): void {
  const { list, place, account } = shop;
  const element = elById('shop-list');
  if (list.mark?.isConnected && list.user === account.playerKey) {
    for (const note of element.querySelectorAll('.shop-note')) note.remove();
    if (list.isStale) renderShop(shop);
    else showPane(shop, place.cat);
  } else {
    setHtml(element, skeletonHtml(SKELETON_CARDS, 'card', 'div', tr('loja.loading')));
  }
  element.scrollTop = 0;
}

/** Answers why there is nothing to show, or null. */
export async function loadStock(shop: ShopUi): Promise<string | null> {
  const { stock, account } = shop;
  const { token } = account;
  const counter = shop.fetchCounter();
  const prices = counter.then(() => shop.iap?.load());
  const [view, goal] = await Promise.all([shopView(account), call(account, 'GET /api/goal'), prices]);
  // Another player has come meanwhile, to whom other things are offered.
  if (token !== account.token) return loadStock(shop);
  if (typeof view === 'string') return view;
  if (!(await counter)) return tr('conta.noServer');
  takeCatalogue(shop, view);
  stock.vitrine = view.vitrine;
  stock.rainbow = view.rainbow;
  stock.pix = view.pix;
  stock.askPayer = view.askPayer;
  stock.pixCheck = view.pixCheck;
  stock.goal = goal.ok ? goal : null;
  return null;
}

/** Other deals and cars take the place of those on show, at midnight or every few days. Answers whether they are there. */
export async function renewStock(shop: ShopUi, kind: CountdownKind): Promise<boolean> {
  const { vitrine, perso } = shop.stock;
  const isOver = kind === 'rb' || [vitrine, perso?.vitrine].some((shown) => shown && shown.ends <= serverNow());
  if (!isOver || shop.renewing) return false;
  shop.renewing = true;
  const error = await loadStock(shop);
  setTimeout(() => {
    shop.renewing = false;
  }, RENEWAL_REST_MS);
  return error === null;
}

function sayInList(text: string): void {
  elById('shop-list').prepend(mountMarkup(html`<p class="shop-note" data-spoken>${text}</p>`));
}

/** Its download may take so long that the player has left the shop. */
export async function openClube({ clube, root }: ShopUi): Promise<void> {
  const sheet = await clube.fetch();
  if (isUnhidden(root)) void sheet?.open();
}

/** A second opening overtakes the first: only the last answer is shown. */
export async function openList(shop: ShopUi, target = '', direct = false): Promise<void> {
  const { place, root } = shop;
  const turn = ++shop.openings;
  shop.closeSheet();
  const back = target === '' ? place.marketBack : null;
  if (back) place.marketBack = null;
  place.cat = back?.cat ?? 'destaques';
  place.coinsFromShop = place.directBack = false;
  place.scrolls.clear();
  prepareList(shop);
  root.classList.toggle('shop-going', target !== '' && target !== 'vitrine' && target !== 'rainbow');
  const error = await loadStock(shop);
  // A sheet would also dress the car of a player who is back in the lobby.
  if (turn !== shop.openings || !isUnhidden(root)) return;
  root.classList.remove('shop-going');
  if (error) {
    setHtml(elById('shop-list'), html`<p class="shop-note bad" role="alert">${error}</p>`);
    return;
  }
  const goal = goalOf(shop, target);
  if (goal.cat && catOn(shop, goal.cat)) place.cat = goal.cat;
  const waited = hasSkeleton(elById('shop-list'));
  renderShop(shop);
  if (waited) animateEntrance(elById('shop-list'));
  if (back) elById('shop-list').scrollTop = back.top;
  if (target === 'clube') void openClube(shop);
  if (goal.note) sayInList(goal.note);
  if (goal.block) {
    // A filter that was left there may hide it.
    goGroup(shop, place.cat, ALL_GROUPS);
    root.querySelector(`[data-grp="${goal.block}"]`)?.scrollIntoView({ block: 'start' });
  }
  if (goal.entry) {
    shop.counter?.openSheet(goal.entry);
    place.directBack = direct;
  }
  void shop.counter?.followPayments();
}
