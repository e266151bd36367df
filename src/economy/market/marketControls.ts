/** What a press in the market does. */
import { elById, isUnhidden, onClick, onClickIn } from '@/base/dom/elements';
import { openGarage } from '@/garage/garageEntry';
import { useLook } from '@/garage/look/editLook';
import { bindInspect } from '@/garage/showroom/inspectGestures';
import { showScreen } from '@/hud/Hud';
import { openShop } from '@/shop/shopEntrance';
import { buy, openListing, type SheetAct } from './listingSheet';
import type { MarketUi } from './MarketUi';
import { leaveMarket, type MarketTab } from './marketEntrance';
import { buildsToSell, changeFilter, removeListing, renderBuy } from './marketTabs';
import { listBuild, openQuote } from './quoteSheet';

/** What keeps its own gestures while the car beside the sheet is turned. */
const NOT_THE_CAR = '.sheet, button, input';

export function bindMarketControls(ui: MarketUi): void {
  const { root, game } = ui;
  onClick('market-back', () => back(ui));
  onClickIn(elById('market-tabs'), '[data-mtab]', ({ dataset }) => void ui.show(dataset.mtab as MarketTab));
  onClickIn(ui.body, 'button', (button) => pressInList(ui, button));
  ui.body.addEventListener('change', ({ target }) => {
    if (!(target instanceof HTMLSelectElement)) return;
    if (changeFilter(ui, target.dataset.filter ?? '', target.value)) void ui.show('buy');
    else renderBuy(ui);
    elById(target.id).focus();
  });
  onClickIn(elById('market-sheet'), '[data-act]', ({ dataset }) => {
    pressInSheet(ui, dataset.act as SheetAct, dataset.target);
  });
  bindInspect(root, game.rig, () => game.garage.preview.marketLook !== null, NOT_THE_CAR);
  document.addEventListener('keydown', (event) => onEscape(ui, event));
}

function back(ui: MarketUi): void {
  ui.stale = false;
  ui.closeSheet();
  leaveMarket(ui.game, ui.cameFrom);
}

function onEscape(ui: MarketUi, event: KeyboardEvent): void {
  const covered = !isUnhidden(ui.root) || document.querySelector('.support:not(.hidden)');
  if (event.key !== 'Escape' || event.defaultPrevented || event.repeat || covered) return;
  event.preventDefault();
  if (ui.sheet) ui.closeSheet();
  else back(ui);
}

function pressInList(ui: MarketUi, button: HTMLButtonElement): void {
  const { listing, build, remove, login, all } = button.dataset;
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

function pressInSheet(ui: MarketUi, act: SheetAct, target?: string): void {
  const { sheet, game } = ui;
  if (sheet?.about === 'build') {
    if (act === 'list') void listBuild(ui, sheet);
    if (act === 'shop') leaveFor(ui, () => openShop(game, target));
  } else if (sheet?.listing) {
    const { look } = sheet.listing;
    if (act === 'buy') void buy(ui, sheet);
    if (act === 'login') leaveFor(ui, () => game.commands.openAccount());
    if (act === 'use') leaveFor(ui, () => wearBuild(ui, look));
  }
}

function leaveFor(ui: MarketUi, go: () => Promise<void>): void {
  ui.stale = false;
  ui.closeSheet();
  void go();
}

/** "Usar agora na garagem". */
async function wearBuild({ game }: MarketUi, look: Parameters<typeof useLook>[1]): Promise<void> {
  if (game.state !== 'menu') game.commands.toMenu();
  useLook(game, look);
  showScreen(game.hud, 'menu');
  await openGarage(game);
}
