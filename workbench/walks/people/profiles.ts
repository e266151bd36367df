// Players' profiles and the lobby's message board, in a small neighbourhood of made-up accounts. `own` needs
// `account=Ana`.
import { DAY_MS } from '@/base/durations';
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { updateAccount } from '../../../server/account/accounts';
import { enterScore } from '../../../server/ranking/scores';
import { logRun } from '../../../server/runs/runLog';
import { tellNews } from '../../../server/social/feed/news';
import type { TestServer } from '../../../server/testing/TestServer';

/**
 * Moves three made-up players into a back end and opens their profiles, the player's own, or the
 * lobby's board. `moveIn` runs once for a server and writes accounts, runs, scores and news
 * directly into it, after which `profileOf` opens a profile by name and `board` loads the lobby
 * again. The table of neighbours is its input: a missing title becomes an empty one, and a missing
 * `isPrivate` counts as false.
 */
interface Neighbour {
  name: string;
  model: string;
  km: number;
  /** In metres. */
  best: number;
  title?: string;
  isPrivate?: boolean;
}

const NEIGHBOURS: readonly Neighbour[] = [
  { name: 'Duda Rocha', model: 'falke', km: 123_456, best: 52_310, title: 'Rainha da BR' },
  { name: 'Nando GT', model: 'kaze', km: 8200, best: 18_400, isPrivate: true },
  { name: 'Lia Tube', model: 'ryu', km: 640, best: 9100 },
];
/**
 * Sixty days back, so that the second set of scores falls well before the present one.
 */
const SEASON_BEFORE_MS = 60 * DAY_MS;
const NO_DEEDS = { mode: 'classic', nearMisses: 0, escapes: 0, boostTime: 0, bestCombo: 0 } as const;

const filled = new WeakSet<TestServer>();

async function moveIn(server: TestServer): Promise<void> {
  if (filled.has(server)) return;
  // Marked before the first sign-up, because a second round would try to sign up the same names.
  filled.add(server);
  const { backEnd } = server;
  const now = backEnd.clock.now();
  for (const { name, model, km, best, title = '', isPrivate = false } of NEIGHBOURS) {
    const player = await server.signUp(name);
    updateAccount(backEnd, player.id, { title, hideRank: isPrivate });
    await player.ok('POST /api/profile/car', { look: { model, paint: 'yellow' } });
    // The kilometres become one single run: 640 km are 640,000 metres, entered with 640 seconds.
    const run = { ...NO_DEEDS, accountId: player.id, model, distance: 1000 * km, seconds: km };
    logRun(backEnd, { ...run, startedAt: now }, 0);
    for (const [board, value] of [
      ['solo', best],
      ['chase', 0.6 * best],
    ] as const) {
      // Each neighbour gets four scores, two boards at two times. For Duda Rocha the solo value is
      // 52,310 and the chase value 0.6 of it, 31,386, both now and sixty days ago.
      for (const startedAt of [now, now - SEASON_BEFORE_MS]) {
        enterScore(backEnd, board, { accountId: player.id, value, seconds: 900, car: model, startedAt });
      }
    }
    // The value repeats the one entered on the chase board, so the news agrees with the score.
    tellNews(backEnd, player.id, { t: 'rec', board: 'chase', pos: 1, value: 0.6 * best });
  }
  // Items and role are given by name, so this has to come after the loop that signs the players
  // up.
  server.give('Duda Rocha', { vipDays: 30, items: ['tag:camps1', 'tag:km100k', 'tag:rkc1'] });
  await server.admin('role', 'Lia Tube', 'golden');
}

const profileOf =
  (name: string) =>
  async ({ page }: Player, { backEnd }: Studio) => {
    await moveIn(backEnd);
    // The name is handed over as an argument, because the function runs in the page and cannot see
    // the variables out here.
    await page.evaluate((name) => void window.game.screens.profile.ui.open(name), name);
    await page.waitForSelector('#pf-sheet.is-full');
  };

export default {
  own: profileOf('Ana'),
  stranger: profileOf('Duda Rocha'),
  private: profileOf('Nando GT'),
  golden: profileOf('Lia Tube'),
  async board(player, { backEnd }) {
    await moveIn(backEnd);
    // The neighbours' news is on the server before this visit, so the lobby finds it as it loads.
    await player.visit();
    await player.page.waitForSelector('.feed-card');
  },
} satisfies Walks;
