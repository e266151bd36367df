/*
 * Drives the store of car interiors through the garage's own panel, a real sign-in and a test back
 * end, and compares two sides: what the page holds in `choices.saved` and what the server answers.
 * All tests share one headless game, so the setup before each one returns to the menu, the same
 * car and a signed-out device. A typical test signs in, opens the tab, clicks options and then
 * runs the clock, since a pick shows at once but is sent later. Several tests change the server's
 * record, the stored keys or `fetch` behind the page's back to bring on lost connections and
 * clashes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { login, logout } from '@/account/api/signIn';
import { refresh } from '@/account/client/session';
import { elById } from '@/base/dom/elements';
import { readRecord, readText, removeKey, writeJson, writeText } from '@/base/storage';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { lookFrom } from '@/cars/owned/pageLooks';
import { closeGarage, openGarage } from '@/garage/garageEntry';
import { takeLook } from '@/garage/look/applyLook';
import { wearItem } from '@/shop/sheet/wearItem';
import { leaveShop } from '@/shop/shopEntrance';
import { TEST_PASSWORD, type TestPlayer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { factoryInterior } from '../interior/interiorChoice';
import type { InteriorKey } from '../interior/interiorItems';
import type { InteriorSection } from '../interior/interiorPanes';
import { InteriorChoices } from './InteriorChoices';
import { styleFor } from './interiorStyle';

const headless = useHeadlessGame();
/**
 * Both keys must match those in the store, because the tests read and write the storage directly.
 */
const DEVICE_KEY = 'corvena.interior';
const UNSENT_KEY = 'corvena.interior.unsent';
const RED = 0x7e1418;
const NAVY = 0x1d2840;
const SAVED_S = 1;

/**
 * An empty body changes nothing and only reads the record. It is asked as the player, not through
 * the page, so what the page believes has no part in the answer.
 */
const interiorsOf = async (player: TestPlayer) => (await player.ok('POST /api/interior', {})).interior;
/**
 * Only what is saved counts here; an item that is merely tried on lives in `choices.trial` and
 * does not show up.
 */
const onScreen = () => Object.fromEntries(headless().game.cockpit?.choices.saved ?? []);

async function signOut(): Promise<void> {
  await headless().clock.runUntil(Promise.resolve(logout(headless().game.account)));
}

async function signIn({ name }: TestPlayer): Promise<void> {
  await headless().clock.runUntil(login(headless().game.account, name, TEST_PASSWORD));
  // Time for the account's record to be read and for a guest's cabins to be handed over.
  await headless().advance(SAVED_S);
}

/** The cabin and its panel come in their own time. */
async function openTab(): Promise<void> {
  const drive = headless();
  await drive.clock.runUntil(openGarage(drive.game, 'interior'));
  // Each attempt draws another frame, because the panel does not get its reset button without the
  // game moving on.
  await vi.waitFor(async () => {
    await drive.frame();
    elById('int-reset');
  });
  await drive.advance(0.1);
}

/**
 * The section is opened first, so that its options are there to click. Colours enter the id in
 * decimal: RED, 0x7e1418, is clicked as `int-leather-8262680`.
 */
function pick(section: InteriorSection, key: InteriorKey, value: string | number): void {
  document.querySelector<HTMLElement>(`[data-sec="${section}"]`)?.click();
  elById(`int-${key}-${value}`).click();
}

/** As after a closed page: only what the device has stored is left. */
function openPageAnew(): void {
  const { choices } = headless().game.cockpit ?? {};
  // Read before the queue is cleared and written back after, as emptying the queue can remove the
  // stored copy too.
  const unsent = readText(UNSENT_KEY);
  choices?.unsent?.clear();
  writeText(UNSENT_KEY, unsent ?? '');
  // The object stays the same and only its fields start afresh, so the next look at the session
  // treats it as new and resumes the stored picks.
  Object.assign(choices ?? {}, new InteriorChoices());
}

