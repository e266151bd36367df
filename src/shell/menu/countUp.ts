/** A number that counts up, or down, to its value on screen. */
import { setText } from '@/base/dom/html';
import { easeOutCubic } from '@/base/easing';
import { hasFrames } from '@/base/frames';
import { clamp, lerp } from '@/base/maths';
import { motionCalm } from './motionGates';

/** Answers the function that ends the count at once, on its final value. */
export function countUp(
  element: Element,
  target: number,
  format: (value: number) => string,
  durationMs = 700,
  delayMs = 0,
  from = 0,
): () => void {
  let frame = 0;
  const finish = (): void => {
    if (frame) cancelAnimationFrame(frame);
    setText(element, format(target));
    element.classList.remove('m-counting');
  };
  if (motionCalm() || !(Math.abs(target - from) > 0) || !hasFrames()) {
    finish();
    return finish;
  }

  const startsAt = performance.now() + delayMs;
  const draw = (): void => {
    const progress = clamp((performance.now() - startsAt) / durationMs, 0, 1);
    if (progress === 1 || !element.isConnected) {
      finish();
      return;
    }
    setText(element, format(lerp(from, target, easeOutCubic(progress))));
    frame = requestAnimationFrame(draw);
  };
  element.classList.add('m-counting');
  draw();
  return finish;
}
