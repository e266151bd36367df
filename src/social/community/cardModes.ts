/** What the chat's cards call the modes. Their ids come from other players, and an unknown one has no name. */
import { isOneOf } from '@/base/fields';
import { SQUAD_MODE_IDS, squadModeName } from '@/group/squad/squadModes';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({ 'soc.cm.mode.race': 'Corrida' });

export function cardModeName(mode: string): string {
  if (mode === 'classic') return squadModeName('survival', true);
  if (mode === 'race') return tr('soc.cm.mode.race');
  return isOneOf(mode, SQUAD_MODE_IDS) ? squadModeName(mode) : '';
}
