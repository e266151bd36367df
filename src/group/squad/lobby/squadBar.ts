/** The squad's controls beside the cars: who is ready, which mode it is, and the way in. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { clockText } from '@/base/maths';
import type { Game } from '@/core/Game';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { tr, trHtml } from '@/shell/text/texts';
import type { PartyMember } from '../../party/link/PartyClient';
import { SQUAD_MODES, type SquadMode, squadModeCaption, squadSizeWord } from '../squadModes';
import type { squadSearch } from '../squadSearch';
import '../../party/partyTexts';
import './squadTexts';

/** What a button does, as its `data-sq` says. */
export type SquadPress =
  | 'plus'
  | 'back'
  | 'farol'
  | 'leave'
  | 'pick'
  | 'mode'
  | 'start'
  | 'partial'
  | 'ready'
  | 'cancel'
  | 'mic'
  | 'mute'
  | 'member'
  | 'comboio';

/**
 * Everything barHtml needs for one drawing. Nothing here is remembered between drawings, so the
 * caller passes the whole state again each time.
 */
export interface BarView {
  isLeader: boolean;
  /** The members whose games are connected; none without a party. */
  online: readonly PartyMember[];
  /**
   * While undefined, startHtml treats the player as not ready and leaves the ready button enabled.
   */
  me: PartyMember | undefined;
  mode: SquadMode;
  isPicking: boolean;
  /**
   * While set, it replaces the readiness line with the clock, closes the picker and turns the
   * start button into a cancel button.
   */
  search: ReturnType<typeof squadSearch>;
  /** The button that calls strangers into the squad. */
  convoy: Markup | null;
}

/** Those who can go at once, those who have not said so, and those who have but are still in a race. */
interface Readiness {
  /**
   * Includes the leader, and also those in `returning`, so the two lists overlap.
   */
  ready: PartyMember[];
  waiting: PartyMember[];
  returning: PartyMember[];
}

/** A private room needs two, and the street duel its switch. */
export function mayPlay(mode: SquadMode, players: number): boolean {
  // A lone player gets false here, and so does a count of 0, which is what `online` gives without
  // a party.
  if (mode === 'private') return players > 1;
  return mode !== 'racha' || switchOn('racha');
}

/** What the leader has picked, or the player. */
export function pickedMode({ party }: Game, own: SquadMode): SquadMode {
  // A follower sees the leader's choice from the party state, and their own only until that choice
  // is there.
  const mode = party.inParty && !party.isLeader ? (party.state?.sel?.mode ?? own) : own;
  // The pick can stop being playable after it was made: with 'private' chosen and one of two
  // friends gone offline, the count is 1 and the mode becomes 'ranked', which mayPlay accepts for
  // any count.
  return mayPlay(mode, party.online.length) ? mode : 'ranked';
}

export function readinessOf(online: readonly PartyMember[]): Readiness {
  // The leader counts as ready without saying so, even while busy. With a leader, A ready, B ready
  // but racing and C not ready, `ready` has three, `waiting` has C and `returning` has B.
  return {
    ready: online.filter(({ lead, ready }) => lead || ready),
    waiting: online.filter(({ lead, ready }) => !lead && !ready),
    returning: online.filter(({ lead, ready, busy }) => !lead && ready && busy),
  };
}

export function barHtml(view: BarView): Markup {
  const { online, isPicking, search, isLeader, convoy } = view;
  const isGroup = online.length > 1;
  // A search takes precedence over readiness. A player alone has neither, so the value is false
  // and the line is left out.
  const status = search ? searchText(search) : isGroup && readyText(readinessOf(online));
  // A search has a clock in it, which nobody wants to hear every second.
  const role = search ? html`role="timer"` : html`data-spoken`;
  return html`${convoy}${status && html`<p id="sq-line" ${role}>${status}</p>`}
    ${isPicking && !search && isLeader && pickerHtml(view)}
    <div id="sq-go">${modeHtml(view)}${search ? searchingHtml(isLeader) : startHtml(view)}</div>`;
}

function searchText({ since, est }: NonNullable<BarView['search']>): Markup {
  // `since` is in milliseconds. Should it lie ahead of this device's clock, the count stays at 0
  // instead of going negative; 65,400 ms passed count as 65 seconds.
  const tempo = clockText(Math.max(0, Math.floor((Date.now() - since) / 1000)));
  // The estimate is recognised by its wording, so `est` must come from this same text for the
  // comparison to hold. It then stands alone, without the word for an estimate before it.
  const isGuessing = est === tr('soc.qt.estimating');
  return html`${trHtml('soc.squad.searchingFor', { tempo })}${est && (isGuessing ? ` · ${est}` : tr('soc.squad.est', { est }))}`;
}

