// What a player sees of the page, and what lies where.
import { screenBox } from '@/base/dom/screenBox';

/** Classes that come and go with a control's state, and tell nothing of which control it is. */
const STATE_CLASSES = /^(active|on|off|selected|is-.*|has-.*|hidden|new|nv-.*|locked|owned|\d.*)$/;

/** On a control, and at these parts of its width and height a finger may come down. */
const FINGERTIPS = [
  [0.5, 0.5],
  [0.25, 0.5],
  [0.75, 0.5],
  [0.5, 0.2],
  [0.5, 0.8],
] as const;

export interface Aim {
  x: number;
  y: number;
  /** What lies over the control at every point that was tried. */
  covered: string | null;
}

export const lastingClasses = ({ classList }: Element): string[] =>
  [...classList].filter((name) => !STATE_CLASSES.test(name));

/** For the eyes of whoever reads the findings. */
export function labelOf(element: Element | null): string {
  if (!element) return 'nothing';
  const classes = lastingClasses(element).slice(0, 2);
  return element.localName + (element.id ? `#${element.id}` : classes.map((name) => `.${name}`).join(''));
}

export const shows = (element: Element): boolean =>
  element.checkVisibility({ visibilityProperty: true, opacityProperty: true }) && !element.closest('[inert]');

/** Without scrolling: what lies outside the view counts when its pane can be scrolled. */
export function canBeReached(element: Element): boolean {
  const { width, height } = screenBox(element);
  if (width < 2 || height < 2) return false;
  if (isHit(element, pointOn(element))) return true;
  const pane = scrollerOf(element);
  const hit = pane && hitAt(pointOn(pane));
  return Boolean(hit && pane.contains(hit));
}

/** Scrolls only as far as needed to press it. */
export function bringIntoView(element: Element): Aim {
  if (!isHit(element, pointOn(element)))
    element.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
  const points = FINGERTIPS.map(([across, down]) => pointOn(element, across, down));
  const [middle] = points;
  const free = points.find((point) => isHit(element, point));
  if (free) return { ...free, covered: null };
  return { ...middle, covered: isInView(middle) ? labelOf(hitAt(middle)) : 'the edge of the screen' };
}

interface Point {
  x: number;
  y: number;
}

function pointOn(element: Element, across = 0.5, down = 0.5): Point {
  const { left, top, width, height } = screenBox(element);
  return { x: left + width * across, y: top + height * down };
}

const isInView = ({ x, y }: Point): boolean => x >= 0 && y >= 0 && x < innerWidth && y < innerHeight;

const hitAt = ({ x, y }: Point): Element | null => document.elementFromPoint(x, y);

/** A press on a label goes to its control. */
function isHit(element: Element, point: Point): boolean {
  const hit = hitAt(point);
  return hit !== null && (element.contains(hit) || hit.closest('label')?.contains(element) === true);
}

function scrollerOf(element: Element): Element | null {
  for (let at = element.parentElement; at; at = at.parentElement) {
    const { overflowX, overflowY } = getComputedStyle(at);
    if (/auto|scroll/.test(overflowY) && at.scrollHeight > at.clientHeight + 1) return at;
    if (/auto|scroll/.test(overflowX) && at.scrollWidth > at.clientWidth + 1) return at;
  }
  return null;
}
