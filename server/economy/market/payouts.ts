// What a sale brings its seller: most of the price, after a wait in which the buyer's own payment may still go back.
import { MARKET_RULES } from '@/economy/market/marketRecords';
import type { Account } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { defineReasons } from '../../http/reasons';
import { HOUR_MS } from '../../time/calendar';
import { promiseGems, withdrawPromise } from '../../wallet/waitingGems';
import { sendLetter } from '../letters';
import { payoutOf } from './builds';
import { addSale, boughtSince, type Listing, lowerPayout } from './listings';

const reason = defineReasons({
  'market.soldTitle': 'Vendido: {build}',
  'market.soldText':
    '{name} comprou o seu carro no Mercado. Você recebe {gems} diamantes daqui a {hours} horas, e o carro continua seu.',
  'market.unpaidTitle': 'Venda sem pagamento: {build}',
  'market.unpaidText':
    'Quem comprou o seu carro pegou de volta o dinheiro dos diamantes. Por isso {gems} diamantes desta venda não chegam.',
});

export function paySeller(backEnd: BackEnd, buyer: Account, { id, accountId, name }: Listing, price: number): void {
  const { pendingHours } = MARKET_RULES;
  const payout = payoutOf(price);
  const source = `sale:${addSale(backEnd, { listingId: id, accountId: buyer.id, price, payout })}` as const;
  promiseGems(backEnd, { accountId, amount: payout, why: source }, pendingHours * HOUR_MS);
  sendLetter(backEnd, accountId, {
    source,
    title: reason('market.soldTitle', { build: name }),
    text: reason('market.soldText', { name: buyer.name, gems: payout, hours: pendingHours }),
  });
}

/**
 * For a payment that went back when its gems were spent already: what they have bought since is not paid out, as long as
 * it still waits. The latest goes first, since older gems are spent before.
 * @param payer the buyer's number; the account may be gone
 */
export function withholdPayouts(backEnd: BackEnd, payer: number, since: number, missingGems: number): void {
  let left = payoutOf(missingGems);
  for (const { id, sellerId, build } of boughtSince(backEnd, payer, since)) {
    const gems = withdrawPromise(backEnd, sellerId, `sale:${id}`, left);
    if (gems === 0) continue;
    left -= gems;
    lowerPayout(backEnd, id, gems);
    sendLetter(backEnd, sellerId, {
      source: `unpaid:${id}`,
      title: reason('market.unpaidTitle', { build }),
      text: reason('market.unpaidText', { gems }),
    });
  }
}
