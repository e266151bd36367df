/** The pieces that the garage's options are made of: a titled block, picture chips, segments and sliders. */
import { markActive, within } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import type { CarLook } from '@/cars/look/carLook';
import type { GarageView, PanelOption } from '../panelPart';
import { paintChoices } from './choiceMarks';

export interface Chip {
  readonly value: string | number;
  readonly name: string;
  readonly icon?: Markup;
  readonly title?: string;
  /** What unlocks it. */
  readonly item?: string | null;
  /** The option shows only once its item is released, or only to those who own it. */
  readonly listed?: 'released' | 'owned';
  readonly className?: string;
}

export function optionBlock(title: string, body: HtmlValue): HTMLElement {
  const block = html`<div class="opt"><p class="opt-label"><b>${title}</b><em></em></p>${body}</div>`;
  return mountMarkup(block, document.createElement('div'));
}

/** The words beside the block's title. */
export function setOptionValue(block: Element, value: string): void {
  setText(within(block, '.opt-label em'), value);
}

/** An option that is no more than a choice for one field of the look. */
export function choiceOption(title: string, body: HtmlValue, value: (view: GarageView) => string): PanelOption {
  const root = optionBlock(title, body);
  return {
    root,
    paint(view) {
      setOptionValue(root, value(view));
      paintChoices(root, view);
    },
  };
}

export function chipGrid(field: keyof CarLook, chips: readonly Chip[]): Markup {
  const chip = ({ value, name, icon, title = name, item, listed, className }: Chip) =>
    html`<button type="button" class="pick ${className}" data-value="${value}" data-item="${item}" data-listed="${listed}"
      title="${title}">${icon}<span>${name}</span></button>`;
  return html`<div class="chip-grid" data-look="${field}">${chips.map(chip)}</div>`;
}

type Segments = readonly (readonly [value: string | number, label: string])[];

const segmentButtons = (segments: Segments) =>
  segments.map(([value, label]) => html`<button type="button" data-value="${value}">${label}</button>`);

/** Segments that set a field of the look by themselves. */
export function lookSegments(field: keyof CarLook, segments: Segments): Markup {
  return html`<div class="seg" data-look="${field}">${segmentButtons(segments)}</div>`;
}

/** Segments whose block decides what they mean: see `onPick` and `markPicked`. */
export function ownSegments(name: string, segments: Segments): Markup {
  return html`<div class="seg" data-pick="${name}">${segmentButtons(segments)}</div>`;
}

export function pickButtons(block: Element, name: string): HTMLButtonElement[] {
  return [...block.querySelectorAll<HTMLButtonElement>(`[data-pick="${name}"] button`)];
}

export function onPick(block: Element, name: string, action: (value: string) => void): void {
  for (const button of pickButtons(block, name))
    button.addEventListener('click', () => action(button.dataset.value ?? ''));
}

export function markPicked(block: Element, name: string, value: string | number | null): void {
  for (const button of pickButtons(block, name)) markActive(button, button.dataset.value === String(value));
}

export function slider(label: string, max: number): Markup {
  return html`<input type="range" min="0" max="${max}" step="1" value="0" aria-label="${label}">`;
}

export function setSlider(input: HTMLInputElement, value: number): void {
  input.value = String(value);
  input.style.setProperty('--fill', `${(100 * value) / Number(input.max)}%`);
}

/** A choice whose buttons depend on the car or on what the player owns. They are drawn again only when they differ. */
export function changingOption(
  title: string,
  choices: (view: GarageView) => Markup,
  value: (view: GarageView) => string,
): PanelOption {
  const { root, paint } = choiceOption(title, html`<div class="opt-choices"></div>`, value);
  return {
    root,
    paint(view) {
      redraw(within(root, '.opt-choices'), choices(view));
      paint(view);
    },
  };
}
