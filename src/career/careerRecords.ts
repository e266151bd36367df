/** What the server keeps of a player's career, and its word on an attempt. */
import type { CareerPolice, PartEffects, PartSlot, PartType } from './rules/phaseRecord';

/** A part as a run finds or leaves it. */
export interface WornPart {
  /** What kind of part it is. */
  t: PartType;
  nome: string;
  /** For how many runs it still works. */
  left: number;
  /** For how many runs a new one works. */
  max: number;
}

export interface CarreiraPosse extends WornPart {
  id: string;
  slot: PartSlot;
  /** Whether it still works. */
  st: 'boa' | 'gasta';
}

export interface CarreiraOferta {
  /** What kind of part it is. */
  t: PartType;
  nome: string;
  slot: PartSlot;
  usos: number;
  preco: number;
  efeito: PartEffects;
}

export interface CarreiraEstado {
  /** The version of this record. */
  v: number;
  /** The estrelas of every fase that was won, by its id. */
  fases: Record<string, { e: number }>;
  /** The fase to which the road and the menu card point. */
  atual: string;
  pecas: CarreiraPosse[];
  /** The part in each slot, by its id. */
  eq: Partial<Record<PartSlot, string>>;
  /** The wanted level, the runs towards the next one, and every how many it rises. */
  procurado: { lv: number; n: number; por: number };
  catalogo: CarreiraOferta[];
  /** Gold for wins that were repeated today, and the most of it in a day. */
  repeteHoje: number;
  repeteDia: number;
  tent: string | null;
}

/** The answer to "preparar". */
export interface PreparedAttempt {
  tentativa: string;
  /** The level of the car, and how hard the rivals are. */
  nivel: number;
  adapt: number;
  fx: PartEffects;
  policia: { modo: CareerPolice; spawnMul: number; heli: boolean };
  procurado: number;
  pecas: WornPart[];
}

/** What gold was paid for. */
export type GoldReason = 'vitoria' | 'estrela2' | 'estrela3' | 'capitulo' | 'repete';

/** The answer to "terminar". */
export interface CarreiraApuracao {
  venceu: boolean;
  estrelas: number;
  pos: number;
  /** The numbers were not possible, or the run was never started. */
  recusada?: boolean;
  semLargada?: boolean;
  partes: [GoldReason, number][];
  peca?: { t: PartType; nome: string };
  /** An escape race was won; `procurado` is then the new wanted level. */
  fugiu?: boolean;
  procurado?: number;
  gastas: WornPart[];
  proxima: string;
}
