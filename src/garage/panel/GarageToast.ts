/** The line in which the garage says how something went. There is one: a new message takes the old one's place. */
import { html, setHtml } from '@/base/dom/html';
import { icon } from '@/shell/look/icon';

export type ToastKind = 'ok' | 'warn';

const KINDS = { ok: { symbol: 'ok', staysMs: 3200 }, warn: { symbol: 'lock', staysMs: 4600 } } as const;

export class GarageToast {
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly line: HTMLElement) {}

  show(text: string, kind: ToastKind): void {
    const { symbol, staysMs } = KINDS[kind];
    setHtml(this.line, html`<span class="is-${kind}">${icon(symbol)}${text}</span>`);
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.hide(), staysMs);
  }

  hide(): void {
    this.line.replaceChildren();
  }
}
