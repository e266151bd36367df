/** The summary's reason to go again: how little was missing for the record or, for a newcomer, the next goal. */
import type { Markup } from '@/base/dom/html';
import { firstAbove } from '@/base/maths';
import type { Game } from '@/core/Game';
import { bestOfRun, countsForRecord, isRanked, RECORD_WORTH_CHASING_M } from '@/core/run/localBests';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, trHtml } from '@/shell/text/texts';

registerTexts({
  'lobby.nextGoal': 'Próxima meta: passar de <b>{m}</b>',
  'lobby.missing': 'Faltaram <b>{m}</b> para o seu recorde',
});

/** A run that reached this share of the record is told how little was missing. */
const CLOSE_SHARE = 0.75;
const NEWCOMER_RACES = 10;
const GOAL_STEPS = [
  200, 300, 500, 750, 1000, 1500, 2000, 2500, 3000, 4000, 5000, 6000, 8000, 10_000, 12_500, 15_000, 20_000, 25_000,
  30_000, 40_000, 50_000,
];

/** After the record has been kept. */
export function closeLine(game: Game): Markup | null {
  const { distance } = game.run;
  const best = countsForRecord(game) ? bestOfRun(game) : 0;
  const missingM = Math.ceil(best - distance);
  const close = missingM > 0 && best > RECORD_WORTH_CHASING_M && distance >= CLOSE_SHARE * best;
  if (close) return trHtml('race.end.close', { m: fmtInt(missingM) });
  return isRanked(game) && game.onb.races <= NEWCOMER_RACES ? nextGoalText(Math.floor(distance), best) : null;
}

function nextGoalText(metres: number, best: number): Markup | null {
  if (metres < best) return trHtml('lobby.missing', { m: `${fmtInt(best - metres)} m` });
  const goal = firstAbove(GOAL_STEPS, metres);
  return goal ? trHtml('lobby.nextGoal', { m: `${fmtInt(goal)} m` }) : null;
}
