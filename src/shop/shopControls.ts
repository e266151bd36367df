/** What a tap in the shop does. The first rule that fits what was tapped acts. */
import { elById, isUnhidden, onClick } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { walletChipHtml } from '@/economy/currency';
import { dismissGoldNotice } from '@/economy/goldPriceNotice';
import { openMarket } from '@/economy/market/marketEntrance';
import { showToast } from '@/hud/race/Notices';
import { isStoreBuild } from '@/shell/appShell';
import { hasSkeleton } from '@/shell/menu/skeletons';
import { onLangChange, tr, trHtml } from '@/shell/text/texts';
import { funnel } from '@/site/funnelSteps';
import type { ShopCategory } from './catalogue/shopTables';
import { colBuy } from './list/collections';
import { type CountdownKind, runCountdowns } from './list/countdowns';
import { balanceGrids } from './list/gridBalance';
import { toGalpao } from './list/highlights/galpaoEntry';
import { paintAvisoOuro } from './list/shopNotices';
import { renderShop } from './list/shopPanes';
import type { ShopUi } from './ShopUi';
import { applyFilter, goCat, goGroup, navHtml, paintNav } from './shopNavigation';
import { entryOf, openClube, renewStock } from './shopOpening';
import type { OwnedFilter } from './shopState';
import { backFromList, showEarnHelp } from './shopWaysBack';

/**
 * The element handed over is the one that carries the rule's attribute, perhaps an ancestor of
 * what was really hit. What a rule returns is dropped, so an async rule has to deal with its own
 * outcome.
 */
type TapRule = (shop: ShopUi, tapped: HTMLElement) => void;

/**
 * Added beside the chip's own markup, and found again by its class `w-plus` when `sayWalletsEarn`
 * takes it off.
 */
const WALLET_PLUS = html`<svg class="ico w-plus" aria-hidden="true"><use href="#i-plus"/></svg>`;

const paneOf = (element: Element) => element.closest<HTMLElement>('[data-pane]');

/**
 * The choice is stored under the pane's category in `shop.place`, and `applyFilter` paints from
 * there, so it outlives a rebuilt pane. Group and ownership are kept apart: in `visual`, a tap on
 * `rodas` and then on `yes` leaves both in force.
 */
function filterBy(shop: ShopUi, tapped: HTMLElement): void {
  const pane = paneOf(tapped);
  const cat = pane?.dataset.pane;
  if (!pane || !cat) return;
  if (tapped.dataset.sub) shop.place.subs.set(cat, tapped.dataset.sub);
  if (tapped.dataset.own) shop.place.owns.set(cat, tapped.dataset.own as OwnedFilter);
  applyFilter(shop, pane);
  elById('shop-list').scrollTop = 0;
}

/**
 * `data-go` holds a category, or a category and a group. `visual:rodas` shows that group from its
 * top, while `visual` alone leaves the stored filter and scroll position as they are.
 */
function follow(shop: ShopUi, tapped: HTMLElement): void {
  const [cat, sub] = (tapped.dataset.go ?? '').split(':') as [ShopCategory, string | undefined];
  // Noted before `goCat` overwrites `place.cat`. A tap while the gems are already on show must not
  // count, or the way back would lead to the gems themselves.
  if (cat === 'diamantes' && shop.place.cat !== cat) {
    shop.place.prevCat = shop.place.cat;
    shop.place.coinsFromShop = true;
  }
  if (sub) goGroup(shop, cat, sub);
  else goCat(shop, cat);
}

async function buyCollection(shop: ShopUi, tapped: HTMLElement): Promise<void> {
  // The purchase may end after the player has left the shop, and then nothing is drawn.
  const redraw = () => isUnhidden(shop.root) && renderShop(shop);
  const outcome = await colBuy(shop, tapped, redraw);
  if (outcome === 'signIn') return signIn(shop);
  if (outcome !== 'ignored') redraw();
  // Only `short` goes on from here: to the gem packs, or to the help on earning where gems are not
  // sold.
  if (outcome !== 'short') return;
  if (shop.noGemSales) showEarnHelp(shop);
  else void shop.openCoins({ fromShop: true });
}

function openEntry(shop: ShopUi, tapped: HTMLElement): void {
  const entry = entryOf(shop, tapped.dataset.item ?? '');
  if (!entry) return;
  if (tapped.matches('.offer')) funnel('oflt');
  shop.wanted = null;
  shop.counter?.openSheet(entry);
}

/** The way back leads to the same place of the list. */
function toMarket({ place, game }: ShopUi): void {
  // `openList` takes this up when the shop is next opened without a target, and clears it, so it
  // serves one return.
  place.marketBack = { cat: place.cat, top: elById('shop-list').scrollTop };
  void openMarket(game);
}

/**
 * Order decides, not nearness: the first selector with a match at or above the tapped element
 * wins. A `data-col-buy` button inside a `data-item` element therefore buys and does not open the
 * sheet, because `[data-item]` stands last. A new rule for something inside an item has to go
 * before it.
 */
