// Whole duels of the real game on the real back end, against a scripted rival: from the hub to the points.
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { elById, isLaidOut, isUnhidden } from '@/base/dom/elements';
import { logRun } from '../../../server/runs/runLog';
import { TestClient } from '../../../server/testing/TestRelay';
import { TEST_TIME, type TestPlayer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { wordsOf } from '../../../tests/support/game/pageWords';
import { raceAgain } from '../party/partyLaunch';
import { openRankedHub } from './rankedEntry';

const A_RUN = {
  distance: 1000,
  seconds: 30,
  nearMisses: 0,
  bestCombo: 0,
  escapes: 0,
  boostTime: 0,
  mode: 'classic',
  model: 'falke',
} as const;
const STATE_EVERY_FRAMES = 6;

const headless = useHeadlessGame({ account: 'Ana' });
const game = () => headless().game;
const toasts = () => game().hud.notices.toasts.textContent;

let bia: TestPlayer;
let rival: TestClient;

function letRace(accountId: number): void {
  const { backEnd } = headless().backEnd;
  for (let run = 0; run < 3; run++) logRun(backEnd, { ...A_RUN, accountId, startedAt: TEST_TIME }, 0);
}

beforeAll(async () => {
  const drive = headless();
  bia = await drive.backEnd.signUp('Bia');
  const ana = drive.backEnd.backEnd.store.column<number>`SELECT id FROM accounts WHERE name = 'Ana'`[0];
  for (const id of [ana, bia.id]) letRace(id);
  await drive.clock.runUntil(drive.game.screens.online.warm());
  await drive.clock.runUntil(drive.game.screens.ranked.warm());
  await drive.clock.runUntil(drive.game.screens.rankedLobby.warm());
});

/** From the go on the rival drives, and nothing gets into Ana's way. */
beforeEach(() => {
  const drive = headless();
  let frames = 0;
  drive.beforeFrame = () => {
    const { state, online, player, traffic } = game();
    if (++frames % STATE_EVERY_FRAMES === 0 && online.match && rival.speed) rival.moveTo(rival.d + rival.speed / 10);
    if (state !== 'running') return;
    drive.keepClearAt ??= player.x;
    traffic.sync.noScript = true;
  };
});

afterEach(() => {
  headless().keepClearAt = null;
  if (rival.isOpen) rival.cut();
  game().commands.toMenu();
});

/** The two are told of each other. */
async function meetRival(): Promise<void> {
  const drive = headless();
  openRankedHub(game());
  await drive.until(() => isLaidOut(elById('rk-home')));
  await drive.advance(1);
  elById('rk-go').click();
  await drive.until(() => wordsOf('rk-qinfo')?.includes('piloto na fila do 1x1'));
  rival = new TestClient(drive.backEnd);
  await rival.send({ t: 'queue', mode: 'ranked', size: 1, token: bia.token, fx: 1, tk: 1, bm: 3 });
  await drive.until(({ online }) => online.match);
  expect(wordsOf('rk-found')).toContain('Partida encontrada!');
}

/** To the countdown of a duel. */
async function findDuel(): Promise<void> {
  await meetRival();
  await headless().until(({ state }) => state === 'countdown', 15);
}

async function startDuel(): Promise<void> {
  await findDuel();
  await rival.send({ t: 'lp' });
  await headless().until(({ state }) => state === 'running', 15);
  rival.speed = 40;
}

/** For so long no socket gets through. The way back is measured by the wall clock, which here goes with the game's. */
async function cutLine(seconds: number, { silently = false } = {}): Promise<void> {
  const { WebSocket } = globalThis;
  class DeadSocket {
    readonly OPEN = 1;
    readonly readyState = 0;
    close(): void {}
  }
  Object.assign(globalThis, { WebSocket: DeadSocket });
  const ahead = Date.now() - performance.now();
  const wallClock = vi.spyOn(Date, 'now').mockImplementation(() => ahead + performance.now());
  if (silently) silence(game().mp.ws);
  else game().mp.ws?.close();
  await headless().advance(seconds);
  Object.assign(globalThis, { WebSocket });
  wallClock.mockRestore();
}

/** The network dies, and no socket is closed by that. */
function silence(socket: WebSocket | null): void {
  Object.assign(socket ?? {}, { send() {}, onmessage: null });
}

test('the start waits for a rival who still loads, and the win brings its points', async () => {
  const drive = headless();
  await findDuel();
  await drive.until(() => toasts()?.includes('Esperando o rival carregar a pista'), 8);
  await drive.advance(4);
  expect(game().state).toBe('countdown');
  await rival.send({ t: 'lp' });
  await drive.until(({ state }) => state === 'running', 6);
  expect(game().run.distance).toBe(0);
  rival.speed = 40;
  await drive.advance(4);
  rival.done('crash');
  await drive.until(({ hud }) => hud.current === 'mpresults', 10);
  await drive.advance(2);
  expect(wordsOf('rk-res')).toContain('Duelo Ranqueado · Vitória');
  expect(wordsOf('rk-res')).toContain('+25 PR');
  expect(game().ranked.view?.me).toMatchObject({ pr: 1025, games: 1 });

  const lobbyOffersDuo = () => isUnhidden(elById('duo-banner'));
  expect(lobbyOffersDuo()).toBe(false);
  raceAgain(game());
  expect(lobbyOffersDuo()).toBe(true);
  await drive.until(({ mp }) => mp.searching);
  expect(isLaidOut(elById('rk-search'))).toBe(true);
  for (const button of document.querySelectorAll<HTMLElement>('#rk-cancel')) button.click();
  expect([game().mp.searching, isLaidOut(elById('rk-home'))]).toEqual([false, true]);

  // A friend's race, watched next, ends on the same screen.
  const duel = game().online.lastMatch;
  if (duel) game().mp.events.onMatch?.({ ...duel, wt: 1 });
  expect(isUnhidden(elById('rk-res'))).toBe(false);
});

test('a double tap on the way out starts no new search, and a folded one that is lost leaves its reason', async () => {
  const drive = headless();
  openRankedHub(game());
  await drive.until(() => isLaidOut(elById('rk-home')));
  await drive.advance(1);
  for (const id of ['rk-go', 'rk-cancel', 'rk-go']) elById(id).click();
  expect([game().mp.searching, isLaidOut(elById('rk-home'))]).toEqual([false, true]);
  await drive.advance(1);
  elById('rk-go').click();
  await drive.until(({ mp }) => mp.searching);
  elById('rk-min').click();
  game().mp.ws?.close();
  await drive.until(({ queue }) => !queue.queueMin);
  openRankedHub(game());
  await drive.until(() => isLaidOut(elById('rk-home')));
  expect(wordsOf('rk-play')).toContain('A conexão com o servidor caiu.');
});

test('a duel that is lost pays a little too, and the lobby shows it', async () => {
  const drive = headless();
  const ana = drive.backEnd.withToken(game().account.token ?? '');
  const wallet = async () => (await ana.ok('GET /api/me', { ft: '' })).user?.gold ?? 0;
  await startDuel();
  const before = await wallet();
  game().commands.crash({ x: 2, z: -1 });
  await drive.until(({ hud }) => hud.current === 'mpresults', 20);
  await drive.advance(3);
  expect((await wallet()) - before).toBeGreaterThanOrEqual(20);
  expect(game().account.user?.gold).toBe(await wallet());
});

test('a line that is cut for ten seconds costs nothing', async () => {
  const drive = headless();
  await startDuel();
  await drive.advance(3);
  await cutLine(10);
  await drive.until(({ mp }) => !mp.rkReconnecting, 9);
  expect([game().state, toasts()]).toEqual(['running', expect.stringContaining('a partida continua')]);
  rival.done('crash');
  await drive.until(({ hud }) => hud.current === 'mpresults', 20);
  await drive.advance(2);
  expect(wordsOf('rk-res')).toContain('Vitória');
});

test('one that breaks before the start and is dead through it costs nothing either', async () => {
  const drive = headless();
  await meetRival();
  // The last run is still there.
  game().run.distance = 1200;
  game().mp.ws?.close();
  await drive.until(({ state }) => state === 'countdown', 15);
  await rival.send({ t: 'lp' });
  await cutLine(9, { silently: true });
  expect(game().run.distance).toBeGreaterThan(50);
  await drive.until(({ state }) => state === 'countdown', 5);
  await drive.until(({ state }) => state === 'running', 5);
  rival.speed = 40;
  await drive.advance(4);
  expect(Math.abs(game().run.distance - rival.d)).toBeLessThan(60);
  rival.done('crash');
  await drive.until(({ hud }) => hud.current === 'mpresults', 20);
  await drive.advance(2);
  expect(wordsOf('rk-res')).toContain('Vitória');
});

test('a crash without a line is told after it, with the distance of the one who crashed', async () => {
  const drive = headless();
  await startDuel();
  await drive.advance(5);
  const { distance } = game().run;
  game().commands.crash({ x: 2, z: -1 });
  await cutLine(12, { silently: true });
  rival.speed = 50;
  await drive.until(({ hud }) => hud.current === 'mpresults', 20);
  const own = rival.last('standings')?.list.find(({ name }) => name === 'Ana');
  expect([own?.reason, Math.round(own?.d ?? 0)]).toEqual(['crash', Math.round(distance)]);
});

test('one that is cut for thirty seconds loses the duel', async () => {
  const drive = headless();
  await startDuel();
  await drive.advance(3);
  await cutLine(30);
  expect([game().state, game().online.match]).toEqual(['menu', null]);
  await drive.until(() => rival.all('rk').some(({ a }) => a === 'res'), 10);
  expect(rival.all('rk').find(({ a }) => a === 'res')).toMatchObject({ me: { won: true } });
});
