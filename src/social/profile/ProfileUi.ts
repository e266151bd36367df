/** Anybody's public profile, over whatever screen the name was pressed on. */
import { likeProfile, type ProfileReply, profile } from '@/account/api/company/social';
import { say, whileDisabled } from '@/account/formControls';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, onPressIn } from '@/base/dom/elements';
import { type Markup, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { engagement } from '@/core/engagement';
import type { Game } from '@/core/Game';
import { RACE_STATES } from '@/core/gameStates';
import { openMarket } from '@/economy/market/marketEntrance';
import { showToast } from '@/hud/race/Notices';
import { tr, trHtml } from '@/shell/text/texts';
import { actOnFriend } from '../friends/FriendList';
import markup from './profile.lazy.html?raw';
import { friendHtml, likesHtml, noteHtml, type ProfilePress, profileHtml } from './profileSheet';
import '@/account/accountForms.lazy.css';
import './profile.lazy.css';

/**
 * Shows a player's profile in a dialog and carries out what its buttons ask for. Opening it
 * requests the profile by name and paints the reply, which is kept and handed to the action of a
 * pressed button. An opening has its own abort signal: a request notes it beforehand and drops its
 * answer once it has aborted. Likes and friend requests update the kept reply and redraw just
 * their own part, while buttons that lead elsewhere close the dialog first.
 */
export class ProfileUi {
  private readonly root = mountMarkup(markup);
  /**
   * Fields are set in order, so the markup above is mounted before this looks for its element.
   */
  private readonly sheet = elById('pf-sheet');
  /** Who was asked for, and the answer once it is here. */
  private name = '';
  private reply: ProfileReply | null = null;
  /** Ends when the dialog closes or shows somebody else; an answer that comes later is dropped. */
  private visit = AbortSignal.abort();
  /** What the buttons do, by their `data-pf`. */
  private readonly acts: Readonly<Record<ProfilePress, (reply: ProfileReply) => unknown>> = {
    like: (reply) => this.like(reply),
    // A profile that is already liked sends no request; the press only brings up the message.
    liked: () => say('pf-msg', tr('pf.likedToday')),
    add: (reply) => this.befriend('add', reply),
    accept: (reply) => this.befriend('accept', reply),

    login: () => this.leaveFor(({ commands }) => commands.openAccount()),
    lv: () => this.leaveFor(({ screens }) => screens.levels.ui.open()),
    ach: () => this.leaveFor(({ screens }) => screens.achievements.ui.open()),
    replays: () => this.leaveFor(({ screens }) => screens.replays.ui.open()),
    market: ({ profile: { name } }) => this.leaveFor(() => this.openListings(name)),
    gift: ({ profile: { name } }) => this.leaveFor(({ screens }) => screens.gifts.ui.open({ to: name })),
    party: ({ profile: { name } }) => this.leaveFor(({ screens }) => screens.partyInvites.ui.invite(name)),
    report: ({ profile: { name } }) => this.leaveFor(({ screens }) => screens.report.ui.open(name)),
  };

  constructor(private readonly game: Game) {
    onClick('pf-close', () => this.close());
    // The reply is read at the moment of the press, so an action gets the profile on show then.
    onPressIn(this.root, 'data-pf', this.acts, () => this.reply);
  }

  /** Not while the player drives. */
  async open(name: string): Promise<void> {
    const { account, state } = this.game;
    if (RACE_STATES.has(state)) return;
    this.name = name;
    // Painted before the request: the name appears at once, and the previous reply is cleared so
    // that no button can act on it.
    this.paint(null, noteHtml(name, tr('pf.loading')));
    const close = () => this.close();
    const visit = openDialog(this.root, { focus: elById('pf-close'), onEscape: close, onBackdrop: close });
    this.visit = visit;
    this.sheet.scrollTop = 0;
    const reply = await profile(account, name);
    // Without this, a slow answer would paint one player's profile over another's.
    if (visit.aborted) return;
    if (reply.ok) this.paint(reply, profileHtml(reply, account.loggedIn));
    else this.paint(null, noteHtml(name, reply.error || tr('pf.openFail')));
  }

  /** For another player's eyes: likes and friendship are theirs. */
  reopen(): void {
    // The signal starts out aborted, so this does nothing before the first opening either.
    if (!this.visit.aborted) void this.open(this.name);
  }

  private close(): void {
    closeDialog(this.root);
  }

  private paint(reply: ProfileReply | null, body: Markup): void {
    this.reply = reply;
    this.sheet.classList.toggle('is-full', reply !== null);
    this.sheet.classList.toggle('pf-gt', Boolean(reply?.profile.gt));
    setHtml(elById('pf-body'), body);
    // Has to follow setHtml, because the thumbnails it looks for are in the new body.
    scanThumbs(this.sheet);
  }

  private leaveFor(openNext: (game: Game) => unknown): void {
    this.close();
    void openNext(this.game);
  }

  /** Only what this player sells. Whoever waits for a race, or is in one, would lose it. */
  private openListings(seller: string): void {
    const { game } = this;
    if (engagement(game)) {
      showToast(game.hud, trHtml('pf.marketBusy'));
      return;
    }
    game.queue.mpOpen = false;
    void openMarket(game, { seller });
  }

  private async like(reply: ProfileReply): Promise<void> {
    // Noted before the wait, since this.visit may belong to somebody else's profile afterwards.
    const { visit } = this;
    const answer = await whileDisabled('pf-like', likeProfile(this.game.account, reply.profile.name));
    if (visit.aborted) return;
    if (!answer.ok) {
      say('pf-msg', answer.error || tr('pf.likeFail'), 'bad');
      return;
    }
    // The kept reply is changed in place, so the next press or redraw starts from the new count.
    reply.profile.likes = answer.likes;
    reply.liked = true;
    // When the server calls the like a repeat, the button is redrawn without its 'just-liked'
    // class.
    this.replace('pf-likes', likesHtml(reply, true, !answer.repeat));
    say('pf-msg', answer.msg);
  }

  private async befriend(act: 'add' | 'accept', reply: ProfileReply): Promise<void> {
    const { game, visit } = this;
    const { name } = reply.profile;
    const outcome = await whileDisabled('pf-friend-go', actOnFriend(game, act, name));
    if (visit.aborted || !outcome) return;
    if (!outcome.done) {
      say('pf-msg', outcome.text || tr('pf.fail'), 'bad');
      return;
    }
    // A request that crosses the other's makes both of them friends.
    reply.rel = game.social.view?.friends.some((friend) => friend.name === name) ? 'friend' : 'out';
    this.replace('pf-friend', friendHtml(reply, true));
    say('pf-msg', outcome.text, 'ok');
  }

  /** The pressed button is gone, and the keyboard needs a place to go on from. */
  private replace(id: string, content: Markup): void {
    const part = elById(id);
    setHtml(part, content);
    // A disabled button cannot take the focus. After a request is sent the friend part holds
    // nothing else, so the focus goes to the close button; between friends it goes to the gift
    // button.
    (part.querySelector<HTMLElement>('button:not(:disabled)') ?? elById('pf-close')).focus({ preventScroll: true });
  }
}
