/** A yes-or-no question in the game's own look. The browser's `confirm` would throw a phone out of full screen. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { onClick } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { registerTexts, tr } from '../text/texts';

registerTexts({ 'ask.title': 'Tem certeza?', 'ask.yes': 'Sim', 'ask.no': 'Não' });

export function askToConfirm(question: string): Promise<boolean> {
  const root = mountMarkup(html`<div class="support hidden">
    <div class="dialog" role="alertdialog" aria-modal="true" aria-labelledby="ask-title" aria-describedby="ask-text">
      <h2 id="ask-title">${tr('ask.title')}</h2>
      <p id="ask-text">${question}</p>
      <div class="acts">
        <button type="button" class="ghost" id="ask-no" autofocus>${tr('ask.no')}</button>
        <button type="button" class="primary" id="ask-yes">${tr('ask.yes')}</button>
      </div>
    </div>
  </div>`);
  return new Promise((resolve) => {
    const close = () => closeDialog(root);
    onClick('ask-no', close);
    onClick('ask-yes', () => {
      resolve(true);
      close();
    });
    openDialog(root, { onEscape: close, onBackdrop: close }).addEventListener('abort', () => {
      root.remove();
      resolve(false);
    });
  });
}
