/**
 * The tournaments' dialog: the list, one tournament, the creators' form, and the room in which the drivers wait for
 * each phase and the others watch. It stays for the life of the page, since the room goes on while nobody looks at it.
 */
import {
  cancelTournament,
  enterTournament,
  quitTournament,
  tournamentDetail,
  tournaments,
} from '@/account/api/company/tournaments';
import { storedDeviceId } from '@/account/client/deviceId';
import { enhancePasswordFields } from '@/account/password/passwordFields';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClick, onPressIn, onSubmit, setShown } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { sleep } from '@/base/frames';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { serverNow, setServerClock } from '@/base/serverClock';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { backFromMatch, leaveMatch } from '@/online/match/leaveMatch';
import { releasePlayer } from '@/online/queue/releasePlayer';
import type { MatchRecord } from '@/online/relay/relayRecords';
import { joinTorneio, leaveTorneio, tnStart } from '@/online/relay/roomLinks';
import { tnCountdown } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import type { TournamentMsg } from './readTournament';
import { TournamentMaker } from './TournamentMaker';
import { TournamentTv } from './TournamentTv';
import { formHtml } from './tournamentForm';
import { detailHtml, type ListView, listHtml, type TournamentAct } from './tournamentPages';
import type { Tournament } from './tournamentRecords';
import { notePhase, noteRoom, RoomRecord, roomHtml } from './tournamentRoom';
import markup from './tournaments.lazy.html?raw';
import '@/account/accountForms.lazy.css';
import './tournaments.lazy.css';

/**
 * Milliseconds throughout. The retry wait applies to the list alone, and hideBeforeGo is counted
 * back from the start of a phase.
 */
const MS = { tick: 500, beforeRetry: 1500, hideBeforeGo: 3200 } as const;
/**
 * In these states a dropped link is told by a toast, and while the match still has its link the
 * dialog neither opens nor redraws for room messages.
 */
const RACING: ReadonlySet<Game['state']> = new Set(['countdown', 'running', 'paused']);

type View = 'lista' | 'detalhe' | 'criar' | 'sala';

export class TorneiosUi {
  private readonly root = mountMarkup(markup);
  private readonly body = elById('tn-body');
  private readonly tv = new TournamentTv();
  private readonly room = new RoomRecord();
  private readonly maker: TournamentMaker;
  private view: View = 'lista';
  private list: readonly Tournament[] = [];
  /**
   * 'loading' is set only over an empty list, and 'failed' goes with a list that has just been
   * emptied.
   */
  private listState: ListView['state'] = 'known';
  private canCreate = false;
  /** The tournaments that this player has made this week, and may make. */
  private semana = { usados: 0, max: 0 };
  /** The tournament being shown. */
  private cur: Tournament | null = null;
  /** The latest countdown that has run out on a page, which was asked for anew then. */
  private turnedAt = 0;
  /**
   * Kept apart from the page, because draw writes the page anew and then puts this text back
   * through say.
   */
  private msg = '';
  /** An entry, a cancellation or a new tournament is on its way. */
  private readonly request = new OneAtATime();
  private tickT: ReturnType<typeof setInterval> | undefined;
  /**
   * Set by onMatch alone. Both show and hide clear it, so a phase's timer does not outlast the
   * view it was meant for.
   */
  private hideT: ReturnType<typeof setTimeout> | undefined;

  /** What the buttons do, by their `data-act`. The others are the live view's. */
  private readonly acts: Readonly<Partial<Record<TournamentAct, (id: string) => unknown>>> = {
    // An id that has left the list gives null: the page is then drawn without a tournament, and
    // loadDetail asks for nothing.
    ver: (id) => this.openDetail(this.list.find((each) => each.id === id) ?? null),
    criar: () => this.openForm(),
    recarregar: () => this.loadList(),

    inscrever: () => this.signUp(),
    'sair-insc': () => this.signOff(),
    cancelar: () => this.cancel(),
    sala: () => this.enterRoom(),

    'preset-salvar': () => this.maker.savePreset(),
    'preset-apagar': () => this.maker.deletePreset(),

    comecar: () => tnStart(this.game.mp),
    'sair-sala': () => this.close(),
  };

