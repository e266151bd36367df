// What the page's main thread has to do while the player does nothing, which is what empties the battery of a phone that
// lies on the table: in a lobby left alone, and in a paused race. Nothing is drawn in 3D.
import { openPlayer, type Player } from '../../../browser/player';
import { withStudio } from '../../../browser/studio';
import type { Figure, Measure } from '../../figure';

/** Of one core. */
const BUDGETS = { lobby: 0.07, paused: 0.02 } as const;
/** Until then the lobby still makes ready what its player may open. */
const LOBBY_SETTLES_MS = 90_000;
const PAUSE_SETTLES_MS = 3000;
const WATCHED_MS = 20_000;

async function mainThreadShare({ page }: Player): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const read = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'ThreadTime')?.value ?? Number.NaN;
  };
  const [before, startedAt] = [await read(), performance.now()];
  await page.waitForTimeout(WATCHED_MS);
  return ((await read()) - before) / ((performance.now() - startedAt) / 1000);
}

export default (() =>
  withStudio(async (studio): Promise<Figure[]> => {
    const player = await openPlayer(studio, { account: 'Ana', width: 844, height: 390, touch: true, fades: true });
    const { page } = player;
    await page.waitForTimeout(LOBBY_SETTLES_MS);
    const lobby = await mainThreadShare(player);
    await page.evaluate(() => window.game.commands.startMode('classic'));
    await page.waitForFunction(() => window.game.state === 'running');
    await page.keyboard.press('KeyP');
    await page.waitForTimeout(PAUSE_SETTLES_MS);
    const paused = await mainThreadShare(player);
    const name = (where: string) => `main thread in ${where}`;
    return [
      { name: name('a lobby left alone'), value: lobby, unit: 'of a core', budget: BUDGETS.lobby },
      { name: name('a paused race'), value: paused, unit: 'of a core', budget: BUDGETS.paused },
    ];
  })) satisfies Measure;
