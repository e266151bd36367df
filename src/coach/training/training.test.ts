// A training in the whole game, with a signed-in player who has something to lose.
import { expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { roadblockAfter } from '@/core/race/police/roadblocks';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { treinoBlitzAt } from './TreinoRun';
import { loadTreinoOpts } from './treinoOptions';

/**
 * Plays trainings in a headless game, from the click that opens the dialog to the crash and the
 * retry, and checks what they leave behind. The first test is one long story whose steps build on
 * each other: a slow training, its repeat, one without obstacles, and then an ordinary run for
 * contrast. The second test calls the placing of the roadblock directly, with made-up stretches of
 * road.
 */
const headless = useHeadlessGame({ account: 'Ana' });

/**
 * The dialog is loaded beforehand, because the clicks on its choices follow the opener's without a
 * wait.
 */
async function startTraining(opener: string, choices: Record<string, string>): Promise<void> {
  await headless().game.screens.treinoOptions.warm();
  elById(opener).click();
  for (const [key, value] of Object.entries(choices)) {
    document.querySelector<HTMLElement>(`#treino-pop [data-key="${key}"][data-value="${value}"]`)?.click();
  }
  elById('treino-go').click();
}

async function crashAndWait(): Promise<void> {
  const drive = headless();
  drive.game.commands.crash({ x: 0, z: -3 });
  await drive.until(({ state }) => state === 'gameover', 10);
  await drive.advance(1);
}

test('it eases into its slow motion, and neither it nor the next one reaches the server or the record', async () => {
  const drive = headless();
  const { game } = drive;
  const fetched = vi.spyOn(globalThis, 'fetch');
  await startTraining('mode-treino', { slow: '0.5' });
  // Only slow was clicked. The other three are the defaults of loadTreinoOpts, kept by the start.
  expect(loadTreinoOpts()).toEqual({ police: false, traffic: 'light', slow: 0.5, obstacles: true });
  drive.keepClearAt = game.player.x;
  await drive.until(({ state }) => state === 'running', 3.5);
  await drive.advance(0.2);
  // Still above 0.7 shortly after the run begins: the factor glides down from 1 and does not jump
  // to 0.5.
  expect(game.treino.k).toBeGreaterThan(0.7);
  await drive.advance(16);
  // The pitch follows half of the slowing: 1 - (1 - 0.5) * 0.5 = 0.75.
  expect([game.treino.k, game.audio.timeWarp, elById('hud-best').textContent]).toEqual([0.5, 0.75, '50%']);
  // About 16.2 real seconds at half speed make 8.1 of race time, and the easing at the beginning
  // adds a little.
  expect(game.run.raceTime).toBeCloseTo(8.3, 0);

  await crashAndWait();
  expect([elById('go-title').textContent, elById('retry-label').textContent]).toEqual([
    'Fim do treino',
    'Treinar de novo',
  ]);
  elById('btn-retry').click();
  await drive.advance(16);
  expect(game.treino.active).toBe(true);
  await crashAndWait();
  expect(fetched.mock.calls.map(([url]) => String(url)).filter((url) => /progress|score/.test(url))).toEqual([]);
  expect([game.bests.best, game.onb.races]).toEqual([0, 99]);

  await startTraining('treino-change', { obstacles: 'false' });
  await drive.advance(4);
  expect(roadblockAfter(game, 0)).toBe(Number.POSITIVE_INFINITY);
  game.commands.toMenu();
  game.commands.startMode('classic');
  await drive.advance(4);
  expect([game.treino.active, game.audio.timeWarp, elById('hud-best-label').textContent]).toEqual([
    false,
    1,
    'Recorde',
  ]);
  // The same spy does see a progress request from the ordinary run, which shows that the empty
  // list above was not due to the pattern.
  expect(fetched.mock.calls.some(([url]) => /progress/.test(String(url)))).toBe(true);
});

test('its roadblock stands early on a stretch that is long enough, or nowhere', () => {
  const [open] = new RouteGenerator({ seed: 1 }).segments;
  // The window runs from 1400 + 144 = 1544 to 2000 - 144 = 1856. Three tenths of the way is
  // 1637.6, which then moves to the middle of its chunk, 1656.
  expect(treinoBlitzAt([{ ...open, start: 1400, end: 2000 }])).toBe(1656);
  // 300 m is less than the 384 m that a stretch needs.
  expect(treinoBlitzAt([{ ...open, start: 1400, end: 1700 }])).toBeNull();
  // Long enough, but a tunnel is not among the zones that may hold the roadblock.
  expect(treinoBlitzAt([{ ...open, type: 'tunnel', start: 1400, end: 2000 }])).toBeNull();
});