  constructor(private readonly game: Game) {
    this.maker = new TournamentMaker(
      game.account,
      () => this.view === 'criar',
      (text) => this.say(text),
    );
    onClick('tn-close', () => this.close());
    onClick('tn-back', () => this.back());
    // The listeners sit on the body, which outlives the pages drawn into it, so new buttons and
    // forms need none of their own. While a request is busy the last function gives null in place
    // of an id.
    onPressIn(this.body, 'data-act', this.acts, ({ dataset }) => (this.request.busy ? null : (dataset.id ?? '')));
    onSubmit(this.body, () => this.create());
    this.body.addEventListener('change', ({ target }) => this.maker.onChange(target as HTMLInputElement));
  }

  open(): void {
    if (this.game.mp.tn) this.show();
    else void this.openList();
  }

  /** Another day has begun, or the player has another name; or `isOther`: the marks and a form are not theirs. */
  followAccount(isOther: boolean): void {
    // Done before the check for an open dialog, so that a closed one does not come back with the
    // former player's marks or presets.
    if (isOther) {
      this.list = [];
      this.maker.forget();
    }
    if (!this.isOpen) return;
    // A form begun by someone else gives way to the list. Otherwise only the list and the detail
    // page are asked for anew; a room or the player's own form stays as it is.
    if (isOther && this.view === 'criar') void this.openList();
    else this.renewPage();
  }

  /** In a room, that room; and it stays, whatever was about to hide it. */
  show(): void {
    clearTimeout(this.hideT);
    if (this.game.mp.tn) this.view = 'sala';
    this.appear();
    this.draw();
  }

  /** From a room it asks first, if the tournament would be lost by it. */
  close(): void {
    const { mp, online, state } = this.game;
    if (this.view === 'sala' && mp.tn) {
      // A refusal returns before anything is left or hidden, so the room and its link stay as they
      // were.
      if (this.room.isAtStake && !confirm(tr('torneio.leaveConfirm'))) return;
      // A phase that was about to start would start without its link.
      if (online.match?.tn && state === 'menu') leaveMatch(this.game);
      leaveTorneio(mp);
      this.forgetRoom();
    }
    this.hide();
  }

  back(): void {
    // Escape comes this way too: a detail page or the form leads to a freshly loaded list, while
    // the list and the room close, the room with its question.
    if (this.view === 'detalhe' || this.view === 'criar') void this.openList();
    else this.close();
  }

  onMsg(message: TournamentMsg): void {
    const { room, game } = this;
    // Read before noteRoom, which may change it. The comparison below then tells a frame that
    // needs the whole page drawn from one that only moves the live view.
    const before = room.sala?.st;
    noteRoom(room, message);
    if (message.t === 'tv') {
      // The frame is already in the room record by now; only the drawing is skipped, so the page
      // has the latest state when it opens.
      if (this.view !== 'sala' || !this.isOpen) return;
      if (room.sala?.st !== before) this.draw();
      else if (room.showsTv) this.drawTv();
      return;
    }
    setServerClock(message.now);
    // Has to come before the toast, which shows the text that this call puts into msg.
    this.noteText(message);
    // The others are gone from the road, and nothing else would say why.
    if (message.ev === 'caiu' && game.mp.tn?.tries === 1 && RACING.has(game.state)) showToast(game.hud, this.msg);
    if (this.isForgotten(message)) {
      backFromMatch(game);
      this.show();
      return;
    }
    // A race that has lost its link counts no more, although the car still drives.
    if (RACING.has(game.state) && game.mp.inMatch) return;
    // A phase or the end opens the dialog by itself, and so does an error. Other events only
    // redraw a dialog that is already open.
    const { ev } = message;
    const isNews = ev === 'fase' || ev === 'fim';
    // Its results, and whom the player went on watching, lead nowhere any more.
    if (isNews && game.state !== 'menu') game.commands.toMenu();
    // An error is left out because noteText has already turned the view to the detail page or the
    // list; setting the room here would undo that.
    if (game.mp.tn && ev !== 'erro') this.view = 'sala';
    if (isNews || ev === 'erro') this.appear();
    if (this.isOpen) this.draw();
  }

