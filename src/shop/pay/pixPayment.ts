/**
 * Paying by Pix: the charge with its QR code and its hour, and asking the server until it is paid. Leaving the sheet
 * ends the questions, not the charge.
 */
import { checkPix, createPix } from '@/account/api/money/payments';
import { refresh } from '@/account/client/session';
import { elById, isUnhidden, onClick, onSubmit, setShown } from '@/base/dom/elements';
import { copyText } from '@/base/dom/handOver';
import { html, setText } from '@/base/dom/html';
import { maskField } from '@/base/dom/maskedField';
import { SECOND_MS } from '@/base/durations';
import { twoDigits } from '@/base/maths';
import { fmtBRL } from '@/economy/currency';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { pixelPurchase } from '@/site/ads/adsPixel';
import type { ShopEntry } from '../catalogue/shopEntry';
import type { ShopUi } from '../ShopUi';
import { renderBuy, repaintBuy } from '../sheet/buyArea';
import { celebrate, takeSnapshot } from '../sheet/celebration';
import { openSheet, show } from '../sheet/itemSheet';
import { stopPoll } from '../shopState';
import { NO_EXTRA } from './openPayments';
import { maskCpf } from './payerFields';
import { type OpenPixCharge, PIX_LIFETIME_MS, pixCharges, qrAddress, reusableCharge } from './pixCharges';
import './pay.lazy.css';

/**
 * While the shop is in view, a charge is asked about every 5 seconds until it is three minutes
 * old, then every 12. With the page or the shop hidden it is every 20.
 */
const ASK = { firstMs: 5000, soonMs: 5000, laterMs: 12_000, hiddenMs: 20_000, laterAfterMs: 180_000 } as const;
/** After that, the player may have paid and be wondering. */
const SLOW_AFTER_MS = 60_000;

const fieldValue = (id: string) => elById<HTMLInputElement>(id).value;

/** The sheet's main button. Where the payer has to be named, the first press asks who it is. */
export function buyByPix(shop: ShopUi): void {
  const form = elById('shop-form');
  // The second press finds the form shown and goes on to pay, as does submitting the form itself.
  if (shop.stock.askPayer && !isUnhidden(form)) {
    setShown(form, true);
    elById('shop-name').focus();
    return;
  }
  void pay(shop);
}

/**
 * Shows the kept charge for this item if there is one, or else has the server make one, keeps it
 * and shows it. The player may close the sheet, choose another item or be signed out during the
 * request, so what the sheet shows is checked again after it.
 */
export async function pay(shop: ShopUi): Promise<void> {
  const { selected: entry, stock, account, payment, coupon } = shop;
  const { playerKey: user } = account;
  // A second press while the request is under way would make a second charge.
  if (!entry || !user || payment.requested === entry.id) return;
  const isTopUp = entry.kind === 'coins';
  // A creator's code counts for gem packs only. A charge that was made under another code is not
  // reused.
  const creator = isTopUp ? coupon.code : '';
  // Without pixCheck the server cannot be asked about a single charge, so none is kept or looked
  // for.
  const known = stock.pixCheck && reusableCharge(user, entry.id, creator);
  if (known) return showCharge(shop, entry, known);

  // Read before the request, because the shop's own fields may belong to another item by the time
  // the answer comes.
  takeSnapshot(shop);
  const [before, extra] = [shop.before, isTopUp ? coupon.extra : NO_EXTRA];
  payment.requested = entry.id;
  renderBuy(shop);
  const reply = await createPix(account, entry.id, fieldValue('shop-cpf'), fieldValue('shop-name'), creator);
  // Another item may have been requested meanwhile, and its mark must stay.
  if (payment.requested === entry.id) payment.requested = '';
  const isStillOpen = shop.selected?.id === entry.id && account.playerKey === user;
  if (!reply.ok || !before) {
    const why = (!reply.ok && reply.error) || tr('loja.pix.fail');
    if (isStillOpen) renderBuy(shop, () => html`<span class="bad">${why}</span>`);
    // Also for whoever has been signed out by the answer: the button still says that it is busy.
    else repaintBuy(shop);
    return;
  }

  const at = Date.now();
  const { paymentId: id, copyPaste: code, creator: cc, qr, value } = reply;
  const charge = { id, item: entry.id, user, at, exp: at + PIX_LIFETIME_MS, before, extra, qr, code, cc, value };
  // Kept before the sheet is looked at: a charge whose sheet was closed during the request can
  // still be paid, and is found at a later opening.
  if (stock.pixCheck) pixCharges.keep(charge);
  const bought = { value: value || entry.price, content_id: entry.id, content_name: entry.name };
  pixelPurchase('InitiateCheckout', bought);
  if (!isStillOpen) return;
  renderBuy(shop);
  showCharge(shop, entry, charge);
}

function showCharge(shop: ShopUi, entry: ShopEntry, charge: OpenPixCharge): void {
  const { id, at, exp, qr, code, value, before, extra } = charge;
  stopPoll(shop.payment);
  shop.payment.paymentId = id;
  // The charge's own time, not the present one. Shown again after ten minutes, it counts down from
  // 50:00 and is called slow at once.
  shop.payment.payStarted = at;
  shop.payment.expires = exp;
  shop.payment.expired = false;
  // What the account had before this charge, so that the celebration counts from there and not
  // from the moment it was shown again.
  shop.before = before;
  shop.creatorExtra = extra;
  show(shop, 'pay');
  setText(elById('pay-title'), dataText(entry.name));
  setText(elById('pay-value'), fmtBRL(value || (entry.price ?? 0)));
  elById<HTMLImageElement>('shop-qr').src = qr && qrAddress(qr);
  setShown(elById('shop-qr-card'), qr !== '');
  elById<HTMLTextAreaElement>('shop-code').value = code;
  setText(elById('shop-copy'), tr('loja.pix.copy'));
  waiting(shop);
  startPoll(shop, entry, id, ASK.firstMs);
  // The interval first fires after a second, so the first time is painted by hand.
  tick(shop, entry, id);
  shop.payment.timer = setInterval(() => tick(shop, entry, id), SECOND_MS);
}

