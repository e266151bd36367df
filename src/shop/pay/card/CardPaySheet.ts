/** The view of the item's sheet on which a card is paid: what it remembers, opening and closing it. */
import type { AccountClient } from '@/account/AccountClient';
import { cardInfo } from '@/account/api/money/payments';
import { elById, onClick, setShown } from '@/base/dom/elements';
import { isStoreBuild } from '@/shell/appShell';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import type { CardInfoReply } from '../../catalogue/paymentRecords';
import type { ShopEntry } from '../../catalogue/shopEntry';
import type { OpenPayment } from '../openPayments';
import type { CardOrderId } from './cardOrders';
import { emptyCard, maskFields, paintPanel, paintPayButtons, say } from './cardPanel';
import { stopWatch, watchOrder } from './cardPayment';
import { ensureScript, mountFrame, onCardForm, onFrameMessage, pbSubmit } from './cardProviders';
import '../../texts/purchaseTexts';

/** What a payment is celebrated by. */
type PaymentBasis = Pick<OpenPayment, 'before' | 'extra'>;

/** To the page that holds the card: the provider's key, "encrypt it" and "empty the fields". */
type FrameMessage = { t: 'pk'; key: string } | { t: 'go' } | { t: 'clear' };

interface Purchase {
  /** In reais. */
  price: number;
  /** The creator's, or empty. */
  code: string;
  basis: PaymentBasis;
}

export class CardPaySheet {
  /** The provider, or null while there is none. */
  info: CardInfoReply | null = null;
  private loading: Promise<void> | undefined;

  /** What is being paid, or null while the panel is closed. */
  entry: ShopEntry | null = null;
  amount = 0;
  code = '';
  basis: PaymentBasis | null = null;

  /** A payment has been sent, or its order is being watched. */
  inFlight = false;
  /** 0 while there is none. */
  order: CardOrderId = 0;
  started = 0;
  watch: ReturnType<typeof setTimeout> | undefined;
  watchTurn = 0;

  /** Whether one provider's script is loaded, and what it told of the device. */
  script: Promise<boolean> | undefined;
  ip = '';
  /** The other's page. */
  frame: HTMLIFrameElement | null = null;
  /** Ends the wait for either. */
  reading: ReturnType<typeof setTimeout> | undefined;

  onPaid: (entry: ShopEntry) => void = () => {};
  onBack: () => void = () => {};

  constructor(readonly account: AccountClient) {
    maskFields();
    elById('card-form').addEventListener('submit', (event) => onCardForm(this, event));
    onClick('card-pay-frame', () => pbSubmit(this));
    onClick('card-back', () => this.onBack());
    addEventListener('message', (event) => onFrameMessage(this, event));
    document.addEventListener('visibilitychange', () => {
      if (!document.hidden && this.order && this.inFlight) watchOrder(this, 0);
    });
  }

  get available(): boolean {
    return this.info !== null && this.account.loggedIn;
  }

  get isPagbank(): boolean {
    return this.info?.provider === 'pagbank';
  }

  get who(): 'PagBank' | 'Appmax' {
    return this.isPagbank ? 'PagBank' : 'Appmax';
  }

  /** Whether cards pay for this entry. */
  takes({ kind }: ShopEntry): boolean {
    const isSold = kind === 'coins' || (kind === 'bundle' && this.info?.bundles === true);
    return isSold && this.available && !isStoreBuild();
  }

  load(): Promise<void> {
    this.loading ??= this.askProvider().finally(() => {
      this.loading = undefined;
    });
    return this.loading;
  }

  private async askProvider(): Promise<void> {
    const info = this.account.loggedIn ? await cardInfo(this.account) : null;
    const canRead = info?.provider === 'pagbank' ? info.publicKey : info?.script && info.externalId;
    this.info = info?.on && canRead ? info : null;
  }

  async open(entry: ShopEntry, { price, code, basis }: Purchase): Promise<void> {
    const { info, isPagbank } = this;
    if (!info) return;
    this.close();
    // One provider knows nothing of creators, and charges the plain price.
    const amount = isPagbank ? price : (entry.price ?? 0);
    this.entry = entry;
    this.amount = amount;
    this.basis = basis;
    this.code = isPagbank ? code : '';
    paintPanel({ name: dataText(entry.name), amount, inFrame: isPagbank });
    paintPayButtons(amount);
    setShown(elById('sheet-card'), true);
    elById('sheet-card').scrollTop = 0;
    const email = elById<HTMLInputElement>('buyer-email');
    email.value ||= info.email;
    if (isPagbank) mountFrame(this);

    const resting = info.sandbox ? tr('pay.sandbox', { who: this.who }) : '';
    const payButton = elById<HTMLButtonElement>('card-pay');
    payButton.disabled = true;
    say(resting || tr('pay.loading'), resting ? '' : 'wait');
    const isReady = await ensureScript(this);
    if (this.entry !== entry) return;
    if (!isReady) return say(tr('pay.cantLoad'), 'error');
    payButton.disabled = false;
    say(resting);
    const name = elById<HTMLInputElement>('buyer-name');
    if (!isPagbank) (name.value ? elById('card-number') : name).focus({ preventScroll: true });
  }

  /** An order that is still open stays on the device. */
  close(): void {
    if (!this.entry) return;
    stopWatch(this);
    clearTimeout(this.reading);
    emptyCard();
    this.tellFrame({ t: 'clear' });
    this.frame?.remove();
    setShown(elById('sheet-card'), false);
    this.entry = null;
    this.order = 0;
    this.inFlight = false;
    this.frame = null;
    this.basis = null;
  }

  /** Its sandbox leaves the page without an origin that could be named. */
  tellFrame(message: FrameMessage): void {
    this.frame?.contentWindow?.postMessage(message, '*');
  }
}
