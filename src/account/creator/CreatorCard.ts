/**
 * What the profile's two creator cards share: a view that the server sends and that is kept for a while, a field for
 * a code, and a message line. All of it belongs to one account, and goes when another signs in.
 */
import { elById, setShown } from '@/base/dom/elements';
import { copyText } from '@/base/dom/handOver';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { AccountUser } from '../accountUser';
import { onAct } from '../screen/onAct';
import { CODE_LENGTH, maskCode } from './creatorCode';
import './creator.lazy.css';
import './creatorTexts';

const VIEW_KEPT_MS = 30_000;

interface CodeForm {
  label: string;
  placeholder: string;
  button: string;
  hint: string;
}

/** What a card knows for one account. An answer that comes late writes into the record that it was asked for. */
class CardState<View> {
  view: View | null = null;
  loadedAt = 0;
  /** The server had no answer to the last question. */
  unanswered = false;
  readonly request = new OneAtATime();
  typed = '';
  message = '';
  failed = false;

  constructor(readonly player: string) {}
}

function withoutView(unanswered: boolean): Markup {
  if (!unanswered) return html`<p>${tr('criador.loading')}</p>`;
  return html`<p>${tr('conta.noServer')}</p>
    <button type="button" class="cv-sec" data-act="retry">${tr('criador.retry')}</button>`;
}

export abstract class CreatorCard<View> {
  protected readonly el: HTMLElement;
  protected state = new CardState<View>('');
  /** How long a button says that its text was copied. */
  protected abstract readonly copiedMs: number;

  constructor(
    protected readonly account: AccountClient,
    id: string,
  ) {
    this.el = mountMarkup(
      html`<section class="acc-block cr-card hidden" id="${id}" aria-labelledby="${id}-h"></section>`,
    );
    elById('acc-logins').before(this.el);
    onAct(this.el, (act, button) => {
      if (act === 'send') void this.send();
      else if (act === 'retry') void this.load(this.state);
      else this.act(act, button);
    });
    this.el.addEventListener('input', ({ target }) => this.onTyped(target as HTMLInputElement));
    this.el.addEventListener('keydown', (event) => {
      if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return;
      event.preventDefault();
      void this.send();
    });
  }

  /** Whether the card is there at all, in this build and by the server's switches. */
  protected abstract offered(): boolean;
  protected abstract fetchView(): Promise<View | null>;
  protected abstract heading(): [kicker: string, title: string];
  /** Null hides the card. */
  protected abstract content(view: View): Markup | null;
  protected abstract act(act: string, button: HTMLElement): void;
  /** The code in the field is sent. */
  protected abstract submit(code: string, state: CardState<View>): Promise<void>;
  protected abstract tooShortText(): string;

  protected mask(typed: string): string {
    return maskCode(typed);
  }

  render(user: AccountUser | null): void {
    const player = user && this.offered() ? this.account.playerKey : '';
    if (player !== this.state.player) this.state = new CardState(player);
    if (player && Date.now() - this.state.loadedAt > VIEW_KEPT_MS) void this.load(this.state);
    this.paint();
  }

  private async load(state: CardState<View>): Promise<void> {
    state.loadedAt = Date.now();
    state.unanswered = false;
    this.paint();
    const view = await this.fetchView();
    state.view = view ?? state.view;
    state.unanswered = view === null;
    // The next look at the profile asks again.
    if (state.unanswered) state.loadedAt = 0;
    this.paint();
  }

  private onTyped(field: HTMLInputElement): void {
    this.state.typed = this.mask(field.value);
    if (field.value !== this.state.typed) field.value = this.state.typed;
  }

  private async send(): Promise<void> {
    const { state } = this;
    if (state.request.busy) return;
    if (state.typed.length < CODE_LENGTH.min) {
      state.message = this.tooShortText();
      state.failed = true;
    } else {
      await state.request.run(() => {
        this.paint();
        return this.submit(state.typed, state);
      });
    }
    this.paint();
  }

  protected paint(): void {
    const { player, view, unanswered, message, failed, typed } = this.state;
    const content = view ? this.content(view) : withoutView(unanswered);
    setShown(this.el, player !== '' && content !== null);
    const [kicker, title] = this.heading();
    redraw(
      this.el,
      html`<span class="kicker">${kicker}</span><h3 id="${this.el.id}-h">${title}</h3>${content}<p class="acc-msg cr-msg ${failed ? 'is-bad' : 'is-ok'}" data-spoken>${message}</p>`,
    );
    const field = this.el.querySelector('input');
    if (field && field.value !== typed) field.value = typed;
  }

  protected formHtml({ label, placeholder, button, hint }: CodeForm): Markup {
    const id = `${this.el.id}-code`;
    return html`<label class="acc-label" for="${id}">${label}</label>
      <div class="acc-line">
        <input class="field" id="${id}" maxlength="${CODE_LENGTH.max}" autocomplete="off" autocapitalize="characters" spellcheck="false" placeholder="${placeholder}" translate="no">
        <button type="button" class="btn" data-act="send" ${this.state.request.busy && 'disabled'}>${button}</button>
      </div>
      <p>${hint}</p>`;
  }

  /** Says on the button that the text was copied; where the clipboard refuses, it shows `otherwise`. */
  protected async copy(button: HTMLElement, text: string, otherwise = ''): Promise<void> {
    const said = (await copyText(text)) ? tr('criador.copied') : otherwise;
    if (!said || button.dataset.label) return;
    button.dataset.label = button.textContent ?? '';
    button.textContent = said;
    setTimeout(() => {
      button.textContent = button.dataset.label ?? '';
      delete button.dataset.label;
    }, this.copiedMs);
  }
}

export type { CardState };
