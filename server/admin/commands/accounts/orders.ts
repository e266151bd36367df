// Payments with real money. These commands play the bank of a Pix and the review of a card: no request of a player can.
import { accountByName, findAccountById } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import { type Purchase, purchasesByProviderId, recentPurchases } from '../../../shop/payments/purchases';
import { markPaid, markRefused, markReversed } from '../../../shop/payments/settle';
import { brasiliaTime } from '../../../time/calendar';
import { type AdminCommand, AdminError, namedAccount } from '../../adminCommand';

const LISTED = 30;

function line(backEnd: BackEnd, { accountId, kind, providerId, item, cents, state, at, refund }: Purchase): string {
  const name = (accountId && findAccountById(backEnd, accountId)?.name) || '(gone)';
  const money = `R$ ${(cents / 100).toFixed(2)}`;
  return [brasiliaTime(at), name, kind, item, money, refund ? 'to refund' : state, providerId].join('  ');
}

/** The latest one of a player, or the one whose id begins like that. */
function orderOf(backEnd: BackEnd, argument = ''): Purchase {
  const player = accountByName(backEnd, argument);
  const found = player ? recentPurchases(backEnd, 1, player.id) : purchasesByProviderId(backEnd, argument);
  if (found.length === 0) throw new AdminError(`There is no order of "${argument}".`);
  if (found.length > 1) throw new AdminError(`Several orders begin with "${argument}".`);
  return found[0];
}

export const orders: AdminCommand = {
  usage: '[<player>]',
  about: 'Lists the latest payments with real money, and those whose money has to go back.',
  run(backEnd, [name]) {
    const list = recentPurchases(backEnd, LISTED, name ? namedAccount(backEnd, name).id : undefined);
    return list.length > 0 ? list.map((order) => line(backEnd, order)) : ['There are no orders.'];
  },
};

function settling(about: string, settle: (backEnd: BackEnd, order: Purchase) => Purchase): AdminCommand {
  return {
    usage: '<player, or the beginning of an order id>',
    about,
    run: (backEnd, [order]) => [line(backEnd, settle(backEnd, orderOf(backEnd, order)))],
  };
}

export const pay = settling('Marks an order as paid, and delivers it.', markPaid);
export const refuse = settling('Refuses an order that is not paid yet.', markRefused);
export const reverse = settling('Gives a payment back, and takes back what it brought.', markReversed);