function readyText({ ready, waiting, returning }: Readiness): Markup {
  // The remark about a race goes only to members who are not ready, so it can appear in the
  // waiting list and never in the returning one.
  const names = (members: readonly PartyMember[]) =>
    members.map(({ name, busy, ready }) => (busy && !ready ? tr('soc.squad.inRace', { nome: name }) : name)).join(', ');
  // `returning` is not added to the total, as its members are already in `ready`. In the example
  // at readinessOf this gives 3 of 4.
  const count = trHtml('soc.squad.readyCount', { a: ready.length, b: ready.length + waiting.length });
  // Members who have not said they are ready are named first; those on their way back are named
  // only once nobody is left in `waiting`.
  if (waiting.length > 0) return html`${count}${trHtml('soc.squad.waitingFor', { nomes: names(waiting) })}`;
  if (returning.length > 0) return html`${count}${trHtml('soc.squad.backToLobby', { nomes: names(returning) })}`;
  return html`${count}${tr('soc.squad.allReady')}`;
}

function modeHtml({ isLeader, online, mode, search, isPicking }: BarView): Markup {
  const { title, word, sub } = squadModeCaption(mode, online.length, switchOn('classico'));
  // The same conditions barHtml sets for the picker, so the panel cannot be open beside a mode
  // that is plain text.
  const mayPick = isLeader && !search;
  const face = html`${icon(iconOf(mode))}<span><b>${title} ${word}</b><small>${sub}</small></span>`;
  const label = tr(mayPick ? 'soc.squad.modeAriaLead' : 'soc.squad.modeAria', { title, word, sub });
  if (!mayPick) return html`<p id="sq-mode" aria-label="${label}">${face}</p>`;
  return html`<button type="button" id="sq-mode" data-sq="pick" aria-label="${label}" aria-expanded="${String(isPicking)}">${face}${icon('right')}</button>`;
}

const iconOf = (mode: SquadMode) => SQUAD_MODES.find(({ id }) => id === mode)?.icon ?? '';

/**
 * Each form of the main control carries the id `sq-main`, so a drawing may hold only one. `more`
 * lands inside the opening tag and must therefore be attributes.
 */
const mainHtml = (press: SquadPress, look: string, text: HtmlValue, more: HtmlValue = ''): Markup =>
  html`<button type="button" class="${look}" id="sq-main" data-sq="${press}" ${more}>${text}</button>`;

function startHtml({ isLeader, online, me, mode }: BarView): Markup {
  // Fewer than two online means there is nobody to wait for, so this comes before the question of
  // who leads.
  if (online.length < 2) return mainHtml('start', 'primary chev', tr('soc.squad.play'));
  if (!isLeader) {
    const isReady = me?.ready === true;
    const text = isReady ? html`${icon('ok')}${tr('soc.party.stReady')}` : tr('soc.party.imReady');
    // A member still in a race cannot change their answer from here.
    const more = html`aria-pressed="${String(isReady)}" ${me?.busy && 'disabled'}`;
    return mainHtml('ready', isReady ? 'primary is-ready' : 'primary', text, more);
  }
  const { ready, waiting, returning } = readinessOf(online);
  const isWaiting = waiting.length + returning.length > 0;
  // Returning members said they are ready but cannot leave now, so they are taken off: 3 ready
  // with 1 returning makes 2 goers, the leader among them.
  const goers = ready.length - returning.length;
  return html`${isWaiting && partialHtml(goers, mode)}
    ${isWaiting ? mainHtml('start', 'primary', tr('soc.squad.waiting'), 'disabled') : mainHtml('start', 'primary chev', tr('soc.squad.start'))}`;
}

/** Whoever is not ready may be left behind. */
function partialHtml(goers: number, mode: SquadMode): Markup | false {
  // A private room never starts without the rest, and ranked needs at least two goers. The offer
  // to go alone therefore appears only in the other modes.
  if (mode === 'private' || (goers < 2 && mode === 'ranked')) return false;
  const text = goers > 1 ? tr('soc.squad.goReady', { n: goers }) : tr('soc.squad.goAlone');
  return html`<button type="button" class="btn" id="sq-partial" data-sq="partial">${text}</button>`;
}

function searchingHtml(isLeader: boolean): Markup {
  // Only the leader can cancel. The others get a paragraph under the same id, without `data-sq`,
  // so it carries no press.
  return isLeader
    ? mainHtml('cancel', 'ghost', tr('soc.cm.cancel'))
    : html`<p id="sq-main" class="live">${tr('soc.squad.searching')}</p>`;
}

function pickerHtml({ online, mode }: BarView): Markup {
  // Without a party `online` is empty, yet the player is still one, and the captions and size word
  // need that count.
  const players = Math.max(1, online.length);
  const word = squadSizeWord(players).toUpperCase();
  // Filtered by the same rule as pickedMode, so a mode it would turn down is not offered here.
  const entries = SQUAD_MODES.filter(({ id }) => mayPlay(id, players)).map(({ id, icon: name }) => {
    const { title, sub } = squadModeCaption(id, players, switchOn('classico'));
    return html`<button type="button" class="row ${id === mode && 'active'}" id="sq-m-${id}" data-sq="mode" data-id="${id}" aria-pressed="${String(id === mode)}">${icon(name)}<span>${title}<small>${sub}</small></span></button>`;
  });
  return html`<div id="sq-picker" class="panel" role="group" aria-label="${tr('soc.squad.pickAria')}">
    <h3>${tr('soc.squad.pickTitle')}</h3><p>${players > 1 ? tr('soc.squad.pickN', { n: players, word }) : tr('soc.squad.pickSolo')}</p>${entries}</div>`;
}
