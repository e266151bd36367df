/** The numbers and names on which the whole career stands. The game and the server read the same tables. */
import { clamp } from '@/base/maths';
import type { CareerBiome, MissionType, PartEffects, PartSlot, PartType } from './phaseRecord';

/** How a car gains speed in the career's model of it, in m/s and m/s². They are the player's own car's values. */
export const CARREIRA_PACE = {
  cruiseStart: 46,
  /** What the cruising speed approaches as the run goes on. */
  cruiseEnd: 68,
  boostExtra: 34,
  rollingStart: 25,
  accel: 10,
  boostAccel: 28,
  /** In metres. */
  diffScale: 4000,
} as const;

/** The cruising speed after so many metres. */
export function cruiseAt(distanceM: number): number {
  const { cruiseStart, cruiseEnd, diffScale } = CARREIRA_PACE;
  return cruiseStart + (cruiseEnd - cruiseStart) * (1 - Math.exp(-Math.max(0, distanceM) / diffScale));
}

export const CARREIRA_TIPOS: Readonly<Record<MissionType, { readonly nome: string; readonly resumo: string }>> = {
  racha: { nome: 'Racha', resumo: 'Um contra um até a chegada' },
  grid: { nome: 'Grid', resumo: 'Contra 4 adversários, como na Ranqueada' },
  relogio: { nome: 'Contra o relógio', resumo: 'Chegue antes do tempo acabar' },
  tavexo: { nome: 'Raspões', resumo: 'Passe raspando no trânsito' },
  nitro: { nome: 'Nitro', resumo: 'Use o nitro na hora certa' },
  limpa: { nome: 'Sem bater', resumo: 'Atravesse o trânsito pesado' },
  alcance: { nome: 'Alcance', resumo: 'O rival larga na frente: passe ele' },
  fuga: { nome: 'Fuga', resumo: 'Chegue ao ponto de fuga sem ser preso' },
  chefe: { nome: 'Chefe', resumo: 'Final do capítulo contra um rival especial' },
  cacada: { nome: 'Caçada', resumo: 'O rival larga atrás e vem caçar você' },
};

/** By the number of the highway. */
export const RODOVIA_NOMES = ['Rodovia Aurora', 'Via Litorânea', 'Expressa Central', 'Rodovia da Serra'] as const;

export const BIOMA_NOMES: Readonly<Record<CareerBiome, string>> = {
  velmir: 'Av. Velmir',
  marginal: 'Marginal',
  orla: 'Orla',
  monumental: 'Eixo Monumental',
  serra: 'Serra',
  neve: 'Passo Gelado',
};

export interface CarreiraPeca {
  readonly id: PartType;
  readonly v: number;
  readonly nome: string;
  readonly slot: PartSlot;
  /** How many runs it lasts. */
  readonly usos: number;
  /** In gold. */
  readonly preco: number;
  readonly efeito: PartEffects;
  readonly texto: string;
}

export const CARREIRA_PECAS: Readonly<Record<PartType, CarreiraPeca>> = {
  turbina: {
    id: 'turbina',
    v: 1,
    nome: 'Turbina de corrida',
    slot: 'motor',
    usos: 5,
    preco: 350,
    efeito: { cruise: 0.03, boostAccel: 0.08 },
    texto: 'Mais velocidade de cruzeiro e arrancada no nitro',
  },
  cilindro: {
    id: 'cilindro',
    v: 1,
    nome: 'Cilindro de nitro',
    slot: 'nitro',
    usos: 5,
    preco: 300,
    efeito: { drain: -0.15, nitroGain: 0.1 },
    texto: 'O nitro dura mais e enche mais a cada raspão',
  },
};

/** In the order in which they are shown. */
export const CARREIRA_SLOTS = { motor: 'Motor', nitro: 'Nitro' } as const satisfies Record<PartSlot, string>;

/** Gold for fase number `i`, counted from 1 over the whole career. */
export const CARREIRA_PREMIOS = {
  vitoria: (i: number) => 50 + 5 * i,
  estrela2: (i: number) => 20 + i,
  estrela3: (i: number) => 30 + 2 * i,
  capitulo: 400,
  /** A repeated win pays this share of the first one. */
  repete: 0.1,
  repeteMin: 5,
  /** The most gold from repeated wins in a day. */
  repeteDia: 120,
} as const;

export const CARREIRA_PROCURADO = {
  /** Runs for each level. */
  porNivel: 5,
  max: 5,
  /** By level: the time until the next police car, as a factor. */
  spawnMul: [1, 0.85, 0.72, 0.62, 0.55, 0.5],
  /** From this level on the helicopter comes to every fase with police. */
  heliDe: 3,
  /** From this level on there is police in fases that have none. */
  semDe: 3,
  fugaMeta: (level: number) => 1500 + 400 * level,
  fugaTransito: (level: number) => 1 + 0.05 * level,
} as const;

/** The level of an escape race that is driven at this wanted level. */
export function fugaLevel(procurado: number): number {
  return clamp(Math.floor(procurado) || 1, 1, CARREIRA_PROCURADO.max);
}
