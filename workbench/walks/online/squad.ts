// The squad's lobby, from a player alone to four with long names. They need `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { TestMember } from '../../../server/testing/TestMember';
import { friendsOf } from '../../people/company';

const NAMES = ['WWWWWWWWWWWWWWWW', 'Caio Longo Nome', 'Mariana Oliveira'];
const MODELS = ['falke', 'kaze', 'aero'];

/**
 * Opens the lobby, brings in `size - 1` friends, and makes the further presses last, when the
 * squad is complete. All three friends are made whatever the size, so a player alone still has
 * somebody to invite.
 */
const squad =
  (size: number, press: string[] = []) =>
  async (player: Player, studio: Studio) => {
    const { page } = player;
    const friends = await friendsOf(player, studio, NAMES);
    await player.press('#btn-squad');
    await page.waitForSelector('#sq-main', { state: 'visible' });
    if (size > 1) {
      // Opening the invitation is what the walk relies on to get a party. Its code can be read
      // only after `inParty` holds, and the sheet is closed again so that it doesn't cover the
      // lobby.
      await page.evaluate(() => window.game.screens.squad.inst?.openInvite());
      await page.waitForFunction(() => window.game.party.inParty);
      await player.press('#sq-sheet-close');
      const code = await page.evaluate(() => window.game.party.code);
      friends.slice(0, size - 1).forEach((friend, index) => {
        const member = new TestMember(studio.backEnd, friend);
        // The look is sent ahead of the joining, so the friend comes in with the right car.
        member.send({ t: 'look', look: { model: MODELS[index] } }, { t: 'join', code });
        // From a size of 3 on, the second friend stays unready, so `trio` and `full` show both
        // states; in `duo` the only friend is ready.
        if (index !== 1) member.send({ t: 'ready', on: true });
      });
      await page.waitForFunction((count) => window.game.party.online.length === count, size);
    }
    // The cars come later than the lobby, and without a GPU they are not seen.
    await page.waitForTimeout(1000);
    if (press.length > 0) await player.press(...press);
  };

export default {
  alone: squad(1),
  duo: squad(2),
  trio: squad(3),
  full: squad(4),
  modes: squad(2, ['#sq-mode']),
  invite: squad(1, ['.sq-plus']),
} satisfies Walks;
