/** What the server and the game say to each other about the weekly meet, by HTTP and in a meet's room. */
import type { CarLook } from '@/cars/look/carLook';
import type { CircuitDef } from '@/track/circuits';

/** Where it is held, in turn, and what is driven there. The arena has two trials. */
export const MEET_PLACES = { postinho: ['postinho'], arena: ['drag', 'drift'], kartodromo: ['kart'] } as const;

export type MeetPlace = keyof typeof MEET_PLACES;
export type MeetTrial = (typeof MEET_PLACES)[MeetPlace][number];

export interface MeetBoard {
  top: { pos: number; name: string; nova?: boolean; t: number }[];
  /** How many have a time. */
  total: number;
  me?: { pos: number; t: number };
  /** Only at the arena, in points. */
  drift?: { top: { pos: number; name: string; p: number }[]; total: number; me?: { pos: number; p: number } };
}

export interface MeetRules {
  sala: number;
  /** Seconds to confirm a call, and minutes to come back after a lost connection. */
  pronto: number;
  volta: number;
  premios: number[];
  /** Who may win: players with a time, days of the account, and races. */
  minimo: number;
  dias: number;
  corridas: number;
}

/** Those of a usual night. The server sends them, and the game knows them for a card without. */
export const MEET_RULES = {
  sala: 30,
  pronto: 15,
  volta: 3,
  premios: [500, 350, 200],
  minimo: 10,
  dias: 3,
  corridas: 20,
} satisfies MeetRules;

/** The answer of `/api/quinta`. `next` is there whenever `open` is not. */
export interface MeetCard {
  now: number;
  open?: { local: MeetPlace; nome: string; end: number; board: MeetBoard };
  next?: { start: number; local: MeetPlace };
  last?: { podium: { place: number; name: string }[]; pay: 'pendente' | 'pago' };
  rot: { planned: MeetPlace; nome: string; ok: boolean; start: number }[];
  /** In how many meets the player took part. */
  selo: number;
  elig: boolean;
  regras: MeetRules;
}

export type MeetRoomState = 'livre' | 'chamada' | 'largada' | 'corrida' | 'resultado' | 'fim';

export interface MeetRoom {
  sala: number;
  local: MeetPlace;
  nome: string;
  seed: number;
  /** What goes on in the room. */
  st: MeetRoomState;
  end: number;
  /** How many are in the room. */
  n: number;
  max: number;
  provas: { id: MeetTrial; goal: number }[];
  /** The trial for which the receiver waits, and their place in its queue; empty and 0 when in none. */
  prova: MeetTrial | '';
  pos: number;
  /** Who waits: of a room with one trial, and of one with several. */
  fila?: string[];
  filas?: Partial<Record<MeetTrial, string[]>>;
  heat: { name: string; time?: number; pts?: number; laps?: number }[];
  hprova?: MeetTrial;
  call?: { me: boolean; ok: boolean; names: string[] };
  board: MeetBoard;
  me: { id: number; best: number; rank: number; dbest: number; drank: number; racing: boolean; elig: boolean };
}

/** A car in the pit; `pista` is out on the track. */
export interface PitEntry {
  id: number;
  name: string;
  look: CarLook;
  slot: number;
  st: 'pit' | 'pista';
}

export interface MeetResult {
  ok: boolean;
  prova: MeetTrial;
  time?: number;
  pts?: number;
  voltas?: number;
  /** The player's best of the night, and its place. */
  rec?: boolean;
  pos?: number;
  why?: string;
}

/** `caiu` is the client's own: the connection is being retried. */
export type MeetEvent =
  | ({ ev: 'sala' } & MeetRoom)
  | { ev: 'pit'; list: PitEntry[] }
  | { ev: 'chamada'; until: number; prova: MeetTrial; nome: string }
  | ({ ev: 'res' } & MeetResult)
  | { ev: 'volta'; k: number; ok: boolean; time: number; best: number }
  | { ev: 'aviso'; text: string; i18n?: unknown }
  | { ev: 'caiu' | 'saiu' }
  /** A full room names the next one to try. */
  | { ev: 'erro'; text: string; i18n?: unknown; cheia?: boolean; next?: number };

/** What a match of the relay carries when it is a heat of the meet. */
export interface MeetMatch {
  prova: MeetTrial;
  kind: 'voltas' | 'drift' | 'tempo';
  goal: number;
  /** Of a lap race, in metres. */
  lap?: number;
  laps?: number;
  /** Of a drift heat, in ms. */
  dur?: number;
  drift?: boolean;
  /** The cars drive through each other. */
  noCol?: boolean;
  circuit?: CircuitDef['id'];
}
