/** A handful of coins, gems or cones that fly from the control just pressed into a wallet, which pulses as they land. */
import { elementCenter } from '@/base/dom/elements';
import { html, trustedMarkup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { clamp, randRange } from '@/base/maths';
import { mediaMatches, vibrate } from '@/shell/device';
import { inputMarks, mayBrighten, uiLowQuality } from '@/shell/menu/motionGates';
import { COIN_ICON_HTML } from '../currency';

interface Point {
  x: number;
  y: number;
}

/** How long one piece flies. */
export const BURST_MS = 560;
/** A change that comes within this of a press is its answer. */
const ANSWER_WITHIN_MS = 3500;
const PIECES = { least: 4, most: 9, perDigit: 1.3, everyMs: 38, sizePx: 24 } as const;
const PATH = { shortestPx: 40, scatterX: 28, scatterY: 11, hopPx: 14, topMarginPx: 4 } as const;
/** The path bows out by a share of its length. */
const BEND = { least: 0.18, most: 0.32, ofAtMostPx: 420 } as const;
/**
 * The three offsets belong to the three values of each pulse below, so the peak comes at 0.3 of
 * 420 ms, after 126 ms.
 */
const PULSE = { timing: { duration: 420, easing: 'ease-out' }, offset: [0, 0.3, 1], buzzMs: 10 };
const BRIGHT_PULSE = { scale: [1, 1.14, 1], filter: ['brightness(1)', 'brightness(1.45)', 'brightness(1)'] };
const PLAIN_PULSE = { scale: [1, 1.12, 1] };
const CURRENCY_KEY = /gold|gems|coins|n\d/;

export function justPressed(): boolean {
  return performance.now() - inputMarks.lastInputAt < ANSWER_WITHIN_MS;
}

/** Answers whether anything flies. */
export function burstInto(counter: Element, key: string, gain: number, delayMs: number): boolean {
  // Every refusal comes before anything is added to the page, so false leaves it untouched: no
  // support for animation, the key 'self' outside a chip, neither an icon nor a currency's key, no
  // measurable target, or a path under 40 px.
  const chip = counter.closest('.wallet-chip');
  const target = counter.closest('.w-cur, .wallet-chip') ?? counter;
  const icon = target.querySelector('.coin, .gem, .cone');
  if (!counter.animate || (key === 'self' && !chip) || (!icon && !CURRENCY_KEY.test(key))) return false;
  const [from, to] = [source(), elementCenter(icon ?? counter)];
  if (!to || Math.hypot(to.x - from.x, to.y - from.y) < PATH.shortestPx) return false;

  // The pieces copy the icon they fly to, so gems fly as gems; a counter without one gets coins.
  const shape = icon ? trustedMarkup(icon.outerHTML) : COIN_ICON_HTML;
  // A burst that starts while another is in the air shares its layer, which goes with the last
  // piece.
  const layer =
    document.querySelector('.m-fx') ?? mountMarkup(html`<div class="m-fx" aria-hidden="true"></div>`, document.body);
  for (let index = 0; index < pieceCount(gain); index++) {
    const piece = mountMarkup(shape, layer);
    // Filling both ways keeps a piece at its first, invisible frame while it waits. The third one
    // waits 76 ms beyond delayMs and lands 560 ms later.
    const timing = { duration: BURST_MS, delay: delayMs + PIECES.everyMs * index, fill: 'both' } as const;
    piece.animate(flight(from, to), timing).onfinish = () => {
      piece.remove();
      // The first piece to land sets off the pulse, so a burst gives one and not one for each
      // piece.
      if (index === 0) pulse(chip ?? target);
      if (layer.childElementCount === 0) layer.remove();
    };
  }
  return true;
}

function source(): Point {
  const pressed = justPressed() ? inputMarks.lastPressRect : null;
  // Without a recent press that left a rectangle, the pieces start from the middle of the window.
  if (!pressed) return { x: innerWidth / 2, y: innerHeight / 2 };
  return { x: pressed.left + pressed.width / 2, y: pressed.top + pressed.height / 2 };
}

function pieceCount(gain: number): number {
  const { least, most, perDigit } = PIECES;
  // The count grows with the digits of the gain: 9 gives 5.3, so 5 pieces; 999 gives 7.9, so 8;
  // 99999 would give 11 and is held at 9. The added 1 keeps a gain of 0 at the least.
  return uiLowQuality() ? least : Math.min(most, Math.round(least + perDigit * Math.log10(gain + 1)));
}

/** A hop, then a bow that gathers speed. The points are those of the piece's top left corner. */
function flight(from: Point, to: Point): Keyframe[] {
  const half = PIECES.sizePx / 2;
  const start = {
    x: from.x + randRange(-PATH.scatterX, PATH.scatterX) - half,
    y: from.y + randRange(-PATH.scatterY, PATH.scatterY) - half,
  };
  const end = { x: to.x - half, y: to.y - half };
  const hop = { x: start.x, y: start.y - PATH.hopPx };
  const at = ({ x, y }: Point, scale: number) => `translate(${x}px, ${y}px) scale(${scale})`;
  // Each easing governs the way to the next frame. The third frame names no opacity, so the fade
  // runs from the second straight to the last.
  return [
    { offset: 0, transform: at(start, 0.3), opacity: 0, easing: 'cubic-bezier(0.2, 0.8, 0.3, 1)' },
    { offset: 0.16, transform: at(hop, 1.05), opacity: 1, easing: 'cubic-bezier(0.35, 0, 0.25, 1)' },
    { offset: 0.55, transform: at(bowPoint(start, end), 0.95), easing: 'cubic-bezier(0.55, 0, 0.9, 0.5)' },
    { offset: 1, transform: at(end, 0.55), opacity: 0.85 },
  ];
}

function bowPoint(start: Point, end: Point): Point {
  const [dx, dy] = [end.x - start.x, end.y - start.y];
  const length = Math.max(1, Math.hypot(dx, dy));
  // The sign follows the direction, so the path bows upwards whether it runs left or right. From
  // (0, 400) to (300, 0) the length 500 counts as 420; a share of 0.25 gives -105, which moves the
  // middle from (150, 200) to (66, 137).
  const bend = randRange(BEND.least, BEND.most) * Math.min(length, BEND.ofAtMostPx) * (dx >= 0 ? -1 : 1);
  return {
    x: clamp(start.x + dx / 2 - (bend * dy) / length, 0, innerWidth - PIECES.sizePx),
    y: clamp(start.y + dy / 2 + (bend * dx) / length, PATH.topMarginPx, innerHeight - PIECES.sizePx),
  };
}

function pulse(chip: Element): void {
  if (mediaMatches('(pointer: coarse)')) vibrate(PULSE.buzzMs);
  chip.animate({ ...(mayBrighten() ? BRIGHT_PULSE : PLAIN_PULSE), offset: PULSE.offset }, PULSE.timing);
}