beforeEach(async () => {
  headless().game.commands.toMenu();
  takeLook(headless().game, lookFrom({ model: 'aero' }));
  await signOut();
  // What a guest leaves under this key would be handed to the next account that signs in, and so
  // leak from one test into another.
  removeKey(DEVICE_KEY);
});
afterEach(() => closeGarage(headless().game));

test('what must be bought is tried on, and kept once the player is back from the shop with it', async () => {
  const { backEnd, game, clock } = headless();
  const ana = await backEnd.signUp('Ana');
  backEnd.give('Ana', { gems: 80 });
  await signIn(ana);
  await openTab();
  pick('details', 'pedals', 'black');
  pick('wheel', 'wheel', 'drift');
  // The pedals are free to use and saved at once; the wheel has to be bought, so it is missing
  // here.
  expect(onScreen()).toEqual({ aero: { pedals: 'black' } });

  elById('int-buy').click();
  await vi.waitFor(async () => {
    await headless().frame();
    expect(game.hud.current).toBe('shop');
  });
  // Bought directly at the server, so the page learns of the new item only through the refresh
  // that follows.
  await ana.ok('POST /api/shop/buy', { item: 'int:wheel:drift', currency: 'gems' });
  await clock.runUntil(refresh(game.account));
  leaveShop(game, 'garage');
  await openTab();
  await headless().advance(SAVED_S);
  // Nobody has clicked the wheel a second time: the trial has outlasted the visit to the shop and
  // become a choice.
  expect(await interiorsOf(ana)).toEqual({ aero: { pedals: 'black', wheel: 'drift' } });
  expect(document.getElementById('int-buy')).toBeNull();
});

test('"use now" in the shop puts a horn into the car, and opens the tab of the cabin', async () => {
  const { backEnd, game } = headless();
  const eva = await backEnd.signUp('Eva');
  backEnd.give('Eva', { item: 'int:horn:duck' });
  await signIn(eva);
  wearItem(game, 'int:horn:duck');
  await vi.waitFor(async () => {
    await headless().frame();
    elById('int-reset');
  });
  await headless().advance(SAVED_S);
  // The horn lands in `aero`, the car that the setup has put the player into.
  expect([game.hud.current, await interiorsOf(eva)]).toEqual(['garage', { aero: { horn: 'duck' } }]);
});

test('without the server, picks for several cars stay on screen and arrive later', async () => {
  const { backEnd, game } = headless();
  const bia = await backEnd.signUp('Bia');
  await bia.ok('POST /api/interior', { model: 'aero', interior: { pedals: 'black' } });
  await signIn(bia);
  await openTab();

  // Rejects as `fetch` does without a connection, so the picks have to go on waiting.
  const network = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('offline'));
  pick('leather', 'leather', RED);
  // The car changes while the pick for the first one is still unsent, so the queue must hold both
  // models.
  takeLook(game, lookFrom({ model: 'ryu' }));
  pick('leather', 'leather', NAVY);
  await headless().advance(10);
  // A leather colour brings the insert's colour with it, and the black pedals from the record
  // stay.
  const picked = {
    aero: { pedals: 'black', leather: RED, insertColor: RED },
    ryu: { leather: NAVY, insertColor: NAVY },
  };
  expect(onScreen()).toEqual(picked);

  openPageAnew();
  network.mockRestore();
  closeGarage(game);
  // This reads the record, which knows nothing of them so far.
  await openTab();
  expect(onScreen()).toEqual(picked);
  await headless().advance(20);
  expect(await interiorsOf(bia)).toEqual(picked);
});

test('one pick leaves the rest of the cabin as another device has furnished it since', async () => {
  const { backEnd } = headless();
  const fabi = await backEnd.signUp('Fabi');
  await fabi.ok('POST /api/interior', { model: 'aero', interior: { leather: RED } });
  await signIn(fabi);
  await openTab();
  // The page still believes in red leather from here on, as it read the record before this change.
  await fabi.ok('POST /api/interior', { model: 'aero', interior: { leather: NAVY, belt: 0xc0141c } });
  pick('details', 'pedals', 'black');
  await headless().advance(SAVED_S);
  const furnished = { aero: { leather: NAVY, belt: 0xc0141c, pedals: 'black' } };
  // The pick goes out as red leather and black pedals, with red leather as what `was` there
  // before. The leather is thereby no change of this page, so navy survives, and the reply brings
  // navy and the belt to the screen.
  expect([await interiorsOf(fabi), onScreen()]).toEqual([furnished, furnished]);
});

