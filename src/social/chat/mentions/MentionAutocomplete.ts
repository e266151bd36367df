/** Offers the names of those who read along while a player types "@" and the first letters. */
import { onClickIn, setShown } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { registerTexts, tr } from '@/shell/text/texts';
import './mentionAutocomplete.lazy.css';

registerTexts({ 'soc.ex.mention': 'Mencionar' });

const MOST_OPTIONS = 6;
/** Assistive technology may move the focus to a name before it presses it. */
const CLOSE_AFTER_BLUR_MS = 150;
const BEGUN_NAME = /(?:^|\s)@([^\s@]{0,16})$/u;
const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

export class MentionAutocomplete {
  private readonly list = document.createElement('div');
  private readonly picked = new Set<string>();
  private options: string[] = [];
  private active = 0;

  constructor(
    private readonly input: HTMLInputElement,
    private readonly names: () => readonly string[],
  ) {
    this.list.className = 'mn-ac hidden';
    this.list.setAttribute('role', 'listbox');
    input.after(this.list);
    input.addEventListener('input', () => this.suggest());
    input.addEventListener('keydown', (event) => this.onKey(event));
    input.addEventListener('blur', () => setTimeout(() => this.close(), CLOSE_AFTER_BLUR_MS));
    // The field keeps the focus, or the list would be gone before a slow press has ended.
    this.list.addEventListener('mousedown', (event) => event.preventDefault());
    onClickIn(this.list, 'button', ({ value }) => this.pick(value));
  }

  /** The names that were picked and still stand in the text. */
  get chosen(): string[] {
    const text = this.input.value.toLowerCase();
    return [...this.picked].filter((name) => text.includes(`@${name.toLowerCase()}`));
  }

  get isOpen(): boolean {
    return this.options.length > 0;
  }

  close(): void {
    this.offer([]);
  }

  /** Some keyboards report a caret at the start while they type at the end. */
  private get beforeCaret(): string {
    const { value, selectionStart } = this.input;
    return value.slice(0, selectionStart || value.length);
  }

  private suggest(): void {
    const begun = BEGUN_NAME.exec(this.beforeCaret)?.[1].toLowerCase();
    const fitting = new Map<string, string>();
    for (const name of this.names()) {
      const key = name.toLowerCase();
      if (name && begun !== undefined && key.startsWith(begun) && !fitting.has(key)) fitting.set(key, name);
    }
    this.offer([...fitting.values()].slice(0, MOST_OPTIONS));
  }

  private offer(names: string[]): void {
    this.options = names;
    this.active = 0;
    this.draw();
  }

  private draw(): void {
    const { list, options, active } = this;
    const rows = options.map((name, index) => {
      const isActive = index === active;
      return html`<button type="button" role="option" tabindex="-1" value="${name}" class="${isActive && 'on'}" aria-selected="${String(isActive)}" translate="no">@${name}</button>`;
    });
    list.setAttribute('aria-label', tr('soc.ex.mention'));
    setHtml(list, html`${rows}`);
    setShown(list, options.length > 0);
  }

  private onKey(event: KeyboardEvent): void {
    const { options, active } = this;
    const { key } = event;
    if (options.length === 0) return;
    if (key in STEPS) {
      this.active = (active + STEPS[key] + options.length) % options.length;
      this.draw();
    } else if (key === 'Enter' || key === 'Tab') this.pick(options[active]);
    else if (key === 'Escape') this.close();
    else return;
    event.preventDefault();
    event.stopPropagation();
  }

  private pick(name: string): void {
    const { input, beforeCaret } = this;
    const begun = BEGUN_NAME.exec(beforeCaret)?.[1];
    if (begun === undefined) return;
    const after = input.value.slice(beforeCaret.length);
    const completed = `${beforeCaret.slice(0, beforeCaret.length - begun.length)}${name} `;
    this.picked.add(name);
    input.value = `${completed}${after}`.slice(0, input.maxLength > 0 ? input.maxLength : undefined);
    input.setSelectionRange(completed.length, completed.length);
    // The field's other listeners count its letters.
    input.dispatchEvent(new Event('input', { bubbles: true }));
    input.focus({ preventScroll: true });
  }
}
