/** One message of the chat as markup: a line with its quote, picture and translation, or a card. */
import { html, type Markup } from '@/base/dom/html';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import { mentionHtml, mentionsMe } from '@/social/chat/mentions/mentions';
import type { ChatTranslator } from '../../chat/ChatTranslator';
import type { ChatMessage } from '../../chat/chatRecords';
import { msgTime } from '../../chat/messageTime';
import { dropCardHtml } from '../../chat/staffDrops';
import type { CommunityPlayer } from '../CommunityPlayer';
import { authorHtml } from './authorHtml';
import { callCardHtml } from './callCards';

// Builds the markup of a message for one reader, without touching the page. A call to a party,
// queue or convoy becomes a card, a giveaway gets a head and its own card, and the rest become a
// line with quote, picture and text. What depends on the reader comes in through MessageReader, so
// the same message must be drawn again when their blocks, claims or right to write change. Buttons
// carry only data-cm names and ids; no listeners are attached here.
registerTexts({
  'soc.cm.partyInvite': 'Convite de grupo',
  'soc.cb.quote': 'Chamada para o comboio',
  'soc.cm.reply': 'Responder',
  'soc.cm.replyTo': 'Responder {nome}',
  'soc.cm.approved': 'aprovada',
  'soc.cm.approvedTitle': 'Aprovada pela equipe depois de passar pela moderação',
  'soc.cm.deleted': 'Mensagem apagada',
  'soc.cm.fromBlocked': 'Mensagem de alguém que você bloqueou',
  'soc.cm.gotoAria': 'Ver a mensagem respondida de {nome}',
  'soc.cm.you': 'Você',
  'soc.cm.img': 'Imagem',
  'soc.cm.imgFull': 'Ver imagem em tela cheia',
});

/** The reader, as far as a message looks different to them. */
export interface MessageReader {
  player: CommunityPlayer;
  canWrite: boolean;
  translator: ChatTranslator;
}

const LONGEST_PREVIEW = 80;

/** A message in one short line. */
export function replyPreview({ k, x }: Pick<ChatMessage, 'k' | 'x'>): string {
  if (k === 'p') return tr('soc.cm.partyInvite');
  if (k === 'c') return tr('soc.cb.quote');
  const line = x.replace(/\s+/g, ' ').trim();
  // The cut leaves 79 characters and the ellipsis makes 80; a line of exactly 80 stays whole.
  // Trimming keeps a space from standing before the ellipsis.
  return line.length > LONGEST_PREVIEW ? `${line.slice(0, LONGEST_PREVIEW - 1).trimEnd()}…` : line;
}

export function messageClass({ n, r, inf, q, mn = [], bc }: ChatMessage, player: CommunityPlayer): string {
  const isMine = player.isMe(n);
  // An answer to the reader stops counting once the quoted message is deleted, but a mention in it
  // still does. Their own lines are not marked, even if they mention themselves.
  const isForMe = !isMine && ((q && !q.del && player.isMe(q.n)) || mentionsMe(mn, player.name, bc));
  return ['cm-msg', isMine && 'me', r && 'staff', inf && 'inf', isForMe && 'tome'].filter(Boolean).join(' ');
}

export function messageHtml(message: ChatMessage, { player, canWrite, translator }: MessageReader): Markup {
  const { id, n, k, d, x, q, im, mn = [], bc } = message;
  // This is null for a call that lacks its details too, and such a message goes on to be drawn as
  // a plain line.
  const card = callCardHtml(message, player.isMe(n));
  if (card) return card;
  if (k === 'd' && d) {
    const reader = { name: player.name, hasClaimed: player.dropsMine.has(d.id) };
    return html`${headHtml(message)}${dropCardHtml(d, reader)}`;
  }
  const label = tr('soc.cm.replyTo', { nome: n });
  // The button is left out for whoever cannot write.
  return html`${canWrite && html`<button type="button" class="ico-btn" data-cm="reply" aria-label="${label}" title="${tr('soc.cm.reply')}">${icon('reply')}</button>`}
    ${headHtml(message)}${q && quoteHtml(q, player)}${im && pictureHtml(im, id)}
    ${x && translator.html(message, mentionHtml(x, mn, player.name, bc))}`;
}

function headHtml(message: ChatMessage): Markup {
  const { at, approved } = message;
  // MessageList.tick looks for this time element and renews its text in place.
  return html`<p class="cm-head"><button type="button" class="cm-author" data-cm="who">${authorHtml(message)}</button>
    <time datetime="${new Date(at).toISOString()}">${msgTime(at)}</time>${approved && html` <i title="${tr('soc.cm.approvedTitle')}">${tr('soc.cm.approved')}</i>`}</p>`;
}

function quoteHtml({ id, n, x, del }: NonNullable<ChatMessage['q']>, player: CommunityPlayer): Markup {
  // Deletion is looked at before the block, so a deleted quote reads the same whoever wrote it.
  // Neither of these two is a button, as there is nothing to jump to.
  if (del) return html`<p class="cm-quote">${tr('soc.cm.deleted')}</p>`;
  if (player.isBlocked(n)) return html`<p class="cm-quote">${tr('soc.cm.fromBlocked')}</p>`;
  const name = player.isMe(n) ? html`<b>${tr('soc.cm.you')}</b>` : html`<b translate="no">${n}</b>`;
  return html`<button type="button" class="cm-quote" data-cm="goto" data-to="${id}" aria-label="${tr('soc.cm.gotoAria', { nome: n })}">${name} <span translate="no">${x}</span></button>`;
}

/** The picture itself comes later, and is put in by the list. */
const pictureHtml = ({ w, h }: NonNullable<ChatMessage['im']>, id: string): Markup =>
  html`<button type="button" class="cm-img" data-cm="img" data-img="${id}" style="aspect-ratio:${w}/${h}" aria-label="${tr('soc.cm.imgFull')}"><img class="hidden" alt="${tr('soc.cm.img')}"></button>`;
