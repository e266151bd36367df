/** A control sinks under the finger and springs back. Only `scale` moves, so a control's own transform is left alone. */
import { mayBrighten, motionCalm } from './motionGates';

/** A wide control sinks by less, or its edges would travel too far. */
const SINK_BY_WIDTH = [
  { widerThanPx: 220, scale: 0.975 },
  { widerThanPx: 90, scale: 0.96 },
] as const;
const SINK_OF_SMALL = 0.92;
const SINK = { duration: 70, easing: 'cubic-bezier(0.2, 0, 0, 1)', fill: 'forwards' } as const;
const MAIN_ACTION = '.primary';
const GLOW = { filter: ['brightness(1)', 'brightness(1.12)'] };

interface Spring {
  peak: number;
  /** How far into the animation the peak lies. */
  at: number;
  ms: number;
}
const RELEASE: Spring = { peak: 1.012, at: 0.6, ms: 170 };
const BOUNCE: Spring = { peak: 1.05, at: 0.45, ms: 240 };

const running = new WeakMap<Element, Animation>();

export function pressDown(control: Element, widthPx: number): void {
  if (motionCalm()) return;
  const scale = SINK_BY_WIDTH.find(({ widerThanPx }) => widthPx > widerThanPx)?.scale ?? SINK_OF_SMALL;
  const glows = control.matches(MAIN_ACTION) && mayBrighten();
  play(control, { scale: [1, scale], ...(glows && GLOW) }, SINK);
}

export function release(control: Element): void {
  if (running.has(control)) spring(control, RELEASE);
}

/** An option says that it has been chosen. */
export function bounce(control: Element): void {
  spring(control, BOUNCE);
}

function spring(control: Element, { peak, at, ms }: Spring): void {
  // The press may be the very one that turned the calm mode on, and it must not stay sunk.
  if (motionCalm()) {
    stop(control);
    return;
  }
  const from = Number.parseFloat(getComputedStyle(control).scale) || 1;
  const animation = play(control, { scale: [from, peak, 1], offset: [0, at, 1] }, { duration: ms, easing: 'ease-out' });
  animation?.addEventListener('finish', () => running.get(control) === animation && running.delete(control));
}

function play(control: Element, frames: PropertyIndexedKeyframes, timing: KeyframeAnimationOptions) {
  stop(control);
  const animation = control.animate?.(frames, timing);
  if (animation) running.set(control, animation);
  return animation as Animation | undefined;
}

function stop(control: Element): void {
  running.get(control)?.cancel();
  running.delete(control);
}
