/** A player whom the staff has silenced asks for another look. Each letter's button opens a sheet of its own. */
import type { AccountClient } from '@/account/AccountClient';
import { suporteAct } from '@/account/api/staff';
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { setShown, within } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import './staff.lazy.css';

// Runs when the module loads, so the keys are there before openReview asks tr for them.
registerTexts({
  'sup.close': 'Fechar',
  'sup.rvKicker': 'Moderação',
  'sup.rvTitle': 'Pedir revisão',
  'sup.rvText':
    'Conte o que aconteceu. Quem lê é a equipe, não quem silenciou você. O silêncio continua até a equipe decidir (ou até acabar sozinho).',
  'sup.rvNote': 'O que aconteceu (opcional)',
  'sup.rvSend': 'Mandar para a equipe',
  'sup.rvSent': 'Pedido enviado.',
  'sup.rvFail': 'Não deu agora. Tente de novo.',
});

/**
 * In characters. The field's maxlength applies it while typing, and the send handler passes the
 * note on without measuring it.
 */
const LONGEST = 300;

/**
 * Builds a new, hidden sheet at each call, and openDialog is then given it to show. Its parts are
 * looked up inside this root, not in the whole document.
 */
export function openReview(account: AccountClient): void {
  const root = mountMarkup(html`<div class="support hidden">
    <div class="dialog st-review" role="dialog" aria-modal="true" aria-labelledby="sup-rv-title">
      <button type="button" class="ico-btn st-close" aria-label="${tr('sup.close')}">${icon('x')}</button>
      <p class="kicker">${tr('sup.rvKicker')}</p>
      <h2 id="sup-rv-title">${tr('sup.rvTitle')}</h2>
      <p>${tr('sup.rvText')}</p>
      <label class="st-label" for="sup-rv-note">${tr('sup.rvNote')}</label>
      <textarea class="field" id="sup-rv-note" rows="4" maxlength="${LONGEST}"></textarea>
      <p class="st-msg hidden" id="sup-rv-msg" role="status"></p>
      <button type="button" class="primary">${tr('sup.rvSend')}</button>
    </div>
  </div>`);
  const note = within<HTMLTextAreaElement>(root, 'textarea');
  const line = within(root, '.st-msg');
  const send = within<HTMLButtonElement>(root, '.primary');
  const close = () => dropDialog(root);
  within(root, '.st-close').addEventListener('click', close);
  send.addEventListener('click', async () => {
    // Locked while the answer is on its way, so a double press sends one request.
    send.disabled = true;
    const reply = await suporteAct(account, { act: 'review', note: note.value });
    // Stays locked after a success, so the same sheet cannot ask twice, and opens again after a
    // refusal for another try.
    send.disabled = reply.ok;
    // An empty message from the server also falls back to the sheet's own words, because `||`
    // passes over empty strings.
    setText(line, reply.ok ? reply.msg || tr('sup.rvSent') : reply.error || tr('sup.rvFail'));
    line.classList.toggle('bad', !reply.ok);
    setShown(line, true);
  });
  // Escape, the backdrop, the close button and an abort all end in the same close, so the markup
  // is removed whichever way the sheet ends.
  openDialog(root, { focus: note, onEscape: close, onBackdrop: close, isOwn: true }).addEventListener('abort', close);
}
