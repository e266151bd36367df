/**
 * The club's sheet, over the shop: it sells and renews the membership, and hands out the gift of the day. The server
 * alone says who is a member, so it is asked again after everything that is done here.
 */
import type { AccountClient } from '@/account/AccountClient';
import type { ReplyOf } from '@/account/accountUser';
import { checkPix, clubeClaim, clubeState, createPix } from '@/account/api/money/payments';
import { shop } from '@/account/api/money/shop';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClickIn, within } from '@/base/dom/elements';
import { copyText } from '@/base/dom/handOver';
import { html, type Markup, setText } from '@/base/dom/html';
import { writeMasked } from '@/base/dom/maskedField';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { fmtAmount } from '@/economy/currency';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { APPLE_SUBSCRIPTIONS_PAGE } from '@/shell/update/storeLinks';
import type { ClubeGift, ClubeView } from '../catalogue/paymentRecords';
import { NO_EXTRA, NO_SNAPSHOT } from '../pay/openPayments';
import { maskCpf } from '../pay/payerFields';
import { CLUB_ITEMS, PIX_LIFETIME_MS, pixCharges } from '../pay/pixCharges';
import { clubeChannel } from './clubeCard';
import type { ClubeStore } from './clubStore';
import { type ClubeCharge, clubeHtml, noClubHtml } from './clubViews';
import '../pay/pay.lazy.css';
import './club.lazy.css';

/**
 * The pause between two questions about an open charge, for as long as the sheet is open.
 */
const ASK_EVERY_MS = 5000;

/**
 * Keyed by the `data-act` of the buttons. A name that is not in the table gives undefined, and the
 * press does nothing.
 */
type Actions = Readonly<Partial<Record<string, () => unknown>>>;

/** What the day's gift brought besides its gems. */
function containerText({ container }: ClubeGift): string {
  // Without a container the text stays empty, and the message tells of the gems alone.
  if (!container) return '';
  const { name, gold } = container;
  if (gold > 0) return tr('clube.claimGold', { gold: fmtAmount(gold) });
  return tr('clube.claimYard', { name: dataText(name) });
}

/**
 * Every change sets a field and then draws the whole dialog again from the fields. What has to
 * outlast a redraw must therefore be kept here and not in the page.
 */
export class ClubeSheet {
  private readonly root = mountMarkup(
    html`<div class="support hidden" id="clube"><div class="dialog" role="dialog" aria-modal="true" aria-labelledby="cbx-title"></div></div>`,
  );
  private readonly dialog = within(this.root, '.dialog');

  private state: ClubeView | null = null;
  /** Why there is no state. */
  private error = '';
  /** Of a store, or of a Pix. */
  private readonly request = new OneAtATime();
  /**
   * Stays through redraws until the next `say` or the next opening.
   */
  private message = '';
  /**
   * The unpaid charge on show. It is kept in `pixCharges` too, where a later opening finds it.
   */
  private charge: ClubeCharge | null = null;
  private watch: ReturnType<typeof setInterval> | undefined;
  /** Whether Pix is accepted, and whether it asks who pays. Read once. */
  private pixTerms: { pix: boolean; ask: boolean } | null = null;
  /**
   * Redraws fill the fields from this, so that typing is not lost when a message appears.
   */
  private typed = { name: '', cpf: '' };
  /** For whom all of this is. */
  private user = '';

  onLogin: () => void = () => {};
  /** The player has just become a member. */
  onJoined: () => void = () => {};

  /**
   * These answer even while a payment is under way, so the sheet can be closed at any time.
   */
  private readonly acts: Actions = {
    close: () => this.close(),
    login: () => {
      this.close();
      this.onLogin();
    },
    claim: () => this.claim(),
    copy: () => this.copy(),
  };
  /** One at a time. */
  private readonly payments: Actions = {
    buy: () => this.buy(),
    restore: () => this.restore(),
    pix: () => this.payPix(),
    manage: () => this.manage(),
  };

  constructor(
    private readonly account: AccountClient,
    private readonly store: () => ClubeStore | null,
  ) {
    // The listener sits on the dialog itself, since the buttons inside are replaced by redraws.
    onClickIn(this.dialog, '[data-act]', ({ dataset: { act = '' } }) => {
      // The free actions are looked up first. A payment is looked up only while no request runs;
      // otherwise the press is dropped.
      (this.acts[act] ?? (this.request.busy ? undefined : this.payments[act]))?.();
    });
    this.dialog.addEventListener('input', ({ target }) => this.onTyped(target as HTMLInputElement));
  }

