/** The sheet after a purchase: what the player has now, where it leads, and some confetti. */
import { elById } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setHtml, setText } from '@/base/dom/html';
import { randRange } from '@/base/maths';
import { serverNow } from '@/base/serverClock';
import { gemsHtml, walletAmount } from '@/economy/currency';
import { vibrate } from '@/shell/device';
import { speak } from '@/shell/page/spokenMessages';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDate } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { playEscape } from '@/sound/cues/gameCues';
import { type ShopEntry, SUPPORTER_VIP_DAYS } from '../catalogue/shopEntry';
import { FIRST_FACTOR, LOYALTY, TIER_TEXTS } from '../catalogue/shopTables';
import { pixCharges } from '../pay/pixCharges';
import type { ShopUi } from '../ShopUi';
import { stopPoll } from '../shopState';
import { reloadShop } from '../shopWaysBack';
import { onGems } from './gemStage';
import { show } from './itemSheet';

const BUZZ_MS = [30, 40, 60];
/**
 * driftPx and turnDeg reach to either side, so a piece drifts between -80 and 80 px and turns
 * between -360 and 360 degrees. latestS is the longest delay before a piece sets off.
 */
const CONFETTI = {
  pieces: 60,
  colours: ['#8b3dff', '#b690ff', '#ffdf8a', '#3ddc84', '#ff3d8e', '#3fb6ff'],
  latestS: 0.4,
  driftPx: 80,
  turnDeg: 360,
} as const;

interface TopUp {
  /** Without what a creator's code adds. */
  credited: number;
  /**
   * Zero without a snapshot, and never more than the wallet really grew beyond `credited`.
   */
  creatorGems: number;
  wording: 'gems' | 'gemsX2' | 'gemsLoyal';
}

/** What a payment that starts now will be compared with. */
export function takeSnapshot(shop: ShopUi): void {
  // Has to run before the payment changes the account: topUpOf recognises a used bonus only by a
  // flag that was set here and is gone afterwards.
  const { user } = shop.account;
  shop.before = {
    gems: walletAmount(user, 'gems'),
    firstCoins: user?.firstCoins === true,
    bonusReady: user?.bonusReady === true,
    supporter: user?.supporter === true,
    vipUntil: Math.max(serverNow(), user?.vipUntil ?? 0),
  };
}

/** What a gem pack brought, told from the account before and after it. */
export function topUpOf({ account: { user }, before, creatorExtra }: ShopUi, amount: number): TopUp {
  // A bonus counts as spent on this purchase when its flag was up before and is down now, so the
  // account must have been refreshed by then. Without a snapshot both tests fail and the plain
  // amount stands.
  const doubled = before?.firstCoins === true && !user?.firstCoins;
  // The two factors never multiply: when both flags went down, only the first purchase counts.
  const loyal = !doubled && before?.bonusReady === true && !user?.bonusReady;
  const credited = Math.round(amount * (doubled ? FIRST_FACTOR : loyal ? LOYALTY.factor : 1));
  // What the wallet gained beyond the pack itself. With 100 gems before, a plain pack of 500 and
  // 650 now, 50 are left over, and a promised 50 is shown in full. With 620 now only 20 are shown,
  // and with 600 none.
  const grown = walletAmount(user, 'gems') - (before?.gems ?? 0) - credited;
  return {
    credited,
    creatorGems: before ? Math.max(0, Math.min(creatorExtra.gems, grown)) : 0,
    wording: doubled ? 'gemsX2' : loyal ? 'gemsLoyal' : 'gems',
  };
}

function gemsText(shop: ShopUi, { amount = 0 }: ShopEntry): HtmlValue {
  const { account, before, creatorExtra, stock } = shop;
  const { credited, creatorGems, wording } = topUpOf(shop, amount);
  const share = { qty: gemsHtml(creatorGems), name: creatorExtra.name };
  const extra = creatorGems > 0 && html` <span class="bonus">${trHtml('loja.done.creator', share)}</span>`;
  const bal = gemsHtml(walletAmount(account.user, 'gems'));
  const text = trHtml(`loja.done.${wording}`, { qty: gemsHtml(credited + creatorGems), extra, bal });
  // The thanks to a supporter is added only by the purchase that made the player one: not before,
  // but now. Without a snapshot this cannot be told, so the line is left out.
  if (!before || before.supporter || !account.user?.supporter) return text;
  const days = stock.goal?.bonusVipDays ?? SUPPORTER_VIP_DAYS;
  return [text, html`<br><span class="bonus">${trHtml('loja.done.supporter', { days })}</span>`];
}

/**
 * An entry that names no tier is worded as 'red'.
 */
const tierOf = ({ bundleExclPick: tier = 'red' }: ShopEntry) => tr(TIER_TEXTS[tier].nameKey);

