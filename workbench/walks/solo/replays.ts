// The replays' screens, with made-up races in the store, and the instant replay of a real crash.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';
import drive, { crash } from './drive';

/**
 * The callback runs inside the page, out of reach of this file's imports and variables. That is
 * why it imports its modules from the page's own origin and receives `count` as an argument.
 */
async function storeRaces({ page }: Player, count: number): Promise<void> {
  await page.evaluate(async (count) => {
    const from = (module: string) => import(`${location.origin}/${module}.ts`);
    const { madeRace } = await from('workbench/game/madeRace');
    const { encodeReplay } = await from('src/replay/file/replayCodec');
    const { saveReplay, keepReplay } = await from('src/replay/file/replayStore');
    const modes = ['finish', 'survival', 'racha', 'ranked'];
    for (let nth = 0; nth < count; nth++) {
      // Length and field vary by index: race 0 lasts 20 seconds with 1 car, race 3 lasts 41 with
      // 4, and race 4 lasts 48 with 1 again.
      const { header, ...race } = madeRace({ seconds: 20 + 7 * nth, cars: 1 + (nth % 4) });
      const won = nth % 2 === 0;
      const changes = {
        at: header.at + nth * 5_000_000,
        mode: modes[nth % 4],
        result: { place: won ? 1 : 3, of: 4, won },
      };
      // `changes` is spread last so that it overrides the made header. The same header is then
      // both encoded and passed to the store, which keeps the two in agreement.
      const data = { ...race, header: { ...header, ...changes } };
      const { id } = await saveReplay(await encodeReplay(data), data.header, nth === 3);
      // Keeping needs the id that saving returns, so it comes second. This and the flag for `nth
      // === 3` take effect only when `count` reaches 2 and 4.
      if (nth === 1) await keepReplay(id, true);
    }
  }, count);
}

/**
 * Builds a walk for a given number of races. The store is filled before the screen opens. With 0
 * the loop stores nothing, yet the wait still needs an `li` in the body.
 */
const list = (count: number) => async (player: Player) => {
  await storeRaces(player, count);
  await player.page.evaluate(() => window.game.screens.replays.ui.open());
  await player.page.waitForSelector('#rpl-body > li');
};

async function viewer(player: Player): Promise<void> {
  await list(4)(player);
  await player.press('#rpl-body > li button');
  await player.page.waitForFunction(() => window.game.replay.saved);
}

/** Of a run that is long enough to be seen again. */
async function summary(player: Player): Promise<void> {
  await drive.race(player);
  await player.page.waitForFunction(() => window.game.run.raceTime > 3);
  await crash(player, '#btn-replay');
}

export default {
  empty: list(0),
  list: list(7),
  viewer,
  async free(player) {
    await viewer(player);
    for (let mode = 0; mode < 4; mode++) await player.press('#rpl-cam');
  },
  summary,
  // `summary` has already waited for `#btn-replay`, so it can be pressed at once. The last wait is
  // for the `hidden` class to go, not merely for the element to exist.
  async instant(player) {
    await summary(player);
    await player.press('#btn-replay');
    await player.page.waitForSelector('#replay-ui:not(.hidden)');
  },
} satisfies Walks;
