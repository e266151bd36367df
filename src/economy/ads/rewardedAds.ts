/**
 * The one way to show a rewarded video. In the Android app each carries a nonce of the server, and counts once the ad
 * network has told the server about it; elsewhere there is only what `WebAds` offers.
 */
import type { AccountClient } from '@/account/AccountClient';
import { adStart, adStatus } from '@/account/api/money/economy';
import { call } from '@/account/client/serverCall';
import { Listeners } from '@/base/collections/Listeners';
import { sleep } from '@/base/frames';
import { isAndroidApp } from '@/shell/appShell';
import { type AdPlacement, type AdsConfig, readAdsConfig } from './adsConfig';
import type { WebAds } from './WebAds';

type AdFailure = 'off' | 'login' | 'limit' | 'consent' | 'unavailable' | 'dismissed' | 'pending' | 'busy' | 'error';

export type RewardedResult =
  /** `serverGranted`: the reward is there already. Otherwise the caller claims it with the nonce. */
  | { ok: true; serverGranted: boolean; nonce?: string }
  /** A `pending` one was watched: its nonce may be claimed later. */
  | { ok: false; reason: AdFailure; message?: string; nonce?: string };

const CONFIG_FRESH_MS = 600_000;
const CONFIG_TIMEOUT_MS = 8000;
const POLLS = { most: 10, firstMs: 1200, nextMs: 2000 } as const;

const ads = {
  web: null as WebAds | null,
  account: null as AccountClient | null,
  /** Null while there are no videos. */
  config: null as AdsConfig | null,
  configAt: -Infinity,
  fetching: null as Promise<void> | null,
  showing: false,
  ready: null as Promise<boolean> | null,
};
const changed = new Listeners();

/** A screen that offers videos says so when it is made. */
export function initRewarded({ web, account }: { web: WebAds; account: AccountClient }): void {
  ads.web = web;
  ads.account = account;
}

/** Tells when videos for spins come or go. */
export function onRewardedChange(listener: () => void): void {
  changed.add(listener);
}

const unitOf = (placement: AdPlacement): string => (isAndroidApp() && ads.config?.units[placement]) || '';

/** Whether a video can be offered now. */
export function rewardedAvailable(placement: AdPlacement): boolean {
  return isAndroidApp() ? unitOf(placement) !== '' : placement === 'giro' && ads.web?.available === true;
}

/** Whether videos are still to come here. */
export function rewardedPending(placement: AdPlacement): boolean {
  return !isAndroidApp() && placement === 'giro' && ads.web?.pending === true;
}

/** Before the player may ask for one. */
export function warmRewarded(placement: AdPlacement): void {
  if (isAndroidApp()) void refreshAdsConfig();
  else if (placement === 'giro') ads.web?.warm();
}

export async function refreshAdsConfig(force = false): Promise<void> {
  if (!isAndroidApp() || (!force && performance.now() - ads.configAt < CONFIG_FRESH_MS)) return;
  ads.fetching ??= fetchConfig().finally(() => {
    ads.fetching = null;
  });
  await ads.fetching;
}

/** Without an answer there are no videos either, but the next one who asks tries again. */
async function fetchConfig(): Promise<void> {
  const before = rewardedAvailable('giro');
  const reply = await call({ token: null }, 'GET /api/ads', undefined, { timeoutMs: CONFIG_TIMEOUT_MS });
  ads.config = reply.ok ? readAdsConfig(reply.ads) : null;
  if (!reply.offline) ads.configAt = performance.now();
  if (rewardedAvailable('giro') !== before) changed.tell();
}

export async function showRewarded(placement: AdPlacement): Promise<RewardedResult> {
  if (!isAndroidApp()) return showOnWeb(placement);
  if (ads.showing) return failed('busy');
  ads.showing = true;
  try {
    return await showInApp(placement);
  } catch {
    return failed('error');
  } finally {
    ads.showing = false;
  }
}

const failed = (reason: AdFailure, message?: string): RewardedResult => ({ ok: false, reason, message });

async function showOnWeb(placement: AdPlacement): Promise<RewardedResult> {
  const end = placement === 'giro' ? await ads.web?.show() : undefined;
  if (end === 'viewed') return { ok: true, serverGranted: false };
  return failed(end === 'dismissed' ? 'dismissed' : 'unavailable');
}

async function showInApp(placement: AdPlacement): Promise<RewardedResult> {
  await refreshAdsConfig();
  const { account, config, web } = ads;
  const unit = unitOf(placement);
  if (!unit || !config) return failed('off');
  if (!account?.user) return failed('login');
  const started = await adStart(account, placement);
  if (!started.ok) return failed('limit', started.error);
  const { nonce } = started;
  if (!(await isReady(config))) return failed(config.consent ? 'consent' : 'unavailable');
  const { playVideo } = await import('./adPlugin');
  web?.onPause();
  const end = await playVideo(config, unit, nonce).finally(() => web?.onResume());
  return end === 'rewarded' ? confirmed(account, placement, nonce) : failed(end);
}

/** Remembers its answer; only an error lets the next video try again. */
function isReady(config: AdsConfig): Promise<boolean> {
  ads.ready ??= import('./adPlugin').then(({ readyAds }) => readyAds(config));
  return ads.ready.catch(() => {
    ads.ready = null;
    return false;
  });
}

/** Waits until the ad network has told the server. */
async function confirmed(account: AccountClient, placement: AdPlacement, nonce: string): Promise<RewardedResult> {
  const claimed = placement !== 'giro';
  for (let poll = 0; poll < POLLS.most; poll++) {
    await sleep(poll === 0 ? POLLS.firstMs : POLLS.nextMs);
    const reply = await adStatus(account, nonce);
    if (!reply.ok) continue;
    const { granted, verified, error } = reply;
    if (!claimed && granted) return { ok: true, serverGranted: true };
    if (verified) return claimed && !error ? { ok: true, serverGranted: false, nonce } : failed('limit', error);
  }
  return { ok: false, reason: 'pending', ...(claimed && { nonce }) };
}
