/** The sheet of one offer: what it is, on the player's own car if that can show it, and the two ways to pay. */
import { galpaoAct } from '@/account/api/money/economy';
import { withNonce } from '@/account/client/withNonce';
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { type HtmlValue, html, type Markup, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { amountHtml, type Currency, fmtAmount, missingText, walletAmount } from '@/economy/currency';
import { galpaoPreview } from '@/garage/preview/galpaoPreview';
import { stepPreview } from '@/garage/preview/itemPreview';
import { bindInspect } from '@/garage/showroom/inspectGestures';
import { showToast } from '@/hud/race/Notices';
import { coverScene } from '@/scenery/stages/stageCover';
import { icon } from '@/shell/look/icon';
import { tr, trHtml } from '@/shell/text/texts';
import { rarityColor, rarityLabel } from '../reveal/rarities';
import { revealQuick } from '../reveal/revealKit';
import { popSound } from '../reveal/revealSounds';
import type { GalpaoUi } from './GalpaoUi';
import type { GalpaoOffer } from './galpaoState';
import { kindText, offerName, offerPictureHtml, paintCard, previewKey } from './offerCards';

/** How long a refusal stands before the sheet shows the prices as they are now. */
const REFUSED_MS = 1600;
/**
 * A kind outside this list, or an offer without one, gets the text `galpao.pvMine` in a preview.
 */
const CAR_KINDS: readonly string[] = ['excl', 'cars', 'car'];
/** "Sakura · 2 de 5": only such an item has something to step through. */
const COUNTED_NAME = / · \d+ \S+ \d+$/;

/**
 * Serves both a press on a card and the redraw after a refused purchase. An offer that is missing,
 * still sealed or gone opens nothing.
 */
export function openSheet(ui: GalpaoUi, i: number): void {
  const { page, audio } = ui;
  const offer = ui.offerAt(i);
  if (!page || !offer?.rev || offer.gone) return;
  // Redrawing the offer that is already on show stays silent.
  if (ui.sheet?.i !== i) popSound(audio);
  // While the sheet is open, its root and listeners are reused for the next offer. `closeSheet`
  // sets this to null, so a later opening builds a new root.
  ui.sheet ??= { root: makeSheet(ui), i, turn: 0 };
  ui.sheet.i = i;
  // Tells one drawing from the next. If `buy` starts at turn 3 and another card is opened, the
  // turn is 4, and the timer `buy` left behind does nothing.
  ui.sheet.turn++;
  // Has to come before `sheetHtml`, which reads `ui.pv` and the preview's name.
  showOnCar(ui, previewKey(offer));

  const { root } = ui.sheet;
  root.style.setProperty('--rv', rarityColor(offer.r ?? ''));
  root.classList.toggle('gp-sh-pv', ui.pv);
  setHtml(root, sheetHtml(ui, offer));
  if (!ui.pv) scanThumbs(root);
  const close = () => closeSheet(ui);
  // `ui.pv` is read at the moment of the press: during a preview the backdrop does not close the
  // sheet, while Escape still does.
  openDialog(root, { onEscape: close, onBackdrop: () => ui.pv || close() });
}

/** The dialog outlives its offers, but not the screen. */
function makeSheet(ui: GalpaoUi): HTMLElement {
  const root = mountMarkup(
    html`<div class="support gp-sheet hidden" id="galpao-sheet" role="dialog" aria-modal="true" aria-labelledby="gp-sheet-name"></div>`,
  );
  // Listening on the root lets the buttons inside be redrawn without binding them again.
  root.addEventListener('click', ({ target }) => press(ui, target as Element));
  bindInspect(root, ui.game.rig, () => ui.pv, '.gp-sh-card');
  return root;
}

function press(ui: GalpaoUi, target: Element): void {
  // A press beside the buttons finds no dataset, so both names are undefined and nothing happens.
  const { buy: currency, a: action } = target.closest<HTMLElement>('[data-buy], [data-a]')?.dataset ?? {};
  if (currency) void buy(ui, currency as Currency);
  else if (action === 'sheet-close') closeSheet(ui);
  else if (action === 'earn') ui.leaveFor(() => void ui.game.screens.earn.ui.open('gold'));
  else if (action === 'prev' || action === 'next') {
    // The stepped name is written into the existing element. Redrawing the sheet would also wipe
    // the status line and enable the buttons of a purchase under way.
    stepPreview(ui.game, action === 'next' ? 1 : -1);
    const name = ui.sheet?.root.querySelector('.gp-step b');
    if (name) name.textContent = ui.game.garage.preview.pvName;
  }
}

/** The screen steps aside for the car, and comes back when there is nothing to show on it. */
function showOnCar(ui: GalpaoUi, item: string | null): void {
  // `pv` keeps the value from before the call, `ui.pv` gets the new one, and the two are compared
  // below.
  const { page, game, pv } = ui;
  ui.pv = item !== null && galpaoPreview(game, item);
  // The last item was on the car and this one can't be, so the old preview has to be ended
  // explicitly.
  if (pv && !ui.pv) galpaoPreview(game, null);
  // Going from one previewed item to another leaves cubes and cover as they are.
  if (!page || pv === ui.pv) return;
  page.cubes.pause(ui.pv);
  page.uncover();
  // The new cover's remover takes the place of the one just used, ready for the next preview.
  if (!ui.pv) page.uncover = coverScene();
}

export function closeSheet(ui: GalpaoUi): void {
  const { sheet } = ui;
  if (!sheet) return;
  // Cleared before anything else, so that a refusal's timer in `buy` sees that its sheet has gone.
  // A second call returns above.
  ui.sheet = null;
  showOnCar(ui, null);
  dropDialog(sheet.root);
  // The card that led here may have been painted anew.
  ui.cardAt(sheet.i)?.querySelector<HTMLElement>('.gp-face')?.focus({ preventScroll: true });
}

function stepHtml(name: string): HtmlValue {
  const button = (action: 'prev' | 'next', picture: string) =>
    html`<button type="button" class="ico-btn" data-a="${action}" aria-label="${tr(`galpao.${action}`)}">${icon(picture)}</button>`;
  return (
    COUNTED_NAME.test(name) &&
    html`<div class="gp-step">${button('prev', 'left')}<b aria-live="polite">${name}</b>${button('next', 'right')}</div>`
  );
}

function sheetHtml(ui: GalpaoUi, offer: GalpaoOffer): Markup {
  const { pv, game } = ui;
  const preview = CAR_KINDS.includes(offer.kind ?? '') ? 'galpao.pvCar' : 'galpao.pvMine';
  return html`<div class="sheet gp-sh-card">
    ${!pv && html`<span class="gp-sh-pic">${offerPictureHtml(offer)}</span>`}
    <span class="gp-chip">${rarityLabel(offer.r ?? '')}</span>
    <h2 id="gp-sheet-name">${offerName(offer)}</h2>
    <p>${kindText(offer)} · ${tr(pv ? preview : 'galpao.forever')}</p>
    ${pv && stepHtml(game.garage.preview.pvName)}
    ${purchaseHtml(ui, offer)}
    <p class="gp-status" role="status"></p>
    <button type="button" class="ghost" id="gp-sheet-close" data-a="sheet-close">${tr(pv ? 'galpao.backOffers' : 'galpao.notNow')}</button>
  </div>`;
}

function purchaseHtml({ game }: GalpaoUi, offer: GalpaoOffer): Markup {
  // The order below matters: a bought offer shows what was paid even if it is also marked as
  // owned. Missing prices count as 0, which for gold means it is not sold for gold.
  const { bought, owned, cur = 'gems', paid = 0, gold = 0, gems = 0 } = offer;
  if (bought) return html`<p class="gp-yours">${trHtml('galpao.boughtFor', { price: amountHtml(cur, paid) })}</p>`;
  if (owned) return html`<p>${tr('galpao.ownedNote')}</p>`;
  const { user } = game.account;
  // Above zero means too little: a price of 500 with 300 in the wallet gives 200 missing, and with
  // 700 it gives -200, which is enough.
  const missing = { gold: gold - walletAmount(user, 'gold'), gems: gems - walletAmount(user, 'gems') };
  // Gold is highlighted if the offer has a gold price the player can pay. Otherwise it is gems,
  // even when those are short too.
  const main: Currency = gold > 0 && missing.gold <= 0 ? 'gold' : 'gems';
  const button = (currency: Currency, price: number, was = 0) => {
    const isShort = missing[currency] > 0;
    // The old price is struck through beside the new one only if it was higher; without an old
    // price, `was` is 0.
    const old = was > price && html`<s>${fmtAmount(was)}</s>`;
    return html`<button type="button" class="${currency === main ? 'primary' : 'btn'}" data-buy="${currency}" ${isShort && html`disabled`}>
      <span>${tr('galpao.buy')} ${old} ${amountHtml(currency, price)}${isShort && html`<small>${missingText(currency, missing[currency])}</small>`}</span></button>`;
  };
  // The gems button is drawn in either case. The way to earn gold appears only when neither
  // currency is enough.
  return html`<div class="gp-buy">${gold > 0 && button('gold', gold, offer.wasGold)}${button('gems', gems, offer.wasGems)}</div>
    ${gold === 0 && html`<p>${tr('galpao.gemsOnly')}</p>`}
    ${gold > 0 && missing.gold > 0 && missing.gems > 0 && html`<button type="button" class="cv-sec" data-a="earn">${tr('galpao.earn')}</button>`}`;
}

async function buy(ui: GalpaoUi, currency: Currency): Promise<void> {
  const { page, sheet, game } = ui;
  const offer = sheet && ui.offerAt(sheet.i);
  // The price the player saw goes along with the request. A currency without a price ends here.
  const expect = offer?.[currency];
  if (!page || !offer || !expect) return;
  const { i, turn, root } = sheet;
  // Remembered so that an answer arriving after a change of account is dropped.
  const { token } = game.account;
  const say = (text: string) => {
    const status = root.querySelector('.gp-status');
    if (status) status.textContent = text;
  };
  const reply = await page.act.run(() => {
    for (const button of root.querySelectorAll<HTMLButtonElement>('[data-buy]')) button.disabled = true;
    say(tr('galpao.buying'));
    // Week, offer and currency make up the label, so paying for the same offer in the other
    // currency counts as a different purchase.
    return withNonce(game.account, `galpao ${ui.st?.week} ${offer.key} ${currency}`, (nonce) =>
      galpaoAct(game.account, { act: 'buy', i, key: offer.key, currency, expect, nonce }),
    );
  });
  if (!reply || game.account.token !== token) return;
  // Also when the player has left the market meanwhile.
  if (reply.ok) {
    ui.take(reply);
    // Whatever the answer leaves out is filled in from the request.
    celebrate(ui, reply.offer ?? offer, reply.currency ?? currency, reply.paid ?? expect);
    return;
  }
  if (reply.offers) {
    // A refusal may bring newer offers. The cards change at once, but the sheet keeps its old
    // prices until the timer, so that the reason can be read.
    ui.take({ offers: reply.offers });
    paintOffers(ui);
  }
  say(reply.error || tr('galpao.errBuy'));
  setTimeout(() => {
    // The player may have closed the sheet or opened another offer while the refusal stood.
    if (ui.sheet !== sheet || sheet.turn !== turn) return;
    // The place may hold a different offer by now. Then the sheet closes and the offers are loaded
    // again, rather than showing something the player did not choose.
    if (ui.offerAt(i)?.key === offer.key) return openSheet(ui, i);
    closeSheet(ui);
    ui.load();
  }, REFUSED_MS);
}

/** One purchase may change several: a pack also brings the pieces that lie beside it. */
function paintOffers(ui: GalpaoUi): void {
  const { offers = [] } = ui.st ?? {};
  for (const each of offers.filter(({ rev }) => rev)) {
    const place = ui.cardAt(each.i);
    if (place) paintCard(place, each, offers.length);
  }
}

function celebrate(ui: GalpaoUi, offer: GalpaoOffer, currency: Currency, paid: number): void {
  // The sheet goes first, which also ends a preview, so the card is in view when it is repainted
  // and revealed.
  closeSheet(ui);
  paintOffers(ui);
  const card = ui.cardAt(offer.i);
  if (card && !ui.fixed) void revealQuick(card, offer.r ?? 'comum', ui.audio);
  const price = amountHtml(currency, paid);
  const name = offerName(offer) || tr('galpao.item');
  showToast(ui.game.hud, html`<b>${name}</b> · ${trHtml('galpao.yours', { price })}`);
}