  /** A server that has started anew knows nothing of the phase that was on, and lets it be driven again. */
  private isForgotten(message: Extract<TournamentMsg, { t: 'tn' }>): boolean {
    // All four must hold: news of the room, a pause between phases, a tournament match still held
    // here, and no live link to it. With the link still up, the match is left alone.
    const { online, mp } = this.game;
    return message.ev === 'sala' && message.st === 'intervalo' && online.match?.tn !== undefined && !mp.inMatch;
  }

  /** A phase starts soon: the room tells which, and makes way for the countdown. */
  onMatch({ tn, startIn }: MatchRecord): void {
    if (!tn) return;
    // startIn is a span, so it is turned into a moment on the server's clock, the same clock that
    // tick compares with.
    notePhase(this.room, tn, serverNow() + startIn);
    this.show();
    // Must follow show, which clears this very timer. With startIn at 10000 the room hides after
    // 6800 ms; with 2000 the difference is negative and it hides at once.
    this.hideT = setTimeout(() => this.hide(), Math.max(0, startIn - MS.hideBeforeGo));
  }

  private get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  private appear(): void {
    // Also reached with the dialog already open, as when a phase follows another; it is then not
    // opened a second time.
    if (!this.isOpen) openDialog(this.root, { focus: elById('tn-title'), onEscape: () => this.back() });
    // Cleared first, so that repeated calls leave one ticking timer and not several.
    clearInterval(this.tickT);
    this.tickT = setInterval(() => this.tick(), MS.tick);
  }

  private hide(): void {
    // openList does not clear a pending hide, so one left running here could close a list opened
    // soon after.
    clearTimeout(this.hideT);
    clearInterval(this.tickT);
    closeDialog(this.root);
  }

  private tick(): void {
    // Ends the timer if the dialog was closed by some way other than hide.
    if (!this.isOpen) clearInterval(this.tickT);
    // The old value is kept for comparison, so each page is asked for once per countdown and not
    // at every tick. A clock set to 5000 raises turnedAt from 0 to 5000 at the first tick past it;
    // later ticks find 5000 again and ask nothing, until a clock with a later end runs out.
    const { turnedAt } = this;
    const now = serverNow();
    for (const clock of this.body.querySelectorAll<HTMLElement>('[data-until]')) {
      const until = Number(clock.dataset.until);
      setText(clock, tnCountdown(until - now));
      if (until <= now) this.turnedAt = Math.max(this.turnedAt, until);
    }
    if (this.turnedAt > turnedAt) this.renewPage();
  }

  /** A tournament on show has opened its room, or begins. */
  private renewPage(): void {
    // loadList replaces the message with its argument, so the present one is handed over to
    // survive the renewal.
    if (this.view === 'lista') void this.loadList(this.msg);
    else if (this.view === 'detalhe') void this.loadDetail();
  }

  private say(text: string): void {
    // Stored even when the page has no line for it; the next draw of a page that has one will show
    // it.
    this.msg = text;
    const line = this.body.querySelector('#tn-msg');
    if (line) redraw(line, html`${text}`);
  }

  /** To another page, from its top. */
  private turnTo(view: View, message = ''): void {
    this.view = view;
    // Set before draw, which ends by writing it. Without an argument it clears what the former
    // page said.
    this.msg = message;
    this.draw();
    this.body.scrollTop = 0;
    elById('tn-title').focus({ preventScroll: true });
  }

