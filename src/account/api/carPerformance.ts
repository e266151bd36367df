/** The tuning of the player's cars. */
import { asRecord } from '@/base/fields';
import { starterPerf } from '@/cars/owned/starterCar';
import { type CarPerf, normalizePerf, STOCK_PERF } from '@/cars/upgrades/carPerf';
import { perfOn } from '@/shell/launch/launchSwitches';
import type { AccountClient } from '../AccountClient';

/** A guest has nothing but the starter car's induction. */
export function levelsOf(account: AccountClient, model: string): CarPerf {
  if (!perfOn()) return STOCK_PERF;
  if (!account.hasSession) return starterPerf(model) ?? STOCK_PERF;
  return normalizePerf(asRecord(account.user?.perf)[model]);
}
