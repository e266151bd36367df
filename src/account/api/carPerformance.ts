/** The tuning of the player's cars. */
import { asRecord } from '@/base/fields';
import { serverNow } from '@/base/serverClock';
import { carOwned } from '@/cars/owned/carOwnership';
import { ownedRealOf } from '@/cars/owned/itemLoans';
import { rightsOf } from '@/cars/owned/pageLooks';
import { starterPerf } from '@/cars/owned/starterCar';
import { type CarPerf, type InductionType, normalizePerf, type PerfTire, STOCK_PERF } from '@/cars/upgrades/carPerf';
import { withKit } from '@/cars/upgrades/timedKit';
import type { Currency } from '@/economy/currency';
import { DEFAULT_PERF_TABLE, type PerfTable, type Upgrade } from '@/garage/performance/performancePrices';
import { switchOn } from '@/shell/launch/launchSwitches';
import type { AccountClient } from '../AccountClient';
import { NO_SUCH_ROUTE } from '../client/missingRoute';
import { request } from '../client/session';
import { withNonce } from '../client/withNonce';

/** A guest has nothing but the starter car's induction. */
export function levelsOf(account: AccountClient, model: string): CarPerf {
  // While the switch is off every car counts as stock, whatever the account has stored for it.
  if (!switchOn('perf')) return STOCK_PERF;
  if (!account.hasSession) return starterPerf(model) ?? STOCK_PERF;
  return normalizePerf(asRecord(account.user?.perf)[model]);
}

/** With the kit that works on the car now. */
export function raceLevelsOf(account: AccountClient, model: string): CarPerf {
  const levels = levelsOf(account, model);
  const kit = asRecord(asRecord(account.user?.perfT)[model]);
  // A missing `until` or `s` turns into NaN, which compares false, so a car without a kit keeps
  // its plain levels. The switch is checked again because `levelsOf` answers stock levels when it
  // is off, and the kit would otherwise be added to those.
  const isRunning = switchOn('perf') && Number(kit.until) > serverNow() && Number(kit.s) > 0;
  return isRunning ? withKit(levels, Number(kit.s)) : levels;
}

/** A car that is only lent may be driven, but not improved. */
export function canTune({ user, vip }: AccountClient, model: string): boolean {
  return user !== null && carOwned(model, rightsOf(vip, ownedRealOf(user)));
}

/**
 * Until a reply has brought a table, the default prices stand in.
 */
export function perfTableOf(account: AccountClient): PerfTable {
  return account.perfTable ?? DEFAULT_PERF_TABLE;
}

/** Without an answer the last table stands. */
export async function perfInfo(account: AccountClient): Promise<void> {
  const reply = await request(account, 'GET /api/perf');
  // A missing route counts as switched off. Any other failure, such as a lost connection, leaves
  // `perfOff` false.
  account.perfOff = reply.ok ? !reply.enabled : reply.status === NO_SUCH_ROUTE;
  // The spread is shallow: fields that the reply omits keep their defaults, while a nested one
  // that it sends replaces the default whole.
  if (reply.ok) account.perfTable = { ...DEFAULT_PERF_TABLE, ...reply.perf };
}

export async function perfBuy(account: AccountClient, car: string, upgrade: Upgrade, currency: Currency) {
  const purchase = { car, currency, ...upgrade };
  // The purchase's text is the key for the nonce, so another car, currency or upgrade counts as a
  // different purchase.
  const reply = await withNonce(account, JSON.stringify(purchase), (nonce) =>
    request(account, 'POST /api/perf/buy', { ...purchase, nonce }),
  );
  if (reply.ok) account.perfTable = { ...DEFAULT_PERF_TABLE, ...reply.perf };
  // Another device may have improved the car.
  else if (!reply.net) await perfInfo(account);
  // After a refusal `perfInfo` has already finished here, so the caller finds the new table if one
  // came.
  return reply;
}

export function perfType(account: AccountClient, car: string, type: InductionType) {
  return request(account, 'POST /api/perf/type', { car, type });
}

/**
 * Shares its route with `perfType`; the field in the body tells which of the two is being changed.
 */
export function perfTire(account: AccountClient, car: string, tire: PerfTire) {
  return request(account, 'POST /api/perf/type', { car, tire });
}

export function progUnlock(account: AccountClient, model: string) {
  return withNonce(account, `unlock ${model}`, (nonce) => request(account, 'POST /api/prog/unlock', { model, nonce }));
}
