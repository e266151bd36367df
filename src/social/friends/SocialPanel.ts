/** The friends dialog: asking somebody, answering requests, and the ways to where each friend is. */
import type { FriendAct, FriendEntry } from '@/account/api/company/social';
import { emptyFields, fieldById, isBusy, say, whileDisabled } from '@/account/formControls';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, onPressIn, onSubmit, setShown } from '@/base/dom/elements';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { SecondPress } from '@/base/SecondPress';
import { joinCar } from '@/cockpit/crew/rideAlong';
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import { joinFriend } from '@/online/queue/roomEntry';
import { watchFriendsRace } from '@/online/spectate/watchOnly';
import { skeletonHtml } from '@/shell/menu/skeletons';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { actOnFriend, refreshFriends } from './FriendList';
import { type FriendPress, friendRowsHtml, noteHtml, requestsHtml, waitingHtml } from './friendRows';
import markup from './friends.lazy.html?raw';
import '@/account/accountForms.lazy.css';
import './friends.lazy.css';

// Runs the friends dialog on top of the list that game.social holds. paint draws from the account,
// that list and the state of the game, and may be called at any time. New lists come in through
// FriendList, which stores them and calls paint, so the methods here mostly ask and then show the
// message. Opening the dialog starts a loop of refreshes that ends with the dialog's signal.
registerTexts({ 'soc.fr.fail': 'Não deu certo. Tente de novo.' });

/**
 * refresh is the pause between an answer and the next question. parting is how long a first press
 * on "Remover" waits for the second.
 */
const MS = { refresh: 15_000, parting: 3000 } as const;
const SKELETON_ROWS = 3;

export class SocialPanel {
  /**
   * Mounted as a field, so the elements exist by the time the constructor looks them up by id.
   */
  private readonly root = mountMarkup(markup);
  private readonly parting = new SecondPress(MS.parting);
  /** Why there is no list. */
  private fault: string | null = null;
  /**
   * One runner shared by accept, decline, cancel and remove. add has its own guard in isBusy.
   */
  private readonly answer = new OneAtATime();

  /** What the buttons do, by their `data-fr`. Their `data-name` is a friend's. */
  private readonly presses: Readonly<Record<FriendPress, (name: string) => unknown>> = {
    car: (name) => this.goTo(name, joinCar),
    join: (name) => this.goTo(name, joinFriend),
    watch: (name) => this.goTo(name, watchFriendsRace),
    // The dialog closes before the invitation goes out, while a gift opens without closing it.
    party: (name) => {
      this.closeFriends();
      void this.game.screens.partyInvites.ui.invite(name);
    },
    gift: (to) => this.game.screens.gifts.ui.open({ to }),
    accept: (name) => this.answer.run(() => this.act('accept', name)),
    decline: (name) => this.answer.run(() => this.act('decline', name)),
    cancel: (name) => this.answer.run(() => this.act('cancel', name)),
    remove: (name) => {
      // True on the second press for the same name. The callback paints once the wait runs out, so
      // that "Confirmar" turns back into "Remover".
      const isSure = this.parting.press(name, () => this.paint());
      // Needed after either press, because the button's text depends on parting.armed.
      this.paint();
      if (isSure) void this.answer.run(() => this.act('remove', name));
    },
  };

  constructor(private readonly game: Game) {
    onClick('fr-close', () => this.closeFriends());
    onClick('fr-login-go', () => {
      this.closeFriends();
      void game.commands.openAccount();
    });
    onSubmit(elById('fr-add'), () => this.add());
    // Bound once to the root, since the rows are drawn later and replaced by each paint. A button
    // without a name passes the empty text.
    onPressIn(this.root, 'data-fr', this.presses, ({ dataset }) => dataset.name ?? '');
    onLangChange(() => this.paint());
  }

  openFriends(): void {
    const close = () => this.closeFriends();
    // Without a text this clears the message left from the last opening.
    say('fr-msg');
    // Shows the list known so far, or the skeleton, while the refresh is under way.
    this.paint();
    void this.refresh(openDialog(this.root, { focus: elById('fr-close'), onEscape: close, onBackdrop: close }));
  }

  closeFriends(): void {
    closeDialog(this.root);
  }

  /** What the last player asked for, and the answer, are not for the next one's eyes. */
  forgetTyping(): void {
    emptyFields('fr-name');
    say('fr-msg');
  }

  paint(): void {
    const { account, social, state } = this.game;
    const { view } = social;
    // isFree is a snapshot: the ways to friends change only with the next paint.
    const list = { parting: this.parting.armed, isFree: isBetweenRuns(state) };
    setShown(elById('fr-login'), !account.loggedIn);
    setShown(elById('fr-body'), account.loggedIn);
    const incoming = view?.incoming ?? [];
    const outgoing = view?.outgoing ?? [];
    setShown(elById('fr-incoming'), incoming.length > 0);
    setShown(elById('fr-outgoing'), outgoing.length > 0);
    redraw(elById('fr-incoming'), requestsHtml(incoming));
    redraw(elById('fr-outgoing'), waitingHtml(outgoing));
    redraw(elById('fr-list'), view ? friendRowsHtml(view.friends, list) : this.placeholder());
  }

  /**
   * The fault shows only while there is no list. If a later refresh fails, the old rows stay.
   */
  private placeholder() {
    return this.fault === null ? skeletonHtml(SKELETON_ROWS, 'row', 'li') : noteHtml(this.fault);
  }

  /** For as long as the dialog is open. */
  private async refresh(life: AbortSignal): Promise<void> {
    this.fault = await refreshFriends(this.game);
    // The dialog may have closed during the wait, and the timer below asks once more for the same
    // reason.
    if (life.aborted) return;
    // A good answer has already been painted by showFriends; only a fault still needs drawing.
    if (this.fault !== null) this.paint();
    // Set after the answer, so a slow server never gets overlapping questions from one opening.
    setTimeout(() => !life.aborted && void this.refresh(life), MS.refresh);
  }

  /**
   * The name is cleared only when the request went through, so a mistyped one can be corrected.
   */
  private async add(): Promise<void> {
    const field = fieldById('fr-name');
    const name = field.value.trim();
    if (!name) field.focus();
    else if (!isBusy('fr-add-go') && (await whileDisabled('fr-add-go', this.act('add', name)))) emptyFields('fr-name');
  }

  /** Into the friend's car, into their room, or to their race as a spectator. */
  private goTo(name: string, way: (game: Game, friend: FriendEntry) => void): void {
    // The friend may have left the list since the row was drawn, and then nothing happens.
    const friend = this.game.social.view?.friends.find((each) => each.name === name);
    if (!friend) return;
    this.closeFriends();
    way(this.game, friend);
  }

  /** Answers whether it was done. */
  private async act(act: FriendAct, name: string): Promise<boolean> {
    const outcome = await actOnFriend(this.game, act, name);
    // Null means that another player has signed in, who must not read this answer.
    if (!outcome) return false;
    const { done, text } = outcome;
    say('fr-msg', text || (done ? '' : tr('soc.fr.fail')), done ? 'ok' : 'bad');
    return done;
  }
}
