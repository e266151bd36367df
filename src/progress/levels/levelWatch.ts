/** Keeps the level in the lobby's top bar, and notices when the account has reached another one. */
import { accountLevel } from '@/account/accountLevel';
import { isFiniteNumber } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';
import type { Game } from '@/core/Game';
import { ratingOnLevel } from '@/shell/ratingPrompt';

/** The highest level that each player has been told of on this device. */
const SEEN_KEY = 'corvena.lvSeen';
const FIRST_LEVEL = 1;

/** After every change of the account, and of the server's switches. */
export function followLevel(game: Game): void {
  const { screens, levelNews } = game;
  const { user, playerKey } = game.account;
  const level = accountLevel(user);
  if (level || screens.levels.ready) void screens.levels.ui.paintChip();
  if (!user || !level) return;
  const seen = readRecord(SEEN_KEY)[playerKey];
  const from = isFiniteNumber(seen) ? seen : 0;
  const { n: to, rl: credited = 0 } = level;
  if (to <= Math.max(FIRST_LEVEL, from)) return;
  levelNews.level.tell(game, {
    player: playerKey,
    what: { from, to, credited },
    keep() {
      writeJson(SEEN_KEY, { ...readRecord(SEEN_KEY), [playerKey]: to });
      ratingOnLevel(from, to);
    },
    show: (rise) => void screens.levels.ui.showLevelUp(rise),
  });
}
