/** The rows of the training's dialog. */
import type { TreinoOpts } from './treinoOptions';

/**
 * Describes the dialog's rows as plain data, in the order in which they appear. A row's key names
 * the option that it sets, and the dialog finds a clicked choice again by the string form of its
 * value, so the values within a row must differ as strings.
 */
interface TreinoRow {
  key: keyof TreinoOpts;
  label: string;
  hint: string;
  choices: readonly { value: TreinoOpts[keyof TreinoOpts]; text: string }[];
}

/**
 * The type admits any option's value in any row, so the compiler does not notice 'light' under
 * slow. A new value must also be added to loadTreinoOpts, or the next load replaces it with the
 * default.
 */
export const TREINO_ROWS: readonly TreinoRow[] = [
  {
    key: 'police',
    label: 'Polícia',
    hint: 'Ligada: viaturas, radar e blitz como no Recorde.',
    choices: [
      { value: false, text: 'Desligada' },
      { value: true, text: 'Ligada' },
    ],
  },
  {
    key: 'traffic',
    label: 'Trânsito',
    hint: 'Leve: metade dos carros na pista.',
    choices: [
      { value: 'light', text: 'Leve' },
      { value: 'normal', text: 'Normal' },
    ],
  },
  {
    key: 'slow',
    label: 'Câmera lenta',
    hint: 'Tudo anda mais devagar, até o trânsito. Dá mais tempo para desviar.',
    choices: [
      { value: 1, text: 'Desligada' },
      { value: 0.75, text: '75%' },
      { value: 0.5, text: '50%' },
    ],
  },
  {
    key: 'obstacles',
    label: 'Obstáculos',
    hint: 'Blitz com cavaletes e cones no caminho. Sem polícia, ninguém vem atrás.',
    choices: [
      { value: true, text: 'Ligados' },
      { value: false, text: 'Desligados' },
    ],
  },
];
