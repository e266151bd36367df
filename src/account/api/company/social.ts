/** Players meeting players. */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf, ReplyOf } from '@/account/accountUser';
import { lacksRoute, NO_SUCH_ROUTE } from '@/account/client/missingRoute';
import { call } from '@/account/client/serverCall';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'conta.profilesSoon': 'Perfis chegam na próxima atualização do servidor.',
  'conta.friendsSoon': 'Amigos chegam na próxima atualização do servidor. Volte daqui a pouco!',
  'conta.friendsSoon2': 'Amigos chegam na próxima atualização do servidor.',
});

/** A player's friends with what each is doing, and the requests that wait: for this player, and for the others. */
export type FriendsView = Pick<ReplyOf<'GET /api/friends'>, 'friends' | 'incoming' | 'outgoing'>;
export type FriendEntry = FriendsView['friends'][number];
export type FriendAct = BodyOf<'POST /api/friends'>['act'];

/** Answers the text to show when there is no list. */
export async function friends(account: AccountClient): Promise<FriendsView | string> {
  const reply = await call(account, 'GET /api/friends');
  if (reply.ok) return reply;
  return reply.status === NO_SUCH_ROUTE ? tr('conta.friendsSoon') : reply.error || tr('srv.err');
}

/** Without a view it was refused. The text may be empty. */
export async function friendAct(account: AccountClient, act: FriendAct, name: string) {
  const reply = await call(account, 'POST /api/friends', { act, name });
  if (reply.ok) return { view: reply as FriendsView, text: 'msg' in reply ? String(reply.msg) : '' };
  const text = reply.status === NO_SUCH_ROUTE ? tr('conta.friendsSoon2') : reply.error;
  return { view: null, text };
}

export type ProfileReply = ReplyOf<'GET /api/profile'>;

/** Anybody's public profile. */
export async function profile(account: AccountClient, name: string) {
  const reply = await call(account, 'GET /api/profile', { name });
  if (lacksRoute(reply)) return { ...reply, error: tr('conta.profilesSoon') };
  return reply;
}

/** Once a day for each profile. A further one is no failure, and comes back marked as a repeat. */
export function likeProfile(account: AccountClient, name: string) {
  return call(account, 'POST /api/profile/like', { name });
}

/** What players did lately, and who leads the boards; null when there is no telling. */
export async function feed(account: AccountClient): Promise<ReplyOf<'GET /api/feed'> | null> {
  const reply = await call(account, 'GET /api/feed');
  return reply.ok ? reply : null;
}

/** To the game's staff. Guests may report too. The mode "perfil" is for somebody whom the player has not just met. */
export function report(account: AccountClient, { target, reason, mode }: BodyOf<'POST /api/report'>) {
  return call(account, 'POST /api/report', { target, reason, mode });
}

/** Answers the car that the profile holds now, or null when it did not take this one. */
export async function saveProfileCar(account: AccountClient, car: BodyOf<'POST /api/profile/car'>) {
  const reply = await call(account, 'POST /api/profile/car', car);
  return reply.ok ? reply : null;
}
