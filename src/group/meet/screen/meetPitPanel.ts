/** The panel beside the pit: how the room stands, the player's place in its queue, and the boards. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import type { MeetResult, MeetRoom, MeetRules, MeetTrial } from '@/group/meet/meetRecords';
import { tr, trHtml, trKnown } from '@/shell/text/texts';
import { boardHtml, messageHtml } from './meetCard';
import { dotted, fmtPts, fmtSecs, ordinal, placeText, rulesHtml, trialText, untilHtml } from './meetFormats';

/** What a button of the card or of the panel does. */
export type MeetPress = 'entrar' | 'atualizar' | 'fila' | 'sairFila' | 'sair' | 'cam' | 'detalhes';

export interface PitPanelView {
  room: MeetRoom;
  /** Of the player's last heat. */
  res: MeetResult | null;
  msg: string;
  /** The camera shows the player's own car. */
  near: boolean;
  details: boolean;
  rules: MeetRules | undefined;
  now: number;
}

const stateText = ({ st }: MeetRoom): string => tr(`quinta.st.${st}`);
const isUp = ({ me, call }: MeetRoom): boolean => me.racing || call?.me === true;
const bold = (value: HtmlValue): Markup => html`<b>${value}</b>`;

export const pitTitle = ({ local, sala }: MeetRoom): string =>
  `${placeText(local)} · ${tr('quinta.room', { num: sala })}`;

/** Folded, it says in one line what the player waits for. */
export function foldedHtml(room: MeetRoom): Markup {
  const { st, pos } = room;
  let what = tr(st === 'fim' ? 'quinta.over' : 'quinta.inPitShort');
  if (isUp(room)) what = tr('quinta.yourTurn');
  else if (pos > 0) what = tr('quinta.posQ', { pos: ordinal(pos) });
  return html`<p class="qn-line">${dotted([bold(what), stateText(room)])}</p>`;
}

export function pitHtml(view: PitPanelView): Markup {
  const { room, res, msg } = view;
  const { board, me, local } = room;
  return html`${messageHtml(msg)}${heroHtml(view)}${res && resultHtml(res)}
    <div class="qn-queue">${queueAreaHtml(view)}</div>
    ${trackHtml(room)}
    ${boardHtml(board, me, local)}
    ${!me.elig && html`<p class="qn-fine">${tr('quinta.notEligPit')}</p>`}
    ${toolsHtml(view)}`;
}

function heroHtml({ room, now }: PitPanelView): Markup {
  const { st, end, n, max } = room;
  if (st === 'fim') {
    return html`<p class="tag is-dim">${stateText(room)}</p>
      <p class="qn-big">${tr('quinta.endThanks')}</p><p class="qn-fine">${tr('quinta.podiumCheck')}</p>`;
  }
  return html`<p class="tag way">${stateText(room)}</p>
    <p class="qn-fine">${dotted([
      trHtml('quinta.endsIn', { time: untilHtml(end, now) }),
      tr('quinta.inPit', { count: `${n}/${max}` }),
    ])}</p>`;
}

function resultHtml(res: MeetResult): Markup {
  return html`<p class="qn-res ${res.ok ? 'is-ok' : 'is-bad'}">${res.ok ? goodResult(res) : badResult(res)}</p>`;
}

function goodResult({ pts, time = 0, voltas, rec, pos }: MeetResult): Markup {
  const isDrift = pts !== undefined;
  const key = isDrift ? 'quinta.resDrift' : voltas ? 'quinta.resBestLap' : 'quinta.resTime';
  return dotted([
    trHtml(key, { v: bold(isDrift ? fmtPts(pts) : fmtSecs(time)) }),
    rec && tr('quinta.resRec'),
    pos && tr(isDrift ? 'quinta.resPosDrift' : 'quinta.resPosAll', { pos: ordinal(pos) }),
  ]);
}

function badResult({ prova, why = '' }: MeetResult): string {
  if (prova === 'drift' && (why === 'tempo' || why === 'finish')) return tr('quinta.resNoDrift');
  return tr('quinta.resNo', { why: trKnown(`quinta.why.${why}`, tr('quinta.why.other')) });
}

