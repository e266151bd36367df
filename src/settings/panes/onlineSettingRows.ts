/** The rows about playing with others whose values are not part of the settings record. */
import { styleMetricsOn } from '@/player/recorders/styleMetrics';
import { setStyleRecording, styleRecordingOn } from '@/player/recorders/styleSetting';
import { botsHumanosOn } from '@/shell/launch/featureSwitches';
import { registerTexts } from '@/shell/text/texts';
import { type ChoiceRow, ON_OFF, toButtonValue } from '../rows/rowKinds';

registerTexts({
  'cfg.style.label': 'Gravar meu estilo de pilotagem',
  'cfg.style.desc':
    'Algumas corridas suas viram números de como você pilota, para os adversários de IA dirigirem mais como gente.',
});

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
