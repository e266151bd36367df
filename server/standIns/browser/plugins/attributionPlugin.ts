// The store apps' plugin that tells an ad network about installs. What it would have sent stays in the browser's storage,
// under `standIns.attribution`. Like a real one it holds everything back until the player has agreed.
import { choose } from '../choiceSheet';

const SENT_KEY = 'standIns.attribution';
const STATUS_KEY = 'standIns.tracking';

/** The phone's word for the player's answer. */
const status = () => ({ att: localStorage.getItem(STATUS_KEY) ?? 'notDetermined' });

function answer(agreed: boolean) {
  localStorage.setItem(STATUS_KEY, agreed ? 'authorized' : 'denied');
  return status();
}

export const CorvenaAttribution = {
  start: ({ consent }: { consent?: string }) => (consent ? answer(consent === 'yes') : status()),
  /** The iPhone asks the player itself, once; the app of Google Play has asked. */
  async requestTracking({ consent }: { consent?: string }) {
    if (consent) return answer(consent === 'yes');
    if (status().att !== 'notDetermined') return status();
    const text = 'Allow Corvena to track your activity across other companies’ apps and websites?';
    const choice = await choose('stand-in-tracking', 'Tracking', text, {
      allow: 'Allow',
      deny: 'Ask app not to track',
    });
    return choice === 'cancel' ? status() : answer(choice === 'allow');
  },
  track(event: object) {
    if (status().att !== 'authorized') return;
    const sent = JSON.parse(localStorage.getItem(SENT_KEY) ?? '[]');
    localStorage.setItem(SENT_KEY, JSON.stringify([...sent, event]));
  },
  /** `&referrer=` in the shell's address is what the store kept of the link that led to the install. */
  installReferrer: () => ({ status: 'ok', referrer: new URLSearchParams(location.search).get('referrer') ?? '' }),
};
