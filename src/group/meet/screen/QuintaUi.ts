/**
 * The screen of the weekly meet. From outside it is a card: whether the meet is open, and the way in. In a room it is a
 * panel beside the pit. It stays for the life of the page, since the room calls its players wherever they are.
 */
import { meetCard } from '@/account/api/company/meet';
import { deviceId } from '@/account/client/deviceId';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, onPressIn, pageRoot, setShown } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { oneOf } from '@/base/fields';
import { serverNow, setServerClock } from '@/base/serverClock';
import { exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import type { Game } from '@/core/Game';
import { ENDING_STATES } from '@/core/gameStates';
import type { MeetCard, MeetMatch, MeetResult, MeetRoom, MeetTrial } from '@/group/meet/meetRecords';
import { leaveRoom } from '@/group/meet/meetRoom';
import { type MeetMsg, TRIALS } from '@/group/meet/readMeet';
import { showToast } from '@/hud/race/Notices';
import { backFromMatch } from '@/online/match/leaveMatch';
import { releasePlayer } from '@/online/queue/releasePlayer';
import type { MatchRecord } from '@/online/relay/relayRecords';
import { joinQuinta, leaveQuinta, qnSend } from '@/online/relay/roomLinks';
import { isIosApp } from '@/shell/appShell';
import { dataText } from '@/shell/text/dataTexts';
import { tnCountdown } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { MeetCall } from './MeetCall';
import { MeetStrip } from './MeetStrip';
import { cardHtml } from './meetCard';
import { dotted, fmtSecs, trialText } from './meetFormats';
import { foldedHtml, type MeetPress, pitHtml, pitTitle } from './meetPitPanel';
import markup from './quinta.lazy.html?raw';
import './quinta.lazy.css';

const MS = {
  tick: 500,
  call: 15_000,
  /** The relay hears the goodbye before the socket closes. */
  goodbye: 400,
  nextRoom: 150,
  /** The panel goes this long before the start. */
  beforeGo: 3300,
  toPit: 2600,
  toPitAgain: 1000,
} as const;
const LAST_ROOM = 8;
const MOST_TRIES = 20;
/** From here on the panel stands at the left of the pit, even on an upright screen. */
const WIDE_PX = 900;

const IN_HEAT: ReadonlySet<Game['state']> = new Set(['running', 'countdown', 'paused', 'finished', 'spectating']);
/** Its results are up, or the player watches the others. */
const AFTER: ReadonlySet<Game['state']> = new Set(['gameover', 'spectating']);

export class QuintaUi {
  private readonly root = mountMarkup(markup);
  private readonly body = elById('qn-body');
  private readonly caller = new MeetCall(() => this.confirm());
  readonly strip = new MeetStrip();
  private form: 'card' | 'room' | '' = '';
  private card: MeetCard | null = null;
  /** When the meet opened or ended for which the card was last asked anew. */
  private turnedAt = 0;
  private res: MeetResult | null = null;
  private msg = '';
  /** The message is about something that the next word from the room settles. */
  private isPassing = false;
  /** The room that the player is entering; 0 for none. */
  private joining = 0;
  private lastSt: MeetRoom['st'] | '' = '';
  private isFolded = false;
  private details = false;
  private tickT: ReturnType<typeof setInterval> | undefined;
  private hideT: ReturnType<typeof setTimeout> | undefined;
  private menuT: ReturnType<typeof setTimeout> | undefined;
  /** What the buttons do, by their `data-act`. */
  private readonly acts: Readonly<Record<MeetPress, (prova?: MeetTrial) => unknown>> = {
    entrar: () => this.join(1),
    atualizar: () => this.loadCard(),
    fila: (prova) => qnSend(this.game.mp, 'fila', { prova }),
    sairFila: () => qnSend(this.game.mp, 'sairFila'),
    sair: () => this.close(),
    cam: () => this.changeCamera(),
    detalhes: () => this.toggleDetails(),
  };

  constructor(private readonly game: Game) {
    elById('qn-close').ariaLabel = tr('quinta.close');
    onClick('qn-close', () => this.close());
    onClick('qn-fold', () => this.fold(!this.isFolded));
    elById('qn-title').addEventListener('click', () => this.isFolded && this.fold(false));
    onPressIn(this.body, 'data-act', this.acts, ({ dataset }) => oneOf(dataset.prova, TRIALS, undefined));
  }

  open(): void {
    if (this.room) {
      this.show();
      return;
    }
    this.say('');
    this.appear();
    void this.loadCard();
  }

  /** The card tells the time of one player, who may only have another name. */
  followAccount(isOther: boolean): void {
    if (isOther) this.card = null;
    if (this.form === 'card') this.open();
  }

  /** In the room, and for as long as the player stays in its pit. */
  show(): void {
    clearTimeout(this.hideT);
    this.appear();
    this.paintBoard();
    this.startTick();
  }

  /** From a room it asks first: leaving costs the night's time. */
  close(): void {
    const { mp, qnGlue } = this.game;
    const { room } = this;
    if (room) {
      const hasTime = room.st !== 'fim' && (room.me.best > 0 || room.me.dbest > 0);
      if (!confirm(tr(hasTime ? 'quinta.leaveAsk' : 'quinta.leaveAsk2'))) return;
      const link = mp.qn;
      qnGlue.leaving = link;
      qnSend(mp, 'sair');
      setTimeout(() => {
        if (mp.qn === link) leaveQuinta(mp);
      }, MS.goodbye);
      this.forgetRoom();
      leaveRoom(qnGlue);
    } else {
      // Or a room that could not be reached yet would take the player in later.
      this.joining = 0;
      leaveQuinta(mp);
    }
    this.hide();
  }

  onMsg(message: MeetMsg): void {
    setServerClock(message.now);
    switch (message.ev) {
      case 'pit':
        return;
      case 'volta':
        this.strip.note(lapHtml(message));
        return;
      case 'sala':
        this.hearRoom(message);
        break;
      case 'chamada': {
        const label = message.nome ? dataText(message.nome) : trialText(message.prova);
        const now = serverNow();
        this.caller.show(label, message.until || now + MS.call, now);
        this.startTick();
        break;
      }
      case 'res':
        this.res = message;
        break;
      case 'aviso':
        this.say(message.text);
        break;
      case 'caiu':
        this.say(tr('quinta.dropped'), true);
        // Over a heat the panel is hidden.
        if (this.game.mp.qn?.tries === 1 && IN_HEAT.has(this.game.state)) showToast(this.game.hud, this.msg);
        break;
      case 'saiu':
        this.forgetRoom();
        // Whoever is on the way to another race has no use for the card.
        if (this.game.mp.searching) this.hide();
        else if (this.form !== '') void this.loadCard();
        break;
      case 'erro':
        if (this.tryNextRoom(message)) return;
        this.fail(message.text);
    }
    if (!IN_HEAT.has(this.game.state)) this.render();
    this.paintBoard();
  }

  /** A heat is about to start, with this player or in front of them. */
  onMatch({ startIn, wt }: MatchRecord): void {
    this.caller.hide();
    this.say('');
    clearTimeout(this.hideT);
    clearTimeout(this.menuT);
    this.hideT = setTimeout(
      () => {
        this.hide();
        this.paintBoard();
      },
      Math.max(0, startIn - MS.beforeGo),
    );
    if (!wt) this.caller.lights(startIn);
  }

  /** The side of the picture that the panel covers. */
  get panelSide(): 'left' | 'bottom' | '' {
    if (this.form !== 'room' || this.isFolded) return '';
    return innerWidth >= innerHeight || innerWidth >= WIDE_PX ? 'left' : 'bottom';
  }

  raceHud(race: MeetMatch | null): void {
    this.strip.raceHud(race);
  }

  private get room(): MeetRoom | null {
    const { mp, qnGlue } = this.game;
    return mp.qn && qnGlue.sala;
  }

  private appear(): void {
    const form = this.room ? 'room' : 'card';
    if (form !== this.form) {
      closeDialog(this.root);
      this.form = form;
      this.root.classList.toggle('qn-room', form === 'room');
      setShown(elById('qn-fold'), form === 'room');
      const close = () => this.close();
      if (form === 'card') {
        const life = openDialog(this.root, { focus: elById('qn-close'), onEscape: close, onBackdrop: close });
        // A race that begins closes every dialog.
        life.addEventListener('abort', () => {
          this.form = '';
        });
      } else pageRoot().append(this.root);
      setShown(this.root, true);
    }
    // It also draws, and names its button.
    this.fold(this.isFolded);
  }

  private hide(): void {
    closeDialog(this.root);
    this.form = '';
    this.fold(false);
    clearInterval(this.tickT);
    this.tickT = undefined;
    this.strip.showBoard(null);
  }

  private fold(on: boolean): void {
    this.isFolded = on;
    this.root.classList.toggle('is-folded', on);
    const button = elById('qn-fold');
    button.ariaExpanded = String(!on);
    button.ariaLabel = tr(on ? 'quinta.expand' : 'quinta.collapse');
    this.render();
  }

  private say(text: string, isPassing = false): void {
    this.msg = text;
    this.isPassing = isPassing;
  }

  /** The card and the panel take each other's place as the player enters and leaves. */
  private render(): void {
    const { room, form, card, msg, res, details } = this;
    const now = serverNow();
    if (form === '') return;
    if ((form === 'room') !== (room !== null)) {
      this.appear();
      return;
    }
    setText(elById('qn-title'), room ? pitTitle(room) : tr('quinta.title'));
    if (!room) redraw(this.body, cardHtml({ card, msg, isJoining: this.joining > 0, now }));
    else if (this.isFolded) redraw(this.body, foldedHtml(room));
    else {
      const { near } = this.game.qnGlue;
      redraw(this.body, pitHtml({ room, res, msg, near, details, rules: card?.regras, now }));
    }
  }

  private async loadCard(): Promise<void> {
    const { account } = this.game;
    const { token } = account;
    const reply = await meetCard(account);
    if (token !== account.token) return;
    if (reply.ok) {
      this.card = reply;
      setServerClock(reply.now);
    } else {
      this.card = null;
      this.say(reply.error || tr('quinta.errLoad'));
    }
    this.render();
    this.startTick();
  }

  /** Between the player's own car and the yard. */
  private changeCamera(): void {
    const { qnGlue } = this.game;
    qnGlue.near = !qnGlue.near;
    qnGlue.cams?.cut();
    this.render();
  }

  private toggleDetails(): void {
    this.details = !this.details;
    this.render();
  }

  private join(sala: number): void {
    const { account, look, mp } = this.game;
    const tier = exclusiveTier(look.model);
    if (!account.user) this.say(tr('quinta.needLogin'));
    else if (tier === 'hyper' || tier === 'secret') this.say(tr('quinta.noHyper'));
    else if (releasePlayer(this.game, { strictly: true })) {
      this.joining = sala;
      this.say(tr('quinta.joining'), true);
      joinQuinta(mp, sala, {
        token: account.token,
        look,
        dev: deviceId() || undefined,
        ios: isIosApp() ? 1 : undefined,
      });
    }
    this.render();
  }

  private confirm(): void {
    const { mp, state, commands } = this.game;
    qnSend(mp, 'pronto');
    this.caller.hide();
    this.say(tr('quinta.readyMsg'));
    // Whoever still looks at the last heat would miss this one.
    if (AFTER.has(state)) commands.toMenu();
    if (!IN_HEAT.has(this.game.state)) this.show();
  }

  private hearRoom({ st, call }: MeetRoom): void {
    const { lastSt } = this;
    this.lastSt = st;
    this.joining = 0;
    if (this.isPassing) this.say('');
    if (!call?.me || call.ok) this.caller.hide();
    if (lastSt === '' && this.game.state === 'menu') this.show();
    const hasLeftTrack = lastSt === 'corrida' || lastSt === 'largada';
    if (st !== lastSt && st !== 'corrida' && st !== 'largada' && (hasLeftTrack || st === 'fim')) this.backToPit();
  }

  /** After a heat the player is taken back, once its end has been seen. */
  private backToPit(attempt = 0): void {
    clearTimeout(this.menuT);
    this.menuT = setTimeout(
      () => {
        const { state, online, mp } = this.game;
        if (ENDING_STATES.has(state) && attempt < MOST_TRIES) {
          // On a hidden page no last moment plays out.
          this.backToPit(attempt + Number(!document.hidden));
          return;
        }
        // A heat that has lost its link ends for nobody else, although the car still drives, or is about to start.
        const isCut = online.match?.qn !== undefined && !mp.inMatch;
        if (AFTER.has(state) || isCut) backFromMatch(this.game);
        if (this.game.state === 'menu' && this.room) this.show();
      },
      attempt === 0 ? MS.toPit : MS.toPitAgain,
    );
  }

  /** A full room names the next one. */
  private tryNextRoom({ cheia, next }: Extract<MeetMsg, { ev: 'erro' }>): boolean {
    const { joining } = this;
    if (!cheia || !next || joining === 0 || joining >= LAST_ROOM) return false;
    setTimeout(() => {
      if (this.joining === joining) this.join(next);
    }, MS.nextRoom);
    return true;
  }

  private fail(text: string): void {
    this.joining = 0;
    this.forgetRoom();
    this.say(text || tr('quinta.errJoin'));
    if (this.game.state !== 'menu') return;
    this.appear();
    void this.loadCard();
  }

  private forgetRoom(): void {
    this.lastSt = '';
    this.res = null;
    this.caller.hide();
  }

  private paintBoard(): void {
    const { state, online } = this.game;
    const isWatching = state === 'spectating' || (state === 'countdown' && online.watchOnly);
    this.strip.showBoard(this.form === '' && isWatching ? this.room : null);
    if (!isWatching) return;
    // The player's own laps are over.
    this.strip.raceHud(null);
    this.startTick();
  }

  /** Whoever waits before the card sees the meet open, and end. */
  private followMeet(): void {
    const { open, next } = this.card ?? {};
    const turn = open?.end ?? next?.start ?? Infinity;
    if (this.form !== 'card' || serverNow() < turn || turn === this.turnedAt) return;
    this.turnedAt = turn;
    void this.loadCard();
  }

  /** Runs for as long as something counts down. */
  private startTick(): void {
    this.tickT ??= setInterval(() => {
      const now = serverNow();
      this.caller.tick(now);
      this.strip.placeHud();
      for (const clock of this.body.querySelectorAll<HTMLElement>('[data-until]')) {
        setText(clock, tnCountdown(Number(clock.dataset.until) - now));
      }
      this.followMeet();
      if (this.form !== '' || this.caller.isOn || this.strip.isBoardOn) return;
      clearInterval(this.tickT);
      this.tickT = undefined;
    }, MS.tick);
  }
}

function lapHtml({ ok, k, time, best }: Extract<MeetMsg, { ev: 'volta' }>): Markup {
  if (!ok) return trHtml('quinta.lapNo', { k });
  const lap = trHtml('quinta.lapOk', { k, time: html`<b>${fmtSecs(time)}</b>` });
  return dotted([lap, best === time && tr('quinta.lapBest')]);
}
