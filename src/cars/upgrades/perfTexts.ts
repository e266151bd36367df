/** What upgrades are called and what they promise, and the one-line summary of a car's tuning. */
import { html, type Markup } from '@/base/dom/html';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import {
  type CarPerf,
  type InductionType,
  isStockPerf,
  PART_MAX_LEVEL,
  PERF_MAX,
  PERF_PARTS,
  type PerfPart,
  type PerfTire,
  perfLevelSum,
} from './carPerf';

// Turns a `CarPerf` into the one-line tuning summary, and holds the Portuguese wording for parts,
// inductions and tyres. Importing the module registers the `pfl.` texts, so they exist before
// `perfLineHtml` can look one up. That function joins a label, a total, one bar for each part and
// the tyre; names from the tables pass through `dataText`, fixed phrases through `tr`. It only
// reads the record and keeps no state.
registerTexts({
  'pfl.label': 'Desempenho',
  'pfl.partTitle': '{name}: nível {n}',
  'pfl.tireTitle': 'Pneu {name}',
  'pfl.tire': 'Pneu',
  'pfl.stock': 'original',
});

/**
 * Every id needs every field, so a new part, induction or tyre does not compile until it has its
 * texts.
 */
type Texts<Id extends string, Field extends string> = Readonly<Record<Id, Readonly<Record<Field, string>>>>;

/**
 * The promises restate `PART_EFFECTS` in words and have to change with it: the tank's weaker kick,
 * for example, is its `boostAccel` of -0.03.
 */
export const PART_TEXTS: Texts<PerfPart, 'name' | 'short' | 'effect' | 'description'> = {
  motor: {
    name: 'Motor',
    short: 'Motor',
    effect: 'Arranca mais forte',
    description: 'Volta à velocidade mais rápido depois de frear ou passar raspando.',
  },
  ind: {
    name: 'Indução',
    short: 'Indução',
    effect: 'Mais força do motor',
    description: 'Os níveis aumentam a força da indução em uso. Trocar entre as que você tem é grátis.',
  },
  tank: {
    name: 'Tanque de nitro',
    short: 'Tanque',
    effect: 'Nitro dura mais',
    description: 'Mais segundos de nitro por tanque. O tranco do nitro fica um tiquinho mais fraco.',
  },
  brakes: {
    name: 'Freios',
    short: 'Freios',
    effect: 'Freia mais rápido',
    description: 'Para em menos espaço: dá tempo de achar a brecha.',
  },
  susp: {
    name: 'Suspensão',
    short: 'Suspensão',
    effect: 'Troca de faixa mais rápida',
    description: 'O carro vai para o lado mais rápido quando você vira.',
  },
};

/**
 * `stock` can promise the behaviour of `na` because `effectsOfPart` uses the `na` row for it.
 */
export const INDUCTION_TEXTS: Texts<InductionType, 'name' | 'effect' | 'drawback' | 'description'> = {
  stock: {
    name: 'De fábrica',
    effect: 'O motor original',
    drawback: '',
    description: 'O som de sempre do carro. Os níveis da peça funcionam como aspirado.',
  },
  na: {
    name: 'Aspirado',
    effect: 'Força que cresce com o giro',
    drawback: 'Fraco saindo devagar',
    description: 'Força certinha, mais forte lá em cima, com o ronco limpo da admissão.',
  },
  turbo: {
    name: 'Turbo',
    effect: 'Pancada de força quando enche',
    drawback: 'Demora um pouco para encher',
    description: 'Primeiro um atraso, depois a pancada. Assobio da turbina e o "pssh" da válvula ao tirar o pé.',
  },
  sc: {
    name: 'Supercharger',
    effect: 'Força na hora, embaixo',
    drawback: 'Gasta mais nitro',
    description: 'Força desde baixo, sem esperar, com o uivo do compressor subindo com o giro.',
  },
};

/**
 * Plus and minus follow the signs in `TIRE_EFFECTS`, such as `brake` at -0.1 for `drift`.
 */
export const PERF_TIRE_TEXTS: Texts<PerfTire, 'name' | 'plus' | 'minus'> = {
  rua: { name: 'Rua', plus: 'Padrão, equilibrado', minus: '' },
  drift: { name: 'Drift', plus: 'Derrapa e enche o nitro derrapando', minus: 'Demora um pouco mais para frear' },
  semi: { name: 'Semi-slick', plus: 'Faz curvas melhor', minus: 'Um tiquinho menos de final' },
  slick: { name: 'Slick', plus: 'Corre mais', minus: 'Curvas um pouco piores' },
};

/**
 * The induction part goes by the name of what is in use, and by its own short name while that is
 * the factory one. The tooltip keeps the part's name either way.
 */
function partCaption(part: PerfPart, { type }: CarPerf): string {
  if (part === 'ind' && type !== 'stock') return dataText(INDUCTION_TEXTS[type].name);
  return dataText(PART_TEXTS[part].short);
}

function partHtml(part: PerfPart, perf: CarPerf): Markup {
  const title = tr('pfl.partTitle', { name: dataText(PART_TEXTS[part].name), n: perf[part] });
  // The style gets the level as a share from 0 to 1: level 3 gives 0.6.
  const bar = html`<i class="pfl-bar" style="--k:${perf[part] / PART_MAX_LEVEL}"></i>`;
  return html`<span class="pfl-part" title="${title}">${partCaption(part, perf)}${bar}</span>`;
}

function tireHtml(tire: PerfTire): Markup {
  const name = dataText(PERF_TIRE_TEXTS[tire].name);
  const title = tr('pfl.tireTitle', { name });
  return html`<span class="pfl-part pfl-tire" title="${title}">${tr('pfl.tire')}<b>${name}</b></span>`;
}

/**
 * The default label is looked up at each call, not once at import.
 */
export function perfLineHtml(perf: CarPerf, label = tr('pfl.label')): Markup {
  // Levels and tyre decide this, not the induction: a supercharger at level 0 on street tyres
  // still reads as stock, while level 0 throughout with semi-slicks reads "0/25".
  const stock = isStockPerf(perf);
  const sum = html`<span class="pfl-sum">${stock ? tr('pfl.stock') : `${perfLevelSum(perf)}/${PERF_MAX}`}</span>`;
  const parts = html`<span class="pfl-parts">${PERF_PARTS.map((part) => partHtml(part, perf))}</span>`;
  // `label` is a plain string and is escaped here; the nested pieces are already markup and go in
  // as they are.
  return html`<span class="pfl${stock && ' is-stock'}"><b>${label}</b>${sum}${parts}${tireHtml(perf.tire)}</span>`;
}
