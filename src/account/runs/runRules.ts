/** What the game and its server agree on about a run: how long it may be, why it is refused, what going on costs. */
import { brasiliaDay } from '@/base/brasilia';
import { DAY_MS } from '@/base/durations';

export const SOLO_MODES = ['classic', 'chase'] as const;
export const RUN_MODES = [...SOLO_MODES, 'online', 'free'] as const;
export type ReportedMode = (typeof RUN_MODES)[number];

/** A longer run counts for so long, at its average speed. */
export const RUN_MAX_SECONDS = 21_600;
/** After its start a run may be reported for so long. It may have been paused overnight, and its result may have to wait. */
export const TICKET_LIFE_MS = 7 * DAY_MS;
/** No run of an earlier day can still be reported. */
export const firstOpenDay = (nowMs: number): string => brasiliaDay(nowMs - TICKET_LIFE_MS);
/** A shorter run is not worth a report. */
export const RUN_MIN_SECONDS = 3;
/** A run of at least so far counts towards the next milestone. */
export const MILESTONE_RUN = { km: 1 } as const;

export const REJECT_REASONS = ['none', 'expired', 'other', 'time', 'used', 'speed', 'numbers', 'overlap'] as const;
export type RejectReason = (typeof REJECT_REASONS)[number];

/** By the number of revives already bought in the run. There are no more of them than prices. */
export const REVIVE_PRICES = [
  { gold: 150, gems: 10 },
  { gold: 400, gems: 25 },
] as const;
export type ReviveCurrency = 'gold' | 'gems';

export interface ReviveOffer {
  currency: ReviveCurrency;
  price: number;
  affordable: boolean;
}

/** Gold while there is enough of it, and gems otherwise. Null after the last revive. */
export function reviveOffer(bought: number, wallet: Readonly<Record<ReviveCurrency, number>>): ReviveOffer | null {
  const prices = REVIVE_PRICES.at(bought);
  if (!prices) return null;
  const currency = wallet.gold >= prices.gold ? 'gold' : 'gems';
  return { currency, price: prices[currency], affordable: wallet[currency] >= prices[currency] };
}
