// Evenings at the meet: the real game in the real rooms, from the card to the way back into the pit.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clear, refresh } from '@/account/client/session';
import { closeDialogs } from '@/base/dom/dialogs';
import { elById, isUnhidden } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { enterFree } from '@/online/queue/queueEntry';
import { distanceOnScreen } from '@/online/spectate/spectatedCar';
import { Relay } from '../../../server/online/Relay';
import { TestClient } from '../../../server/testing/TestRelay';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { pressAt } from '../../../tests/support/game/pageWords';

/**
 * Plays whole evenings of the meet through the page's own buttons, with the other guests as bare
 * relay clients that send messages but run no game. Each test sets the clock, enters the room, and
 * waits on the game's state before its next step. A hook before every frame does the player's part
 * in a heat. Tests close the card and cut their guests at the end, so that the room is left
 * behind.
 */
const headless = useHeadlessGame({ account: 'Ana' });
const panel = () => elById('qn-body').textContent ?? '';

beforeEach(() => {
  vi.stubGlobal('confirm', () => true);
  const drive = headless();
  const { game } = drive;
  drive.beforeFrame = () => {
    if (game.state !== 'running') return;
    // Taken once, from the first running frame, and kept for the rest of the test.
    drive.keepClearAt ??= game.player.x;
    if (game.cambio.active && game.cambio.box.perfectNow) game.cambio.pendUp = 1;
    // A good drift, which the wheel of a test cannot hold. It takes its time, or the relay would not believe it.
    if (game.player.drift2 && game.run.raceTime > 60) game.player.drift2.chain.banked = 640;
  };
});

// `keepClearAt` has to be null again, or `??=` would keep the last test's position for the next
// one.
afterEach(() => {
  const drive = headless();
  drive.keepClearAt = null;
  drive.beforeFrame = () => {};
});

/**
 * The time decides which trials the room offers. The room counts as entered only when the pit
 * stands behind the menu and its venue is in the scene, so callers may read the pit's road
 * straight away.
 */
async function enterRoom(time: string): Promise<void> {
  const drive = headless();
  drive.backEnd.setTime(time);
  await drive.game.screens.meet.ui.open();
  await drive.until(() => document.querySelector('#qn-enter'));
  pressAt('#qn-enter');
  await drive.until(({ qnGlue }) => qnGlue.backdrop.on && qnGlue.venue);
}

/**
 * Seed and circuit together tell whether two moments are on the same road.
 */
const road = ({ route }: Game) => [route.seed, route.circuit?.id];

// `metres` is the least distance driven at the end: 402 is the drag's goal, while the drift is
// ended by its clock and so asks for 0.
test.each([
  { heat: 'drag', night: '2026-10-29 20:05', metres: 402, popup: 'Chegada!', result: /Seu tempo: \d+,\d{3} s/ },
  { heat: 'drift', night: '2026-10-29 20:30', metres: 0, popup: 'Fim da bateria!', result: /Seu drift: 640 pts/ },
  { heat: 'kart', night: '2026-11-05 20:05', metres: 8640, popup: 'Bandeirada!', result: /Sua melhor volta: \d/ },
])('$heat: called from the pit, driven to its end, and back with a result', { timeout: 120_000 }, async (evening) => {
  const { heat, night, metres, popup, result } = evening;
  const drive = headless();
  const { game } = drive;
  await enterRoom(night);
  const pitRoad = road(game);
  // Matches the queue button that names this trial, or one that names none.
  pressAt(`[data-act="fila"]:is([data-prova="${heat}"], :not([data-prova]))`);
  await drive.until(() => document.querySelector('#qn-call:not(.hidden)'));
  pressAt('#qn-pronto');

  await drive.until(({ state }) => state === 'running', 30);
  // The drag and the kart are driven in the pit's own venue, so their heat must keep the pit's
  // road. The drift is left out of this comparison.
  if (heat !== 'drift') expect(road(game)).toEqual(pitRoad);
  expect([game.cambio.active, game.player.drift2 !== null]).toEqual([heat === 'drag', heat === 'drift']);
  await drive.until(({ state }) => state !== 'running', 300);
  expect(game.hud.notices.popupTitle.textContent).toBe(popup);
  expect(game.run.distance).toBeGreaterThanOrEqual(metres);
  expect(game.traffic.cars).toEqual([]);

  await drive.until(({ state, qnGlue }) => state === 'menu' && qnGlue.backdrop.on, 40);
  expect(panel()).toMatch(result);
  game.screens.meet.ui.close();
  await drive.until(({ qnGlue, mp }) => !qnGlue.backdrop.on && !mp.qn);
  // Leaving the room must empty the stored venues and the crowd, and take away the pit's road. The
  // crowd itself has to exist still: without it the middle value would be undefined, not 0.
  expect([game.qnGlue.venues.size, game.qnGlue.crowd?.items.length, game.route.seed]).toEqual([0, 0, undefined]);
});