  get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  async open(): Promise<void> {
    const close = () => this.close();
    // Goes before the first drawing and before the charge is followed, so that nothing of the last
    // player is shown or asked for.
    this.forgetOthers();
    this.message = '';
    this.draw(noClubHtml(tr('clube.loading')));
    openDialog(this.root, { onEscape: close, onBackdrop: close });
    // The player may be back from the bank.
    await this.followCharge();
    // A store that fails to load does not keep the sheet from opening: its error becomes null, and
    // the state from the server is drawn without a product.
    await Promise.all([
      this.reload(),
      this.store()
        ?.load()
        .catch(() => null),
    ]);
    this.render();
    this.watchCharge();
  }

  /** After every change of the account: another day has a gift of its own. */
  refresh(): void {
    // Without a state the dialog shows the loading text or an error, and an account change leaves
    // that alone.
    if (this.isOpen && this.state) this.render();
  }

  close(): void {
    // Only the timer ends. The charge, the state and the typed fields wait for the next opening.
    clearInterval(this.watch);
    closeDialog(this.root);
  }

  /** Another player's charge must not be paid by this one. The own one outlives a phone that closes the page meanwhile. */
  private forgetOthers(): void {
    const { playerKey: user } = this.account;
    if (user === this.user) return;
    this.user = user;
    this.state = null;
    // The last kept charge for the club counts. Charges for other things in the shop are passed
    // over.
    this.charge = pixCharges.of(user).findLast(({ item }) => item.startsWith(CLUB_ITEMS)) ?? null;
    this.typed = { name: '', cpf: '' };
  }

  private async reload(): Promise<void> {
    const reply = await clubeState(this.account);
    // A lost connection keeps the state that is already there. A refusal, or a club that is
    // switched off, clears it.
    if (this.state && !reply.ok && reply.net) return;
    this.state = reply.ok && reply.on ? reply : null;
    // Read only while there is no state, so it does no harm that a good reply sets it too.
    this.error = (!reply.ok && reply.error) || tr('clube.unavailable');
  }

  private draw(content: Markup): void {
    redraw(this.dialog, content);
  }

  private render(): void {
    const { state, account, request, message, charge, pixTerms, typed } = this;
    if (!state) {
      this.draw(noClubHtml(this.error));
      return;
    }
    const channel = clubeChannel();
    // The account's own record goes before `state.me`, which is only as new as the last reload. On
    // the site the product is null, and the price then comes from the state.
    this.draw(
      clubeHtml({
        state,
        channel,
        busy: request.busy,
        message,
        charge,
        club: account.user?.clube ?? state.me,
        product: channel === 'site' ? null : (this.store()?.clubeSub ?? null),
        isSignedIn: account.loggedIn,
        payer: pixTerms?.ask ? typed : null,
      }),
    );
  }

  private onTyped(field: HTMLInputElement): void {
    if (field.id === 'clube-name') this.typed.name = field.value;
    if (field.id !== 'clube-cpf') return;
    // The mask is written back into the field first, so the CPF is kept in its masked form.
    writeMasked(field, maskCpf);
    this.typed.cpf = field.value;
  }

  private say(message: string): void {
    this.message = message;
    this.render();
  }

  /** The buttons wait with it. */
  private ask<Answer>(send: () => Promise<Answer>): Promise<Answer | undefined> {
    // Takes the old message away before it sends. Callers take undefined to mean that there was no
    // answer, and stop there without a message.
    return this.request.run(() => {
      this.say('');
      return send();
    });
  }

  private async claim(): Promise<void> {
    const gift = await clubeClaim(this.account);
    // A gift that was taken before is no failure: `ok` holds, and only the text differs.
    if (!gift.ok) return this.say(gift.error || tr('clube.claimFail'));
    const params = { gems: fmtAmount(gift.gems), more: containerText(gift) };
    this.say(gift.already ? tr('clube.claimAlready') : tr('clube.claimDone', params));
  }

  private async copy(): Promise<void> {
    const button = this.dialog.querySelector('[data-act="copy"]');
    if (!this.charge || !button) return;
    // Where the clipboard refuses, the code is selected, ready to be copied by hand.
    if (await copyText(this.charge.code)) setText(button, tr('clube.copied'));
    else elById<HTMLTextAreaElement>('clube-code').select();
  }

  // Through an app store

