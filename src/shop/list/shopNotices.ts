/** The notices at the top of the list: the end of the gold prices, and whether one can buy at all. */
import { elById } from '@/base/dom/elements';
import { type HtmlValue, html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { MINUTE_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import { GEM_ICON_HTML } from '@/economy/currency';
import { GOLD_NOTICE_COUNTS_MS, goldNoticeDismissed, goldPriceNotice } from '@/economy/goldPriceNotice';
import { isStoreBuild } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { fmtDate } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import type { ShopUi } from '../ShopUi';

/**
 * Prepends a dismissible notice on the gold price to the list, and separately gives the markup
 * that tells a player why buying is not possible yet. The notice keeps itself up to date through
 * one timer, whose handle lives in shop.list.noticeTimer. It goes into the list element itself, so
 * it has to be painted after the list's own markup is set.
 */
const JUST_AFTER_MS = 50;

export function paintAvisoOuro(shop: ShopUi): void {
  // Timer and old notice go before anything is decided, so repeated calls never leave two of
  // either, and a dismissed notice vanishes on the next call.
  clearTimeout(shop.list.noticeTimer);
  shop.root.querySelector('.gold-notice')?.remove();
  const notice = goldPriceNotice();
  if (!notice || goldNoticeDismissed()) return;

  const hora = fmtDate(notice.at, { hour: 'numeric', minute: '2-digit' });
  const text = trHtml(notice.key, { n: notice.n, hora, gem: GEM_ICON_HTML });
  const element = mountMarkup(
    html`<p class="gold-notice" role="note">${icon('clock')}<span>${text}</span>
      <button type="button" class="ico-btn" data-dismiss-gold aria-label="${tr('loja.ouro.fechar')}">${icon('x')}</button></p>`,
  );
  elById('shop-list').prepend(element);
  const left = notice.at - serverNow();
  if (left >= GOLD_NOTICE_COUNTS_MS) return;
  // Wakes at least once a minute, and 50 ms past the end so that the last call finds the time
  // over: 20 s left gives 20,050 ms, five minutes left gives one minute.
  shop.list.noticeTimer = setTimeout(() => paintAvisoOuro(shop), Math.min(left + JUST_AFTER_MS, MINUTE_MS));
}

/** Why one cannot buy here, or that one has to sign in first; nothing for whoever can buy. */
export function statusNoteHtml({ stock, account, noGemSales }: ShopUi): HtmlValue {
  if (isStoreBuild()) {
    if (!noGemSales) return null;
    return html`<p class="shop-lead">${tr(switchOn('semDiamanteGratis') ? 'loja.storeNote.sdg' : 'loja.storeNote')}</p>`;
  }
  // Comes before the sign-in check: without Pix even a guest gets this note, since signing in
  // would not let them buy.
  if (!stock.pix) return html`<p class="shop-lead">${tr('loja.soonNote')}</p>`;
  if (account.loggedIn) return null;
  return html`<button type="button" class="lj-go is-alone" data-login>${icon('save')}<span><b>${tr('loja.login.title')}</b><small>${tr('loja.login.sub')}</small></span>
    <em>${tr('loja.login.cta')}</em></button>`;
}
