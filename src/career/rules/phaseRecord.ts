/** A fase of the career and everything in it. Both the game and the server read these records. */
import type { RunModKey } from '@/player/carPower';

/** What a fase is about, for its name on screen. What has to be done stands in its objectives. */
// biome-ignore format: one list of words
export type MissionType =
  | 'racha' | 'grid' | 'relogio' | 'tavexo' | 'nitro' | 'limpa' | 'alcance' | 'fuga' | 'chefe' | 'cacada';

export type RivalProfile = 'novato' | 'medio' | 'bom' | 'chefe';
export type CareerBiome = 'velmir' | 'marginal' | 'orla' | 'monumental' | 'serra' | 'neve';
/** `perseguicao` is a pursuit from the start: the finish is the escape point. */
export type CareerPolice = 'sem' | 'normal' | 'muita' | 'perseguicao';

export type PartType = 'turbina' | 'cilindro';
export type PartSlot = 'motor' | 'nitro';
/** Fractions by which the player's car changes: 0.03 is 3 % more. */
export type PartEffects = Partial<Record<RunModKey, number>>;

/** `tempo` and both kinds of nitro are in seconds. */
export type CarreiraObjetivo =
  | { readonly k: 'chegar' }
  | { readonly k: 'pos' | 'tempo' | 'nitroMax'; readonly max: number }
  | { readonly k: 'raspoes' | 'nitro' | 'fugas'; readonly min: number };

export interface CarreiraRival {
  readonly nome: string;
  /** The model of the car. */
  readonly carro: string;
  readonly perfil: RivalProfile;
  /** How far ahead of the player it starts, in metres; negative is behind. */
  readonly largada: number;
  /** Its finish time as a fraction of the fase driven at cruising speed. */
  readonly alvo?: number;
}

export interface FaseTrack {
  /** The highway on which the run starts, and another one that dresses it. */
  readonly rodovia: 0 | 1 | 2 | 3;
  readonly visual?: 0 | 1 | 2 | 3;
  readonly bioma?: CareerBiome;
  /** A mountain pass, with endless nitro for everybody. */
  readonly touge?: true;
  readonly chuva?: true;
  /** The share of trucks in the traffic, as a factor. */
  readonly caminhoes?: number;
  /** A stretch of fog or glitch, in metres of the run. */
  readonly camada?: { readonly id: 'terror' | 'glitch'; readonly de: number; readonly ate: number };
}

export interface CarreiraFase {
  /** "c1-01", or "fuga" for the escape race of a wanted driver. */
  readonly id: string;
  /** The chapter; 0 for the escape race. */
  readonly cap: number;
  /** The place in its chapter, from 1; 0 for the escape race. */
  readonly n: number;
  readonly tipo: MissionType;
  readonly nome: string;
  /** The story. The numbers in it are the fase's own, as `faseText` fills them in. */
  readonly texto: string;
  readonly seed: number;
  readonly pista: FaseTrack;
  /** The length of the run in metres. */
  readonly meta: number;
  /** The density of the traffic, as a factor. */
  readonly transito: number;
  /** `duracao` is a factor on how long a pursuit lasts. */
  readonly policia: { readonly modo: CareerPolice; readonly heli?: true; readonly duracao?: number };
  readonly rivais: readonly CarreiraRival[];
  /** All of these make a win; the lists of `estrelas` the second and the third estrela. */
  readonly vitoria: readonly CarreiraObjetivo[];
  readonly estrelas: readonly [readonly CarreiraObjetivo[], readonly CarreiraObjetivo[]];
  readonly premio: { readonly peca?: PartType };
  readonly req: { readonly nivelCarro?: number };
  /** What marks it on the map. */
  readonly marco: '' | 'rival' | 'policia' | 'chefe';
  readonly gen: number;
  /** Career parts work and wear in it. */
  readonly pecas: boolean;
  /** The wanted level, of the escape race alone. */
  readonly procurado?: number;
  /** Of a fase that is being driven: the car's level, and how hard the rivals are for this player. */
  readonly carro?: number;
  readonly adapt?: number;
}

export interface CarreiraCapitulo {
  readonly id: number;
  readonly bloco: number;
  readonly nome: string;
  readonly texto: string;
  readonly cor: string;
  readonly biomas: readonly string[];
  readonly fases: number;
}

/** How a run went. */
export interface CarreiraResultado {
  fim: 'chegou' | 'bateu' | 'preso' | 'desistiu';
  /** How far it came, in metres. */
  d: number;
  /** How long it took, in seconds. */
  t: number;
  raspoes: number;
  nitro: number;
  fugas: number;
  /** Each rival's time at the line, in the fase's order. */
  rivais?: number[];
}

export interface CarreiraVeredito {
  estrelas: 0 | 1 | 2 | 3;
  venceu: boolean;
  pos: number;
}

const FASE_DEFAULTS = {
  gen: 1,
  transito: 1,
  policia: { modo: 'normal' },
  rivais: [],
  estrelas: [[], []],
  premio: {},
  req: {},
  marco: '',
  pecas: true,
} as const satisfies Partial<CarreiraFase>;

type Defaulted = keyof typeof FASE_DEFAULTS;

/** What a fase tells of itself; the rest is as in most fases. */
export type FaseFields = Omit<CarreiraFase, Defaulted> & Partial<Pick<CarreiraFase, Defaulted>>;

export function makeFase(fields: FaseFields): CarreiraFase {
  return Object.freeze({ ...FASE_DEFAULTS, ...fields });
}

export function makeRival(
  nome: string,
  carro: string,
  perfil: RivalProfile,
  largada = 0,
  alvo?: number,
): CarreiraRival {
  return Object.freeze({ nome, carro, perfil, largada, ...(alvo !== undefined && { alvo }) });
}

/** The crew of the first grids: name, car, and how far ahead of the player each one starts. */
const GRID_CREW = [
  ['Faísca', 'falke8', 6],
  ['Barbatana', 'tubarao', 6],
  ['Areia Fina', 'duna', -6],
  ['Cometa', 'astro', -6],
] as const;

type OfFour<T> = readonly [T, T, T, T];

export function gridRivais(perfis: OfFour<RivalProfile>, alvos?: OfFour<number>): CarreiraRival[] {
  return GRID_CREW.map(([nome, carro, largada], i) => makeRival(nome, carro, perfis[i], largada, alvos?.[i]));
}
