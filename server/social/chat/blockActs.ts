// Blocking by name, from a socket or a request.
import { type Account, accountByName } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import type { Reason } from '../../http/reasons';
import { block, unblock } from '../blocks';
import { conversationOf } from './channels';
import { chatReason } from './chatTexts';

/** Answers why it cannot be done, or null. What a block closes is closed at once. */
export function blockByName(backEnd: BackEnd, account: Account, name: string, act: 'block' | 'unblock'): Reason | null {
  const other = accountByName(backEnd, name);
  if (!other) return chatReason('chat.unknown');
  if (other.id === account.id) return chatReason('chat.self');
  if (act === 'unblock') unblock(backEnd, account.id, other.id);
  else if (!block(backEnd, account.id, other.id)) return chatReason('chat.blocksFull');
  backEnd.store.afterCommit(() => {
    backEnd.chat.review(conversationOf(account.id, other.id));
    backEnd.relay.reviewViewers(account.id, other.id);
  });
  return null;
}
