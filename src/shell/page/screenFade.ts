/** Hides a cut in the 3D scene: the canvas goes black at once and fades back. */
import { a11yState } from '@/shell/a11y/a11yState';

const FADE = { defaultMs: 380, minGapMs: 160, easing: 'cubic-bezier(0.2, 0.7, 0.3, 1)' } as const;

let lastFadeAt = -Infinity;
let veil: HTMLElement | null = null;

export function screenFade(durationMs: number = FADE.defaultMs): void {
  const now = performance.now();
  if (a11yState.reduceMotion || now - lastFadeAt < FADE.minGapMs) return;
  lastFadeAt = now;
  veil ??= addVeil();
  if (!veil) return;
  veil.style.transition = 'none';
  veil.style.opacity = '1';
  // Reading the layout makes the browser take the black before the transition starts from it.
  void veil.offsetWidth;
  veil.style.transition = `opacity ${durationMs}ms ${FADE.easing}`;
  veil.style.opacity = '0';
}

/** Right after the canvas, so that the screens stay in front of it. */
function addVeil(): HTMLElement | null {
  const canvas = document.getElementById('game');
  if (!canvas) return null;
  const element = document.createElement('div');
  element.setAttribute('aria-hidden', 'true');
  element.style.cssText = 'position:absolute;inset:0;background:#000;pointer-events:none';
  canvas.after(element);
  return element;
}
