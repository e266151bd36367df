/*
 * Checks in a headless game, against a test back end, that the car and what is owned follow the
 * account through sign-ins, changes on other devices, loans and failed requests. The helpers sign
 * players up over the API, but sign them in and out through the game's own account. Time moves
 * only as a test drives the clock, so a step that should reach the profile is followed by some
 * seconds of it. Most assertions then compare the look in the game with the one that the server
 * answers.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { levelsOf } from '@/account/api/carPerformance';
import { login, logout } from '@/account/api/signIn';
import { refresh } from '@/account/client/session';
import { readRecord, removeKey } from '@/base/storage';
import { withNitroColor } from '@/cars/cosmetics/nitroChoice';
import { type CarLook, SAVED_LOOK_KEY } from '@/cars/look/carLook';
import { stripeCode, stripeDefaults } from '@/cars/look/stripes';
import { lookFrom } from '@/cars/owned/pageLooks';
import { chooseStarter, readStarter } from '@/cars/owned/starterCar';
import { TEST_PASSWORD, type TestPlayer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { closeGarage, openGarage } from '../garageEntry';
import { patchLook, useLook } from './editLook';
import { GarageLookMemory } from './GarageLookMemory';
import { selectModel } from './modelSwitch';
import { syncCar } from './profileCar';

const headless = useHeadlessGame();

const DRESSED = { model: 'kaze', paint: 'chrome', ts: 'rl1', fa1: stripeCode(stripeDefaults('a')) };
const DRESS_ITEMS = ['paint:chrome', 'tow:red', 'fx:dupla'];
/**
 * How many seconds the tests let pass for a car to be fetched or sent. Without them an assertion
 * could run before the request is made.
 */
const SYNC_S = 2;

async function newPlayer(name: string, card?: Partial<CarLook>): Promise<TestPlayer> {
  const player = await headless().backEnd.signUp(name);
  // Compared by identity: only the constant itself brings its items along, not an equal copy. They
  // are given before the card is posted, so that the player owns what it wears.
  if (card === DRESSED) headless().backEnd.give(name, { items: DRESS_ITEMS });
  if (card) await player.ok('POST /api/profile/car', { look: card });
  return player;
}

async function signOut(): Promise<void> {
  await headless().clock.runUntil(Promise.resolve(logout(headless().game.account)));
}

async function signIn({ name }: TestPlayer): Promise<void> {
  const drive = headless();
  await drive.clock.runUntil(login(drive.game.account, name, TEST_PASSWORD));
  await drive.advance(SYNC_S);
}

/**
 * Replaces the whole car, since lookFrom makes a full look of the given fields. It works for a
 * guest too.
 */
async function dress(fields: Partial<CarLook>): Promise<void> {
  const drive = headless();
  useLook(drive.game, lookFrom(fields));
  await drive.clock.runUntil(refresh(drive.game.account));
  await drive.advance(SYNC_S);
}

/**
 * Asks the server directly with the player's own client, so it shows what has arrived there and
 * not what the game believes.
 */
const cardOf = async (player: TestPlayer) => (await player.ok('GET /api/profile', { name: player.name })).profile.look;

beforeEach(async () => {
  // A run would hold the car and keep the sign-out from settling it, so the menu comes first.
  headless().game.commands.toMenu();
  await signOut();
});

