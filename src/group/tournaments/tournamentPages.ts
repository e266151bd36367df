/** The list of the tournaments, and one of them with its sign-up, its rules and its prizes. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { clamp } from '@/base/maths';
import { profileLinkHtml } from '@/online/screens/driverRow';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { fmtInt, fmtPlace, tnCountdown } from '@/shell/text/formats';
import { type TextKey, tr, trHtml, trKnown } from '@/shell/text/texts';
import { ruleChips, tnCutsText, tnDateText, tnModeLabel } from './tournamentLabels';
import { type PodiumPlace, TOURNAMENT_PASSWORD_LENGTH, type Tournament } from './tournamentRecords';

/** What a press does, as the `data-act` of its control says. */
export type TournamentAct =
  | 'ver'
  | 'criar'
  | 'recarregar'
  | 'inscrever'
  | 'sair-insc'
  | 'cancelar'
  | 'sala'
  | 'preset-salvar'
  | 'preset-apagar'
  | 'comecar'
  | 'sair-sala'
  | 'foco'
  | 'lider'
  | 'prox'
  | 'ant';

/** The fewest that a tournament is run with. */
const FEWEST_DRIVERS = 4;

/** Where the screen writes its one line of news. */
export const MESSAGE_LINE = html`<p class="acc-msg" id="tn-msg" data-spoken></p>`;

/**
 * The id is made from the act, so an act can stand only once on a page. The type keeps a press
 * inside the tournament form, such as saving a preset, from submitting it.
 */
export function actHtml(act: TournamentAct, text: HtmlValue, look = 'btn', more: HtmlValue = ''): Markup {
  return html`<button type="button" class="${look}" id="tn-${act}" data-act="${act}" ${more}>${text}</button>`;
}

/** A text whose `{time}` counts down to a moment of the server's clock; the screen keeps it running. */
export function countdownHtml(key: TextKey, until: number, serverNow: number): Markup {
  // data-until holds the moment itself and not the time left, so a later tick can reckon afresh.
  // Both times must be of the server's clock, or the device's error would show in the countdown.
  return trHtml(key, { time: html`<b class="num" data-until="${until}">${tnCountdown(until - serverNow)}</b>` });
}

export interface ListView {
  list: readonly Tournament[];
  canCreate: boolean;
  /**
   * A max of 0 leaves out the weekly count beside the button.
   */
  semana: { usados: number; max: number };
  /** After a failure nobody knows whether there are any. */
  state: 'loading' | 'known' | 'failed';
  serverNow: number;
}

/**
 * The state matters only for an empty list: cards that are already there stay in view while
 * loading or after a failure.
 */
export function listHtml({ list, canCreate, semana, state, serverNow }: ListView): Markup {
  return html`${
    canCreate &&
    html`<div class="tn-new">${actHtml('criar', html`${icon('plus')}${tr('torneio.create')}`)}
      ${semana.max > 0 && html`<small>${tr('torneio.week', { a: semana.usados, b: semana.max })}</small>`}</div>`
  }
    ${MESSAGE_LINE}
    <p class="tn-lead">${tr('torneio.lead')}</p>
    ${list.length > 0 ? html`<ul class="tn-list">${list.map((each) => cardHtml(each, serverNow))}</ul>` : emptyHtml(state)}`;
}

function emptyHtml(state: ListView['state']): Markup {
  // Three placeholder rows stand in while loading, with no button to reload yet.
  if (state === 'loading') {
    return html`<div class="m-skel" aria-hidden="true">${[0, 1, 2].map((i) => html`<i class="m-sk-row" style="--i:${i}"></i>`)}</div>`;
  }
  // Only a list that is known to be empty says so; after a failure there is just the button to try
  // again.
  return html`<div class="nothing">${icon('cup')}${state === 'known' && html`<b>${tr('torneio.empty')}</b>`}
    ${actHtml('recarregar', tr('torneio.refresh'))}</div>`;
}

