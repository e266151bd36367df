/** The global chat and the queues: a player who waits calls others, and whoever follows the call waits with them. */
import { isOneOf } from '@/base/fields';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { rachaOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { RACE_MODES } from '../relay/relayRecords';
import { ROOM_SIZES } from '../screens/roomPrefs';
import { cancelSearch, enterQueue, openMp } from './queueEntry';
import { giveUpWatching, releasePlayer } from './releasePlayer';

registerTexts({
  'race.q.busyJoin': '<strong>Fila</strong> · volte ao menu para entrar',
  'race.q.called': '<strong>Chamada enviada</strong> no chat Global',
  'race.q.callFail': '<strong>Chamar no Global</strong> · {text}',
  'race.q.notNow': 'Não foi possível agora.',
  'race.q.chatOff': 'Chat indisponível agora.',
});

export async function callGlobalForQueue(game: Game): Promise<void> {
  const { queue, mp, screens, hud } = game;
  const { mode, size = 0 } = mp.lastQueue ?? {};
  if (queue.isCalling || !queue.mpOpen || !mp.searching || !isOneOf(mode, RACE_MODES)) return;
  queue.isCalling = true;
  await screens.community.warm();
  const answer = await screens.community.inst?.callQueue({ mode, size, n: queue.mpQueueCount });
  queue.isCalling = false;
  if (answer?.ok) showToast(hud, trHtml('race.q.called'));
  else {
    const text = answer ? answer.error || tr('race.q.notNow') : tr('race.q.chatOff');
    showToast(hud, trHtml('race.q.callFail', { text }));
  }
}

/** Into the queue that a card in the chat tells of. One that this game does not have is none. */
export function joinQueue(game: Game, mode: string, size: number): void {
  giveUpWatching(game);
  const { state, online, mp, queue, screens, hud } = game;
  if (!isOneOf(mode, RACE_MODES) || !isOneOf(size, ROOM_SIZES) || (mode === 'racha' && !rachaOn())) return;
  if (state !== 'menu' || online.match) {
    showToast(hud, trHtml('race.q.busyJoin'));
    return;
  }
  if (!releasePlayer(game)) return;
  if (queue.mpOpen && mp.searching) cancelSearch(game);
  if (!openMp(game)) return;
  screens.online.ui.choose(mode, size);
  enterQueue(game, { mode, size });
}
