/** The two dialogs of creator support: the choice of the free item, and the question after a visit of a link. */
import { type ApoioView, apoioApply } from '@/account/api/money/creatorSupport';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { isIosApp } from '@/shell/appShell';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import { request } from '../client/session';
import { onAct } from '../screen/onAct';
import '../accountForms.lazy.css';
import './creator.lazy.css';
import './creatorTexts';

/**
 * How long the last message stays readable before the dialog closes itself, in milliseconds. A
 * refusal gets 1800 against 1200, and both timers start after the server has answered.
 */
const CLOSE_AFTER_MS = { picked: 1200, refused: 1800 } as const;
const KINDS: Readonly<Record<string, { label: TextKey; icon: string }>> = {
  paint: { label: 'criador.kindPaint', icon: 'drop' },
  trail: { label: 'criador.kindTrail', icon: 'bolt' },
};
/**
 * Stands in for a kind that KINDS lacks, so an item of a kind added on the server still gets a
 * label and an icon.
 */
const OTHER_KIND = { label: 'criador.kindItem', icon: 'gift' };

interface Content {
  kicker: string;
  title: string;
  lead: Markup;
  body: Markup;
  /** The dialog wants a yes or a no: neither Escape nor the shade closes it. */
  insists?: boolean;
}

/**
 * One support dialog at a time: the class is looked up in the whole document, so a dialog counts
 * as open until its root is removed. The iOS app shows neither dialog.
 */
const canOpen = (): boolean => !isIosApp() && !document.querySelector('.ap-modal');

/**
 * Builds, mounts and opens the frame both dialogs share. Callers put their buttons into body, and
 * a button needs the class ap-answer for say to disable it.
 */
function openModal({ kicker, title, lead, body, insists }: Content) {
  const root = mountMarkup(html`<div class="support ap-modal hidden" id="ap-modal">
    <div class="dialog acc-stack" role="dialog" aria-modal="true" aria-labelledby="ap-modal-h">
      <span class="kicker">${kicker}</span><h2 id="ap-modal-h">${title}</h2><p>${lead}</p>
      <p class="acc-msg ap-msg" role="status"></p>${body}
    </div>
  </div>`);
  const close = () => closeDialog(root);
  // An insisting dialog gets an Escape handler that does nothing and no shade handler, which
  // leaves its own buttons as the way out.
  const closed = openDialog(root, insists ? { onEscape: () => undefined } : { onEscape: close, onBackdrop: close });
  // Without the removal canOpen would find the old root and refuse every later dialog.
  closed.addEventListener('abort', () => root.remove());
  return {
    root,
    close,
    /** `waiting` keeps the answers from being pressed. */
    say(text: string, waiting: boolean): void {
      for (const line of root.querySelectorAll('.ap-msg')) setText(line, text);
      for (const button of root.querySelectorAll<HTMLButtonElement>('.ap-answer')) button.disabled = waiting;
    },
  };
}

export function openApoioPick(account: AccountClient, { pick }: ApoioView, onPicked?: (view: ApoioView) => void): void {
  if (!pick || !canOpen()) return;
  const { name } = pick;
  // Owned items are left out. If all are owned, the list is empty and the dialog offers only the
  // button for later.
  const items = pick.items
    .filter(({ owned }) => !owned)
    .map((item) => {
      const kind = KINDS[item.kind] ?? OTHER_KIND;
      return html`<button type="button" class="tile ap-item ap-answer" data-act="pick" data-key="${item.key}">
        <span class="band">${tr(kind.label)}</span><span class="pic">${icon(kind.icon)}</span><strong class="name">${dataText(item.name)}</strong>
      </button>`;
    });
  const modal = openModal({
    kicker: tr('criador.apGiftFrom', { name }),
    title: tr('criador.apPickTitle'),
    lead: trHtml('criador.apPickLead', { name }),
    body: html`<div class="ap-items">${items}</div><button type="button" class="ghost" id="ap-later" data-act="later">${tr('criador.apLater')}</button>`,
  });
  // The later button lacks ap-answer, so the player can leave while the choice is being saved. A
  // failed save enables the items again for another try; a successful one keeps them disabled
  // until the dialog closes.
  onAct(modal.root, async (act, button) => {
    if (act === 'later') return modal.close();
    modal.say(tr('criador.apSaving'), true);
    const reply = await request(account, 'POST /api/c2/pick', { item: button.dataset.key ?? '' });
    if (!reply.ok) return modal.say(reply.error || tr('criador.apPickFail'), false);
    button.classList.add('active');
    modal.say(tr('criador.apSaved'), true);
    onPicked?.(reply.apoio);
    setTimeout(modal.close, CLOSE_AFTER_MS.picked);
  });
}

export function openApoioSuggest(account: AccountClient, { suggest, rules }: ApoioView): void {
  if (!suggest || !canOpen()) return;
  const { name, code } = suggest;
  const modal = openModal({
    kicker: tr('criador.apCodeLabel'),
    title: tr('criador.sgTitle', { name }),
    lead: trHtml('criador.sgLead', { code, name, days: rules.linkDays }),
    body: html`<div class="acts">
        <button type="button" class="primary ap-answer" data-act="yes">${tr('criador.sgYes')}</button>
        <button type="button" class="ghost ap-answer" id="ap-no" data-act="no">${tr('criador.sgNo')}</button>
      </div>
      <p><small>${tr('criador.sgFine')}</small></p>`,
    insists: true,
  });
  // Both answers are disabled at once, so only one is sent. A refusal keeps them disabled and
  // closes after 1800 ms, unlike the item choice, which allows another try.
  onAct(modal.root, async (act) => {
    modal.say('', true);
    if (act === 'no') return request(account, 'POST /api/c2/nao', { code }).then(modal.close);
    const reply = await apoioApply(account, code, 'ip');
    // The question has to close first, because canOpen refuses while an ap-modal is in the
    // document. Without a pick in the reply, openApoioPick does nothing.
    if (reply.ok) {
      modal.close();
      return openApoioPick(account, reply.apoio);
    }
    modal.say(reply.error || tr('criador.sgFail'), true);
    setTimeout(modal.close, CLOSE_AFTER_MS.refused);
  });
}
