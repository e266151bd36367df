/** Ties the room chat to the match. Its screen is downloaded for the first match of a player who wants it. */
import type { Game } from '@/core/Game';
import type { ChatEvent } from '@/online/relay/relayRecords';
import { queueIdleTask } from '@/shell/idleTasks';

const WARM_AFTER_MS = 9500;

export function bindRoomChat({ screens }: Game): void {
  queueIdleTask(WARM_AFTER_MS, () => screens.roomChat.warm(), 'metered');
  queueIdleTask(WARM_AFTER_MS, () => screens.pauseRoom.preload(), 'metered');
}

/** After a match has begun or ended, and when the player switches the chat on or off. */
export function syncRoomChat({ online, settings, screens: { roomChat } }: Game): void {
  const match = settings.roomChat ? online.match : null;
  if (match || roomChat.ready) roomChat.ui.sync(match);
}

/** The relay's word about the chat, which a player who has switched it off does not hear. */
export function hearChat({ settings, screens, live }: Game, event: ChatEvent): void {
  if (settings.roomChat) screens.roomChat.ui.receive(event);
  // Staff see in their tray what the room asks for.
  if (event.a === 'msg') void live.ui.onChat(event.n, event.x);
}
