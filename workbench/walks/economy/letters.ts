// The mailbox, gifts between friends, and the ways to earn. All of these need an account.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { DAY_MS } from '../../../server/time/calendar';
import { nameOf, sessionOf } from '../../people/company';

/**
 * Puts a signed-in player into a small history of friendship, gifts and letters, then shows one
 * screen of it. Each walk runs `receive` once, which works through the API and the server's clock
 * and at last lets the page fetch its mail. After that `walk` presses its way through the lobby,
 * whereas `gift` opens the gift screen directly with chosen options. The longer walks add a wait
 * for the element that proves their screen has arrived.
 */
const FRIEND = 'Bia Noturna';
const ITEM = 'paint:matte';

/** A friend of old, who has sent a gift; and letters of all kinds. */
async function receive(player: Player, studio: Studio): Promise<void> {
  const { backEnd } = studio;
  const name = await nameOf(player);
  const me = await sessionOf(player, studio);
  // `receive` runs again for each picture, perhaps on the same back end, where a name can be
  // registered only once. The random ending keeps the names apart.
  const friend = await backEnd.signUp(`${FRIEND} ${backEnd.backEnd.random.hex(2)}`);
  await friend.ok('POST /api/friends', { act: 'add', name });
  // The request comes from the friend, so it is the player's session that has to accept it.
  await me.ok('POST /api/friends', { act: 'accept', name: friend.name });
  // The clock moves between the friendship and the gifts, so the two are friends for three days
  // when the first gift is sent.
  backEnd.advance(3 * DAY_MS);
  backEnd.give(friend.name, { gems: 900 });
  backEnd.give(name, { gems: 900 });
  await me.ok('POST /api/gift', { act: 'send', to: friend.name, item: 'paint:chrome', msg: 'Pela corrida de ontem!' });
  // This letter goes out before the friend's gift below. The walk `gift` opens the first row of
  // the list, `letter` and `revealed` the second, so the order of the two has to stay.
  await backEnd.admin('mail', name, 'Valeu!', 'Pelo relato do túnel.', 'gems=30', `item=${ITEM}`, 'vip=3');
  await friend.ok('POST /api/gift', { act: 'send', to: name, item: 'paint:chrome', msg: 'Feliz aniversário, piloto!' });
  // The letters were made behind the page's back, so it is told to load them.
  await player.page.evaluate(() => window.game.screens.mail.ui.refresh());
}

const walk =
  (...presses: string[]) =>
  async (player: Player, studio: Studio) => {
    await receive(player, studio);
    await player.press(...presses);
    await player.page.waitForTimeout(400);
  };

const gift = (options: object) => async (player: Player, studio: Studio) => {
  await receive(player, studio);
  // The function runs in the browser and cannot see variables of this module, so the options are
  // passed as an argument.
  await player.page.evaluate((options) => window.game.screens.gifts.ui.open(options), options);
};

export default {
  lobby: walk(),
  list: walk('#btn-mail'),
  letter: walk('#btn-mail', '.ml-letter:nth-child(2) > .row'),
  gift: walk('#btn-mail', '.ml-letter:nth-child(1) > .row'),
  // Claiming starts a reveal; the picture waits until the stage is marked as shown.
  async revealed(player, studio) {
    await walk('#btn-mail', '.ml-letter:nth-child(2) > .row', '[data-ml="claim"]')(player, studio);
    await player.page.waitForSelector('.st3-stage.shown');
  },
  friends: walk('#btn-friends'),
  async profile(player, studio) {
    await walk('#btn-friends', '#fr-list [data-profile]')(player, studio);
    await player.page.waitForSelector('[data-pf="gift"]');
  },
  giftFriend: gift({}),
  giftItem: gift({ to: FRIEND }),
  giftMessage: gift({ to: FRIEND, item: ITEM }),
  async giftHistory(player, studio) {
    await gift({})(player, studio);
    await player.press('#gf-tab-history');
  },
  async shop(player, studio) {
    await receive(player, studio);
    await player.press('#btn-shop');
    await player.page.waitForSelector('#shop-list [data-item]');
    await player.page.evaluate((item) => window.game.screens.shop.ui.open(item), ITEM);
  },
  earnGold: walk('#menu-wallet .w-gold'),
  earnGems: walk('#menu-wallet .w-gold', '#earn-tab-gems'),
} satisfies Walks;
