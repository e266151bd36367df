/** The last lines of the global chat, on a card in the menu that opens it. */
import { flagImg } from '@/account/names/countryFlags';
import { badgeChipsHtml, clanTagHtml, vipName } from '@/account/tags/playerName';
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import type { ChatMessage } from '../../chat/chatRecords';
import type { CommunityPlayer } from '../CommunityPlayer';
import type { CommunityUi } from '../CommunityUi';
import { cardModeName } from '../cardModes';
import './chatPeek.lazy.css';

registerTexts({
  'soc.cm.peekAria': 'Chat Global: últimas mensagens. Toque para abrir o chat.',
  'soc.cm.you': 'Você',
  'soc.cm.pCalling': 'está chamando para o grupo',
  'soc.cm.qInQueue': 'está na fila',
  'soc.cb.calling': 'está montando um comboio',
  'soc.ex.kick': 'Drop da equipe',
  'soc.cm.img': 'Imagem',
});

/**
 * Counted after blocked writers are dropped, so it limits what the card shows, not how far back it
 * looks.
 */
const LINES = 3;

/**
 * Finds the card by its id or builds it, hidden, before the menu list. As it is built once, its
 * click listener is added once too, however often paintPeek runs.
 */
function peekCard(ui: CommunityUi): HTMLElement {
  const known = document.getElementById('cm-peek');
  if (known) return known;
  const card = document.createElement('button');
  card.id = 'cm-peek';
  card.type = 'button';
  card.className = 'cm-peek hidden';
  card.addEventListener('click', () => void ui.open('global'));
  elById('lobby-side').insertBefore(card, elById('menu-list'));
  return card;
}

/** Called at every tick and every line, so it writes to the page only on a change. */
export function paintPeek(ui: CommunityUi): void {
  const { player, game } = ui;
  const global = player.channels.get('global');
  // The filter comes before the slice, so a blocked writer takes up no place: of five lines whose
  // last is blocked, the card shows the second to the fourth. Without a global channel the list is
  // empty and the card hides.
  const lines = global?.msgs.filter(({ n }) => !player.isBlocked(n)).slice(-LINES) ?? [];
  const card = peekCard(ui);
  // The menu itself is left out of this test. While another screen covers the menu the card stays
  // hidden, yet its lines are still redrawn and are up to date on return.
  const isShown = game.settings.menuChat && global?.conn.on === true && lines.length > 0 && !ui.openNow;
  setShown(card, isShown && ui.isMenuShown);
  if (!isShown) return;
  card.setAttribute('aria-label', tr('soc.cm.peekAria'));
  redraw(card, html`<span class="kicker">Global</span><ol>${lines.map((line) => lineHtml(line, player))}</ol>`);
}

/**
 * The player's own lines carry the word for "you" instead of their name.
 */
function lineHtml(message: ChatMessage, player: CommunityPlayer): Markup {
  const { n, g = false, cl, cc, tg } = message;
  const name = player.isMe(n) ? html`<b>${tr('soc.cm.you')}</b>` : html`<b>${vipName(n, g)}</b>`;
  return html`<li>${clanTagHtml({ clan: cl })}${flagImg(cc)}${name}${tg && badgeChipsHtml([tg])} <span translate="no">${wordsOf(message)}</span></li>`;
}

/**
 * The first kind that fits wins: a call to the group, then the queue, the convoy and the drop, and
 * then plain text. A picture with a caption shows the caption, and one without shows the word for
 * an image.
 */
function wordsOf({ x, p, fq, cb, d, im }: ChatMessage): string {
  // An empty mode name is filtered out, so no separator is left hanging after the text.
  const withMode = (key: TextKey, mode: string) => [tr(key), cardModeName(mode)].filter(Boolean).join(' · ');
  if (p) return tr('soc.cm.pCalling');
  if (fq) return withMode('soc.cm.qInQueue', fq.mode);
  if (cb) return withMode('soc.cb.calling', cb.mode);
  return d ? tr('soc.ex.kick') : x || (im ? tr('soc.cm.img') : '');
}
