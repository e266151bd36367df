// Conversations of two friends: the list of them, and how far each player has read.
import type { DmEntry } from '@/social/chat/chatRecords';
import { accountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { whereabouts } from '../../online/whereabouts';
import { strangersTo } from '../blocks';
import { friendIds } from '../friends/friendships';
import { conversationOf } from './channels';
import { latestLines } from './lines/chatLines';
import { inShort } from './lines/chatMessages';

/**
 * Friends without those with whom there is a block. The list and the count both start from here,
 * so they cannot disagree about who belongs.
 */
function openFriends(backEnd: BackEnd, accountId: number): number[] {
  const strangers = strangersTo(backEnd, accountId);
  return friendIds(backEnd, accountId).filter((id) => !strangers.has(id));
}

/** What the friend has written since the player last read. */
function unreadFrom({ store }: BackEnd, accountId: number, friendId: number): number {
  const channel = conversationOf(accountId, friendId);
  // Only the friend's own lines count, and no deleted ones. With the mark at 40 and lines of the
  // friend at 38, 41 and 45 the result is 2; without a mark the limit is 0 and all of them are
  // new.
  return store.count`
    SELECT COUNT(*) FROM chat_messages WHERE channel = ${channel} AND account_id = ${friendId} AND NOT deleted
    AND seq > COALESCE((SELECT seq FROM chat_marks WHERE account_id = ${accountId} AND channel = ${channel}), 0)`;
}

/** How many conversations have something new. */
export function unreadConversations(backEnd: BackEnd, accountId: number): number {
  // Nine new lines of one friend make one conversation. It costs a query for each friend.
  return openFriends(backEnd, accountId).filter((id) => unreadFrom(backEnd, accountId, id) > 0).length;
}

/** All friends of the player, the latest talk first. */
export function conversationsOf(backEnd: BackEnd, accountId: number): DmEntry[] {
  const list = openFriends(backEnd, accountId).map((id): DmEntry => {
    const friend = accountById(backEnd, id);
    const ch = conversationOf(accountId, id);
    // Stays undefined if nothing was said, and also if all lines are deleted or too old for
    // `latestLines`.
    const [last] = latestLines(backEnd, ch, 1);
    const said = last
      ? { at: last.at, me: last.accountId === accountId, ...inShort(last) }
      : { at: 0, me: false, x: '' };
    const { st } = whereabouts(backEnd, friend, accountId);
    return { name: friend.name, ch, u: unreadFrom(backEnd, accountId, id), ...said, st };
  });
  // Friends with nothing to show have time 0 and sink to the end, where their names decide the
  // order.
  return list.sort((a, b) => b.at - a.at || a.name.localeCompare(b.name, 'pt-BR'));
}

export function markRead({ store }: BackEnd, accountId: number, friendId: number): void {
  const channel = conversationOf(accountId, friendId);
  // The highest line of the channel, whoever wrote it, so what the friend wrote before this moment
  // is covered.
  const seq = store.count`SELECT MAX(seq) FROM chat_messages WHERE channel = ${channel}`;
  store.run`INSERT OR REPLACE INTO chat_marks VALUES (${accountId}, ${channel}, ${seq})`;
}
