/** A yes-or-no question in the game's own look. The browser's `confirm` would throw a phone out of full screen. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { registerTexts, tr } from '../text/texts';

registerTexts({ 'ask.title': 'Tem certeza?', 'ask.yes': 'Sim', 'ask.no': 'Não' });

export function askToConfirm(question: string): Promise<boolean> {
  return askYesOrNo(html`<div class="support hidden">
    <div class="dialog" role="alertdialog" aria-modal="true" aria-labelledby="ask-title" aria-describedby="ask-text">
      <h2 id="ask-title">${tr('ask.title')}</h2>
      <p id="ask-text">${question}</p>
      <div class="acts">
        <button type="button" class="ghost" id="ask-no" data-a="no" autofocus>${tr('ask.no')}</button>
        <button type="button" class="primary" id="ask-yes" data-a="yes">${tr('ask.yes')}</button>
      </div>
    </div>
  </div>`);
}

/** Shows a dialog whose buttons are marked `data-a="yes"` and `"no"`. Every other way out is a no. */
export function askYesOrNo(dialog: Markup): Promise<boolean> {
  const root = mountMarkup(dialog);
  return new Promise((resolve) => {
    const close = () => closeDialog(root);
    root.querySelector('[data-a="no"]')?.addEventListener('click', close);
    root.querySelector('[data-a="yes"]')?.addEventListener('click', () => {
      resolve(true);
      close();
    });
    openDialog(root, { onEscape: close, onBackdrop: close }).addEventListener('abort', () => {
      root.remove();
      resolve(false);
    });
  });
}
