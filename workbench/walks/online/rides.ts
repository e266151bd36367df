// Friends in one car on a free-roam road. They need `account=Ana`; what is in the car shows with `--gpu`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { makeFriends } from '../../../server/social/friends/friendships';
import { TestClient } from '../../../server/testing/TestRelay';
import type { TestPlayer } from '../../../server/testing/TestServer';
import { friendsOf, nameOf } from '../../people/company';

const SPEED = 42;
const STATE_EVERY_MS = 100;
/** Four seats. */
const CAR = { model: 'falke8' };

/** Friends of the player, and of each other. */
async function meetFriends(player: Player, studio: Studio): Promise<TestPlayer[]> {
  // The car with four seats waits for a level.
  studio.backEnd.setSwitch('progCarros', false);
  // The page may hold settings from before the switch was changed, so it fetches them again.
  await player.page.evaluate(async () => {
    const { fetchLaunch } = await import(`${location.origin}/src/shell/launch/launchConfig.ts`);
    await fetchLaunch();
  });
  const [beto, caio] = await friendsOf(player, studio, ['Beto 011', 'Caio']);
  // The two have to be friends of each other as well, because in `ride` one of them gets into the
  // other's car.
  makeFriends(studio.backEnd.backEnd, beto.id, caio.id);
  return [beto, caio];
}

/**
 * Puts a friend into a free-roam room. With `ride`, the name of a driver, the friend asks for a
 * seat in that car; without it the friend drives.
 */
async function enter({ backEnd }: Studio, { token }: TestPlayer, ride?: string): Promise<TestClient> {
  const client = new TestClient(backEnd);
  const look = { ...CAR, paint: 'red' };
  await client.send({ t: 'queue', mode: 'free', size: 8, token, look, fx: 1, tk: 1, bm: 3, cs: 3, ride });
  return client;
}

/** The player drives, and two friends get in. */
async function driveFriends(player: Player, studio: Studio): Promise<TestClient[]> {
  const friends = await meetFriends(player, studio);
  await player.page.evaluate(async () => {
    const { seatCounter } = await import(`${location.origin}/src/cockpit/crew/rideCaps.ts`);
    const { enterFree } = await import(`${location.origin}/src/online/queue/queueEntry.ts`);
    // The seat counter is loaded and the car chosen before the room is entered, so that the player
    // arrives in the car with room for both friends.
    await seatCounter.load();
    window.game.look.model = 'falke8';
    enterFree(window.game);
  });
  await player.page.waitForFunction(() => window.game.state === 'running');
  const driver = await nameOf(player);
  const riders = [];
  // The friends enter one after the other, and only once the player's game is running, since they
  // name the player as their driver.
  for (const friend of friends) riders.push(await enter(studio, friend, driver));
  await player.page.waitForSelector('#passenger-fab:not(.hidden)');
  return riders;
}

/** The player sits in a friend's car, beside another. */
async function ride(player: Player, studio: Studio): Promise<TestClient> {
  const [beto, caio] = await meetFriends(player, studio);
  const driver = await enter(studio, beto);
  driver.speed = SPEED;
  // Nothing else moves the scripted driver. Each tick adds 42 * 100 / 1000 = 4.2, so ten ticks
  // make the 42 of one second and the distance fits the speed that is told.
  const moving = setInterval(() => driver.moveTo(driver.d + (SPEED * STATE_EVERY_MS) / 1000), STATE_EVERY_MS);
  // The timer belongs to this process and not to the page, so it would go on after the walk. It
  // ends with the page, which leaves the car moving for as long as it can be seen.
  player.page.once('close', () => clearInterval(moving));
  await player.page.evaluate(async () => {
    const { refreshFriends } = await import(`${location.origin}/src/social/friends/FriendList.ts`);
    const { joinCar } = await import(`${location.origin}/src/cockpit/crew/rideAlong.ts`);
    // The list is fetched anew, as Beto entered his car after the friendship was made. Without an
    // entry that has a `car`, `find` would hand over `undefined`.
    await refreshFriends(window.game);
    joinCar(
      window.game,
      window.game.social.view?.friends.find(({ car }) => car),
    );
  });
  await player.page.waitForFunction(() => window.game.state === 'spectating');
  // The second friend comes in after the player is seated. The driver's name is written in small
  // letters here, although the account is `Beto 011`.
  await enter(studio, caio, 'beto 011');
  await player.page.waitForSelector('#passenger-fab:not(.hidden)');
  return driver;
}

async function openPanel({ press }: Player): Promise<void> {
  await press('#passenger-fab');
}

export default {
  async driver(player, studio) {
    await driveFriends(player, studio);
    await openPanel(player);
  },
  async chip(player, studio) {
    await driveFriends(player, studio);
    await player.press('#crew-open');
  },
  async eject(player, studio) {
    await driveFriends(player, studio);
    await openPanel(player);
    await player.press('#passenger-panel [data-pp="ask"]');
  },
  async rider(player, studio) {
    await ride(player, studio);
    await openPanel(player);
  },
  async inside(player, studio) {
    await ride(player, studio);
    // The view from inside can be slow to come, so this wait may last up to four minutes. The
    // pause after it lets the picture settle.
    await player.page.waitForFunction(() => window.game.spectate.specInsideNow, undefined, { timeout: 240_000 });
    await player.page.waitForTimeout(1500);
  },
  async friends(player, studio) {
    // The player stays in the lobby here while both friends drive cars of their own; the walk
    // waits for the list to offer a car.
    const [beto, caio] = await meetFriends(player, studio);
    await enter(studio, beto);
    await enter(studio, caio);
    await player.press('#btn-friends');
    await player.page.waitForSelector('[data-fr="car"]');
  },
} satisfies Walks;
