/** Where the club is sold, and what its sheet asks of an app store, in the apps that sell through one. */
import { switchOn } from '@/shell/launch/launchSwitches';

export interface ClubeStoreSub {
  id: string;
  /** As the store writes it. */
  price: string;
  /** "nr" for 30 days that never renew; absent for a subscription. */
  kind?: 'nr';
  trialDays?: number;
  /** Google Play gives a trial only with its token. */
  trialToken?: string;
}

interface StoreAnswer {
  ok: boolean;
  /** Ready to be shown. */
  error?: string;
}

export interface ClubeStore {
  load(): Promise<unknown>;
  readonly clubeSub: ClubeStoreSub | null;
  buySub(): Promise<StoreAnswer & { pending?: boolean; cancelled?: boolean }>;
  restore(): Promise<StoreAnswer & { found: number }>;
  /** Where the player ends the subscription. */
  manage?(): unknown;
}

export type ClubeChannel = keyof typeof SWITCHES;

const SWITCHES = { site: 'clube', ios: 'clubeIos', play: 'clubePlay' } as const;

/** Null until the platform's store has said whether it can sell the club. */
let storeSellsClube: boolean | null = null;

export function setClubeStore(canSell: boolean | null): void {
  storeSellsClube = canSell;
}

/** Whether to offer the club there. `force` offers it even where the store has said that it cannot sell it. */
export function clubeOffered(channel: ClubeChannel, force = false): boolean {
  return switchOn(SWITCHES[channel]) && (channel === 'site' || force || storeSellsClube !== false);
}
