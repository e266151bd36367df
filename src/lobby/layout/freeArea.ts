/** How much of the screen the menu's panels, or those of the screen in its place, leave to the picture behind them. */
import { elById, isUnhidden } from '@/base/dom/elements';
import { screenBox } from '@/base/dom/screenBox';

/** The centre and the size, as shares of the viewport. */
export interface FreeArea {
  cx: number;
  cy: number;
  w: number;
  h: number;
}

export type PanelBox = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom' | 'width' | 'height'>;

const SEEN = { sizePx: 2, opacity: 0.05, panelPx: 8 } as const;
const UPRIGHT_FROM = 1.05;
/** Shares of the viewport that tell a lying screen's rail, side column and dock apart. */
const RAIL = { startsBefore: 0.3, endsBefore: 0.45 } as const;
const SIDE_STARTS_AFTER = 0.4;
const DOCK_STARTS_AFTER = 0.2;
const BAR_ENDS_BEFORE = 0.3;
const MARGIN = 0.015;
/** What stays free whatever the panels take. */
const LEAST = { width: 0.25, height: 0.3, leftUpTo: 0.45 } as const;
const WITHOUT_PANELS: Readonly<FreeArea> = { cx: 0.5, cy: 0.5, w: 0.97, h: 1 };

export function measureFreeArea(out: FreeArea): FreeArea {
  const screen = [...document.querySelectorAll('#app > .screen')].find(isUnhidden);
  if (!screen) return Object.assign(out, WITHOUT_PANELS);
  const upright = isUpright(innerWidth, innerHeight);
  const panels = panelsIn(screen, upright).filter(isSeen);
  const bar = screen.querySelector('.menu-topbar');
  const barBottom = bar && isSeen(bar) ? screenBox(bar).bottom : 0;
  const boxes = panels.map(screenBox);
  return Object.assign(out, freeAreaBeside(innerWidth, innerHeight, barBottom, boxes));
}

const isUpright = (width: number, height: number): boolean => height > UPRIGHT_FROM * width;

/** What only groups others stands for them, as the columns do on an upright screen, where they stretch over the car. */
function panelsIn(parent: Element, upright: boolean): Element[] {
  return [...parent.children].flatMap((child) => {
    if (child.matches('.menu-topbar, #live-feed')) return [];
    const groups = child.matches('.menu-shell') || (upright && child.matches('.lz'));
    return groups || getComputedStyle(child).display === 'contents' ? panelsIn(child, upright) : [child];
  });
}

/** A panel that is only just arriving counts already. */
function isSeen(element: Element): boolean {
  const { width, height } = screenBox(element);
  const { visibility, opacity } = getComputedStyle(element);
  if (Math.min(width, height) < SEEN.sizePx || visibility === 'hidden') return false;
  return Number(opacity) >= SEEN.opacity || element.getAnimations().some((motion) => motion instanceof CSSAnimation);
}

/** All in page pixels. */
export function freeAreaBeside(
  viewWidth: number,
  viewHeight: number,
  barBottom: number,
  panels: readonly PanelBox[],
): FreeArea {
  const width = Math.max(1, viewWidth);
  const height = Math.max(1, viewHeight);
  const upright = isUpright(width, height);
  const top = Math.min(BAR_ENDS_BEFORE * height, barBottom);
  let [left, right, bottom] = [0, width, height];
  for (const panel of panels) {
    if (panel.height < SEEN.panelPx) continue;
    if (!upright && isRail(panel, width)) left = Math.max(left, panel.right);
    else if (!upright && panel.left > SIDE_STARTS_AFTER * width) right = Math.min(right, panel.left);
    else if (panel.top > DOCK_STARTS_AFTER * height) bottom = Math.min(bottom, panel.top);
  }
  left = Math.min(left + MARGIN * width, LEAST.leftUpTo * width);
  right = Math.max(right - MARGIN * width, left + LEAST.width * width);
  bottom = Math.max(bottom, top + LEAST.height * height);
  return {
    cx: (left + right) / 2 / width,
    cy: (top + bottom) / 2 / height,
    w: (right - left) / width,
    h: (bottom - top) / height,
  };
}

function isRail({ left, right, width, height }: PanelBox, viewWidth: number): boolean {
  return left < RAIL.startsBefore * viewWidth && right < RAIL.endsBefore * viewWidth && height > width;
}

const REMEASURE_MS = 1000;
const EASING = 3;
/** As a share of the viewport. */
const MOVED = 0.02;

/** Follows the free area while a scene stands behind the menu. */
export class FreeAreaWatch {
  readonly area: FreeArea = { ...WITHOUT_PANELS };
  private readonly wanted: FreeArea = { ...WITHOUT_PANELS };
  private measuredAt = 0;
  /** The window, the screen or the columns have changed. */
  private stale = true;
  private readonly changes = new MutationObserver(() => this.expire());

  constructor(private readonly measure = measureFreeArea) {}

  start(): void {
    this.expire();
    // The lobby's layout publishes its columns as variables on the root.
    this.changes.observe(document.documentElement, { attributeFilter: ['style'] });
    this.changes.observe(elById('menu'), { attributeFilter: ['class'] });
    addEventListener('resize', this.expire);
  }

  stop(): void {
    this.changes.disconnect();
    removeEventListener('resize', this.expire);
  }

  /** For a picture that stays: whether it was made for another area, as before a panel had arrived. */
  outdated(): boolean {
    const { area, wanted } = this;
    this.remeasure();
    this.stale = Math.abs(wanted.cx - area.cx) + Math.abs(wanted.cy - area.cy) > MOVED;
    return this.stale;
  }

  /** Every step. What changes by itself, as when the lobby fades, moves the picture gently. */
  update(dt: number): void {
    const { area, wanted, stale } = this;
    this.remeasure();
    const share = stale ? 1 : 1 - Math.exp(-EASING * dt);
    area.cx += (wanted.cx - area.cx) * share;
    area.cy += (wanted.cy - area.cy) * share;
    area.w += (wanted.w - area.w) * share;
    area.h += (wanted.h - area.h) * share;
  }

  private remeasure(): void {
    const now = performance.now();
    if (!this.stale && now - this.measuredAt <= REMEASURE_MS) return;
    this.measure(this.wanted);
    this.measuredAt = now;
    this.stale = false;
  }

  private readonly expire = (): void => {
    this.stale = true;
  };
}
