// What a channel's name means, and who may read and write there. It is asked again at every frame: a name opens nothing
// to somebody who guesses it, and a lost friendship, membership or role ends what it had opened.
import { type Account, isStaffLead } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import type { Reason } from '../../http/reasons';
import { owns } from '../../wallet/items';
import { clanOf } from '../clans/clans';
import { areFriends } from '../friends/friendships';
import { chatReason } from './chatTexts';

export type Channel =
  | { name: string; kind: 'global' | 'influ' }
  | { name: string; kind: 'clan'; clanId: number }
  /** A conversation of two friends. */
  | { name: string; kind: 'dm'; between: readonly [number, number] };

export const clanChannel = (clanId: number): string => `clan-${clanId}`;

export const conversationOf = (accountId: number, friendId: number): string =>
  `dm-${Math.min(accountId, friendId)}-${Math.max(accountId, friendId)}`;

export function channelCalled(name: string): Channel | null {
  if (name === 'global' || name === 'influ') return { name, kind: name };
  const clanId = Number(/^clan-(\d{1,15})$/.exec(name)?.[1]);
  if (clanId) return { name: clanChannel(clanId), kind: 'clan', clanId };
  const [, one, other] = /^dm-(\d{1,15})-(\d{1,15})$/.exec(name) ?? [];
  if (!one) return null;
  const between = [Number(one), Number(other)] as const;
  // Each conversation has one name.
  return conversationOf(...between) === name ? { name, kind: 'dm', between } : null;
}

/** Whom a conversation is with. */
export function friendIn({ between: [one, other] }: Channel & { kind: 'dm' }, accountId: number): number {
  return one === accountId ? other : one;
}

/** Why the account may not read the channel, or null. */
export function closedFor(backEnd: BackEnd, channel: Channel, accountId: number): Reason | null {
  if (channel.kind === 'clan') {
    return clanOf(backEnd, accountId)?.id === channel.clanId ? null : chatReason('chat.noChannel');
  }
  if (channel.kind !== 'dm') return null;
  if (!channel.between.includes(accountId)) return chatReason('chat.noChannel');
  return areFriends(backEnd, ...channel.between) ? null : chatReason('chat.notFriends');
}

export function isInfluencer(backEnd: BackEnd, { id, role }: Account): boolean {
  return role === 'influencer' || owns(backEnd, id, 'tag:influencer');
}

/** Why whoever reads the channel may not write there, or null. */
export function lockedFor(backEnd: BackEnd, channel: Channel, account: Account): Reason | null {
  if (account.nameBlocked) return chatReason('chat.newName');
  const isTheirs = channel.kind !== 'influ' || isInfluencer(backEnd, account) || isStaffLead(account);
  return isTheirs ? null : chatReason('chat.influ');
}
