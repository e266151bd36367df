// Notifications that are tapped while the player is busy elsewhere in the game.
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { PushTarget } from '@/account/push/pushTopics';
import { closeDialogs, topDialog } from '@/base/dom/dialogs';
import { isMenuFree } from '@/core/gameQueries';
import { cancelMinQueue } from '@/online/queue/bar/minimisedQueue';
import { enterQueue, enterRace, openMp } from '@/online/queue/queueEntry';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { press } from '../../tests/support/game/pageWords';

/**
 * Real milliseconds for `vi.waitFor`, because what it waits for may still be downloading.
 */
const WHEN_BUSY = { timeout: 15_000 };

let worker: EventTarget;
const headless = useHeadlessGame({
  account: 'Ana',
  prepare() {
    // `bindPush` attaches its listener once and skips a missing service worker silently, so this
    // has to be in place before it runs.
    worker = new EventTarget();
    Object.defineProperty(navigator, 'serviceWorker', { value: worker, configurable: true });
  },
});
const game = () => headless().game;

async function tap(target: PushTarget): Promise<void> {
  // The message must have the shape that `bindPush` checks. From `./?n=mail` the part after the
  // question mark is parsed, which gives `mail`.
  worker.dispatchEvent(new MessageEvent('message', { data: { type: 'push-open', url: `./?n=${target}` } }));
  // `pushOpen` is started without being awaited, so only game time can bring it to its end.
  await headless().advance(1);
}

beforeAll(async () => {
  const { mail, community, trunk, garage, online, queueBar, ranking } = game().screens;
  // Downloads keep real time.
  for (const screen of [mail, community, trunk, garage, online, queueBar, ranking]) {
    await headless().clock.runUntil(screen.warm());
  }
  await headless().advance(4);
  closeDialogs();
});
// The tests share one game, and `openPlace` ignores a tap outside the menu, so each test has to
// hand the menu back.
afterEach(() => {
  closeDialogs();
  game().commands.toMenu();
});

test('a letter over the containers’ room or the chat leads back to a lobby where both open again', async () => {
  const { screens } = game();
  const places = {
    containers: { button: 'btn-containers', isOpen: () => Boolean(screens.trunk.inst?.room) },
    chat: { button: 'btn-community', isOpen: () => screens.community.inst?.openNow === true },
  };
  // Each place comes round twice, because the second visit shows whether the letter left it able
  // to open again.
  for (const { button, isOpen } of [places.containers, places.chat, places.containers, places.chat]) {
    press(button);
    await vi.waitFor(() => headless().until(isOpen, 0.1), WHEN_BUSY);
    await tap('mail');
    expect([topDialog()?.id, isOpen()]).toEqual(['mail', false]);
    closeDialogs();
    // With the letter closed too, nothing hidden may still be holding the menu.
    expect(isMenuFree(game())).toBe(true);
  }
});

test('a search goes on in the bar under a letter, and a private room is not left for the ranking', async () => {
  const { hud, mp, queue } = game();
  Object.assign(queue.prefs, { mode: 'finish', size: 4 });
  openMp(game());
  enterQueue(game());
  await headless().advance(1);
  await tap('mail');
  // The search was folded into the bar before the letter opened: the screen is the menu, yet the
  // search still runs.
  expect([topDialog()?.id, hud.current, mp.searching, queue.queueMin]).toEqual(['mail', 'menu', true, 'mp']);
  // Ends the search, so that the room below does not start on top of it.
  cancelMinQueue(game());

  closeDialogs();
  enterRace(game(), 'finish', { act: 'create', pw: 'abcd', name: 'Ana', friends: false });
  await headless().until(() => mp.proom, 5);
  await tap('rank');
  // The ranking would replace the screen, so `openPlace` returns before it touches anything while
  // a room is waiting.
  expect([hud.current, mp.proom !== null]).toEqual(['mp', true]);
  // A letter over it stays open for as long as it is read.
  await tap('mail');
  document.dispatchEvent(new Event('visibilitychange'));
  expect([topDialog()?.id, mp.proom !== null]).toEqual(['mail', true]);
});

test('two notices of a race’s time open the containers once', async () => {
  game().commands.startMode('classic');
  // Unlike the other targets, `cx` does not go through `openPlace`, which would drop it during a
  // race. Both taps therefore have to outlast the race and still lead to one opening.
  await tap('cx');
  await tap('cx');
  game().commands.toMenu();
  await headless().until(({ screens }) => screens.trunk.inst?.room, 10);
  press('cx-room-close');
  // Gives a second opening, had one been left waiting, the time to show itself.
  await headless().advance(3);
  expect(game().hud.current).toBe('menu');
});
