/** What the party's screen shows: who is in it, whom to call, and where it goes. */
import type { FriendEntry } from '@/account/api/company/social';
import { leadsToProfile } from '@/account/profile/profileLinks';
import { CROWN_ICON, playerNameHtml } from '@/account/tags/playerName';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { thumbAttr, thumbHtml } from '@/cars/thumbs/thumbKey';
import { caronaPref } from '@/cockpit/crew/caronaPref';
import { modeName } from '@/online/modeTexts';
import { shownCarName } from '@/online/screens/driverRow';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import { squadModeName } from '../squad/squadModes';
import type { VoiceChat } from '../voice/VoiceChat';
import type { PartyMember, PartyState } from './link/PartyClient';
import { PARTY_PLACES } from './partyCode';
import { DESTINATIONS, fittedSize, PARTY_RACES, type PartyPlan, sizesFor } from './partyPlan';
import './partyTexts';

/** What a button does, as its `data-pt` says; `data-id` names the member, the friend or the choice. */
export type PartyPress =
  | 'create'
  | 'login'
  | 'leave'
  | 'ready'
  | 'start'
  | 'dest'
  | 'race'
  | 'size'
  | 'invites'
  | 'invite'
  | 'ask'
  | 'share'
  | 'lead'
  | 'kick'
  | 'block'
  | 'report'
  | 'mic'
  | 'deaf'
  | 'mute'
  | 'ride';

export interface PartyView {
  state: PartyState | null;
  isSignedIn: boolean;
  plan: PartyPlan;
  /** The press that waits for a second one: "leave", "kick 3" or "block 3". */
  armed: string;
  areInvitesOpen: boolean;
  /** Null until the server has told. */
  friends: readonly FriendEntry[] | null;
  /** Why it has not. */
  friendsFault: string;
  /** Whom the player has called just now, in lower case. */
  called: ReadonlySet<string>;
  /** Requests to be let into a friend's party get through. */
  canAsk: boolean;
  /** Once it has been downloaded. */
  voice: VoiceChat | undefined;
}

const MOST_FRIENDS = 30;

const ownEntry = ({ members, me }: PartyState) => members.find(({ id }) => id === me);
const isLeading = ({ leader, me }: PartyState) => leader === me;
const onlineIn = ({ members }: PartyState) => members.filter(({ off }) => !off);

function buttonHtml(
  press: PartyPress,
  id: string | number,
  text: HtmlValue,
  look: string,
  more: HtmlValue = '',
): Markup {
  return html`<button type="button" class="${look}" id="pt-${press}-${id}" data-pt="${press}" data-id="${id}" ${more}>${text}</button>`;
}

/** One line for each member, and one for all free places. */
export function seatsHtml(view: PartyView): Markup {
  const { state } = view;
  const members = state?.members ?? [];
  const free = (state?.max ?? PARTY_PLACES) - members.length;
  const seats = Array.from({ length: free }, (_, index) => freeSeatHtml(view, index));
  return html`${members.map((member) => memberHtml(member, view))}${free > 0 && html`<li class="pt-free">${seats}</li>`}`;
}

/** Without a party, the first place is the player's own. */
function freeSeatHtml({ state, areInvitesOpen }: PartyView, index: number): Markup {
  const plus = icon('plus');
  if (!state) return html`<span>${index === 0 ? tr('soc.party.you') : plus}</span>`;
  return html`<button type="button" id="pt-seat-${index}" data-pt="invites" aria-expanded="${String(areInvitesOpen)}">${plus}${tr('soc.party.invite')}</button>`;
}

function memberHtml(member: PartyMember, { state, armed, voice }: PartyView): Markup {
  const { id, name, look, guest, lead } = member;
  const isMe = id === state?.me;
  const isHeard = isMe ? voice?.talking && !voice.muted : voice?.hasVoice(id);
  const label = playerNameHtml(name, member, { chips: 1 });
  const crown = lead && html`<i class="pt-crown" role="img" aria-label="${tr('soc.party.leader')}">${CROWN_ICON}</i>`;
  return html`<li class="row pt-seat ${isMe && 'me'} ${member.off && 'is-off'}">
    ${thumbHtml(thumbAttr(look), 'pt-car')}
    <span><b>${crown}${guest ? label : html`<span ${leadsToProfile(name)}>${label}</span>`}${isMe && html`<i class="pt-me">${tr('online.you')}</i>`}${member.voice && micMark(isHeard)}</b>
      <small>${stateHtml(member)} · ${shownCarName(look.model)}</small></span>
    ${!isMe && state && html`<div class="pt-tools">${toolsHtml(member, isLeading(state), armed, voice)}</div>`}
  </li>`;
}

