/**
 * Payments that were still open when the player left them, kept on the device: each with what the account had before
 * it, so that it is celebrated as what it brought, whenever it is found paid.
 */
import { booleanOr, isFiniteNumber, isRecord, numberIn, type RawRecord, textOr } from '@/base/fields';
import { readJson, writeJson } from '@/base/storage';
import type { PurchaseSnapshot } from '../shopState';

const KEPT = 5;
const LONGEST_TEXT = 120;

/** What a creator's code adds to a gem pack. */
export interface CreatorExtra {
  gems: number;
  name: string;
}

export interface OpenPayment {
  /** What is paid for. */
  item: string;
  /** Who pays, by the device's key. */
  user: string;
  /** In ms. */
  at: number;
  before: PurchaseSnapshot;
  extra: CreatorExtra;
}

export const NO_EXTRA: CreatorExtra = { gems: 0, name: '' };

function snapshotFrom(stored: unknown): PurchaseSnapshot {
  const { gems, firstCoins, bonusReady, supporter, vipUntil } = isRecord(stored) ? stored : {};
  return {
    gems: numberIn(gems, 0, Infinity, 0),
    firstCoins: booleanOr(firstCoins, false),
    bonusReady: booleanOr(bonusReady, false),
    // Without a record, nobody is thanked twice.
    supporter: booleanOr(supporter, true),
    vipUntil: numberIn(vipUntil, 0, Infinity, 0),
  };
}

/** For what is celebrated without counting. */
export const NO_SNAPSHOT = snapshotFrom(null);

function extraFrom(stored: unknown): CreatorExtra {
  const { gems, name } = isRecord(stored) ? stored : {};
  return { gems: numberIn(gems, 0, Infinity, 0), name: textOr(name, LONGEST_TEXT, '') };
}

export class OpenPayments<Own extends object> {
  /**
   * @param readOwn reads what only this kind of payment has; null for a record that is not one
   * @param idOf names a payment
   */
  constructor(
    private readonly key: string,
    private readonly lifetimeMs: number,
    private readonly readOwn: (stored: RawRecord, at: number) => Own | null,
    private readonly idOf: (payment: Own) => string | number,
  ) {}

  load(): (OpenPayment & Own)[] {
    const stored = readJson(this.key);
    return Array.isArray(stored) ? stored.flatMap((record) => this.read(record) ?? []) : [];
  }

  of(user: string): (OpenPayment & Own)[] {
    return user ? this.load().filter((payment) => payment.user === user) : [];
  }

  keep(payment: OpenPayment & Own): void {
    writeJson(this.key, [...this.without(this.idOf(payment)), payment].slice(-KEPT));
  }

  forget(id: string | number): void {
    if (id) writeJson(this.key, this.without(id));
  }

  private without(id: string | number): (OpenPayment & Own)[] {
    return this.load().filter((payment) => this.idOf(payment) !== id);
  }

  private read(stored: unknown): (OpenPayment & Own) | null {
    if (!isRecord(stored) || !isFiniteNumber(stored.at) || Date.now() - stored.at >= this.lifetimeMs) return null;
    const { item, user, at, before, extra } = stored;
    const own = this.readOwn(stored, at);
    if (!own) return null;
    return {
      ...own,
      item: textOr(item, LONGEST_TEXT, ''),
      user: textOr(user, LONGEST_TEXT, '').toLowerCase(),
      at,
      before: snapshotFrom(before),
      extra: extraFrom(extra),
    };
  }
}
