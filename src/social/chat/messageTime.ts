/** When a message was sent, as short as it can be said. */
import { serverNow } from '@/base/serverClock';
import { localeTag } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({ 'soc.cm.now': 'agora' });

const AGE_MS = { now: 60_000, withDay: 72_000_000 } as const;

/** @param at in epoch ms */
export function msgTime(at: number): string {
  const ageMs = serverNow() - at;
  if (ageMs < AGE_MS.now) return tr('soc.cm.now');
  const sent = new Date(at);
  const time = sent.toLocaleTimeString(localeTag(), { hour: '2-digit', minute: '2-digit' });
  if (ageMs < AGE_MS.withDay) return time;
  return `${sent.toLocaleDateString(localeTag(), { day: '2-digit', month: '2-digit' })} ${time}`;
}
