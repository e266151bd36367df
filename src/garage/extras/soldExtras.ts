/** What the options share that one item unlocks as a whole: without it, every setting can still be tried on the car. */
import { html, type Markup } from '@/base/dom/html';
import type { LookExtras } from '@/cars/look/carLook';
import { tr } from '@/shell/text/texts';
import { setLook } from '../look/editLook';
import type { GaragePanel } from '../panel/GaragePanel';
import { startTryOnPatch } from '../preview/tryOn';

interface ExtraChoice {
  readonly field: keyof LookExtras;
  /** `undefined` takes it off, which is always allowed. */
  readonly value: string | number | undefined;
  readonly item: string;
  readonly name: string;
}

export function chooseExtra({ game, view }: GaragePanel, { field, value, item, name }: ExtraChoice): void {
  const allowed = value === undefined || view.owned.includes(item);
  if (allowed || !startTryOnPatch(game, { [field]: value }, [field], item, name)) setLook(game, field, value);
}

/** A hint that shows while its block is marked as locked. */
export function lockHint(): Markup {
  return html`<p class="opt-hint lock-hint">${tr('p2.preview')}</p>`;
}

export function markLocked(block: Element, locked: boolean): void {
  block.classList.toggle('p2-locked', locked);
}
