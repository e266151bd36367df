/** The friends with whom the player talks, the last one first. */
import { html, type Markup } from '@/base/dom/html';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import type { DmEntry } from '../../chat/chatRecords';
import { LINES_KEPT } from '../../chat/chatRecords';
import { msgTime } from '../../chat/messageTime';
import type { CommunityPlayer } from '../CommunityPlayer';
import { countText } from '../menu/menuBadges';

registerTexts({
  'soc.cm.dmEmptyTitle': 'Converse com seus amigos',
  'soc.cm.dmEmptyText': 'Só dá para conversar com quem é seu amigo dos dois lados (os dois aceitaram).',
  'soc.cm.addFriends': 'Adicionar amigos',
  'soc.cm.youColon': 'Você: ',
  'soc.cm.noMsgYet': 'Nenhuma mensagem ainda',
  'soc.cm.unreadN': '{n} não lidas',
  'soc.cm.st.free': 'na pista livre',
  'soc.cm.st.race': 'correndo',
  'soc.cm.st.queue': 'procurando corrida',
  'soc.cm.st.menu': 'online',
});
// Registered apart from the others because LINES_KEPT goes with this text, which has a {days} to
// fill.
registerTexts(
  {
    'soc.cm.dmRules':
      'Só amigos dos dois lados conversam. As mensagens somem em {days} dias. Bloquear fecha a conversa na hora.',
  },
  LINES_KEPT,
);

/**
 * Tells three states apart: no list yet is loading, an empty list invites the player to add
 * friends, and anything else becomes rows in the order the list already has. A fault stands above
 * whichever is shown; the panel empties it right after drawing, so it is gone at the next drawing.
 */
export function conversationsHtml({ dms: { list, fault } }: CommunityPlayer): Markup {
  const trouble = fault && html`<p class="cm-fault" role="alert">${fault}</p>`;
  // The panel starts loadDm before it calls this with a missing list, so the loading line has a
  // request behind it.
  if (!list) return html`${trouble}<p class="nothing">${tr('soc.cm.loading')}</p>`;
  if (list.length === 0) {
    return html`${trouble}<div class="nothing">
      ${icon('group')}
      <h3>${tr('soc.cm.dmEmptyTitle')}</h3>
      <p>${tr('soc.cm.dmEmptyText')}</p>
      <button type="button" class="btn" data-cm="dm-friends">${tr('soc.cm.addFriends')}</button>
    </div>`;
  }
  return html`${trouble}<ul class="cm-dms">${list.map(rowHtml)}</ul><p class="cm-fine">${tr('soc.cm.dmRules')}</p>`;
}

function rowHtml({ name, x, me, at, st, u }: DmEntry): Markup {
  // The other states are part of the text key, so a new one needs its own 'soc.cm.st.' text. 'off'
  // gives an empty string, which also keeps 'is-on' from the face.
  const presence = st === 'off' ? '' : tr(`soc.cm.st.${st}`);
  const last = x ? html`${me && tr('soc.cm.youColon')}<span translate="no">${x}</span>` : tr('soc.cm.noMsgYet');
  // The name travels in data-name, from which the panel's 'dm-open' opens the conversation.
  // Spreading the name takes its first whole code point, so an emoji at its start is not cut in
  // half.
  return html`<li><button type="button" class="row ${u > 0 && 'is-new'}" data-cm="dm-open" data-name="${name}">
    <i class="cm-face ${presence && 'is-on'}" aria-hidden="true" translate="no">${[...name][0]?.toUpperCase()}</i>
    <span><b translate="no">${name}</b><small>${last}</small></span>
    <span class="cm-when"><small>${at > 0 && msgTime(at)}</small><small class="cm-presence">${presence}</small></span>
    ${u > 0 && html`<i class="count" aria-label="${tr('soc.cm.unreadN', { n: u })}">${countText(u)}</i>`}
  </button></li>`;
}
