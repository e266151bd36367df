/** The party's screen: the player's taps go to the party service, and every new state is drawn as it comes. */
import { say } from '@/account/formControls';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClick, onPressIn, onSubmit, setShown } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { oneOf } from '@/base/fields';
import { SecondPress } from '@/base/SecondPress';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { caronaPref, setCaronaPref } from '@/cockpit/crew/caronaPref';
import type { Game } from '@/core/Game';
import { isDeaf, setDeaf } from '@/online/match/raceVoice';
import { releasePlayer } from '@/online/queue/releasePlayer';
import { ROOM_SIZES } from '@/online/screens/roomPrefs';
import { isStoreBuild } from '@/shell/appShell';
import { onLangChange, tr } from '@/shell/text/texts';
import { refreshFriends } from '@/social/friends/FriendList';
import { identifyParty } from './link/partyIdentity';
import { createParty, joinParty, leaveParty, resumeParty, send } from './link/partyLink';
import markup from './party.lazy.html?raw';
import { PARTY_CODE_LENGTH, tidyPartyCode } from './partyCode';
import {
  actsHtml,
  callsSomebody,
  friendsHtml,
  type PartyPress,
  type PartyView,
  planHtml,
  seatsHtml,
  voiceHtml,
} from './partyPanel';
import { DESTINATIONS, loadPartyPlan, PARTY_RACES, type PartyPlan, savePartyPlan, startOrder } from './partyPlan';
import { partyWhatsApp, shareParty } from './partyShare';
import { togglePartyHearing, togglePartyMic } from './partyVoice';
import '@/account/accountForms.lazy.css';
import './party.lazy.css';

const MS = { armed: 3000, message: 6000 } as const;

export class PartyUi {
  private readonly root = mountMarkup(markup);
  private readonly codeField = elById<HTMLInputElement>('pt-code-in');
  private readonly plan = loadPartyPlan();
  private readonly sure = new SecondPress(MS.armed);
  private messageTimer: ReturnType<typeof setTimeout> | undefined;
  private areInvitesOpen = false;
  /** Why there is no list of friends to show. */
  private friendsFault = '';
  /** The party that was drawn last. */
  private shownCode = '';

  /** What the buttons do, by their `data-pt`. Their `data-id` names a member, a friend or a choice. */
  private readonly presses: Readonly<Record<PartyPress, (id: string) => unknown>> = {
    create: () => this.create(),
    login: () => this.signIn(),
    leave: () => this.isSure('leave') && this.leave(),

    dest: (id) => this.choose({ dest: oneOf(id, DESTINATIONS, 'free') }),
    race: (id) => this.choose({ race: oneOf(id, PARTY_RACES, 'survival') }),
    size: (id) => this.choose({ size: oneOf(Number(id), ROOM_SIZES, 8) }),
    ready: () => this.release() && send(this.game.party, { t: 'ready', on: !this.game.party.me?.ready }),
    start: () => this.release() && this.start(),
    ride: () => this.toggleRide(),

    invites: () => this.toggleInvites(),
    invite: (name) => this.game.screens.partyInvites.ui.invite(name),
    ask: (name) => this.game.screens.partyInvites.ui.ask(name),
    share: () => shareParty(this.game),

    lead: (id) => send(this.game.party, { t: 'lead', id: Number(id) }),
    kick: (id) => this.isSure(`kick ${id}`) && this.kick(Number(id)),
    block: (id) => this.isSure(`block ${id}`) && this.block(Number(id)),
    report: (name) => this.game.screens.report.ui.open(name),

    mic: () => togglePartyMic(this.game),
    deaf: () => setDeaf(this.game, !isDeaf(this.game)),
    mute: (id) => togglePartyHearing(this.game, Number(id)),
  };

  constructor(private readonly game: Game) {
    onClick('pt-close', () => this.close());
    onPressIn(this.root, 'data-pt', this.presses, ({ dataset }) => dataset.id ?? '');
    this.codeField.addEventListener('input', () => {
      this.codeField.value = tidyPartyCode(this.codeField.value).slice(0, PARTY_CODE_LENGTH);
    });
    onSubmit(elById('pt-join'), () => this.joinTyped());
    onLangChange(() => this.paint());
  }

  /** From the menu, and from no match. */
  open(): void {
    const { state, online, party, tips } = this.game;
    if (state !== 'menu' || online.match || this.isOpen) return;
    this.areInvitesOpen = false;
    tips.leaveMenu();
    identifyParty(this.game);
    if (!party.inParty) resumeParty(party);
    const close = () => this.close();
    openDialog(this.root, { focus: elById('pt-close'), onEscape: close, onBackdrop: close });
    this.paint();
    void this.loadFriends();
  }

  close(): void {
    closeDialog(this.root);
  }

