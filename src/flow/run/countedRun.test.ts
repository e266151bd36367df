/*
 * Drives runs through a headless game and its back end, and checks what each leaves behind: gold,
 * places in the rankings, requests waiting in the retry queue, and the offer to revive. A test
 * signs up or stays a guest, drives to a distance, crashes or leaves, and then waits for the page
 * or the account to show the result. Dead lines and lost answers are made by replacing fetch for a
 * while. The game is shared, so each test starts from the menu, signed out and without a device
 * record.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { login, logout, register } from '@/account/api/signIn';
import { readRetry } from '@/account/client/retryQueue';
import { refresh } from '@/account/client/session';
import { elById } from '@/base/dom/elements';
import { lookFrom } from '@/cars/owned/pageLooks';
import { takeLook } from '@/garage/look/applyLook';
import { revokeSessions } from '../../../server/account/sessions';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { pause } from './pause';
import { toMenu } from './returnToMenu';

const headless = useHeadlessGame();

/**
 * An element counts as hidden when it or anything around it has the class, so a button inside a
 * closed panel is not shown.
 */
const shown = (id: string): boolean => elById(id).closest('.hidden') === null;
const says = (id: string, text: string) => headless().until(() => elById(id).textContent?.includes(text), 10);

/**
 * Counts on through the whole file, so that no two sign-ups ask for the same name.
 */
let players = 0;

/**
 * The wallet is filled on the server after the sign-up, so the game needs the refresh to know what
 * it can spend.
 */
async function signUp(wallet = {}): Promise<void> {
  const { game, backEnd } = headless();
  const name = `Piloto${++players}`;
  await register(game.account, name, 'senha-de-teste', true);
  backEnd.give(name, wallet);
  await refresh(game.account);
}

/**
 * The distance is that of the whole run, not a further stretch. From the menu a new run begins;
 * otherwise the present one goes on and the card is ignored, as after a revive.
 */
async function driveTo(metres: number, card = 'mode-classic'): Promise<void> {
  const drive = headless();
  if (drive.game.state === 'menu') elById(card).click();
  drive.keepClearAt = drive.game.player.x;
  await drive.until(({ run }) => run.distance > metres);
}

/**
 * The point that settleHits gives for a wall on the side of growing x. The command goes past its
 * checks, so neither immunity nor a forgiven crash can swallow the hit.
 */
function hitTheWall(): void {
  const { game } = headless();
  game.commands.crash({ x: game.player.x + 2, z: -1 });
}

/**
 * Stops at whichever comes first, the end of the run or the offer to revive. In the second case
 * the run is not over yet.
 */
async function crashAt(metres: number, card?: string): Promise<void> {
  await driveTo(metres, card);
  hitTheWall();
  await headless().until(({ state }) => state === 'gameover' || shown('revive'));
}

// The run is left before the logout, while its account is still signed in. The device's record
// outlives an account and has to be cleared by hand.
beforeEach(async () => {
  const { game } = headless();
  toMenu(game);
  if (game.account.user) await logout(game.account);
  game.bests.best = 0;
});

test("a guest's run earns gold, and each ranking gets its longest with the account that follows, also after a reload", async () => {
  const drive = headless();
  await crashAt(520);
  const longest = Math.floor(drive.game.run.distance);
  await says('go-coins', 'Você tem 5 de ouro esperando');
  toMenu(drive.game);
  await crashAt(250, 'mode-daily');
  await says('go-online', 'Entre na sua conta');
  await signUp();
  await says('go-online', 'Desafio do dia: você está em 1º');
  // One gold for each full 100 metres: 5 for the 520 and 2 for the 250 of the daily run make 7.
  // The record is that of the classic run.
  await drive.until(({ account }) => account.user?.gold === 7);
  expect([drive.game.account.user?.best, shown('go-coins')]).toEqual([longest, false]);
});

test('a guest whose line is dead at the end of the run is paid after the sign-up', async () => {
  const drive = headless();
  await driveTo(520);
  const cut = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('cut'));
  hitTheWall();
  await drive.until(({ state }) => state === 'gameover');
  // Gives the sending time to fail while the line is still dead.
  await drive.advance(1);
  cut.mockRestore();
  await signUp();
  await drive.until(
    ({ account, run }) => account.user?.gold === 5 && account.user.best === Math.floor(run.distance),
    5,
  );
});

