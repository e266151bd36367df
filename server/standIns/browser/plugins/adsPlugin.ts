// The Android app's plugin for rewarded videos, with the ad network behind it: a video that was watched to its end is
// confirmed to the game's server, by the nonce that came with it.
import { choose } from '../choiceSheet';
import { tell } from './pluginEvents';

/** Longer than the game waits for the confirmation. */
const LATE_MS = 25_000;

let prepared: string | null = null;

async function confirm(nonce: string): Promise<void> {
  await fetch(new URL('../video', import.meta.url), { method: 'POST', body: JSON.stringify({ nonce }) });
}

async function play(nonce: string): Promise<void> {
  const end = await choose('stand-in-video', 'Video', 'A video plays here.', {
    watch: 'Watch to the end',
    late: `Watch, and be confirmed ${LATE_MS / 1000} s later`,
    close: 'Close it early',
  });
  if (end === 'watch' || end === 'late') {
    tell('AdMob', 'rewarded');
    if (end === 'watch') await confirm(nonce);
    else setTimeout(() => void confirm(nonce), LATE_MS);
  }
  tell('AdMob', 'dismissed');
}

export const AdMob = {
  consentInfo: () => ({ status: 'required', formAvailable: true, canRequestAds: false }),
  async showConsentForm() {
    const answer = await choose('stand-in-consent', 'Adverts', 'May adverts be shown?', { yes: 'Yes', no: 'No' });
    return { status: 'obtained', canRequestAds: answer === 'yes' };
  },
  initialize: () => ({}),
  prepareRewarded({ unit, customData }: { unit: string; customData: string }) {
    if (!unit.startsWith('stand-in/')) throw Object.assign(new Error(`No video for ${unit}.`), { code: 'NO_FILL' });
    prepared = customData;
  },
  showRewarded() {
    if (prepared === null) throw Object.assign(new Error('No video was prepared.'), { code: 'NOT_READY' });
    void play(prepared);
    prepared = null;
  },
};
