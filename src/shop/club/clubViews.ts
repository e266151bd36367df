/** What the club's sheet shows: the offer, what a member gets, how to pay for it here, and the terms. */
import { privacyPageUrl, termsPageUrl } from '@/account/terms/termsPages';
import { cssColor } from '@/base/cssColor';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { findById } from '@/cars/cosmetics/colorTable';
import { CLUB_NEONS, CLUB_PAINTS } from '@/cars/cosmetics/eventLooks';
import { fmtBRL } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDayMonth } from '@/shell/text/formats';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import { PLAY_CLUB_PAGE } from '@/shell/update/storeLinks';
import type { ClubeRecord, ClubeView } from '../catalogue/paymentRecords';
import { qrAddress } from '../pay/pixCharges';
import { clubeDaysLeft, daysLeftText } from './clubeCard';
import type { ClubeChannel, ClubeStoreSub } from './clubStore';

/**
 * For a month's item that is in neither of the club's colour tables.
 */
const UNKNOWN_COLOUR = 0x7a3cff;

/**
 * What the sheet keeps of a charge beyond this is of no concern to the views. They do not read
 * `at` either; the sheet measures the charge's age by it.
 */
export interface ClubeCharge {
  id: string;
  qr: string;
  code: string;
  /** In reais. */
  value: number;
  /** When it was made, in ms. */
  at: number;
}

/**
 * Everything that one drawing depends on. The views only read it, and a press gets back to the
 * sheet by the `data-act` of its button.
 */
export interface ClubeScreen {
  state: ClubeView;
  club: ClubeRecord | null;
  product: ClubeStoreSub | null;
  channel: ClubeChannel;
  isSignedIn: boolean;
  busy: boolean;
  message: string;
  charge: ClubeCharge | null;
  /** What has been typed; null while nobody has to be named. */
  payer: { name: string; cpf: string } | null;
}

/** Otherwise it is a subscription that renews. */
const isThirtyDays = ({ product }: ClubeScreen) => !product || product.kind === 'nr';

/**
 * The store's text is shown as it is. Without a product, as on the site, the server's price is
 * written in reais.
 */
const priceOf = ({ product, state }: ClubeScreen) => product?.price ?? fmtBRL(state.price);

/**
 * Days of trial to promise, or 0 for none. Thirty days that never renew have no trial.
 */
function trialDays(screen: ClubeScreen): number {
  const { product, channel, state } = screen;
  if (!product || isThirtyDays(screen)) return 0;
  if (channel === 'ios') return product.trialDays ?? 0;
  // On Play the token decides. With a token but no number from the product, a server's 7 gives 7;
  // without the token the result is 0, whatever the server says.
  return product.trialToken ? (product.trialDays ?? state.trialDays) : 0;
}

// The offer

function headHtml(screen: ClubeScreen): Markup {
  // A missing product counts as thirty days, so the site gets the first text.
  const kicker = isThirtyDays(screen) ? 'clube.kick30' : screen.channel === 'ios' ? 'clube.kickIos' : 'clube.monthly';
  return html`<header>${backHtml()}<p class="kicker">${tr(kicker)}</p></header>`;
}

function statusHtml(club: ClubeRecord): Markup {
  // The days left are told only where the membership will run out.
  const renewal = club.auto ? tr('clube.autoRenew') : `${tr('clube.noAutoRenew')} · ${daysLeftText(club)}`;
  const until = trHtml('clube.activeUntilB', { date: fmtDayMonth(club.until) });
  return html`<p class="club-status">${until}${club.trial && ` · ${tr('clube.trialTag')}`} · ${renewal}</p>`;
}

function heroHtml(screen: ClubeScreen): Markup {
  const { club } = screen;
  // Worked out for members too, but the line below is left out while a membership is active.
  const days = trialDays(screen);
  const term = tr(isThirtyDays(screen) ? 'clube.per30' : 'clube.perMonth');
  return html`<div class="club-hero">
    <h2 id="cbx-title">${trHtml('clube.titleHtml')}</h2>
    <p class="club-price"><b>${priceOf(screen)}</b> ${term}</p>
    ${days > 0 && !club?.active && html`<p>${tr('clube.trialStore', { days })}</p>`}
    ${club?.active && statusHtml(club)}
  </div>`;
}

function monthSwatch(item: string): Markup {
  // The tables hold bare ids: "paint:abc" is looked up as "abc".
  const id = item.replace(/^(paint|neon):/, '');
  const hex = findById([...CLUB_PAINTS, ...CLUB_NEONS], id)?.hex ?? UNKNOWN_COLOUR;
  return html`<i class="club-swatch" style="background:${cssColor(hex)}"></i>`;
}

