// Translation of lines. No service is joined yet: only the stand-in answers, with a text that nobody takes for a real
// translation.
import type { BackEnd } from '../../../BackEnd';
import { MINUTE_MS } from '../../../time/calendar';
import type { ChatServerFrame, HeardInChat } from '../chatFrames';

const LIMIT = { max: 60, perMs: MINUTE_MS } as const;

/** @param text the line, or undefined when it is gone */
export function translated(
  { settings, tally }: BackEnd,
  accountId: number,
  { id, to }: HeardInChat<'tr'>,
  text: string | undefined,
): ChatServerFrame<'tr'> {
  const answer = { t: 'tr', id, to } as const;
  if (!settings.standIns) return { ...answer, why: 'off' };
  if (!text) return { ...answer, why: 'fail' };
  if (!tally.take(`chat translations ${accountId}`, LIMIT)) return { ...answer, why: 'rate' };
  return { ...answer, x: `[${to}] ${text}` };
}
