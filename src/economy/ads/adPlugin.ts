/** The Android app's plugin for rewarded videos. Downloaded when the first one is asked for. */
import { asRecord } from '@/base/fields';
import { callPlugin, hasPlugin, onPluginEvent } from '@/shell/shellBridge';
import type { AdsConfig } from './adsConfig';

const PLUGIN = 'AdMob';
/** A video that tells nothing for so long counts as closed. */
const LONGEST_VIDEO_MS = 180_000;

export type VideoEnd = 'rewarded' | 'dismissed' | 'unavailable';

/** Once for each start of the app. False when no adverts may be loaded. */
export async function readyAds({ consent, underAge, child, rating }: AdsConfig): Promise<boolean> {
  if (!hasPlugin(PLUGIN) || (consent && !(await mayAskForAds(underAge)))) return false;
  await ask('initialize', { childDirected: child, underAge, maxRating: rating, testing: false });
  return true;
}

async function mayAskForAds(underAge: boolean): Promise<boolean> {
  let info = await ask('consentInfo', { underAge });
  if (info.status === 'required' && info.formAvailable === true) info = await ask('showConsentForm');
  return info.canRequestAds === true;
}

/** The nonce goes through the ad network to the server, which then knows that this very video was watched. */
export async function playVideo({ npa }: AdsConfig, unit: string, nonce: string): Promise<VideoEnd> {
  const video = new AbortController();
  const hear = (event: string, onEvent: () => void) =>
    video.signal.addEventListener('abort', onPluginEvent(PLUGIN, event, onEvent));
  let earned = false;
  hear('rewarded', () => {
    earned = true;
  });
  const ended = new Promise<'closed' | 'failed'>((resolve) => {
    hear('dismissed', () => resolve('closed'));
    hear('failed', () => resolve('failed'));
    const timer = setTimeout(() => resolve('closed'), LONGEST_VIDEO_MS);
    video.signal.addEventListener('abort', () => clearTimeout(timer));
  });
  try {
    const prepared = await callPlugin(PLUGIN, 'prepareRewarded', { unit, npa, immersive: true, customData: nonce });
    if (!prepared.ok) return 'unavailable';
    const shown = await Promise.race([ended, callPlugin(PLUGIN, 'showRewarded', {}).then(({ ok }) => ok || 'failed')]);
    const end = shown === true ? await ended : shown;
    if (end === 'failed') return 'unavailable';
    return earned ? 'rewarded' : 'dismissed';
  } finally {
    video.abort();
  }
}

async function ask(method: string, args: object = {}) {
  const reply = await callPlugin(PLUGIN, method, args);
  if (!reply.ok) throw reply.error;
  return asRecord(reply.answer);
}