  private draw(): void {
    const { view, body, cur, room } = this;
    const { title, page } = this.pageOf(view);
    setShown(elById('tn-back'), view === 'detalhe' || view === 'criar');
    setText(elById('tn-title'), title);
    redraw(body, page);
    this.say(this.msg);
    if (view === 'detalhe' && cur) enhancePasswordFields(body);
    if (view === 'sala' && room.showsTv) this.drawTv();
  }

  private pageOf(view: View): { title: string; page: Markup } {
    const { cur, room, list, canCreate, semana, listState } = this;
    const now = serverNow();
    if (view === 'lista') {
      return {
        title: tr('torneio.title'),
        page: listHtml({ list, canCreate, semana, state: listState, serverNow: now }),
      };
    }
    if (view === 'detalhe') return { title: cur?.title ?? tr('torneio.one'), page: detailHtml(cur, now) };
    if (view === 'criar') return { title: tr('torneio.create'), page: formHtml(now) };
    // An empty title is passed over like a missing one: first the room's, then that of the
    // tournament last shown, then a general word.
    return { title: room.sala?.title || cur?.title || tr('torneio.room'), page: roomHtml(room, now) };
  }

  private drawTv(): void {
    const { tv, room } = this;
    const place = elById('tn-tv');
    // The live view keeps its own elements. They are moved only when the page has a new place for
    // them, so an ordinary frame leaves them where they are.
    if (tv.root.parentElement !== place) place.append(tv.root);
    // Without a room record the map is empty. A driver it does not know, say number 7, is then
    // named by the general text with n = 7.
    const names = new Map(room.sala?.list.map(({ id, name }) => [id, name]));
    tv.show(room.tv?.l ?? [], room.tv?.el ?? 0, (id) => names.get(id) ?? tr('torneio.driverN', { n: id }));
  }

  private async openList(message = ''): Promise<void> {
    // A list that is already there stays readable while the new one is fetched.
    this.listState = this.list.length === 0 ? 'loading' : 'known';
    this.appear();
    this.turnTo('lista', message);
    await this.loadList(message);
  }

  private async loadList(message = ''): Promise<void> {
    const { account } = this.game;
    // Remembered across the waits: if the account's token has changed by the time the reply is in,
    // the reply belongs to another sign-in and is dropped.
    const { token } = account;
    let reply = await tournaments(account);
    // Only a network failure is tried again, and only once; a refusal by the server is taken as it
    // is.
    if (!reply.ok && reply.net) {
      await sleep(MS.beforeRetry);
      reply = await tournaments(account);
    }
    if (token !== account.token) return;
    this.listState = reply.ok ? 'known' : 'failed';
    if (reply.ok) {
      this.list = reply.list;
      this.canCreate = reply.canCreate;
      this.semana = reply.semana;
      setServerClock(reply.now);
    } else this.list = [];
    // The data above is kept even if the player has turned to another page meanwhile. The message
    // and the drawing are withheld, as they would disturb that page.
    if (this.view !== 'lista') return;
    this.msg = reply.ok ? message : reply.error || tr('torneio.loadFail');
    this.draw();
  }

  private async openDetail(tournament: Tournament | null): Promise<void> {
    // What the list knew is drawn at once, and the server's answer replaces it when it comes.
    this.cur = tournament;
    this.turnTo('detalhe');
    await this.loadDetail();
  }

  private async loadDetail(): Promise<void> {
    const asked = this.cur;
    if (!asked) return;
    const reply = await tournamentDetail(this.game.account, asked.id);
    // Compared by id and not by object, since cur may have been replaced by a newer record of the
    // same tournament during the wait.
    if (this.cur?.id !== asked.id) return;
    if (reply.ok) {
      this.cur = reply.t;
      setServerClock(reply.now);
    } else this.msg = reply.error || tr('torneio.notFound');
    if (this.view === 'detalhe') this.draw();
  }

