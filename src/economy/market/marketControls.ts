/** What a press in the market does. */
import { elById, isUnhidden, onClick, onClickIn, onPressIn } from '@/base/dom/elements';
import { oneOf } from '@/base/fields';
import { openGarage } from '@/garage/garageEntry';
import { useLook } from '@/garage/look/editLook';
import { bindInspect } from '@/garage/showroom/inspectGestures';
import { showScreen } from '@/hud/Hud';
import { openShop } from '@/shop/shopEntrance';
import { buy, type ListingSheet, openListing, type SheetAct } from './listingSheet';
import type { MarketUi } from './MarketUi';
import { leaveMarket, MARKET_TABS } from './marketEntrance';
import { buildsToSell, changeFilter, removeListing, renderBuy } from './marketTabs';
import { listBuild, openQuote } from './quoteSheet';

/** What keeps its own gestures while the car beside the sheet is turned. */
const NOT_THE_CAR = '.sheet, button, input';

/**
 * Called once, from the constructor of the screen. The lists and the sheet are listened to at
 * their containers, so their content can be redrawn without binding again.
 */
export function bindMarketControls(ui: MarketUi): void {
  const { root, game } = ui;
  onClick('market-back', () => back(ui));
  onClickIn(elById('market-tabs'), '[data-mtab]', ({ dataset }) => {
    void ui.show(oneOf(dataset.mtab, MARKET_TABS, 'buy'));
  });
  onClickIn(ui.body, 'button', (button) => pressInList(ui, button));
  ui.body.addEventListener('change', ({ target }) => {
    if (!(target instanceof HTMLSelectElement)) return;
    // A filter that asks for a new load goes through `show`; otherwise the list at hand is just
    // drawn again.
    if (changeFilter(ui, target.dataset.filter ?? '', target.value)) void ui.show('buy');
    else renderBuy(ui);
    // Looked up anew by its id, since drawing the list may have replaced the select that was
    // changed.
    elById(target.id).focus();
  });
  onPressIn(elById('market-sheet'), 'data-act', sheetPresses(ui), ({ dataset }) => dataset.target);
  bindInspect(root, game.rig, () => game.garage.preview.marketLook !== null, NOT_THE_CAR);
  document.addEventListener('keydown', (event) => onEscape(ui, event));
}

function back(ui: MarketUi): void {
  // Cleared before the sheet is closed, because `closeSheet` reloads a stale list, and this one is
  // being left.
  ui.stale = false;
  ui.closeSheet();
  leaveMarket(ui.game, ui.cameFrom);
}

/**
 * One press goes back one step: first the sheet, then the market. Without the check for `repeat`,
 * holding the key would do both.
 */
function onEscape(ui: MarketUi, event: KeyboardEvent): void {
  const covered = !isUnhidden(ui.root) || document.querySelector('.support:not(.hidden)');
  if (event.key !== 'Escape' || event.defaultPrevented || event.repeat || covered) return;
  event.preventDefault();
  if (ui.sheet) ui.closeSheet();
  else back(ui);
}

function pressInList(ui: MarketUi, button: HTMLButtonElement): void {
  const { listing, build, remove, login, all } = button.dataset;
  // `login` and `all` are compared with undefined because an attribute without a value reads as an
  // empty string. The first build needs no such care: its index is the text "0", which counts as
  // true.
  if (listing) void openListing(ui, listing);
  else if (remove) void removeListing(ui, button);
  else if (login !== undefined) void ui.game.commands.openAccount();
  else if (all !== undefined) {
    ui.filters.seller = '';
    void ui.show('buy');
  } else if (build) {
    const chosen = buildsToSell(ui)[Number(build)];
    if (chosen) void openQuote(ui, chosen);
  }
}

/** What the sheet's button does, by its `data-act`. Its `data-target` is what the shop is opened at. */
function sheetPresses(ui: MarketUi): Readonly<Record<SheetAct, (target?: string) => unknown>> {
  const { game } = ui;
  return {
    // The sheet is read at the time of the press, and its kind is checked, as both kinds share
    // this table.
    list: () => ui.sheet?.about === 'build' && listBuild(ui, ui.sheet),
    shop: (target) => leaveFor(ui, () => openShop(game, target)),
    buy: () => ui.sheet?.about === 'listing' && buy(ui, ui.sheet),
    login: () => leaveFor(ui, () => game.commands.openAccount()),
    use: () => ui.sheet?.about === 'listing' && useBuild(ui, ui.sheet),
  };
}

function leaveFor(ui: MarketUi, go: () => Promise<void>): void {
  ui.stale = false;
  ui.closeSheet();
  void go();
}

/** "Usar agora na garagem". */
function useBuild(ui: MarketUi, { listing }: ListingSheet): void {
  const { game } = ui;
  if (!listing) return;
  // `leaveFor` closes the sheet first, which takes the market's look off the car, and only then is
  // the bought one put on. The listing was taken from the sheet before that, so closing does not
  // lose it.
  leaveFor(ui, async () => {
    if (game.state !== 'menu') game.commands.toMenu();
    useLook(game, listing.look);
    showScreen(game.hud, 'menu');
    await openGarage(game);
  });
}
