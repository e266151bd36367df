/**
 * A tournament's room: the server's record of it, which each message changes, and what the screen shows for it. The
 * record also follows the phases while the player drives, and nothing is shown.
 */
import { html, type Markup } from '@/base/dom/html';
import { fmtInt, fmtPlace } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import type { TournamentMsg } from './readTournament';
import { ruleChips, tnCutsText, whyText } from './tournamentLabels';
import { actHtml, byHtml, chipsHtml, countdownHtml, MESSAGE_LINE, podiumHtml } from './tournamentPages';
import type { PhaseEnd, TournamentMatch, TournamentRoom } from './tournamentRecords';

type TvFrame = Extract<TournamentMsg, { t: 'tv' }>;

export class RoomRecord {
  /** As the server last told it; null on the way in. */
  sala: TournamentRoom | null = null;
  /** How the last phase ended, until the next one begins. */
  fase: PhaseEnd | null = null;
  tv: TvFrame | null = null;

  /** Spectators see the race as it goes on. */
  get showsTv(): boolean {
    const { spec = false, st } = this.sala ?? {};
    return spec && (st === 'largada' || st === 'corrida');
  }

  /** Leaving now would cost the player the tournament. */
  get isAtStake(): boolean {
    const { sala } = this;
    return sala !== null && sala.st !== 'espera' && sala.st !== 'fim' && !sala.spec && sala.me?.vivo === true;
  }
}

/** What the message says of the room. Its texts are for the screen. */
export function noteRoom(room: RoomRecord, message: TournamentMsg): void {
  const { sala } = room;
  if (message.t === 'tv') {
    room.tv = message;
    if (sala?.st === 'largada') sala.st = 'corrida';
  } else if (message.ev === 'sala') {
    room.sala = message;
    if (message.st === 'espera' || message.st === 'intervalo') room.tv = null;
    if (message.st === 'largada') room.fase = null;
  } else if (message.ev === 'fase') room.fase = message;
  else if (message.ev === 'fim') {
    room.fase = null;
    if (sala) {
      sala.st = 'fim';
      sala.podium = message.podium;
      sala.why = message.why;
    }
  } else if (message.ev === 'erro') room.sala = null;
}

/** A phase starts at that moment of the server's clock. */
export function notePhase(room: RoomRecord, { fase, total, n, passa, final }: TournamentMatch, next: number): void {
  room.fase = null;
  if (room.sala) {
    room.sala.st = 'largada';
    room.sala.fase = fase;
    room.sala.total = total;
    room.sala.n = n;
    room.sala.passa = passa;
    room.sala.final = final;
    room.sala.next = next;
  }
}

/** `#tn-tv` is where the live view goes. */
export function roomHtml(room: RoomRecord, serverNow: number): Markup {
  const { sala } = room;
  if (!sala) {
    return html`${MESSAGE_LINE}<p class="tn-lead">${tr('torneio.connecting')}</p>
      <div class="acts">${actHtml('sair-sala', tr('torneio.leave'), 'ghost')}</div>`;
  }
  const { owner, total, cfg, st } = sala;
  const leave = tr(st === 'fim' ? 'torneio.close' : 'torneio.leaveRoom');
  return html`<p>${byHtml(owner)}${total > 0 && html` · ${tr('torneio.nPhases', { n: total })}`}</p>
    ${!room.showsTv && chipsHtml(ruleChips({ cfg }))}
    ${MESSAGE_LINE}
    ${STATE_PAGES[st](sala, room, serverNow)}
    ${room.showsTv && html`<div id="tn-tv"></div>`}
    <div class="acts tn-leave">${actHtml('sair-sala', leave, 'ghost')}</div>`;
}

type StatePage = (sala: TournamentRoom, room: RoomRecord, serverNow: number) => Markup;

const STATE_PAGES: Readonly<Record<TournamentRoom['st'], StatePage>> = {
  espera: waitingHtml,
  largada: startHtml,
  corrida: betweenHtml,
  intervalo: betweenHtml,
  fim: endHtml,
};

