/** The names and texts of the career's records, in the player's language. */
import { roundTo } from '@/base/maths';
import { fmtDec1, fmtNumber } from '@/shell/text/formats';
import { fill, registerTexts, tr, trData } from '@/shell/text/texts';
import { CARREIRA_PECAS, CARREIRA_SLOTS, CARREIRA_TIPOS } from '../rules/careerTables';
import type { CarreiraCapitulo, CarreiraFase, CarreiraObjetivo, PartSlot, PartType } from '../rules/phaseRecord';
import { objetivoBound, objetivoKey, objetivoText } from '../rules/phaseRules';
import { ruleName } from '../rules/ruleName';

registerTexts({ 'carreira.posOf': '{pos}º de {n}' });

export const faseName = ({ id, nome }: CarreiraFase): string => trData(`carreira.f.${id}.n`, nome);

/** The story, with the numbers by which the run will be judged. */
export function faseText(fase: CarreiraFase): string {
  return fill(trData(`carreira.f.${fase.id}.t`, fase.texto), storyNumbers(fase), fmtNumber);
}

/** What a story can tell, by placeholder. That of an objective is its kind: `{tempo}`, `{raspoes}`. */
function storyNumbers({ meta, rivais, vitoria, procurado = 0 }: CarreiraFase): Record<string, number> {
  return {
    km: meta / 1000,
    rivais: rivais.length,
    largada: Math.abs(rivais[0]?.largada ?? 0),
    procurado,
    ...Object.fromEntries(vitoria.map((goal) => [goal.k, objetivoBound(goal)])),
  };
}

export const chapterName = ({ id, nome }: Pick<CarreiraCapitulo, 'id' | 'nome'>): string =>
  trData(`carreira.cap.${id}.n`, nome);
export const chapterText = ({ id, texto }: CarreiraCapitulo): string => trData(`carreira.cap.${id}.t`, texto);
export const missionName = ({ tipo }: CarreiraFase): string =>
  ruleName(`carreira.tipo.${tipo}`, CARREIRA_TIPOS[tipo].nome);
export const slotName = (slot: PartSlot): string => ruleName(`carreira.slot.${slot}`, CARREIRA_SLOTS[slot]);
export const partName = (type: PartType): string => ruleName(`carreira.part.${type}`, CARREIRA_PECAS[type].nome);

export function objectiveLine(fase: CarreiraFase, objetivo: CarreiraObjetivo): string {
  return ruleName(objetivoKey(fase, objetivo), objetivoText(fase, objetivo), {
    n: objetivoBound(objetivo),
  });
}

/** In seconds, never rounded across the fase's bound: 3.97 are too few for 4, and 9.04 too many for 9. */
export function nitroText({ vitoria }: CarreiraFase, seconds: number): string {
  const round = vitoria.some(({ k }) => k === 'nitroMax') ? Math.ceil : Math.floor;
  return fmtDec1(round(10 * roundTo(seconds, 2)) / 10);
}

/** The player's place among the fase's rivals. */
export function placeText({ rivais }: CarreiraFase, pos: number): string {
  return tr('carreira.posOf', { pos, n: rivais.length + 1 });
}
