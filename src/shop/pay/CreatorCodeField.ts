/**
 * The field for a creator's code on the sheet of a gem pack: what the code adds, whom the player supports already, and
 * the price that goes with it. The server quotes each code against the pack on show.
 */
import type { AccountClient } from '@/account/AccountClient';
import { creatorQuote } from '@/account/api/money/creatorCodes';
import { apoio } from '@/account/api/money/creatorSupport';
import { referralCode } from '@/account/client/deviceId';
import { BUYER_BONUS_PCT, isCreatorCode, maskCode } from '@/account/creator/creatorCode';
import { elById, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, setHtml } from '@/base/dom/html';
import { serverNow } from '@/base/serverClock';
import { fmtAmount, fmtBRL } from '@/economy/currency';
import { isStoreBuild } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { tr, trHtml } from '@/shell/text/texts';
import { reaisOf } from '@/shop/catalogue/shopEntry';
import type { CreatorQuote, SupportQuote } from '../catalogue/paymentRecords';
import type { ShopEntry } from '../catalogue/shopEntry';
import { type CreatorExtra, NO_EXTRA } from './openPayments';
import '@/account/creator/creatorTexts';

const TYPING_MS = 380;
/** The creators of this generation are shown in place of the field. */
const SHOWN_GENERATION = 2;

type Tone = 'good' | 'bad' | '';

const plus = (pct: number, gems: number) => trHtml('criador.cpPlus', { pct, gems: fmtAmount(gems) });

function linkedText({ code, first, bonusPct, bonusGems }: CreatorQuote): HtmlValue {
  const then = bonusPct ? plus(bonusPct, bonusGems) : first && trHtml('criador.cpFirstDouble');
  return [trHtml('criador.cpSupporting', { name: code }), then && [' · ', then]];
}

function validText(quote: CreatorQuote): HtmlValue {
  const { code, first, off, linked, bonusPct, bonusGems } = quote;
  if (linked) return linkedText(quote);
  if (first) return trHtml('criador.cpFirst', { code });
  if (off) return trHtml('criador.cpOff', { code, off });
  return trHtml('criador.cpValid', { code, plus: plus(bonusPct || BUYER_BONUS_PCT, bonusGems) });
}

export class CreatorCodeField {
  private readonly block = elById('sheet-creator');
  private readonly input = elById<HTMLInputElement>('sheet-creator-code');
  private readonly status = elById('sheet-creator-status');

  private entry: ShopEntry | null = null;
  private quote: CreatorQuote | null = null;
  /** The support that is shown in place of the field. */
  private support: SupportQuote | null = null;
  /** What the quote answers: the account, the pack and the code. */
  private quotedKey = '';
  private typing: ReturnType<typeof setTimeout> | undefined;
  private asked = 0;
  /** The code came with the link that brought the player here, and nobody has typed it. */
  private isFilledIn = false;
  /** The player has typed, or the link's code does not apply. */
  private isSettled = false;

  constructor(private readonly account: AccountClient) {
    this.input.addEventListener('input', () => this.onTyped());
  }

  /** For gem packs, where Pix is taken. */
  show(entry: ShopEntry, takesPix: boolean): void {
    const applies = entry.kind === 'coins' && takesPix && !isStoreBuild() && this.account.loggedIn;
    setShown(this.block, applies);
    this.entry = applies ? entry : null;
    if (!applies) return;
    const referral = referralCode();
    if (!this.isSettled && this.input.value === '' && isCreatorCode(referral)) {
      this.input.value = referral.toUpperCase();
      this.isFilledIn = true;
    }
    void this.ask();
  }

  hide(): void {
    setShown(this.block, false);
    this.entry = null;
  }

  /** What goes with the payment: the accepted code, or nothing. */
  get code(): string {
    return this.validQuote()?.code ?? '';
  }

  /** What the celebration names. */
  get extra(): CreatorExtra {
    if (this.support) return { gems: this.support.gems, name: this.support.name };
    const quote = this.validQuote();
    return quote?.bonusGems ? { gems: quote.bonusGems, name: quote.code } : NO_EXTRA;
  }

