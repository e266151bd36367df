/** The end of gold prices: from a day that the server names, the shop's looks cost gems only. */
import { numberIn } from '@/base/fields';
import type { LaunchAnswer } from '@/base/launchTable';
import { serverNow } from '@/base/serverClock';

let endsAt = 0;

export function takeGoldPricesEnd({ precosOuroEm }: LaunchAnswer): void {
  endsAt = numberIn(precosOuroEm, 0, Number.MAX_SAFE_INTEGER, 0);
}

/** When the shop stops taking gold for looks; 0 when no day is set. */
export function goldPricesEnd(): number {
  return endsAt;
}

export function goldShopClosed(now = serverNow()): boolean {
  return endsAt > 0 && now >= endsAt;
}
