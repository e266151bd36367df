/** The buttons that both editors are made of. Each names an action and a value, which `EditorSheet` carries out. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { lineIcon } from '@/shell/look/icon';

type Value = string | number;

/** The id lets a button keep the focus when its block is drawn again. */
export const does = (action: string, value: Value = ''): Markup =>
  html`type="button" id="ed-${action}-${value}" data-act="${action}" data-value="${value}"`;

export const pressed = (on: boolean): Markup => html`aria-pressed="${String(on)}"`;

export function heading(title: string, value = ''): Markup {
  return html`<p class="opt-label"><b>${title}</b><em>${value}</em></p>`;
}

export function chip(action: string, value: Value, label: HtmlValue, on?: boolean, className = ''): Markup {
  return html`<button ${does(action, value)} class="chip ${className}" ${on !== undefined && pressed(on)}>${label}</button>`;
}

export function segments(
  action: string,
  label: string,
  choices: readonly (readonly [value: Value, label: HtmlValue])[],
  chosen: Value,
): Markup {
  const buttons = choices.map(
    ([value, words]) =>
      html`<button ${does(action, value)} class="${value === chosen && 'active'}" ${pressed(value === chosen)}>${words}</button>`,
  );
  return html`<div class="seg" role="group" aria-label="${label}">${buttons}</div>`;
}

/** Without a colour it is the swatch for "none". */
export function colourSwatch(action: string, hex: string, name: string, on: boolean): Markup {
  return html`<button ${does(action, hex)} class="swatch ${!hex && 'off'} ${on && 'active'}" ${pressed(on)}
    ${hex && html`style="--c:#${hex}"`} title="${name}" aria-label="${name}"></button>`;
}

interface StepEnd {
  readonly icon: string;
  readonly label: string;
}

export const STEP_ICONS = { less: 'M5 12h14', more: 'M5 12h14M12 5v14' } as const;

/** Its value is −1 or 1. The read-out is filled in apart, so that a step draws no button again. */
export function stepper(action: string, title: string, down: StepEnd, up: StepEnd): Markup {
  const end = (way: number, { icon, label }: StepEnd) =>
    html`<button ${does(action, way)} class="ico-btn" aria-label="${label}">${lineIcon(icon)}</button>`;
  return html`<div class="ed-step" role="group" aria-label="${title}">
    <span><small>${title}</small><output data-of="${action}"></output></span>${end(-1, down)}${end(1, up)}</div>`;
}
