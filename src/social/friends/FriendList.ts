/**
 * The signed-in player's friends, as the server last told them. The dialog, the lobby's strip, the dots on its openers
 * and the name tags over friends' cars all follow this one list, which never outlives the session that it belongs to.
 */
import { type FriendAct, type FriendsView, friendAct, friends } from '@/account/api/company/social';
import type { Game } from '@/core/Game';

export class FriendList {
  /** Null until the server has answered, and for guests. */
  view: FriendsView | null = null;
  /** The session that the list belongs to. */
  owner: string | null = null;
}

/** After every change of the account: the next player on this page must not see the last one's friends. */
export function followFriends(game: Game): void {
  const { account, social, screens } = game;
  const owner = account.user ? account.token : null;
  if (owner === social.owner) return;
  social.owner = owner;
  showFriends(game, null);
  screens.friends.inst?.forgetTyping();
  screens.profile.inst?.reopen();
  if (owner) void refreshFriends(game);
}

/** Asks the server anew. Answers the text to show when it has no list to give. */
export async function refreshFriends(game: Game): Promise<string | null> {
  const { owner } = game.social;
  if (!owner) return null;
  const answer = await friends(game.account);
  if (game.social.owner !== owner) return null;
  if (typeof answer === 'string') return answer;
  showFriends(game, answer);
  return null;
}

/** Asks, answers, or parts. Null when another player has signed in meanwhile. */
export async function actOnFriend(game: Game, act: FriendAct, name: string) {
  const { owner } = game.social;
  const { view, text } = await friendAct(game.account, act, name);
  if (game.social.owner !== owner) return null;
  if (view) showFriends(game, view);
  return { done: view !== null, text };
}

/** Whether the list can have changed by itself: somebody with neither friends nor requests is told by a push. */
export function wantsHeartbeat({ view }: FriendList): boolean {
  return !view || view.friends.length + view.incoming.length + view.outgoing.length > 0;
}

function showFriends(game: Game, view: FriendsView | null): void {
  const { remotes, screens, social } = game;
  social.view = view;
  remotes.friends = new Set(view?.friends.map(({ name }) => name.toLowerCase()));
  document.documentElement.classList.toggle('has-friend-asks', Boolean(view?.incoming.length));
  // A guest has no use for the strip.
  if (view || screens.lobbyHome.ready) void screens.lobbyHome.ui.paint();
  screens.friends.inst?.paint();
}
