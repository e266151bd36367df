/** A note under the button of the chat, for a player who has never said a word there. */
import { elementCenter, onClickIn } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { screenBox } from '@/base/dom/screenBox';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import './chatNudge.lazy.css';

registerTexts({
  'lobby.cn.title': 'Diga oi para a galera',
  'lobby.cn.sub': 'o chat Global já está liberado para você',
  'lobby.cn.close': 'Fechar',
});

const LIFE_MS = 9000;
const PX = { below: 8, fromEdge: 8, beside: 6 } as const;

/** One at a time, and only under a button that shows. */
export function showChatNudge(anchor: HTMLElement, action: () => void): void {
  if (!elementCenter(anchor) || document.querySelector('.chat-nudge')) return;
  const nudge = mountMarkup(html`<div class="chat-nudge" data-spoken>
    <button type="button" class="cn-go"><b>${tr('lobby.cn.title')}</b><small>${tr('lobby.cn.sub')}</small></button>
    <button type="button" class="ico-btn" aria-label="${tr('lobby.cn.close')}">${icon('x')}</button>
  </div>`);
  const { bottom, right } = screenBox(anchor);
  nudge.style.top = `${bottom + PX.below}px`;
  nudge.style.right = `${Math.max(PX.fromEdge, innerWidth - right - PX.beside)}px`;
  const timer = setTimeout(() => nudge.remove(), LIFE_MS);
  onClickIn(nudge, 'button', (button) => {
    clearTimeout(timer);
    nudge.remove();
    if (button.matches('.cn-go')) action();
  });
}
