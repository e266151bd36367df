/**
 * What the staff's panel and Support's have in common: a dialog whose body is drawn anew after every change, a line for
 * the server's answer, and acts that want a second press. These panels speak Portuguese alone, as the team does.
 */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClickIn } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import './staff.lazy.css';

registerTexts({ 'sup.close': 'Fechar' });

interface Hooks {
  /** A control was pressed: its `data-st`, and its `data-v`. */
  onPress(act: string, value: string): void;
  /** Whatever is typed is kept at once, so that a late answer may redraw the fields. */
  onType(fieldId: string, value: string): void;
  /** Enter, in a field. */
  onEnter(fieldId: string): void;
}

export class StaffFrame {
  readonly box: HTMLElement;
  readonly body: HTMLElement;
  readonly act = new OneAtATime();
  /** What the next press on the same button confirms; any other press forgets it. */
  confirm = '';
  private armed = '';
  private msg = '';
  private tone: 'note' | 'bad' = 'note';

  constructor(id: string, titleId: string, hooks: Hooks) {
    this.box = mountMarkup(html`<div class="support hidden" id="${id}" translate="no" lang="pt-BR">
      <div class="dialog is-long st-panel" role="dialog" aria-modal="true" aria-labelledby="${titleId}">
        <button type="button" class="ico-btn st-close" id="${id}-close" aria-label="${tr('sup.close')}">${icon('x')}</button>
        <div class="st-frame" id="${id}-body"></div>
      </div>
    </div>`);
    this.body = elById(`${id}-body`);
    elById(`${id}-close`).addEventListener('click', () => this.close());
    onClickIn(this.body, '[data-st]', ({ dataset }) => {
      if (this.act.busy) return;
      this.armed = this.confirm;
      this.confirm = '';
      hooks.onPress(dataset.st ?? '', dataset.v ?? '');
    });
    this.body.addEventListener('input', ({ target }) => {
      const { id: fieldId, value } = target as HTMLInputElement;
      hooks.onType(fieldId, value);
    });
    this.body.addEventListener('keydown', (event) => {
      const field = event.target as HTMLElement;
      if (event.key !== 'Enter' || event.isComposing || !field.matches('input.field')) return;
      event.preventDefault();
      if (this.act.busy) return;
      this.confirm = '';
      hooks.onEnter(field.id);
    });
  }

  /** The signal ends when it closes. */
  open(): AbortSignal {
    this.say('');
    const close = () => this.close();
    const focus = elById(`${this.box.id}-close`);
    const visit = openDialog(this.box, { focus, onEscape: close, onBackdrop: close, isOwn: true });
    visit.addEventListener('abort', close);
    return visit;
  }

  close(): void {
    this.confirm = '';
    closeDialog(this.box);
    this.body.replaceChildren();
  }

  /** Whether this very act was asked for by the press before. If not, it is what the next press confirms. */
  isSure(key: string): boolean {
    if (this.armed === key) return true;
    this.confirm = key;
    this.say('');
    return false;
  }

  /** Answers whether an act was waiting for its second press. */
  disarm(): boolean {
    const wasArmed = this.confirm !== '';
    this.confirm = '';
    return wasArmed;
  }

  say(text: string, tone: 'note' | 'bad' = 'note'): void {
    this.msg = text;
    this.tone = tone;
  }

  msgHtml(): Markup | '' {
    if (!this.msg) return '';
    return this.tone === 'bad'
      ? html`<p class="st-msg bad" role="alert">${this.msg}</p>`
      : html`<p class="st-msg" data-spoken>${this.msg}</p>`;
  }

  /** The focus, the caret and the place in the list stay where they were. A late answer draws nothing once it is closed. */
  draw(markup: Markup): void {
    const { body } = this;
    if (!isUnhidden(this.box)) return;
    const focused = document.activeElement as HTMLInputElement | null;
    const place = body.querySelector('.st-pane')?.scrollTop ?? 0;
    const [id, caret] = body.contains(focused) ? [focused?.id, focused?.selectionStart] : ['', null];
    setHtml(body, markup);
    body.querySelector('.st-pane')?.scrollTo(0, place);
    if (!id) return;
    const same = document.getElementById(id) as HTMLInputElement | null;
    same?.focus({ preventScroll: true });
    if (typeof caret === 'number') same?.setSelectionRange(caret, caret);
  }

  focus(fieldId: string): void {
    document.getElementById(fieldId)?.focus();
  }
}

/** A kicker over the panel's title. */
export function headHtml(titleId: string, kicker: string, title: string, badge = ''): Markup {
  return html`<header class="st-head">
    <p class="kicker">${kicker}${badge && html` <span class="staff-badge">${badge}</span>`}</p>
    <h2 id="${titleId}">${title}</h2>
  </header>`;
}

export function tabsHtml<Tab extends string>(tabs: Readonly<Record<Tab, string>>, chosen: Tab): Markup {
  const tab = ([id, name]: [string, string]) =>
    html`<button type="button" role="tab" id="st-tab-${id}" data-st="tab" data-v="${id}" aria-selected="${String(id === chosen)}">${name}</button>`;
  return html`<div class="tabs" role="tablist">${Object.entries<string>(tabs).map(tab)}</div>`;
}

interface Act {
  act: string;
  value?: string | number;
  text: string;
  /** In the place of the text while the act waits for its second press. */
  sure?: string;
  isDanger?: boolean;
}

/** A button, with the question it asks once it was pressed. */
export function actHtml({ act, value = '', text, sure, isDanger }: Act, isArmed = false): Markup {
  const look = isArmed || isDanger ? 'btn danger' : 'btn';
  return html`<button type="button" class="${look} ${isArmed && 'is-armed'}" id="st-${act}-${value}" data-st="${act}" data-v="${value}">${isArmed && sure ? sure : text}</button>`;
}

/** One choice of a few. */
export function picksHtml<Value extends string | number>(
  label: string,
  act: string,
  choices: readonly (readonly [Value, string])[],
  chosen: Value,
): Markup {
  return html`<div class="st-picks" role="group" aria-label="${label}">${choices.map(
    ([value, text]) =>
      html`<button type="button" class="chip" id="st-${act}-${value}" data-st="${act}" data-v="${value}" aria-pressed="${String(value === chosen)}">${text}</button>`,
  )}</div>`;
}

export function factsHtml(facts: readonly (readonly [text: string, isOn: boolean] | false)[]): Markup {
  return html`<ul class="st-facts">${facts.map((fact) => fact && html`<li class="${fact[1] && 'on'}">${fact[0]}</li>`)}</ul>`;
}
