/** The rows about playing with others whose values are not part of the settings record. */
import { iaFlags, iaPreferHumans, setIaPreferHumans } from '@/online/aiOpponents';
import { styleMetricsOn } from '@/player/recorders/styleMetrics';
import { setStyleRecording, styleRecordingOn } from '@/player/recorders/styleSetting';
import { botsHumanosOn } from '@/shell/launch/featureSwitches';
import { registerTexts } from '@/shell/text/texts';
import { type ChoiceRow, ON_OFF, toButtonValue } from '../rows/rowKinds';

registerTexts({
  'cfg.ia.label': 'Adversários de IA',
  'cfg.ia.desc': 'Se faltar gente na fila, pilotos de IA completam a corrida.',
  'cfg.ia.ia': 'Permitir',
  'cfg.ia.humanos': 'Só humanos',
  'cfg.style.label': 'Gravar meu estilo de pilotagem',
  'cfg.style.desc':
    'Algumas corridas suas viram números de como você pilota, para os adversários de IA dirigirem mais como gente.',
});

export const AI_ROW: ChoiceRow = {
  kind: 'choice',
  id: 'ia-setting',
  store: 'own',
  key: 'ia',
  label: 'cfg.ia.label',
  desc: 'cfg.ia.desc',
  options: [
    ['ia', 'cfg.ia.ia'],
    ['humanos', 'cfg.ia.humanos'],
  ],
  shown: () => iaFlags().fila,
  get: () => (iaPreferHumans() ? 'humanos' : 'ia'),
  set: (_, value) => setIaPreferHumans(value === 'humanos'),
};

export const STYLE_ROW: ChoiceRow = {
  kind: 'choice',
  id: 'estilo-setting',
  store: 'own',
  key: 'estilo',
  label: 'cfg.style.label',
  desc: 'cfg.style.desc',
  options: ON_OFF,
  shown: ({ account }) => account.loggedIn && (botsHumanosOn() || styleMetricsOn()),
  get: () => toButtonValue(styleRecordingOn()),
  set: (_, value) => setStyleRecording(value === 'on'),
};
