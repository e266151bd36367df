/** What the panels call roles, silences, terms and acts. The team's panels are in Portuguese alone. */
import { DAY_MONTH, fmtTimeOfDay } from '@/shell/text/formats';
import {
  type LOGGED_ACTS,
  type ModLogEntry,
  type MuteRecord,
  type SilenceKind,
  type SilenceTerm,
  type TermUnit,
  termOf,
  WARNING_MINUTES,
} from './staffRecords';

/**
 * Open to any key, so that wordFor can be asked about words this code doesn't know.
 */
type Words = Readonly<Record<string, string>>;

/** A word that a newer server sends stands for itself. */
export const wordFor = (words: Words, key: string): string => (Object.hasOwn(words, key) ? words[key] : key);

export const ROLE_WORDS: Words = {
  mod: 'Moderador',
  admin: 'Administrador',
  ceo: 'CEO',
  sup: 'Suporte',
  panel: 'Painel',
};

/**
 * Whole phrases are stored, not a name plus an ending, because the Portuguese word changes with
 * gender: "Chat silenciado" but "Voz silenciada".
 */
interface KindWords {
  name: string;
  silenced: string;
  free: string;
  /** After a verb. */
  there: string;
}

/**
 * Typed by SilenceKind, so a new kind will not compile until it has its words here.
 */
export const KIND_WORDS: Readonly<Record<SilenceKind, KindWords>> = {
  chat: { name: 'Chat', silenced: 'Chat silenciado', free: 'Chat livre', there: 'no chat' },
  radio: { name: 'Rádio', silenced: 'Rádio silenciado', free: 'Rádio livre', there: 'no rádio' },
  voz: { name: 'Voz', silenced: 'Voz silenciada', free: 'Voz livre', there: 'na voz' },
};

export const TERM_WORDS: Readonly<Record<SilenceTerm, string>> = {
  '1h': '1 hora',
  '24h': '24 horas',
  '7d': '7 dias',
  perm: 'Sem prazo',
};

const UNIT_WORDS: Readonly<Record<TermUnit, readonly [one: string, more: string]>> = {
  week: ['semana', 'semanas'],
  day: ['dia', 'dias'],
  hour: ['h', 'h'],
  minute: ['min', 'min'],
};

/** "30 h", "1 semana" */
export function stepText(minutes: number): string {
  // Units are tried from the widest down, and the first that divides evenly wins: 90 minutes are
  // no whole number of hours and stay "90 min". Zero divides by all of them and would read "0
  // semanas".
  const { n, unit } = termOf(minutes);
  return `${n} ${UNIT_WORDS[unit][n === 1 ? 0 : 1]}`;
}

/**
 * map also passes an index, which stepText ignores; giving stepText a second parameter would
 * change these words.
 */
const WARNING_WORDS = WARNING_MINUTES.map(stepText);

/** "3 min, 30 min, 3 h, 30 h, 3 dias e depois 1 semana" */
export const WARNING_LADDER = `${WARNING_WORDS.slice(0, -1).join(', ')} e depois ${WARNING_WORDS.at(-1)}`;

/** What a player's next warning costs them. */
export const nextWarningText = (given: number): string => WARNING_WORDS[Math.min(given, WARNING_WORDS.length - 1)];

/**
 * Holds the acts of the shared log. One of Support's own notes, such as "fbmark", has no entry and
 * would come out of actWord as its key.
 */
const ACT_WORDS: Readonly<Record<(typeof LOGGED_ACTS)[number], string>> = {
  eqmute: 'Silenciou',
  equnmute: 'Tirou o silêncio',
  eqname: 'Removeu o nome',
  eqrestore: 'Devolveu o nome',
  mute: 'Silenciou no chat (Suporte)',
  unmute: 'Desfez silêncio (Suporte)',
  vmute: 'Silenciou na voz (Suporte)',
  vunmute: 'Desfez silêncio de voz (Suporte)',
  suggest: 'Sugeriu suspensão',
  revert: 'Desfez silêncio do Suporte',
  approve: 'Aprovou suspensão',
  refuse: 'Recusou sugestão',
  eqwarn: 'Advertiu no chat',
  equnwarn: 'Retirou advertência',
  eqdel: 'Apagou mensagem do chat',
};

export const actWord = ({ act }: ModLogEntry): string => wordFor(ACT_WORDS, act);

/**
 * Both a missing time and 0 give an empty text, which callers can filter out, instead of a date in
 * 1970.
 */
export const timeText = (at: number | undefined): string => (at ? fmtTimeOfDay(at, DAY_MONTH) : '');

export const reportsText = (count: number): string =>
  count === 1 ? '1 denúncia aberta' : `${count} denúncias abertas`;

/**
 * The `perm` flag decides here, so the date of an endless silence is never printed.
 */
export const endText = ({ perm, until }: Pick<MuteRecord, 'perm' | 'until'>): string =>
  perm ? 'sem prazo' : `até ${timeText(until)}`;
