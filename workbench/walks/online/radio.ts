// The race radio in a free-roam room, with made-up players on the air.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

/**
 * Enters a free-roam room and puts one speaker on the air for each name. With an empty list the
 * loop does nothing, and the radio stays quiet.
 */
async function onAir({ page }: Player, names: readonly string[]): Promise<void> {
  await page.evaluate(async () => {
    const { enterFree } = await import(`${location.origin}/src/online/queue/queueEntry.ts`);
    enterFree(window.game);
  });
  await page.waitForFunction(() => window.game.state === 'running' && window.game.screens.radio.ready);
  await page.evaluate((names) => {
    const { online, screens } = window.game;
    // The first player of the match is the pattern for the made-up ones, who take over its fields
    // except for id, name and `bot`. The ids from 900 up keep them apart from low ones.
    const [somebody] = online.match?.players ?? [];
    names.forEach((name, nth) => {
      const id = 900 + nth;
      // The player is added before the message, which carries only an id: the name has to be found
      // in the match.
      online.match?.players.push({ ...somebody, id, name, bot: false });
      screens.radio.ui.receive({ a: 'on', id });
    });
  }, names);
  await page.waitForTimeout(600);
}

export default {
  quiet: (player) => onAir(player, []),
  one: (player) => onAir(player, ['Bia']),
  four: (player) => onAir(player, ['Bartholomeu 011', 'WWWWWWWWWWWWWWWW', 'Caio', 'Duda Rocha']),
  async menu(player) {
    await onAir(player, ['Bartholomeu 011', 'Caio']);
    await player.press('#radio-on button');
  },
} satisfies Walks;
