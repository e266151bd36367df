/*
 * Drives the headless game against a back end with filled rankings, and checks when the goal board
 * appears, which place it shows and when it stays away. The scores are entered once, straight into
 * the back end, and every test shares them. Each test then starts a run and reads the board from
 * the page's elements. Afterwards the replaced globals and mocks are undone and the game goes back
 * to the menu, where the next test begins.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { insertAccount } from '../../../server/account/accounts';
import { enterScore } from '../../../server/ranking/scores';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { toMenu } from '../../flow/run/returnToMenu';
import { refreshDaily } from '../daily/dailyCard';

const headless = useHeadlessGame();
const boardShown = () => isUnhidden(elById('rank-goal'));
const place = () => elById('rg-pos').textContent;

/** Eleven players, from 1,100 m down to 100 m; only the first three have driven today's challenge. */
beforeAll(() => {
  const { backEnd } = headless().backEnd;
  for (let n = 1; n <= 11; n++) {
    const form = { name: `Piloto${n}`, passHash: null, terms: '', dev: '', seg: '', invitedBy: null };
    const run = { value: 1200 - 100 * n, seconds: 30, car: '', startedAt: backEnd.clock.now() };
    const score = { ...run, accountId: insertAccount(backEnd, form) };
    enterScore(backEnd, 'solo', score);
    if (n <= 3) enterScore(backEnd, 'daily', score);
  }
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  toMenu(headless().game);
});

test('a run climbs the real ranking from 12th to 9th, and is told whom it passed', async () => {
  const drive = headless();
  drive.game.commands.startMode('classic');
  drive.keepClearAt = drive.game.player.x;
  await drive.until(boardShown, 5);
  // All eleven are ahead at the start, and the player comes after them.
  expect(place()).toBe('12º');
  // Piloto9 holds 300 m and a tie is no pass, so 9th place comes just beyond 300 m.
  await drive.until(() => place() === '9º', 30);
  expect(elById('toast').textContent).toContain('Passou Piloto9! · agora você é 9º');
  toMenu(drive.game);
  expect(boardShown()).toBe(false);
});

test('the daily challenge is driven against its own list', async () => {
  const drive = headless();
  // The challenge of another day than the device's would be dropped.
  vi.spyOn(Date, 'now').mockReturnValue(drive.backEnd.backEnd.clock.now());
  // A daily run takes its list from what is already loaded, so this has to finish before the
  // click. The board is then there at once, behind three drivers.
  await drive.clock.runUntil(refreshDaily(drive.game));
  elById('mode-daily').click();
  expect([boardShown(), place()]).toEqual([true, '4º']);
});

test('a late answer starts no board in the next run, and a server that is away starts none at all', async () => {
  const drive = headless();
  const realFetch = fetch;
  let release = (): void => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  // Requests made from here on wait for `release` and then go through, which makes the first run's
  // answer late.
  vi.stubGlobal('fetch', (...request: Parameters<typeof fetch>) => held.then(() => realFetch(...request)));
  drive.game.commands.startMode('classic');
  await drive.advance(0.5);
  toMenu(drive.game);
  // Replaces fetch for new requests only; the held one still has its own way to the server.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')));
  drive.game.commands.startMode('chase');
  release();
  await drive.advance(2);
  // The countdown proves that the second run is under way, so the missing board is not just the
  // menu's doing.
  expect([drive.game.state, boardShown()]).toEqual(['countdown', false]);
});
