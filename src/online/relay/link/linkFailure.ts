/** The end of all online play with an error, whatever the player was doing there. */
import { registerTexts, tr } from '@/shell/text/texts';
import type { MpClient } from '../MpClient';
import { clearRankedLive } from '../ranked/rankedDropRecords';
import { resetSpectators, stopWatching } from '../spectators';
import { retryLater } from './freeRejoin';

registerTexts({
  'online.err.caiu': 'A conexão com o servidor caiu.',
  'online.err.fora': 'Servidor do multiplayer fora do ar. Tente de novo em instantes.',
});

/** During a rejoin, only the attempt has failed. */
export function fail(mp: MpClient, hadOpened: boolean): void {
  if (mp.rejoin) {
    retryLater(mp);
    return;
  }
  clearTimeout(mp.createTimer);
  if (mp.match?.rk) clearRankedLive();
  const wasOnlyAsking = mp.watching && !mp.match;
  stopWatching(mp);
  mp.searching = false;
  mp.match = mp.proom = null;
  resetSpectators(mp);
  const text = tr(hadOpened ? 'online.err.caiu' : 'online.err.fora');
  if (wasOnlyAsking) mp.events.onWatchEnd(text, true);
  else mp.events.onError(text);
}
