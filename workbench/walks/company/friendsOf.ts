// The friends of a player who walks the screens.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import { makeFriends } from '../../../server/social/friends/friendships';
import type { TestPlayer } from '../../../server/testing/TestServer';

/** All pictures of a sheet are taken on one back end, where a name can be registered only once. */
const met = new Map<string, TestPlayer>();

/** Whoever bears these names is a friend of the player from now on. */
export async function friendsOf({ page }: Player, { backEnd }: Studio, names: readonly string[]) {
  const me = await page.evaluate(() => window.game.account.user?.name ?? '');
  const [id] = backEnd.backEnd.store.column<number>`SELECT id FROM accounts WHERE name = ${me}`;
  const friends: TestPlayer[] = [];
  for (const name of names) {
    const friend = met.get(name) ?? (await backEnd.signUp(name));
    met.set(name, friend);
    makeFriends(backEnd.backEnd, id, friend.id);
    friends.push(friend);
  }
  return friends;
}
