/** The dialog in which a player gives a friend something of the shop, and sees what became of earlier gifts. */
import { friends } from '@/account/api/company/social';
import { giftAct, giftList } from '@/account/api/money/economy';
import { shop } from '@/account/api/money/shop';
import { withNonce } from '@/account/client/withNonce';
import { whileDisabled } from '@/account/formControls';
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onPressIn } from '@/base/dom/elements';
import { type HtmlValue, html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import type { Game } from '@/core/Game';
import { tr } from '@/shell/text/texts';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { fmtAmount, walletAmount } from '../currency';
import {
  counterText,
  dialogHtml,
  type GiftChoice,
  type GiftOffer,
  type GiftPress,
  type GiftTab,
  historyHtml,
  noteHtml,
  sentHtml,
  stepHtml,
} from './giftSteps';
import './gifts.lazy.css';

/** What is decided already when the dialog opens: the friend on a profile, the item in the shop. */
export interface GiftVisit {
  to?: string;
  item?: string;
}

const NOTHING_CHOSEN: GiftChoice = { to: '', item: null, msg: '' };

export class GiftUi {
  private root: HTMLElement | null = null;
  private choice = NOTHING_CHOSEN;
  private offer: GiftOffer | null = null;
  private tab: GiftTab = 'send';
  /** How the last act went; the next drawing shows it once. */
  private note = '';
  /** A gift is being sent, or taken back. */
  private errand = new OneAtATime();

  /** What the buttons do, by their `data-gf`. Their `data-v` says to whom or what. */
  private readonly presses: Readonly<Record<GiftPress, (value: string) => unknown>> = {
    close: () => this.close(),
    tab: (tab) => {
      this.tab = tab === 'history' ? 'history' : 'send';
      this.render();
    },
    to: (to) => {
      this.choice = { ...this.choice, to };
      this.render();
    },
    item: (id) => {
      this.choose(id);
      this.render();
    },
    send: () => this.send(),
    cancel: (id) => this.cancel(id),
  };

  constructor(private readonly game: Game) {}

  async open({ to = '', item }: GiftVisit = {}): Promise<void> {
    const { account, commands } = this.game;
    if (!account.user) return commands.openAccount();
    this.choice = { ...NOTHING_CHOSEN, to };
    this.offer = null;
    this.tab = 'send';
    this.note = '';
    this.errand = new OneAtATime();
    const visit = this.mount();
    this.paint(html`<p>${tr('loja.gf.loading')}</p>`);

    const [list, stock, circle] = await Promise.all([giftList(account), shop(account), friends(account)]);
    if (visit.aborted) return;
    if (!list || typeof stock === 'string') {
      this.paint(html`<p>${tr('loja.gf.soon')}</p>`);
      return;
    }
    const catalog = stock.catalog.filter(({ id }) => list.items.includes(id));
    this.offer = {
      ...list,
      catalog,
      friends: typeof circle === 'string' ? [] : circle.friends.map(({ name }) => name),
    };
    if (item) this.choose(item);
    if (item && !this.choice.item) this.note = tr('loja.gf.notGiftable');
    this.render();
  }

  /** Also when another player comes. */
  close(): void {
    dropDialog(this.root);
    this.root = null;
  }

  private mount(): AbortSignal {
    this.close();
    const root = mountMarkup(
      html`<div class="support hidden" id="gifts"><div class="dialog" role="dialog" aria-modal="true" aria-labelledby="gf-title"></div></div>`,
    );
    this.root = root;
    const close = () => this.close();
    onPressIn(root, 'data-gf', this.presses, ({ dataset }) => (this.errand.busy ? null : (dataset.v ?? '')));
    root.addEventListener('input', ({ target }) => {
      if (target instanceof HTMLInputElement) this.type(target);
    });
    const visit = openDialog(root, { onEscape: close, onBackdrop: close, isOwn: true });
    visit.addEventListener('abort', close);
    return visit;
  }

  private paint(body: HtmlValue): void {
    const card = this.root?.firstElementChild;
    if (card) redraw(card, dialogHtml(this.tab, body));
  }

  private render(): void {
    const { offer, tab, choice, note } = this;
    if (!offer) return;
    this.note = '';
    const gems = walletAmount(this.game.account.user, 'gems');
    this.paint([note && noteHtml(note), tab === 'history' ? historyHtml(offer) : stepHtml(offer, choice, gems)]);
  }

  private type(field: HTMLInputElement): void {
    const { msgMax } = this.offer?.limits ?? { msgMax: 0 };
    if (field.value.length > msgMax) field.value = field.value.slice(0, msgMax);
    this.choice = { ...this.choice, msg: field.value };
    setText(elById('gf-count'), counterText(field.value, msgMax));
  }

  private choose(id: string): void {
    this.choice = { ...this.choice, item: this.offer?.catalog.find((entry) => entry.id === id) ?? null };
  }

  /** Undefined when the player has closed the dialog, or left, before the answer came. */
  private async waitFor<Reply>(request: () => Promise<Reply>): Promise<Reply | undefined> {
    const { root } = this;
    const reply = await this.errand.run(request);
    return this.root === root ? reply : undefined;
  }

  /** A gift is sent under one key until the server has answered, so that it is paid once. */
  private async send(): Promise<void> {
    const { account } = this.game;
    const { to, item } = this.choice;
    const msg = this.choice.msg.trim();
    if (!to || !item) return;
    const sending = () =>
      withNonce(account, `gift ${to} ${item.id} ${msg}`, (rid) =>
        giftAct(account, { act: 'send', to, item: item.id, price: item.gems, msg, rid }),
      );
    const reply = await this.waitFor(() => whileDisabled('gf-send', sending()));
    if (!reply) return;
    if (reply.ok) {
      this.choice = { ...NOTHING_CHOSEN, to };
      this.paint(sentHtml(item, to));
      await this.reload();
    } else {
      if (reply.price) this.reprice({ ...item, gems: reply.price });
      this.note = reply.error || tr('loja.gf.failRetry');
      this.render();
    }
  }

  /** The shop sells it at another price by now. */
  private reprice(item: ShopEntry): void {
    const { offer, choice } = this;
    if (offer) this.offer = { ...offer, catalog: offer.catalog.map((entry) => (entry.id === item.id ? item : entry)) };
    this.choice = { ...choice, item };
  }

  private async cancel(id: string): Promise<void> {
    const reply = await this.waitFor(() => giftAct(this.game.account, { act: 'cancel', id }));
    if (!reply) return;
    await this.reload();
    if (!reply.ok) this.note = reply.error || tr('loja.gf.fail');
    else this.note = reply.back ? tr('loja.gf.cancelledN', { n: fmtAmount(reply.back) }) : tr('loja.gf.cancelled');
    this.render();
  }

  /** What was sent, and how many more may be. When it can't be told, the old list stays. */
  private async reload(): Promise<void> {
    const { offer, game } = this;
    void game.screens.mail.ui.refresh();
    const list = await giftList(game.account);
    if (list && offer && this.offer === offer) this.offer = { ...offer, ...list };
  }
}
