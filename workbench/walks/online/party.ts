// The party's screen, from a player alone to a full party, and a friend's question over it. They need `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { TestMember } from '../../../server/testing/TestMember';
import { friendsOf, nameOf } from '../../people/company';

const NAMES = ['Beto', 'Caio Longo Nome', 'WWWWWWWWWWWWWWWW', 'Duda Rocha'];

/**
 * All four of `NAMES` become friends, however few will join later. The list of friends to call has
 * to be filled before the walk goes on. Used as it is, this is the `none` walk: the screen is
 * open, but there is no party.
 */
async function meet(player: Player, studio: Studio) {
  const friends = await friendsOf(player, studio, NAMES);
  await player.page.evaluate(() => window.game.screens.party.ui.open());
  await player.page.waitForSelector('#pt-calls li');
  return friends;
}

/** The player leads a party of so many. */
const party = (size: number) => async (player: Player, studio: Studio) => {
  const { page } = player;
  const friends = await meet(player, studio);
  await player.press('#pt-main');
  // The code is read only once the page knows that it is in a party, because the friends join with
  // it.
  await page.waitForFunction(() => window.game.party.inParty);
  const code = await page.evaluate(() => window.game.party.code);
  // The player takes one of the places: a size of 4 brings in the first three friends, and a size
  // of 1 none.
  for (const friend of friends.slice(0, size - 1)) {
    new TestMember(studio.backEnd, friend).send({ t: 'join', code }, { t: 'ready', on: true });
  }
  // `online` counts the player as well, so it is compared with the full `size` and not with the
  // number of friends.
  await page.waitForFunction((count) => window.game.party.online.length === count, size);
  // Debian's WebKit knows no calls.
  await page.waitForFunction(() => !('RTCPeerConnection' in window) || window.game.voice.party.inst?.live);
  await page.waitForTimeout(300);
  return friends;
};

export default {
  none: meet,
  alone: party(1),
  full: party(4),
  async asked(player, studio) {
    // A party of three uses up `friends[0]` and `friends[1]`. The one who asks has to be outside
    // it, and `friends[3]` is.
    const friends = await party(3)(player, studio);
    const to = await nameOf(player);
    await friends[3].ok('POST /api/party/ask', { to });
    await player.page.waitForSelector('.pt-invite:not(.hidden)');
  },
} satisfies Walks;