function perksHtml({ state }: ClubeScreen): Markup {
  const { gemsDay, noAdsPerk, containers, monthItem, monthName } = state;
  // The key serves twice: the line under the title has the same key with "Sub" at its end, so both
  // texts must exist for either choice.
  const box = containers ? 'clube.perkBoxSlot' : 'clube.perkBox';
  const month = monthName ? tr('clube.perkMonthName', { name: dataText(monthName) }) : tr('clube.perkMonthSub');
  const rows: [picture: Markup, title: string, sub: string][] = [
    [icon('gem'), tr('clube.perkGems', { gems: gemsDay }), tr('clube.perkGemsSub')],
    [icon('star'), tr('clube.perkVip'), tr('clube.perkVipSub')],
    [icon('box'), tr(box), tr(`${box}Sub`)],
    [monthSwatch(monthItem), tr('clube.perkMonth'), month],
    [icon('spark'), tr('clube.perkBadge'), tr('clube.perkBadgeSub')],
  ];
  // Goes in at index 2, after VIP and before the box. The place depends on the order of the rows
  // above.
  if (noAdsPerk) rows.splice(2, 0, [icon('x'), tr('clube.perkNoAds'), tr('clube.perkNoAdsSub')]);
  return html`<div class="club-perks"><ul>
    ${rows.map(([picture, title, sub]) => html`<li>${picture}<span><b>${title}</b><small>${sub}</small></span></li>`)}
  </ul><p>${tr('clube.fair')}</p></div>`;
}

// The ways to pay

const disabledIf = (busy: boolean) => busy && 'disabled';

function buyHtml(screen: ClubeScreen, key: TextKey): Markup {
  // While a request runs, the label says so and the price is gone; the button is disabled as well.
  const label = screen.busy ? tr('clube.opening') : tr(key, { price: priceOf(screen) });
  return html`<button type="button" class="primary" data-act="buy" ${disabledIf(screen.busy)}>${label}</button>`;
}

/** A membership that renews by itself needs no renewal. */
function canRenew({ club, state }: ClubeScreen): boolean {
  // Without an active membership this is true. Otherwise the last days count: with `renewDays` at
  // 5, a member with 5 days left may renew and one with 6 may not.
  return !club?.active || (!club.auto && clubeDaysLeft(club) <= state.renewDays);
}

/**
 * The sheet knows the fields by these ids when something is typed, and the values come from what
 * it kept. The 14 characters of the CPF are its 11 digits with two dots and a dash.
 */
function payerHtml({ name, cpf }: { name: string; cpf: string }): Markup {
  return html`<div class="pay-fields">
    <label><span>${tr('pay.fullName')}</span><input class="field" id="clube-name" maxlength="80" autocomplete="name" value="${name}"></label>
    <label><span>CPF</span><input class="field" id="clube-cpf" maxlength="14" inputmode="numeric" placeholder="000.000.000-00" autocomplete="off" value="${cpf}"></label>
  </div>`;
}

function siteActions(screen: ClubeScreen): HtmlValue {
  const { state, charge, club, payer, busy } = screen;
  // The server's reason is shown as it came, and it goes before everything else, even an open
  // charge.
  if (state.pixBlocked) return html`<p>${state.pixBlocked}</p>`;
  // An open charge has its own section with the code, so no second one is offered beside it.
  if (charge) return null;
  // An active member can pay at any time here; only the wording changes. With 20 days left and
  // `renewDays` at 5, the button speaks of adding days, not of renewing.
  const key = !club?.active ? 'clube.pixPay' : canRenew(screen) ? 'clube.pixRenew' : 'clube.pixAdd';
  return html`${payer && payerHtml(payer)}
    <button type="button" class="primary" data-act="pix" ${disabledIf(busy)}>${tr(key, { days: state.pixDays })} · ${priceOf(screen)}</button>
    <p>${tr('clube.pixNote')}</p>`;
}

function storeActions(screen: ClubeScreen): HtmlValue {
  const { channel, product, club, busy, state } = screen;
  const store = channel === 'ios' ? 'App Store' : 'Google Play';
  const text = tr('clube.manage', { store });
  // On iOS the press goes through the sheet, which asks the store first. For Play it is a plain
  // link, left out when there is no page.
  const manage =
    channel === 'ios'
      ? html`<button type="button" class="cv-sec" data-act="manage">${text}</button>`
      : PLAY_CLUB_PAGE && html`<a class="cv-sec" href="${PLAY_CLUB_PAGE}" target="_blank" rel="noopener">${text}</a>`;
  const restore = html`<button type="button" class="cv-sec" data-act="restore" ${disabledIf(busy)}>${tr('clube.restore')}</button>`;
  const isFromStore = club?.src === 'apple' || club?.src === 'play';
  // Whoever has a renewing subscription from a store has nothing more to buy. A membership from
  // elsewhere goes on to the offers below.
  if (club?.active && isFromStore && club.auto) return [manage, restore];
  // Restoring stays possible even when the store has nothing to sell.
  if (!product) return [html`<p>${tr('clube.noSub', { store })}</p>`, restore];
  if (product.kind === 'nr') {
    const later = html`<p>${tr('clube.renewLater', { days: state.renewDays })}</p>`;
    // Unlike on the site, an early purchase is not offered: until the last days a text stands in
    // the button's place.
    return [canRenew(screen) ? buyHtml(screen, club?.active ? 'clube.renewFor' : 'clube.buy30') : later, restore];
  }
  const subscribe = buyHtml(screen, 'clube.subFor');
  if (channel === 'ios') return [subscribe, html`<p>${tr('clube.autoNoteIos')}</p>`, manage, restore];
  // On Play the link to manage is for active members only, while iOS shows its button to everybody
  // who gets this far.
  return [subscribe, club?.active && manage, restore];
}

