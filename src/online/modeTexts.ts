/** What the online modes are called, and what they are about. */
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import type { MatchRecord } from './relay/relayRecords';
import { ONLINE_GOAL } from './roomRules';

type Mode = MatchRecord['mode'];

registerTexts({
  'online.mode.free': 'Pista livre',
  'online.mode.survival': 'Sobrevivência',
  'online.mode.classic': 'Clássico',
  'online.mode.racha': 'Racha',
  'online.hint.free':
    'Entre na hora e corra com quem estiver na pista. Bateu? Volta em segundos. Quem chegar depois cai perto de você.',
  'online.hint.survival': 'Resista na pista. Quem ficar por último vence.',
});
registerTexts(
  {
    'online.goal': '{metres} m',
    'online.mode.finish': 'Chegada {metres} m',
    'online.hint.classic':
      'Corrida até {metres} m: quem cruzar a chegada primeiro vence. Se todo mundo bater antes, vence quem ficou por último na pista.',
    'online.hint.finish': 'Corrida de {metres} m. Quem cruzar primeiro vence.',
    'online.hint.racha':
      'Sem trânsito. Radares chamam a polícia. Nitro no vácuo e na recarga lenta. Corrida de {metres} m: quem cruzar primeiro vence.',
  },
  ONLINE_GOAL,
);

/** Survival is run as a classic race where that is switched on; a match says for itself whether it was one. */
const textOf = (mode: Mode, classic: boolean) => (mode === 'survival' && classic ? 'classic' : mode);

export function modeName(mode: Mode, classic = switchOn('classico')): string {
  return tr(`online.mode.${textOf(mode, classic)}`);
}

export function modeHint(mode: Mode): string {
  return tr(`online.hint.${textOf(mode, switchOn('classico'))}`);
}
