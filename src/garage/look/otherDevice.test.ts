// Ana has the game open on a phone, which is the game of this file, and on a computer.
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { login } from '@/account/api/signIn';
import { elById } from '@/base/dom/elements';
import type { CarLook } from '@/cars/look/carLook';
import { stripeCode, stripeDefaults } from '@/cars/look/stripes';
import { lookFrom } from '@/cars/owned/pageLooks';
import { currentAvatar } from '@/social/avatar/AvatarStore';
import { AVATAR_DEFAULTS } from '@/social/avatar/avatarRecord';
import { TEST_PASSWORD, type TestPlayer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { closeGarage, openGarage } from '../garageEntry';
import { patchLook } from './editLook';
import { selectModel } from './modelSwitch';

/**
 * One game and one account serve the tests in turn, so what a test leaves open, mocked or worn
 * would reach the next one.
 */
const headless = useHeadlessGame();

const YESTERDAYS = { model: 'kaze', paint: 'red', wheels: 'black' };
const NEW_DESIGN = { model: 'kaze', paint: 'blue', neon: 'green', fa1: stripeCode(stripeDefaults('a')) };
/**
 * Longer than the 1500 ms that `syncCar` waits before it sends, so a change made just before the
 * wait is on its way by the end.
 */
const SYNC_S = 2;

let ana: TestPlayer;

/** All of a page that was open on the computer all evening. */
async function dressOnComputer(look: Partial<CarLook>): Promise<void> {
  // Stripes travel in a request of their own. A look without `fa1` names the car with no stripes,
  // which is how the reset to yesterday's car clears those of an earlier test.
  await ana.ok('POST /api/faixas/save', { car: 'kaze', fa1: look.fa1 });
  await ana.ok('POST /api/profile/car', { look });
}

async function cars(): Promise<unknown[]> {
  await headless().advance(SYNC_S);
  return [headless().game.look, (await ana.ok('GET /api/profile', { name: 'Ana' })).profile.look];
}

/**
 * The pair that `cars` answers: first what the phone wears, then what the profile holds.
 */
const both = (look: Partial<CarLook>) => [lookFrom(look), lookFrom(look)];
const enterGarage = () => headless().clock.runUntil(openGarage(headless().game));

beforeAll(async () => {
  const { backEnd, game, clock } = headless();
  ana = await backEnd.signUp('Ana');
  backEnd.give('Ana', { items: ['fx:dupla'] });
  await dressOnComputer(YESTERDAYS);
  await clock.runUntil(login(game.account, 'Ana', TEST_PASSWORD));
});
beforeEach(async () => {
  await dressOnComputer(YESTERDAYS);
  await enterGarage();
  // The phone asks for the profile as the garage opens. The wait lets that answer in, so the test
  // starts with both sides agreed on yesterday's car.
  await headless().advance(SYNC_S);
  closeGarage(headless().game);
  expect(await cars()).toEqual(both(YESTERDAYS));
});
afterEach(() => vi.restoreAllMocks());

test('a look into the garage undoes nothing, and one pick there changes no more than that', async () => {
  const { game } = headless();
  await dressOnComputer(NEW_DESIGN);
  await enterGarage();
  closeGarage(game);
  expect(await cars()).toEqual(both(NEW_DESIGN));

  await dressOnComputer({ ...NEW_DESIGN, tint: 'limo' });
  await enterGarage();
  // Before the answer.
  patchLook(game, { wheels: 'gold' }, ['wheels']);
  await headless().advance(SYNC_S);
  // The phone last knew the design without the tint, so the wheels alone count as changed here:
  // `limo` comes from the profile and `gold` is laid over it.
  expect(game.look).toEqual(lookFrom({ ...NEW_DESIGN, tint: 'limo', wheels: 'gold' }));
  closeGarage(game);
  expect(await cars()).toEqual(both({ ...NEW_DESIGN, tint: 'limo', wheels: 'gold' }));
});

test('an answer that comes late takes back nothing that was done meanwhile, also to a car that has left the lift', async () => {
  const { game } = headless();
  // Taken before the spy is set, or the mock would call itself.
  const realFetch = fetch;
  let held: (() => void) | null = null;
  const arrive = async () => {
    await headless().until(() => held);
    held?.();
    held = null;
  };
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    // The server answers at once and the answer is then held back, so it shows the profile as it
    // was before the changes that follow.
    const answer = await realFetch(url, init);
    if (!`${url}`.includes('profile?')) return answer;
    await new Promise<void>((resolve) => {
      held = resolve;
    });
    return answer;
  });
  const dressed = { ...YESTERDAYS, wheels: 'gold', fa1: NEW_DESIGN.fa1 };
  await enterGarage();
  patchLook(game, dressed, ['wheels', 'fa1']);
  // The kaze leaves the lift with its new wheels and stripes. The late answer must be laid over
  // that stored look, or the car would come back with black wheels.
  selectModel(game, 'ryu');
  await arrive();
  await headless().advance(SYNC_S);
  selectModel(game, 'kaze');
  closeGarage(game);
  expect(await cars()).toEqual(both(dressed));

  await enterGarage();
  patchLook(game, { tint: 'limo' }, ['tint']);
  closeGarage(game);
  // The tint is sent during this wait, so the answer released next is older than what the phone
  // has already saved.
  await headless().advance(SYNC_S);
  await arrive();
  expect(await cars()).toEqual(both({ ...dressed, tint: 'limo' }));
});

test('what is picked without a line is laid over what the computer has made since', async () => {
  const { game } = headless();
  const network = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('offline'));
  await enterGarage();
  patchLook(game, { wheels: 'gold' }, ['wheels']);
  closeGarage(game);
  await headless().advance(SYNC_S);
  // The computer's requests do not pass through the mocked `fetch`, so they succeed while the
  // phone is offline.
  await dressOnComputer(NEW_DESIGN);
  network.mockRestore();
  // Sent after the mock is gone, so that what the event sets off finds a working network.
  window.dispatchEvent(new Event('online'));
  expect(await cars()).toEqual(both({ ...NEW_DESIGN, wheels: 'gold' }));
});

test('a phone that wakes in the lobby shows the car and the doll of the computer', async () => {
  const { game, clock } = headless();
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const lastSeen = Date.now();
  await dressOnComputer(NEW_DESIGN);
  await ana.ok('POST /api/avatar', { avatar: { ...AVATAR_DEFAULTS, sk: 6 } });
  // The clock reads 90 seconds later without any timer running, so it is the waking that brings
  // the news.
  vi.spyOn(Date, 'now').mockReturnValue(lastSeen + 90_000);
  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(await cars()).toEqual(both(NEW_DESIGN));
  expect(currentAvatar(game.avatar)).toMatchObject({ sk: 6 });

  // It does not learn of the next one before it dresses its own.
  game.screens.avatar.ui.open();
  await clock.runUntil(vi.waitFor(() => elById('av-save')));
  await ana.ok('POST /api/avatar', { avatar: { ...AVATAR_DEFAULTS, sk: 7, to: 3 } });
  document.querySelector<HTMLElement>('[data-field="sh"][data-place="4"]')?.click();
  elById('av-save').click();
  await headless().advance(SYNC_S);
  // The phone picked just `sh`, while it still knew `sk` as 6. The 7 and the 3 are the computer's
  // and must outlive the save.
  const doll = { ...AVATAR_DEFAULTS, sk: 7, to: 3, sh: 4 };
  expect([ana.user().avatar, currentAvatar(game.avatar)]).toEqual([doll, doll]);
  expect(document.querySelector('[data-field="to"].active')?.getAttribute('data-place')).toBe('3');
  elById('av-close').click();
});
