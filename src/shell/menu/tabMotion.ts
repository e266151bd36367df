/** The line under a row of tabs slides from the old tab to the new one; an option without such a line bounces. */
import { screenBox } from '@/base/dom/screenBox';
import { MOTION_EASE, motionCalm } from './motionGates';
import { bounce } from './pressMotion';

const TAB_GROUP = '.tabs, .garage-tabs, .pass-tabs, .priv-tabs, #rank-tabs, [role="tablist"], .seg, .mp-modes';
const SELECTED = '.active, .selected, .on, [aria-pressed="true"], [aria-selected="true"], [aria-checked="true"]';
const SLIDE = { duration: 260, easing: MOTION_EASE, pseudoElement: '::after' } as const;
/** The old tab's line must not linger beside the travelling one. */
const HIDE_OTHERS = { duration: 300, pseudoElement: '::after' } as const;
const SAME_PLACE_PX = 1;

const selectedIn = (group: Element) => [...group.children].find((tab) => tab.matches(SELECTED));

/** To be called with a clicked control before the screen has reacted to the click. */
export function followTabSwitch(control: Element): void {
  if (motionCalm()) return;
  const group = control.parentElement?.matches(TAB_GROUP) ? control.parentElement : null;
  const previous = group ? selectedIn(group) : undefined;
  if (group && previous && previous !== control) {
    const from = screenBox(previous);
    const screen = control.closest('.screen, .support');
    requestAnimationFrame(() => moveSelection(group.isConnected ? group : redrawn(group, screen), from));
  } else if (!control.matches(SELECTED) && !control.closest('#menu')) {
    requestAnimationFrame(() => control.isConnected && control.matches(SELECTED) && bounce(control));
  }
}

/** The row that took the place of one which its screen has thrown away. */
function redrawn(group: Element, screen: Element | null): Element | undefined {
  return screen?.getElementsByClassName(group.classList[0] ?? '')[0];
}

function moveSelection(group: Element | undefined, from: DOMRect): void {
  const tab = group && selectedIn(group);
  if (!tab?.animate) return;
  const to = screenBox(tab);
  if (Math.abs(to.left - from.left) <= SAME_PLACE_PX) return;
  if (hasUnderline(tab)) slideUnderline(tab, from, to);
  else bounce(tab);
}

function slideUnderline(tab: Element, from: DOMRect, to: DOMRect): void {
  const shiftPx = from.left + from.width / 2 - (to.left + to.width / 2);
  tab.animate(
    { translate: [`${shiftPx}px 0`, '0 0'], scale: [`${from.width / Math.max(1, to.width)} 1`, '1 1'] },
    SLIDE,
  );
  for (const other of tab.parentElement?.children ?? []) {
    if (other !== tab) other.animate({ scale: ['0 1', '0 1'] }, HIDE_OTHERS);
  }
}

function hasUnderline(tab: Element): boolean {
  const { content, position } = getComputedStyle(tab, '::after');
  return content !== 'none' && content !== 'normal' && position === 'absolute';
}
