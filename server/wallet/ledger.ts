// The wallets and their ledger. Every change of a balance passes `changeWallet` and leaves a line that says why, so
// the sum of an account's lines is its wallet.
import type { BackEnd } from '../BackEnd';
import { defineReasons, refuse } from '../http/reasons';

/** Tickets are the spins of the prize wheel. */
export const CURRENCIES = ['gold', 'gems', 'tickets'] as const;
export type Currency = (typeof CURRENCIES)[number];
export type Wallet = Record<Currency, number>;

/** The kind and the id of what money or an item came from or went to: "shop:neon:pink", "letter:12". */
export type Why = `${string}:${string}`;

/** What `spendOnOthers` takes gems for. */
const FOR_OTHERS = ['market', 'gift'] as const;
export type WhyForOthers = `${(typeof FOR_OTHERS)[number]}:${string}`;

const reason = defineReasons({
  'wallet.gold': 'Ouro insuficiente: falta juntar {need}.',
  'wallet.gems': 'Diamantes insuficientes: falta juntar {need}.',
  'wallet.tickets': 'Giros insuficientes: falta juntar {need}.',
});

export function walletOf({ store }: BackEnd, accountId: number): Wallet {
  const wallet = store.get<Wallet>`SELECT gold, gems, tickets FROM wallets WHERE account_id = ${accountId}`;
  return wallet ?? { gold: 0, gems: 0, tickets: 0 };
}

export function earn(backEnd: BackEnd, accountId: number, currency: Currency, amount: number, why: Why): void {
  changeWallet(backEnd, accountId, currency, checked(amount), why);
}

/**
 * Throws the refusal, with `need` and `currency`, when there is too little. Gems for what somebody else gets go through
 * `spendOnOthers`.
 */
export function spend(backEnd: BackEnd, accountId: number, currency: Currency, amount: number, why: Why): void {
  changeWallet(backEnd, accountId, currency, -checked(amount), why);
}

function checked(amount: number): number {
  if (!Number.isSafeInteger(amount) || amount < 0) throw new Error(`${amount} is no amount of money.`);
  return amount;
}

function changeWallet(backEnd: BackEnd, accountId: number, currency: Currency, change: number, why: Why): void {
  if (change === 0) return;
  const { store, clock } = backEnd;
  store.transaction(() => {
    const wallet = walletOf(backEnd, accountId);
    const balance = wallet[currency] + change;
    if (balance < 0) throw refuse(reason(`wallet.${currency}`, { need: -balance }), { need: -balance, currency });
    wallet[currency] = balance;
    const { gold, gems, tickets } = wallet;
    store.run`INSERT OR REPLACE INTO wallets VALUES (${accountId}, ${gold}, ${gems}, ${tickets})`;
    store.insert('ledger', { accountId, at: clock.now(), currency, change, balance, why });
  });
}

/** What the account has spent on itself. A fee that came back has cost nothing. */
export function gemsSpentOnSelf({ store }: BackEnd, accountId: number): number {
  return store.count`
    SELECT SUM(cost) FROM (
      SELECT -SUM(change) AS cost FROM ledger WHERE account_id = ${accountId} AND currency = 'gems'
        AND SUBSTR(why, 1, INSTR(why, ':') - 1) NOT IN (SELECT value FROM json_each(${FOR_OTHERS}))
      GROUP BY why HAVING cost > 0)`;
}

interface LedgerLine {
  at: number;
  currency: Currency;
  change: number;
  balance: number;
  why: Why;
}

/** Newest first. */
export function ledgerOf({ store }: BackEnd, accountId: number, lines: number): LedgerLine[] {
  return store.all`
    SELECT at, currency, change, balance, why FROM ledger WHERE account_id = ${accountId} ORDER BY id DESC LIMIT ${lines}`;
}

/** The balances that are not the sum of their lines. There are none, unless somebody wrote past this module. */
export function unbalancedWallets({ store }: BackEnd): { accountId: number; currency: Currency; surplus: number }[] {
  return store.all`
    SELECT account_id, currency, SUM(amount) AS surplus FROM (
      SELECT account_id, 'gold' AS currency, gold AS amount FROM wallets
      UNION ALL SELECT account_id, 'gems', gems FROM wallets
      UNION ALL SELECT account_id, 'tickets', tickets FROM wallets
      UNION ALL SELECT account_id, currency, -change FROM ledger WHERE account_id IS NOT NULL)
    GROUP BY account_id, currency HAVING surplus <> 0`;
}
