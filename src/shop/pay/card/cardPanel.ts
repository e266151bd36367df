/** The panel on which a card is paid: its fields, its buttons and what it says. */
import { privacyPageUrl, termsPageUrl } from '@/account/terms/termsPages';
import { elById, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { maskField } from '@/base/dom/maskedField';
import { fmtBRL } from '@/economy/currency';
import { tr, trHtml } from '@/shell/text/texts';
import { type Buyer, digitsOf, maskCpf, maskPhone, type TypedCard } from '../payerFields';

/**
 * Both are painted alike, whichever one the panel shows, because `pbSubmit` reads the disabled
 * state of `card-pay-frame` to decide whether it may start.
 */
const PAY_BUTTONS = ['card-pay', 'card-pay-frame'] as const;
const DIGITS_ONLY = ['card-number', 'card-month', 'card-year', 'card-cvv'] as const;
/**
 * `readCard` takes the values apart by position, so the order here must match its names. The
 * holder comes last and is left out of the digit mask because it is a name.
 */
const CARD_FIELDS = [...DIGITS_ONLY, 'card-holder'] as const;

const field = (id: string) => elById<HTMLInputElement>(id);

/**
 * CPF and phone come back as they stand in their fields, mask included; `payWithCard` reduces them
 * to digits before sending.
 */
export function readBuyer(): Buyer {
  const [name, cpf, phone, email] = ['name', 'cpf', 'phone', 'email'].map((part) => field(`buyer-${part}`).value);
  // Runs of spaces inside the name shrink to one: "  Ana   Lima " becomes "Ana Lima".
  return { name: name.trim().replace(/\s+/g, ' '), cpf, phone, email: email.trim() };
}

export function readCard(): TypedCard {
  const [number, month, year, cvv, holder] = CARD_FIELDS.map((id) => field(id).value);
  return { number, month, year, cvv, holder: holder.trim() };
}

/**
 * The buyer's fields stay filled, so another attempt needs just the card again. `payWithCard` has
 * to take the holder before it calls this.
 */
export function emptyCard(): void {
  for (const id of CARD_FIELDS) field(id).value = '';
}

/** `wait` pulses. */
export function say(text: string, kind: '' | 'wait' | 'error' | 'ok' = ''): void {
  const status = elById('card-status');
  // Replacing the whole class drops the tone of the previous message.
  status.className = kind === 'wait' ? 'live' : kind;
  setText(status, text);
}

/** Without a price, the button is busy. */
export function paintPayButtons(amount: number | null, canPay = amount !== null): void {
  for (const id of PAY_BUTTONS) {
    elById<HTMLButtonElement>(id).disabled = !canPay;
    setText(elById(id), amount === null ? tr('pay.processing') : tr('pay.payAmount', { price: fmtBRL(amount) }));
  }
}

/** One provider reads the card from the panel's own form; the other has a page of its own for it, and asks for no phone. */
export function paintPanel({ name, amount, inFrame }: { name: string; amount: number; inFrame: boolean }): void {
  setText(elById('card-amount'), fmtBRL(amount));
  setText(elById('card-sub'), tr('pay.cashCard', { name }));
  setShown(elById('card-form'), !inFrame);
  setShown(elById('buyer-phone-label'), !inFrame);
  setShown(elById('card-pay-frame'), inFrame);
  const link = (address: string, text: string) => html`<a href="${address}" target="_blank" rel="noopener">${text}</a>`;
  const links = [link(privacyPageUrl(), tr('pay.privacy')), ' · ', link(termsPageUrl(), tr('pay.terms'))];
  setHtml(elById('card-legal'), html`${trHtml(inFrame ? 'pay.legalPagbank' : 'pay.legalAppmax')} ${links}`);
}

export function maskFields(): void {
  maskField(field('buyer-cpf'), maskCpf);
  maskField(field('buyer-phone'), maskPhone);
  for (const id of DIGITS_ONLY) maskField(field(id), digitsOf);
}
