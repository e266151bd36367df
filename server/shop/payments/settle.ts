// What becomes of an order: paid and delivered, refused, or given back. Whoever learns of it first settles it, once:
// the provider, a page that asks, a store's receipt or the admin tool.
import { keysOf } from '@/base/fields';
import type { OrderState } from '@/shop/catalogue/paymentRecords';
import { SUPPORTER_VIP_DAYS } from '@/shop/catalogue/shopEntry';
import { addVipDays } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { buyerBonus, shareWithCreator, withdrawShare } from '../../creator/topUpShares';
import { recallGifts } from '../../economy/gifts/gifts';
import { sendLetter } from '../../economy/letters';
import { endListingsOfLost } from '../../economy/market/listings';
import { withholdPayouts } from '../../economy/market/payouts';
import { defineReasons } from '../../http/reasons';
import { tellNews } from '../../social/feed/news';
import { giveItem, ownedItems, takeItems } from '../../wallet/items';
import { spend, type Why, walletOf } from '../../wallet/ledger';
import { grant } from '../../wallet/rewards';
import { type CatalogueEntry, entryOwned } from '../catalogue';
import { addClubDays, CLUB_ITEM } from '../club/clubs';
import { giveGoods } from '../goods';
import { hasBought, noteOffer } from '../offers/offerLog';
import { withdrawPicks } from '../offers/picks';
import { paidProduct } from './products';
import { type Given, hasToppedUpFor, type Purchase, purchaseById, updatePurchase } from './purchases';
import { gemsOfTopUp, uncountTopUp } from './topUps';

/** Only the stores' subscriptions renew by themselves. */
const CLUB_SOURCES = {
  pix: { src: 'pix', auto: false },
  card: { src: 'pix', auto: false },
  apple: { src: 'apple', auto: true },
  play: { src: 'play', auto: false },
  sub: { src: 'play', auto: true },
} as const;

/**
 * Spread under every delivery's result, so a Given has all four fields and takeBack can subtract
 * each one without asking whether it is there. The spread is shallow: the empty picks object is
 * shared between results and must not be changed in place.
 */
const NOTHING: Given = { gems: 0, vipDays: 0, clubDays: 0, picks: {} };

const reason = defineReasons({
  'pay.refund': 'Seu pagamento vai ser devolvido',
  'pay.refundText': 'Você já tinha o que este pagamento compra, então nada foi entregue e o valor volta para você.',
});

/**
 * One key ties everything a purchase moves together: the gems, the supporter's tag, the creator's
 * share and the refund letter all carry it, and takeBack and withdrawShare hand in the same key to
 * undo them. Its form must stay the same, or older purchases could not be matched.
 */
const whyOf = ({ id }: Purchase): Why => `pay:${id}`;

function topUp(backEnd: BackEnd, accountId: number, purchase: Purchase, entry: CatalogueEntry): Given {
  // This also writes the buyer's payers row, so it must run once for each delivery. A second call
  // would see the first purchase as already made and give no doubling.
  const { first, gems } = gemsOfTopUp(backEnd, accountId, entry);
  const { amount = 0 } = entry;
  const { creatorId } = purchase;
  const why = whyOf(purchase);
  if (creatorId) {
    // Asked while this purchase is still stored in its old state, because settle writes the new
    // one only after deliver has returned.
    const isNewBuyer = !hasToppedUpFor(backEnd, creatorId, accountId);
    // The creator's share is reckoned from the entry's plain amount, not from what the buyer gets
    // after doubling or loyalty.
    shareWithCreator(backEnd, { creatorId, buyerId: accountId, gems: amount, isNewBuyer, why });
  }
  // The creator's bonus and the first purchase's factor never add up. For an entry of 100 gems, a
  // first purchase gives 100 * FIRST_FACTOR with or without a creator, and a later one gives its
  // 100, or the loyalty amount, plus buyerBonus(100).
  const total = gems + (creatorId && !first ? buyerBonus(amount) : 0);
  grant(backEnd, accountId, { gems: total }, why);
  return { ...NOTHING, gems: total };
}

/** Null when the account is gone, or has meanwhile got what it can have only once. */
function deliver(backEnd: BackEnd, purchase: Purchase): Given | null {
  const { accountId, item, kind } = purchase;
  const entry = paidProduct(backEnd, item);
  // Every test that can end in null comes before the first write, so null means that nothing at
  // all was handed out. markPaid relies on this when it notes the refund.
  if (!accountId || !entry || entryOwned(entry, ownedItems(backEnd, accountId))) return null;
  if (entry.od && hasBought(backEnd, accountId, item)) return null;

  if (entry.id === CLUB_ITEM.id) {
    const clubDays = entry.days ?? 0;
    addClubDays(backEnd, accountId, clubDays, CLUB_SOURCES[kind]);
    return { ...NOTHING, clubDays };
  }
  // The club renews by itself, which is no news.
  tellNews(backEnd, accountId, { t: 'buy', item, itemName: entry.name });
  // Gems take a path of their own, because their number depends on the buyer's earlier purchases
  // and not on the entry alone.
  if (entry.kind === 'coins') return topUp(backEnd, accountId, purchase, entry);
  const { gems, vipDays, picks } = giveGoods(backEnd, accountId, entry, whyOf(purchase));
  if (entry.od) noteOffer(backEnd, accountId, item, 'bought');
  return { ...NOTHING, gems, vipDays, picks };
}