test('each account of a device gets its own car, whole, and a sign-out costs it nothing', async () => {
  const { game } = headless();
  const { look } = game;
  const [ana, bia] = [await newPlayer('Ana', DRESSED), await newPlayer('Bia', { model: 'ryu', paint: 'red' })];
  // With the same items the second player could wear the first one's car. That hers is plain red
  // then shows that nothing was carried over, not merely that locked parts were taken off.
  headless().backEnd.give('Bia', { items: DRESS_ITEMS });
  await signIn(ana);
  for (const model of ['ryu', DRESSED.model]) selectModel(game, model);
  expect(look).toEqual(lookFrom(DRESSED));
  // The slot may still be waiting for the car that it is to show, so the wanted one counts before
  // the shown one.
  expect(game.player.slot.want ?? game.player.slot.shown).toMatchObject({ look });
  await signIn(bia);
  expect(look).toEqual(lookFrom({ model: 'ryu', paint: 'red' }));
  await signIn(ana);
  await signOut();
  expect(look).toEqual(lookFrom({ model: 'kaze' }));
  await signIn(ana);
  // The profile is compared as well, because the guest's plain car must not have been sent there
  // at the sign-out.
  expect([game.look, await cardOf(ana)]).toEqual([lookFrom(DRESSED), lookFrom(DRESSED)]);
});

test('of two devices, the one on which the car was changed wins', async () => {
  const { game } = headless();
  const caio = await newPlayer('Caio', { paint: 'red' });
  await signIn(caio);
  await signOut();
  // Posted past the game, as a second device would do it.
  await caio.ok('POST /api/profile/car', { look: { paint: 'blue' } });
  await signIn(caio);
  expect(game.look.paint).toBe('blue');

  // Signed out before it could be sent. What a guest does to the car meanwhile is not his.
  useLook(game, lookFrom({ paint: 'green' }));
  await signOut();
  await dress({ paint: 'orange' });
  await signIn(caio);
  // Blue would mean that the unsent change was lost, and orange that the guest's car had got in.
  expect([game.look.paint, (await cardOf(caio))?.paint]).toEqual(['green', 'green']);
});

test('while the profile cannot be fetched nothing is sent, and a minute later it is asked for again', async () => {
  const drive = headless();
  const duda = await newPlayer('Duda', { paint: 'pink', neon: 'red' });
  // Kept before the spy is set, for a mock that called the global `fetch` would call itself.
  const realFetch = fetch;
  const network = vi.spyOn(globalThis, 'fetch');
  onTestFinished(() => network.mockRestore());
  network.mockImplementation((url, init) => (`${url}`.includes('profile?') ? Promise.reject() : realFetch(url, init)));
  await signIn(duda);
  network.mockRestore();
  patchLook(drive.game, { paint: 'teal' }, ['paint']);
  await drive.advance(SYNC_S);
  // The network works again by now, but the next question is put off for a minute. Until then the
  // change stays in the game and the profile keeps its pink.
  expect([drive.game.look.paint, (await cardOf(duda))?.paint]).toEqual(['teal', 'pink']);
  await drive.advance(60);
  // Brings a new user record, and with it the check that was put off.
  await drive.clock.runUntil(refresh(drive.game.account));
  await drive.advance(SYNC_S);
  // The two cars are merged field by field: the paint is the player's change, the neon comes from
  // the profile.
  const own = lookFrom({ paint: 'teal', neon: 'red' });
  expect([drive.game.look, await cardOf(duda)]).toEqual([own, own]);
});

test('a car that is changed back at once is the one on the profile, also when the other was on its way', async () => {
  const drive = headless();
  const { game } = drive;
  const gabi = await newPlayer('Gabi');
  await signIn(gabi);
  await dress({ paint: 'red' });
  const changeTo = (paint: string) => syncCar(game, lookFrom({ paint }));
  // No time passes between the two changes, so the second is made before the first can have been
  // sent.
  changeTo('blue');
  changeTo('red');
  await drive.advance(SYNC_S);
  expect((await cardOf(gabi))?.paint).toBe('red');

  const realFetch = fetch;
  const network = vi.spyOn(globalThis, 'fetch');
  onTestFinished(() => network.mockRestore());
  // The promise runs its callback at once, so this placeholder is replaced by the real resolver
  // before anyone calls it.
  let send = (): void => undefined;
  const heldBack = new Promise<void>((resolve) => {
    send = resolve;
  });
  // Only the next request is held back. Blue then reaches the server after red has been chosen,
  // and red has to be sent behind it.
  network.mockImplementationOnce((url, init) => heldBack.then(() => realFetch(url, init)));
  changeTo('blue');
  await drive.advance(SYNC_S);
  changeTo('red');
  send();
  await drive.advance(SYNC_S);
  expect((await cardOf(gabi))?.paint).toBe('red');
});

