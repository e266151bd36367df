/** Finds room for the staff's tray among everything that a race has on screen, which differs with every device. */
import { isLaidOut } from '@/base/dom/elements';
import { screenBox } from '@/base/dom/screenBox';
import { clamp } from '@/base/maths';
import { type SafeInsets, safeAreaInsets } from '@/shell/safeArea';

/** What the tray must not cover. */
const TRAY_AVOID = [
  '#controls .ctrl',
  '#controls .steer-wheel',
  '#controls .steer-zone',
  '#hud-rcol > button',
  '#hud .hud-top',
  '#boost-bar',
  '#hud-lcol > *',
  '#spectate',
  '#free-spec',
  '#free-call',
  '#spec-cam',
  '#radio-on',
].join();
const LEFT_COLUMN = '#hud-lcol > *';

/** In px. */
const TRAY = { widest: 300, narrowest: 220, content: 160 } as const;
const GAP = { edge: 8, around: 8, beside: 6, least: 80, enough: 420, perPxAway: 0.15 } as const;

/** As a `DOMRect` has them. */
export interface Box {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

export interface TraySpace {
  width: number;
  height: number;
  safe: SafeInsets;
  /** The button that opens the tray, and the right end of the race's left column. */
  handle: Box;
  leftColumn: number;
  obstacles: readonly Box[];
}

/** `height` is the most that the tray may have, and `top` already fits it. */
export interface TrayPlace {
  left: number;
  width: number;
  top: number;
  height: number;
}

interface Span {
  from: number;
  to: number;
}

const lengthOf = ({ from, to }: Span): number => to - from;

/** The free stretches of a column, from the top. */
function freeSpans({ from, to }: Span, { obstacles }: TraySpace, page: Span): Span[] {
  const inTheWay = obstacles
    .filter(({ left, right }) => right > from && left < to)
    .map(({ top, bottom }) => ({ from: top - GAP.around, to: bottom + GAP.around }))
    .sort((a, b) => a.from - b.from);
  const spans: Span[] = [];
  let cursor = page.from;
  for (const block of inTheWay) {
    if (block.from > cursor) spans.push({ from: cursor, to: Math.min(block.from, page.to) });
    cursor = Math.max(cursor, block.to);
  }
  spans.push({ from: cursor, to: page.to });
  return spans.filter((span) => lengthOf(span) >= GAP.least);
}

/** A long one near the handle. */
function bestSpan(spans: readonly Span[], handleY: number): Span | null {
  const score = (span: Span): number => {
    const away = Math.max(0, span.from - handleY, handleY - span.to);
    return Math.min(lengthOf(span), GAP.enough) - GAP.perPxAway * away;
  };
  return spans.reduce<Span | null>((best, span) => (best && score(best) >= score(span) ? best : span), null);
}

/** Where it may stand, the most natural first. */
function columnsOf({ width, handle, leftColumn }: TraySpace, page: Span): Span[] {
  const wide = Math.min(TRAY.widest, lengthOf(page));
  const opensRight = (handle.left + handle.right) / 2 < width / 2;
  const [besideLeft, besideRight] = [handle.left - GAP.beside, handle.right + GAP.beside];
  return [
    opensRight ? { from: besideRight, to: besideRight + wide } : { from: besideLeft - wide, to: besideLeft },
    { from: leftColumn + GAP.around, to: leftColumn + GAP.around + wide },
    { from: (width - wide) / 2, to: (width + wide) / 2 },
    { from: page.from, to: page.from + wide },
  ]
    .map(({ from, to }) => ({ from: Math.max(page.from, from), to: Math.min(page.to, to) }))
    .filter((column) => lengthOf(column) >= TRAY.narrowest);
}

export function findTrayPlace(space: TraySpace, contentHeight: number): TrayPlace {
  const { width, height, safe, handle } = space;
  const across = { from: safe.l + GAP.edge, to: width - safe.r - GAP.edge };
  const down = { from: safe.t + GAP.edge, to: height - safe.b - GAP.edge };
  const handleY = (handle.top + handle.bottom) / 2;

  let column: Span = { from: across.from, to: Math.min(across.to, across.from + TRAY.widest) };
  let span: Span | null = null;
  for (const candidate of columnsOf(space, across)) {
    const best = bestSpan(freeSpans(candidate, space, down), handleY);
    if (!best || (span && lengthOf(best) <= lengthOf(span))) continue;
    [column, span] = [candidate, best];
    if (lengthOf(best) >= Math.min(contentHeight, TRAY.content)) break;
  }
  const free = span ?? down;
  const shown = Math.min(contentHeight, lengthOf(free));
  return {
    left: Math.round(column.from),
    width: Math.round(lengthOf(column)),
    top: Math.round(clamp(handle.top - GAP.edge, free.from, free.to - shown)),
    height: Math.floor(lengthOf(free)),
  };
}

function boxesOf(selector: string, except: Element): DOMRect[] {
  return [...document.querySelectorAll(selector)]
    .filter((element) => element !== except && isLaidOut(element))
    .map(screenBox)
    .filter(({ width, height }) => width > 1 && height > 1);
}

/** Puts the tray beside its handle, into a free part of the screen. */
export function placeTray(tray: HTMLElement, handle: HTMLElement): void {
  const leftColumn = boxesOf(LEFT_COLUMN, handle)
    .map(({ right }) => right)
    .filter((right) => right <= innerWidth / 2);
  const safe = safeAreaInsets();
  const space: TraySpace = {
    width: innerWidth,
    height: innerHeight,
    safe,
    handle: screenBox(handle),
    leftColumn: Math.max(safe.l, ...leftColumn),
    obstacles: boxesOf(TRAY_AVOID, handle),
  };
  // How high it is follows from how wide it may be.
  for (let pass = 0; pass < 2; pass++) {
    const { left, width, top, height } = findTrayPlace(space, tray.scrollHeight);
    Object.assign(tray.style, { left: `${left}px`, width: `${width}px`, top: `${top}px`, maxHeight: `${height}px` });
  }
}
