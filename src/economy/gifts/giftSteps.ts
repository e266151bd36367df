/** The pages of the gift dialog: the three steps of sending one, and what became of the others. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDate } from '@/shell/text/formats';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import { kindLabel } from '@/shop/catalogue/kindLabel';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { gemsHtml } from '../currency';
import type { GiftEntry, GiftList } from './giftRecords';
import '@/shop/texts/kindTexts';
import './giftTexts';

/** What a button does, as its `data-gf` says; `data-v` says to whom or what. */
export type GiftPress = 'tab' | 'to' | 'item' | 'send' | 'cancel' | 'close';
export type GiftTab = 'send' | 'history';

/** What the player has chosen so far. */
export interface GiftChoice {
  to: string;
  item: ShopEntry | null;
  msg: string;
}

/** What there is to choose from. */
export interface GiftOffer extends GiftList {
  catalog: readonly ShopEntry[];
  friends: readonly string[];
}

export const giftName = ({ name }: ShopEntry) => dataText(name);

/** The name of a player is never translated. */
const playerHtml = (name: string) => html`<span translate="no">${name}</span>`;

export function dialogHtml(tab: GiftTab, body: HtmlValue): Markup {
  const tabHtml = (id: GiftTab) =>
    html`<button type="button" role="tab" id="gf-tab-${id}" data-gf="tab" data-v="${id}" aria-selected="${String(id === tab)}">${tr(`loja.gf.${id}`)}</button>`;
  return html`<header><h2 id="gf-title">${tr('loja.gf.title')}</h2>
      <div class="tabs" role="tablist" aria-labelledby="gf-title">${tabHtml('send')}${tabHtml('history')}</div>
      <button type="button" class="ico-btn" id="gf-close" data-gf="close" aria-label="${tr('loja.gf.close')}">${icon('x')}</button></header>
    <div class="gf-body">${body}</div>`;
}

export const noteHtml = (text: string) => html`<p class="gf-note" data-spoken>${text}</p>`;

function limitsHtml({ limits: { sentToday, perDay, days } }: GiftOffer): Markup {
  return html`<p class="gf-fine">${tr('loja.gf.limits', { a: sentToday, b: perDay, days })}</p>`;
}

export function stepHtml(offer: GiftOffer, choice: GiftChoice, gems: number): HtmlValue {
  const { to, item } = choice;
  if (!to) return [friendsHtml(offer), offer.friends.length > 0 && limitsHtml(offer)];
  const toHtml = chosenHtml(trHtml('loja.gf.to', { name: playerHtml(to) }), 'to');
  if (!item) return [toHtml, itemsHtml(offer), limitsHtml(offer)];
  return [toHtml, messageHtml(offer, item, choice.msg, gems)];
}

/** A step that is done, and the way back to it. */
const chosenHtml = (what: Markup, press: GiftPress) =>
  html`<div class="gf-chosen"><p>${what}</p><button type="button" class="cv-sec" id="gf-re-${press}" data-gf="${press}" data-v="">${tr('loja.gf.change')}</button></div>`;

function friendsHtml({ friends }: GiftOffer): Markup {
  if (friends.length === 0) return html`<p>${tr('loja.gf.noFriends')}</p>`;
  return html`<h3>${tr('loja.gf.step1')}</h3><div class="gf-friends">${friends.map(
    (name) => html`<button type="button" class="chip" data-gf="to" data-v="${name}">${playerHtml(name)}</button>`,
  )}</div>`;
}

function kindText({ kind }: ShopEntry): string {
  if (kind === 'laser') return '';
  if (kind === 'kit') return tr('loja.gf.kit');
  return kindLabel(kind);
}

function itemsHtml({ catalog }: GiftOffer): Markup {
  const byPrice = [...catalog].sort((a, b) => (a.gems ?? 0) - (b.gems ?? 0));
  return html`<h3>${tr('loja.gf.step2')}</h3><div class="gf-items">${byPrice.map(
    (entry) => html`<button type="button" class="row" data-gf="item" data-v="${entry.id}">
      <span>${giftName(entry)}<small>${kindText(entry)}</small></span>${gemsHtml(entry.gems ?? 0)}</button>`,
  )}</div>`;
}

function messageHtml({ limits: { msgMax } }: GiftOffer, item: ShopEntry, msg: string, gems: number): Markup {
  const price = item.gems ?? 0;
  const missing = price - gems;
  const about = html`<b>${giftName(item)}</b><small>${dataText(item.desc ?? '')}</small>`;
  return html`${chosenHtml(about, 'item')}
    <label class="gf-msg"><span>${tr('loja.gf.step3')}</span><small id="gf-count">${counterText(msg, msgMax)}</small>
      <input class="field" id="gf-msg" maxlength="${msgMax}" value="${msg}" placeholder="${tr('loja.gf.placeholder')}" autocomplete="off"></label>
    <p class="gf-fine">${tr('loja.gf.safe')}</p>
    <button type="button" class="primary" id="gf-send" data-gf="send" ${missing > 0 && 'disabled'}>${tr('loja.gift')} · ${gemsHtml(price)}</button>
    <p class="${missing > 0 && 'gf-short'}">${trHtml(missing > 0 ? 'loja.gf.short' : 'loja.gf.balance', { qty: gemsHtml(missing > 0 ? missing : gems) })}</p>`;
}

export const counterText = (msg: string, msgMax: number) => `${msg.length}/${msgMax}`;

export function sentHtml(item: ShopEntry, to: string): Markup {
  return html`<div class="gf-sent" data-spoken>
    ${icon('gift')}
    <p>${trHtml('loja.gf.done', { name: giftName(item), to: playerHtml(to) })}</p>
    <button type="button" class="primary" id="gf-again" data-gf="tab" data-v="send">${tr('loja.gf.again')}</button></div>`;
}

export function historyHtml({ in: received, out: sent }: GiftOffer): Markup {
  const list = (title: TextKey, gifts: readonly GiftEntry[], none: TextKey, line: (gift: GiftEntry) => Markup) =>
    html`<h3>${tr(title)}</h3>${gifts.length > 0 ? html`<ul class="gf-list">${gifts.map(line)}</ul>` : html`<p>${tr(none)}</p>`}`;
  return html`${list('loja.gf.received', received, 'loja.gf.noneIn', (gift) => entryHtml(gift, trHtml('loja.gf.fromName', { name: playerHtml(gift.from) })))}
    ${list('loja.gf.sent', sent, 'loja.gf.noneOut', (gift) =>
      entryHtml(
        gift,
        trHtml('loja.gf.toName', { name: playerHtml(gift.to) }),
        gift.price > 0 && html` · ${gemsHtml(gift.price)}`,
        gift.state === 'pending' &&
          html`<button type="button" class="cv-sec" id="gf-cancel-${gift.id}" data-gf="cancel" data-v="${gift.id}">${tr('loja.gf.cancel')}</button>`,
      ),
    )}`;
}

function entryHtml(gift: GiftEntry, who: Markup, price?: HtmlValue, cancel?: HtmlValue): Markup {
  const { itemName: name, at, msg, state } = gift;
  return html`<li class="row" data-state="${state}">
    <span>${dataText(name)}<small>${who} · ${fmtDate(at)}${price}</small>${msg && html`<q translate="no">${msg}</q>`}</span>
    <em>${tr(`loja.gf.st.${state}`)}</em>${cancel}</li>`;
}
