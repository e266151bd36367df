/**
 * The rules of the career: which fases are open, what a run was worth, and what it pays. The server decides by them;
 * the game uses them to tell the result at once.
 */
import { clamp, roundTo } from '@/base/maths';
import { CARREIRA_CAPITULOS, CARREIRA_FASES } from '../phases/careerPhases';
import { CARREIRA_PREMIOS, CARREIRA_PROCURADO, fugaLevel } from './careerTables';
import {
  type CarreiraFase,
  type CarreiraObjetivo,
  type CarreiraResultado,
  type CarreiraVeredito,
  makeFase,
  type PartType,
} from './phaseRecord';
import { CAR_LEVEL_MAX } from './rivalPace';
import { judgedRivalTimes } from './rivalStrength';

/** The id of the race with which a wanted driver gets rid of a level. */
export const FUGA_ID = 'fuga';

/** Closer than this to a rival's time, in seconds, the player is ahead. */
const TIE_S = 0.01;
/** How much harder or easier the rivals may be for a player. */
const ADAPT_RANGE = [0.7, 1.5] as const;

/** The estrelas of each fase that was won, by its id. */
export type FaseRecords = Readonly<Record<string, { readonly e: number }>>;

export interface CarreiraPremios {
  vitoria: number;
  estrela2: number;
  estrela3: number;
  capitulo: number;
  peca: PartType | '';
  repete: number;
}

const positions = new Map(CARREIRA_FASES.map(({ id }, index) => [id, index]));

export function fugaFase(procurado: number): CarreiraFase {
  const level = fugaLevel(procurado);
  return makeFase({
    id: FUGA_ID,
    cap: 0,
    n: 0,
    tipo: 'fuga',
    nome: 'Corrida de fuga',
    texto: 'Nível de procurado {procurado}. Chegue ao ponto de fuga sem ser preso para baixar 1 nível.',
    seed: 120000 + level,
    pista: { rodovia: (1 + (level % 3)) as 1 | 2 | 3 },
    meta: CARREIRA_PROCURADO.fugaMeta(level),
    transito: CARREIRA_PROCURADO.fugaTransito(level),
    policia: { modo: 'perseguicao' },
    vitoria: [{ k: 'chegar' }],
    marco: 'policia',
    procurado: level,
  });
}

/** The wanted level only matters for the escape race. */
export function faseById(id: string, procurado = 1): CarreiraFase | null {
  if (id === FUGA_ID) return fugaFase(procurado);
  return CARREIRA_FASES[positions.get(id) ?? -1] ?? null;
}

/** Its number in the career, from 1; 0 for the escape race. */
export function faseIndex({ id }: CarreiraFase): number {
  return (positions.get(id) ?? -1) + 1;
}

export function faseLiberada(fase: CarreiraFase | null, records: FaseRecords): boolean {
  if (!fase) return false;
  if (fase.id === FUGA_ID) return true;
  const index = faseIndex(fase);
  if (index <= 1) return index === 1;
  return records[CARREIRA_FASES[index - 2].id]?.e >= 1;
}

/** A wanted driver meets police where there is none for others; only mountain passes stay free of it. */
export function hasPolice({ policia, pista }: CarreiraFase, procurado: number): boolean {
  return policia.modo !== 'sem' || (procurado >= CARREIRA_PROCURADO.semDe && !pista.touge);
}

export function premiosOf(fase: CarreiraFase): CarreiraPremios {
  const i = faseIndex(fase);
  const { vitoria, estrela2, estrela3, capitulo, repete, repeteMin } = CARREIRA_PREMIOS;
  const [second, third] = fase.estrelas;
  const isFinal = CARREIRA_CAPITULOS.some(({ id, fases }) => id === fase.cap && fases === fase.n);
  return {
    vitoria: vitoria(i),
    estrela2: second.length > 0 ? estrela2(i) : 0,
    estrela3: third.length > 0 ? estrela3(i) : 0,
    capitulo: isFinal ? capitulo : 0,
    peca: fase.premio.peca ?? '',
    repete: Math.max(repeteMin, Math.round(vitoria(i) * repete)),
  };
}