  private async buy(): Promise<void> {
    const store = this.store();
    if (!store) return;
    // An error thrown by the store becomes an ordinary answer, so the steps below handle both
    // alike.
    const failed = { ok: false, error: tr('clube.storeFail'), pending: false, cancelled: false };
    const answer = await this.ask(() => store.buySub().catch(() => failed));
    if (!answer) return;
    // The state is fetched before the message, because `say` draws both together.
    await this.reload();
    if (answer.ok) {
      this.say(tr('clube.welcome'));
      this.onJoined();
    } else if (answer.pending) this.say(tr('clube.pending'));
    else this.say(answer.cancelled ? '' : answer.error || tr('clube.failDone'));
  }

  private async restore(): Promise<void> {
    const down = { ok: false, found: 0, error: tr('clube.storeDown') };
    // `down` stands in only where there is no store at all.
    const answer = await this.ask(async () => this.store()?.restore() ?? down);
    if (!answer) return;
    await this.reload();
    if (!answer.ok) return this.say(answer.error || tr('clube.restoreFail'));
    // The account's record decides which text is shown, not the number that the store found.
    this.say(tr(this.account.user?.clube?.active ? 'clube.restored' : 'clube.restoreNone'));
  }

  private manage(): void {
    const store = this.store();
    // The store's own way goes first. Apple's page is the fallback, and without an address nothing
    // opens.
    if (store?.manage) store.manage();
    else if (APPLE_SUBSCRIPTIONS_PAGE) open(APPLE_SUBSCRIPTIONS_PAGE, '_blank', 'noopener');
  }

  // By Pix

  private async payPix(): Promise<void> {
    const { account, state } = this;
    if (!state?.pixItem) return;
    // The first press fetches the terms, and later ones use them again. If a payer is asked for,
    // that press only brings up the fields; if not, it goes on to pay.
    if (!this.pixTerms) {
      const view = await shop(account);
      if (typeof view === 'string') return this.say(view);
      this.pixTerms = { pix: view.pix, ask: view.askPayer };
      // The fields have appeared, and the next press pays.
      if (this.pixTerms.ask) return this.render();
    }
    if (!this.pixTerms.pix) return this.say(tr('clube.pixDown'));
    // Noted before the request, since the account can change while it runs and the charge belongs
    // to whoever pressed.
    const { user } = this;
    const { name, cpf } = this.typed;
    const { pixItem } = state;
    const reply = await this.ask(() => createPix(account, pixItem, cpf, name));
    if (!reply) return;
    if (reply.ok) this.takeCharge(reply, pixItem, user);
    else if (account.playerKey === user) this.say(reply.error || tr('clube.pixFail'));
  }

  private takeCharge(reply: ReplyOf<'POST /api/shop/pix'>, item: string, user: string): void {
    const { paymentId: id, qr, copyPaste: code, value } = reply;
    const at = Date.now();
    const [exp, before, extra] = [at + PIX_LIFETIME_MS, NO_SNAPSHOT, NO_EXTRA];
    const charge = { id, item, user, at, exp, qr, code, cc: '', value, before, extra };
    // Kept before the player is compared, so that somebody who has left meanwhile finds the charge
    // on coming back.
    pixCharges.keep(charge);
    if (this.account.playerKey !== user) return;
    this.charge = charge;
    this.render();
    // On a closed sheet there is nothing to scroll to, and the next opening starts the watch.
    if (!this.isOpen) return;
    this.dialog.querySelector('.club-pix')?.scrollIntoView({ block: 'nearest' });
    this.watchCharge();
  }

  private watchCharge(): void {
    // Ends the last timer first, so two never run side by side. Without a charge this is all that
    // happens.
    clearInterval(this.watch);
    // A race that begins closes the sheet too, and the next opening asks first.
    const ask = () => (this.isOpen ? void this.followCharge() : clearInterval(this.watch));
    if (this.charge) this.watch = setInterval(ask, ASK_EVERY_MS);
  }

  /** Only a "no" from after its hour ends a charge: the bank may have taken the money in the last seconds. */
  private async followCharge(): Promise<void> {
    const { charge } = this;
    if (!charge) return;
    // Measured before the question is sent. A "no" to a question from two seconds before the end
    // keeps the charge; the one asked five seconds later can end it.
    const isOver = Date.now() - charge.at >= PIX_LIFETIME_MS;
    const { paid: isPaid } = await checkPix(this.account, charge.id);
    // Nothing changes if another charge took this one's place during the wait, or if no answer
    // came, which is null.
    if (this.charge !== charge || isPaid === null || (!isPaid && !isOver)) return;
    this.charge = null;
    pixCharges.forget(charge.id);
    // With the charge gone this only stops the timer.
    this.watchCharge();
    if (isPaid) await this.reload();
    // After an unpaid end the empty message still redraws, which takes the code away and brings
    // the Pix button back.
    this.say(isPaid ? tr('clube.pixPaid') : '');
  }
}
