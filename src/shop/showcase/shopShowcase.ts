/**
 * Keeps the showroom in step with the shop before it. The shop need not know of it: what is open, where there is room
 * and what is tried on are read from its markup whenever that changes.
 */
import { elById, isUnhidden } from '@/base/dom/elements';
import { oncePerFrame } from '@/base/frames';
import { once } from '@/base/loading/once';
import { galpaoOpen, onGalpaoToggle } from '@/economy/galpao/galpaoOpen';
import { forgetEntrance, shopCardEntrance } from './cardEntrance';
import { mountShowcase, parkShowcase, showStill } from './garageKeeping';
import { crossfadeCar, setShowcaseHidden } from './showcaseFades';
import { bindShowcaseGestures } from './showcaseGestures';
import { shopStageFrame, shopStageSlot } from './showcaseLayout';
import { coinsSheetOpen, currentShopPane, type ShowcaseSource, showcase, showcasePreview } from './showcaseState';

/** The sheet may have grown, and the car may have been rebuilt, without a word. */
const REFRESH_MS = 400;

let refreshTimer: ReturnType<typeof setInterval> | undefined;

/** Hands the player's car over when it has changed. One that is in sight gives way in the dark. */
function syncShowcaseCar(): void {
  const { shopGarageScene: garage, shopGarageHost: host, shopShowcaseSource: source } = showcase;
  if (!garage || !host || !source || galpaoOpen()) return;
  garage.setNeon(source.neon());
  const car = source.car();
  if (!car) return;
  const key = source.carKey();
  const { shownCar, shownCarKey, showcaseDrawn, showcaseHidden } = showcase;
  if (car === shownCar && key === shownCarKey) return;
  showcase.shownCar = car;
  showcase.shownCarKey = key;
  const inSight = showcaseDrawn && !showcaseHidden && host.style.opacity === '1';
  if (shownCar && car !== shownCar && inSight) crossfadeCar(garage, host, car, key);
  else garage.useCar(car, key);
}

function keepFresh(shop: HTMLElement): void {
  refreshTimer ??= setInterval(() => {
    if (!showcase.shopGarageScene) {
      clearInterval(refreshTimer);
      refreshTimer = undefined;
      return;
    }
    syncShowcaseCar();
    if (shop.classList.contains('showcase')) updateShowcase(shop);
  }, REFRESH_MS);
}

function updateStill(shop: HTMLElement, still: HTMLElement): void {
  const coins = coinsSheetOpen(shop);
  showStill(still, coins ? 'diamantes' : currentShopPane());
  still.style.visibility = shop.classList.contains('showcase') && !coins ? 'hidden' : '';
  scrollStill(still);
}

/** A picture with a car leaves with the slot that shows it. The others stand behind the list. */
function scrollStill(still: HTMLElement): void {
  const slot = document.querySelector('#shop-list [data-pane]:not([hidden]) [data-stage]');
  still.style.translate = slot ? `0 ${-elById('shop-list').scrollTop}px` : '';
}

function updateShowcase(shop: HTMLElement): void {
  if (!isUnhidden(shop)) {
    forgetEntrance();
    parkShowcase(shop);
    return;
  }
  shopCardEntrance(shop);
  mountShowcase(shop, () => updateShowcase(shop));
  if (showcase.showcaseStill) updateStill(shop, showcase.showcaseStill);
  const garage = showcase.shopGarageScene;
  if (!garage) return;
  // The warehouse covers the shop, or tries its offers on the same car.
  if (galpaoOpen()) {
    garage.pause(true);
    return;
  }

  const sheetOpen = shop.classList.contains('showcase');
  const coins = coinsSheetOpen(shop);
  const preview = showcasePreview(shop);
  const besideSheet = coins || preview !== null;
  setShowcaseHidden(sheetOpen && !besideSheet);
  shop.classList.toggle('sg-cover', !sheetOpen || besideSheet);
  garage.focus(besideSheet ? shopStageFrame(shop) : null);
  garage.preview(preview);
  if (coins) garage.go('diamantes');
  else garage.go(preview === null ? currentShopPane() : 'destaques');
  garage.stage(besideSheet ? null : shopStageSlot(shop));
  syncShowcaseCar();
  keepFresh(shop);
}

/** The slot moves with the list, and the car with the slot. */
function followScroll(shop: HTMLElement): void {
  const { shopGarageScene: garage, showcaseStill } = showcase;
  if (showcaseStill) scrollStill(showcaseStill);
  if (!garage || !isUnhidden(shop)) return;
  garage.kick();
  garage.stage(showcasePreview(shop) !== null || coinsSheetOpen(shop) ? null : shopStageSlot(shop));
}

function watchShop(shop: HTMLElement, list: HTMLElement): void {
  const update = oncePerFrame(() => updateShowcase(shop));
  const watcher = new MutationObserver(update);
  watcher.observe(shop, { attributes: true, attributeFilter: ['class'] });
  watcher.observe(list, { attributes: true, attributeFilter: ['hidden'], childList: true, subtree: true });
  const sheet = document.getElementById('shop-sheet');
  if (sheet) watcher.observe(sheet, { attributes: true, attributeFilter: ['class'] });
  addEventListener('resize', update);
  onGalpaoToggle(update);
  list.addEventListener('scroll', () => followScroll(shop), { passive: true });
  bindShowcaseGestures(shop);
  update();
}

const watchOnce = once(() => {
  const shop = document.getElementById('shop');
  const list = document.getElementById('shop-list');
  if (shop && list) watchShop(shop, list);
});

/** Called when the shop's screen has been made. */
export function installShowcase(source: ShowcaseSource): void {
  showcase.shopShowcaseSource = source;
  watchOnce();
}
