/** The first three of a board, and the player's own place, beside its mode's card. */
import { elById } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { fmtDistance } from '@/shell/text/formats';
import { registerTexts, type TextKey, trHtml } from '@/shell/text/texts';
import type { AccountUser } from '../accountUser';
import { type BoardRow, leaderboard } from '../api/rankings';
import { BOARD_ROWS } from './boards';

// Keeps the short lists beside the mode cards filled from `standings.mini`. `loadMini` first
// paints what is already held, then asks for each board if the last round of requests is old
// enough, and every reply is stored and painted as it lands. An entry is undefined before its
// first reply, a list of rows after a good one, and a string after a failed one, and `paintMini`
// chooses its markup by that.
registerTexts({
  'conta.mr.off': 'Ranking indisponível agora',
  'conta.mr.empty': 'Ninguém ainda · <b>seja o 1º</b>',
  'conta.mr.login': 'Entre para aparecer no ranking',
  'conta.mr.hidden': 'Você: escondido do ranking',
  'conta.mr.pos': 'Você: <b>{pos}º</b> · {dist}',
  'conta.mr.out': 'Você: fora do ranking. Corra para entrar',
});
registerTexts({ 'conta.mr.out100': 'Você: fora do top {top}' }, { top: BOARD_ROWS });

export const MINI_BOARDS = ['solo', 'chase'] as const;
const SHOWN_ROWS = 3;
const FRESH_MS = 60_000;

/** Asks the server at most once a minute, whatever it answered. */
export function loadMini(game: Game): void {
  const { account, standings } = game;
  paintMini(game);
  if (Date.now() - standings.miniAt < FRESH_MS) return;
  // Set before the replies arrive, so a second call during a slow request does not send it again.
  standings.miniAt = Date.now();
  for (const board of MINI_BOARDS) {
    void leaderboard(account, board).then((list) => {
      standings.mini[board] = list;
      paintMini(game);
    });
  }
}

export function paintMini({ account: { user }, standings }: Game): void {
  for (const board of MINI_BOARDS) {
    const list = standings.mini[board];
    // No reply yet: the markup already in the page stays.
    if (list === undefined) continue;
    const failed = typeof list === 'string';
    const me = elById(`mr-${board}-me`);
    setHtml(elById(`mr-${board}-top`), failed ? noteHtml('conta.mr.off') : topHtml(list, user));
    setHtml(me, failed ? html`` : ownPlaceHtml(list, user));
    me.classList.toggle('is-guest', !user);
  }
}

const noteHtml = (key: TextKey) => html`<li class="mr-loading">${trHtml(key)}</li>`;

function topHtml(list: readonly BoardRow[], user: AccountUser | null): Markup {
  if (list.length === 0) return noteHtml('conta.mr.empty');
  const rowHtml = ({ name, value }: BoardRow, index: number) =>
    html`<li class="${name === user?.name && 'is-me'}"><i>${index + 1}</i><span translate="no">${name}</span><b>${fmtDistance(value)}</b></li>`;
  return html`${list.slice(0, SHOWN_ROWS).map(rowHtml)}`;
}

function ownPlaceHtml(list: readonly BoardRow[], user: AccountUser | null): Markup {
  if (!user) return trHtml('conta.mr.login');
  if (user.hideRank) return trHtml('conta.mr.hidden');
  const index = list.findIndex(({ name }) => name === user.name);
  // The place comes from the position in the list: index 0 reads as 1º.
  if (index >= 0) return trHtml('conta.mr.pos', { pos: index + 1, dist: fmtDistance(list[index].value) });
  // A list of BOARD_ROWS rows is full, so the text can name the top; a shorter one still has room,
  // and the text just invites a run.
  return trHtml(list.length >= BOARD_ROWS ? 'conta.mr.out100' : 'conta.mr.out');
}