test('one pick is sent with the rest of the cabin, as the server before an update knows only whole ones', async () => {
  const hugo = await headless().backEnd.signUp('Hugo');
  await hugo.ok('POST /api/interior', { model: 'aero', interior: { leather: RED } });
  await signIn(hugo);
  await openTab();
  // Without a replacement the spy only records, and the requests still reach the server.
  const network = vi.spyOn(globalThis, 'fetch');
  pick('details', 'pedals', 'black');
  await headless().advance(SAVED_S);
  const sent = network.mock.calls.filter(([url]) => `${url}`.includes('interior')).map(([, init]) => `${init?.body}`);
  network.mockRestore();
  // The list has one entry, so this also proves that a single pick causes a single request.
  expect(sent.map((body) => JSON.parse(body).interior)).toEqual([{ leather: RED, pedals: 'black' }]);
});

test("a pick that is made before the account's record has come leaves what a guest has made of the cabin", async () => {
  const gina = await headless().backEnd.signUp('Gina');
  await openTab();
  pick('details', 'belt', 0xc0141c);
  const realFetch = fetch;
  const network = vi.spyOn(globalThis, 'fetch');
  // Only the interior's requests fail; signing in uses `fetch` as well and must get through.
  network.mockImplementation((url, init) => (`${url}`.includes('interior') ? Promise.reject() : realFetch(url, init)));
  await signIn(gina);
  pick('details', 'pedals', 'black');
  await headless().advance(SAVED_S);
  network.mockRestore();
  await headless().advance(15);
  // Had the pedals been sent first, the record would have held an `aero`, and the guest's belt
  // would have been passed over as already furnished.
  expect([await interiorsOf(gina), onScreen()]).toEqual(Array(2).fill({ aero: { belt: 0xc0141c, pedals: 'black' } }));
});

test("a guest's cabins go to the account that signs in, and no account's to the next", async () => {
  const { backEnd, game } = headless();
  const [caio, duda] = [await backEnd.signUp('Caio'), await backEnd.signUp('Duda')];
  await caio.ok('POST /api/interior', { model: 'ryu', interior: { pedals: 'black' } });
  await signIn(duda);
  // Written while an account is signed in, and read once it has signed out. The unknown model and
  // the values `fur` and 7 are there to be dropped on reading.
  writeJson(DEVICE_KEY, { aero: { leather: NAVY, insert: 'fur', trim: 7 }, ryu: { belt: 0xc0141c }, nobody: {} });
  await signOut();
  await openTab();
  await headless().advance(SAVED_S);
  pick('stitch', 'stitch', 0xf2c21b);
  const guests = { leather: NAVY, stitch: 0xf2c21b, accent: 0xf2c21b };
  // A loose match, as the guest's `ryu` is in the record too.
  expect(readRecord(DEVICE_KEY)).toMatchObject({ aero: guests });

  await signIn(caio);
  await headless().advance(SAVED_S);
  // The account had no `aero` and takes the guest's; it has its own `ryu`, so the guest's belt
  // stays out.
  expect(await interiorsOf(caio)).toEqual({ aero: guests, ryu: { pedals: 'black' } });
  expect([onScreen(), readRecord(DEVICE_KEY)]).toEqual([await interiorsOf(caio), {}]);

  // Signed out straight after the pick, so that it may still be waiting when the next account
  // comes.
  pick('details', 'pedals', 'black');
  await signOut();
  await signIn(duda);
  expect([onScreen(), await interiorsOf(duda)]).toEqual([{}, {}]);
  const { cockpit } = game;
  expect(cockpit && styleFor(cockpit, 'aero')).toEqual(factoryInterior(CAR_SPECS.aero));
});
