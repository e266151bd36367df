/** How the chat writes a player: clan, podium, flag, name, and the one or two tags that the server chose for it. */
import { flagImg } from '@/account/names/countryFlags';
import { goldenBadgeHtml, goldenNameHtml } from '@/account/tags/goldenTicket';
import { badgeChipsHtml, clanTagHtml, podiumIcon, vipName } from '@/account/tags/playerName';
import { html, type Markup } from '@/base/dom/html';
import type { ChatAuthor, ChatMessage } from '../../chat/chatRecords';

export const chatNameHtml = ({ n, g = false, gt }: ChatAuthor): Markup => (gt ? goldenNameHtml(n) : vipName(n, g));

export function authorHtml(author: ChatAuthor & Pick<ChatMessage, 'pd'>): Markup {
  const { cl, pd = 0, cc, r, tg, gt } = author;
  // One who shows the tag of their role has it once.
  const role = r && (gt || tg !== r) ? [r] : [];
  const tag = gt ? goldenBadgeHtml() : tg && badgeChipsHtml([tg]);
  return html`${clanTagHtml({ clan: cl })}${podiumIcon(pd)}${flagImg(cc)}<b class="cm-name">${chatNameHtml(author)}</b>${badgeChipsHtml(role)}${tag}`;
}
