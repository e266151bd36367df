/** The short forms in which the fases are written down. */
import { type CarreiraFase, type CarreiraObjetivo, type FaseFields, makeFase } from '../rules/phaseRecord';

type Placed = 'id' | 'cap' | 'n' | 'seed';

/** Gives the fases of a chapter, in the order in which they are driven, their ids and seeds. */
export function chapterFases(cap: number, rows: readonly Omit<FaseFields, Placed>[]): CarreiraFase[] {
  return rows.map((row, index) => {
    const n = index + 1;
    return makeFase({ ...row, id: `c${cap}-${String(n).padStart(2, '0')}`, cap, n, seed: cap * 100000 + 10000 + n });
  });
}

export const CHEGAR: CarreiraObjetivo = { k: 'chegar' };
export const pos = (max: number): CarreiraObjetivo => ({ k: 'pos', max });
/** In seconds, like both kinds of nitro. */
export const tempo = (max: number): CarreiraObjetivo => ({ k: 'tempo', max });
export const nitroMax = (max: number): CarreiraObjetivo => ({ k: 'nitroMax', max });
export const nitro = (min: number): CarreiraObjetivo => ({ k: 'nitro', min });
export const raspoes = (min: number): CarreiraObjetivo => ({ k: 'raspoes', min });
export const fugas = (min: number): CarreiraObjetivo => ({ k: 'fugas', min });
