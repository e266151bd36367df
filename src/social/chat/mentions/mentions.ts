/**
 * Players who are called by name in a chat line: "@Ana". Whoever writes says who is meant; other names stay plain. The
 * heads of the staff may call everybody: "@todos".
 */
import { clanTagHtml } from '@/account/tags/playerName';
import { tagLabel, tagStyle } from '@/account/tags/tagLabels';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import type { ChatMessage } from '@/social/chat/chatRecords';
import './mentions.lazy.css';

/** With the tag and the clan that the player shows, where the channel knows them. */
export type Mention = NonNullable<ChatMessage['mn']>[number];

const MOST_DRAWN = 3;
/** An address such as "eu@ana" calls nobody. */
const JOINED_BEFORE = /[\p{L}\p{N}_.@-]$/u;
const JOINED_AFTER = /^[\p{L}\p{N}_]/u;
const EVERYBODY = /^(?:all|todos|here|aqui)(?![\p{L}\p{N}_])/iu;

const isSame = (one: string, other: string): boolean => one.toLowerCase() === other.toLowerCase();

/**
 * The line with a chip for everybody who is mentioned in it.
 *
 * @param bc the line calls everybody
 */
export function mentionHtml(
  text: string,
  mentions: readonly Mention[],
  myName: string,
  bc?: ChatMessage['bc'],
): Markup {
  const drawn = mentions.slice(0, MOST_DRAWN);
  const pieces: HtmlValue[] = [];
  let done = 0;
  for (let at = text.indexOf('@'); at >= 0; at = text.indexOf('@', Math.max(done, at + 1))) {
    const before = text.slice(0, at);
    const after = text.slice(at + 1);
    const mention = JOINED_BEFORE.test(before) ? undefined : mentionAt(after, drawn);
    const call = bc && /(?:^|\s)$/u.test(before) ? EVERYBODY.exec(after)?.[0] : undefined;
    if (!mention && !call) continue;
    pieces.push(
      text.slice(done, at),
      mention ? chipHtml(mention, myName) : html`<b class="mn-chip mn-bc">@${call}</b>`,
    );
    done = at + 1 + (mention?.n ?? call ?? '').length;
  }
  return html`${pieces}${text.slice(done)}`;
}

/** Of "Ana" and "Ana 2" the longer one is meant. */
function mentionAt(text: string, mentions: readonly Mention[]): Mention | undefined {
  return mentions
    .filter(({ n }) => n !== '' && isSame(text.slice(0, n.length), n) && !JOINED_AFTER.test(text.slice(n.length)))
    .sort((a, b) => b.n.length - a.n.length)[0];
}

function chipHtml({ n, cl, tg }: Mention, myName: string): Markup {
  const tag = tg && tagStyle(tg) && html`<i class="mn-tag">${tagLabel(tg)}</i>`;
  return html`<b class="${isSame(n, myName) ? 'mn-chip mn-me' : 'mn-chip'}" translate="no">${cl && clanTagHtml({ clan: cl })}@${n}${tag}</b>`;
}

export function mentionsMe(mentions: readonly Mention[], myName: string, bc?: ChatMessage['bc']): boolean {
  return myName !== '' && (bc !== undefined || mentions.some(({ n }) => isSame(n, myName)));
}
