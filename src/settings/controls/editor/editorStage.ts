/** What the editor shows of the race: copies of the real controls, and outlines of the HUD that cannot be moved. */
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { CtlBox } from '@/hud/touch/layoutFit';
import { type CtlId, ctlButtonEl, ctlLabel } from '@/hud/touch/layoutStore';
import { type TextKey, tr } from '@/shell/text/texts';

/** What a control happened to be doing when it was copied. */
const STATE_CLASSES = [
  'pressed',
  'coach-ring',
  'hidden',
  'flashing',
  'off',
  'latched',
  'nitro-on',
  'empty',
  'is-active',
];
const STATE_ATTRIBUTES = ['id', 'data-action', 'data-z', 'style', 'aria-expanded'];

export function placeBox({ style }: HTMLElement, { cx, cy, w, h }: CtlBox): void {
  const px = (length: number): string => `${Math.round(length)}px`;
  Object.assign(style, { left: px(cx - w / 2), top: px(cy - h / 2), width: px(w), height: px(h) });
}

/** A solid one is an obstacle. */
export function addGhost(stage: HTMLElement, box: CtlBox, label: TextKey, solid: boolean): void {
  placeBox(mountMarkup(html`<div class="ctl-ed-ghost ${solid && 'is-solid'}">${tr(label)}</div>`, stage), box);
}

/** The copy lies in a holder, since a control would clip the handle on its corner. */
export function addCopy(stage: HTMLElement, id: CtlId): HTMLElement {
  const holder = mountMarkup(
    html`<div class="ctl-ed-btn" data-ctl="${id}" role="img" aria-label="${ctlLabel(id)}"><i class="ctl-ed-handle"></i></div>`,
    stage,
  );
  const copy = ctlButtonEl(id)?.cloneNode(true);
  if (!(copy instanceof HTMLElement)) return holder;
  for (const element of [copy, ...copy.querySelectorAll('*')]) {
    element.classList.remove(...STATE_CLASSES);
    for (const name of STATE_ATTRIBUTES) element.removeAttribute(name);
    // The menus' keys and pads would stop at a button that does nothing here.
    if (element instanceof HTMLButtonElement) element.disabled = true;
  }
  copy.inert = true;
  holder.prepend(copy);
  return holder;
}