/** Whether an objective was met by a run that came in at this position. */
export function objetivoOk(objetivo: CarreiraObjetivo, run: CarreiraResultado, pos: number): boolean {
  if (run.fim !== 'chegou') return false;
  switch (objetivo.k) {
    case 'chegar':
      return true;
    case 'pos':
      return pos <= objetivo.max;
    case 'tempo':
      return run.t <= objetivo.max;
    case 'nitroMax':
      return run.nitro <= objetivo.max;
    case 'raspoes':
    case 'nitro':
    case 'fugas':
      return run[objetivo.k] >= objetivo.min;
  }
}

export function positionOf(fase: CarreiraFase, run: CarreiraResultado): number {
  if (fase.rivais.length === 0) return 1;
  if (run.fim !== 'chegou') return fase.rivais.length + 1;
  return judgedRivalTimes(fase, run.rivais).filter((time) => time < run.t - TIE_S).length + 1;
}

/** `fase` comes as it was driven, with the car's level and this player's difficulty. */
export function judgeRun(fase: CarreiraFase, run: CarreiraResultado): CarreiraVeredito {
  const pos = positionOf(fase, run);
  const all = (goals: readonly CarreiraObjetivo[]) => goals.every((goal) => objetivoOk(goal, run, pos));
  if (run.fim !== 'chegou' || !all(fase.vitoria)) return { estrelas: 0, venceu: false, pos };
  const [second, third] = fase.estrelas;
  const hasSecond = second.length > 0 && all(second);
  const hasThird = hasSecond && third.length > 0 && all(third);
  return { estrelas: hasThird ? 3 : hasSecond ? 2 : 1, venceu: true, pos };
}

/** The wording of each case of an objective. `carreira.obj.` and its name are the key of its translation. */
const OBJETIVO_LINES = {
  chegarFuga: 'Chegue ao ponto de fuga',
  chegar: 'Chegue sem bater',
  pos1x1: 'Vença o racha',
  pos1: 'Chegue em 1º',
  pos: 'Chegue entre os {n} primeiros',
  tempo: 'Chegue em até {n} s',
  raspoes: '{n} raspões',
  nitro: '{n} s de nitro',
  nitroMax: 'No máximo {n} s de nitro',
  fugas1: 'Despiste a polícia',
  fugas: 'Despiste a polícia {n} vezes',
} as const;

function objetivoCase(fase: CarreiraFase, objetivo: CarreiraObjetivo): keyof typeof OBJETIVO_LINES {
  switch (objetivo.k) {
    case 'chegar':
      return fase.policia.modo === 'perseguicao' ? 'chegarFuga' : 'chegar';
    case 'pos':
      if (objetivo.max > 1) return 'pos';
      return fase.rivais.length === 1 ? 'pos1x1' : 'pos1';
    case 'fugas':
      return objetivo.min === 1 ? 'fugas1' : 'fugas';
    default:
      return objetivo.k;
  }
}

export function objetivoBound(objetivo: CarreiraObjetivo): number {
  if ('max' in objetivo) return objetivo.max;
  return 'min' in objetivo ? objetivo.min : 0;
}

/** The key under which the line of `objetivoText` is translated, with `{n}` for its number. */
export function objetivoKey(fase: CarreiraFase, objetivo: CarreiraObjetivo) {
  return `carreira.obj.${objetivoCase(fase, objetivo)}` as const;
}

export function objetivoText(fase: CarreiraFase, objetivo: CarreiraObjetivo): string {
  return OBJETIVO_LINES[objetivoCase(fase, objetivo)].replace('{n}', String(objetivoBound(objetivo)));
}

/** The fase for a car of this level. */
export function withCarro(fase: CarreiraFase, carLevel: number): CarreiraFase {
  const carro = clamp(Math.floor(carLevel) || 0, 0, CAR_LEVEL_MAX);
  return (fase.carro ?? 0) === carro ? fase : Object.freeze({ ...fase, carro });
}

/** The fase for a player who needs weaker rivals (above 1) or stronger ones. */
export function withAdapt(fase: CarreiraFase, factor: number): CarreiraFase {
  const adapt = roundTo(clamp(factor || 1, ...ADAPT_RANGE), 3);
  return (fase.adapt ?? 1) === adapt ? fase : Object.freeze({ ...fase, adapt });
}
