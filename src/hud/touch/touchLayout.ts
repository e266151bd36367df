/**
 * Lays the player's own layout over the touch controls, and keeps it there as the screen turns and the modes change.
 * Without one, the style sheet alone places them.
 */
import { elById, isUnhidden } from '@/base/dom/elements';
import { screenBox, zoomOf } from '@/base/dom/screenBox';
import { safeAreaInsets } from '@/shell/safeArea';
import { hudScaleNow, onHudScaleChange } from './hudScale';
import { type CtlBox, fitCtlLayout } from './layoutFit';
import {
  CTL_BUTTONS,
  CTL_EXTRAS,
  type CtlId,
  type CtlLayout,
  ctlButtonEl,
  ctlLayoutKey,
  loadCtlLayouts,
  offeredExtras,
} from './layoutStore';

const PLACEMENT = ['position', 'inset', 'margin', 'width', 'height', 'font-size', 'opacity', 'scale'] as const;
const MODE_CLASSES = ['auto-throttle', 'mode-drag', 'mode-tilt', 'mode-wheel', 'hud-swap'] as const;
const FALLBACK_FONT_PX = 13;
/** A phone that has been turned reports its final size only after a while. */
const SETTLED_AFTER_MS = 600;

/** A control where the style sheet puts it. */
interface CtlRect extends CtlBox {
  fontPx: number;
}

interface Measured {
  rects: Map<CtlId, CtlRect>;
  /** Whatever else was asked for, in that order; null when it is not shown. */
  extra: (CtlBox | null)[];
}

/** The placeholders that keep the HUD's column from closing up behind a button that was moved out of it. */
const slots = new Map<CtlId, { element: HTMLElement; follower: MutationObserver }>();
let appliedSignature = '';

export function watchCtlLayout(): void {
  let frame = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  // Measuring lays the page out twice, so it is done only when something that matters has changed.
  const recheck = (): void => {
    if (ctlSignature() !== appliedSignature) applyCtlLayout();
  };
  const schedule = (): void => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
    frame = requestAnimationFrame(recheck);
    timer = setTimeout(recheck, SETTLED_AFTER_MS);
  };
  new MutationObserver(schedule).observe(elById('controls'), { attributeFilter: ['class', 'data-size', 'data-gear'] });
  new ResizeObserver(schedule).observe(elById('app'));
  for (const type of ['resize', 'orientationchange']) addEventListener(type, schedule);
  onHudScaleChange(applyCtlLayout);
  applyCtlLayout();
}

function ctlSignature(): string {
  const { classList, dataset } = elById('controls');
  const { clientWidth, clientHeight } = elById('app');
  const modes = MODE_CLASSES.map((name) => classList.contains(name));
  return [...modes, dataset.size, dataset.gear, innerWidth, innerHeight, clientWidth, clientHeight].join('|');
}

export function applyCtlLayout(): void {
  appliedSignature = ctlSignature();
  const layout = loadCtlLayouts()[ctlLayoutKey()];
  if (!layout && !elById('controls').classList.contains('ctl-custom')) return;
  restoreDefaults();
  if (layout) placeControls(layout);
  dispatchEvent(new Event('corvena:ctl-layout'));
}

function restoreDefaults(): void {
  const { classList, style } = elById('controls');
  classList.remove('ctl-custom');
  style.removeProperty('--ctl-op');
  for (const id of CTL_BUTTONS) {
    for (const property of PLACEMENT) ctlButtonEl(id)?.style.removeProperty(property);
  }
  for (const { element, follower } of slots.values()) {
    follower.disconnect();
    element.remove();
  }
  slots.clear();
}

function placeControls(layout: CtlLayout): void {
  const [controls, app] = [elById('controls'), elById('app')];
  const { rects } = measureCtlRects();
  const screen = { width: app.clientWidth, height: app.clientHeight, safe: safeAreaInsets(), hudScale: hudScaleNow() };
  controls.classList.add('ctl-custom');
  controls.style.setProperty('--ctl-op', String(layout.opacity));
  for (const [id, box] of fitCtlLayout(rects, layout, screen)) {
    const [element, rect] = [ctlButtonEl(id), rects.get(id)];
    if (!element || !rect) continue;
    pin(element, box, (rect.fontPx * box.w) / rect.w);
    if (!CTL_EXTRAS.includes(id)) continue;
    keepSlot(id, element, rect);
    element.style.opacity = String(layout.opacity);
  }
}

/** Fixed, because the HUD's column would otherwise be what its buttons are placed against. */
function pin(element: HTMLElement, { cx, cy, w, h }: CtlBox, fontPx: number): void {
  const app = screenBox(elById('app'));
  const zoom = zoomOf(element);
  const px = (length: number): string => `${Math.round(length) / zoom}px`;
  Object.assign(element.style, {
    position: 'fixed',
    inset: `${px(app.top + cy - h / 2)} auto auto ${px(app.left + cx - w / 2)}`,
    margin: '0',
    width: px(w),
    height: px(h),
    fontSize: `${(fontPx / zoom).toFixed(2)}px`,
    scale: 'none',
  });
}

function keepSlot(id: CtlId, button: HTMLElement, { w, h }: CtlRect): void {
  const element = document.createElement('span');
  element.className = 'ctl-slot';
  element.style.cssText = `width:${w}px;height:${h}px`;
  const follow = (): boolean => element.classList.toggle('hidden', !isUnhidden(button));
  const follower = new MutationObserver(follow);
  follower.observe(button, { attributeFilter: ['class'] });
  follow();
  button.before(element);
  slots.set(id, { element, follower });
}

/** For the editor: the controls where the style sheet puts them, also while a layout of the player's is in force. */
export function measureUsualLayout(extraSelectors: readonly string[]): Measured {
  restoreDefaults();
  const measured = measureCtlRects(extraSelectors);
  applyCtlLayout();
  return measured;
}

/** Shows the race's layers for an instant, unscaled and with nothing pressed, and leaves them as they were. */
function measureCtlRects(extraSelectors: readonly string[] = []): Measured {
  const root = document.documentElement;
  // Some of the HUD's buttons show only in a match.
  const extras = offeredExtras().flatMap((id) => ctlButtonEl(id) ?? []);
  const layers = [elById('controls'), elById('hud'), ...extras].map((element) => ({
    element,
    classes: element.className,
  }));
  root.classList.add('hudk-off');
  for (const { element } of layers) {
    element.classList.remove('hidden', 'spectating', 'rec-mode');
    element.classList.add('ctl-measuring');
  }

  const rects = new Map<CtlId, CtlRect>();
  for (const id of CTL_BUTTONS) {
    const rect = rectOf(ctlButtonEl(id));
    if (rect) rects.set(id, rect);
  }
  const extra = extraSelectors.map((selector) => rectOf(document.querySelector(selector)));

  for (const { element, classes } of layers) element.className = classes;
  root.classList.remove('hudk-off');
  return { rects, extra };
}

function rectOf(element: Element | null): CtlRect | null {
  if (!element) return null;
  const app = screenBox(elById('app'));
  const { left, top, width: w, height: h } = screenBox(element);
  const fontPx = Number.parseFloat(getComputedStyle(element).fontSize) || FALLBACK_FONT_PX;
  return w >= 1 && h >= 1 ? { cx: left - app.left + w / 2, cy: top - app.top + h / 2, w, h, fontPx } : null;
}
