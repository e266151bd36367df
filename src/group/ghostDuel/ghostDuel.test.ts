// The real game in free roam on the real back end, which calls the ghost and judges its duel.
import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { enterFree } from '@/online/queue/queueEntry';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { Relay } from '../../../server/online/Relay';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import type { FantasmaCar } from './FantasmaCar';

const headless = useHeadlessGame({ account: 'Ana' });
const game = () => headless().game;
const phase = () => game().fantasma.duel?.phase;
const textOf = (id: string) => elById(id).textContent;
const hasTag = () => game().account.user?.owned.includes('tag:ghost');

beforeAll(async () => {
  await fetchLaunch();
});

beforeEach(async () => {
  const drive = headless();
  game().commands.toMenu();
  enterFree(game());
  await drive.until(({ state }) => state === 'running', 20);
  // The ghost is called only once the duel exists, so the clock runs on in short waits until it
  // does.
  while (!game().fantasma.duel) await drive.clock.runUntil(new Promise((wake) => setTimeout(wake, 10)));
  await drive.backEnd.admin('ghost', 'Ana');
  await drive.until(() => phase() === 'approach', 5);
});

// A test's hook must not go on driving the car in the next one.
afterEach(() => {
  headless().beforeFrame = () => {};
  game().commands.toMenu();
});

/**
 * The countdown alone takes 3 seconds, so 8 leave room for the acceptance to get through.
 */
async function acceptAndRace(): Promise<void> {
  elById('fm-accept').click();
  await headless().until(() => phase() === 'race', 8);
}

test('a race that is won gives the tag, once, also when the server has started anew meanwhile', async () => {
  const drive = headless();
  expect([textOf('fm-title'), isUnhidden(elById('fm-acts'))]).toEqual(['Aceita o desafio?', true]);
  await acceptAndRace();
  // The hook stays for both duels: at 100 m/s the 3000 metres take about 30 seconds, within the 45
  // allowed.
  drive.beforeFrame = () => {
    game().player.speed = 100;
    game().run.ghost = 1;
  };
  // A new relay takes over in mid-race, and closing the socket cuts the client off from the old
  // one, yet the win has to count.
  const { backEnd } = drive.backEnd;
  Object.assign(backEnd, { relay: new Relay(backEnd) });
  game().mp.ws?.close();
  await drive.until(() => phase() === 'result', 45);
  expect([textOf('fm-title'), textOf('fm-sub')]).toEqual(['Você venceu', 'A tag ??? é sua para sempre.']);
  await drive.until(hasTag, 5);
  await drive.until(() => phase() === 'idle', 8);

  // The tag is owned by now, so the second win comes with granted false: lineOf gives an empty
  // line and the card hides it.
  await drive.backEnd.admin('ghost', 'Ana');
  await drive.until(() => phase() === 'approach', 5);
  await acceptAndRace();
  await drive.until(() => phase() === 'result', 45);
  expect([textOf('fm-title'), isUnhidden(elById('fm-sub'))]).toEqual(['Você venceu', false]);
});

test('a crash loses it, but not while the ghost is steering', async () => {
  const drive = headless();
  const { player } = game();
  elById('fm-accept').click();
  await drive.until(() => phase() === 'countdown', 3);
  const x = player.x;
  let swerved = 0;
  // Keeps the largest sideways shift since the countdown began; one reading at its end could miss
  // a swerve that was corrected.
  drive.beforeFrame = () => {
    if (phase() === 'countdown') swerved = Math.max(swerved, Math.abs(player.x - x));
  };
  await drive.until(() => phase() === 'race', 8);
  expect([swerved < 0.5, game().state]).toEqual([true, 'running']);
  game().commands.crash({ x: 2, z: -1 });
  await drive.until(() => phase() === 'result', 2);
  expect([textOf('fm-title'), textOf('fm-sub')]).toEqual(['Ele sumiu na neblina', 'Talvez na próxima noite.']);
});

test("somebody else's ghost stays on the road where it drives", async () => {
  elById('fm-refuse').click();
  const { duel } = game().fantasma;
  // With the player's own duel refused, this message puts another ghost on the road, 30 metres
  // ahead.
  duel?.onMsg({ a: 'ghost', d: game().run.distance + 30, x: 0 });
  await headless().advance(0.2);
  const { ghost } = duel as unknown as { ghost: FantasmaCar };
  const isSeen = () => ghost.group.visible;
  expect(isSeen()).toBe(true);
  // Checked without another frame, so leaving must hide the car at once.
  game().commands.toMenu();
  expect(isSeen()).toBe(false);
});

test('a refusal sends the ghost away', async () => {
  elById('fm-refuse').click();
  // The card has to go within the tap itself, and three more seconds must not bring the offer
  // back.
  expect([phase(), isUnhidden(elById('fm-card'))]).toEqual(['idle', false]);
  await headless().advance(3);
  expect(phase()).toBe('idle');
});
