// What may be said, and how often. Whoever keeps trying what is refused has to be quiet for a while.
import { BLOCK_REASONS, chatBlockReason } from '@/account/names/filter/chatFilter';
import { cleanChatText } from '@/account/names/filter/wordKeys';
import { TERMS_VERSION } from '@/account/terms/terms';
import { CHAT_PACE, LONGEST_LINE } from '@/social/chat/chatRecords';
import { type Account, isStaffLead } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import type { Reason } from '../../../http/reasons';
import { MINUTE_MS, SECOND_MS } from '../../../time/calendar';
import { silencedUntil } from '../../staff/silences';
import { type Channel, lockedFor } from '../channels';
import type { HeardInChat } from '../chatFrames';
import { chatReason } from '../chatTexts';
import { hasSaidLately, type NewLine } from './chatLines';
import { callsIn } from './chatMentions';
import { pictureOf } from './pictures';

export const USUAL_PACE_MS = CHAT_PACE.seconds * SECOND_MS;
/** So many refused lines in a minute silence their writer for so long. */
const PERSISTENCE = { max: 8, perMs: MINUTE_MS } as const;
const QUIET_MS = 3 * MINUTE_MS;

export interface Fault {
  why: Reason;
  /** The terms must be accepted first. */
  terms?: 1;
  /** When a convoy may be called again, in ms. */
  wait?: number;
}

/** Until when the player must be quiet for having tried too often; 0 when not. */
export function quietUntil({ tally }: BackEnd, accountId: number): number {
  const since = tally.recent(`chat quiet ${accountId}`, QUIET_MS).at(-1);
  return since === undefined ? 0 : since + QUIET_MS;
}

/** Answers whether that was once too often. */
function countRefusal({ tally }: BackEnd, accountId: number): boolean {
  const key = `chat refused ${accountId}`;
  if (tally.take(key, PERSISTENCE)) return false;
  tally.forget(key);
  tally.add(`chat quiet ${accountId}`, QUIET_MS);
  return true;
}

/** Why the player may write nothing at all here, or null. */
export function standingFault(backEnd: BackEnd, channel: Channel, account: Account): Fault | null {
  if (account.terms !== TERMS_VERSION) return { why: chatReason('chat.terms'), terms: 1 };
  const now = backEnd.clock.now();
  if (silencedUntil(backEnd, account.id, 'chat') > now) return { why: chatReason('chat.muted') };
  if (quietUntil(backEnd, account.id) > now) return { why: chatReason('chat.quiet', { min: QUIET_MS / MINUTE_MS }) };
  const why = lockedFor(backEnd, channel, account);
  return why && { why };
}

function wordFault(text: string): Reason | null {
  const blocked = chatBlockReason(text);
  if (!blocked) return null;
  return chatReason(blocked === BLOCK_REASONS.contact ? 'chat.contact' : 'chat.word');
}

const linesOf = (accountId: number) => `chat line ${accountId}`;

export function hasSpokenWithin({ tally }: BackEnd, accountId: number, spanMs: number): boolean {
  return tally.recent(linesOf(accountId), spanMs).length > 0;
}

/** Uses up the writer's next line when there is nothing against it. */
function paceFault({ tally }: BackEnd, line: NewLine, paceMs: number): Reason | null {
  const [anywhere, here] = [linesOf(line.accountId), `${linesOf(line.accountId)} ${line.channel}`];
  const isSoon =
    tally.isSpent(anywhere, { max: 1, perMs: USUAL_PACE_MS }) || tally.isSpent(here, { max: 1, perMs: paceMs });
  if (isSoon) return chatReason('chat.slow', { sec: paceMs / SECOND_MS });
  tally.add(anywhere, USUAL_PACE_MS);
  tally.add(here, paceMs);
  return null;
}

/** The line as it will stand in the channel, or what is wrong with it. */
export function checkedLine(
  backEnd: BackEnd,
  { channel, writer, paceMs }: { channel: Channel; writer: Account; paceMs: number },
  frame: HeardInChat<'say'>,
): NewLine | Fault {
  const { img, replyTo, lg, mn } = frame;
  if (img && !isStaffLead(writer)) return { why: chatReason('chat.onlyStaff') };
  const picture = img ? pictureOf(img) : null;
  if (img && !picture) return { why: chatReason('chat.noPicture') };
  const text = cleanChatText(frame.text);
  if (frame.text.trim().length > LONGEST_LINE || (!text && !picture))
    return { why: chatReason('chat.length', { letters: LONGEST_LINE }) };

  const { named, broadcast, rest } = callsIn(backEnd, { channel, writer, text }, mn);
  const line: NewLine = {
    channel: channel.name,
    accountId: writer.id,
    kind: 't',
    text,
    lang: lg ?? '',
    replyTo,
    named,
    broadcast,
    picture,
    pictureData: img,
  };
  const isRepeated = text !== '' && hasSaidLately(backEnd, line);
  const why = wordFault(rest) ?? (isRepeated ? chatReason('chat.repeat') : null) ?? paceFault(backEnd, line, paceMs);
  if (!why) return line;
  return { why: countRefusal(backEnd, writer.id) ? chatReason('chat.quiet', { min: QUIET_MS / MINUTE_MS }) : why };
}
