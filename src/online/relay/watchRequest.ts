/** The way into a friend's race for somebody who only wants to see it. */
import { registerTexts, tr } from '@/shell/text/texts';
import { send } from './clientMessages';
import { connect } from './link/connection';
import type { MpClient } from './MpClient';
import { dropOtherPlay } from './requests';
import { stopWatching } from './spectators';

registerTexts({ 'online.err.watch': 'Não deu para assistir agora. Tente de novo em instantes.' });

const ANSWER_TIMEOUT_MS = 10_000;

/** `relay` is the one on which the friend races. */
export function watchFriend(mp: MpClient, relay: string, who: string, token: string | null): void {
  dropOtherPlay(mp);
  mp.searching = mp.watching = true;
  mp.searchSince = Date.now();
  mp.match = mp.lastQueue = null;
  mp.watchTimer = setTimeout(giveUp, ANSWER_TIMEOUT_MS, mp);
  connect(mp, `?w=${encodeURIComponent(relay)}`, () => {
    if (mp.watching) send(mp, { t: 'watch', who, token });
  });
}

function giveUp(mp: MpClient): void {
  if (mp.match) return;
  mp.searching = false;
  stopWatching(mp);
  mp.events.onWatchEnd?.(tr('online.err.watch'), true);
}
