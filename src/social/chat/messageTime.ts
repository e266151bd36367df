/** When a message was sent, as short as it can be said. */
import { serverNow } from '@/base/serverClock';
import { DAY_MONTH, fmtDate, fmtTimeOfDay } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({ 'soc.cm.now': 'agora' });

const AGE_MS = { now: 60_000, withDay: 72_000_000 } as const;

/** @param at in epoch ms */
export function msgTime(at: number): string {
  const ageMs = serverNow() - at;
  if (ageMs < AGE_MS.now) return tr('soc.cm.now');
  return ageMs < AGE_MS.withDay ? fmtTimeOfDay(at) : `${fmtDate(at, DAY_MONTH)} ${fmtTimeOfDay(at)}`;
}
