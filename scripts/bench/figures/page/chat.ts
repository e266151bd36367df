// What two thousand messages cost a player who has the chat open: on the page, in memory, and in time for each.
import { openPlayer } from '../../../browser/player';
import { withStudio } from '../../../browser/studio';
import type { Figure, Measure } from '../../figure';

/**
 * Opens the global chat, waits until its channel is connected, and feeds messages straight into
 * the screen's own handler, so no network time is measured. A first batch warms the page up, and
 * the second is the one that is timed and weighed. The items in the list are counted at the end.
 */
const MESSAGES = { warm: 500, all: 2000 } as const;
const MOST_ITEMS = 120;
const LEVEL_MB = 1;

/** As text, since the runner would add helpers of its own to named functions. */
const hear = (from: number, to: number) => `(() => {
  const ui = window.game.screens.community.inst;
  const startedAt = performance.now();
  for (let index = ${from}; index < ${to}; index++) {
    const m = { id: 'm' + index, at: Date.now(), k: 't', n: 'Piloto ' + (index % 40), tg: 'vip', x: 'Mensagem ' + index + ' para @Ana' };
    ui.hear(ui.channel, { t: 'msg', m: { ...m, mn: [{ n: 'Ana' }], q: { id: 'm' + (index - 1), n: 'Bia', x: 'Bora?' } } });
  }
  return (performance.now() - startedAt) / ${to - from};
})()`;

async function listFigures(): Promise<Figure[]> {
  return withStudio(async (studio) => {
    const { page } = await openPlayer(studio, { account: 'Ana' });
    await page.evaluate(() => window.game.screens.community.ui.open('global'));
    await page.waitForFunction(() => window.game.screens.community.inst?.channel?.conn.on);
    const devtools = await page.context().newCDPSession(page);
    // Garbage is collected first, so that the reading holds what is still reachable and not what
    // merely awaits collection.
    const heapMb = async () => {
      await devtools.send('HeapProfiler.collectGarbage');
      const { usedSize } = await devtools.send('Runtime.getHeapUsage');
      return usedSize / 2 ** 20;
    };
    // The upper bound is exclusive: this hears 0 to 499 and the next call 500 to 1999, so no id
    // comes twice.
    await page.evaluate(hear(0, MESSAGES.warm));
    const warmMb = await heapMb();
    // The result is the mean over the 1500 messages of this batch: 300 ms in all would be 0.2 ms
    // each.
    const ms = await page.evaluate<number>(hear(MESSAGES.warm, MESSAGES.all));
    const grownMb = (await heapMb()) - warmMb;
    const items = await page.locator('#cm-list > li').count();
    return [
      { name: `messages on the page after ${MESSAGES.all}`, value: items, unit: '', budget: MOST_ITEMS },
      { name: `memory since the ${MESSAGES.warm}th`, value: grownMb, unit: 'MB', budget: LEVEL_MB },
      { name: 'one message', value: ms, unit: 'ms' },
    ];
  });
}

export default listFigures satisfies Measure;