function thankSupporter(backEnd: BackEnd, accountId: number, why: Why): void {
  // The VIP days hang on giveItem's answer, so they come with the tag and not with each purchase.
  // takeBack mirrors this: it takes the days off only when the tag is among the items it got back.
  if (giveItem(backEnd, accountId, 'tag:supporter', why)) addVipDays(backEnd, accountId, SUPPORTER_VIP_DAYS);
}

/** The admin tool works beside the server, so the state that counts is the one inside the transaction. */
function settle(
  backEnd: BackEnd,
  { id }: Purchase,
  from: readonly OrderState[],
  change: (purchase: Purchase) => Parameters<typeof updatePurchase>[2],
): Purchase {
  // The order is read again by its id and its state compared before anything happens, and the
  // goods move in the same transaction as the new state. If two callers report the same payment,
  // the second finds 'paid', which is not in its list, and gets the stored purchase back without a
  // second delivery.
  return backEnd.store.transaction(() => {
    const purchase = purchaseById(backEnd, id);
    return from.includes(purchase.state) ? updatePurchase(backEnd, purchase, change(purchase)) : purchase;
  });
}

function tellRefund(backEnd: BackEnd, accountId: number, why: Why): void {
  sendLetter(backEnd, accountId, { source: why, title: reason('pay.refund'), text: reason('pay.refundText') });
}

/** Delivers an order that has been paid, whenever that was. */
export function markPaid(backEnd: BackEnd, order: Purchase): Purchase {
  // A refused order is still open to payment, since the money may arrive after the refusal. A paid
  // or reversed one is not, and comes back unchanged.
  return settle(backEnd, order, ['pending', 'review', 'refused'], (purchase) => {
    const given = deliver(backEnd, purchase);
    const { accountId } = purchase;
    if (accountId) (given ? thankSupporter : tellRefund)(backEnd, accountId, whyOf(purchase));
    // The state becomes 'paid' even when nothing could be delivered, because the money did arrive.
    // A null given together with refund set to true marks such an order, and markReversed then has
    // no goods to take back.
    return { state: 'paid', paidAt: backEnd.clock.now(), given, refund: !given };
  });
}

export function markInReview(backEnd: BackEnd, order: Purchase): Purchase {
  // Only a pending order can go into review, so a notice that comes late cannot reopen one that is
  // already paid or refused.
  return settle(backEnd, order, ['pending'], () => ({ state: 'review' }));
}

export function markRefused(backEnd: BackEnd, order: Purchase): Purchase {
  return settle(backEnd, order, ['pending', 'review'], () => ({ state: 'refused' }));
}

/** Takes back what is still there, and answers how many of its gems are not. */
function takeBack(backEnd: BackEnd, accountId: number, purchase: Purchase, given: Given): number {
  const why = whyOf(purchase);
  // Gifts are recalled only when the wallet cannot cover the gems by itself. The balance is read
  // anew on the next line, because the recall may have changed it.
  if (walletOf(backEnd, accountId).gems < given.gems) recallGifts(backEnd, accountId);
  // Never takes more than the wallet holds. With 500 gems given and 120 left after the recall, 120
  // are spent and the method answers 380 as missing.
  const gems = Math.min(given.gems, walletOf(backEnd, accountId).gems);
  spend(backEnd, accountId, 'gems', gems, why);
  const items = takeItems(backEnd, accountId, why);
  // Comes after takeItems, since only then is it settled which items the player has lost.
  endListingsOfLost(backEnd, accountId);

  const wasFirst = items.includes('tag:supporter');
  const vipDays = given.vipDays + (wasFirst ? SUPPORTER_VIP_DAYS : 0);
  if (vipDays > 0) addVipDays(backEnd, accountId, -vipDays);
  if (given.clubDays > 0) addClubDays(backEnd, accountId, -given.clubDays, { src: 'pix', auto: false });
  for (const what of keysOf(given.picks)) withdrawPicks(backEnd, accountId, what, given.picks[what] ?? 0);
  // Only purchases of gems were counted toward the loyalty bonus, so only they are taken off the
  // count again.
  if (paidProduct(backEnd, purchase.item)?.kind === 'coins') uncountTopUp(backEnd, accountId);
  return given.gems - gems;
}

export function markReversed(backEnd: BackEnd, order: Purchase): Purchase {
  return settle(backEnd, order, ['paid'], (purchase) => {
    const { accountId, payer, paidAt, given, creatorId } = purchase;
    if (given) {
      // A player who is gone has left nothing to take back, but others may still wait for their part.
      const missingGems = accountId ? takeBack(backEnd, accountId, purchase, given) : given.gems;
      // The gems that could not be recovered go on to the payouts of others. For a deleted account
      // that is the whole amount given, as there is no wallet left to draw from.
      withholdPayouts(backEnd, payer, paidAt ?? 0, missingGems);
    }
    if (creatorId) withdrawShare(backEnd, creatorId, whyOf(purchase));
    // Clears the refund mark that markPaid sets when it delivers nothing: with the reversal, no
    // money is owed any more.
    return { state: 'reversed', refund: false };
  });
}
