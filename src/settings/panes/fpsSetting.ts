/** The rows of the frame counter: whether it shows, how large, and where. */
import { fpsHudPrefs, setFpsHudPrefs } from '@/hud/fps/fpsHud';
import { registerTexts } from '@/shell/text/texts';
import { action, type ChoiceRow, fromButtonValue, type Option, type Row, toButtonValue } from '../rows/rowKinds';
import { renderSettings } from '../settingsEntry';
import { FPS_SIZES, openFpsPlacer, withoutPlace } from './fpsPlacer';

// Offers the frame counter's settings as rows over a single preferences object. Each press reads
// that object anew, changes one field and hands the whole back, so the other fields survive. The
// place is not chosen here but in the editor, which redraws the settings through a callback once
// it has closed.
registerTexts({
  'fpsc.label': 'Mostrar FPS',
  'fpsc.desc': 'Quadros por segundo na tela, na corrida e no menu. Você escolhe o lugar e o tamanho.',
  'fpsc.on': 'Ligado',
  'fpsc.off': 'Desligado',
  'fpsc.size': 'Tamanho do FPS',
  'fpsc.ms': 'Tempo do quadro',
  'fpsc.msDesc': 'Mostra também quantos milissegundos (ms) cada quadro leva.',
  'fpsc.place': 'Lugar do FPS',
  'fpsc.placeDefault': 'Padrão: perto dos botões do canto de cima, sem cobrir nada.',
  'fpsc.placeCustom': 'No lugar que você escolheu.',
  'fpsc.move': 'Mudar lugar',
});

const ON_OFF: readonly Option[] = [
  ['on', 'fpsc.on'],
  ['off', 'fpsc.off'],
];

const counterOn = (): boolean => fpsHudPrefs().on;
/**
 * `x` alone decides, because `withoutPlace` drops both coordinates together.
 */
const hasOwnPlace = (): boolean => fpsHudPrefs().x !== undefined;

/**
 * `more` is spread last: it supplies the label and may replace any default above it.
 */
function fpsRow(key: 'on' | 'k' | 'ms', options: readonly Option[], more: Partial<ChoiceRow>): ChoiceRow {
  return {
    kind: 'choice',
    store: 'fps',
    key,
    options,
    get: () => toButtonValue(fpsHudPrefs()[key]),
    set(_, value) {
      const prefs = fpsHudPrefs();
      // The old value of the field goes along, as `on` and `ms` are booleans while `k` is a
      // string, and the button gives a string for all three.
      setFpsHudPrefs({ ...prefs, [key]: fromButtonValue(value, prefs[key]) });
    },
    ...more,
  };
}

export const FPS_ROWS: readonly Row[] = [
  fpsRow('on', ON_OFF, { id: 'fps-set', label: 'fpsc.label', desc: 'fpsc.desc' }),
  fpsRow('k', FPS_SIZES, { label: 'fpsc.size', shown: counterOn }),
  fpsRow('ms', ON_OFF, { label: 'fpsc.ms', desc: 'fpsc.msDesc', shown: counterOn }),
  action(
    { label: 'fpsc.place', desc: () => (hasOwnPlace() ? 'fpsc.placeCustom' : 'fpsc.placeDefault'), shown: counterOn },
    { id: 'fps-move', label: 'fpsc.move', press: (game) => openFpsPlacer(() => renderSettings(game)) },
    {
      id: 'fps-reset',
      label: 'fpsc.reset',
      // With the default place in force there is nothing to reset.
      disabled: () => !hasOwnPlace(),
      press: () => setFpsHudPrefs(withoutPlace(fpsHudPrefs())),
    },
  ),
];
