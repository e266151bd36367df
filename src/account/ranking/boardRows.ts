/** The rows of a board. A season's show all that a player wears around their name; a month's only the name. */
import { html, type Markup } from '@/base/dom/html';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import type { AccountUser } from '../accountUser';
import type { BoardRow } from '../api/rankings';
import { countryName, flagImg, flagsOn } from '../names/countryFlags';
import { leadsToProfile } from '../profile/profileLinks';
import { goldName, type NameLine, readNameLine, shownTags } from '../tags/nameLine';
import { badgeChipsHtml, clanTagHtml, podiumIcon, styledName } from '../tags/playerName';
import { BOARD_NAMES, BOARD_ROWS, type Board, PODIUM_PLACES } from './boards';
import { rankFilterCountry, rankNoneRow, rankRowHidden } from './countryFilter';
import { boardValueText } from './myRankLine';

registerTexts({
  'rank.acc.none': 'Ninguém ainda. Seja o primeiro!',
  'rank.acc.moNone': 'Ninguém neste mês ainda. Seja o primeiro!',
  'rank.acc.win1': '1 vitória',
  'rank.acc.winN': '{v} vitórias',
});

export type Period = 'all' | 'month';

interface BoardView {
  board: Board;
  period: Period;
  user: AccountUser | null;
}

/**
 * A single list item, so that it fits where the rows go and `RankingBoards` can attach its retry
 * to it.
 */
export function noteRowHtml(text: string): Markup {
  return html`<li class="nothing">${icon('cup')}${text}</li>`;
}

/** A list filtered by country keeps the places of the world's. */
export function boardRowsHtml(list: readonly BoardRow[], view: BoardView): Markup {
  // An empty board invites the player to be the first; a board emptied only by the country filter
  // gets a different row at the end.
  if (list.length === 0) return noteRowHtml(tr(view.period === 'month' ? 'rank.acc.moNone' : 'rank.acc.none'));
  const country = rankFilterCountry(view.user?.cc);
  // Cut to 100 and numbered before the filter. If the first player of the chosen country is 40th
  // in the world, the top row shown says 40, and one in 150th place does not appear at all.
  const rows = list
    .slice(0, BOARD_ROWS)
    .flatMap((row, index) => (rankRowHidden(country, row) ? [] : rowHtml(row, index + 1, view)));
  return rows.length > 0 ? html`${rows}` : rankNoneRow();
}

function rowHtml(row: BoardRow, place: number, { board, period, user }: BoardView): Markup {
  const line = readNameLine(row);
  const monthly = period === 'month';
  // The keys are the class names themselves, and those with a falsy value are dropped below. The
  // last two are held back from a month's rows.
  const marks = {
    top: place === 1,
    podium: place <= PODIUM_PLACES,
    me: row.name === user?.name,
    'rank-mo': monthly,
    vip: !monthly && goldName(line),
    'is-gt': !monthly && line.gt,
  };
  const classes = Object.entries(marks).flatMap(([name, on]) => (on ? name : []));
  const name = monthly ? row.name : dressedName(row.name, line, place, board);
  return html`<li class="row ${classes.join(' ')}">
    <b class="num mp-place">${place}</b>
    <span class="mp-who"><strong ${leadsToProfile(row.name)}>${name}</strong>${subLineHtml(line, !monthly)}</span>
    <b class="num mp-score">${valueText(board, row.value)}</b>
  </li>`;
}

/** Further down, a place on the podium is one of another board. */
function dressedName(name: string, line: NameLine, place: number, board: Board): Markup {
  const isOnPodium = place <= PODIUM_PLACES;
  // Second place here shows 2. Someone in 17th place whose line carries a podium place of 1 shows
  // that 1, and without one 0.
  const podium = isOnPodium ? place : (line.pod ?? 0);
  // `nopod` overrides both kinds of podium. The board's name is passed along only for a place won
  // on this board, since the other kind was won elsewhere.
  const mark = podiumIcon(line.nopod ? 0 : podium, isOnPodium ? dataText(BOARD_NAMES[board]) : undefined);
  return html`<span class="rank-name">${clanTagHtml(line)}${mark}${styledName(name, line)}</span>${badgeChipsHtml(shownTags(line))}`;
}

function subLineHtml({ cc, title }: NameLine, withTitle: boolean): Markup {
  // A title takes precedence over the country's name. A month's rows never show the title, and
  // with neither of the two the whole line is left out.
  const words = (withTitle && title) || (cc && flagsOn() && countryName(cc));
  return html`${words ? html`<small class="rank-sub">${flagImg(cc)}<span translate="no">${words}</span></small>` : null}`;
}

function valueText(board: Board, value: number): string {
  if (board !== 'wins') return boardValueText(board, value);
  // One win has a text of its own because the noun changes; 0 takes the plural.
  return value === 1 ? tr('rank.acc.win1') : tr('rank.acc.winN', { v: fmtInt(value) });
}
