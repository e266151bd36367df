// What the sound costs a player who only looks at the menus, before a race and after it: the audio thread, the memory of
// music and engines, and the music that is downloaded on the way.
import { statSync } from 'node:fs';
import { join } from 'node:path';
import type * as BenchBotModule from '../../../../workbench/game/BenchBot';
import { openPlayer, type Player } from '../../../browser/player';
import { withStudio } from '../../../browser/studio';
import { threadLoad } from '../../../browser/threadTime';
import { ROOT } from '../../../projectFiles';
import type { Measure } from '../../figure';

/** While the page makes things ready on other cores, the audio thread takes up to twice its time for the same work. */
const SETTLING_MS = 10_000;
const MEASURED_S = 6;
/** By day: the small hours have another piece. */
const PATH = '/?hora=15';

/** Steers around the traffic from now on: a wreck makes hardly any sound. */
function keepDriving({ page }: Player): Promise<void> {
  return page.evaluate(async () => {
    const { BenchBot } = (await import('/workbench/game/BenchBot.ts' as string)) as typeof BenchBotModule;
    const bot = new BenchBot();
    window.game.treino.perfBot = true;
    setInterval(() => bot.steer(window.game), 16);
  });
}

/** Answers how many bytes of music the page has asked for since. */
function watchMusic({ page }: Player): () => number {
  let bytes = 0;
  page.on('request', (request) => {
    const { pathname } = new URL(request.url());
    if (pathname.startsWith('/audio/musica/')) bytes += statSync(join(ROOT, 'public', pathname)).size;
  });
  return () => bytes;
}

/** In bytes. */
function heldBySound({ page }: Player): Promise<{ music: number; engines: number }> {
  return page.evaluate(() => {
    const { audio, music } = window.game;
    const sizeOf = (buffer?: AudioBuffer | null) => (buffer ? 4 * buffer.numberOfChannels * buffer.length : 0);
    return {
      music: sizeOf(music.graph?.trilha.cur?.src.buffer),
      engines: [...audio.cycles.values()].reduce((sum, cycle) => sum + sizeOf(cycle), 0),
    };
  });
}

export default (() =>
  withStudio(async (studio) => {
    const player = await openPlayer(studio, { path: PATH });
    const { page } = player;
    const audioThread = async () => {
      await page.waitForTimeout(SETTLING_MS);
      return threadLoad(studio.browser, 'AudioOutputDevi', MEASURED_S);
    };
    const downloaded = watchMusic(player);
    await page.mouse.click(1, 1);
    const lobby = await audioThread();
    await page.evaluate(() => window.game.commands.startMode('classic'));
    await page.waitForFunction(() => window.game.state === 'running');
    await keepDriving(player);
    const race = await audioThread();
    await page.evaluate(() => window.game.commands.toMenu());
    const after = await audioThread();
    const { music, engines } = await heldBySound(player);
    return [
      { name: 'audio thread in the lobby', value: lobby, unit: '% of a core' },
      { name: 'audio thread in a race', value: race, unit: '% of a core' },
      { name: 'audio thread in the menu after it', value: after, unit: '% of a core' },
      { name: 'music that is decoded', value: music / 2 ** 20, unit: 'MB', budget: 18 },
      { name: 'engine cycles', value: engines / 1024, unit: 'KB', budget: 1024 },
      { name: 'music downloaded by then', value: downloaded() / 1024, unit: 'KB', budget: 560 },
    ];
  })) satisfies Measure;