function offerText(entry: ShopEntry): string {
  const { bundlePackPick, bundleExclPick, vipDays } = entry;
  // The pack to pick is tested first because it can come together with an exclusive car, and one
  // text then names both. VIP days alter the wording only for an exclusive car without a pack.
  if (bundlePackPick) return tr(bundleExclPick ? 'loja.done.odPackExcl' : 'loja.done.odPack', { tier: tierOf(entry) });
  if (!bundleExclPick) return tr('loja.done.od');
  return tr(vipDays ? 'loja.done.odExclVip' : 'loja.done.odExcl', { tier: tierOf(entry) });
}

/**
 * The first match wins, so the order matters. An entry with both `noAds` and `od` gets the text
 * about ads, and an offer of kind 'vip' gets the offer's text, not the one with the date. Gem
 * packs come before everything, as theirs is told from the account and not from the entry alone.
 */
export function doneText(shop: ShopUi, entry: ShopEntry): HtmlValue {
  const { kind, od, noAds, bundleExclPick, bundleExclPicks: n = 1 } = entry;
  if (kind === 'coins') return gemsText(shop, entry);
  if (noAds) return tr('loja.done.noAds');
  if (od) return offerText(entry);
  if (kind === 'vip') return tr('loja.done.vip', { date: fmtDate(shop.account.user?.vipUntil ?? Date.now()) });
  if (bundleExclPick) return tr(n > 1 ? 'loja.done.bundleN' : 'loja.done.bundle1', { n, tier: tierOf(entry) });
  if (kind === 'pass') return tr('loja.done.pass');
  if (kind === 'passlv') return tr('loja.done.passlv', { n: entry.levels ?? 5 });
  return tr(kind === 'rainbow' ? 'loja.done.rainbow' : 'loja.done.item', { name: dataText(entry.name) });
}

function buttonText({ wanted }: ShopUi, { kind, od, bundlePackPick, bundleExclPick, bundleExclPicks = 1 }: ShopEntry) {
  if (kind === 'coins') {
    // `wanted` is the item for which the player was short of gems; openGemPack sets it before the
    // pack's sheet opens.
    return wanted ? tr('loja.done.backTo', { name: dataText(wanted.name) }) : tr('loja.done.spend');
  }
  if (od && bundlePackPick) return tr('loja.done.pickPack');
  // Unlike in doneText, `od` is not asked here: an offer and a bundle with an exclusive car share
  // this label.
  if (bundleExclPick) return tr(bundleExclPicks > 1 ? 'loja.done.pickCars' : 'loja.done.pickCar');
  if (kind === 'vip') return tr('loja.done.toGarage');
  if (kind === 'pass' || kind === 'passlv') return tr('loja.done.toPass');
  return tr(kind === 'bundle' ? 'loja.done.close' : 'loja.done.use');
}

/**
 * The colours go round by index, so 60 pieces in 6 colours give ten of each, while place, drift,
 * turn and delay are drawn at random on each call. The custom properties hand the path to the
 * stylesheet.
 */
function confettiHtml(): Markup {
  const { pieces, colours, latestS, driftPx, turnDeg } = CONFETTI;
  return html`${Array.from({ length: pieces }, (_, i) => {
    const path = `--x:${randRange(0, 100)}%;--drift:${randRange(-driftPx, driftPx)}px;--turn:${randRange(-turnDeg, turnDeg)}deg`;
    return html`<i style="background:${colours[i % colours.length]};animation-delay:${randRange(0, latestS)}s;${path}"></i>`;
  })}`;
}

/** An offer may have brought cars to choose for free. */
export function showNewPicks(shop: ShopUi, { od, kind }: ShopEntry): void {
  // The two tests are independent, so an offer of kind 'bundle' triggers both. Neither is awaited:
  // the celebration goes on while they load.
  if (od) void shop.game.screens.gift.ui.refresh();
  if (kind === 'bundle') void reloadShop(shop);
}

/** New pieces fall anew, so a second purchase is celebrated like the first. */
export function celebrate(shop: ShopUi, entry: ShopEntry): void {
  const { payment, game } = shop;
  // Polling ends before the payment's state is cleared, and the charge is forgotten while its id
  // is still there; the next line empties it.
  stopPoll(payment);
  pixCharges.forget(payment.paymentId);
  payment.paymentId = '';
  payment.expired = false;
  // The view has to be visible before the button in it is focused below, since a hidden element
  // cannot take the focus. The text likewise has to be in place before it is spoken.
  show(shop, 'done');
  setHtml(elById('done-text'), html`${doneText(shop, entry)}`);
  setText(elById('done-use'), buttonText(shop, entry));
  setHtml(elById('confetti'), confettiHtml());
  speak(elById('done-title'), elById('done-text'));
  elById('done-use').focus({ preventScroll: true });
  showNewPicks(shop, entry);
  if (entry.kind === 'coins') onGems(shop, topUpOf(shop, entry.amount ?? 0).credited, entry.amount ?? 0);
  playEscape(game.audio);
  vibrate(BUZZ_MS);
}
