/** The stripes editor's words, and its steps as a player reads them. */
import { STRIPE_COLORS, STRIPE_COUNTS, STRIPE_MAX, type StripeLayer, type StripeType } from '@/cars/look/stripes';
import { dataText } from '@/shell/text/dataTexts';
import { fmtNumber } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import type { SteppedField } from './StripeDraft';

// Holds the words of the stripes editor and turns a layer's stored steps into text. The draft
// counts in bare steps, while a player reads centimetres, a distance from the middle or a plain
// number. The editor shows the result of readOuts after drawing its blocks, so changing a scale
// here alters what is read and not what is stored.
registerTexts({
  'fx.editAria': 'Editor de faixas',
  'fx.backAria': 'Salvar e voltar para a garagem',
  'fx.layersAria': 'Faixas deste carro',
  'fx.layer': 'Faixa {n}',
  'fx.add': '+ Faixa',
  'fx.model': 'Modelo',
  'fx.owned': 'Sua',
  'fx.lockedAria': '{name}, ainda não é sua, toque para provar',
  'fx.preview': 'prévia',
  'fx.where': 'Onde',
  'fx.part.hood': 'Capô',
  'fx.part.roof': 'Teto',
  'fx.part.sides': 'Laterais',
  'fx.part.back': 'Traseira',
  'fx.windshield': 'No alto do para-brisa, de coluna a coluna.',
  'fx.mirror': 'Espelhar lados',
  'fx.color1': 'Cor 1',
  'fx.color2': 'Cor 2',
  'fx.custom': 'Outra cor',
  'fx.width': 'Largura',
  'fx.pos': 'Posição',
  'fx.outline': 'Contorno',
  'fx.less': 'Menos',
  'fx.more': 'Mais',
  'fx.posMid': 'meio',
  'fx.none': 'sem',
  'fx.number': 'Número',
  'fx.design': 'Desenho',
  'fx.sol.0': 'Disco',
  'fx.sol.1': 'Raios',
  'fx.sol.2': 'Anel',
  'fx.traco.0': 'Corte',
  'fx.traco.1': 'Giro',
  'fx.traco.2': 'Onda',
  'fx.galho.0': 'Diagonal',
  'fx.galho.1': 'Pendente',
  'fx.galho.2': 'Raminho',
  'fx.respingo.0': 'Mancha',
  'fx.respingo.1': 'Duas manchas',
  'fx.respingo.2': 'Borrifo',
  'fx.raio.0': 'Raio',
  'fx.raio.1': 'Descarga',
  'fx.raio.2': 'Tempestade',
  'fx.text': 'Texto',
  'fx.textAria': 'Texto da faixa do para-brisa',
  'fx.textHint': 'Até {max} letras. Passa pelo filtro do chat e aparece para todos.',
  'fx.apply': 'Aplicar',
  'fx.textOk': 'Texto aplicado.',
  'fx.errEmpty': 'Escreva letras ou números.',
  'fx.errTerms': 'Aceite os Termos para usar texto.',
  'fx.remove': 'Tirar esta faixa',
  'fx.emptyHint': 'Este carro está sem faixas. Toque em um modelo para ver como fica.',
  'fx.done': 'Pronto',
  'fx.saving': 'Salvando…',
  'fx.buy': 'Comprar {name}',
  'fx.locked': 'Prévia: compre o modelo para usar e salvar no carro.',
  'fx.login': 'Entre na sua conta para comprar.',
  'fx.bought': 'Comprado: {name}. Já está no carro.',
  'fx.saved': 'Faixas salvas neste carro.',
  'fx.errSave': 'Não deu para salvar agora. Tente de novo.',
});
// These take their numbers from STRIPE_COUNTS, so the limits are not written into the words.
registerTexts(
  {
    'fx.sub': 'Até {most} por carro',
    'fx.max': 'Máximo de {most} faixas por carro.',
    'fx.pack': 'Pacote JDM: os {bundled} modelos',
  },
  STRIPE_COUNTS,
);

/** By kind: the narrowest, and what the last step adds to it. */
// biome-ignore format: a table
const WIDTHS_CM: Readonly<Record<string, readonly [least: number, range: number]>> = {
  a: [8, 22],  b: [2.5, 15], c: [3, 14],  d: [16, 74], e: [18, 50], f: [4, 10],
  g: [24, 56], h: [7, 13],   i: [30, 70], j: [25, 60], k: [30, 70],
};
/**
 * The step that reads "meio". An odd maximum would put it between two whole steps, and no whole
 * step could then read as the middle.
 */
const MIDDLE = STRIPE_MAX.position / 2;
const OUTLINE_STEP_CM = 0.5;

export const typeName = ({ name }: StripeType): string => dataText(name);

/**
 * The match is exact, on digits without "#", which is how the editor stores a picked colour, in
 * lower case. A mixed colour that is not listed reads as its digits, such as "#12ab34".
 */
export function colourName(hex: string): string {
  const listed = STRIPE_COLORS.find((colour) => colour.hex === hex);
  return listed ? dataText(listed.name) : `#${hex}`;
}

/**
 * Step 0 gives the least width and the last step adds the whole range: kind a goes from 8 to 30
 * cm, with 19 halfway. Rounding to whole centimetres makes kind b, 2.5 to 17.5, read from 3 to 18.
 */
function stripeWidthCm({ m, w }: StripeLayer): number {
  // Each kind that reaches this needs a row in the table, because destructuring a missing one
  // throws.
  const [least, range] = WIDTHS_CM[m];
  return Math.round(least + (range * w) / STRIPE_MAX.width);
}

export function readOuts(layer: StripeLayer): Record<SteppedField, string> {
  const { p, o, x } = layer;
  // The sign is written separately, so the distance is made absolute first: with a middle of 10,
  // step 7 reads "−3" and step 13 "+3". For the outline, 3 steps of 0.5 make 1.5 cm.
  return {
    w: `${stripeWidthCm(layer)} cm`,
    p: p === MIDDLE ? tr('fx.posMid') : `${p > MIDDLE ? '+' : '−'}${Math.abs(p - MIDDLE)}`,
    o: o === 0 ? tr('fx.none') : `${fmtNumber(o * OUTLINE_STEP_CM)} cm`,
    x: String(x),
  };
}
