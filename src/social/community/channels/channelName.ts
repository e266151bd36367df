/** How a channel is called where it is not on screen. */
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({ 'soc.cm.team': 'Equipe', 'soc.cm.influ': 'Influenciadores' });

export function channelName(ch: string): string {
  if (ch === 'influ') return tr('soc.cm.influ');
  return ch.startsWith('clan-') ? tr('soc.cm.team') : 'Global';
}
