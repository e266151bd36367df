/** What a run did for the account's level and for the journey of the first ten races, as its summary tells it. */
import { accountLevel } from '@/account/accountLevel';
import { levels } from '@/account/api/progression';
import { elById } from '@/base/dom/elements';
import { sleep } from '@/base/frames';
import { LazyModule } from '@/base/loading/LazyModule';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { followGoals, journeyOf } from '@/progress/goals/journey';
import type { JourneyGot } from '@/progress/goals/journeyRecords';
import { nextLevelCar } from '@/progress/levels/levelCars';
import type { LevelState, LevelTable } from '@/progress/levels/levelRecords';

/** The strip does not wait longer for the names of the next prizes. */
const TRAIL_WAIT_MS = 1500;
const RESULTS_LOOK_MS = 500;

const journeyLines = new LazyModule(() => import('@/progress/goals/journeyLine'));
const xpStrip = new LazyModule(() => import('@/progress/levels/popups/xpEnd'));

/** Takes away what was shown of the last run. */
export function clearClimb(): void {
  journeyLines.module?.clearJourneyLines();
  xpStrip.module?.hideXpEnd();
}

/** @param onSummary whether the summary of this run shows; an online run has its results instead */
export async function tellOfJourney(
  game: Game,
  rewards: readonly JourneyGot[],
  onSummary: () => boolean,
): Promise<void> {
  const journey = journeyOf(game.account.user);
  if (!journey && rewards.length === 0) return;
  followGoals(game);
  await journeyLines.load();
  const lines = journeyLines.module;
  for (const toast of lines?.journeyRewardToasts(rewards) ?? []) showToast(game.hud, toast);
  if (onSummary()) lines?.showJourneyLine('gameover', journey, rewards);
  else if (rewards.length > 0 && (await resultsShow(game))) lines?.showJourneyLine('mpresults', journey, rewards);
}

/** Whoever is out of an online race watches the others first. */
async function resultsShow({ online, hud }: Game): Promise<boolean> {
  const { match, timed } = online;
  while (timed && online.match === match && hud.current !== 'mpresults') await sleep(RESULTS_LOOK_MS);
  return hud.current === 'mpresults';
}

/** @param before the level as it was when the run was reported */
export async function showXpStrip(game: Game, before: LevelState | null, onSummary: () => boolean): Promise<void> {
  const { user, playerKey } = game.account;
  const after = accountLevel(user);
  if (!user || !after) return;
  const [table] = await Promise.all([trailFor(game, `${after.n} ${playerKey}`), xpStrip.load()]);
  if (!onSummary()) return;
  xpStrip.module?.showXpEnd(elById('go-close'), {
    before: before ?? undefined,
    after,
    rows: table?.rows,
    car: nextLevelCar(user.pc),
  });
}

/** A level that nobody has left yet still has the same prizes ahead. */
async function trailFor({ account, levelNews }: Game, of: string): Promise<LevelTable | null> {
  if (levelNews.trail?.of === of) return levelNews.trail.table;
  const table = await Promise.race([levels(account), sleep(TRAIL_WAIT_MS).then(() => null)]);
  if (table) levelNews.trail = { of, table };
  return table;
}
