// The report of a line, which takes the talk around it to the staff. Nobody learns who made it.
import { accountById } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import type { Reason } from '../../../http/reasons';
import type { Somebody } from '../../../online/Encounters';
import { fileReport } from '../../../online/reports';
import type { Channel } from '../channels';
import type { HeardInChat } from '../chatFrames';
import { chatReason } from '../chatTexts';
import { lineById, talkAround } from './chatLines';

/** Answers why it was not taken, or null. Also a line that was deleted a moment ago can be reported. */
export function reportLine(
  backEnd: BackEnd,
  channel: Channel,
  reporter: Somebody,
  { id, why }: HeardInChat<'report'>,
): Reason | null {
  const line = lineById(backEnd, channel.name, id);
  if (!line || line.accountId === reporter.accountId) return chatReason('chat.gone');
  const { name } = accountById(backEnd, line.accountId);
  const target = { name, accountId: line.accountId, place: `chat ${line.channel}` };
  const report = { target, why, line: line.text, talk: talkAround(backEnd, line) };
  return fileReport(backEnd, reporter, report);
}
