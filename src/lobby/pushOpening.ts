/** The part of push that is always on the page: where a tapped notification leads, and when the rest is fetched. */
import { track } from '@/account/api/telemetry';
import type { PushTarget } from '@/account/push/pushTopics';
import { closeDialogs } from '@/base/dom/dialogs';
import { asRecord, isOneOf, keysOf } from '@/base/fields';
import { awaitLobby } from '@/core/awaitLobby';
import { engagement } from '@/core/engagement';
import type { Game } from '@/core/Game';
import { openContainersFromLink } from '@/economy/trunk/containersEntry';
import { showScreen } from '@/hud/Hud';
import { canFoldSearch } from '@/online/queue/bar/minimisedQueue';
import { onLangChange } from '@/shell/text/texts';

const TARGET_PARAMETER = 'n';

const openMail = ({ screens }: Game): unknown => screens.mail.ui.open();

/** In the menu. The containers wait for it by themselves. */
const OPENINGS: Readonly<Record<Exclude<PushTarget, 'cx'>, (game: Game) => unknown>> = {
  rank: ({ screens }) => screens.ranking.ui.open(),
  daily: ({ hud }) => showScreen(hud, 'modes'),
  reward: ({ screens }) => screens.pass.ui.open(),
  mail: openMail,
  bonus: openMail,
  chat: ({ screens }) => screens.community.ui.open('global'),
  dm: ({ screens }) => screens.community.ui.open('dm'),
};

/** These take the place of the screen. The others lie over it. */
const SCREENS: readonly string[] = ['rank', 'daily', 'reward'] satisfies PushTarget[];

const AWAITED = ['match', 'hall', 'lobby'] as const;

/** A notification may have opened the page, and then comes long before the lobby. */
async function pushOpen(game: Game, address: string): Promise<void> {
  const target = new URLSearchParams(address.split(/[?#]/)[1]).get(TARGET_PARAMETER);
  if (!target) return;
  track(game.account, 'pushOpen');
  const page = new URL(location.href);
  page.searchParams.delete(TARGET_PARAMETER);
  history.replaceState(history.state, '', page);
  if (target === 'cx') void openContainersFromLink(game);
  else if (isOneOf(target, keysOf(OPENINGS)) && (window.__corvenaBootDone || (await awaitLobby(game)))) {
    openPlace(game, target);
  }
}

/** Never takes the player out of a race, nor out of a room that waits for the next one. */
function openPlace(game: Game, target: keyof typeof OPENINGS): void {
  const isAwaited = isOneOf(engagement(game), AWAITED);
  if (game.state !== 'menu' || (isAwaited && SCREENS.includes(target))) return;
  // A search for a duel runs in a dialog: it goes on in the bar, not unseen.
  if (game.queue.mpOpen && canFoldSearch(game)) showScreen(game.hud, 'menu');
  // It would open beneath what the player was looking at.
  if (!isAwaited) closeDialogs();
  OPENINGS[target](game);
}

export function bindPush(game: Game): void {
  navigator.serviceWorker?.addEventListener('message', ({ data }) => {
    const { type, url } = asRecord(data);
    if (type === 'push-open' && typeof url === 'string') void pushOpen(game, url);
  });
  // The notifications come in the language that the server was told.
  onLangChange(() => syncPush(game));
  void pushOpen(game, location.search);
}

/** Tells the server whose browser this is. */
export function syncPush({ account }: Game): void {
  if (account.loggedIn)
    import('@/account/push/webPush').then(({ resyncWebPush }) => resyncWebPush(account)).catch(() => {});
}

/** At the end of a solo run. */
export function offerPush({ account, screens }: Game, newRecord: boolean): void {
  screens.pushOffer.inst?.hide();
  if (newRecord && account.loggedIn) void screens.pushOffer.ui.offer();
}