function stateHtml({ off, busy, lead, ready }: PartyMember): Markup {
  if (off) return html`${tr('soc.party.stReconn')}`;
  if (busy) return html`<span class="live">${tr('soc.party.stRacing')}</span>`;
  if (lead) return html`${tr('soc.party.leader')}`;
  return ready ? html`<b class="pt-go">${tr('soc.party.stReady')}</b>` : html`${tr('soc.party.stNotReady')}`;
}

function micMark(isHeard = false): Markup {
  return html`<svg class="ico pt-mic ${isHeard && 'live'}" role="img" aria-label="${tr('soc.party.micOn')}"><use href="#i-mic"/></svg>`;
}

function toolsHtml(
  { id, name, off, guest }: PartyMember,
  isLeader: boolean,
  armed: string,
  voice: VoiceChat | undefined,
): HtmlValue {
  const twice = (press: 'kick' | 'block', text: TextKey) => {
    const isArmed = armed === `${press} ${id}`;
    return buttonHtml(press, id, tr(isArmed ? 'soc.party.confirm' : text), isArmed ? 'btn danger' : 'cv-sec');
  };
  const isSilenced = voice?.deaf || voice?.isSilenced(id);
  return [
    buttonHtml('mute', id, tr(isSilenced ? 'soc.party.unmute' : 'soc.party.mute'), 'cv-sec'),
    isLeader && !off && buttonHtml('lead', id, tr('soc.party.leader'), 'cv-sec'),
    isLeader && twice('kick', 'soc.party.kick'),
    buttonHtml('report', name, tr('soc.party.report'), 'cv-sec'),
    !guest && twice('block', 'soc.party.block'),
  ];
}

/** The player's own microphone, and silence from all the others. */
export function voiceHtml({ state, voice }: PartyView): Markup | null {
  if (!state || !voice?.live) return null;
  const isOn = voice.talking && !voice.muted;
  const mic = tr(!voice.talking ? 'soc.party.micTurnOn' : voice.muted ? 'soc.party.micMuted' : 'soc.party.micOn');
  return html`${buttonHtml('mic', '', html`${icon('mic')}${mic}`, isOn ? 'btn is-on' : 'btn')}
    ${buttonHtml('deaf', '', html`${icon('sound')}${tr(voice.deaf ? 'soc.party.deafOn' : 'soc.party.deafOff')}`, 'btn')}`;
}

/** Whoever is alone has nothing better to do than to call somebody. */
export function callsSomebody({ state, areInvitesOpen }: PartyView): boolean {
  return state !== null && state.members.length < state.max && (areInvitesOpen || onlineIn(state).length < 2);
}

/** The friends whom the player can call; and, without a party, those who may have one. */
export function friendsHtml(view: PartyView): Markup | null {
  const { state, isSignedIn, friends, friendsFault } = view;
  if (!isSignedIn) return state && html`<p class="pt-note">${tr('soc.party.loginFriends')}</p>`;
  if (!friends) return html`<p class="pt-note">${friendsFault || tr('soc.party.loadingFriends')}</p>`;
  const inParty = new Set(state?.members.map(({ name }) => name.toLowerCase()));
  const others = friends.filter(({ name }) => !inParty.has(name.toLowerCase())).slice(0, MOST_FRIENDS);
  return html`<h3>${tr('soc.party.friends')}<small>${tr('soc.party.friendsHint')}</small></h3>
    ${others.length === 0 && html`<p class="pt-note">${tr('soc.party.noFriends')}</p>`}
    <ul>${others.map((friend) => friendHtml(friend, view))}</ul>`;
}

function friendHtml({ name, st }: FriendEntry, { state, called, canAsk }: PartyView): Markup {
  const isCalled = called.has(name.toLowerCase());
  const invite = isCalled ? tr('soc.cm.invited') : tr('soc.party.invite');
  return html`<li class="row ${st === 'off' && 'is-off'}">
    <span><b ${leadsToProfile(name)}>${name}</b><small class="${st !== 'off' && 'live'}">${tr(`soc.party.st.${st}`)}</small></span>
    <div class="pt-tools">
      ${!state && canAsk && st !== 'off' && buttonHtml('ask', name, tr('soc.squad.ask'), 'cv-sec')}
      ${buttonHtml('invite', name, invite, 'btn', isCalled && 'disabled')}
    </div>
  </li>`;
}

