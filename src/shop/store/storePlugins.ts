/**
 * The native plugins of the apps that sell through a store. An installed app may be older than the page: it may lack a
 * plugin, a call of it, or any field of an answer.
 */
import { asRecord } from '@/base/fields';
import { isIosApp, isPlayBuild } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { callPlugin, hasPlugin, onPluginEvent } from '@/shell/shellBridge';

/** A call that fails rejects with the plugin's error, whose `code` says why. */
type Call<Options, Answer> = (options: Options) => Promise<Partial<Answer>>;
type PlainCall<Answer> = () => Promise<Partial<Answer>>;

export interface NativeProduct {
  id: string;
  /** As the store writes it. */
  displayPrice: string;
  /** In millionths of the currency. */
  priceMicros?: number;
  currency?: string;
  trialDays?: number;
  /** Google Play sells a subscription by one of these; the second begins with a trial. */
  offerToken?: string;
  trialToken?: string;
}

export interface AppleTransaction {
  /** Signed by the store. */
  jws?: string;
  transactionId?: string;
  revoked?: boolean;
}

export interface PlayPurchase {
  token?: string;
  productId?: string;
  orderId?: string;
  state?: 'purchased' | 'pending';
  /** Of a subscription: the server has accepted it. */
  acknowledged?: boolean;
}

/** What both stores have in common. */
export interface StorePlugin {
  canPay: PlainCall<{ ok: boolean }>;
  products: Call<{ ids: readonly string[]; type?: 'subs' }, { products: readonly NativeProduct[] }>;
}

const APP_STORE = 'CorvenaStore';
const GOOGLE_PLAY = 'CorvenaBilling';

/** The products of Google Play that the player keeps for good. */
export const NEVER_CONSUMED: readonly string[] = ['sem_anuncios'];

export interface AppStorePlugin extends StorePlugin {
  purchase: Call<{ id: string; token: string }, AppleTransaction & { status: string }>;
  /** The transactions that are not finished yet. */
  pending: PlainCall<{ transactions: readonly AppleTransaction[] }>;
  finish: Call<{ transactionId: string }, object>;
  restore: PlainCall<{ transactions: readonly AppleTransaction[] }>;
  storeInfo: PlainCall<{ subs: boolean }>;
  manage: PlainCall<{ opened: boolean }>;
}

interface PlayOrder {
  id: string;
  account: string;
  type?: 'subs';
  offerToken?: string;
}

export interface PlayBillingPlugin extends StorePlugin {
  purchase: Call<PlayOrder, { status: string; purchase: PlayPurchase }>;
  pending: Call<{ type?: 'subs' }, { purchases: readonly PlayPurchase[] }>;
  consume: Call<{ token: string }, object>;
}

function pluginOf<Plugin>(name: string, calls: readonly (keyof Plugin & string)[]): Plugin | null {
  if (!hasPlugin(name)) return null;
  const forward =
    (call: string) =>
    async (options: object = {}) => {
      const reply = await callPlugin(name, call, options);
      if (!reply.ok) throw reply.error;
      return asRecord(reply.answer);
    };
  return Object.fromEntries(calls.map((call) => [call, forward(call)])) as Plugin;
}

export function appStorePlugin(): AppStorePlugin | null {
  const calls = ['products', 'purchase', 'pending', 'finish', 'canPay', 'restore', 'storeInfo', 'manage'] as const;
  return isIosApp() ? pluginOf<AppStorePlugin>(APP_STORE, calls) : null;
}

export function playBillingPlugin(): PlayBillingPlugin | null {
  const calls = ['canPay', 'products', 'purchase', 'pending', 'consume'] as const;
  return isPlayBuild() ? pluginOf<PlayBillingPlugin>(GOOGLE_PLAY, calls) : null;
}

/** The store tells by itself when a purchase was approved later, or made outside the game. */
export function onStoreNews(act: () => void): void {
  if (isIosApp()) onPluginEvent(APP_STORE, 'transaction', act);
  if (isPlayBuild()) onPluginEvent(GOOGLE_PLAY, 'purchase', act);
}

/** Gems and offers can be bought through this app's store. */
export function nativeStoreAvailable(): boolean {
  return appStorePlugin() !== null || (switchOn('playBilling') && playBillingPlugin() !== null);
}

export const storeTitle = () => (isIosApp() ? 'App Store' : 'Google Play');
