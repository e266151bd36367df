/**
 * What lies over the squad's cars in the menu: a tag under each, the controls in the side column, and the way back. The
 * party itself is the party client's; this shows it and turns presses into its orders.
 */
import type { Camera } from 'three';
import { nameLineOf } from '@/account/tags/nameLine';
import { elById, isUnhidden, onPressIn, setShown } from '@/base/dom/elements';
import { setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { oneOf } from '@/base/fields';
import { SecondPress } from '@/base/SecondPress';
import { freshTap } from '@/base/TapGesture';
import type { Game } from '@/core/Game';
import { overlayOpen } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import type { FreeArea } from '@/lobby/layout/freeArea';
import { lobbyFarolOn, onLobbyFarol, setLobbyFarol } from '@/lobby/scenes/lobbyHeadlights';
import { switchOn } from '@/shell/launch/launchSwitches';
import { onLangChange, tr, trHtml } from '@/shell/text/texts';
import type { PartyState } from '../../party/link/PartyClient';
import { ensureParty } from '../../party/link/partyIdentity';
import { leaveParty, send } from '../../party/link/partyLink';
import { cancelSquadSearch } from '../../party/partyLaunch';
import { togglePartyHearing, togglePartyMic } from '../../party/partyVoice';
import type { SquadScene, SquadSeat } from '../scene/SquadScene';
import { setSquadOpen } from '../squadLobbyFlow';
import {
  loadSquadMode,
  SQUAD_MODE_IDS,
  type SquadMode,
  saveSquadMode,
  squadModeCaption,
  squadRoomSize,
} from '../squadModes';
import { squadSearch, squadSoloGo } from '../squadSearch';
import { ConvoyCall, convoysOn } from './ConvoyCall';
import { InviteSheet } from './InviteSheet';
import { JoinBanner } from './JoinBanner';
import { MemberSheet } from './MemberSheet';
import { SeatSlot, SeatTagLayout } from './seatTagLayout';
import { makeSquadPlate, plusHtml, type TaggedDriver, tagHtml } from './seatTags';
import { markVoices, voiceButtonHtml } from './seatVoice';
import markup from './squad.lazy.html?raw';
import { barHtml, pickedMode, readinessOf, type SquadPress } from './squadBar';
import '@/account/accountForms.lazy.css';
import './squad.lazy.css';

/**
 * `frame` drives everything: it compares the party state, the user and the scene with those it saw
 * last, and on a difference `follow` hands the news to the seats, banner, sheets and convoy and
 * paints again. Slower work, such as placing the tags and running the clocks, is done at most
 * every 100 ms and only while the lobby is shown. Presses go the other way, from `data-sq` through
 * `presses` to the party client. Painting is cheap to repeat, because a seat is rewritten only
 * when its key in `drawn` differs.
 */
const MS = { betweenLooks: 100, armed: 3000 } as const;

export class SquadLobbyUi {
  private readonly root = mountMarkup(markup, elById('menu'));
  private readonly bar = elById('sq-bar');
  private readonly dock = elById('sq-dock');
  private readonly leave = elById('sq-leave');
  private readonly layout: SeatTagLayout;
  private readonly banner: JoinBanner;
  private readonly sheet: InviteSheet;
  private readonly memberSheet: MemberSheet;
  private readonly convoy: ConvoyCall;
  /** What each seat shows. */
  private readonly drawn = ['', '', '', ''];

  /**
   * Undefined until the first frame, which differs from the null of having no party, so the first
   * frame always calls `follow`.
   */
  private state: PartyState | null | undefined;
  private user: Game['account']['user'] | undefined;
  private scene: SquadScene | undefined;
  /** Who has been announced, or was here first; null before the first look. */
  private knownIds: readonly number[] | null = null;

  private isPicking = false;
  /** The microphone was asked for before there was a party. */
  private wantsMic = false;
  /** What the main button does, and since when: a tap may have been meant for its last meaning. */
  private mainPress = '';
  private mainSince = 0;
  private lookedAt = 0;
  private searchSecond = -1;
  private readonly sure = new SecondPress(MS.armed);

  /** What the buttons do, by their `data-sq`. */
  private readonly presses: Readonly<Record<SquadPress, (id: string) => unknown>> = {
    plus: () => this.sheet.open(),
    member: (id) => this.memberSheet.open(Number(id)),
    mic: () => this.toggleMic(),
    mute: (id) => togglePartyHearing(this.game, Number(id)),

    farol: () => setLobbyFarol(!lobbyFarolOn()),
    back: () => this.stepBack(),
    leave: () => this.leaveTwice(),

    comboio: () => this.convoy.press(),
    pick: () => this.togglePicker(),
    mode: (id) => this.pick(oneOf(id, SQUAD_MODE_IDS, 'ranked')),
    ready: () => send(this.game.party, { t: 'ready', on: !this.game.party.me?.ready }),
    // A tap that comes too soon after the button changed its meaning ends at the left side, and
    // nothing is started.
    start: () => freshTap(this.mainSince) || this.go('all'),
    partial: () => freshTap(this.mainSince) || this.go('ready'),
    cancel: () => freshTap(this.mainSince) || cancelSquadSearch(this.game),
  };

  constructor(private readonly game: Game) {
    elById('lobby-side').append(this.bar);
    // The seats are taken from the children of the root, so this has to run before the banner
    // appends its own element there, or that would count as a fifth seat.
    this.layout = new SeatTagLayout(
      this.root,
      [...this.root.children].map((seat) => new SeatSlot(seat as HTMLElement)),
    );
    this.banner = new JoinBanner(game, this.root);
    // The invite sheet needs the convoy call, so this is made first. Its callback uses
    // `this.sheet`, which is set only below, and so must not run during construction.
    this.convoy = new ConvoyCall(
      game,
      () => this.mode,
      () => {
        this.paintBar();
        this.sheet.paint();
      },
    );
    this.sheet = new InviteSheet(game, this.convoy);
    this.memberSheet = new MemberSheet(game);
    for (const part of [this.root, this.bar, this.dock]) {
      onPressIn(part, 'data-sq', this.presses, ({ dataset }) => dataset.id ?? '');
    }
    // A dialog that lies over the lobby has had the key before, and may have closed while it was held.
    addEventListener('keydown', (event) => {
      const isFresh = event.key === 'Escape' && !event.repeat && !event.defaultPrevented;
      if (!isFresh || !isUnhidden(this.root) || overlayOpen()) return;
      event.preventDefault();
      this.stepBack();
    });
    // Not as the finger comes down: "Voltar" would be back under it in time for the click.
    elById('menu').addEventListener('click', ({ target }) => {
      if (this.isPicking && !(target as Element).closest('#sq-picker, #sq-mode')) this.togglePicker();
    });
    // A press on the button only sets the lights. The button's look is changed here, whatever it
    // was that switched them.
    onLobbyFarol(() => this.paintFarol());
    onLangChange(() => {
      this.paintFarol();
      // Clearing the keys makes every seat be drawn again, its plate included.
      this.drawn.fill('');
      this.paint();
    });
    this.paintFarol();
  }

  setShown(shown: boolean): void {
    if (shown === isUnhidden(this.root)) return;
    for (const part of [this.root, this.bar, this.dock]) setShown(part, shown);
    document.documentElement.classList.toggle('sq-on', shown);
    if (shown) {
      // `paintBar` restarts this only when the button's meaning changes. Opening the lobby has to
      // restart it as well, or the tap that opened it could also hit an unchanged main button.
      this.mainSince = performance.now();
      this.paint();
    } else {
      this.isPicking = false;
      this.sheet.close();
      this.memberSheet.close();
    }
  }

  /** Every step of the menu while the lobby is open; the scene comes a little later than the lobby. */
  frame(scene: SquadScene | undefined, camera: Camera): void {
    const { party, account, voice } = this.game;
    if (this.wantsMic && party.inParty && voice.party.inst?.live) {
      // Cleared before the call, so that one wish switches the microphone once. It waits for both
      // the party and a live voice connection.
      this.wantsMic = false;
      void togglePartyMic(this.game);
    }
    // The comparison is by identity: a party state altered in place would go unnoticed here. It
    // stands before the time check, so a change is followed in the frame that finds it.
    if (party.state !== this.state || account.user !== this.user || scene !== this.scene) this.follow(scene);
    const now = performance.now();
    if (!isUnhidden(this.root) || now - this.lookedAt < MS.betweenLooks) return;
    this.lookedAt = now;
    if (scene) this.layout.place(scene, camera);
    if (this.game.party.inParty) markVoices(this.game, this.layout.slots);
    this.tickSearch();
    this.convoy.tick();
  }

  measureFree(out: FreeArea): FreeArea {
    return this.layout.measureFree(out);
  }

  /** In a party of one's own, if there is none yet. */
  openInvite(): void {
    ensureParty(this.game);
    this.sheet.open();
  }

  private follow(scene: SquadScene | undefined): void {
    const { party, account } = this.game;
    // The three are stored first, so that the next frame finds no difference and does not follow
    // again.
    this.state = party.state;
    this.user = account.user;
    this.scene = scene;
    scene?.setSeats(this.seats());
    this.welcome();
    this.sheet.follow();
    this.memberSheet.follow();
    this.convoy.follow();
    // Seats that `paint` leaves untouched are measured anew too, with whole names: a member who
    // has left may have made room for them.
    this.layout.uncompact();
    this.paint();
  }

  /** The player first, then the others as the party lists them. */
  private seats(): (SquadSeat | null)[] {
    const { state, others } = this.game.party;
    const seats = [{ id: state?.me ?? 0, look: this.game.look }, ...others];
    return this.drawn.map((_, index) => seats[index] ?? null);
  }

  private welcome(): void {
    const { state } = this.game.party;
    const members = state?.members ?? [];
    const known = this.knownIds;
    for (const member of members) {
      // On the first look `known` is null and nobody is announced. A look without a party leaves
      // an empty list, so joining a party of three afterwards announces the two others.
      if (known && member.id !== state?.me && !known.includes(member.id)) this.banner.show(member);
    }
    // The list is replaced, not extended, so somebody who leaves and comes back is announced
    // again.
    this.knownIds = members.map(({ id }) => id);
  }

  private paint(): void {
    for (const [index, driver] of this.drivers().entries()) this.paintSeat(index, driver);
    this.paintBar();
    setShown(this.leave, this.game.party.inParty);
  }

  private drivers(): (TaggedDriver | null)[] {
    const { party, account } = this.game;
    const { others, me } = party;
    // Stands in for the party's entry while there is none. The name comes after the spread so that
    // it wins, and without an account it is the word for "you".
    const alone = { ...(account.user && nameLineOf(account.user)), name: account.user?.name ?? tr('soc.party.you') };
    const drivers: TaggedDriver[] = [
      { ...(me ?? { ...alone, id: 0, guest: !account.user }), isMe: true },
      ...others.map((member) => ({ ...member, isMe: false })),
    ];
    return this.drawn.map((_, index) => drivers[index] ?? null);
  }

  private paintSeat(index: number, driver: TaggedDriver | null): void {
    const slot = this.layout.slots[index];
    const { inParty, isLeader } = this.game.party;
    const isManaged = isLeader && driver?.isMe === false && convoysOn();
    const content = driver
      ? tagHtml(driver, voiceButtonHtml(driver.name, driver.isMe ? null : driver.id, inParty), isManaged)
      : plusHtml();
    // The plate is painted on a canvas, so a new title or clan need not show in the markup. Those
    // fields are added to the key to have the plate painted again.
    const key = `${content}${driver && JSON.stringify([driver.tags, driver.vip, driver.gold, driver.title, driver.clan])}`;
    if (key === this.drawn[index]) return;
    this.drawn[index] = key;
    setHtml(slot.root, content);
    slot.isPlus = driver === null;
    slot.hasCrown = driver?.lead === true;
    // `setHtml` has replaced what the seat held, so the old references would point to elements no
    // longer on the page.
    slot.status = slot.root.querySelector('.sq-status');
    slot.voiceButton = slot.root.querySelector('.sq-voice');
    slot.memberId = driver?.id ?? 0;
    const plate = slot.root.querySelector('canvas');
    if (plate && driver) {
      makeSquadPlate(plate, driver.name, driver);
      this.layout.fitPlate(plate);
    }
    // Besides the sizes this forgets the last position. The next `move` then writes the transform
    // even at the same spot, which matters because a plus is centred vertically on its point and a
    // tag hangs from it.
    slot.renew();
  }

  private paintBar(): void {
    const { party } = this.game;
    const search = squadSearch(this.game);
    const isLeader = !party.inParty || party.isLeader;
    // Has to come before `isPicking` is read for the markup below. A player without a party counts
    // as leader and may pick.
    if (search || !isLeader) this.isPicking = false;
    const { online, me } = party;
    const { mode, isPicking } = this;
    redraw(this.bar, barHtml({ isLeader, online, me, mode, isPicking, search, convoy: this.convoy.html() }));
    for (const part of [this.root, this.dock]) part.classList.toggle('picking', this.isPicking);
    const press = this.bar.querySelector<HTMLElement>('#sq-main')?.dataset.sq ?? '';
    // A repaint with the same meaning, such as each second of the search clock, must not restart
    // `mainSince`, or the button would keep ignoring taps.
    if (press === this.mainPress) return;
    this.mainPress = press;
    this.mainSince = performance.now();
  }

  private get mode(): SquadMode {
    return pickedMode(this.game, loadSquadMode());
  }

  /** The clock of the search. */
  private tickSearch(): void {
    const { mp, queue } = this.game;
    const isSearching = mp.searching || queue.queueMin !== null;
    // Whole seconds, so the bar is repainted once a second and not at every look: 12,700 ms give
    // 12. The change to −1 repaints it once more when the search ends.
    const second = isSearching ? Math.floor((Date.now() - mp.searchSince) / 1000) : -1;
    if (second === this.searchSecond) return;
    this.searchSecond = second;
    this.paintBar();
  }

  /** Without a party the wish waits for one. */
  private toggleMic(): void {
    if (ensureParty(this.game)) void togglePartyMic(this.game);
    else this.wantsMic = true;
  }

  /** Out of the list of modes, or of the lobby. */
  private stepBack(): void {
    if (this.isPicking) this.togglePicker();
    else setSquadOpen(this.game, false);
  }

  private togglePicker(): void {
    this.isPicking = !this.isPicking;
    this.paintBar();
  }

  private pick(mode: SquadMode): void {
    const { party } = this.game;
    this.isPicking = false;
    saveSquadMode(mode);
    // A member who does not lead only saves the choice for themselves; the party is told by its
    // leader alone.
    if (party.isLeader) send(party, { t: 'sel', mode });
    this.paintBar();
  }

  /** Whoever is not ready may be left behind. */
  private go(who: 'all' | 'ready'): void {
    const { game, mode } = this;
    const { party, hud } = game;
    if (!party.inParty || party.isLeader) saveSquadMode(mode);
    // With nobody else online the player starts alone, even inside a party. A private room does
    // nothing then.
    if (party.online.length < 2) {
      if (mode !== 'private') squadSoloGo(game, mode);
      return;
    }
    if (!party.isLeader) return;
    const { ready, returning } = readinessOf(party.online);
    // With four online, three of them ready and one of those returning, a partial start counts 3 −
    // 1 = 2 players, and a full start counts 4.
    const players = who === 'ready' ? ready.length - returning.length : party.online.length;
    // A size of 0 is sent as undefined, so the order then names no size.
    const size = squadRoomSize(mode, players) || undefined;
    const race = mode === 'private' ? 'survival' : undefined;
    send(party, { t: 'start', mode, size, race, only: who === 'ready' ? who : undefined });
    const { title, word } = squadModeCaption(mode, players, switchOn('classico'));
    showToast(hud, trHtml('soc.squad.going', { nome: `${title} ${word}` }));
  }

  /** Nobody leaves by a slip of the thumb. */
  private leaveTwice(): void {
    // The first press arms the button for 3000 ms and shows the hint; only a second one while it
    // is armed leaves the party.
    const isSure = this.sure.press('leave', () => this.paintLeave());
    this.paintLeave();
    if (isSure) leaveParty(this.game.party);
    else showToast(this.game.hud, trHtml('soc.party.toast', { text: tr('soc.squad.tapLeave') }));
  }

  private paintLeave(): void {
    const isArmed = this.sure.armed !== '';
    this.leave.classList.toggle('sure', isArmed);
    this.leave.ariaLabel = tr(isArmed ? 'soc.squad.tapLeaveAria' : 'soc.party.leave');
  }

  private paintFarol(): void {
    const farol = elById('sq-farol');
    const on = lobbyFarolOn();
    farol.ariaPressed = String(on);
    farol.title = farol.ariaLabel = tr(on ? 'soc.squad.farolOn' : 'soc.squad.farolOff');
  }
}