const TAPS: readonly (readonly [selector: string, rule: TapRule])[] = [
  [
    '[data-dismiss-gold]',
    (shop) => {
      dismissGoldNotice();
      paintAvisoOuro(shop);
    },
  ],
  ['[data-sub], [data-own]', filterBy],
  ['[data-go]', follow],
  ['[data-login]', (shop) => signIn(shop)],
  ['[data-open-coins]', (shop) => void shop.openCoins({ fromShop: true })],
  ['[data-earn-help]', showEarnHelp],
  ['[data-col-buy]', buyCollection],
  ['[data-iap]', (shop, tapped) => void shop.counter?.buyPack(tapped.dataset.iap ?? '')],
  ['[data-clube]', openClube],
  ['[data-market]', toMarket],
  ['[data-open-galpao]', toGalpao],
  ['[data-item]', openEntry],
];

function onTap(shop: ShopUi, target: Element): void {
  const rule = TAPS.find(([selector]) => target.closest(selector));
  const tapped = rule && target.closest<HTMLElement>(rule[0]);
  if (tapped) rule[1](shop, tapped);
}

/** Where the list could not be fetched, this is another try. */
async function toCategory(shop: ShopUi, cat: ShopCategory): Promise<void> {
  // The same sign by which `prepareList` tells that an earlier list is still there. A skeleton or
  // an error note does not count as drawn.
  const isDrawn = () => shop.list.mark?.isConnected === true;
  if (!isDrawn()) await shop.open();
  // The second try may fail too. Its error note then stays, since there are no panes to move
  // between.
  if (!isDrawn()) return;
  shop.place.coinsFromShop = false;
  goCat(shop, cat);
}

/** The account's way back leads here again. */
export function signIn({ game }: ShopUi): void {
  void game.commands.openAccount();
}

/**
 * Also runs on a change of language. The fresh markup brings back the plus and the buying label,
 * and its buttons are neither hidden nor marked as current, so `sayWalletsEarn` and `paintNav`
 * have to follow it.
 */
function drawNav(shop: ShopUi): void {
  const nav = elById('shop-nav');
  setHtml(nav, navHtml());
  nav.ariaLabel = tr('loja.navAria');
  const wallet = elById('shop-wallet');
  setHtml(wallet, html`${walletChipHtml(shop.account.user)}${WALLET_PLUS}`);
  wallet.ariaLabel = tr('loja.buyGemsAria');
  if (isStoreBuild()) sayWalletsEarn();
  paintNav(shop);
}

/** In an app store's build a wallet, the lobby's too, promises nothing that the store may not sell. */
function sayWalletsEarn(): void {
  for (const wallet of document.querySelectorAll('button.wallet-chip')) {
    wallet.querySelector('.w-plus')?.remove();
    wallet.ariaLabel = tr('loja.walletAria');
  }
}

/** Something on show has changed by itself. */
async function whenOver(shop: ShopUi, kind: CountdownKind): Promise<void> {
  // `renewStock` answers false when nothing has run out, when a renewal is already under way or
  // resting, and when loading failed. Visibility is asked after the wait, as the player may have
  // left during it.
  if (!(await renewStock(shop, kind)) || !isUnhidden(shop.root)) return;
  renderShop(shop);
  shop.counter?.renewPrice();
}

function onEscape(shop: ShopUi, event: KeyboardEvent): void {
  // A key event can have a target that is no element, such as the document, which has no
  // `closest`.
  const typing = event.target instanceof Element && event.target.closest('#shop-form');
  const shown = isUnhidden(shop.root) && !document.querySelector('.support:not(.hidden)');
  // The listener sits on the document and hears keys on other screens too. A key that another
  // handler has used, or one pressed in the shop's form or under an open support window, is left
  // alone.
  if (event.key !== 'Escape' || event.defaultPrevented || typing || !shown) return;
  event.preventDefault();
  if (shop.selected) shop.counter?.backFromSheet();
  else backFromList(shop);
}

/**
 * Meant to run once for a shop: nothing here takes the listeners off again, so a second call would
 * make each tap act twice. They sit on elements that stay while their content is redrawn.
 */
export function bindControls(shop: ShopUi): void {
  shop.clube.ui.onLogin = () => signIn(shop);
  shop.clube.ui.onJoined = () => showToast(shop.game.hud, trHtml('clube.toastActive'));
  drawNav(shop);
  onLangChange(() => {
    drawNav(shop);
    if (shop.stock.catalog.length > 0) renderShop(shop);
  });
  onClick('shop-back', () => backFromList(shop));
  onClick('shop-wallet', () => (shop.noGemSales ? showEarnHelp(shop) : void shop.openCoins({ fromShop: true })));
  elById('shop-nav').addEventListener('click', ({ target }) => {
    const cat = (target as Element).closest<HTMLElement>('[data-cat]')?.dataset.cat as ShopCategory | undefined;
    // While the skeleton stands, an opening is under way. Taps on the bar, the market button
    // included, are ignored so that they do not start another.
    if (hasSkeleton(elById('shop-list'))) return;
    if (cat) void toCategory(shop, cat);
    else onTap(shop, target as Element);
  });
  elById('shop-list').addEventListener('click', ({ target }) => onTap(shop, target as Element));
  document.addEventListener('keydown', (event) => onEscape(shop, event));

  // A resize fires in bursts. Each one cancels the frame asked for before it, so the grids are
  // balanced once per frame at most. The first cancel, with 0, does nothing.
  let balancing = 0;
  addEventListener('resize', () => {
    cancelAnimationFrame(balancing);
    balancing = requestAnimationFrame(() => balanceGrids(shop));
  });
  runCountdowns(shop.root, (kind) => void whenOver(shop, kind));
}
