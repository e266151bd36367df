/** What every buy area is made of, and its two buttons for gold and gems. */
import { type HtmlValue, html } from '@/base/dom/html';
import { type Currency, fmtAmount, GEM_ICON_HTML, gemsHtml, goldHtml, walletAmount } from '@/economy/currency';
import { isStoreBuild } from '@/shell/appShell';
import { type TextEnd, tr, trHtml } from '@/shell/text/texts';
import type { ShopEntry } from '../catalogue/shopEntry';
import type { ShopUi } from '../ShopUi';

export interface CoinButton {
  label: HtmlValue;
  /** The wallet holds too little: a press says how to get more. */
  short?: boolean;
  disabled?: boolean;
}

/** What stands below an item's description. A button that is missing is not shown. */
export interface BuyArea {
  price: HtmlValue;
  /** What a pack saves. */
  save?: HtmlValue;
  note?: HtmlValue;
  main?: string;
  gold?: CoinButton;
  gems?: CoinButton;
  /** The end of the key of the line below the buttons. */
  safe: TextEnd<'loja.safe.'>;
}

export function joinNotes(...notes: HtmlValue[]): HtmlValue {
  return notes.filter(Boolean).map((note, nth) => [nth > 0 && ' · ', note]);
}

function coinButton(shop: ShopUi, entry: ShopEntry, currency: Currency): CoinButton | undefined {
  const price = walletAmount(entry, currency);
  if (price <= 0) return undefined;
  const missing = price - walletAmount(shop.account.user, currency);
  const amt = currency === 'gold' ? goldHtml(price) : gemsHtml(price);
  if (missing <= 0) return { label: trHtml('loja.use', { amt }) };
  return { label: html`${amt}<small>${tr('loja.need', { qty: fmtAmount(missing) })}</small>`, short: true };
}

/** The note beside them tells the player's balance, and what to do when neither currency suffices. */
export function paintCurrencyButtons(shop: ShopUi, entry: ShopEntry): Pick<BuyArea, 'gold' | 'gems' | 'note'> {
  const { user } = shop.account;
  const [gold, gems] = [coinButton(shop, entry, 'gold'), coinButton(shop, entry, 'gems')];
  const balance = trHtml('loja.balance', {
    gold: goldHtml(walletAmount(user, 'gold')),
    gems: gemsHtml(walletAmount(user, 'gems')),
  });
  if ((gold && !gold.short) || !gems?.short)
    return { gold, gems, note: joinNotes(balance, !gold && html`<b>${tr('loja.gemsOnly')}</b>`) };
  const how = isStoreBuild() ? tr('loja.tapHow') : trHtml('loja.tapGems', { icon: GEM_ICON_HTML });
  return { gold, gems, note: joinNotes(balance, tr(gold ? 'loja.goldByPlaying' : 'loja.gemsOnly'), how) };
}
