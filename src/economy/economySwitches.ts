/** The server's two changes to how money is earned and spent. */
import { numberIn } from '@/base/fields';
import type { LaunchAnswer } from '@/base/launchTable';
import { serverNow } from '@/base/serverClock';
import { devOverride } from '@/shell/launch/flagCache';

const economy = { noFreeGems: false, goldPricesEndAt: 0 };

export function applyEconomySwitches({ semDiamanteGratis, precosOuroEm }: LaunchAnswer): void {
  economy.noFreeGems = semDiamanteGratis === true;
  economy.goldPricesEndAt = numberIn(precosOuroEm, 0, Number.MAX_SAFE_INTEGER, 0);
}

/** Playing earns gold only. */
export function semDiamanteGratisOn(): boolean {
  return devOverride('sdg') ?? economy.noFreeGems;
}

/** When the shop stops taking gold for looks; 0 when no day is set. */
export function goldPricesEnd(): number {
  return economy.goldPricesEndAt;
}

/** From the day that the server names, the shop's looks cost gems only. */
export function goldShopClosed(now = serverNow()): boolean {
  return economy.goldPricesEndAt > 0 && now >= economy.goldPricesEndAt;
}
