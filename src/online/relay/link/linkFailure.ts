/** The end of all online play with an error, whatever the player was doing there. Of a private race its lobby is left. */
import { registerTexts, tr } from '@/shell/text/texts';
import type { MpClient } from '../MpClient';
import { clearRankedLive } from '../ranked/rankedDropRecords';
import { resetSpectators, stopWatching } from '../spectators';
import { retryLater } from './freeRejoin';

registerTexts({
  'online.err.caiu': 'A conexão com o servidor caiu.',
  'online.err.fora': 'Servidor do multiplayer fora do ar. Tente de novo em instantes.',
  'online.err.cheio': 'Tem gente demais online agora. Feche outras abas do jogo ou tente de novo em instantes.',
});

const TEXTS = { dropped: 'online.err.caiu', down: 'online.err.fora', crowded: 'online.err.cheio' } as const;

/** During a rejoin, only the attempt has failed. */
export function fail(mp: MpClient, why: keyof typeof TEXTS): void {
  if (mp.rejoin) {
    retryLater(mp);
    return;
  }
  clearTimeout(mp.createTimer);
  if (mp.match?.rk) clearRankedLive();
  const wasOnlyAsking = mp.watching && !mp.match;
  stopWatching(mp);
  mp.searching = false;
  if (!mp.match) mp.proom = null;
  mp.match = null;
  resetSpectators(mp);
  const text = tr(TEXTS[why]);
  if (wasOnlyAsking) mp.events.onWatchEnd?.(text, true);
  else mp.events.onError?.(text);
}
