// Who the player of a walk is, and the others whom they meet.
import type { Player } from '../../scripts/browser/player';
import type { Studio } from '../../scripts/browser/studio';
import { makeFriends } from '../../server/social/friends/friendships';
import type { TestPlayer } from '../../server/testing/TestServer';

/** All pictures of a sheet are taken on one back end, where a name can be registered only once. */
const met = new Map<string, TestPlayer>();

/** Whoever bears this name. They register when they are met for the first time. */
export async function meet({ backEnd }: Studio, name: string): Promise<TestPlayer> {
  const known = met.get(name) ?? (await backEnd.signUp(name));
  met.set(name, known);
  return known;
}

/** Empty for a guest. */
export const nameOf = ({ page }: Player) => page.evaluate(() => window.game.account.user?.name ?? '');

/** Sends requests as the player would. */
export async function sessionOf({ page }: Player, { backEnd }: Studio) {
  return backEnd.withToken(await page.evaluate(() => window.game.account.token ?? ''));
}

/** Whoever bears these names is a friend of the player from now on. */
export async function friendsOf(player: Player, studio: Studio, names: readonly string[]): Promise<TestPlayer[]> {
  const { backEnd } = studio;
  const id = backEnd.idOf(await nameOf(player));
  const friends: TestPlayer[] = [];
  for (const name of names) friends.push(await meet(studio, name));
  for (const friend of friends) makeFriends(backEnd.backEnd, id, friend.id);
  return friends;
}
