/** Where the showroom behind the shop may show its car: beside an open item sheet, or in a pane's empty slot. */
import { isUnhidden } from '@/base/dom/elements';
import { screenBox } from '@/base/dom/screenBox';
import { clamp } from '@/base/maths';

/** In layout pixels, from the top left corner of the shop. */
export interface StageFrame {
  /** The centre. */
  cx: number;
  cy: number;
  w: number;
  h: number;
}

export interface StageSlot extends StageFrame {
  /** Some of it is inside the visible part of the list. */
  show: boolean;
}

type Box = Pick<DOMRect, 'left' | 'top' | 'bottom' | 'width' | 'height'>;

/** In shares of the shop. */
const SHEET = { atTheRightFrom: 0.3, leastAbove: 0.3 } as const;
/** A car above a sheet stands a little low, clear of what hangs from the top of the screen. */
const LOWERED = { share: 0.08, mostPx: 40 } as const;

/** The area that the sheet leaves free: to its left, or above it. */
export function frameBesideSheet(shop: Box, sheet: Box): StageFrame {
  const leftOfSheet = sheet.left - shop.left;
  if (leftOfSheet > SHEET.atTheRightFrom * shop.width) {
    return { cx: leftOfSheet / 2, cy: shop.height / 2, w: leftOfSheet, h: shop.height };
  }
  const h = Math.max(SHEET.leastAbove * shop.height, sheet.top - shop.top);
  const lowered = clamp(LOWERED.share * h, 0, LOWERED.mostPx);
  return { cx: shop.width / 2, cy: h / 2 + lowered, w: shop.width, h };
}

export function slotInList(shop: Box, list: Box, slot: Box): StageSlot {
  return {
    cx: slot.left - shop.left + slot.width / 2,
    cy: slot.top - shop.top + slot.height / 2,
    w: slot.width,
    h: slot.height,
    show: slot.bottom > shop.top && slot.top < list.bottom,
  };
}

/** The free area beside the item sheet; null without a sheet, or while the shop has no size. */
export function shopStageFrame(shop: Element): StageFrame | null {
  const sheet = document.getElementById('shop-sheet');
  const shopBox = screenBox(shop);
  return sheet && shopBox.width && shopBox.height ? frameBesideSheet(shopBox, screenBox(sheet)) : null;
}

/** The slot at the top of the visible pane; null while a sheet is open, and for a pane without one. */
export function shopStageSlot(shop: Element): StageSlot | null {
  const sheet = document.getElementById('shop-sheet');
  const list = document.getElementById('shop-list');
  const slot = list?.querySelector('[data-pane]:not([hidden]) [data-stage]');
  if (!list || !slot || (sheet && isUnhidden(sheet))) return null;
  const box = screenBox(slot);
  return box.height ? slotInList(screenBox(shop), screenBox(list), box) : null;
}
