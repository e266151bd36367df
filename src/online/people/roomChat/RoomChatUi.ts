/**
 * The chat of the match. Its last lines stand in the race, under the boards; opened, it takes a line or a ready phrase.
 * Accounts write, guests read, and anybody can report a line.
 */
import { randomId } from '@/account/client/deviceId';
import { answerTermsDemand, askTerms, termsOk } from '@/account/terms/termsGate';
import { elById, isTouchDevice, onClick, onSubmit, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { isOneOf } from '@/base/fields';
import type { Game } from '@/core/Game';
import { overlayOpen } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import { applyCtlLayout } from '@/hud/touch/touchLayout';
import { canModerate, openModerar } from '@/online/match/moderation';
import { isVoiceSilenced, toggleSilence } from '@/online/match/raceVoice';
import { RoomDrops } from '@/online/people/RoomDrops';
import { LineReport } from '@/online/people/report/LineReport';
import { signInFromRace } from '@/online/people/signInFromRace';
import { sendSay } from '@/online/relay/clientMessages';
import type { ChatEvent, MatchRecord, Outgoing } from '@/online/relay/relayRecords';
import { ROOM_CHAT } from '@/online/roomRules';
import { isTyping } from '@/player/input/driveKeys';
import { bindingsOf, isPressOf, onKeymapChange } from '@/player/input/keyBindings';
import { keyName } from '@/player/input/keyNames';
import { a11yState } from '@/shell/a11y/a11yState';
import { vibrate } from '@/shell/device';
import { switchOn } from '@/shell/launch/launchSwitches';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import { MentionAutocomplete } from '@/social/chat/mentions/MentionAutocomplete';
import { ChatLog, type ChatMessage } from './ChatLog';
import markup from './roomChat.lazy.html?raw';
import './roomChat.lazy.css';

// The names in braces must match the keys that the calls of `tr` and `trHtml` pass in: `from` for
// the mentions, `nome` for voices and blocks. The texts with tags in them are read through
// `trHtml`.
registerTexts({
  'ctl.chatKeys': 'Chat da sala ({keys})',
  'soc.room.guest': 'Sem conta, dá para ler. {btn} para escrever.',
  'soc.room.guestBtn': 'Entre',
  'soc.room.mnUser': '<strong>{from} mencionou você</strong> · chat da sala',
  'soc.room.mnStaff': '<strong>{from} (equipe)</strong> · aviso para a sala',
  'soc.room.noConn': 'Sem conexão com a sala.',
  'soc.room.note': '<strong>Chat</strong> · {text}',
  'soc.room.hidden': '<strong>Chat escondido</strong> · ligue de novo em Ajustes → HUD → Chat na partida',
  'soc.room.reported': 'Denúncia enviada.',
  'soc.cm.reportFail': 'Não deu para denunciar agora.',
  'soc.room.voiceOff': 'Voz de {nome} silenciada (fica assim nas próximas partidas).',
  'soc.room.voiceBack': 'Voz de {nome} de volta.',
  'soc.room.blocked': '{nome} bloqueado. Vocês não veem mais as mensagens um do outro.',
});

const LINE_ID_LENGTH = 8;
/**
 * How often the closed chat asks the log again which lines still stand.
 */
const FADE_EVERY_MS = 500;
/** Those of the staff who may give things away. */
const DROP_MAKERS = ['ceo', 'admin'];
/**
 * For notes in the open panel only. A closed chat hands its notes to `showToast`, without a time.
 */
const NOTE_MS = { good: 3000, bad: 5000 } as const;
const VIBRATION_MS = { mention: 20, phrase: 10 } as const;

/**
 * The match given by `sync` is the gate: without one, `receive` and the keys do nothing and `open`
 * shows no panel. Relay events come in through `receive`; what the player says goes out through
 * `send`, and typed lines wait in `pending` for their answer. The paint methods read `isOpen`,
 * `unread`, the log and the account afresh, so a change to these must be followed by the matching
 * paint.
 */
export class RoomChatUi {
  private match: MatchRecord | null = null;
  private isOpen = false;
  /** Lines that came while the simple HUD shows none. */
  private unread = 0;
  /** The typed lines that the relay has not answered, by the id that it answers with. */
  private readonly pending = new Map<string, string>();
  private fadeTimer: ReturnType<typeof setInterval> | undefined;
  private noteTimer: ReturnType<typeof setTimeout> | undefined;

  /**
   * Must stay the first of these fields: they are set in written order, and those below look up
   * their elements by id at once.
   */
  private readonly button = mountMarkup(markup, elById('hud-lcol'));
  private readonly root = elById('room-chat');
  private readonly input = elById<HTMLInputElement>('rc-input');
  private readonly log = new ChatLog(elById('rc-log'));
  /**
   * Asked through a function, so that the names offered follow the roster of the current match.
   */
  private readonly names = new MentionAutocomplete(this.input, () => this.otherNames());
  private readonly lineReport: LineReport;
  private readonly drops: RoomDrops;

  constructor(private readonly game: Game) {
    this.lineReport = new LineReport(elById('rc-sheet'), {
      report: ({ mid }, why) => this.send({ a: 'rep', mid, why }),
      // Null, rather than false, while the voice switch is off.
      isSilenced: (id) => (switchOn('voz') ? isVoiceSilenced(game, id) : null),
      toggleVoice: (message) => this.toggleVoice(message),
      // A getter, so that the account is asked when the sheet needs it, not once when the chat is
      // built.
      get canBlock() {
        return game.account.loggedIn;
      },
      block: ({ n }) => void this.block(n),
      get canModerate() {
        return canModerate(game);
      },
      moderate: ({ n }) => {
        this.close();
        openModerar(game, n);
      },
    });
    this.drops = new RoomDrops(game, this.log, (id) => this.send({ a: 'drop', id }));
    // `append` moves the button out of the column it was mounted in; it makes no copy.
    elById('hud-rcol').append(this.button);
    applyCtlLayout();
    this.nameKeys();
    onKeymapChange(() => this.nameKeys());
    onLangChange(() => this.nameKeys());
    // A finger on the chat must not steer.
    for (const part of [this.root, this.button]) {
      part.addEventListener('pointerdown', (event) => event.stopPropagation());
    }
    onClick('btn-chat', () => (this.isOpen ? this.close() : void this.open(false)));
    onClick('rc-close', () => this.close());
    onClick('rc-hide', () => this.switchOff());
    onClick('rc-new-drop', () => this.drops.openForm());
    onSubmit(elById('rc-form'), () => this.sendTyped());
    this.input.addEventListener('input', () => this.countLetters());
    // One listener for the whole root, since lines, phrases and the guest's button may be painted
    // anew at any time.
    this.root.addEventListener('click', ({ target }) => this.onTap(target as Element));
    addEventListener('keydown', (event) => this.onKey(event), { capture: true });
  }

  /** The match that is on, or null when there is none or its player wants no chat. Another match starts afresh. */
  sync(match: MatchRecord | null): void {
    // Compared as an object: the same record may be passed again and again without harm, but a new
    // record clears the log, even for the same room.
    if (match === this.match) return;
    this.close();
    this.match = match;
    this.log.clear();
    this.pending.clear();
    this.unread = 0;
    // The next to drive here may be another player.
    if (!match) {
      // Only when no match follows. Straight from one match into another, a half-typed line stays
      // in the field.
      this.input.value = '';
      this.countLetters();
    }
    for (const part of [this.root, this.button]) setShown(part, match !== null);
    // The old timer goes first, so that at most one runs, and none without a match.
    clearInterval(this.fadeTimer);
    if (match) this.fadeTimer = setInterval(() => this.fade(), FADE_EVERY_MS);
    this.paintButton();
  }

  receive(event: ChatEvent): void {
    if (!this.match) return;
    // An `ok` for a ready phrase finds nothing in `pending`, which does no harm. The last branch
    // is the answer to a report, where the relay's own text goes before ours.
    if (event.a === 'msg') this.take(event);
    else if (event.a === 'ok') this.pending.delete(String(event.c));
    else if (event.a === 'deny') this.takeBack(event);
    else this.note(event.text || tr(event.ok ? 'soc.room.reported' : 'soc.cm.reportFail'), !event.ok);
  }

  async open(byKey: boolean): Promise<void> {
    const { account, commands } = this.game;
    if (!termsOk(account)) {
      commands.pause();
      if (!(await askTerms(account))) return;
    }
    // Checked after the wait for the terms, since the match may have ended or the chat been opened
    // meanwhile.
    if (!this.match || this.isOpen) return;
    this.isOpen = true;
    this.unread = 0;
    this.paintWriting();
    this.paintButton();
    this.log.showAll();
    // On a touch device focus would bring up the screen keyboard, so there only an opening by key
    // takes it. Guests have nothing to type into.
    if (account.loggedIn && (byKey || !isTouchDevice())) this.input.focus({ preventScroll: true });
  }

  close(): void {
    if (!this.isOpen) return;
    // Set before the rest, because `paintButton` and `fade` both read it; while it is true, `fade`
    // does nothing.
    this.isOpen = false;
    this.lineReport.close();
    this.drops.closeForm();
    this.names.close();
    this.input.blur();
    this.paintButton();
    this.log.keepAfterReading();
    this.fade();
  }

  private nameKeys(): void {
    // Empty binding slots are dropped. Two bound keys give both names with the word for "or"
    // between them; none gives the plain label.
    const keys = bindingsOf('chat').flatMap((code) => (code ? [keyName(code)] : []));
    this.button.title = keys.length > 0 ? tr('ctl.chatKeys', { keys: keys.join(tr('tut.or')) }) : tr('ctl.k.chat');
  }

  private get me() {
    const id = this.match?.id ?? 0;
    return { id, name: this.match?.players.find((player) => player.id === id)?.name ?? '' };
  }

  /**
   * Bots and the player are left out of the names to mention.
   */
  private otherNames(): string[] {
    const players = this.match?.players ?? [];
    return players.filter(({ id, bot }) => id !== this.match?.id && !bot).map(({ name }) => name);
  }

  private take(message: ChatMessage): void {
    const { me } = this;
    // A blocked player's line never enters the log, and a line that the log turns down sets off no
    // toast, vibration or count.
    if (this.isBlocked(message) || !this.log.add(message, me)) return;
    if (message.d) this.drops.follow();
    const isOther = message.id !== me.id;
    // Case does not matter: a mention of "ANA" calls "Ana".
    const isCalled = message.mn?.some((name) => name.toLowerCase() === me.name.toLowerCase());
    if (isOther && (message.bc || isCalled)) {
      showToast(this.game.hud, trHtml(message.bc ? 'soc.room.mnStaff' : 'soc.room.mnUser', { from: message.n }));
      vibrate(VIBRATION_MS.mention);
    }
    if (isOther && a11yState.simpleHud && !this.isOpen) this.unread++;
    if (this.isOpen) this.log.showAll();
    else this.fade();
    // The hint for an empty log has to go once the first line is in.
    this.paintWriting();
    this.paintButton();
  }

  /** A refused line goes back into the field, to be mended. */
  private takeBack({ c, text, why }: Extract<ChatEvent, { a: 'deny' }>): void {
    const line = this.pending.get(String(c));
    this.pending.delete(String(c));
    // Only into an open and empty field, so that nothing typed since is overwritten. Refused
    // phrases were never in `pending` and bring just the note.
    if (line && this.isOpen && !this.input.value) this.setInput(line);
    this.note(text, true);
    if (why === 'terms') void answerTermsDemand(this.game.account);
  }

  private send(line: Omit<Outgoing<'say'>, 't'>): boolean {
    const sent = sendSay(this.game.mp, line);
    if (!sent) this.note(tr('soc.room.noConn'), true);
    return sent;
  }

  private sendTyped(): void {
    const x = this.input.value.trim().slice(0, ROOM_CHAT.letters);
    if (!x) return;
    const c = randomId(LINE_ID_LENGTH);
    const mn = this.names.chosen.slice(0, ROOM_CHAT.mentions);
    // When sending fails, the text stays in the field for another try.
    if (!this.send({ x, c, mn })) return;
    this.pending.set(c, x);
    this.setInput('');
    // Without the focus the keyboard goes, and the road can be seen again.
    if (isTouchDevice()) this.input.blur();
  }

  private setInput(text: string): void {
    this.input.value = text;
    // A value set by code fires no `input` event, so the counter is brought up to date by hand.
    this.countLetters();
  }

  private countLetters(): void {
    setText(elById('rc-left'), String(ROOM_CHAT.letters - this.input.value.length));
  }

  private onTap(target: Element): void {
    // Stays a string until it is sent: "0" counts as true, where the number 0 would be passed
    // over.
    const phrase = target.closest<HTMLElement>('[data-phrase]')?.dataset.phrase;
    const claim = target.closest<HTMLButtonElement>('[data-drop]');
    const message = this.isOpen ? this.log.messageAt(target) : undefined;
    // Buttons are tried before lines, so a tap on a button inside a line does not open the report
    // sheet. The player's own lines open none.
    if (claim) void this.drops.claim(claim);
    else if (phrase) {
      this.send({ q: Number(phrase), c: `q${Date.now().toString(36)}` });
      vibrate(VIBRATION_MS.phrase);
    } else if (target.closest('#rc-guest button')) {
      this.close();
      void signInFromRace(this.game);
    } else if (message && message.id !== this.match?.id) this.lineReport.show(message);
  }

  private onKey(event: KeyboardEvent): void {
    const { hud } = this.game;
    if (!this.match || hud.current !== 'race' || overlayOpen()) return;
    // Each press of Escape closes one layer: the name list, then the report sheet, then the drop
    // form, and at last the chat.
    if (event.code === 'Escape' && this.isOpen) {
      if (this.names.isOpen) this.names.close();
      else if (this.lineReport.open) this.lineReport.close();
      else if (this.drops.isFormOpen) this.drops.closeForm();
      else this.close();
    } else if (!this.isOpen && !event.repeat && !isTyping(event) && isPressOf('chat', event)) void this.open(true);
    else return;
    // Without this the letter of the chat key would land in the field that `open` has just
    // focused. Keys not used here have returned above and go on to the game.
    event.preventDefault();
    event.stopImmediatePropagation();
  }

  private isBlocked({ id, n }: ChatMessage): boolean {
    return id !== this.match?.id && this.game.screens.community.ui.isBlocked(n);
  }

  private async block(name: string): Promise<void> {
    // An empty answer means success. The log is sifted only after the wait, when the list of
    // blocked players can hold the new name.
    const fault = await this.game.screens.community.ui.block(name);
    this.log.forget((message) => this.isBlocked(message));
    this.game.screens.radio.ui.refreshMutes();
    this.paintWriting();
    this.note(fault || tr('soc.room.blocked', { nome: name }), fault !== '');
  }

  private toggleVoice({ id, n }: ChatMessage): void {
    toggleSilence(this.game, id);
    // Asked again after the toggle, so the note tells the state that was reached.
    this.note(tr(isVoiceSilenced(this.game, id) ? 'soc.room.voiceOff' : 'soc.room.voiceBack', { nome: n }));
  }

  private switchOff(): void {
    this.close();
    this.game.commands.applySetting('roomChat', false);
    showToast(this.game.hud, trHtml('soc.room.hidden'));
  }

  private fade(): void {
    if (!this.isOpen) this.log.showNewest();
  }

  /** In the open chat, or else as a toast. */
  private note(text: string, isBad = false): void {
    const note = elById('rc-note');
    if (!this.isOpen) {
      showToast(this.game.hud, trHtml('soc.room.note', { text }));
      return;
    }
    setText(note, text);
    setShown(note, true);
    note.classList.toggle('bad', isBad);
    // Otherwise an older note's timer would hide a newer one: a good note at 0 ms ends at 3000,
    // and would cut short a bad one shown at 2000 that should last until 7000.
    clearTimeout(this.noteTimer);
    this.noteTimer = setTimeout(setShown, NOTE_MS[isBad ? 'bad' : 'good'], note, false);
  }

  private paintWriting(): void {
    const { loggedIn, user } = this.game.account;
    const signIn = html`<button type="button" class="cv-sec cv-sec-in">${tr('soc.room.guestBtn')}</button>`;
    setHtml(elById('rc-guest'), html`${!loggedIn && trHtml('soc.room.guest', { btn: signIn })}`);
    setShown(elById('rc-write'), loggedIn);
    // Guests have no user, hence no badge, and do not see the button.
    setShown(elById('rc-new-drop'), isOneOf(user?.badge, DROP_MAKERS));
    setShown(elById('rc-empty'), this.log.isEmpty);
  }

  private paintButton(): void {
    const { button, root, isOpen } = this;
    setShown(elById('rc-panel'), isOpen);
    for (const part of [root, button]) part.classList.toggle('is-open', isOpen);
    button.setAttribute('aria-expanded', String(isOpen));
    button.classList.toggle('has-new', this.unread > 0);
    button.classList.toggle('is-guest', !this.game.account.loggedIn);
  }
}
