/** What is on screen has been read, and so have the mentions in it. */
import { mentionsMe } from '../../chat/mentions';
import type { CommunityUi } from '../CommunityUi';
import { markMentionsRead } from '../menu/mentionNews';
import type { ChatChannel } from './ChatChannel';
import { markSeen, seenAt } from './seenMarks';

export function readChannel(ui: CommunityUi, channel: ChatChannel): void {
  const { name } = ui.player;
  const { msgs, conn } = channel;
  const mark = seenAt(name, conn.ch);
  channel.unread = 0;
  markSeen(name, conn.ch, msgs.at(-1)?.at ?? 0);
  if (msgs.some(({ at, mn = [] }) => at > mark && mentionsMe(mn, name))) markMentionsRead(ui);
}