/**
 * `dev` is made from the name, so guests in one test need different names to come as different
 * devices.
 */
async function otherGuest(name: string): Promise<TestClient> {
  const { backEnd } = headless();
  const { token } = await backEnd.signUp(name);
  const guest = new TestClient(backEnd, '/quinta?s=1');
  await guest.send({ t: 'qn', act: 'join', token, look: {}, dev: `device0of0${name.toLowerCase()}` });
  return guest;
}

test('whoever is over the line watches the rest from the pit, and its board', { timeout: 120_000 }, async () => {
  const drive = headless();
  const { game } = drive;
  await enterRoom('2026-10-29 21:00');
  // While the room waits for somebody who does not answer, two others queue behind them.
  const [caio, bia] = [await otherGuest('Caio'), await otherGuest('Bia')];
  await caio.send({ t: 'qn', act: 'fila', prova: 'drag' });
  // Caio must have been called before the player queues; otherwise the player might be called
  // along with him, and not with Bia.
  await drive.until(() => caio.all('qn').some(({ ev }) => ev === 'chamada'));
  pressAt('[data-prova="drag"]');
  await bia.send({ t: 'qn', act: 'fila', prova: 'drag' });
  await drive.until(() => document.querySelector('#qn-call:not(.hidden)'), 30);
  await bia.send({ t: 'qn', act: 'pronto' });
  pressAt('#qn-pronto');

  await drive.until(({ state }) => state === 'running', 30);
  // The earlier hook still has to run inside the new one, since it makes the player's upshifts.
  const steer = drive.beforeFrame;
  drive.beforeFrame = () => {
    steer();
    // A third of a metre a frame is 20 m/s at 60 frames a second. The 402 m take her about 1,200
    // frames, which leaves time to watch her after the player has finished.
    if (bia.d < 402) bia.moveTo(bia.d + 20 / 60);
  };
  await drive.until(({ state }) => state === 'spectating' && document.getElementById('spec-cam'), 30);
  // Each click moves on to another camera, so the loop clicks until the pit's comes round.
  while (game.spectate.specCam !== 'pit') elById('spec-cam').click();
  await drive.until(({ qnGlue }) => qnGlue.pinned, 20);
  await drive.advance(1);
  // The player's own distance rests at 472, 70 past the goal of 402, while the picture follows
  // Bia's distance, as the next check shows.
  expect([game.run.distance, game.spectate.specName]).toEqual([472, 'Bia']);
  expect(Math.abs(distanceOnScreen(game) - bia.d)).toBeLessThan(30);
  expect(elById('qn-hud').textContent).toContain('Quinta Corvena');
  await drive.until(() => bia.d >= 402, 30);
  bia.done('finish', 20);
  await drive.until(({ state, qnGlue }) => state === 'menu' && qnGlue.backdrop.on, 60);
  expect(game.qnGlue.pinned).toBe(false);
  game.screens.meet.ui.close();
  for (const guest of [caio, bia]) guest.cut();
  await drive.advance(1);
});

