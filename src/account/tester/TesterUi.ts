/** The lobby's card and the dialog in which a player joins the store's closed test and follows its steps. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { readText, writeText } from '@/base/storage';
import type { Game } from '@/core/Game';
import { spinCountText } from '@/economy/luckGate';
import { showToast } from '@/hud/race/Notices';
import { isAndroidApp } from '@/shell/appShell';
import { userAgent } from '@/shell/device';
import { tr, trHtml } from '@/shell/text/texts';
import type { ReplyOf } from '../accountUser';
import { call } from '../client/serverCall';
import { fieldById, isBusy, onEnter, say, whileDisabled } from '../formControls';
import { badgeChipsHtml } from '../tags/playerName';
import markup from './tester.lazy.html?raw';
import { TESTER_BONUS, TESTER_EMAIL } from './testerRules';
import '../accountForms.lazy.css';
import './tester.lazy.css';
import './testerTexts';

type ClosedTest = ReplyOf<'GET /api/tester'>;

const EMAIL_KEY = 'corvena.tester';
/**
 * Drives the bar and the wording of the count only; signing up goes on beyond it.
 */
const GOAL = 100;
/**
 * Requires https and exactly this host, and refuses white space, quotes and angle brackets
 * anywhere in the address.
 */
const STORE_ADDRESS = /^https:\/\/play\.google\.com\/[^\s"'<>]*$/;

/**
 * The joining word brings its own leading space, which is why the texts write `{spins}` straight
 * after the word before it.
 */
const spinsAfter = (joint: string) => spinCountText(TESTER_BONUS.tickets, (spins) => ` ${joint} ${spins}`);

/**
 * The app is asked about first, since the user agent inside it can name Android as well. Whatever
 * does not name Android counts as 'pc', other phones included.
 */
function platform(): 'app' | 'android' | 'pc' {
  if (isAndroidApp()) return 'app';
  return userAgent().includes('Android') ? 'android' : 'pc';
}

function stepsHtml({ open, optIn, store }: ClosedTest, listed: boolean): Markup {
  // A link needs both an open test and an address that fits the pattern; otherwise the same text
  // stands on a disabled button.
  const link = (address: string, text: string) =>
    open && STORE_ADDRESS.test(address)
      ? html`<a class="btn" href="${address}" target="_blank" rel="noopener">${text}</a>`
      : html`<button type="button" class="btn off" disabled>${text}</button>`;
  // The flag marks the steps the player is at: step 1 before signing up, step 2 while waiting,
  // steps 3 and 4 together once the test is open. Step 5 is never marked, because nothing here can
  // tell that it has been reached.
  const steps: [now: boolean, text: Markup][] = [
    [!listed, html`${trHtml('tester.step1')}${listed && ' ✓'}`],
    [listed && !open, trHtml(open ? 'tester.step2Open' : 'tester.step2')],
    [listed && open, html`${trHtml('tester.step3')}${link(optIn, tr('tester.optIn'))}`],
    [listed && open, html`${trHtml('tester.step4')}${link(store, tr('tester.store'))}`],
    [false, trHtml('tester.step5', { spins: spinsAfter(tr('tester.and')) })],
  ];
  return html`${steps.map(([now, text], index) => html`<li class="${now && 'on'}"><i>${index + 1}</i><span>${text}</span></li>`)}`;
}

/**
 * With 0 testers the text is an invitation, with 40 it gives the count and the goal, and from 100
 * on it says that the goal is met.
 */
function countText(n: number): string {
  if (n === 0) return tr('tester.first', { goal: GOAL });
  return `${tr('tester.joined', { n })} · ${n < GOAL ? tr('tester.goal', { goal: GOAL }) : tr('tester.goalMet')}`;
}

export class TesterUi {
  /**
   * Fields are initialised from top to bottom, so the markup is mounted before `card` and the
   * constructor look up their elements.
   */
  private readonly root = mountMarkup(markup);
  private readonly card = elById('tester-card');
  /**
   * Stands in until the server has answered: `show` paints before its request, and `paint` needs a
   * complete value.
   */
  private test: ClosedTest = { count: 0, open: false, closed: true, optIn: '', store: '' };
  /** What this device signed up with. */
  private email = readText(EMAIL_KEY) ?? '';

  constructor(private readonly game: Game) {
    // Appending moves the existing element into the dock rather than copying it; without a
    // `.dock-btns` it stays where it was mounted.
    elById('lobby-dock').querySelector('.dock-btns')?.append(this.card);
    onClick('tester-card', () => void this.show());
    onClick('tester-no', () => closeDialog(this.root));
    onClick('tp-send', () => void this.send());
    onEnter('tp-email', () => void this.send());
  }

  /** Shows the test as the server has just described it. */
  take(test: ClosedTest): void {
    // Must be set before `paint`, which takes no arguments and reads the fields.
    this.test = test;
    setShown(this.card, !test.closed);
    // A test that has ended also closes the dialog under a player who is reading it.
    if (test.closed) closeDialog(this.root);
    else this.paint();
  }

  announceBonus(): void {
    showToast(this.game.hud, trHtml('tester.bonus', { spins: spinsAfter(tr('tester.and')) }));
    // It came as a letter.
    void this.game.screens.mail.ui.refresh();
  }

  private async show(): Promise<void> {
    const close = () => closeDialog(this.root);
    // Paints what is already known, so that the dialog opens without waiting for the server. If
    // the request fails, that state simply stays.
    this.paint();
    openDialog(this.root, { onEscape: close, onBackdrop: close });
    const reply = await call(this.game.account, 'GET /api/tester');
    if (reply.ok) this.take(reply);
  }

  private async send(): Promise<void> {
    const email = fieldById('tp-email').value.trim().toLowerCase();
    // Enter in the field calls `send` without going through the button, so a request under way has
    // to be checked for here.
    if (isBusy('tp-send')) return;
    if (!TESTER_EMAIL.shape.test(email)) return say('tp-msg', tr('tester.badEmail'), 'bad');
    say('tp-msg', tr('tester.sending'));
    const reply = await whileDisabled(
      'tp-send',
      call(this.game.account, 'POST /api/tester', { email, plt: platform() }),
    );
    // Nothing has been stored at this point, so the form stays for another try. The server's own
    // message goes before the general one.
    if (!reply.ok) return say('tp-msg', reply.error || tr('tester.fail'), 'bad');
    say('tp-msg');
    // Has to precede `take`: the repaint judges by this field whether to show the form or the
    // confirmation.
    this.email = email;
    writeText(EMAIL_KEY, email);
    // Only the count is taken from this reply; whether the test is open and its two links remain
    // as last received.
    this.take({ ...this.test, count: reply.count });
  }

  /**
   * Rebuilds everything from `test` and `email`, so it can be called again after any change to
   * either.
   */
  private paint(): void {
    const { test, email, card } = this;
    const listed = email !== '';
    card.classList.toggle('is-done', listed);
    card.classList.toggle('is-open', listed && test.open);
    // Completes the text keys: signed up and open gives `tester.subOpen`, signed up and waiting
    // `tester.subListed`. Whoever has not signed up gets plain `tester.sub`, even when the test is
    // open.
    const stage = listed ? (test.open ? 'Open' : 'Listed') : '';
    card.title = tr(`tester.sub${stage}`);
    setText(elById('tc-action'), tr(`tester.action${stage}`));

    const perks = [
      trHtml('tester.perkEarly'),
      trHtml('tester.perkTag', { tag: badgeChipsHtml(['tester']) }),
      trHtml('tester.perkGold', { spins: spinsAfter('+') }),
    ];
    setHtml(elById('tp-perks'), html`${perks.map((perk) => html`<li>${perk}</li>`)}`);
    setShown(elById('tp-form'), !listed);
    setShown(elById('tp-done'), listed);
    const guest = !this.game.account.loggedIn && html`<p>${trHtml('tester.makeAccount')}</p>`;
    // The address is marked `translate="no"` so that a browser's page translation leaves it as
    // typed.
    setHtml(elById('tp-done'), html`<h4>${tr('tester.listed')}</h4><p translate="no">${email}</p>${guest}`);
    setHtml(elById('tp-steps'), stepsHtml(test, listed));
    // 40 testers give 40%; 130 would give 130% and are held at 100%.
    elById('tp-bar').style.setProperty('--v', `${Math.min(100, (100 * test.count) / GOAL)}%`);
    setText(elById('tp-count'), countText(test.count));
  }
}
