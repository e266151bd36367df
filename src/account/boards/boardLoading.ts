/** Gives a starting run the ranking that it is driven against. Without the server the run simply has no board. */
import type { Game } from '@/core/Game';
import { RUN_STATES } from '@/core/gameStates';
import type { Hud } from '@/hud/Hud';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { leaderboard } from '../api/rankings';
import { RankGoalBoard } from './RankGoalBoard';

registerTexts({
  'race.pass.first': '<strong>Você passou {name}!</strong> · agora é o 1º do ranking',
  'race.pass.rank': '<strong>Passou {name}!</strong> · agora você é {n}º',
});

const BOARD_OF = { classic: 'solo', chase: 'chase' } as const;

export function createRankGoal(hud: Hud): RankGoalBoard {
  return new RankGoalBoard((name, rank) =>
    showToast(hud, trHtml(rank === 1 ? 'race.pass.first' : 'race.pass.rank', { name, n: rank })),
  );
}

export async function loadRankGoal(game: Game): Promise<void> {
  const { account, rankGoal, run } = game;
  const name = account.user?.name ?? null;
  if (game.dailyRun) {
    const { dailyInfo } = game.standings;
    rankGoal.start(dailyInfo?.list ?? null, name, dailyInfo);
    return;
  }
  const list = await leaderboard(account, BOARD_OF[game.runMode]);
  // A late answer counts only for the run that asked.
  if (typeof list !== 'string' && game.run === run && RUN_STATES.has(game.state)) rankGoal.start(list, name);
}
