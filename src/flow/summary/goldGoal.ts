/** The summary's reason to go on earning gold: the best thing that it buys already, or else the next one it will buy. */
import { elById, isUnhidden, onClick, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { ownedRealOf } from '@/cars/owned/itemLoans';
import type { OwnedList } from '@/cars/owned/ownedItems';
import type { Game } from '@/core/Game';
import { hasSummaryOf } from '@/core/gameQueries';
import { goldHtml, missingText, walletAmount } from '@/economy/currency';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { ShopEntry, ShopKind } from '@/shop/catalogue/shopEntry';
import { onPrices, pricesOfToday } from '@/shop/prices';
import { openShop } from '@/shop/shopEntrance';
import { shopImageUrl } from '@/shop/shopImageUrl';
import { has } from '@/shop/shopOwnership';

registerTexts({
  'race.goal.can': 'Você já pode comprar · {gold}',
  'race.goal.miss': '{missing} · você tem {gold}',
  'race.goal.get': 'Pegar',
  'race.goal.see': 'Ver',
});

/** What is worth saving for. */
const WORTH_A_GOAL: readonly ShopKind[] = ['item', 'trails', 'plate', 'pack', 'cars', 'perk'];

const priceOf = (entry: ShopEntry) => walletAmount(entry, 'gold');

/**
 * Works on what is worth a goal, has a gold price above zero and is not owned yet. When nothing is
 * left, the answer is undefined.
 */
export function goalFor(catalogue: readonly ShopEntry[], owned: OwnedList, gold: number): ShopEntry | undefined {
  const candidates = catalogue
    .filter((entry) => WORTH_A_GOAL.includes(entry.kind) && priceOf(entry) > 0 && !has(entry.id, owned, catalogue))
    .sort((a, b) => priceOf(a) - priceOf(b));
  // Relies on the ascending order: the last affordable entry is the dearest. With 900 of gold and
  // prices of 500, 900, 900 and 1000 it is the second 900, and the search below returns to the
  // first. With 100 nothing is affordable, and the first price above it, 500, becomes the goal.
  const dearest = candidates.findLast((entry) => priceOf(entry) <= gold);
  // Of equals, the one that stands first in the catalogue.
  return candidates.find((entry) => (dearest ? priceOf(entry) === priceOf(dearest) : priceOf(entry) > gold));
}

function goalHtml(entry: ShopEntry, gold: number): Markup {
  const price = priceOf(entry);
  const canBuy = price <= gold;
  const line = canBuy
    ? trHtml('race.goal.can', { gold: goldHtml(price) })
    : trHtml('race.goal.miss', { missing: missingText('gold', price - gold), gold: goldHtml(gold) });
  // 500 of gold towards a price of 900 fills 56% of the bar; from the full price on it stays at
  // 100. The price is never zero here, since `goalFor` leaves such entries out.
  const share = Math.min(100, Math.round((gold / price) * 100));
  return html`<img src="${shopImageUrl(entry.id)}" alt="" draggable="false">
    <span class="gt-text">${dataText(entry.name)}<small>${line}</small>
      <span class="bar way" style="--v:${share}%" aria-hidden="true"><i></i></span></span>
    <b>${tr(canBuy ? 'race.goal.get' : 'race.goal.see')}</b>`;
}

export function bindGoal(game: Game): void {
  // The item is read from the element at the press, because `showGoal` writes a new one there for
  // each goal.
  onClick('go-goal', () => void openShop(game, elById('go-goal').dataset.item));
  onPrices(() => isUnhidden(elById('go-goal')) && void showGoal(game));
}

export function hideGoal(): void {
  setShown(elById('go-goal'), false);
}

/** When a run has ended, and once more when its gold has come. */
export async function showGoal(game: Game): Promise<void> {
  const { account, run } = game;
  const element = elById('go-goal');
  // Hidden first, so that each early return below leaves no goal of an earlier run standing.
  hideGoal();
  if (!account.user) return;
  const prices = await pricesOfToday(account);
  // Read again after the wait for the prices: by now the player may have signed out or left this
  // run's summary.
  const { user } = account;
  if (!user || !hasSummaryOf(game, run)) return;
  const goal = goalFor(prices, ownedRealOf(user), user.gold);
  if (!goal) return;
  element.dataset.item = goal.id;
  setHtml(element, goalHtml(goal, user.gold));
  setShown(element, true);
}
