/** Where the shop meets its payments: the card button, what was paid while the shop was closed, and a new player. */
import { cardCheck, checkPix } from '@/account/api/money/payments';
import { isUnhidden, onClick } from '@/base/dom/elements';
import { isStoreBuild } from '@/shell/appShell';
import type { ShopEntry } from '../catalogue/shopEntry';
import { renderShop } from '../list/shopPanes';
import type { ShopUi } from '../ShopUi';
import { repaintBuy } from '../sheet/buyArea';
import { celebrate, takeSnapshot } from '../sheet/celebration';
import { openSheet, show } from '../sheet/itemSheet';
import { openClube } from '../shopOpening';
import type { CardPaySheet } from './card/CardPaySheet';
import { cardOrders } from './card/cardOrders';
import { NO_EXTRA, type OpenPayment } from './openPayments';
import { CLUB_ITEMS, pixCharges } from './pixCharges';
import { bindPix } from './pixPayment';

/** A bank may confirm a payment that was made in the charge's last minute. */
const BANK_DELAY_MS = 600_000;

export function bindPayments(shop: ShopUi, card: CardPaySheet): void {
  bindPix(shop);
  onClick('sheet-buy-card', () => payByCard(shop));
  card.onBack = () => show(shop, 'info');
  card.onPaid = (entry) => {
    if (shop.selected?.id === entry.id) celebrate(shop, entry);
  };
}

function payByCard(shop: ShopUi): void {
  const { selected: entry, card, coupon } = shop;
  if (!entry || !card.takes(entry)) return;
  takeSnapshot(shop);
  if (!shop.before) return;
  const isTopUp = entry.kind === 'coins';
  shop.creatorExtra = isTopUp ? coupon.extra : NO_EXTRA;
  show(shop, 'card');
  const basis = { before: shop.before, extra: shop.creatorExtra };
  void card.open(entry, { price: coupon.priceFor(entry), code: isTopUp ? coupon.code : '', basis });
}

/** At every opening: the card provider may have changed, and open payments may have been paid meanwhile. */
export async function followPayments(shop: ShopUi): Promise<void> {
  const { card } = shop;
  if (isStoreBuild() || !shop.account.loggedIn) return;
  await celebratePix(shop);
  await card.load();
  if (shop.selected) repaintBuy(shop);
  else if (card.available) renderShop(shop);
  await celebrateCard(shop);
}

async function celebratePix(shop: ShopUi): Promise<void> {
  const { account, payment } = shop;
  for (const charge of pixCharges.of(account.playerKey)) {
    if (charge.id === payment.paymentId) continue;
    const { paid, entry } = await checkPix(account, charge.id);
    const isOver = paid === false && Date.now() > charge.exp + BANK_DELAY_MS;
    if (isOver || (paid && showArrived(shop, charge, entry))) pixCharges.forget(charge.id);
  }
}

async function celebrateCard(shop: ShopUi): Promise<void> {
  const { account, card } = shop;
  for (const payment of cardOrders.of(account.playerKey)) {
    const { order } = payment;
    if (order === card.order) continue;
    const { ok, net, state, entry } = await cardCheck(account, order);
    const isOpen = ok ? state === 'pending' || state === 'review' : net;
    const isPaid = ok && state === 'paid';
    if (isPaid ? showArrived(shop, payment, entry) : !isOpen) cardOrders.forget(order);
  }
}

/** Answers whether the player has been told. What would lie over something that they look at waits for the next opening. */
function showArrived(shop: ShopUi, { item, user, before, extra }: OpenPayment, entry?: ShopEntry): boolean {
  if (!entry) return true;
  const isLooking = shop.selected || shop.clube.inst?.isOpen || !isUnhidden(shop.root);
  if (isLooking || shop.account.playerKey !== user) return false;
  if (item.startsWith(CLUB_ITEMS)) {
    void openClube(shop);
    return false;
  }
  openSheet(shop, entry);
  shop.before = before;
  shop.creatorExtra = extra;
  celebrate(shop, entry);
  return true;
}