function cardHtml(tournament: Tournament, serverNow: number): Markup {
  const { id, title, owner, st, at, openAt, n, max, cfg, pw, inscrito, dono } = tournament;
  // Without a password the last entry is false, and the filter takes it out before the join, which
  // would otherwise write it as a word.
  const facts = [tr('torneio.drivers', { n, max }), tnModeLabel(cfg), pw && tr('torneio.pw')].filter((fact) => fact);
  // Holding comes before having signed up, so an owner who also drives reads that it is theirs.
  const own = dono ? tr('torneio.yours') : inscrito && tr('torneio.signedUp');
  // The act is the same for all cards, so data-id tells which tournament was pressed. The owner is
  // plain text here, since a link may not stand inside a button.
  return html`<li><button type="button" class="tn-card" id="tn-t-${id}" data-act="ver" data-id="${id}">
    <b class="tn-name" translate="no">${title}</b>
    <span>${byHtml(owner)} · ${tnDateText(at, serverNow)}</span>
    <span>${facts.join(' · ')}${own && html` · <b class="tn-own">${own}</b>`}</span>
    <span class="tn-state">${stateHtml(st)}${st === 'agendado' && html`<small>${countdownHtml('torneio.opensIn', openAt, serverNow)}</small>`}</span>
  </button></li>`;
}

/**
 * The states in which the room can be entered. They decide both the highlighted tag and the button
 * to the room in entryHtml. The wide type lets includes take a state that this client does not
 * know, while satisfies still checks the words.
 */
const CALLING: readonly string[] = ['aberto', 'andamento'] satisfies Tournament['st'][];

/** A newer server may have states without a text here. */
function stateHtml(st: string): Markup {
  const text = trKnown(`torneio.st.${st}`, st);
  return html`<i class="${CALLING.includes(st) ? 'tag way' : 'tn-st'}">${text}</i>`;
}

export function byHtml(owner: string, isLink = false): Markup {
  return trHtml('torneio.by', { name: html`<b translate="no">${isLink ? profileLinkHtml(owner) : owner}</b>` });
}

export function detailHtml(tournament: Tournament | null, serverNow: number): Markup {
  // The message line is there before the tournament is, so that news of a failed load has a place
  // to go.
  if (!tournament) return html`${MESSAGE_LINE}<p class="tn-lead">${tr('torneio.loading')}</p>`;
  const { owner, at, openAt, st, n, max, podium } = tournament;
  // While 'agendado' the clock runs to the opening of the room, and once 'aberto' to the start.
  // The bar shows n as a share of max: 24 of 32 fills 75%, and max may not be 0.
  return html`<div class="tn-cols">
    <section class="tn-main">
      ${MESSAGE_LINE}
      <p>${byHtml(owner, true)} · ${tnDateText(at, serverNow)} · ${stateHtml(st)}</p>
      ${st === 'agendado' && html`<p class="tn-clock">${countdownHtml('torneio.opensIn', openAt, serverNow)}</p>`}
      ${st === 'aberto' && html`<p class="tn-clock">${countdownHtml('torneio.startsIn', at, serverNow)}</p>`}
      ${chipsHtml(ruleChips(tournament))}
      <p class="tn-signed">${tr('torneio.signed', { n, max })}<span class="bar" aria-hidden="true"><i style="--v:${(100 * n) / max}%"></i></span></p>
      ${entryHtml(tournament)}
    </section>
    <section class="tn-side">
      ${podium && html`<h3>${tr('torneio.podium')}</h3>${podiumHtml(podium)}`}
      ${rulesHtml(tournament)}
      ${prizesHtml(tournament)}
    </section>
  </div>`;
}

/**
 * Each value gets an item of its own, even an empty one, so callers filter first, as ruleChips
 * does.
 */
