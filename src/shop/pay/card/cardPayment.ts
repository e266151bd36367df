/**
 * One payment by card: it is sent once its card has been read, and its order is then watched until it is paid, refused
 * or given back. After a lost answer the same attempt is repeated, which charges nothing twice.
 */
import { type CardResult, cardCheck, cardPay } from '@/account/api/money/payments';
import { askAgain } from '@/account/client/serverCall';
import { withNonce } from '@/account/client/withNonce';
import { sleep } from '@/base/frames';
import { tr } from '@/shell/text/texts';
import type { ShopEntry } from '../../catalogue/shopEntry';
import { buyerError, digitsOf } from '../payerFields';
import type { CardPaySheet } from './CardPaySheet';
import { cardOrders } from './cardOrders';
import { emptyCard, paintPayButtons, readBuyer, readCard, say } from './cardPanel';

const ADDRESS_WAIT = { everyMs: 200, times: 15 } as const;
const CHECK = { soonMs: 4000, laterMs: 15_000, laterAfterMs: 180_000 } as const;
const SLOW_AFTER_MS = 120_000;

/** Nothing was charged. The page that holds the card keeps its fields. */
export function failSoft(sheet: CardPaySheet, message: string): void {
  clearTimeout(sheet.reading);
  sheet.inFlight = false;
  paintPayButtons(sheet.amount);
  say(message, 'error');
}

/** The next attempt starts with an empty card. */
export function resetPay(sheet: CardPaySheet, message: string): void {
  emptyCard();
  sheet.tellFrame({ t: 'clear' });
  failSoft(sheet, message);
}

/** The device's address, which one provider's script reports a moment after it has loaded. */
async function addressOf(sheet: CardPaySheet): Promise<string> {
  for (let tries = 0; !sheet.isPagbank && sheet.ip === '' && tries < ADDRESS_WAIT.times; tries++) {
    await sleep(ADDRESS_WAIT.everyMs);
  }
  return sheet.isPagbank ? '' : sheet.ip;
}

/** @param card a token, or the card encrypted for its provider: never a number */
export async function payWithCard(sheet: CardPaySheet, card: string, holder = readCard().holder): Promise<void> {
  const { entry, account, code, basis } = sheet;
  const { playerKey: user } = account;
  if (!entry || !basis || !user || sheet.inFlight || !card) return;
  const buyer = readBuyer();
  const fault = buyerError(buyer, !sheet.isPagbank);
  if (fault) return failSoft(sheet, tr(fault));

  clearTimeout(sheet.reading);
  sheet.inFlight = true;
  emptyCard();
  say(tr('pay.paying'), 'wait');
  const ip = await addressOf(sheet);
  const { name, cpf, email, phone } = buyer;
  const payer = { name, cpf: digitsOf(cpf), email, phone: sheet.isPagbank ? '' : digitsOf(phone), holder };
  const result = await withNonce(account, `card ${entry.id}`, (nonce) =>
    askAgain(() => cardPay(account, { item: entry.id, card, ip, ...payer, nonce, ...(code && { code }) })),
  );
  const { order, state } = result;
  // Also when the player has left: it is then celebrated at the shop's next opening.
  if (order && state !== 'refused') cardOrders.keep({ order, item: entry.id, user, at: Date.now(), ...basis });
  if (sheet.entry !== entry) return;
  if (!order && result.ok && state === 'refused') return resetPay(sheet, refusedText(result));
  if (!order || !result.ok) return resetPay(sheet, result.error || tr('pay.failNow'));
  sheet.order = order;
  sheet.started = Date.now();
  applyOrder(sheet, entry, result);
}

function refusedText({ reason }: CardResult): string {
  return tr('pay.refused', { reason: reason || tr('pay.notApproved') });
}

function applyOrder(sheet: CardPaySheet, entry: ShopEntry, result: CardResult): void {
  const { order } = sheet;
  if (result.state === 'pending' || result.state === 'review') {
    keepWaiting(sheet, result.state);
    return;
  }
  cardOrders.forget(order);
  stopWatch(sheet);
  if (result.state === 'refused') {
    sheet.order = 0;
    resetPay(sheet, refusedText(result));
  } else if (result.state === 'reversed') {
    paintPayButtons(sheet.amount, false);
    say(tr('pay.reversed'), 'error');
  } else {
    say(tr('pay.approved'), 'ok');
    sheet.inFlight = false;
    sheet.onPaid(entry);
  }
}

function keepWaiting(sheet: CardPaySheet, state: 'pending' | 'review'): void {
  const waitedMs = Date.now() - sheet.started;
  const isSlow = waitedMs > SLOW_AFTER_MS;
  const { who } = sheet;
  const more = tr(isSlow ? 'pay.reviewSlow' : 'pay.reviewFast');
  say(state === 'review' ? tr('pay.review', { who, more }) : tr(isSlow ? 'pay.waitSlow' : 'pay.wait', { who }), 'wait');
  watchOrder(sheet, waitedMs < CHECK.laterAfterMs ? CHECK.soonMs : CHECK.laterMs);
}

export function watchOrder(sheet: CardPaySheet, delayMs: number): void {
  stopWatch(sheet);
  const { watchTurn: turn, order, entry } = sheet;
  sheet.watch = setTimeout(async () => {
    const result = await cardCheck(sheet.account, order);
    if (turn !== sheet.watchTurn || order !== sheet.order || !entry || entry !== sheet.entry) return;
    if (result.ok) applyOrder(sheet, entry, result);
    else watchOrder(sheet, CHECK.laterMs);
  }, delayMs);
}

export function stopWatch(sheet: CardPaySheet): void {
  clearTimeout(sheet.watch);
  sheet.watchTurn++;
}
