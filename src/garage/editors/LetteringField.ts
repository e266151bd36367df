/** The line of text on a sticker or a banner. What is typed reaches the car only as the server gives it back. */
import type { AccountClient } from '@/account/AccountClient';
import { request } from '@/account/client/session';
import { askTerms } from '@/account/terms/termsGate';
import { onSubmit, setShown, within } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { cleanLabelText, LABEL_LENGTH } from '@/cars/look/plateText';
import { heading } from './editorControls';

type Word = 'title' | 'label' | 'apply' | 'hint' | 'accepted' | 'empty' | 'terms' | 'failed';

interface Lettering {
  readonly id: string;
  readonly check: 'POST /api/decal/text' | 'POST /api/faixas/text';
  readonly words: Readonly<Record<Word, string>>;
  take(text: string): void;
}

export class LetteringField {
  readonly root: HTMLElement;
  private readonly input: HTMLInputElement;
  private readonly button: HTMLButtonElement;
  private readonly status: HTMLElement;
  /** The text on the car; null while there is nothing to carry one. */
  private text: string | null = null;
  /** The check that is under way. */
  private check: object | null = null;

  constructor(
    private readonly account: AccountClient,
    private readonly lettering: Lettering,
  ) {
    const { id, words } = lettering;
    const markup = html`<div class="hidden">${heading(words.title)}
      <form class="plate-form">
        <input class="field" id="${id}" maxlength="${LABEL_LENGTH}" aria-label="${words.label}" autocomplete="off"
          spellcheck="false" enterkeyhint="done" translate="no">
        <button class="btn">${words.apply}</button>
      </form><p class="opt-hint" id="${id}-status" role="status"></p></div>`;
    this.root = mountMarkup(markup, document.createElement('div'));
    this.input = within(this.root, 'input');
    this.button = within(this.root, 'button');
    this.status = within(this.root, '.opt-hint');
    onSubmit(within(this.root, 'form'), () => !this.check && this.submit());
  }

  /** What the player is typing stays for as long as the car's text does. Null hides the field and drops its check. */
  show(text: string | null): void {
    if (text === this.text) return;
    this.text = text;
    this.input.value = text ?? '';
    setShown(this.root, text !== null);
    this.reset();
  }

  reset(): void {
    this.check = null;
    this.button.disabled = false;
    this.say(this.lettering.words.hint);
  }

  private async submit(): Promise<void> {
    const { words, check: route, take } = this.lettering;
    const text = cleanLabelText(this.input.value);
    if (!text) return this.say(words.empty, 'bad');

    const check = {};
    this.check = check;
    const agreed = await askTerms(this.account);
    if (this.check !== check) return;
    this.button.disabled = true;
    const reply = agreed ? await request(this.account, route, { text }) : null;
    if (this.check !== check) return;
    this.reset();
    if (!reply) return this.say(words.terms, 'bad');
    if (!reply.ok || typeof reply.text !== 'string') return this.say((!reply.ok && reply.error) || words.failed, 'bad');
    take(reply.text);
    this.input.value = reply.text;
    this.say(words.accepted);
  }

  private say(message: string, tone?: 'bad'): void {
    setText(this.status, message);
    this.status.classList.toggle('bad', tone === 'bad');
  }
}
