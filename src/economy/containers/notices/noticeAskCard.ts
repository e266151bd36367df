/** Explains the notice of a ready container before the system asks for its permission, which it does only once. */
import { html } from '@/base/dom/html';
import { icon } from '@/shell/look/icon';
import { askYesOrNo } from '@/shell/menu/confirmDialog';
import { registerTexts, tr } from '@/shell/text/texts';
import './noticeAskCard.lazy.css';

// Runs when the module loads, so the texts are there before cxAskCard looks them up.
registerTexts({
  'cxn.askT': 'Avisar quando ficar pronto?',
  'cxn.askP':
    'O Corvena manda uma notificação no celular quando o tempo acabar e o container estiver pronto para abrir.',
  'cxn.askHint': 'Dá para desligar quando quiser em Ajustes, Notificações.',
  'cxn.askYes': 'Avisar',
  'cxn.askNo': 'Agora não',
});

/**
 * Has the shape of CxNoticeHost.explain, where false ends askContainerNotify before the system is
 * asked. That function marks the device as asked before it explains, so a no given there is
 * remembered.
 */
export function cxAskCard(): Promise<boolean> {
  // The buttons carry their answer in data-a, and the labels refer to the ids of the title and the
  // text.
  return askYesOrNo(html`<div class="support cxn-ask hidden">
    <div class="dialog cxn-card" role="alertdialog" aria-modal="true" aria-labelledby="cxn-ask-t" aria-describedby="cxn-ask-p">
      <h2 id="cxn-ask-t">${icon('bell')}${tr('cxn.askT')}</h2>
      <p id="cxn-ask-p">${tr('cxn.askP')}</p>
      <p class="cxn-hint"><small>${tr('cxn.askHint')}</small></p>
      <div class="acts">
        <button type="button" class="ghost" id="cxn-ask-no" data-a="no">${tr('cxn.askNo')}</button>
        <button type="button" class="primary is-main" data-a="yes">${tr('cxn.askYes')}</button>
      </div>
    </div>
  </div>`);
}
