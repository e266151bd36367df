/** The sheet on which a player accepts the terms before a first word in the chat. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { registerTexts, tr } from '@/shell/text/texts';
import { say } from '../formControls';
import { termsConsentHtml } from './termsConsent';
import '../accountForms.lazy.css';
import './termsSheet.lazy.css';

registerTexts({
  'terms.title': 'Antes de conversar',
  'terms.body':
    'O chat e o chat de voz seguem os Termos de uso e as Regras da comunidade. Aqui não tem espaço para ofensa, ' +
    'assédio, preconceito, ameaça, golpe nem nada ilegal: a equipe apaga o que for denunciado e pode silenciar ou ' +
    'banir quem quebrar as regras.',
  'terms.need': 'Marque que leu e aceita para continuar.',
  'terms.no': 'Agora não',
  'terms.yes': 'Aceitar e continuar',
});

function sheetHtml(): Markup {
  return html`<div class="support hidden" id="tg-sheet">
    <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="tg-title">
      <h2 id="tg-title">${tr('terms.title')}</h2>
      <p>${tr('terms.body')}</p>
      <label class="check acc-check"><input type="checkbox" id="tg-ok"><span>${termsConsentHtml()}</span></label>
      <div id="tg-msg" role="alert"></div>
      <div class="acts">
        <button type="button" class="ghost" id="tg-no">${tr('terms.no')}</button>
        <button type="button" class="primary" id="tg-yes">${tr('terms.yes')}</button>
      </div>
    </div>
  </div>`;
}

/**
 * Answers true once the player has accepted and `record` is done, false when the sheet is closed before. That may take
 * a silent server very long, and nobody has to wait for it.
 */
export function showTermsSheet(record: () => Promise<void>): Promise<boolean> {
  const sheet = mountMarkup(sheetHtml());
  const yes = elById<HTMLButtonElement>('tg-yes');
  let accepted = false;

  const decline = () => closeDialog(sheet);
  onClick('tg-no', decline);
  onClick('tg-yes', async () => {
    const { checked } = elById<HTMLInputElement>('tg-ok');
    say('tg-msg', checked ? '' : tr('terms.need'), 'bad');
    if (!checked) return;
    yes.disabled = true;
    await record();
    accepted = true;
    closeDialog(sheet);
  });

  return new Promise((resolve) => {
    openDialog(sheet, { focus: yes, onEscape: decline, onBackdrop: decline }).addEventListener('abort', () => {
      sheet.remove();
      resolve(accepted);
    });
  });
}
