/**
 * On iOS the height that style sheets see lags behind rotations, toolbars and the keyboard. There the app's root gets
 * its height from measurements, repeated until the viewport has settled.
 */
import { isField } from '@/base/dom/textFields';
import { isIosDevice } from '@/shell/device';

const REMEASURE_AFTER_MS = {
  request: [300, 900],
  resize: [120, 400, 900, 1800],
  keyboardClosing: [250, 700],
} as const;
const ZOOMED_ABOVE = 1.01;

let installed = false;
let pendingFrame = 0;
let resizeTimers: number[] = [];

export function installViewportFix(): void {
  if (!isIosDevice()) return;
  installed = true;
  measure();
  window.addEventListener('resize', onResize);
  window.addEventListener('orientationchange', onResize);
  window.visualViewport?.addEventListener('resize', measureNextFrame);
  document.addEventListener('focusout', () => measureAfter(REMEASURE_AFTER_MS.keyboardClosing));
}

/** Measures again, for moments when a wrong height would hurt, such as the start of a run. */
export function requestViewportFix(): void {
  if (!installed) return;
  measureNextFrame();
  measureAfter(REMEASURE_AFTER_MS.request);
}

function onResize(): void {
  measureNextFrame();
  for (const timer of resizeTimers) window.clearTimeout(timer);
  resizeTimers = measureAfter(REMEASURE_AFTER_MS.resize);
}

function measureNextFrame(): void {
  cancelAnimationFrame(pendingFrame);
  pendingFrame = requestAnimationFrame(measure);
}

function measureAfter(delaysMs: readonly number[]): number[] {
  return delaysMs.map((delayMs) => window.setTimeout(measure, delayMs));
}

function measure(): void {
  const app = document.getElementById('app');
  const viewport = window.visualViewport;
  // The keyboard and a zoom both shrink the viewport, and the game must not shrink with them.
  if (!app || isField(document.activeElement) || (viewport?.scale ?? 1) > ZOOMED_ABOVE) return;
  const height = Math.max(viewport?.height ?? 0, window.innerHeight);
  if (height > 0) app.style.height = `${Math.round(height)}px`;
}
