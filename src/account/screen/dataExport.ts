/** "Exportar meus dados": asks the server for a copy of the account, and gets it onto the device one way or another. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, setShown } from '@/base/dom/elements';
import { copyText } from '@/base/dom/handOver';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { keepFile } from '@/shell/keepFile';
import { tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import { exportData } from '../api/profileSettings';
import { emptyFields, fieldById, isBusy, onEnter, say, whileDisabled } from '../formControls';
import { hidePasswords } from '../password/passwordFields';
import { toggleBox } from './profileCard';

const FILE_TYPE = 'application/json';
const MESSAGE = 'acc-export-msg';

/**
 * Each press on the entry starts afresh, with the password emptied and hidden and the old message
 * gone. The password row is shown only to those who have a password; an account made through
 * Google or Apple may have none.
 */
export function bindDataExport(account: AccountClient): void {
  const box = elById('acc-export-box');
  onClick('acc-export', () => {
    emptyFields('acc-export-pass');
    hidePasswords(box);
    say(MESSAGE);
    for (const row of box.querySelectorAll('.acc-export-pass')) setShown(row, account.user?.hasPassword === true);
    toggleBox(box.id);
  });
  onClick('acc-export-go', () => download(account));
  onEnter('acc-export-pass', () => download(account));
}

/**
 * Runs from the button and from Enter alike. Since Enter does not pass through the disabled
 * button, `isBusy` is what keeps a second request from starting.
 */
async function download(account: AccountClient): Promise<void> {
  // The token is remembered from before the wait. If it differs afterwards, the player has signed
  // out or somebody else has signed in, and the copy is dropped without a word.
  const { user, token } = account;
  const field = fieldById('acc-export-pass');
  if (!user || isBusy('acc-export-go')) return;
  if (user.hasPassword && !field.value) {
    field.focus();
    return say(MESSAGE, tr('conta.typePass'), 'bad');
  }

  hidePasswords(elById('acc-export-box'));
  say(MESSAGE, tr('conta.preparing'));
  const copy = await whileDisabled('acc-export-go', exportData(account, field.value));
  // The request has already been given the password, so the field can be emptied whatever the
  // answer was.
  field.value = '';
  if (account.token !== token) return;
  // A string is an error to show; anything else is the copy itself.
  if (typeof copy === 'string') return say(MESSAGE, copy, 'bad');

  const today = new Date().toISOString().slice(0, 10);
  // `\w` knows only unaccented letters, digits and the underscore, so "Ana Lu" gives "AnaLu" and
  // "João" gives "Joo". The day is that of UTC, which late in the evening can differ from the
  // player's own.
  const fileName = `corvena-meus-dados-${user.name.replace(/[^\w-]/g, '')}-${today}.json`;
  const text = JSON.stringify(copy, null, 2);
  const outcome = await keepFile(new File([text], fileName, { type: FILE_TYPE }), tr('conta.myData'));
  // The device would not take the file, so the same text is offered for copying. Only "taken" is
  // reported as done; any other outcome clears the "preparing" message.
  if (outcome === 'refused') showDataCopyDialog(fileName, text);
  say(MESSAGE, outcome === 'taken' ? tr('conta.exportDone') : '', 'ok');
}

function showDataCopyDialog(fileName: string, text: string): void {
  const root = mountMarkup(html`<div class="support hidden">
    <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="acc-data-title">
      <h2 id="acc-data-title">${tr('conta.yourData')}</h2>
      <p>${tr('conta.copyData', { file: fileName })}</p>
      <textarea class="field" id="acc-data-text" readonly translate="no" aria-labelledby="acc-data-title">${text}</textarea>
      <div class="acts">
        <button type="button" class="ghost" id="acc-data-close">${tr('conta.close')}</button>
        <button type="button" class="primary" id="acc-data-copy">${tr('conta.copy')}</button>
      </div>
    </div>
  </div>`);
  const [area, copyButton] = [elById<HTMLTextAreaElement>('acc-data-text'), elById('acc-data-copy')];
  const close = () => closeDialog(root);
  onClick('acc-data-close', close);
  onClick('acc-data-copy', async () => {
    const copied = await copyText(text);
    setText(copyButton, tr(copied ? 'conta.copied' : 'conta.selected'));
    if (copied) return;
    // With the clipboard refused, the text is left focused and selected so that the player can
    // copy it by hand.
    area.focus();
    area.select();
  });
  // The dialog is removed from the page as it closes, since its ids would otherwise be there twice
  // at the next export.
  openDialog(root, { onEscape: close, onBackdrop: close, isOwn: true }).addEventListener('abort', () => root.remove());
}
