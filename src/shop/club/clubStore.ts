/** What the club's sheet asks of an app store, in the apps that sell through one. */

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

export type ClubeChannel = 'ios' | 'play' | 'site';
