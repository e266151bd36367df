// The chat's lines as games get them: with their authors, the line that each answers, whom it names, and its card as it
// is now.
import type { ChatMessage } from '@/social/chat/chatRecords';
import type { BackEnd } from '../../../BackEnd';
import { worded } from '../../../http/reasons';
import { type Author, authorsOf } from '../chatAuthors';
import { chatReason } from '../chatTexts';
import { dropView } from '../drops/drops';
import { type Line, lineById } from './chatLines';
import { namedIn } from './chatMentions';

const LONGEST_QUOTE = 80;

const CARD_QUOTES = {
  p: 'chat.quoteParty',
  q: 'chat.quoteQueue',
  c: 'chat.quoteConvoy',
  d: 'chat.quoteDrop',
} as const;

/** A line in a few words, where there is no room for its card or its picture. */
export function inShort({ kind, text }: Line): { x: string } {
  if (kind !== 't') return worded({ x: chatReason(CARD_QUOTES[kind]) });
  if (!text) return worded({ x: chatReason('chat.quotePicture') });
  return { x: text.length > LONGEST_QUOTE ? `${text.slice(0, LONGEST_QUOTE - 1).trimEnd()}…` : text };
}

export function messagesOf(backEnd: BackEnd, lines: readonly Line[]): ChatMessage[] {
  const answered = new Map<string, Line>();
  for (const { channel, replyTo } of lines) {
    const line = replyTo ? lineById(backEnd, channel, replyTo) : null;
    if (line) answered.set(line.id, line);
  }
  const named = namedIn(backEnd, lines);
  const people = [...lines, ...answered.values()].map(({ accountId }) => accountId);
  const authors = authorsOf(backEnd, [...people, ...[...named.values()].flat()]);
  const author = (accountId: number) => authors.get(accountId) as Author;

  const quoteOf = ({ replyTo }: Line): ChatMessage['q'] => {
    const line = answered.get(replyTo ?? '');
    if (!line) return undefined;
    const { id, accountId, deleted } = line;
    const { n } = author(accountId);
    return deleted ? { id, n, x: '', del: true } : { id, n, ...inShort(line) };
  };
  const mentioned = (id: string): ChatMessage['mn'] =>
    named.get(id)?.map((accountId) => {
      const { n, tg, cl } = author(accountId);
      return { n, tg, cl };
    });

  return lines.map((line) => ({
    ...author(line.accountId),
    id: line.id,
    at: line.at,
    x: line.text,
    k: line.kind,
    q: quoteOf(line),
    mn: mentioned(line.id),
    bc: line.broadcast ?? undefined,
    im: line.picture ?? undefined,
    lg: line.lang || undefined,
    approved: line.approved || undefined,
    ...(line.card?.drop && { d: dropView(backEnd, line.card.drop) ?? undefined }),
    ...backEnd.chat.calls.shown(line),
  }));
}