test("whoever waits in the pit watches the others' heat, and may leave it", { timeout: 120_000 }, async () => {
  const drive = headless();
  const { game } = drive;
  await enterRoom('2026-11-05 20:05');
  const drivers = [await otherGuest('Edu'), await otherGuest('Fia')];
  const driveHeat = async () => {
    // In the second round the hook of the first would still be sending positions, and the heat
    // would be on view before the check that the game stays in the menu.
    drive.beforeFrame = () => {};
    for (const driver of drivers) await driver.send({ t: 'qn', act: 'fila', prova: 'kart' });
    const calls = () => drivers[0].all('qn').filter(({ ev }) => ev === 'chamada').length;
    // The guest keeps the calls of earlier heats, so only a count above this one proves a new
    // call. In the second round, looking for any call would succeed at once.
    const before = calls();
    await drive.until(() => calls() > before, 30);
    for (const driver of drivers) await driver.send({ t: 'qn', act: 'pronto' });
    // The karts are ghosts, and nobody sees them before their games have loaded the road.
    await drive.until(({ online }) => online.match, 30);
    await drive.advance(7);
    expect(game.state).toBe('menu');
    // Standing at 0 is enough: it is the first position from the drivers that lets the player's
    // game start watching.
    drive.beforeFrame = () => {
      for (const driver of drivers) driver.moveTo(0);
    };
    await drive.until(({ state }) => state === 'spectating', 30);
  };
  await driveHeat();
  expect([game.online.watchOnly, game.spectate.specName, game.spectate.specCam]).toEqual([true, 'Edu', 'pit']);
  await drive.until(() => isUnhidden(elById('qn-hud')), 5);
  expect([isUnhidden(elById('qn-ui')), elById('qn-hud').textContent]).toEqual([
    false,
    expect.stringContaining('Quinta'),
  ]);
  for (const driver of drivers) driver.done('crash');
  await drive.until(({ state, qnGlue }) => state === 'menu' && qnGlue.backdrop.on, 30);
  expect(isUnhidden(elById('qn-ui'))).toBe(true);

  await driveHeat();
  game.hud.slots.onQuit();
  // The drivers go on sending positions meanwhile, so this shows that the player who left is not
  // drawn back into watching.
  await drive.advance(5);
  expect([game.state, isUnhidden(elById('qn-ui'))]).toEqual(['menu', true]);
  for (const driver of drivers) driver.done('crash');
  await drive.until(({ qnGlue }) => qnGlue.sala?.st === 'livre', 20);
  game.screens.meet.ui.close();
  for (const driver of drivers) driver.cut();
  await drive.advance(1);
});

/** The two wait for the same trial, and are called together. */
async function driveHeatWith(name: string): Promise<TestClient> {
  const drive = headless();
  const rival = await otherGuest(name);
  pressAt('[data-act="fila"]');
  // The rival takes the trial of the pit's venue, so the helper works on any evening. It needs the
  // player to be in the room already.
  await rival.send({ t: 'qn', act: 'fila', prova: drive.game.qnGlue.trial?.prova });
  await drive.until(() => document.querySelector('#qn-call:not(.hidden)'), 30);
  await rival.send({ t: 'qn', act: 'pronto' });
  pressAt('#qn-pronto');
  await drive.until(({ state }) => state === 'running', 60);
  return rival;
}

test('whoever gives a heat up is back at the panel, and another road leads out of the room', async () => {
  const drive = headless();
  const { game } = drive;
  await enterRoom('2026-11-19 20:05');
  const davi = await driveHeatWith('Davi');
  expect(isUnhidden(elById('qn-ui'))).toBe(false);
  game.hud.slots.onQuit();
  // Checked with no frame in between: quitting must bring back the menu and the panel at once.
  expect([game.state, isUnhidden(elById('qn-ui'))]).toEqual(['menu', true]);

  // As from a call in the chat.
  enterFree(game);
  await drive.until(({ state, online }) => state === 'running' && online.mode === 'free', 20);
  expect([game.mp.qn, game.qnGlue.sala, isUnhidden(elById('qn-ui'))]).toEqual([null, null, false]);
  game.commands.toMenu();
  davi.cut();
  await drive.advance(1);
});