test("whoever signs out in the garage leaves it without what was the account's", async () => {
  const { game, clock } = headless();
  await signIn(await newPlayer('Hugo', DRESSED));
  await clock.runUntil(openGarage(game));
  // The showroom still holds the car here, so the account's look can only be taken off when the
  // garage closes.
  await signOut();
  closeGarage(game);
  expect([game.look, readRecord(SAVED_LOOK_KEY)]).toEqual([lookFrom({ model: 'kaze' }), lookFrom({ model: 'kaze' })]);
});

test('a lent paint gives way to the last one that was owned, but not before the run is over', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  await signIn(await newPlayer('Edu'));
  await dress({ paint: 'yellow' });
  // The account is refreshed before the car is painted, so that the game already knows of the loan
  // when chrome is put on.
  const borrowChrome = async () => {
    await backEnd.admin('loan', 'Edu', 'paint:chrome', '5');
    await drive.clock.runUntil(refresh(game.account));
    await dress({ paint: 'chrome' });
    expect(game.look.paint).toBe('chrome');
  };
  await borrowChrome();
  await drive.advance(6);
  expect([game.look.paint, readRecord(SAVED_LOOK_KEY).paint]).toEqual(['yellow', 'yellow']);

  await borrowChrome();
  game.commands.startMode('classic');
  drive.keepClearAt = game.player.x;
  await drive.advance(12);
  // The loan is over, as the empty list shows, yet the paint stays on while the run lasts.
  expect([game.account.owned, game.look.paint]).toEqual([[], 'chrome']);
  game.commands.toMenu();
  await drive.advance(4.1);
  expect(game.look.paint).toBe('yellow');
});

test('a nitro colour stays chosen for whoever has paid for it, though others sign in between', async () => {
  const { game, backEnd } = headless();
  const [ivo, jade] = [await newPlayer('Ivo'), await newPlayer('Jade')];
  backEnd.give('Ivo', { item: 'nitro:gold' });
  await signIn(ivo);
  game.commands.applySetting('nitroColor', 'gold');
  await signOut();
  await signIn(jade);
  // The chosen gold is a setting of the device, but this player does not own it and is shown blue.
  // The choice itself has to survive that, as the last line checks.
  expect(withNitroColor(game.look).nc).toBe('blue');
  await signOut();
  await signIn(ivo);
  expect(withNitroColor(game.look).nc).toBe('gold');
});

test("a guest's starter car is claimed for the account that they make", async () => {
  const { account } = headless().game;
  // The starter is kept in the device's storage and would otherwise still be there for later
  // tests.
  onTestFinished(() => removeKey('corvena.starter'));
  chooseStarter('falke8');
  expect(levelsOf(account, 'falke8').type).toBe('turbo');
  await signIn(await newPlayer('Fabi'));
  expect([readStarter()?.claim, account.user?.starter]).toEqual(['ok', 'falke8']);
  // The second model is the control: the turbo belongs to the claimed car alone.
  expect(['falke8', 'aero'].map((model) => levelsOf(account, model).type)).toEqual(['turbo', 'stock']);
});

test("the garage's memory brings a model's build back, for the same owner only", () => {
  const memory = new GarageLookMemory();
  const [kaze, ryu] = [lookFrom(DRESSED), lookFrom({ model: 'ryu' })];
  // The order of the two calls matters. The first stores the kaze and knows no ryu yet; the second
  // stores the ryu and gets the kaze back.
  expect([memory.swap(kaze, 'ryu', 'Ana'), memory.swap(ryu, 'kaze', 'Ana')]).toEqual([null, kaze]);
  // A ryu was stored just before, but another owner's key empties the memory first.
  expect(memory.swap(kaze, 'ryu', 'Bia')).toBeNull();
});
