/*
 * Plays the trunk, the garage and the containers' room through a headless game by clicking the
 * elements a player would click. Before each test a lime aero is put on, the garage is opened and
 * the trunk is warmed; afterwards the garage is closed. Answers from the back end are awaited
 * through clock.runUntil, while advance and until let the game itself move on. The checks then
 * read the current screen, the lid's phase and what each car may wear.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { containerAct, containersState } from '@/account/api/money/economy';
import { clear, refresh } from '@/account/client/session';
import { elById, isLaidOut } from '@/base/dom/elements';
import { HOUR_MS } from '@/base/durations';
import { lookFrom, ownedForCar } from '@/cars/owned/pageLooks';
import { closeGarage, openGarage } from '@/garage/garageEntry';
import { takeLook } from '@/garage/look/applyLook';
import { selectModel } from '@/garage/look/modelSwitch';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { askForContainers } from './containerWatch';

const headless = useHeadlessGame({ account: 'Ana' });
const trunk = () => headless().game.screens.trunk;

/**
 * Passes over matches that are not laid out, and throws when none is left, so a test cannot press
 * what a player could not see.
 */
function find(selector: string): HTMLElement {
  const found = [...document.querySelectorAll<HTMLElement>(selector)].find(isLaidOut);
  if (!found) throw new Error(`Nothing shows for ${selector}`);
  return found;
}

/**
 * Each selector is looked up only when its turn comes, so a later one may name something that an
 * earlier press brings onto the page.
 */
async function press(...selectors: string[]): Promise<void> {
  for (const selector of selectors) {
    find(selector).click();
    await headless().advance(0.2);
  }
}

/**
 * Texts of neighbouring elements run together without a space, which is why a label, its subtitle
 * and a count of 1 read as one word below.
 */
const words = (selector: string) => find(selector).textContent?.replace(/\s+/g, ' ').trim();

/** Opens a backpack, and takes the first of its pieces. */
async function winPiece(): Promise<string> {
  const { backEnd, clock, game } = headless();
  await backEnd.admin('container', 'Ana', 'mochila');
  const state = await clock.runUntil(containersState(game.account));
  if (!state.ok) throw new Error(state.error);
  const [{ id, contents }] = state.containers;
  const pick = contents?.options?.[0].id ?? '';
  await clock.runUntil(containerAct(game.account, { act: 'start', id }));
  // The hour passes at the back end between the start and the opening, so the test does not wait
  // for it.
  backEnd.advance(HOUR_MS);
  const opened = await clock.runUntil(containerAct(game.account, { act: 'open', id, pick }));
  // A refused opening gives false here, so it fails at this point and not later as a missing
  // piece.
  expect(opened.ok && opened.result?.items.some((prize) => prize.id === pick)).toBe(true);
  return pick;
}

beforeEach(async () => {
  const { clock, game } = headless();
  takeLook(game, lookFrom({ model: 'aero', paint: 'lime' }));
  await clock.runUntil(openGarage(game));
  await clock.runUntil(trunk().warm());
});
afterEach(() => closeGarage(headless().game));

test('the lid opens over the garage, and shuts before it comes back', async () => {
  const { game } = headless();
  const sheetShows = () => elById('trunk').classList.contains('shown');
  await press('#btn-garage-trunk');
  // The lid waits 750 ms before it moves and the sheet follows at 0.55 of the swing, so neither
  // has come after one press.
  expect([game.hud.current, trunk().inst?.phase, sheetShows()]).toEqual(['trunk', 'opening', false]);
  await headless().advance(4);
  expect([trunk().inst?.phase, trunk().inst?.motion.k, sheetShows()]).toEqual(['open', 1, true]);

  await press('#trunk-back');
  // The trunk keeps the screen while the lid falls; the garage returns only when the swing has run
  // out.
  expect([game.hud.current, trunk().inst?.phase, sheetShows()]).toEqual(['trunk', 'closing', false]);
  await headless().advance(2);
  expect([game.hud.current, trunk().inst?.phase]).toEqual(['garage', 'closed']);
});

test('a piece from a container goes onto one car, which alone can wear it', async () => {
  const { game } = headless();
  const item = await winPiece();
  const usableOn = (model: string) => ownedForCar(game.account.owned, model).includes(item);
  expect(words('#btn-garage-trunk')).toBe('Porta-malasPeças dos containers1');

  // Choosing a car and then going back must install nothing.
  await press('#btn-garage-trunk', '[data-piece]', '[data-car="falke8"]', '[data-act="back"]');
  expect(usableOn('falke8')).toBe(false);
  await press('[data-car="aero"]', '[data-act="ok"]');
  expect(words('#tk-pick-t')).toBe('Instalada no Aero RS');
  expect([usableOn('aero'), usableOn('falke8')]).toEqual([true, false]);

  await press('[data-act="garage"]');
  // A function, so that the garage's list is read again after the model changes.
  const offered = () => game.screens.garage.inst?.view.owned.includes(item);
  expect([game.hud.current, offered()]).toEqual(['garage', true]);
  selectModel(game, 'falke8');
  expect(offered()).toBe(false);
  expect(isLaidOut(elById('garage-trunk-count'))).toBe(false);
});

test('the lobby leads into the containers’ room and straight back, with the lid shut', async () => {
  const { game } = headless();
  closeGarage(game);
  await press('#btn-containers');
  await headless().until(() => trunk().inst?.room?.classList.contains('go') === true);
  await headless().advance(2);
  expect([game.hud.current, trunk().inst?.motion.k, trunk().inst?.coversScene]).toEqual(['trunk', 0, true]);
  await press('#cx-room-close');
  expect([game.hud.current, game.garage.garageOpen, trunk().inst?.phase]).toEqual(['menu', false, 'closed']);
});

test('what one player holds is gone with that player', async () => {
  const { game, clock, backEnd } = headless();
  await backEnd.admin('container', 'Ana', 'caixote');
  await clock.runUntil(refresh(game.account));
  expect(words('#garage-trunk-count')).toBe('1');
  // Asked before the player is cleared and awaited after, so the late answer must not refill the
  // list.
  const late = askForContainers(game, true);
  clear(game.account);
  await clock.runUntil(late);
  expect([game.containerWatch.list, isLaidOut(elById('garage-trunk-count'))]).toEqual([[], false]);
});

test('a guest gets from the containers’ room to the account, and back into the room', async () => {
  const { game } = headless();
  const untilInRoom = () => headless().until(() => trunk().inst?.room?.classList.contains('go') === true);
  clear(game.account);
  closeGarage(game);
  await press('#btn-containers');
  await untilInRoom();
  await press('#cx-sign-in');
  await headless().until(() => game.hud.current === 'account');
  await press('#acc-back');
  // There is no expect in this test: it passes when each wait comes to its end.
  await untilInRoom();
});
