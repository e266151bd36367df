/** A row that is wider than the screen: it follows a finger, the wheel, a dragged mouse and two arrows. */
import { screenBox } from '@/base/dom/screenBox';
import './hScroller.lazy.css';
import { html, setHtml } from './html';

export interface Scroller {
  /** Scrolls an element of the row clear of the faded edges. */
  reveal(element: Element, behavior?: 'smooth'): void;
  /** Call it after the row's content has changed. */
  update(): void;
}

type ArrowLabels = Readonly<Record<'prev' | 'next', string>>;

const ARROW_LABELS: ArrowLabels = { prev: 'Ver os anteriores', next: 'Ver os próximos' };
const ARROW_STEP = { leastPx: 120, ofWidth: 0.7 } as const;
const EDGE = { slackPx: 2, fadePx: 36 } as const;
const CHOSEN = ':scope > :is(.active, [aria-selected="true"], [aria-current])';
const WHEEL_LINE_PX = 32;
/** A press that moves no further is still a click. */
const DRAG_AFTER_PX = 6;

const scrollRange = (row: HTMLElement): number => row.scrollWidth - row.clientWidth;

export function hScroller(row: HTMLElement, labels = ARROW_LABELS): Scroller {
  const wrapper = wrap(row, labels);
  const update = (): void => {
    wrapper.classList.toggle('can-l', row.scrollLeft > EDGE.slackPx);
    wrapper.classList.toggle('can-r', row.scrollLeft < scrollRange(row) - EDGE.slackPx);
  };
  const reveal: Scroller['reveal'] = (element, behavior) => {
    const left = row.clientWidth > 0 ? hiddenPart(row, element) : 0;
    if (left !== 0) row.scrollBy({ left, behavior });
    update();
  };
  // What is chosen stays in sight when the phone is turned.
  const onResize = (): void => {
    const chosen = row.querySelector(CHOSEN);
    if (chosen) reveal(chosen);
    else update();
  };
  row.addEventListener('scroll', update, { passive: true });
  if (typeof ResizeObserver === 'function') new ResizeObserver(onResize).observe(row);
  requestAnimationFrame(update);
  followWheel(row);
  followDrag(row);
  return { update, reveal };
}

function wrap(row: HTMLElement, labels: ArrowLabels): HTMLElement {
  const wrapper = Object.assign(document.createElement('div'), { className: 'hs' });
  const arrow = (side: keyof ArrowLabels, icon: string) =>
    html`<button type="button" class="hs-btn hs-${side}" tabindex="-1" aria-label="${labels[side]}"
      ><svg class="ico"><use href="#i-${icon}"/></svg></button>`;
  setHtml(wrapper, html`${arrow('prev', 'left')}${arrow('next', 'right')}`);
  for (const button of wrapper.children) {
    const direction = button.matches('.hs-prev') ? -1 : 1;
    button.addEventListener('click', (event) => {
      event.preventDefault();
      const stepPx = Math.max(ARROW_STEP.leastPx, ARROW_STEP.ofWidth * row.clientWidth);
      row.scrollBy({ left: direction * stepPx, behavior: 'smooth' });
    });
  }
  row.before(wrapper);
  wrapper.prepend(row);
  row.classList.add('hs-row');
  return wrapper;
}

/** How far an element reaches into the fade at the left (negative) or at the right. */
function hiddenPart(row: HTMLElement, element: Element): number {
  const [view, box] = [screenBox(row), screenBox(element)];
  const atLeft = box.left - (view.left + EDGE.fadePx);
  return atLeft < 0 ? atLeft : Math.max(0, box.right - (view.right - EDGE.fadePx));
}

/** At either end the wheel goes back to scrolling the page. */
function followWheel(row: HTMLElement): void {
  const onWheel = (event: WheelEvent): void => {
    if (Math.abs(event.deltaX) >= Math.abs(event.deltaY) || scrollRange(row) <= 0) return;
    const deltaPx = event.deltaY * (event.deltaMode === WheelEvent.DOM_DELTA_LINE ? WHEEL_LINE_PX : 1);
    if (deltaPx < 0 ? row.scrollLeft <= 0 : row.scrollLeft >= scrollRange(row) - 1) return;
    event.preventDefault();
    row.scrollLeft += deltaPx;
  };
  row.addEventListener('wheel', onWheel, { passive: false });
}

function followDrag(row: HTMLElement): void {
  let press: { x: number; scrollLeft: number } | null = null;
  let hasDragged = false;
  const release = (): void => {
    press = null;
    row.classList.remove('is-dragging');
    // The click that ends a drag comes before any timer; a later one, from a key, is a real one.
    setTimeout(() => (hasDragged = false));
  };
  row.addEventListener('pointerdown', ({ pointerType, button, clientX }) => {
    if (pointerType === 'mouse' && button === 0) press = { x: clientX, scrollLeft: row.scrollLeft };
  });
  row.addEventListener('pointermove', ({ clientX, pointerId, buttons }) => {
    if (!press) return;
    // The button was let go outside the row, before a drag had captured the pointer.
    if (buttons === 0) return release();
    const movedPx = clientX - press.x;
    if (!hasDragged && Math.abs(movedPx) > DRAG_AFTER_PX) {
      hasDragged = true;
      row.setPointerCapture(pointerId);
      row.classList.add('is-dragging');
    }
    if (hasDragged) row.scrollLeft = press.scrollLeft - movedPx;
  });
  row.addEventListener('pointerup', release);
  row.addEventListener('pointercancel', release);
  const swallowClick = (event: Event): void => {
    if (!hasDragged) return;
    hasDragged = false;
    event.preventDefault();
    event.stopPropagation();
  };
  row.addEventListener('click', swallowClick, { capture: true });
}