test('a heat that has lost its link is over with that of the others, and paid', async () => {
  const drive = headless();
  const { game } = drive;
  await enterRoom('2026-11-19 20:35');
  const hugo = await driveHeatWith('Hugo');
  // Read before the link is cut, because the heat must add exactly one race to this count.
  const { races = 0 } = game.account.user ?? {};
  game.mp.ws?.close();
  await drive.advance(4);
  hugo.done('crash');
  await drive.until(({ state, qnGlue }) => state === 'menu' && qnGlue.backdrop.on, 15);
  await drive.until(() => game.account.user?.races === races + 1, 5);
  game.screens.meet.ui.close();
  hugo.cut();
  await drive.advance(1);
});

test('a restart of the server costs nobody their turn, and a heat that it has forgotten does not start', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  const restart = async () => {
    // A new relay over the same back end stands for the restart: what the old one held only in
    // itself is gone.
    Object.assign(backEnd.backEnd, { relay: new Relay(backEnd.backEnd) });
    game.mp.ws?.close();
    // The loss has to be seen first. `tries` is still 0 just after the socket closes, so waiting
    // for 0 alone could pass before any reconnection.
    await drive.until(({ mp }) => mp.qn?.tries === 1);
    await drive.until(({ mp }) => mp.qn?.tries === 0, 5);
  };
  await enterRoom('2026-11-19 21:15');
  pressAt('[data-act="fila"]');
  // The room must have confirmed the place in the queue before the restart, or there would be no
  // turn to keep.
  await drive.until(({ qnGlue }) => qnGlue.sala?.prova);
  await restart();
  await drive.until(() => document.querySelector('#qn-call:not(.hidden)'), 30);
  pressAt('#qn-pronto');
  await drive.until(({ online }) => online.match, 5);
  await restart();
  // Long enough for a start that is still pending to show itself; the match has to be dropped and
  // the panel shown instead.
  await drive.advance(12);
  expect([game.state, game.online.match, isUnhidden(elById('qn-ui'))]).toEqual(['menu', null, true]);
  game.screens.meet.ui.close();
  await drive.advance(1);
});

test('whoever signs out in a heat leaves the room after it', async () => {
  const drive = headless();
  const { game } = drive;
  await enterRoom('2026-11-19 21:00');
  const gil = await driveHeatWith('Gil');
  // Kept because signing out clears the account; it is put back below to sign Ana in again.
  const { token } = game.account;
  clear(game.account);
  expect(game.state).toBe('running');
  game.hud.slots.onQuit();
  // Signing out left the heat running, so it is the quit that closes the room's link and forgets
  // the room.
  expect([game.state, game.mp.qn, game.qnGlue.sala]).toEqual(['menu', null, null]);
  game.account.token = token;
  await refresh(game.account);
  game.screens.meet.ui.close();
  gil.cut();
  await drive.advance(1);
});

test('a card that a race has closed opens again', async () => {
  const drive = headless();
  const { ui } = drive.game.screens.meet;
  const isOpen = () => isUnhidden(elById('qn-ui'));
  ui.open();
  // This hides the card without going through `ui.close()`, so the card's own state must not stop
  // the next `open()`.
  closeDialogs();
  expect(isOpen()).toBe(false);
  ui.open();
  expect(isOpen()).toBe(true);
  ui.close();
  await drive.advance(1);
});

test('whoever closes the card on the way into the room is not taken there', async () => {
  const drive = headless();
  const { game } = drive;
  drive.backEnd.setTime('2026-11-26 20:05');
  game.screens.meet.ui.open();
  await drive.until(() => document.querySelector('#qn-enter'));
  pressAt('#qn-enter');
  // Closed in the same turn as the press, with nothing awaited between, so that entering is still
  // under way. The time that passes next would let a late entry show.
  game.screens.meet.ui.close();
  await drive.advance(1);
  expect([game.mp.qn, game.qnGlue.sala]).toEqual([null, null]);
});
