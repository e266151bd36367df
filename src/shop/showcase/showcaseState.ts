/**
 * What the showroom behind the shop shares with the rest of the page: where its car comes from, and how its stage
 * stands. There is one for the page, and nothing here loads 3D.
 *
 * The shop's markup steers the showroom. It reads the elements `shop`, `shop-list` with its `data-pane` panes and
 * their `data-stage` slots, and `shop-sheet`; and it marks the shop with `sg-on` (there is a showroom or its picture),
 * `sg-stage` (in 3D), `sg-low` (a picture), `sg-cover` (it fills the view) and `sg-dragged` (the car was turned).
 */
import { isUnhidden } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import type { BuiltCar } from '@/cars/build/builtCar';
import { galpaoOpen } from '@/economy/galpao/galpaoOpen';
import type { ShopGarage } from '@/scenery/stages/ShopGarage';
import { stageOptions, stageStillUrl } from '@/scenery/stages/stageOptions';

/** Each has a corner in the showroom. */
export const SHOP_PANES = ['destaques', 'diamantes', 'carros', 'visual', 'pacotes', 'passe'] as const;
export type ShopPane = (typeof SHOP_PANES)[number];

export type VipBadge = 'vip30' | 'vip365' | 'clube';

/** Asked on every update. */
export interface ShowcaseSource {
  /** Null while the car is being rebuilt. */
  car(): BuiltCar | null;
  /** Changes whenever the car has to be shown anew. */
  carKey(): string;
  /** What is tried on, as a camera pose of the showroom; null for nothing, or for what the showroom cannot show. */
  preview(): string | null;
  neon(): { id: string; hex: number } | null;
}

/** A stage that is kept alive off screen, and the options that it was made with. */
interface ParkedGarage {
  readonly garage: ShopGarage;
  readonly host: HTMLElement;
  readonly key: string;
}

class ShowcaseState {
  shopShowcaseSource: ShowcaseSource | null = null;
  /** The mounted stage, and the element that holds its canvas. */
  shopGarageScene: ShopGarage | null = null;
  shopGarageHost: HTMLElement | null = null;
  /** The shop is open and has a showroom, though its stage may still be loading. */
  showcaseMounted = false;
  /** Raised whenever the showroom is mounted or parked. A stage that was loaded for an older number is not wanted. */
  showcaseMountSeq = 0;
  /** Weak devices are shown a picture in place of the stage. */
  showcaseStill: HTMLElement | null = null;
  parkedGarage: ParkedGarage | null = null;
  garagePrewarming = false;
  shownCar: BuiltCar | null = null;
  shownCarKey = '';
  /** The stage has drawn a frame since it was mounted. */
  showcaseDrawn = false;
  /** An item sheet without a preview has faded the stage out. */
  showcaseHidden = false;
}

export const showcase = new ShowcaseState();

export function stageOptionsKey(): string {
  return JSON.stringify(stageOptions());
}

export function currentShopPane(): ShopPane {
  const shown = document.querySelector<HTMLElement>('#shop-list [data-pane]:not([hidden])')?.dataset.pane;
  return SHOP_PANES.find((pane) => pane === shown) ?? 'destaques';
}

/** The sheet of the gem packs, which stands before the gems' own corner. */
export function coinsSheetOpen(shop: Element): boolean {
  const sheet = document.getElementById('shop-sheet');
  return shop.classList.contains('showcase') && !!sheet && isUnhidden(sheet) && sheet.classList.contains('sheet-coins');
}

export function showcasePreview(shop: Element): string | null {
  if (!shop.classList.contains('showcase') || coinsSheetOpen(shop)) return null;
  return showcase.shopShowcaseSource?.preview() ?? null;
}

/** The camera is on its way from one corner to another. */
export function showcaseWalking(): boolean {
  return showcase.shopGarageScene?.walking ?? false;
}

/** The showroom hides the game's own scene, which then need not be drawn. */
export function shopShowcaseDrawing(): boolean {
  const { shopGarageScene, showcaseDrawn, showcaseHidden } = showcase;
  return shopGarageScene !== null && showcaseDrawn && !showcaseHidden && !galpaoOpen();
}

/** Marks an element as the place of a badge, with its picture to show until the 3D one arrives. */
export function vip3dAttrs(badge: VipBadge): Markup {
  return html`data-vip3d="${badge}" style="--v3d:url('${stageStillUrl(`vip-${badge}`)}')"`;
}
