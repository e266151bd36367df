/** The staff's giveaways in a room: their cards among the lines of its chat, and the form with which staff makes one. */
import { elById, isUnhidden, onClickIn, onSubmit, setShown } from '@/base/dom/elements';
import { setHtml, setText } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { ChatDrop } from '@/social/chat/chatRecords';
import {
  claimDrop,
  createDrop,
  dropCardHtml,
  dropFormHtml,
  followDropKind,
  isDropOpen,
  viewDrop,
} from '@/social/chat/staffDrops';
import type { ChatLog } from './roomChat/ChatLog';

// Draws giveaway cards into the places that the chat log holds for them, and makes claims and new
// giveaways through the account. Control runs in a loop: follow paints the cards and, while one is
// open, sets a timer for look, which fetches their state and calls follow again. A claim ends in
// follow as well. The giveaways belong to the log's messages and are updated there, so the log
// judges by the same state that the cards show.
registerTexts({
  'soc.room.drop': '<strong>Drop</strong> · {text}',
  'soc.room.dropHere': 'esta sala',
  'soc.room.already': 'Você já resgatou.',
  'soc.cm.claimed': 'Resgatado!',
  'soc.cm.failNow': 'Não deu agora.',
});

const LOOK_EVERY_MS = 5000;
const MOST_LOOKED_AT = 2;

export class RoomDrops {
  private readonly sheet = elById('rc-drop');
  private readonly claimed = new Set<string>();
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly game: Game,
    private readonly log: ChatLog,
    /** Shows a new one to the room. Answers whether there is a room. */
    private readonly show: (id: string) => boolean,
  ) {
    onSubmit(this.sheet, (form) => this.make(form));
    // The listeners sit on the sheet because each opening draws a new form inside it.
    this.sheet.addEventListener('change', () => followDropKind(this.sheet.firstElementChild as HTMLFormElement));
    onClickIn(this.sheet, '[data-cm="sheet-close"]', () => this.closeForm());
  }

  get isFormOpen(): boolean {
    return isUnhidden(this.sheet);
  }

  openForm(): void {
    setHtml(this.sheet, dropFormHtml(tr('soc.room.dropHere')));
    setShown(this.sheet, true);
  }

  closeForm(): void {
    setShown(this.sheet, false);
    this.sheet.replaceChildren();
  }

  /** Draws them, and goes on looking after those that can still be claimed. */
  follow(): void {
    const reader = { name: this.game.account.user?.name ?? '' };
    for (const { drop, place } of this.log.drops) {
      redraw(place, dropCardHtml(drop, { ...reader, hasClaimed: this.claimed.has(drop.id) }));
    }
    // A claim can come here while a timer still waits; without this, two rounds of looking would
    // go on side by side.
    clearTimeout(this.timer);
    if (this.log.drops.some(({ drop }) => isDropOpen(drop)))
      this.timer = setTimeout(() => void this.look(), LOOK_EVERY_MS);
  }

  async claim(button: HTMLButtonElement): Promise<void> {
    const { game } = this;
    const { id, ok, already, text, drop } = await claimDrop(game.account, button);
    if (ok) this.claimed.add(id);
    // Taken over before follow, so that the card is painted with the new state.
    if (drop) this.take(drop);
    this.follow();
    const done = already ? tr('soc.room.already') : text || tr('soc.cm.claimed');
    showToast(game.hud, trHtml('soc.room.drop', { text: ok ? done : text || tr('soc.cm.failNow') }));
  }

  private async look(): Promise<void> {
    // With five open, the last two in the log are fetched in this round, one after the other; the
    // other three keep the state they had.
    const open = this.log.drops.filter(({ drop }) => isDropOpen(drop)).slice(-MOST_LOOKED_AT);
    for (const { drop } of open) {
      const seen = await viewDrop(this.game.account, drop.id);
      if (seen) this.take(seen);
    }
    this.follow();
  }

  private take(seen: ChatDrop): void {
    // Changed in place: the log builds a new array at each reading, but the giveaways in it are
    // the messages' own objects.
    for (const { drop } of this.log.drops) if (drop.id === seen.id) Object.assign(drop, seen);
  }

  private async make(form: HTMLFormElement): Promise<void> {
    const go = elById<HTMLButtonElement>('dp-go');
    // Disabled until the answer comes, so that a second press does not make a second giveaway.
    go.disabled = true;
    const made = await createDrop(this.game.account, form, 'room');
    go.disabled = false;
    // The sheet may have been closed or drawn anew during the wait, and the ids below would then
    // find another form's fields or none.
    if (!form.isConnected) return;
    if ('error' in made) {
      setText(elById('dp-err'), made.error);
      setShown(elById('dp-err'), true);
    } else if (this.show(made.id)) this.closeForm();
  }
}
