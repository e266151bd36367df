/** Ties the radio to the match. It is downloaded for the first match, or when the menu has been quiet for a while. */
import type { Game } from '@/core/Game';
import { sendRadio } from '@/online/relay/clientMessages';
import { queueIdleTask } from '@/shell/idleTasks';
import type { RadioMsg } from './radioRecords';

const WARM_AFTER_MS = 9000;

export function bindRadio({ mp, screens, settings }: Game): void {
  mp.radioEar = settings.radioHear;
  queueIdleTask(WARM_AFTER_MS, () => screens.radio.warm(), 'metered');
}

/** After a match has begun or ended, and when the player no longer wants to talk, or does again. */
export function syncRadio({ online, screens: { radio } }: Game): void {
  if (online.match || radio.ready) radio.ui.sync(online.match);
}

export function hearRadio({ screens }: Game, msg: RadioMsg): void {
  screens.radio.ui.receive(msg);
}

/** The player wants to hear the radio, or not: the relay then need not send it. */
export function applyRadioHearing({ mp, screens, settings }: Game): void {
  mp.radioEar = settings.radioHear;
  sendRadio(mp, { a: 'ear', on: settings.radioHear });
  screens.radio.ui.refreshMutes();
}