function queueAreaHtml({ room, res }: PitPanelView): HtmlValue {
  const { st, provas, pos } = room;
  const turn = isUp(room) && html`<p class="qn-big">${tr('quinta.yourTurn')}</p>`;
  if (st === 'fim') return turn;
  if (provas.length > 1) {
    return [
      turn,
      provas.map(({ id }) => queueHtml(room, id, res !== null)),
      html`<p class="qn-fine">${tr('quinta.oneQ')}</p>`,
    ];
  }
  if (turn) return turn;
  if (pos > 0) {
    return [
      html`<p class="qn-big">${trHtml('quinta.youPos', { pos: bold(ordinal(pos)) })}</p>`,
      buttonHtml('sairFila', 'btn', tr('quinta.leaveQ')),
    ];
  }
  return [
    html`<p>${tr('quinta.inPitOut')}</p>`,
    buttonHtml('fila', 'primary', tr(res ? 'quinta.raceAgain' : 'quinta.joinQ')),
  ];
}

/** One of several trials, each with a queue of its own. */
function queueHtml(room: MeetRoom, prova: MeetTrial, hasRaced: boolean): Markup {
  const label = bold(trialText(prova));
  if (room.prova === prova && room.pos > 0) {
    return html`<div class="qn-trial"><p>${label}: ${trHtml('quinta.posInQ', { pos: bold(ordinal(room.pos)) })}</p>
      ${buttonHtml('sairFila', 'btn', tr('quinta.leaveQ'))}</div>`;
  }
  const waiting = room.filas?.[prova]?.length ?? 0;
  const key = room.pos > 0 ? 'quinta.switchQ' : hasRaced ? 'quinta.raceAgain' : 'quinta.joinQ';
  return html`<div class="qn-trial"><p>${dotted([label, waiting > 0 && tr('quinta.inQ', { count: waiting })])}</p>
    ${buttonHtml('fila', 'btn', tr(key), html`data-prova="${prova}" ${isUp(room) && 'disabled'}`, `fila-${prova}`)}</div>`;
}

function trackHtml({ heat, hprova, call }: MeetRoom): HtmlValue {
  const hp = hprova ? ` (${trialText(hprova)})` : '';
  const list = heat.map(({ name, time, pts, laps }, index) => {
    const state = time ? fmtSecs(time) : pts !== undefined ? fmtPts(pts) : laps && tr('quinta.lapLow', { k: laps });
    return html`${index > 0 && ', '}<b translate="no">${name}</b>${state && ` (${state})`}`;
  });
  return [
    heat.length > 0 && html`<p>${trHtml('quinta.onTrack', { hp, list })}</p>`,
    call && !call.me && call.names.length > 0 && html`<p>${tr('quinta.calling', { names: call.names.join(', ') })}</p>`,
  ];
}

function toolsHtml({ room, near, details, rules }: PitPanelView): Markup {
  const isOver = room.st === 'fim';
  return html`<div class="acts">${buttonHtml('cam', 'btn', tr(near ? 'quinta.camCar' : 'quinta.camYard'))}
      ${buttonHtml('detalhes', 'btn', tr(details ? 'quinta.detailsClose' : 'quinta.details'), html`aria-expanded="${String(details)}"`)}</div>
    ${details && html`${queuesHtml(room)}<h3>${tr('quinta.rulesH')}</h3>${rulesHtml(room.local, rules)}`}
    ${buttonHtml('sair', 'ghost', tr('quinta.leaveRoom'))}
    <p class="qn-fine">${tr(isOver ? 'quinta.canLeave' : 'quinta.leaveWarn')}</p>`;
}

function queuesHtml({ provas, fila = [], filas }: MeetRoom): HtmlValue {
  if (provas.length < 2) return namesHtml(tr('quinta.queue'), fila);
  return provas.map(({ id }) => namesHtml(tr('quinta.queueOf', { prova: trialText(id) }), filas?.[id] ?? []));
}

function namesHtml(title: string, names: readonly string[]): Markup | false {
  return (
    names.length > 0 &&
    html`<h3>${title}<small>${names.length}</small></h3><ol class="qn-names" translate="no">${names.map((name) => html`<li>${name}</li>`)}</ol>`
  );
}

function buttonHtml(act: MeetPress, look: string, text: string, more: HtmlValue = '', id: string = act): Markup {
  return html`<button type="button" class="${look}" id="qn-do-${id}" data-act="${act}" ${more}>${text}</button>`;
}