  private async signUp(): Promise<void> {
    const { cur, game } = this;
    if (!cur) return;
    const pw = this.body.querySelector<HTMLInputElement>('#tn-pw')?.value ?? '';
    const entry = { id: cur.id, pw, dev: storedDeviceId() };
    const reply = await this.request.run(() => enterTournament(game.account, entry));
    if (!reply) return;
    if (reply.ok) this.cur = reply.t;
    this.say(reply.ok ? tr('torneio.subbed') : reply.error || tr('torneio.subFail'));
    // Success brings the new record along, so drawing is enough. After a failure the server is
    // asked again, since what the page shows may be out of date.
    if (reply.ok) this.draw();
    else await this.loadDetail();
  }

  private async signOff(): Promise<void> {
    const { cur, game } = this;
    if (!cur) return;
    const reply = await this.request.run(() => quitTournament(game.account, cur.id));
    if (!reply) return;
    // Said before the reload; the message survives it because draw writes msg again, unless the
    // reload fails and puts its own error there.
    this.say(reply.ok ? tr('torneio.unsubbed') : reply.error || tr('torneio.fail'));
    await this.loadDetail();
  }

  private async cancel(): Promise<void> {
    const { cur, game } = this;
    if (!cur || !confirm(tr('torneio.cancelConfirm'))) return;
    const reply = await this.request.run(() => cancelTournament(game.account, cur.id));
    if (!reply) return;
    // The page of a cancelled tournament is left for the list, and the message travels with it
    // through both openList and loadList.
    if (reply.ok) return this.openList(tr('torneio.canceled'));
    this.say(reply.error || tr('torneio.fail'));
    await this.loadDetail();
  }

  private async openForm(): Promise<void> {
    // The form has to be in the page first, because the maker looks it up by its id.
    this.turnTo('criar');
    await this.maker.open();
  }

  private async create(): Promise<void> {
    const tournament = await this.request.run(() => this.maker.create());
    // The maker has already told the reason, and the form is not redrawn, so the entries stay.
    if (!tournament) return;
    this.cur = tournament;
    this.turnTo('detalhe', tr(tournament.st === 'aberto' ? 'torneio.createdOpen' : 'torneio.created'));
  }

  private enterRoom(): void {
    const { cur, game } = this;
    const { token } = game.account;
    if (!cur) return;
    if (!token) {
      this.say(tr('torneio.needLogin'));
      return;
    }
    // If the player cannot be released, nothing has been forgotten yet and the page stays.
    if (!releasePlayer(game, { strictly: true })) return;
    // Before joining, so that no state or live view of a former room is drawn under the new one.
    this.forgetRoom();
    joinTorneio(game.mp, cur.id, { token, look: game.look });
    this.turnTo('sala', tr('torneio.entering'));
  }

  private forgetRoom(): void {
    const { room, tv } = this;
    // The record is emptied and not replaced, since the field is fixed for the life of the dialog.
    room.sala = room.fase = room.tv = null;
    tv.reset();
  }

  /**
   * News of the room clears only the two passing texts, for entering and for a lost link, so a
   * notice from the server stays until something else replaces it.
   */
  private noteText(message: Extract<TournamentMsg, { t: 'tn' }>): void {
    if (message.ev === 'caiu') this.msg = tr('torneio.dropped');
    else if (message.ev === 'aviso') this.msg = message.text;
    else if (message.ev === 'erro') {
      this.msg = message.text || tr('torneio.joinFail');
      // Chosen before renewPage, which decides by the view what to load.
      this.view = this.cur ? 'detalhe' : 'lista';
      this.renewPage();
    } else if (message.ev === 'sala' && [tr('torneio.entering'), tr('torneio.dropped')].includes(this.msg))
      this.msg = '';
  }
}
