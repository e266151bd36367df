/** The monitor's panel in the corner of the screen, and the ways to get its report off a phone. */
import { setText } from '@/base/dom/html';
import { asRecord, textOr } from '@/base/fields';
import { perfEvent } from '@/base/perfLog';
import type { PerfMonitor } from './PerfMonitor';
import { perfReport } from './perfReport';
import { panelText } from './perfText';

const SHARE_TITLE = 'Corvena: desempenho';
const ANSWER_STAYS_MS = { copy: 2000, send: 2500 } as const;
const LONGEST_FILE_NAME = 200;

/** Answers what the button is to say for a moment, if anything. */
type Action = (button: HTMLElement) => Promise<string | null>;

/**
 * Not every browser has the share sheet, so its button is left out and sending falls back to
 * copying where it is missing.
 */
const canShare = (): boolean => typeof navigator.share === 'function';

/**
 * Building one puts it on the page and paints it once. It does not set `monitor.panel` itself, and
 * the monitor repaints only what stands there.
 */
export class PerfOverlay {
  private readonly root = document.createElement('div');
  private readonly text = document.createElement('pre');
  private readonly buttons = document.createElement('div');
  private readonly field = document.createElement('textarea');
  private full = false;

  constructor(
    private readonly monitor: PerfMonitor,
    onClose: () => void,
  ) {
    const { root, text, buttons, field } = this;
    text.addEventListener('click', () => {
      this.full = !this.full;
      // Paints at once, or the click would show nothing until the monitor's next repaint, up to
      // half a second later.
      this.paint();
    });
    this.addAnswering('Copiar', ANSWER_STAYS_MS.copy, () => this.copy());
    // The outcome can be dropped because `share` turns every failure into a return value and never
    // rejects.
    if (canShare()) this.addButton('Compartilhar', () => void share(this.json()));
    this.addAnswering('Enviar relatório', ANSWER_STAYS_MS.send, (button) => this.send(button));
    this.addButton('Zerar', () => monitor.reset());
    this.addButton('Fechar', onClose);
    field.readOnly = field.hidden = true;
    root.id = 'perf-debug';
    root.setAttribute('aria-hidden', 'true');
    root.append(text, buttons, field);
    document.body.append(root);
    this.paint();
  }

  paint(): void {
    setText(this.text, panelText(this.monitor, this.full));
  }

  remove(): void {
    this.root.remove();
  }

  private json(): string {
    return JSON.stringify(perfReport(this.monitor), null, 1);
  }

  private addButton(label: string, action: (button: HTMLElement) => void): void {
    const button = document.createElement('button');
    button.textContent = label;
    // The panel is hidden from screen readers, so its buttons stay out of the tab order too.
    button.tabIndex = -1;
    button.addEventListener('click', () => {
      // With the focus on it, the nitro key would press it again.
      button.blur();
      action(button);
    });
    this.buttons.append(button);
  }

  private addAnswering(label: string, staysMs: number, action: Action): void {
    this.addButton(label, async (button) => {
      // A null answer puts the label back, which also clears any progress text the action wrote.
      // The countdown starts only once the action has finished.
      setText(button, (await action(button)) ?? label);
      setTimeout(() => setText(button, label), staysMs);
    });
  }

  /** A page without HTTPS has no clipboard, and that is how phones reach a development machine. */
  private async copy(): Promise<string> {
    const { field } = this;
    const report = this.json();
    try {
      // Without a clipboard object this line throws, and so lands in the same fallback as a
      // refused permission.
      await navigator.clipboard.writeText(report);
      return 'Copiado!';
    } catch {
      field.value = report;
      // The field has to be visible first: a hidden element takes no focus, and the copy command
      // works on the selection.
      field.hidden = false;
      field.focus();
      field.select();
      // `execCommand` answers whether it copied. On false the field stays open with the report
      // selected, ready to be copied by hand.
      field.hidden = document.execCommand('copy');
      return field.hidden ? 'Copiado!' : 'Selecione e copie';
    }
  }

  private async send(button: HTMLElement): Promise<string | null> {
    const report = JSON.stringify(perfReport(this.monitor));
    // Posting needs both a development build and `perfpost=1` in the page's address; otherwise the
    // report goes to the share sheet.
    if (import.meta.env.DEV && new URLSearchParams(location.search).get('perfpost') === '1') {
      setText(button, 'Enviando…');
      return postToDevServer(report);
    }
    const outcome = canShare() ? await share(report) : 'failed';
    // Only a failure falls back to copying. Someone who closed the share sheet chose not to send,
    // so the button just returns to its label.
    if (outcome === 'failed') return this.copy();
    return outcome === 'shared' ? 'Enviado!' : null;
  }
}

async function share(text: string): Promise<'shared' | 'cancelled' | 'failed'> {
  try {
    await navigator.share({ title: SHARE_TITLE, text });
    return 'shared';
  } catch (error) {
    // The browser rejects with `AbortError` when the share sheet is dismissed, which is a choice
    // and not a failure.
    return error instanceof Error && error.name === 'AbortError' ? 'cancelled' : 'failed';
  }
}

async function postToDevServer(body: string): Promise<string> {
  try {
    const response = await fetch('/__perf', { method: 'POST', headers: { 'Content-Type': 'application/json' }, body });
    // A reply that is not JSON becomes null here and ends as 'Falhou', so the outer catch is left
    // for requests that got no usable answer at all.
    const { ok, file } = asRecord(await response.json().catch(() => null));
    perfEvent('relatório enviado', textOr(file, LONGEST_FILE_NAME, ''));
    // Both the HTTP status and the body's own `ok` must agree; a 200 without `ok: true` counts as
    // failed.
    return response.ok && ok === true ? 'Enviado!' : 'Falhou';
  } catch {
    return 'Falhou (PC fora?)';
  }
}
