/** The dark layer that answers a tap at once, while the prize stage that will cover the page is still loading. */
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';

const HOLD = { usualMs: 2500, fadeMs: 220 } as const;

let hold: { layer: HTMLElement; timer: ReturnType<typeof setTimeout> } | undefined;

/** Covers the stage with a layer that goes by itself after `ms`. */
export function holdStage(ms: number = HOLD.usualMs): void {
  clearTimeout(hold?.timer);
  const layer = hold?.layer ?? mountMarkup(html`<div class="st3-hold" aria-hidden="true"><i></i></div>`, document.body);
  hold = { layer, timer: setTimeout(hideStageHold, ms) };
}

export function hideStageHold(): void {
  if (!hold) return;
  const { layer, timer } = hold;
  hold = undefined;
  clearTimeout(timer);
  layer.style.opacity = '0';
  setTimeout(() => layer.remove(), HOLD.fadeMs);
}
