/** A player who waits in a queue calls others through the global chat. */
import { isOneOf } from '@/base/fields';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { RACE_MODES } from '../relay/relayRecords';

// Sends one call to the global chat for the search that is running, and tells the player by toast
// whether it went out or why not.
registerTexts({
  'race.q.called': '<strong>Chamada enviada</strong> no chat Global',
  'race.q.callFail': '<strong>Chamar no Global</strong> · {text}',
  'race.q.notNow': 'Não foi possível agora.',
  'race.q.chatOff': 'Chat indisponível agora.',
});

export async function callGlobalForQueue(game: Game): Promise<void> {
  const { queue, mp, screens, hud } = game;
  const { mode, size = 0 } = mp.lastQueue ?? {};
  // Without a last queue the mode is undefined and fails the check against the race modes, so a
  // free roam calls nobody.
  if (queue.isCalling || !queue.mpOpen || !mp.searching || !isOneOf(mode, RACE_MODES)) return;
  // Set before the first await, so that a second tap during the wait does nothing.
  queue.isCalling = true;
  await screens.community.warm();
  const answer = await screens.community.inst?.callQueue({ mode, size, n: queue.mpQueueCount });
  queue.isCalling = false;
  if (answer?.ok) showToast(hud, trHtml('race.q.called'));
  else {
    // No answer at all means that there is no chat; an answer with an empty error gets the general
    // text.
    const text = answer ? answer.error || tr('race.q.notNow') : tr('race.q.chatOff');
    showToast(hud, trHtml('race.q.callFail', { text }));
  }
}