function actionsHtml(screen: ClubeScreen): Markup {
  const { club, isSignedIn, channel } = screen;
  // The gift is offered until the record says that today's was taken. Only active members see
  // either of the two.
  const today = club?.today
    ? html`<p>${tr('clube.todayDone')}</p>`
    : html`<button type="button" class="btn" data-act="claim">${tr('clube.todayClaim')}</button>`;
  const signIn = html`<button type="button" class="primary" data-act="login">${tr('clube.loginToSub')}</button>`;
  // Signing in comes before any way to pay, because a membership belongs to an account.
  const pay = !isSignedIn ? signIn : channel === 'site' ? siteActions(screen) : storeActions(screen);
  return html`${club?.active && today}${pay}`;
}

function pixHtml({ charge }: ClubeScreen): Markup | null {
  if (!charge) return null;
  const { qr, code, value } = charge;
  // A charge without a QR picture still shows its code. The sheet finds the text area by its id
  // and selects it when copying fails.
  return html`<section class="club-pix" aria-label="${tr('clube.pixAria')}">
    <h3>${trHtml('clube.pixOf', { value: fmtBRL(value) })}</h3>
    ${qr && html`<div class="qr-card"><img src="${qrAddress(qr)}" width="200" height="200" alt="${tr('clube.qrAlt')}"></div>`}
    <button type="button" class="primary" data-act="copy">${tr('clube.pixCopy')}</button>
    <textarea class="field" id="clube-code" rows="3" readonly translate="no" aria-label="${tr('clube.pixCopyAria')}">${code}</textarea>
    <p class="live" data-spoken>${tr('clube.pixWait')}</p>
  </section>`;
}

// The terms

function termsText(screen: ClubeScreen): string {
  const { channel, state } = screen;
  const price = priceOf(screen);
  // The site's terms name the days that a Pix buys, and need nothing of a store.
  if (channel === 'site') return tr('clube.legalSite', { price, days: state.pixDays });
  const isIos = channel === 'ios';
  const acct = tr(isIos ? 'clube.acctApple' : 'clube.acctGoogle');
  if (isThirtyDays(screen)) return tr('clube.legalStore30', { price, acct });
  // The empty first entry puts a space before the trial's sentences once they are joined, so they
  // follow the text around them. Without a trial nothing is added, not even the space.
  const ofTrial = trialDays(screen) > 0 && ['', tr('clube.legalTrial'), ...(isIos ? [tr('clube.legalTrialIos')] : [])];
  const where = tr(isIos ? 'clube.whereIos' : 'clube.wherePlay');
  return tr('clube.legalStore', { price, acct, where, trial: ofTrial ? ofTrial.join(' ') : '' });
}

function legalHtml(screen: ClubeScreen): Markup {
  const link = (address: string, key: TextKey) =>
    html`<a href="${address}" target="_blank" rel="noopener">${tr(key)}</a>`;
  // The address is the same everywhere; only the words of the link differ on iOS.
  const terms = link(termsPageUrl(), screen.channel === 'ios' ? 'clube.termsEula' : 'clube.termsLink');
  return html`<footer><p>${termsText(screen)}</p><p>${tr('clube.minors')}</p>
    <p>${terms} · ${link(privacyPageUrl(), 'pay.privacy')}</p></footer>`;
}

const backHtml = () =>
  html`<button type="button" class="ico-btn" data-act="close" aria-label="${tr('clube.back')}">${icon('left')}</button>`;

/** Why there is nothing to show. */
export function noClubHtml(text: string): Markup {
  // The dialog is labelled by `cbx-title`. The text takes that id here because the heading that
  // otherwise bears it is not drawn.
  return html`<header>${backHtml()}</header><p id="cbx-title">${text}</p>`;
}

export function clubeHtml(screen: ClubeScreen): Markup {
  const { message } = screen;
  // The message stands between the buttons and the Pix code, and is left out while it is empty.
  return html`${headHtml(screen)}${heroHtml(screen)}${perksHtml(screen)}
    <div class="club-acts">${actionsHtml(screen)}
      ${message && html`<p class="club-message" data-spoken>${message}</p>`}${pixHtml(screen)}</div>
    ${legalHtml(screen)}`;
}