function waitingHtml({ at, on, min, cuts, names, spec }: TournamentRoom, _: RoomRecord, serverNow: number): Markup {
  const clock = at > serverNow ? countdownHtml('torneio.startsIn', at, serverNow) : tr('torneio.asap');
  const field = tnCutsText(Math.max(on, min), cuts);
  return html`<p class="tn-clock">${clock}</p>
    <p>${tr(on === 1 ? 'torneio.inRoom1' : 'torneio.inRoom', { n: on, cuts: field })}</p>
    ${
      spec
        ? html`<div class="acts">${actHtml('comecar', tr('torneio.startNow'), 'primary', on < min && 'disabled')}</div>
          <p>${tr('torneio.needMin', { n: min })}</p>`
        : html`<p class="tn-stay">${tr('torneio.stay')}</p>`
    }
    <ul class="tn-names" translate="no">${names.map((name) => html`<li>${name}</li>`)}</ul>`;
}

function phaseTitle({ fase, total, final }: TournamentRoom): Markup {
  return html`<h3 class="tn-phase">${tr(final ? 'torneio.phaseOfFinal' : 'torneio.phaseOf', { a: fase, b: total })}</h3>`;
}

function startHtml(sala: TournamentRoom, _: RoomRecord, serverNow: number): Markup {
  const { next, n, passa } = sala;
  return html`${phaseTitle(sala)}
    <p class="tn-clock">${countdownHtml('torneio.goIn', next ?? 0, serverNow)}</p>
    <p>${passa > 0 ? tr('torneio.passN', { n, p: passa }) : tr('torneio.passPodium', { n })}</p>`;
}

/** During a phase that the player is not in, and until the next one. */
function betweenHtml(sala: TournamentRoom, { fase }: RoomRecord, serverNow: number): Markup {
  const { st, next } = sala;
  const title = fase
    ? html`<h3 class="tn-phase">${tr('torneio.phaseEnd', { a: fase.fase, b: fase.total })}</h3>
      <p>${tr('torneio.passedN', { a: fase.passa, b: fase.n })}</p>`
    : sala.fase > 0 && phaseTitle(sala);
  return html`${title}${standingHtml(sala)}
    <p class="${st === 'intervalo' && 'tn-clock'}">${
      st === 'intervalo' ? countdownHtml('torneio.nextIn', next ?? 0, serverNow) : tr('torneio.running')
    }</p>
    ${fase && topHtml(fase)}`;
}

/** Whoever has crashed in a phase that still runs has neither passed nor fallen yet, nor has anybody before the first. */
function standingHtml({ me, st, fase }: TournamentRoom): Markup | false {
  if (me?.vivo) return st === 'intervalo' && fase > 0 && html`<p class="tn-me is-in">${tr('torneio.passed')}</p>`;
  if (!me?.out) return false;
  const { out: n, place } = me;
  // Whoever missed the start of the first phase has no place in it.
  const text = place ? tr('torneio.out', { n, place }) : tr('torneio.outWhy', { n, why: whyText('wo') });
  return html`<p class="tn-me">${text}</p>`;
}

function topHtml({ top, passa }: PhaseEnd): Markup {
  return html`<ol class="tn-podium">${top.map(
    ({ place, name, d, reason }) => html`<li class="row ${place <= passa && 'is-in'}">
      <b class="num">${fmtPlace(place)}</b>
      <span translate="no">${name}</span>
      <span class="num">${fmtInt(Math.floor(d))} m${reason !== 'crash' && html` · ${whyText(reason)}`}</span></li>`,
  )}</ol>`;
}

function endHtml({ podium, why }: TournamentRoom): Markup {
  if (podium && podium.length > 0) {
    return html`<h3 class="tn-phase">${tr('torneio.podium')}</h3>${podiumHtml(podium)}<p>${tr('torneio.prizesMail')}</p>`;
  }
  return html`<h3 class="tn-phase">${tr('torneio.ended')}</h3>${why && html`<p>${tr('torneio.reason', { why })}</p>`}`;
}
