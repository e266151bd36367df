/** The frame of an editor in the garage's sheet: a head with the way back, a body that scrolls, and a foot. */
import { onPressIn, within } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { icon } from '@/shell/look/icon';
import type { GaragePanel } from '../panel/GaragePanel';
import type { PanelPart } from '../panel/panelPart';
import './editors.lazy.css';

interface SheetWords {
  /** The ids of its elements begin with this, as those of its entry do. */
  readonly name: string;
  readonly label: string;
  readonly back: string;
}

export type Actions = Readonly<Record<string, (value: string) => void>>;

export class EditorSheet {
  readonly root: HTMLElement;
  readonly body: HTMLElement;
  /** Stands for one opening, so that an answer that comes late can tell whether it is still wanted. */
  visit: object | null = null;

  constructor(
    private readonly panel: GaragePanel,
    private readonly words: SheetWords,
    actions: Actions,
  ) {
    const { name, label, back } = words;
    const markup = html`<div class="opt livery-ed" id="${name}-ed" role="dialog" aria-label="${label}">
      <header>
        <button type="button" class="ico-btn" id="${name}-back" aria-label="${back}">${icon('left')}</button>
        <div data-block="head"></div>
      </header>
      <div class="ed-body"></div>
      <footer data-block="foot"></footer>
    </div>`;
    this.root = mountMarkup(markup, document.createElement('div'));
    this.body = within(this.root, '.ed-body');
    within(this.root, 'button').addEventListener('click', () => panel.closeEditor());
    onPressIn(this.root, 'data-act', actions, ({ dataset }) => dataset.value ?? '');
  }

  /** Fills the body, from the top. A name stands for a block that `draw` fills. */
  stack(...blocks: (string | HTMLElement)[]): void {
    for (const block of blocks) {
      if (typeof block === 'string') mountMarkup(html`<div data-block="${block}"></div>`, this.body);
      else this.body.append(block);
    }
  }

  /** @param focus a selector for the control that takes the keyboard */
  open(part: PanelPart, focus: string): void {
    this.panel.openEditor(this.root, part);
    this.visit = {};
    this.root.querySelector<HTMLElement>(focus)?.focus({ preventScroll: true });
  }

  /** For the part's `close`. */
  left(): void {
    this.visit = null;
    document.getElementById(`${this.words.name}-edit`)?.focus({ preventScroll: true });
  }

  draw(blocks: Readonly<Record<string, Markup>>): void {
    for (const [name, markup] of Object.entries(blocks)) redraw(within(this.root, `[data-block="${name}"]`), markup);
  }

  /** By the action of their stepper. */
  showReadOuts(values: Readonly<Record<string, string>>): void {
    for (const output of this.body.querySelectorAll('output')) setText(output, values[output.dataset.of ?? '']);
  }
}
