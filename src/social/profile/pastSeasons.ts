/** A player's best of the ranking seasons that are over. */
import { PODIUM_PLACES, SEASON_BOARDS, type SeasonBoard } from '@/account/ranking/boards';
import { boardValueText } from '@/account/ranking/myRankLine';
import { html, type Markup } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';

// Draws a player's results of past seasons for the profile. A season becomes a heading with a list
// of the boards on which it has a result, and one without results is left out. The words are
// registered as the module loads.
registerTexts({
  'rank.ssn.best': 'Melhor da {s}',
  'rank.ssn.pastAria': 'Temporadas passadas',
  'rank.goal.pos': '{n}º',
});

const MOST_SEASONS = 6;

export interface SeasonBest {
  short: string;
  best: Readonly<Record<SeasonBoard, number>>;
  /** The final places; 0 outside the board. */
  pos: Readonly<Record<SeasonBoard, number>>;
}

/** Nothing when none of them has a result. */
export function pastSeasonsHtml(seasons: readonly SeasonBest[] = []): Markup | null {
  // The cut comes before the filter: an empty season among the first six uses up its place, and a
  // seventh is not brought in instead.
  const rows = seasons.slice(0, MOST_SEASONS).flatMap((season) => seasonHtml(season) ?? []);
  return rows.length > 0
    ? html`<section class="pf-past" aria-label="${tr('rank.ssn.pastAria')}">${rows}</section>`
    : null;
}

function seasonHtml({ short, best, pos }: SeasonBest): Markup | null {
  const boards = keysOf(SEASON_BOARDS).filter((board) => best[board] > 0 || pos[board] > 0);
  if (boards.length === 0) return null;
  return html`<h4 class="kicker">${tr('rank.ssn.best', { s: short })}</h4>
    <ul>${boards.map((board) => resultHtml(board, best[board], pos[board]))}</ul>`;
}

function resultHtml(board: SeasonBoard, value: number, place: number): Markup {
  // Place 0 is outside the board, so the value stands without a medal.
  const medal = place > 0 && html`<i class="t-${tierOf(place)}">${tr('rank.goal.pos', { n: place })}</i>`;
  return html`<li><span>${dataText(SEASON_BOARDS[board])}</span><b>${boardValueText(board, value)}</b>${medal}</li>`;
}

/**
 * First place is tested on its own, before the podium takes in the rest.
 */
function tierOf(place: number): string {
  if (place === 1) return 'camp';
  return place <= PODIUM_PLACES ? 'pod' : 'top';
}