/** As when the player looks at a message, or locks the phone: timers go on, for a while at least. */
async function lookAway(seconds = 0): Promise<void> {
  // The page hears of a change through the event and then reads the property, so the event is sent
  // twice: once while hidden, once after the real value is back.
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  await headless().advance(seconds);
  hidden.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
}

test('whoever puts the phone away at the crash is still offered to drive on, and the run counts if they never come back', async () => {
  const drive = headless();
  const { game } = drive;
  await signUp({ gold: 1000 });
  await driveTo(300);
  hitTheWall();
  await lookAway(3);
  const written = readRetry();
  // The run is already written down while the offer still stands, in case the player never
  // returns. Reviving must empty the queue again, or a run that goes on would count as ended.
  expect([shown('revive'), written.length]).toEqual([true, 2]);
  elById('revive-go').click();
  await drive.until(({ state }) => state === 'running', 5);
  expect(readRetry()).toEqual([]);

  await driveTo(600);
  hitTheWall();
  // Longer than the offer lasts: it still stands after 5 seconds in the test of two revives, and
  // is gone after 6.1.
  await lookAway(6.1);
  await says('go-online', 'Novo recorde no ranking online!');
  expect([game.state, game.account.user?.best]).toEqual(['gameover', 600]);
});

test('a run that began without a line has one ticket, whether its crash is undone or not', async () => {
  const drive = headless();
  const { runs } = drive.game.account;
  await signUp();
  // Cut before the start and mended before the crash, so the run begins without an answer from the
  // server.
  const cut = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('cut'));
  await driveTo(300);
  cut.mockRestore();
  hitTheWall();
  await drive.until(() => readRetry().length === 2, 5);
  // An entry without a ticket becomes false and fails the comparison below, instead of being left
  // out unnoticed.
  const written = readRetry().map(({ body }) => 'ticket' in body && body.ticket);
  elById('revive-no').click();
  const ticket = await runs.papers.ticket;
  expect(written).toEqual([ticket, ticket]);
});

test.each(['before', 'during'])(
  'a run is paid at the next sign-in when another device has ended the session %s it',
  async (when) => {
    const drive = headless();
    const { account } = drive.game;
    await signUp();
    // Kept now, because the user is null once the game learns that the session has ended.
    const { id = 0, name = '' } = account.user ?? {};
    if (when === 'during') await driveTo(100);
    revokeSessions(drive.backEnd.backEnd, id);
    // Tells the game in the middle of the run. In the other case it has to find out by its own
    // requests.
    if (when === 'during') await refresh(account);
    await crashAt(520);
    await says('go-online', 'sua sessão terminou');
    expect([account.user, shown('go-login')]).toEqual([null, true]);
    await login(account, name, 'senha-de-teste');
    await drive.until(({ run }) => account.user?.gold === 5 && account.user.best === Math.floor(run.distance), 5);
    await says('go-online', 'Novo recorde no ranking online!');
  },
);

test('gold that could not be handed over at the sign-up comes with a later answer', async () => {
  const drive = headless();
  await crashAt(520);
  await says('go-coins', 'de ouro esperando');
  // Taken before the spy is set, or the mock would call itself.
  const realFetch = fetch;
  const network = vi.spyOn(globalThis, 'fetch');
  network.mockImplementation((url, init) =>
    `${url}`.includes('guest/claim') ? Promise.reject() : realFetch(url, init),
  );
  await signUp();
  await drive.advance(1);
  network.mockRestore();
  expect(drive.game.account.user?.gold).toBe(0);
  await refresh(drive.game.account);
  await drive.until(({ account }) => account.user?.gold === 5, 10);
});

