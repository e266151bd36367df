/** How long a search will still take, as the relay expects it, in words. */
import { registerTexts, tr } from '@/shell/text/texts';
import { QUEUE_EST } from '../relay/MpClient';

registerTexts({
  'soc.qt.estimating': 'estimando…',
  'soc.qt.lessMin': 'menos de 1 min',
});

const MINUTES_FROM_S = 45;

/** Empty until the relay has said anything about it. */
export function queueEtaText(seconds: number): string {
  if (seconds <= QUEUE_EST.notYetKnown) return '';
  if (seconds < 0) return tr('soc.qt.estimating');
  if (seconds < MINUTES_FROM_S) return tr('soc.qt.lessMin');
  return `~${Math.max(1, Math.round(seconds / 60))} min`;
}
