// What may be paid with real money, by whom and for how much.
import { TESTER_OFF } from '@/account/tester/testerRules';
import { isOneOf, keysOf } from '@/base/fields';
import { PACK_DAYS, type PackOffer } from '@/shop/offers/packOffers';
import type { Account } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, refuse } from '../../http/reasons';
import { switchOn } from '../../status/switches';
import { DAY_MS, HOUR_MS } from '../../time/calendar';
import { ownedItems, owns } from '../../wallet/items';
import { type CatalogueEntry, catalogueEntry, entriesOnSale, entryOwned } from '../catalogue';
import { CLUB_ITEM, clubRecord } from '../club/clubs';
import { GEMS_FOR_SALE, oncePacks } from '../moneyList';
import { OFFER_ID, offerById, offerOfDay } from '../offers/dailyOffers';
import { reservedOffers } from '../offers/offerLog';

const ONCE_PACKS = keysOf(PACK_DAYS);
/** Whoever presses in the last second still gets what was shown. */
const GRACE_MS = HOUR_MS / 4;

const reason = defineReasons({
  'pay.notSold': 'Este item não é vendido por dinheiro.',
  'pay.over': 'Esta oferta já acabou.',
  'pay.owned': 'Você já tem este item.',
  'pay.clubRenews': 'Sua assinatura do Clube já renova sozinha.',
});

/** Whatever a payment may once have been made for, whether it is still on sale or not. */
export function paidProduct(backEnd: BackEnd, item: string): CatalogueEntry | undefined {
  if (item === CLUB_ITEM.id) return CLUB_ITEM;
  if (item.startsWith(OFFER_ID)) return offerById(item) ?? undefined;
  const forMoney = [...GEMS_FOR_SALE, ...oncePacks(backEnd)];
  return forMoney.find(({ id }) => id === item) ?? catalogueEntry(item);
}

function isOncePackOn({ clock }: BackEnd, { offerStart }: Account, pack: PackOffer['item']): boolean {
  const [from, to] = PACK_DAYS[pack];
  // The first race is told at the next look at the menu, so the welcome pack may be a moment ahead of it.
  if (offerStart === null) return from === 0;
  const now = clock.now();
  return now >= offerStart + from * DAY_MS && now < offerStart + to * DAY_MS + GRACE_MS;
}

/** The entry, when the account may order it now; throws the refusal otherwise. */
export function productFor(backEnd: BackEnd, account: Account, item: string): CatalogueEntry {
  if (item === CLUB_ITEM.id) {
    if (!switchOn(backEnd, 'clube')) throw refuse(reason('pay.notSold'));
    if (clubRecord(backEnd, account.id)?.auto) throw refuse(reason('pay.clubRenews'), { status: 409 });
    return CLUB_ITEM;
  }
  if (item.startsWith(OFFER_ID)) {
    const isHeld = reservedOffers(backEnd, account.id, backEnd.clock.now() - GRACE_MS).includes(item);
    const offer = isHeld ? offerById(item) : offerOfDay(backEnd, account.id);
    if (!offer || offer.id !== item || !switchOn(backEnd, 'ofertaDia')) {
      throw refuse(reason('pay.over'), { status: 409 });
    }
    return offer;
  }
  const entry = entriesOnSale(backEnd).find(({ id }) => id === item);
  if (!entry?.price) throw refuse(reason('pay.notSold'));
  if (entryOwned(entry, ownedItems(backEnd, account.id))) throw refuse(reason('pay.owned'), { status: 409 });
  if (isOneOf(item, ONCE_PACKS) && !isOncePackOn(backEnd, account, item)) {
    throw refuse(reason('pay.over'), { status: 409 });
  }
  return entry;
}

export function testerDiscount(backEnd: BackEnd, accountId: number): number {
  return owns(backEnd, accountId, 'tag:tester') ? TESTER_OFF : 0;
}

/** In cents. A creator's code takes the place of a tester's discount. */
export function centsFor(backEnd: BackEnd, accountId: number, { price = 0 }: CatalogueEntry, withCode = false): number {
  const off = withCode ? 0 : testerDiscount(backEnd, accountId);
  return Math.round(price * (100 - off));
}
