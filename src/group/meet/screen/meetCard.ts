/** The meet seen from outside: whether it is open, the night's board, and where the next ones are. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { MEET_RULES, type MeetBoard, type MeetCard, type MeetPlace, type MeetRoom } from '@/group/meet/meetRecords';
import { dataText } from '@/shell/text/dataTexts';
import { trBrt } from '@/shell/text/serverTexts';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import { dotted, fmtPts, fmtSecs, fmtWhen, ordinal, placeText, rulesHtml, untilHtml } from './meetFormats';

export interface CardView {
  /**
   * Null until a reply has come, and again after a failed load.
   */
  card: MeetCard | null;
  msg: string;
  /**
   * True from the press on the enter button until the room answers or the attempt ends; it only
   * disables that button.
   */
  isJoining: boolean;
  /** By the server's clock. */
  now: number;
}

/**
 * An empty message gives false, not an empty paragraph, so `cardHtml` can fall back with `||`.
 */
export const messageHtml = (msg: string): Markup | false =>
  msg !== '' && html`<p class="qn-msg" data-spoken>${msg}</p>`;

export function cardHtml(view: CardView): Markup {
  const { card, msg } = view;
  // With no card, the message takes the place of the loading line. A failed load sets the card to
  // null and leaves its error in `msg`, so the player reads the error and not an endless
  // "loading".
  if (!card) return html`${messageHtml(msg) || html`<p class="qn-fine" role="status">${tr('quinta.loading')}</p>`}`;
  return html`${messageHtml(msg)}${card.open ? openHtml(view, card, card.open) : closedHtml(view, card)}`;
}

/**
 * `open` is passed on its own because the caller has already ruled out null. The board gets null
 * for the own record: outside a room there is none, so the player's line comes from what the board
 * says of them.
 */
function openHtml({ isJoining, now }: CardView, card: MeetCard, open: NonNullable<MeetCard['open']>): Markup {
  return html`<div class="qn-hero"><div><p class="tag way">${tr('quinta.openNow')}</p>
      <p class="qn-big">${dataText(open.nome)}</p>
      <p>${trHtml('quinta.endsIn', { time: untilHtml(open.end, now) })}</p></div>
      <button type="button" class="primary chev" id="qn-enter" data-act="entrar" ${isJoining && 'disabled'}>${tr('quinta.enterRoom')}</button></div>
    <div class="qn-cols"><section>${boardHtml(open.board, null, open.local)}${ownNotesHtml(card)}</section>
    <section><h3>${tr('quinta.howItWorks')}</h3>${rulesHtml(open.local, card.regras)}
    <h3>${tr('quinta.nextThursdays')}</h3>${rotationHtml(card)}</section></div>`;
}

/**
 * Each part copes with a gap in the card: without `next` the date line goes, without `last` the
 * podium goes.
 */
function closedHtml({ now }: CardView, card: MeetCard): Markup {
  const { next, last, rot } = card;
  // Undefined when the rotation is empty. The place name then comes from `next.local`, and the
  // rules go by `next.local` or, with no next meet either, by 'postinho'.
  const [first] = rot;
  return html`<div class="qn-hero"><div><p class="tag is-dim">${tr('quinta.closed')}</p>
      <p class="qn-big">${trBrt('quinta.every')}</p>
      ${
        next &&
        html`<p>${trHtml('quinta.nextAt', {
          day: html`<b>${fmtWhen(next.start)}</b>`,
          local: first?.nome ? dataText(first.nome) : placeText(next.local),
          time: untilHtml(next.start, now),
        })}</p>`
      }</div>
      <button type="button" class="btn" id="qn-again" data-act="atualizar">${tr('quinta.refresh')}</button></div>
    <div class="qn-cols"><section>${last && podiumHtml(last)}${ownNotesHtml(card)}
    <h3>${tr('quinta.rotation')}</h3>${rotationHtml(card)}</section>
    <section><h3>${tr('quinta.howItWorks')}</h3>${rulesHtml(first?.planned ?? next?.local ?? 'postinho', card.regras)}</section></div>`;
}

/**
 * An empty podium drops the heading and the note on pending prizes with it.
 */
function podiumHtml({ podium, pay }: NonNullable<MeetCard['last']>): Markup | false {
  return (
    podium.length > 0 &&
    html`<h3>${tr('quinta.lastPodium')}</h3><ol>${podium.map(({ place, name }) => lineHtml(place, html`${name}`))}</ol>
    ${pay === 'pendente' && html`<p class="qn-fine">${tr('quinta.prizesCheck')}</p>`}`
  );
}

