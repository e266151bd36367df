/** What is on screen has been read, and so have the mentions in it. A friend's lines count as read on every device. */
import { mentionsMe } from '@/social/chat/mentions/mentions';
import type { CommunityUi } from '../CommunityUi';
import { dmSeen } from '../conversations';
import { markMentionsRead } from '../menu/mentionNews';
import type { ChatChannel } from './ChatChannel';
import { markSeen, newestAt, seenAt } from './seenMarks';

export function readChannel(ui: CommunityUi, channel: ChatChannel): void {
  const { player } = ui;
  const { name, key } = player;
  const { peer } = player.dms;
  const { msgs, conn, me } = channel;
  // Nothing can have been read before the channel has told what there is.
  if (!me) return;
  const mark = seenAt(key, conn.ch);
  channel.unread = 0;
  markSeen(key, conn.ch, newestAt(msgs));
  const news = msgs.filter(({ at }) => at > mark);
  if (news.some(({ mn = [] }) => mentionsMe(mn, name))) markMentionsRead(ui);
  const isFromFriend = peer?.ch === conn.ch && (peer.u > 0 || news.some(({ n }) => !player.isMe(n)));
  if (isFromFriend) void dmSeen(ui, peer);
}