  /** In reais. */
  priceFor(entry: ShopEntry): number {
    const quoted = entry.id === this.entry?.id ? this.validQuote()?.price : undefined;
    return quoted ?? reaisOf(entry);
  }

  private validQuote(): CreatorQuote | null {
    const { quote, quotedKey, entry } = this;
    return quote?.valid && entry && quotedKey === this.keyFor(this.input.value) ? quote : null;
  }

  private keyFor(code: string): string {
    return [this.account.playerKey, this.entry?.id, code].join('|');
  }

  private onTyped(): void {
    const code = maskCode(this.input.value.toUpperCase());
    if (code !== this.input.value) this.input.value = code;
    this.isFilledIn = false;
    this.isSettled = true;
    clearTimeout(this.typing);
    this.typing = setTimeout(() => void this.ask(), TYPING_MS);
  }

  private async ask(): Promise<void> {
    const { entry, account } = this;
    if (!entry) return;
    const code = this.input.value;
    const key = this.keyFor(code);
    if (key === this.quotedKey && this.quote) return this.paint();
    const turn = ++this.asked;
    const isLate = () => turn !== this.asked || this.entry?.id !== entry.id;
    this.say(code !== '' && tr('criador.cpChecking'), '');

    const reply = await creatorQuote(account, entry.id, code);
    if (isLate()) return;
    if (this.isFilledIn && !reply.net && !(reply.ok && reply.valid)) return this.dropReferral();
    if (!reply.ok) {
      this.quote = null;
      this.support = null;
      this.quotedKey = '';
      this.say(reply.error, 'bad');
      return;
    }
    const support = reply.apoio ?? (reply.valid ? null : await this.supportFor(entry));
    if (isLate()) return;
    this.quote = reply;
    this.support = support;
    this.quotedKey = key;
    this.paint();
  }

  /** That it does not apply is nobody's mistake. */
  private dropReferral(): Promise<void> {
    this.input.value = '';
    this.isFilledIn = false;
    this.isSettled = true;
    return this.ask();
  }

  /** What supporting a partner creator adds to this pack, when the quote does not say. */
  private async supportFor({ amount = 0 }: ShopEntry): Promise<SupportQuote | null> {
    const supporting = switchOn('criadores2') ? (await apoio(this.account))?.supporting : undefined;
    if (supporting?.v !== SHOWN_GENERATION || supporting.until <= serverNow()) return null;
    const { name, until, bonusUsed, bonusPct } = supporting;
    const pct = bonusUsed ? 0 : bonusPct;
    return { name, until, pct, gems: Math.round((amount * pct) / 100) };
  }

  private say(text: HtmlValue, tone: Tone): void {
    setHtml(this.status, html`${text}`);
    this.status.dataset.tone = tone;
  }

  private paint(): void {
    const { entry, quote, support } = this;
    if (!entry) return;
    const isValid = quote?.valid === true;
    this.block.classList.toggle('is-linked', support !== null || (isValid && quote.linked));
    this.paintPrice(entry, isValid ? quote : null);
    const tester = isValid && entry.tprice && entry.tprice < (entry.price ?? 0) && [' ', tr('criador.cpTester')];
    if (support) {
      const then = support.pct > 0 && [' · ', plus(support.pct, support.gems)];
      this.say([trHtml('criador.cpSupporting', { name: support.name }), then, tester], 'good');
    } else if (isValid) {
      this.say([validText(quote), tester], 'good');
    } else {
      this.say(tr('criador.cpAsk'), '');
    }
  }

  /** A lower price stands behind the one that it takes the place of. */
  private paintPrice(entry: ShopEntry, quote: CreatorQuote | null): void {
    const price = this.priceFor(entry);
    const old = quote ? (quote.off ? quote.list : 0) : (entry.price ?? 0);
    setHtml(elById('sheet-price'), html`${old > price && html`<s>${fmtBRL(old)}</s> `}${fmtBRL(price)}`);
  }
}