/**
 * The default covers a card without rules, as `rulesHtml` does for its own list, so both texts
 * quote the same numbers.
 */
function ownNotesHtml({ elig, selo, regras = MEET_RULES }: MeetCard): HtmlValue {
  // The two notes are independent: a player may see both, one or neither.
  return [
    !elig && html`<p class="qn-fine">${tr('quinta.notElig', { dias: regras.dias, corridas: regras.corridas })}</p>`,
    selo > 0 && html`<p class="qn-fine">${tr('quinta.badge', { count: selo })}</p>`,
  ];
}

function rotationHtml({ rot }: MeetCard): Markup {
  // A night that is not `ok` is dimmed and says "soon"; its `start` is not shown.
  return html`<ul>${rot.map(
    ({ nome, ok, start }) =>
      html`<li class="row"><span>${dataText(nome)}</span><small class="${!ok && 'is-dim'}">${ok ? fmtWhen(start) : tr('quinta.soon')}</small></li>`,
  )}</ul>`;
}

/**
 * Typed as a full record, so a new place does not compile until it has a heading here.
 */
const HEADINGS: Readonly<Record<MeetPlace, TextKey>> = {
  arena: 'quinta.prova.drag',
  kartodromo: 'quinta.bestLap',
  postinho: 'quinta.liveBoard',
};

/** The night's best. Inside a room the player's own record is newer than what the board says of them. */
export function boardHtml({ top, total, me, drift }: MeetBoard, own: MeetRoom['me'] | null, local: MeetPlace): Markup {
  const counted = total > 0 && html`<small>${tr('quinta.withTime', { count: total })}</small>`;
  // With an own record the player's line is always there, since `ownTime` also has words for no
  // time yet. Without one it needs `me`, and is left out when that is missing. The drift list
  // belongs to the arena alone, even if the board carries one elsewhere.
  return html`<h3>${tr(HEADINGS[local])}${counted}</h3>
    ${listHtml(
      top.map(({ pos, name, nova, t }) =>
        lineHtml(pos, html`${name}${nova && html`<small>${tr('quinta.newAcc')}</small>`}`, fmtSecs(t)),
      ),
      'quinta.noTimes',
    )}
    ${youHtml(own ? ownTime(own) : me && html`<b>${ordinal(me.pos)}</b> · ${fmtSecs(me.t)}`)}
    ${local === 'arena' && drift && driftHtml(drift, own)}`;
}

function driftHtml({ top, me }: NonNullable<MeetBoard['drift']>, own: MeetRoom['me'] | null): Markup {
  // The own record counts only once it holds points; with `dbest` at 0 the board's entry is used,
  // in a room too. Both are brought to the same `pos` and `p`, so the line below needs no second
  // case.
  const best = own && own.dbest > 0 ? { pos: own.drank, p: own.dbest } : me;
  return html`<h3>Drift<small>${tr('quinta.driftTag')}</small></h3>
    ${listHtml(
      top.map(({ pos, name, p }) => lineHtml(pos, html`${name}`, fmtPts(p))),
      'quinta.noDrift',
    )}
    ${youHtml(best && html`<b>${ordinal(best.pos)}</b> · ${fmtPts(best.p)}`)}`;
}

/** The player's place and time, as every board inside the room has them. */
export function ownTime({ best, rank }: MeetRoom['me']): Markup {
  // A `best` of 0 means no time. A time may come before its rank: best 61.235 with rank 0 gives
  // just "61,235 s", and with rank 2 the place and a dot stand before it.
  return best > 0
    ? dotted([rank > 0 && html`<b>${ordinal(rank)}</b>`, fmtSecs(best)])
    : html`${tr('quinta.noTimeYet')}`;
}

/**
 * False, null and an empty string all remove the whole line, so callers can pass the result of an
 * `&&` as it is.
 */
const youHtml = (value: HtmlValue): Markup | false =>
  Boolean(value) && html`<p class="qn-you">${trHtml('quinta.you', { v: value })}</p>`;

function listHtml(lines: readonly Markup[], empty: TextKey): Markup {
  return lines.length > 0 ? html`<ol>${lines}</ol>` : html`<p class="qn-fine">${tr(empty)}</p>`;
}

/**
 * The name comes as markup so that `boardHtml` can add its new-account tag to it. `translate="no"`
 * keeps the browser's translation off players' names. The podium gives no score, and the empty
 * default leaves that column out.
 */
function lineHtml(place: number, name: Markup, score = ''): Markup {
  return html`<li class="row"><b class="num">${ordinal(place)}</b><span translate="no">${name}</span>${score && html`<b class="num">${score}</b>`}</li>`;
}
