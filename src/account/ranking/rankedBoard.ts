/** The season's ranking of the ranked duel, on the screen of the other boards. */
import { html, type Markup } from '@/base/dom/html';
import type { RankedTopEntry } from '@/group/ranked/rankedRecords';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import type { AccountUser } from '../accountUser';
import { flagImg } from '../names/countryFlags';
import { leadsToProfile } from '../profile/profileLinks';
import { noteRowHtml } from './boardRows';
import { BOARD_ROWS } from './boards';
import { rankFilterCountry, rankNoneRow, rankRowHidden } from './countryFilter';
import { rankEmblemSvg } from './rankEmblem';
import { rankPointsText, rankTierLabel } from './rankTierLabel';

// Turns the ranked duel's standings into list rows and into a line about the player.
// `rankedRowsHtml` answers a missing or empty list with a note, then cuts the list, applies the
// country tab and hands each remaining row to `rowHtml`. `myRankedLine` searches the same list
// without the cut or the filter.
registerTexts({
  'rank.acc.offline': 'Sem conexão. Tente de novo.',
  'rank.acc.rkNone': 'Ninguém na Ranqueada ainda nesta temporada.',
  'rank.acc.wg': '{w}V/{g}',
  'rank.acc.rkMe': 'Você está em {pos}º na Ranqueada com {pr} PR.',
  'rank.acc.rkInfo': 'Ranking da temporada do Duelo Ranqueado, por pontos de ranque (PR).',
});

const EMBLEM_PX = 28;

/** `list` is null when the server could not be asked. */
export function rankedRowsHtml(list: readonly RankedTopEntry[] | null, user: AccountUser | null): Markup {
  if (!list) return noteRowHtml(tr('rank.acc.offline'));
  if (list.length === 0) return noteRowHtml(tr('rank.acc.rkNone'));
  const country = rankFilterCountry(user?.cc);
  // The cut comes before the filter, so the country tab shows compatriots within the world's top
  // and not a longer list of their own.
  const rows = list.slice(0, BOARD_ROWS).filter((row) => !rankRowHidden(country, row));
  // The list was not empty, so no rows here means that the filter removed them all.
  return rows.length > 0 ? html`${rows.map((row) => rowHtml(row, user?.name))}` : rankNoneRow();
}

function rowHtml(row: RankedTopEntry, me: string | undefined): Markup {
  const { pos, name, tier, div, wins, games, cc } = row;
  const record = `${rankTierLabel(tier, div)} · ${tr('rank.acc.wg', { w: wins, g: games })}`;
  // The place is the entry's own `pos`, not its index, and so stays right when rows are hidden.
  return html`<li class="row rank-rk ${pos === 1 && 'top'} ${name === me && 'me'}">
    <b class="num mp-place">${pos}</b>${rankEmblemSvg(tier, div, EMBLEM_PX)}
    <span class="mp-who"><strong ${leadsToProfile(name)}>${name}</strong><small class="rank-sub">${flagImg(cc)}${record}</small></span>
    <b class="num mp-score">${rankPointsText(row.pr)}</b>
  </li>`;
}

export function myRankedLine(list: readonly RankedTopEntry[] | null, user: AccountUser | null): string {
  if (!list) return '';
  // Without a user the name sought is undefined, which matches no row, and the general text is
  // given.
  const mine = list.find(({ name }) => name === user?.name);
  return mine ? tr('rank.acc.rkMe', { pos: mine.pos, pr: fmtInt(Math.round(mine.pr)) }) : tr('rank.acc.rkInfo');
}