export function chipsHtml(chips: readonly HtmlValue[]): Markup {
  return html`<ul class="tn-chips">${chips.map((chip) => html`<li>${chip}</li>`)}</ul>`;
}

/**
 * The place comes from the record and not from the position in the list, and the rows keep the
 * order they are given in.
 */
export function podiumHtml(podium: readonly PodiumPlace[]): Markup {
  return html`<ol class="tn-podium">${podium.map(
    ({ place, name }) =>
      html`<li class="row"><b class="num">${fmtPlace(place)}</b><span>${profileLinkHtml(name)}</span></li>`,
  )}</ol>`;
}

/** What this player can do about it now. */
function entryHtml({ st, dono, inscrito, n, max, pw }: Tournament): Markup {
  const isOpen = CALLING.includes(st);
  // The two overlap: 'agendado' is only ahead, 'aberto' is both open and ahead, 'andamento' is
  // only open, and the remaining states are neither, which leaves no buttons.
  const isAhead = st === 'agendado' || st === 'aberto';
  // The owner is dealt with first and is never offered a sign-up. Cancelling ends with the start,
  // as isAhead does.
  if (dono) {
    return html`<div class="acts">${isOpen && actHtml('sala', tr('torneio.spectate'), 'primary')}
      ${isAhead && actHtml('cancelar', tr('torneio.cancel'), 'ghost')}</div>`;
  }
  // Withdrawing is offered only before the room opens; from then on there is just the way in.
  if (inscrito) {
    return html`<div class="acts">${isOpen && actHtml('sala', tr('torneio.goRoom'), 'primary chev')}
      ${st === 'agendado' && actHtml('sair-insc', tr('torneio.unsub'), 'ghost')}</div>`;
  }
  // From here on the player has no part in it yet, so once it has started or ended there is
  // nothing to offer.
  if (!isAhead) return html``;
  // A full field is told before the password is asked for, so nobody types one in vain.
  if (n >= max) return html`<p class="tn-full">${tr('torneio.full')}</p>`;
  return html`${
    pw &&
    html`<label class="acc-label" for="tn-pw">${tr('torneio.pwLabel')}</label>
      <input class="field" type="password" id="tn-pw" maxlength="${TOURNAMENT_PASSWORD_LENGTH.max}" placeholder="${tr('torneio.pwPh')}" autocomplete="off">`
  }
    <div class="acts">${actHtml('inscrever', tr('torneio.signUp'), 'primary')}</div>`;
}

function rulesHtml({ n, max, cuts }: Tournament): Markup {
  // With no sign-ups yet the example assumes a full field. For a max of 16, n of 0 gives 16, 2 is
  // raised to 4, and 9 stays 9.
  const field = clamp(n || max, FEWEST_DRIVERS, max);
  return html`<h3>${tr('torneio.howTitle')}</h3>
    <p>${tr('torneio.how')}</p>
    <p>${trHtml('torneio.phasesInfo', { n: field, cuts: tnCutsText(field, cuts) })}</p>`;
}

function prizesHtml({ prize: { carName, p2, p3, p4, p5 } }: Tournament): Markup {
  const gems = (n: number) => html`<i class="gem"></i> ${tr('torneio.gems', { n: fmtInt(n) })}`;
  const gold = (n: number) => html`<i class="coin"></i> ${tr('torneio.gold', { n: fmtInt(n) })}`;
  // The position decides the place, as the rows are numbered from the index: the car pack is
  // first, gems go to second and third, gold to fourth and fifth. Reordering this list would
  // change who is promised what.
  const prizes = [dataText(carName), gems(p2), gems(p3), gold(p4), gold(p5)];
  return html`<h3>${tr('torneio.prizes')}</h3>
    <ol class="tn-podium">${prizes.map(
      (text, index) => html`<li class="row"><b class="num">${fmtPlace(index + 1)}</b><span>${text}</span></li>`,
    )}</ol>
    <p>${tr('torneio.prizeNote')}</p>`;
}
