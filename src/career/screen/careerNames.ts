/** The names and texts of the career's records, in the player's language. */
import { trData } from '@/shell/text/texts';
import { CARREIRA_PECAS, CARREIRA_SLOTS, CARREIRA_TIPOS } from '../rules/careerTables';
import type { CarreiraCapitulo, CarreiraFase, CarreiraObjetivo, PartSlot, PartType } from '../rules/phaseRecord';
import { objetivoBound, objetivoKey, objetivoText } from '../rules/phaseRules';

export const faseName = ({ id, nome }: CarreiraFase): string => trData(`carreira.f.${id}.n`, nome);

/** The escape race tells its level, the only number in any of these texts. */
export function faseText({ id, texto }: CarreiraFase): string {
  return trData(`carreira.f.${id}.t`, texto, { n: texto.match(/\d+/)?.[0] ?? '' });
}

export const chapterName = ({ id, nome }: Pick<CarreiraCapitulo, 'id' | 'nome'>): string =>
  trData(`carreira.cap.${id}.n`, nome);
export const chapterText = ({ id, texto }: CarreiraCapitulo): string => trData(`carreira.cap.${id}.t`, texto);
export const missionName = ({ tipo }: CarreiraFase): string =>
  trData(`carreira.tipo.${tipo}`, CARREIRA_TIPOS[tipo].nome);
export const slotName = (slot: PartSlot): string => trData(`carreira.slot.${slot}`, CARREIRA_SLOTS[slot]);
export const partName = (type: PartType): string => trData(`carreira.part.${type}`, CARREIRA_PECAS[type].nome);

export function objectiveLine(fase: CarreiraFase, objetivo: CarreiraObjetivo): string {
  return trData(objetivoKey(fase, objetivo), objetivoText(fase, objetivo), { n: objetivoBound(objetivo) });
}
