/** What is on screen has been read, and so have the mentions in it. */
import { mentionsMe } from '@/social/chat/mentions/mentions';
import type { CommunityUi } from '../CommunityUi';
import { markMentionsRead } from '../menu/mentionNews';
import type { ChatChannel } from './ChatChannel';
import { markSeen, newestAt, seenAt } from './seenMarks';

export function readChannel(ui: CommunityUi, channel: ChatChannel): void {
  const { name } = ui.player;
  const { msgs, conn, me } = channel;
  // Nothing can have been read before the channel has told what there is.
  if (!me) return;
  const mark = seenAt(name, conn.ch);
  channel.unread = 0;
  markSeen(name, conn.ch, newestAt(msgs));
  if (msgs.some(({ at, mn = [] }) => at > mark && mentionsMe(mn, name))) markMentionsRead(ui);
}