/** Where the party goes; or, without one, what a party is. */
export function planHtml({ state, plan }: PartyView): Markup {
  if (!state) return html`<h3>${tr('soc.party.introTitle')}</h3><p>${trHtml('soc.party.introText')}</p>`;
  if (!isLeading(state)) {
    const leader = state.members.find(({ lead }) => lead)?.name ?? tr('soc.party.theLeader');
    return html`<p>${trHtml('soc.party.waitLeader', { nome: html`<b translate="no">${leader}</b>` })}</p>${switchOn('passageiros') && rideHtml()}`;
  }
  const { dest, race } = plan;
  const online = onlineIn(state).length;
  return html`<h3>${tr('soc.party.whereTo')}<small>${tr('soc.party.leaderPicks')}</small></h3>
    <div class="seg pt-dest">${DESTINATIONS.map((id) => choiceHtml('dest', id, destinationHtml(id), id === dest))}</div>
    ${dest !== 'free' && html`<div class="seg">${PARTY_RACES.map((id) => choiceHtml('race', id, modeName(id), id === race))}</div>`}
    ${
      dest === 'queue' &&
      html`<div class="pt-sizes"><p>${tr('soc.party.roomSize')}<small>${tr('soc.party.roomSizeHint')}</small></p>
      <div class="seg">${sizesFor(online).map((size) => choiceHtml('size', size, size, size === fittedSize(plan, online)))}</div></div>`
    }
    ${dest === 'private' && html`<p class="pt-note">${tr('soc.party.privNoRank')}</p>`}`;
}

/** On a free-roam road a member may leave their own car at home. */
function rideHtml(): Markup {
  const rides = caronaPref();
  const look = rides ? 'btn is-on' : 'btn';
  return buttonHtml(
    'ride',
    '',
    tr(rides ? 'soc.party.rideOn' : 'soc.party.rideOff'),
    look,
    html`aria-pressed="${String(rides)}"`,
  );
}

function choiceHtml(press: PartyPress, id: string | number, text: HtmlValue, isChosen: boolean): Markup {
  return buttonHtml(press, id, text, isChosen ? 'active' : '', html`aria-pressed="${String(isChosen)}"`);
}

function destinationHtml(id: PartyPlan['dest']): Markup {
  if (id === 'free') return html`<b>${modeName('free')}</b><small>${tr('soc.party.dest.free')}</small>`;
  if (id === 'queue') return html`<b>${tr('soc.party.dest.queue')}</b><small>${tr('soc.party.dest.queueSub')}</small>`;
  return html`<b>${squadModeName('private')}</b><small>${tr('soc.party.dest.private')}</small>`;
}

const GO_TEXTS = { free: 'soc.party.goFree', queue: 'soc.party.goQueue', private: 'soc.party.goPriv' } as const;

/** The one way forward, and the way out. */
export function actsHtml(view: PartyView): Markup {
  const { state, isSignedIn, armed } = view;
  if (!state) {
    return isSignedIn
      ? html`<button type="button" class="primary" id="pt-main" data-pt="create">${tr('soc.party.create')}</button>`
      : html`<button type="button" class="primary" id="pt-main" data-pt="login">${tr('soc.party.loginToCreate')}</button>`;
  }
  const leave = tr(armed === 'leave' ? 'soc.party.tapAgainLeave' : 'soc.party.leave');
  return html`${isLeading(state) ? startHtml(state, view.plan) : readyHtml(state)}
    <button type="button" class="${armed === 'leave' ? 'btn danger' : 'cv-sec'}" id="pt-leave" data-pt="leave">${leave}</button>`;
}

function startHtml(state: PartyState, { dest }: PartyPlan): Markup {
  const online = onlineIn(state);
  const waitedFor = online.filter(({ lead, ready, busy }) => !lead && (!ready || busy));
  const isAlone = dest === 'private' && online.length < 2;
  const mayGo = waitedFor.length === 0 && !isAlone;
  const nomes = waitedFor.map(({ name }) => name).join(', ');
  const text = mayGo ? tr(GO_TEXTS[dest]) : nomes ? tr('soc.party.waitingFor', { nomes }) : tr('soc.party.needOne');
  return html`<button type="button" class="primary ${mayGo && 'chev'}" id="pt-main" data-pt="start" ${!mayGo && 'disabled'}>${text}</button>`;
}

function readyHtml(state: PartyState): Markup {
  const { ready = false, busy = false } = ownEntry(state) ?? {};
  return html`<button type="button" class="primary ${ready && 'is-ready'}" id="pt-main" data-pt="ready" aria-pressed="${String(ready)}"
    ${busy && 'disabled'}>${tr(ready ? 'soc.party.readyCancel' : 'soc.party.imReady')}</button>`;
}