  join(code: string): void {
    const { party } = this.game;
    const isNew = code !== party.code;
    if (isNew) {
      identifyParty(this.game);
      joinParty(party, code);
    }
    this.open();
    if (isNew) this.say(tr('soc.party.joining'));
  }

  /** Answers whether the screen is open, and the player reads it there. */
  say(text: string, tone: 'note' | 'bad' = 'note'): boolean {
    if (!this.isOpen) return false;
    clearTimeout(this.messageTimer);
    say('pt-msg', text, tone);
    this.messageTimer = setTimeout(() => say('pt-msg'), MS.message);
    return true;
  }

  paint(): void {
    if (!this.isOpen) return;
    const { party } = this.game;
    const view = this.view();
    const { state } = view;
    // "Creating the party…" has come true.
    if (party.code !== this.shownCode) say('pt-msg');
    this.shownCode = party.code;
    setShown(elById('pt-code'), state !== null);
    setText(elById('pt-code').lastElementChild as Element, party.code);
    setShown(elById('pt-link'), party.isLinkLost);
    setShown(elById('pt-join'), state === null);
    setText(elById('pt-code-hint'), tr('soc.party.codeHint'));
    const isCalling = callsSomebody(view);
    setShown(elById('pt-links'), isCalling);
    // The stores allow no rewards for bringing in other players.
    setShown(elById('pt-fine'), isCalling && !isStoreBuild());
    setShown(elById('pt-calls'), isCalling || state === null);
    elById<HTMLAnchorElement>('pt-wa').href = partyWhatsApp(this.game);
    redraw(elById('pt-seats'), seatsHtml(view));
    redraw(elById('pt-voice'), html`${voiceHtml(view)}`);
    redraw(elById('pt-calls'), html`${friendsHtml(view)}`);
    redraw(elById('pt-where'), planHtml(view));
    redraw(elById('pt-acts'), actsHtml(view));
    scanThumbs(this.root);
  }

  private get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  private view(): PartyView {
    const { party, account, social, screens } = this.game;
    const { plan, sure, areInvitesOpen, friendsFault } = this;
    return {
      state: party.state,
      isSignedIn: account.loggedIn,
      plan,
      armed: sure.armed,
      areInvitesOpen,
      friends: social.view?.friends ?? null,
      friendsFault,
      called: party.called,
      canAsk: screens.partyInvites.inst?.canAsk ?? false,
      voice: this.game.voice.party.inst,
    };
  }

  /** A search, or the lobby of a private race, may go on beneath this screen. */
  private release(): boolean {
    return releasePlayer(this.game, { strictly: true });
  }

  private create(): void {
    identifyParty(this.game);
    createParty(this.game.party);
    this.say(tr('soc.party.creating'));
  }

  private signIn(): void {
    this.close();
    void this.game.commands.openAccount();
  }

  private leave(): void {
    leaveParty(this.game.party);
    this.say(tr('soc.net.partyLeft'));
  }

  private start(): void {
    const { party } = this.game;
    send(party, startOrder(this.plan, party.online.length));
    this.say(tr('soc.party.leaving'));
  }

  private choose(choice: Partial<PartyPlan>): void {
    Object.assign(this.plan, choice);
    savePartyPlan(this.plan);
    this.paint();
  }

  private toggleRide(): void {
    setCaronaPref(!caronaPref());
    this.paint();
  }

  private toggleInvites(): void {
    this.areInvitesOpen = !this.areInvitesOpen;
    this.paint();
    if (this.areInvitesOpen) void this.loadFriends();
  }

  private async loadFriends(): Promise<void> {
    this.friendsFault = (await refreshFriends(this.game)) ?? '';
    this.paint();
  }

  /** Nobody is thrown out, or leaves, by a slip of the thumb: the second press on the same button is sure. */
  private isSure(press: string): boolean {
    const isSure = this.sure.press(press, () => this.paint());
    this.paint();
    return isSure;
  }

  /** Somebody in a race leaves when it is over. */
  private kick(id: number): void {
    const { party } = this.game;
    send(party, { t: 'kick', id });
    if (party.member(id)?.busy) this.say(tr('soc.cb.removeRace'));
  }

  private async block(id: number): Promise<void> {
    const { party, account, screens, voice } = this.game;
    const name = party.member(id)?.name;
    if (!name) return;
    if (!account.loggedIn) {
      this.signIn();
      return;
    }
    const { inst: chat } = voice.party;
    if (chat?.isSilenced(id) === false) chat.toggleSilence(id);
    const fault = await screens.community.ui.block(name);
    this.say(fault || tr('soc.party.blocked', { nome: name }), fault ? 'bad' : 'note');
    this.paint();
  }

  private joinTyped(): void {
    const code = tidyPartyCode(this.codeField.value);
    if (code.length !== PARTY_CODE_LENGTH) {
      this.say(tr('soc.party.codeLen'), 'bad');
      return;
    }
    this.codeField.value = '';
    this.join(code);
  }
}
