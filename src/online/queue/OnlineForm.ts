/** The form of the online screen: the mode, how many race, under which name and in which car, and who else is there. */
import { guestName, madeUpName, setGuestName } from '@/account/guestName';
import { elById, isLaidOut, markActive, onClick, setShown, within } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { clamp } from '@/base/maths';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import type { Game } from '@/core/Game';
import { openMeet, qnEntryShown } from '@/group/meet/meetRoom';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { trBrt } from '@/shell/text/serverTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import { modeHint, modeName } from '../modeTexts';
import { onlineStats } from '../publicStatus';
import { FREE_ROOM } from '../roomRules';
import { type RoomPrefs, saveRoomPrefs } from '../screens/roomPrefs';
import { enterQueue, visitGarage } from './queueEntry';
import '../screens/onlineTexts';

// Runs the form that stands before a search. The buttons are wired once, and every choice goes
// through choose, which writes it into the shared game.queue.prefs, saves it and repaints the form
// from those prefs. Opening the form also starts a chain of timed counts: each asks for the public
// status, repaints the numbers and sets the timer for the next, until the form is no longer laid
// out. A guest's name is kept only on the way into the queue.
registerTexts({ 'online.qn.when': 'toda quinta, {@brt:20:00} às {@brt:22:00}' });

const COUNTS = { firstMs: 200, everyMs: 10_000 } as const;

const buttonsOf = (id: string) => [...elById(id).querySelectorAll('button')];

export class OnlineForm {
  private readonly root = elById('mp-form');
  private readonly modes = buttonsOf('mp-modes');
  private readonly sizes = buttonsOf('mp-sizes');
  private readonly nameField = elById<HTMLInputElement>('mp-name');
  /** Players in the queues by mode and size, and on the free road; 0 until the server has said. */
  private waiting: Readonly<Record<string, number>> = {};
  private driving = 0;
  private countTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly game: Game) {
    for (const button of this.modes) {
      button.addEventListener('click', () => this.choose({ mode: button.dataset.mode as RoomPrefs['mode'] }));
    }
    for (const button of this.sizes) {
      button.addEventListener('click', () => this.choose({ size: Number(button.dataset.size) as RoomPrefs['size'] }));
    }
    onClick('mp-queue', () => this.enter());
    onClick('mp-garage', () => void visitGarage(game));
    onClick('mp-qn', () => openMeet(game));
    onClick('mp-tn', () => void game.screens.tournaments.ui.open());
    onClick('mp-priv-create', () => void game.screens.privateRoom.ui.openCreate());
    onClick('mp-priv-join', () => void game.screens.privateRoom.ui.openJoin());
  }

  /** Call it whenever the form comes on screen. */
  open(): void {
    const { user } = this.game.account;
    // An account's name is fixed here; only a guest may type one, and enter stores only a guest's.
    this.nameField.disabled = user !== null;
    this.nameField.value = user?.name ?? guestName();
    this.paint();
    // count checks the layout when its timer fires, so the form must be on screen by then or the
    // chain ends until the next open.
    this.countIn(COUNTS.firstMs);
  }

  choose(choice: Partial<RoomPrefs>): void {
    const { prefs } = this.game.queue;
    // Changes the prefs object in place, because the queue holds that same object for its next
    // search.
    Object.assign(prefs, choice);
    saveRoomPrefs(prefs);
    this.paint();
  }

  paint(): void {
    const { queue, look } = this.game;
    const { prefs } = queue;
    // Comes before all that reads the mode below. A racha chosen before its switch went off turns
    // into finish in the shared prefs, but is not saved here.
    if (prefs.mode === 'racha' && !switchOn('racha')) prefs.mode = 'finish';
    const isFree = prefs.mode === 'free';

    setShown(elById('mp-mode-racha'), switchOn('racha'));
    setShown(elById('mp-qn-row'), qnEntryShown());
    setText(elById('mp-qn-when'), trBrt('online.qn.when'));
    setShown(elById('mp-tn-row'), switchOn('torneios'));
    for (const button of this.modes) markActive(button, button.dataset.mode === prefs.mode);
    // Data attributes are strings, so the numeric size is turned into one before it is compared.
    for (const button of this.sizes) markActive(button, button.dataset.size === String(prefs.size));
    setText(this.modeLabel('survival', 'b'), modeName('survival'));
    setText(elById('mp-goal'), tr('online.goal'));
    this.paintCounts();
    setText(elById('mp-mode-hint'), modeHint(prefs.mode));
    setShown(elById('mp-sizes-row'), !isFree);
    setText(elById('mp-queue'), tr(isFree ? 'online.enterRoad' : 'online.enterQueue'));

    const { name, style } = CAR_SPECS[look.model];
    setText(elById('mp-car-name'), name);
    setText(elById('mp-car-style'), dataText(style));
  }

  private modeLabel(mode: RoomPrefs['mode'], part: 'b' | 'small'): Element {
    return within(elById('mp-modes'), `[data-mode="${mode}"] > ${part}`);
  }

  private paintCounts(): void {
    const { size } = this.game.queue.prefs;
    for (const mode of ['survival', 'finish', 'racha'] as const) {
      // The server keys its numbers by mode and size, such as 'finish-4'. With 9 waiting there and
      // size 4, the label says 4 of 4; a missing key counts as 0.
      const n = Math.min(size, this.waiting[`${mode}-${size}`] ?? 0);
      this.paintCount(mode, tr('online.inQueue', { n, size }), n === 0);
    }
    // Held between the room's own drivers and its places: 40 drivers in a room of 16 read as 16 of
    // 16.
    const driving = clamp(this.driving, FREE_ROOM.ownDrivers, FREE_ROOM.places);
    // A zero means that no number has come yet, so the label is left as it stands.
    if (this.driving > 0) this.paintCount('free', tr('online.inRoom', { n: driving, max: FREE_ROOM.places }), false);
  }

  private paintCount(mode: RoomPrefs['mode'], text: string, isEmpty: boolean): void {
    const label = this.modeLabel(mode, 'small');
    label.className = isEmpty ? 'mp-pilots mp-empty' : 'mp-pilots live';
    setHtml(label, html`${text}`);
  }

  private countIn(ms: number): void {
    // Drops the timer that is still pending, so that opening the form again does not start a
    // second chain beside the first.
    clearTimeout(this.countTimer);
    this.countTimer = setTimeout(() => void this.count(), ms);
  }

  /** Goes on for as long as the form is on screen. */
  private async count(): Promise<void> {
    if (!isLaidOut(this.root)) return;
    const stats = await onlineStats();
    // Without an answer the last numbers stay, and the next try still follows below.
    if (stats) {
      this.waiting = stats.queue;
      this.driving = stats.free;
      this.paintCounts();
    }
    this.countIn(COUNTS.everyMs);
  }

  private keepName(): void {
    // A blank field gets a made-up name, which is also shown in the field, so that what the guest
    // sees is what is stored.
    const name = this.nameField.value.trim() || madeUpName();
    this.nameField.value = name;
    setGuestName(name);
  }

  private enter(): void {
    // Must come before enterQueue, which is handed only the game and not what stands in the field.
    if (!this.game.account.user) this.keepName();
    enterQueue(this.game);
  }
}
