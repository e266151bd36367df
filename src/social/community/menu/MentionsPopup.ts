/** The popup for whoever was mentioned while they were away, with the way to each message. */
import { pushState, subscribeWebPush } from '@/account/push/webPush';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { onClickIn } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { isMenuFree } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { CommunityUi } from '../CommunityUi';
import { channelName } from '../channels/channelName';
import type { Mention, StaffNotice } from './mentionNews';
import './mentionsPopup.lazy.css';

registerTexts({
  'soc.ex.mnAll': '{from} mandou um aviso para todos',
  'soc.ex.mnOthers': {
    one: '{from} e mais {n} pessoa mencionaram você',
    other: '{from} e mais {n} pessoas mencionaram você',
  },
  'soc.ex.seeMsg': '{canal} · Ver mensagem',
  'soc.ex.pushText':
    'Ative as notificações para saber na hora quando alguém mencionar você (sem mostrar o texto na tela bloqueada).',
  'soc.ex.pushBtn': 'Ativar notificações',
  'soc.ex.pushDenied': 'As notificações estão bloqueadas neste navegador. Dá para liberar nas permissões do site.',
  'soc.ex.mentions': 'Menções',
  'soc.ex.notNow': 'Agora não',
  'soc.ex.never': 'Não mostrar mais',
  'soc.ex.pushErr': '<strong>Notificações</strong> · {err}',
  'soc.ex.pushOn': '<strong>Notificações ativadas</strong> · a gente avisa quando mencionarem você',
});

const MOST_ROWS = 3;

export interface MissedCalls {
  /** The oldest first. */
  unseen: readonly Mention[];
  notice: StaffNotice | null;
  /** The player wants no such popup again. */
  onNever(): void;
}

/** Answers whether it could be shown: the player may have gone on while it was prepared. */
export async function showMentions(ui: CommunityUi, { unseen, notice, onNever }: MissedCalls): Promise<boolean> {
  const { player, game } = ui;
  const push = await pushState(game.account).catch(() => 'unsupported');
  if (ui.player !== player || ui.openNow || !isMenuFree(game)) return false;
  const root = mountMarkup(popupHtml(unseen, notice, push));
  const close = () => closeDialog(root);
  const focus = root.querySelector<HTMLElement>('.row');
  openDialog(root, { focus, onEscape: close, onBackdrop: close, isOwn: true }).addEventListener('abort', () =>
    root.remove(),
  );
  onClickIn(root, '[data-mn]', (button) => {
    const { mn, ch = 'global', id = '' } = button.dataset;
    if (mn === 'push') void turnPushOn(ui).then(close);
    else close();
    if (mn === 'open') void ui.openAt(ch, id);
    else if (mn === 'never') onNever();
  });
  return true;
}

async function turnPushOn({ game }: CommunityUi): Promise<void> {
  const err = await subscribeWebPush(game.account);
  showToast(game.hud, err === null ? trHtml('soc.ex.pushOn') : trHtml('soc.ex.pushErr', { err }));
}

function popupHtml(unseen: readonly Mention[], notice: StaffNotice | null, push: string): Markup {
  const rows = unseen.slice(-MOST_ROWS).reverse();
  return html`<div class="support mnp hidden">
    <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="mnp-title">
      <small class="kicker">${tr('soc.ex.mentions')}</small>
      <h2 id="mnp-title">${titleOf(unseen, notice)}</h2>
      <div class="mnp-rows">${notice && rowHtml(notice, html`<b class="mn-chip mn-bc">@all</b>`)}${rows.map((row) => rowHtml(row))}</div>
      ${push === 'off' && html`<p>${tr('soc.ex.pushText')}</p><button type="button" class="btn" data-mn="push">${tr('soc.ex.pushBtn')}</button>`}
      ${push === 'denied' && html`<p>${tr('soc.ex.pushDenied')}</p>`}
      <div class="acts">
        <button type="button" class="ghost" data-mn="later" id="mnp-later">${tr('soc.ex.notNow')}</button>
        <button type="button" class="cv-sec" data-mn="never">${tr('soc.ex.never')}</button>
      </div>
    </div>
  </div>`;
}

function titleOf(unseen: readonly Mention[], notice: StaffNotice | null): string {
  const newest = unseen.at(-1);
  if (!newest) return tr('soc.ex.mnAll', { from: notice?.from ?? '' });
  const { from } = newest;
  const others = new Set(unseen.map((mention) => mention.from.toLowerCase())).size - 1;
  return others > 0 ? tr('soc.ex.mnOthers', { from, n: others }) : tr('soc.ex.mnOne', { from });
}

function rowHtml({ id, ch, from, x }: Pick<Mention, 'id' | 'ch' | 'from' | 'x'>, chip?: HtmlValue): Markup {
  return html`<button type="button" class="row" data-mn="open" data-ch="${ch}" data-id="${id}">
    <span><span translate="no"><b>${from}</b> ${chip}</span><small class="mnp-text" translate="no">${x}</small>
    <small>${tr('soc.ex.seeMsg', { canal: channelName(ch) })}</small></span>
  </button>`;
}
