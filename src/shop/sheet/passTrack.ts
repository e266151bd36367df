/** On the sheet of the season pass: every reward of its Premium track, from the player's own level on. */
import { progress as fetchProgress } from '@/account/api/progression';
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { fmtAmount, gemsHtml } from '@/economy/currency';
import type { PassState } from '@/progress/pass/passRecords';
import { tr } from '@/shell/text/texts';
import { passItemName, passItemPicture, premiumGold } from '../list/passCards';
import type { ShopUi } from '../ShopUi';

/** How far from the edge the first reward to come stands. */
const LEAD_PX = 24;

/**
 * Called for the sheet of every kind of entry, and hides the strip on all but the pass.
 */
export async function renderPassStrip(shop: ShopUi): Promise<void> {
  const { account, selected } = shop;
  const strip = elById('sheet-pass');
  setShown(strip, selected?.kind === 'pass');
  if (selected?.kind !== 'pass') return;
  setHtml(strip, html`<p role="status">${tr('loja.sp.loading')}</p>`);
  const progress = account.progressState ?? (await fetchProgress(account));
  // The player may have opened another item during the fetch, and its sheet must not get this
  // strip.
  if (shop.selected?.id !== selected.id) return;
  setShown(strip, progress !== null);
  if (!progress) return;
  setHtml(strip, stripHtml(shop, progress.pass));
  scanThumbs(strip);
  const list = strip.querySelector('ol');
  const next = strip.querySelector<HTMLElement>('li:not(.got, .reached)');
  // Brings the first reward neither claimed nor reached near the left edge: at 500 in a list that
  // starts at 20, it scrolls to 456. The strip must be shown and filled by now, as hidden elements
  // measure zero. When no such reward is left, the list stays at its start.
  if (list && next) list.scrollLeft = Math.max(0, next.offsetLeft - list.offsetLeft - LEAD_PX);
  // The button is new with each painting, so listeners do not pile up.
  strip.querySelector('button')?.addEventListener('click', () => {
    shop.closeSheet();
    void shop.game.screens.pass.ui.open();
  });
}

function stripHtml({ stock, account }: ShopUi, { rewards, claimedPremium, tier, tiers }: PassState): Markup {
  // Object keys are strings, hence the conversion. Levels beyond the last tier count neither in
  // the sums nor among the cards.
  const listed = Object.entries(rewards).filter(([level]) => Number(level) <= tiers);
  const gems = listed.reduce((sum, [, reward]) => sum + (reward.gems ?? 0), 0);
  // A reward with gems goes into the sum and not into this count: 50 gems, a rim and 100 gems make
  // 150 gems and 1 item.
  const items = listed.filter(([, reward]) => !reward.gems).length;
  const perLevel = premiumGold(account);
  const sum = tr('loja.sp.sum', { lv: tiers, items, gems: fmtAmount(gems) });
  const gold = perLevel > 0 ? ` + ${tr('loja.sp.gold', { qty: fmtAmount(perLevel) })}` : '';
  const youAre = tier > 0 ? ` · ${tr('loja.sp.youAre', { n: tier })}` : '';
  const cards = listed.map(([level, reward]) => {
    // Claimed goes before reached: at tier 3 a claimed level 2 reads as owned, while an unclaimed
    // one keeps its number and is only marked as reached.
    const got = claimedPremium.includes(Number(level));
    const { item = '' } = reward;
    const what = reward.gems
      ? gemsHtml(reward.gems)
      : html`${passItemPicture(item)}<span>${passItemName(item, stock.catalog)}</span>`;
    return html`<li class="${got ? 'got' : Number(level) <= tier && 'reached'}"><small>${got ? tr('loja.sp.yours') : tr('loja.pass.level', { n: level })}</small>${what}</li>`;
  });
  return html`<h3>${tr('loja.sp.title')}</h3><p>${sum}${gold}${youAre}</p>
    <ol tabindex="0" aria-label="${tr('loja.sp.aria')}">${cards}</ol>
    <button type="button" class="btn">${tr('loja.sp.open')}</button>`;
}
