/** The strip's markup: a head that tells how long the doors stay as they are, and a tile for each of the week's crates. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { dualPriceHtml } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { tr, trHtml } from '@/shell/text/texts';
import { rarityColor, rarityLabel } from '../../reveal/rarities';
import type { GalpaoInfo, GalpaoOffer } from '../galpaoState';
import { clockText } from '../galpaoTexts';
import { oddsBlock } from '../oddsBlock';
import { labelOf, offerName, priceText, revealedHtml, stampHtml, stampText } from '../offerCards';

/** What the strip is drawn from. */
export interface StripView {
  open: boolean;
  /** All offers are open, and the same for everybody. */
  fixed: boolean;
  loggedIn: boolean;
  /** The last question to the server failed, and why. */
  error: string;
  /** Why a crate did not open. */
  message: string;
  /** Until the doors open or close: "3d 12h". */
  time: string;
  info?: GalpaoInfo;
  offers: readonly GalpaoOffer[];
  oddsOpen: boolean;
}

export const STRIP_SLOTS = 6;
const USUAL_OFF = 50;

const timeHtml = (time: string) => html`<b data-gps-time>${time}</b>`;

function statusText({ open, fixed, loggedIn, error, info }: StripView): string {
  // What is known stands, though it could not be asked for again.
  if (loggedIn && error && !info) return error;
  if (!open) return clockText('galpao.s.subShut');
  if (!loggedIn) return tr('galpao.s.subLogin');
  return tr(fixed ? 'galpao.s.subFixed' : 'galpao.s.subMine');
}

/** Without a time it is still on its way. */
function placeholderHtml(slot: number, { open, fixed }: StripView, time: string | null): Markup {
  const state =
    time === null ? '...' : html`${icon('lock')}${tr(open ? 'galpao.s.closes' : 'galpao.s.opens')} ${timeHtml(time)}`;
  return html`<li class="gp-card is-down is-shut" data-i="${slot}" aria-hidden="true"><span class="gp-face">
    <small>${tr('galpao.num', { num: slot + 1 })}</small>
    <span class="gp-stage">${icon(fixed ? 'lock' : 'box')}</span><span class="gp-open">${state}</span></span></li>`;
}

function sealedHtml({ i }: GalpaoOffer, total: number): Markup {
  const num = i + 1;
  return html`<button type="button" class="gp-face" data-gps="reveal" aria-label="${tr('galpao.s.crateAria', { num, total })}">
    <small aria-hidden="true">${tr('galpao.num', { num })}</small>
    <span class="gp-stage">${icon('box')}</span>
    <span class="gp-open">${icon('lock')}${tr('galpao.s.open')}<small> · ${tr('galpao.free')}</small></span></button>`;
}

function faceHtml(offer: GalpaoOffer, total: number): Markup {
  if (offer.gone) return html`<p class="gp-face gp-gone">${tr('galpao.gone')}</p>`;
  if (!offer.rev) return sealedHtml(offer, total);
  const label = labelOf(offerName(offer), rarityLabel(offer.r ?? ''), stampText(offer) || priceText(offer));
  return revealedHtml(
    offer,
    html`data-gps="pick"`,
    `${label}. ${tr('galpao.s.tapSee')}`,
    stampHtml(offer) || dualPriceHtml(offer),
  );
}

export function offerTileHtml(offer: GalpaoOffer, total: number): Markup {
  const classes = [offer.rev ? 'is-up' : 'is-down', offer.bought ? 'is-bought' : offer.owned && 'is-owned'];
  return html`<li class="gp-card ${classes.filter(Boolean).join(' ')}" data-i="${offer.i}" style="--rv:${rarityColor(offer.r ?? '')}">${faceHtml(offer, total)}</li>`;
}

/** Only a closed row says by itself how long it stays so. */
export function shutLabel(time: string): string {
  return tr('galpao.s.shutAria', { count: STRIP_SLOTS, time });
}

function rowHtml(view: StripView): Markup {
  const { open, fixed, loggedIn, error, time, offers } = view;
  const label = open ? tr(fixed ? 'galpao.s.rowFixed' : 'galpao.s.rowMine') : shutLabel(time);
  const loading = open && loggedIn && !error;
  const tiles: HtmlValue =
    open && offers.length > 0
      ? offers.map((offer) => offerTileHtml(offer, offers.length))
      : Array.from({ length: STRIP_SLOTS }, (_, slot) => placeholderHtml(slot, view, loading ? null : time));
  return html`<div class="gps-deck"><ul class="gps-row" aria-label="${label}" ${!open && html`data-shut`}>${tiles}</ul></div>`;
}

export function stripHtml(view: StripView): Markup {
  const { open, fixed, loggedIn, message, time, info, oddsOpen } = view;
  const clock = trHtml(open ? 'galpao.closesIn' : 'galpao.opensIn', { time: timeHtml(time) });
  return html`<header>${icon('garage')}
      <div><h2 id="gps-title">${tr('galpao.title')} · -${info?.off ?? USUAL_OFF}%</h2><p>${statusText(view)}</p></div>
      <span class="timer">${icon('clock')}<span>${clock}</span></span>
      <button type="button" class="btn" data-open-galpao>${tr(loggedIn ? 'galpao.s.see' : 'galpao.s.enter')}</button>
    </header>
    ${message && html`<p class="gp-msg" data-spoken>${message}</p>`}
    ${rowHtml(view)}${oddsBlock(info, fixed, oddsOpen, 'strip')}`;
}
