import { screenBox } from '@/base/dom/screenBox';
/** Finds the frame counter a place where it covers nothing: under the record in a race, by the top bar in the menu. */

/** The counter's top right corner, in page pixels. */
export interface CounterPlace {
  top: number;
  right: number;
}

const GAP_PX = { underRecord: 4, beside: 6, column: 8, overhang: 10, sameRow: 2 } as const;
const SMALLEST_PX = { item: 4, button: 2 } as const;

export const MENU_BAR = { left: '#menu .menu-topbar .tb-left > *', right: '#menu .menu-topbar .tb-right' } as const;

/** The boxes of those that take up room. */
function boxesOf(selector: string, smallestPx: number = SMALLEST_PX.item): DOMRect[] {
  const boxes = [...document.querySelectorAll(selector)].map(screenBox);
  return boxes.filter(({ width, height }) => width >= smallestPx && height >= smallestPx);
}

/** The menu is away, or another screen lies over the corner where the counter would stand. */
export function menuCornerCovered(): boolean {
  const menu = document.querySelector('#menu:not(.hidden)');
  const corner = boxesOf(MENU_BAR.right).at(0);
  if (!menu || !corner) return !menu;
  return !menu.contains(document.elementFromPoint(corner.x + corner.width / 2, corner.y + corner.height / 2));
}

export function overlapsPauseButtons(counter: HTMLElement): boolean {
  const own = screenBox(counter);
  return boxesOf('#pause:not(.hidden) button', SMALLEST_PX.button).some(
    (box) => box.left < own.right && box.right > own.left && box.top < own.bottom && box.bottom > own.top,
  );
}

/** Null while the record is not on screen. */
export function placeInRace(counter: HTMLElement): CounterPlace | null {
  const record = boxesOf('#hud-best').at(0);
  if (!record) return null;
  counter.classList.remove('is-col');
  const { offsetWidth: width, offsetHeight: height } = counter;
  const top = record.bottom + GAP_PX.underRecord;
  const column = boxesOf('#hud-rcol > *').filter((box) => box.left >= innerWidth / 2);
  const inTheWay = column.filter((box) => box.top < top + height && box.bottom > top);
  const right = Math.min(record.right, ...inTheWay.map((box) => box.left - GAP_PX.beside));

  // On a narrow screen that pushes it into the nitro bar; then it goes to the foot of the column.
  const nitro = boxesOf('#boost-bar').at(0);
  const upperHalf = column.filter((box) => box.top < innerHeight / 2);
  const foot = upperHalf.sort((a, b) => b.bottom - a.bottom).at(0);
  if (!nitro || !foot || right - width >= nitro.right + GAP_PX.column) return { top, right };
  counter.classList.add('is-col');
  return { top: foot.bottom + GAP_PX.column, right: foot.right };
}

/** The counter must show its widest reading meanwhile. Null while the bar is not on screen. */
export function placeInMenu(counter: HTMLElement): CounterPlace | null {
  const cluster = boxesOf(MENU_BAR.right).at(0);
  if (!cluster) return placeInEmptyCorner(counter);
  const items = boxesOf(MENU_BAR.left);
  const sameRow = items.filter((box) => box.top < cluster.bottom - GAP_PX.sameRow);
  const right = cluster.left - GAP_PX.beside;
  const freeWidth = right - Math.max(0, ...sameRow.map((box) => box.right)) - GAP_PX.beside;
  for (const stacked of [false, true]) {
    counter.classList.toggle('is-col', stacked);
    const { offsetWidth: width, offsetHeight: height } = counter;
    const fits = width + GAP_PX.beside <= freeWidth && height <= cluster.height + GAP_PX.overhang;
    if (fits) return { top: cluster.top + (cluster.height - height) / 2, right };
  }
  counter.classList.remove('is-col');
  const top = Math.max(cluster.bottom, ...items.map((box) => box.bottom)) + GAP_PX.beside;
  const logo = boxesOf('#menu .menu-logo').at(0);
  // Upright, the logo stands right under the bar.
  const covered = logo && logo.right > cluster.right - counter.offsetWidth && logo.top < top + counter.offsetHeight;
  return { top: covered ? Math.max(top, logo.bottom + GAP_PX.beside) : top, right: cluster.right };
}

/** A bar without buttons on its right leaves that corner to the counter. */
function placeInEmptyCorner(counter: HTMLElement): CounterPlace | null {
  const bar = boxesOf('#menu .menu-topbar').at(0);
  counter.classList.remove('is-col');
  return bar ? { top: bar.top + GAP_PX.column, right: bar.right - GAP_PX.column } : null;
}
