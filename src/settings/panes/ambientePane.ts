/** The tab in which the scenery is thinned out, one kind at a time. Nothing here touches the race itself. */
import {
  type AmbienteCategory,
  type AmbienteLevel,
  ambienteCustom,
  ambienteLevel,
  resetAmbiente,
  setAmbienteLevel,
} from '@/scenery/ambiente';
import { registerTexts } from '@/shell/text/texts';
import { action, type ChoiceRow, type Option, type Tab } from '../rows/rowKinds';
import './gfxTexts';

// Builds the tab with one row for each kind of scenery that can be thinned out. A small table of
// categories and costs is mapped to choice rows, which read and write their level through the
// scenery module and keep no state here. The word for "off", the "custom" tag and the reset label
// are borrowed from the graphics texts, hence the import of `gfxTexts`.
registerTexts({
  'settings.abaAmbiente': 'Ambiente',
  'amb.h': 'Ambiente',
  'amb.intro':
    'Tire do cenário o que é só enfeite e o jogo fica mais leve. No meio da corrida, vale para os próximos trechos.',
  'amb.full': 'Padrão',
  'amb.less': 'Menos',
  'amb.arvores.l': 'Árvores e vegetação',
  'amb.arvores.d': 'Matas, palmeiras e arbustos ao lado da pista.',
  'amb.predios.l': 'Prédios e cidade ao fundo',
  'amb.predios.d': 'Os quarteirões atrás da avenida e as luzes no horizonte.',
  'amb.beira.l': 'Decoração da beira da pista',
  'amb.beira.d': 'Outdoors, quiosques e outros objetos no acostamento.',
  'amb.relevo.l': 'Montanhas ao fundo',
  'amb.relevo.d': 'Os morros e as serras ao longe.',
  'amb.sameL': 'O que continua igual',
  'amb.sameD':
    'Pista, trânsito, batidas, guard-rails, túneis, pontes, postes da pista e placas de aviso nunca mudam. No online, todo mundo corre na mesma pista.',
});

/**
 * Each pair is a category and the cost shown on its row. The rows appear in this order.
 */
const AMBIENCE_ROWS = [
  ['arvores', 3],
  ['predios', 2],
  ['beira', 1],
  ['relevo', 2],
] as const;

const AMBIENCE_LEVEL_LABELS: readonly Option<AmbienteLevel>[] = [
  ['full', 'amb.full'],
  ['less', 'amb.less'],
  ['off', 'gfxp.o.off'],
];

/**
 * The text names are built from the category, as in `amb.arvores.l` and `amb.arvores.d`, so a new
 * category needs both registered above.
 */
function ambienceRow(category: AmbienteCategory, cost: ChoiceRow['cost']): ChoiceRow {
  return {
    kind: 'choice',
    store: 'amb',
    key: category,
    label: `amb.${category}.l`,
    desc: `amb.${category}.d`,
    cost,
    options: AMBIENCE_LEVEL_LABELS,
    get: () => ambienteLevel(category),
    // The cast holds because the buttons offer only the values listed in `AMBIENCE_LEVEL_LABELS`.
    set: (_, level) => setAmbienteLevel(category, level as AmbienteLevel),
  };
}

export const AMBIENCE_TAB: Tab = {
  id: 'ambiente',
  label: 'settings.abaAmbiente',
  left: [
    {
      title: 'amb.h',
      // An empty string means no tag. The reset button below appears by the same test, so the two
      // come and go together.
      tag: () => (ambienteCustom() ? 'gfxp.custom' : ''),
      rows: [
        action(
          { desc: 'amb.intro' },
          { id: 'amb-reset', label: 'gfxp.reset', shown: ambienteCustom, press: resetAmbiente },
        ),
        ...AMBIENCE_ROWS.map(([category, cost]) => ambienceRow(category, cost)),
      ],
    },
  ],
  right: [{ title: 'amb.sameL', rows: [action({ desc: 'amb.sameD' })] }],
};
