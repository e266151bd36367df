/**
 * What the people in one car do to one another, as it travels between them, and how often. The game and the relay
 * judge by the same rules.
 */
import { asRecord, isOneOf } from '@/base/fields';
import { EMOTES, READY_DANCES, VOICE_PROPS, type VoicePropId } from './emotes';

export const PASSENGER_ACTS = ['emo', 'dan', 'gad', 'voz', 'fr', 'tap', 'ej'] as const;
export type PassengerAct = (typeof PASSENGER_ACTS)[number];

export interface PassengerAction {
  /** What is done. */
  a: PassengerAct;
  /** The sender's id. */
  f: number;
  /** An emote, a dance, a gadget or a voice prop; of a phrase, its number. */
  k?: string | number;
  /** Whom it is done to. */
  to?: number;
}

/** The driver's alone; by its place here. */
export const PASSENGER_PHRASES = [
  'Aqui é democracia, quem manda sou eu.',
  'Cinto afivelado que hoje tem pressa.',
  'Segura que o piloto é profissional.',
  'Ninguém mexe no rádio, hein!',
  'Se passar mal, vai limpar.',
  'Relaxa, eu sei onde fica o freio.',
  'Olha a polícia ali... finge que é normal.',
  'Mão pra dentro do carro, por favor.',
  'Quem paga a gasolina escolhe a música.',
  'Próxima parada: pastel.',
  'Tá com medo? Fecha o olho.',
  'Silêncio que eu tô concentrado.',
] as const;

/** Milliseconds until the same may be done again. The two gadgets rest apart. */
export const ACTION_COOLDOWNS = {
  emo: 1500,
  dan: 3000,
  tap: 2000,
  buzina: 1200,
  ar: 8000,
  voz: 1500,
  fr: 3000,
  ej: 20_000,
} as const;

/** So long somebody who was ejected cannot get in again. */
export const EJECTION_BAN = { minutes: 1 } as const;

export type ActionKey = keyof typeof ACTION_COOLDOWNS;

export const NO_PROP = 'none';
export type VoiceChoice = VoicePropId | typeof NO_PROP;

const GADGETS = ['buzina', 'ar'] as const;
const VOICE_CHOICES: readonly VoiceChoice[] = [NO_PROP, ...VOICE_PROPS.map(({ id }) => id)];

/** What an action may carry. Phrases go by number, and a slap or an ejection carries nothing. */
const KEYS: Readonly<Record<PassengerAct, readonly (string | number)[] | null>> = {
  emo: EMOTES.map(({ id }) => id),
  dan: READY_DANCES.map(({ id }) => id),
  gad: GADGETS,
  voz: VOICE_CHOICES,
  fr: PASSENGER_PHRASES.map((_, index) => index),
  tap: null,
  ej: null,
};

const isId = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) > 0;

/** Null for what no honest game sends. */
export function parsePassengerAction(raw: unknown): PassengerAction | null {
  const { a, f, k, to } = asRecord(raw);
  if (!isOneOf(a, PASSENGER_ACTS) || !isId(f) || (to !== undefined && !isId(to))) return null;
  const keys = KEYS[a];
  if (!keys) return to === undefined ? null : { a, f, to };
  return isOneOf(k, keys) ? { a, f, k } : null;
}

/** What rests after the action. */
export function restKeyOf(a: PassengerAct, k?: string | number): ActionKey {
  return a === 'gad' ? (k === 'ar' ? 'ar' : 'buzina') : a;
}

export function voicePropOrNone(id: unknown): VoiceChoice {
  return isOneOf(id, VOICE_CHOICES) ? id : NO_PROP;
}

/** Milliseconds until the prop wears off by itself; undefined for one that stays. */
export function voicePropMs(id: unknown): number | undefined {
  const prop = VOICE_PROPS.find((each) => each.id === id);
  return prop && 'ms' in prop ? prop.ms : undefined;
}
