// The apps' plugin for the phone's own notices. They outlive a reload, and `corvenaShell.deliverNotices()` brings those
// that are pending at once, for whoever will not wait.
import { choose } from '../choiceSheet';
import { tell } from './pluginEvents';

interface Notice {
  id: number;
  title: string;
  body: string;
  /**
   * In milliseconds since the epoch, since `watchNotices` compares it with `Date.now()`.
   */
  at: number;
  /**
   * Comes back with the `tapped` event after a passage through JSON, so only what JSON can hold
   * survives.
   */
  extra: object;
}

const CHECK_MS = 1000;
const PERMISSION_KEY = 'standIns.noticePermission';
const listKey = (list: 'pending' | 'delivered') => `standIns.notices.${list}`;

/**
 * A list that was never stored reads as empty. Each call parses a fresh copy, so a change to the
 * result counts only once `keep` has written it.
 */
const held = (list: 'pending' | 'delivered'): Notice[] => JSON.parse(localStorage.getItem(listKey(list)) ?? '[]');
const keep = (list: 'pending' | 'delivered', notices: Notice[]) =>
  localStorage.setItem(listKey(list), JSON.stringify(notices));
const without = (list: 'pending' | 'delivered', ids: number[]) => held(list).filter(({ id }) => !ids.includes(id));

/**
 * Moves the notices from one list to the other before it shows them, so the next check no longer
 * finds them pending. An id that was delivered before is replaced: with 1 and 2 delivered, a new 1
 * leaves 2, 1.
 */
function deliver(notices: Notice[]): void {
  const ids = notices.map(({ id }) => id);
  keep('pending', without('pending', ids));
  keep('delivered', [...without('delivered', ids), ...notices]);
  notices.forEach(showBanner);
}

function showBanner({ id, title, body, extra }: Notice): void {
  const banner = Object.assign(document.createElement('button'), {
    className: 'stand-in-notice',
    textContent: `${title}: ${body}`,
    translate: false,
  });
  banner.style.cssText =
    'all:revert;position:fixed;inset:8px 8px auto;z-index:999;padding:14px;border-radius:12px;background:#fff;color:#111;font:15px system-ui';
  banner.onclick = () => {
    banner.remove();
    // A tap takes the notice off the delivered list first, so a listener that asks `getDelivered`
    // no longer finds it.
    keep('delivered', without('delivered', [id]));
    tell('LocalNotifications', 'tapped', { id, extra });
  };
  document.body.append(banner);
}

export function deliverNotices(): void {
  deliver(held('pending'));
}

/** Brings each notice at its time, for as long as the page stands. */
export function watchNotices(): void {
  // A notice comes up to about a second after its time. One that fell due while no page was open
  // is still pending in storage, and comes with the first check after loading.
  setInterval(() => deliver(held('pending').filter(({ at }) => at <= Date.now())), CHECK_MS);
}

const permission = () => ({ display: localStorage.getItem(PERMISSION_KEY) ?? 'prompt' });

export const LocalNotifications = {
  checkPermission: permission,
  async requestPermission() {
    if (permission().display === 'prompt') {
      const text = 'May Corvena send notifications?';
      const answer = await choose('stand-in-notices', 'Notifications', text, { allow: 'Allow', deny: "Don't allow" });
      // A dismissed sheet stores nothing, so the state stays `prompt` and the next request asks
      // again. Either real answer is final here, as the sheet opens only for `prompt`.
      if (answer !== 'cancel') localStorage.setItem(PERMISSION_KEY, answer === 'allow' ? 'granted' : 'denied');
    }
    return permission();
  },
  createChannel: () => ({}),
  schedule({ notifications }: { notifications: Notice[] }) {
    const ids = notifications.map(({ id }) => id);
    // Scheduling an id that is already pending replaces the earlier notice instead of adding a
    // second.
    keep('pending', [...without('pending', ids), ...notifications]);
  },
  getPending: () => ({ notifications: held('pending') }),
  getDelivered: () => ({ notifications: held('delivered') }),
  cancel: ({ ids }: { ids: number[] }) => keep('pending', without('pending', ids)),
  removeDelivered: ({ ids }: { ids: number[] }) => keep('delivered', without('delivered', ids)),
};
