// The friends of a signed-in player, in the lobby and in their dialog, and the tour of a new player's lobby. They need
// `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { TestClient } from '../../../server/testing/TestRelay';
import { friendsOf, meet, nameOf } from '../../people/company';

/**
 * Sets up friends on the back end and shows them in the lobby or in their dialog, and opens the
 * lobby's tour at a given step. `befriend` spreads some of these players over the game, ties the
 * first `count` of them to the player and refreshes the page's list; `lobby` stops there, and
 * `dialog` adds requests and opens the dialog. The order matters, because the first three names
 * get a place in the game.
 */
const NAMES = [
  ...['Bia Torres', 'Tonho 011', 'Caio', 'Duda Rocha', 'Nando GT', 'WWWWWWWWWWWWWWWW', 'Lia', 'Rafa 47', 'Íris'],
  ...['João Pedro', 'Mel', 'Kaká Turbo', 'zeca_99', 'Vó Nilda', 'Ulisses'],
];

/** All pictures of a sheet are taken on one back end. */
const spread = new WeakSet<Studio>();

/** The first is in a race, the second in free roam, the third in a private room, and the rest have the game open. */
async function spreadOut(studio: Studio): Promise<void> {
  if (spread.has(studio)) return;
  spread.add(studio);
  // The request is spread last, so it wins over the defaults: the duel changes mode and size, and
  // the private room keeps 'free' and 8.
  const enter = async (name: string, request: object) => {
    const { token } = await meet(studio, name);
    await new TestClient(studio.backEnd).send({ t: 'queue', mode: 'free', size: 8, token, ...request });
  };
  const duel = { mode: 'racha', size: 2 } as const;
  const [racer, roamer, host] = NAMES;
  await enter(racer, duel);
  // A duel has two places. The second is taken by an entry without an account, whose null token
  // replaces the racer's, so the race is full without using another of the names.
  await enter(racer, { ...duel, token: null });
  await enter(roamer, {});
  await enter(host, { priv: { act: 'create', pw: 'noite47' } });
}

async function befriend(player: Player, studio: Studio, count: number): Promise<void> {
  const { page } = player;
  await spreadOut(studio);
  // With a count of 0 the slice is empty, which gives the lobby and dialog of a player without
  // friends.
  await friendsOf(player, studio, NAMES.slice(0, count));
  await page.evaluate(async () => {
    const { refreshFriends } = await import(`${location.origin}/src/social/friends/FriendList.ts`);
    // The friendships were made behind the page's back, so it has to fetch its list again before
    // the heading is waited for.
    await refreshFriends(window.game);
  });
  await page.waitForSelector('#lf-head');
}

const lobby = (count: number) => (player: Player, studio: Studio) => befriend(player, studio, count);

const dialog = (count: number) => async (player: Player, studio: Studio) => {
  await befriend(player, studio, count);
  const me = await nameOf(player);
  // A dialog without friends gets no requests either, so it is shown wholly empty.
  const strangers = count > 0 ? ['Quico', 'Paula'] : [];
  for (const name of strangers) await (await meet(studio, name)).ok('POST /api/friends', { act: 'add', name: me });
  await player.press('#btn-friends');
  // The placeholder rows carry `m-skel`; the first row without it means that the real list has
  // arrived.
  await player.page.waitForSelector('#fr-list > li:not(.m-skel)');
  await player.page.waitForTimeout(300);
};

const tour =
  (step: number, carText = '') =>
  async ({ page, press }: Player) => {
    await page.evaluate(async (carText) => {
      // What an earlier tour may have stored goes first, so the page starts it afresh.
      localStorage.removeItem('corvena.tour');
      const { showLobbyTour } = await import(`${location.origin}/src/lobby/lobbyTour.ts`);
      // An empty `carText` makes the second argument empty too; with a text it is the car's name.
      showLobbyTour(carText, carText && 'Falke 8');
    }, carText);
    // A step counts the presses on "next": 0 stays on the first card, and 4 shows the fifth.
    for (let passed = 0; passed < step; passed++) await press('.ltour-next');
  };

export default {
  lobby0: lobby(0),
  lobby3: lobby(3),
  lobby15: lobby(15),
  dialog0: dialog(0),
  dialog3: dialog(3),
  dialog15: dialog(15),
  async guest({ page, press }) {
    await press('#btn-friends');
    await page.waitForSelector('#fr-login-go');
  },
  tourPlay: tour(0),
  tourOnline: tour(1),
  tourAccount: tour(4),
  tourCar: tour(0, 'Ficou salvo do jeito que você montou. As peças com o selo Só no tutorial continuam na Loja.'),
} satisfies Walks;
