/** What the server and the game say to each other about tournaments, by HTTP and in a tournament's room. */
import type { NightKey } from '@/scenery/sky/skyThemes';

export const PLAYER_COUNTS = [8, 16, 32, 64, 100, 150, 200] as const;
/** Of a race to the line. */
export const FINISH_METRES = [3000, 5000, 8000] as const;
/** A pack of cars for the winner. */
export const FIRST_PRIZES = ['cars:br', 'cars:jdm', 'cars:de', 'cars:us'] as const;
/** Besides that of the day. */
// biome-ignore format: a list of names reads better in rows
export const TOURNAMENT_SKIES = [
  'neon', 'lua', 'meteoros', 'neblina', 'estrelado', 'aurora', 'roxo', 'azul', 'cadentes', 'vermelho',
] as const satisfies readonly NightKey[];
export const TITLE_LENGTH = { min: 3, max: 40 } as const;
export const TOURNAMENT_PASSWORD_LENGTH = { min: 4, max: 24 } as const;
/** The room opens so many minutes before the start. Gems and cars are only for a real field. */
export const TOURNAMENT_RULES = { phases: 5, minutes: 50, drivers: 4, aWeek: 3, realField: 30 } as const;

export type TournamentState = 'agendado' | 'aberto' | 'andamento' | 'fim' | 'expirado' | 'cancelado';

export interface TournamentConfig {
  mode: 'survival' | 'finish';
  goal: number;
  traffic: 'pouco' | 'normal' | 'muito';
  police: 'sem' | 'normal' | 'muita';
  heli: boolean;
  /** Empty for the sky of the day. */
  sky: string;
  biome: 'com' | 'sem';
}

export interface PodiumPlace {
  place: number;
  name: string;
}

export interface Tournament {
  id: string;
  title: string;
  owner: string;
  /** How far it has come. */
  st: TournamentState;
  /** When it starts, and when its room opens, in epoch ms. */
  at: number;
  openAt: number;
  /** How many have signed up. */
  n: number;
  max: number;
  cfg: TournamentConfig;
  /** Whoever signs up needs the password. */
  pw: boolean;
  /** Everybody sees it in the list. */
  pub: boolean;
  /** The player has signed up. */
  inscrito: boolean;
  /** The player holds it. */
  dono: boolean;
  prize: { car: string; carName: string; p2: number; p3: number; p4: number; p5: number };
  podium?: PodiumPlace[];
  /** How many are left after each phase. */
  cuts: number[];
}

/** A creation form that its owner has kept. It holds neither date nor password. */
export interface TournamentPreset {
  name: string;
  title: string;
  max: number;
  pub: boolean;
  cfg: TournamentConfig;
  car: string;
}

export type RoomState = 'espera' | 'largada' | 'corrida' | 'intervalo' | 'fim';

export interface TournamentRoom {
  title: string;
  owner: string;
  cfg: TournamentConfig;
  /** Phases in all. */
  total: number;
  /** What goes on in the room. */
  st: RoomState;
  at: number;
  /** Drivers in the room, and how many an early start needs. */
  on: number;
  min: number;
  cuts: number[];
  names: string[];
  /** The receiver only watches. */
  spec: boolean;
  fase: number;
  /** The next start, in epoch ms. */
  next?: number;
  /** How many drive in this phase. */
  n: number;
  /** How many go on; 0 when the phase decides the podium. */
  passa: number;
  final: boolean;
  me?: { vivo: boolean; out?: number; place?: number };
  podium?: PodiumPlace[];
  why?: string;
  i18n?: unknown;
  list: { id: number; name: string }[];
}

export interface PhaseEnd {
  fase: number;
  total: number;
  passa: number;
  /** How many drove in it. */
  n: number;
  top: { place: number; name: string; d: number; reason: string }[];
}

/** A driver as spectators see it: id, distance, place across the road, speed in m/s, and how it is doing. */
export type TvCar = [id: number, d: number, x: number, v: number, state: string];

/** `caiu` is the client's own: the connection is being retried. */
export type TournamentEvent =
  | ({ ev: 'sala' } & TournamentRoom)
  | ({ ev: 'fase' } & PhaseEnd)
  | { ev: 'fim'; podium?: PodiumPlace[]; why?: string; i18n?: unknown }
  | { ev: 'erro' | 'aviso'; text: string; i18n?: unknown }
  | { ev: 'caiu' };

/** What a match of the relay carries when it is a tournament's phase. */
export interface TournamentMatch {
  cfg: TournamentConfig;
  fase: number;
  total: number;
  /** How many drive in it. */
  n: number;
  passa: number;
  final: boolean;
}