function tick(shop: ShopUi, entry: ShopEntry, id: string): void {
  const { expires, payStarted } = shop.payment;
  const left = Math.max(0, expires - Date.now());
  // Rounded up, so 59,400 ms read as 01:00, and 00:00 appears only when nothing is left.
  const seconds = Math.ceil(left / SECOND_MS);
  setText(elById('pay-timer'), `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`);
  if (left === 0) {
    clearInterval(shop.payment.timer);
    // Asks at once instead of waiting out the delay. This question starts after the end, so its
    // "no" may expire the charge.
    startPoll(shop, entry, id, 0);
  } else if (Date.now() - payStarted > SLOW_AFTER_MS) waiting(shop);
}

function say(text: string, isWaiting: boolean): void {
  const status = elById('shop-status');
  status.classList.toggle('live', isWaiting);
  setText(status, text);
}

export function waiting({ payment }: Pick<ShopUi, 'payment'>): void {
  // Being offline is told before slowness, since no answer can come until the connection is back.
  const isSlow = Date.now() - payment.payStarted > SLOW_AFTER_MS;
  say(tr(navigator.onLine === false ? 'loja.pix.offline' : isSlow ? 'loja.pix.slow' : 'loja.pix.waiting'), true);
}

/** The next question is asked after the delay, and any other that is open is forgotten. */
export function startPoll(shop: ShopUi, entry: ShopEntry, id: string, delayMs: number): void {
  const { payment } = shop;
  clearTimeout(payment.poll);
  // Clearing the timeout cannot call back a question that is already on its way. The raised number
  // makes its answer count for nothing.
  const turn = ++payment.pollGen;
  payment.poll = setTimeout(() => void ask(shop, entry, id, turn), delayMs);
}

async function ask(shop: ShopUi, entry: ShopEntry, id: string, turn: number): Promise<void> {
  const { payment, account, stock } = shop;
  // The bank may have taken the money in the last seconds, so only a "no" from after them ends the charge.
  const isOver = Date.now() >= payment.expires;
  // A server that cannot be asked about a charge shows it in the account, and the shop looks there.
  const { paid } = stock.pixCheck ? await checkPix(account, id) : await refresh(account).then(() => ({ paid: false }));
  // During the wait a newer question may have been planned or another charge shown; this answer
  // then belongs to neither.
  if (turn !== payment.pollGen || payment.paymentId !== id) return;
  if (paid) return celebrate(shop, entry);
  // Strictly false: a question that failed is no "no", and is asked again.
  if (isOver && paid === false) return expire(shop);
  waiting(shop);
  startPoll(shop, entry, id, nextDelay(shop));
}

function nextDelay({ payment, root }: ShopUi): number {
  // A hidden page or shop comes first, whatever the age of the charge. Coming back does not wait
  // out the 20 seconds, as askAtOnce starts a new question.
  if (document.hidden || !isUnhidden(root)) return ASK.hiddenMs;
  return Date.now() - payment.payStarted < ASK.laterAfterMs ? ASK.soonMs : ASK.laterMs;
}

function expire({ payment }: ShopUi): void {
  stopPoll(payment);
  // From here on the copy button opens the item's sheet again, and returning to the page asks
  // nothing more.
  payment.expired = true;
  say(tr('loja.pix.expired'), false);
  setText(elById('shop-copy'), tr('loja.pix.again'));
}

function selectCode(): void {
  const code = elById<HTMLTextAreaElement>('shop-code');
  code.focus({ preventScroll: true });
  code.select();
}

async function copy(shop: ShopUi): Promise<void> {
  // The code is of no use any more, so the press leads back to the item, where a new charge can be
  // made.
  if (shop.payment.expired && shop.selected) return openSheet(shop, shop.selected);
  const copied = await copyText(fieldValue('shop-code'));
  elById('shop-code').classList.toggle('by-hand', !copied);
  // Where the clipboard is refused, the code is left selected for the player to copy by hand.
  if (!copied) selectCode();
  setText(elById('shop-copy'), tr(copied ? 'loja.pix.copied' : 'loja.pix.copyManual'));
}

/** The player comes back from the bank's app: the answer may be there. */
function askAtOnce(shop: ShopUi): void {
  const { payment, selected } = shop;
  if (!document.hidden && selected && payment.paymentId && !payment.expired) {
    startPoll(shop, selected, payment.paymentId, 0);
  }
}

/**
 * To be called once for a shop: the listeners on the document and the window are not removed here.
 */
export function bindPix(shop: ShopUi): void {
  maskField(elById('shop-cpf'), maskCpf);
  onSubmit(elById('shop-form'), () => buyByPix(shop));
  onClick('shop-copy', () => void copy(shop));
  onClick('shop-code', selectCode);
  document.addEventListener('visibilitychange', () => askAtOnce(shop));
  addEventListener('online', () => askAtOnce(shop));
}