test('two revives, in gold and then in gems, and no third; the whole run is paid and recorded', async () => {
  const drive = headless();
  const { game } = drive;
  await signUp({ gold: 270, gems: 30 });
  for (const [metres, price] of [
    [700, 'coin 150'],
    [1000, 'gem 25'],
  ] as const) {
    await crashAt(metres);
    await drive.advance(5);
    expect(`${elById('revive-ico').className} ${elById('revive-cost').textContent}`).toBe(price);
    // It is paid for, and the answer gets lost.
    const realFetch = fetch;
    const cut = vi.spyOn(globalThis, 'fetch');
    // The first request reaches the server and is paid, but its answer is thrown away. Later ones
    // pass normally, and the final wallet shows that trying again did not charge twice: 270 - 150
    // = 120 gold, 30 - 25 = 5 gems.
    cut.mockImplementationOnce((...request) => realFetch(...request).then(() => Promise.reject(new TypeError('cut'))));
    elById('revive-go').click();
    await drive.until(({ state }) => state === 'running', 5);
    cut.mockRestore();
    drive.keepClearAt = null;
    // Puts a car in the way, with the lane no longer kept clear: right after a revive a hit must
    // not end the run.
    drive.placeCar('sedan', 0);
    await drive.advance(2);
    expect(game.state).toBe('running');
  }
  await crashAt(1310);
  await says('go-coins', '+13 de ouro');
  await drive.advance(2);
  // 13 for the run and 50 for the second level, which it reached.
  expect(game.account.user).toMatchObject({
    gold: 120 + 13 + 50,
    gems: 5,
    races: 1,
    best: Math.floor(game.run.distance),
  });
  const kinds = drive.backEnd.backEnd.store.column`SELECT DISTINCT kind FROM driving_samples`;
  expect(kinds).toEqual(expect.arrayContaining(['perfil', 'estilo']));
});

test('while a revive is being paid nothing ends the run, and an offer left alone ends it', async () => {
  const drive = headless();
  await signUp({ gold: 120, gems: 10 });
  await crashAt(200);
  const realFetch = fetch;
  // Replaced at once, since a promise runs its function while it is being made. Each request then
  // waits until the test calls answer.
  let answer = () => {};
  const held = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const slow = vi.spyOn(globalThis, 'fetch').mockImplementation((...request) => held.then(() => realFetch(...request)));
  elById('revive-go').click();
  elById('revive-no').click();
  window.__corvenaBack?.();
  // Longer than an offer left alone would last, so neither its end, the refusal nor going back may
  // overtake the payment.
  await drive.advance(10);
  answer();
  slow.mockRestore();
  await drive.until(({ state }) => state === 'running', 5);

  await crashAt(400);
  // The second revive costs gems, 25 in the test above, and this player has 10.
  expect([elById<HTMLButtonElement>('revive-go').disabled, shown('revive-need')]).toEqual([true, true]);
  await drive.advance(6.1);
  expect([drive.game.state, shown('revive')]).toEqual(['gameover', false]);
});

test('the daily road and its traffic are the same each time, without revive and without a record', async () => {
  const { game } = headless();
  await signUp({ gold: 1000 });
  const roads = [];
  // The first run, of 320, is the best of the day. The second stops at 200, so the page names the
  // earlier one, whose number begins with 3.
  for (const pos of ['seu melhor de hoje', 'seu melhor: 3']) {
    await driveTo(10, 'mode-daily');
    const cars = game.traffic.cars
      .filter(({ z }) => z < -100 && z > -350)
      .map(({ sched }) => `${sched?.id} ${sched?.s}`);
    roads.push([cars.sort(), game.route.segmentAt(2000)]);
    await crashAt(roads.length === 1 ? 320 : 200);
    await says('go-online', pos);
    // The player has 1000 gold, so it is not for want of money that no revive is offered.
    expect([game.state, game.bests.best, game.account.user?.best, shown('go-best')]).toEqual(['gameover', 0, 0, false]);
    toMenu(game);
  }
  expect(roads[1]).toEqual(roads[0]);
  // Two empty lists would be equal as well.
  expect(roads[0][0]).not.toEqual([]);
  expect([game.dailyRun, game.traffic.synced]).toEqual([false, false]);
});

test("a run left from the pause is sent when it beats the account's record, whatever the device holds", async () => {
  const drive = headless();
  await signUp();
  // Far above the 300 to be driven: the device's record must neither hold back the sending nor be
  // lowered by it.
  drive.game.bests.best = 5000;
  await driveTo(300);
  pause(drive.game);
  toMenu(drive.game);
  await drive.until(({ account }) => account.user?.best, 5);
  expect([drive.game.account.user?.best, drive.game.bests.best]).toEqual([300, 5000]);
});

test('only a run that enters the ranking is told whom it passes there', async () => {
  const { game } = headless();
  const isTold: boolean[] = [];
  for (const model of ['aero', 'fantasma'] as const) {
    takeLook(game, lookFrom({ model }));
    await driveTo(100);
    isTold.push(game.rankGoal.active);
    toMenu(game);
  }
  // The game is shared, so the usual look is put back before anything can fail.
  takeLook(game, lookFrom({}));
  expect(isTold).toEqual([true, false]);
});
