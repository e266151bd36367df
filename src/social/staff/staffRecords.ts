/** What the server tells the staff's panel and Support's, and the numbers by which both of them go. */
import { keysOf } from '@/base/fields';

/** What is written down with an act of the staff, in letters. */
export const REASON_LENGTH = { least: 5, most: 140 } as const;

export const SILENCE_KINDS = ['chat', 'radio', 'voz'] as const;
export type SilenceKind = (typeof SILENCE_KINDS)[number];

export const SILENCE_TERMS = ['1h', '24h', '7d', 'perm'] as const;
export type SilenceTerm = (typeof SILENCE_TERMS)[number];

/** How long a player's first chat warning keeps them out of the chat, the second, and so on. The last one repeats. */
export const WARNING_MINUTES = [3, 30, 180, 1800, 4320, 10_080] as const;

const UNIT_MINUTES = { week: 10_080, day: 1440, hour: 60, minute: 1 } as const;
export type TermUnit = keyof typeof UNIT_MINUTES;

/** In the largest unit that counts it whole: 1800 minutes are 30 hours, and 4320 are 3 days. */
export function termOf(minutes: number): { n: number; unit: TermUnit } {
  const unit = keysOf(UNIT_MINUTES).find((each) => minutes % UNIT_MINUTES[each] === 0) ?? 'minute';
  return { n: minutes / UNIT_MINUTES[unit], unit };
}

/** Whoever can act on others: the staff, Support, and the server's own admin tool. */
export type ActorRole = 'sup' | 'mod' | 'admin' | 'ceo' | 'panel';

/** The acts of the shared log. Those that begin with "eq" are the staff's. */
export const LOGGED_ACTS = [
  ...(['eqmute', 'equnmute', 'eqname', 'eqrestore', 'eqwarn', 'equnwarn', 'eqdel'] as const),
  ...(['mute', 'unmute', 'vmute', 'vunmute', 'suggest'] as const),
  ...(['revert', 'approve', 'refuse'] as const),
] as const;

/** What only a member of Support finds in their own log. */
export const SUPPORT_NOTES = ['fbmark', 'repmark', 'accept', 'decline', 'leave', 'reports'] as const;

export type LoggedAct = (typeof LOGGED_ACTS)[number] | (typeof SUPPORT_NOTES)[number];

export interface LogDetails {
  /** The number of a warning. */
  wn?: number;
  kind?: SilenceKind;
  /** In minutes, where it is none of the usual terms. */
  dur?: SilenceTerm | number;
  /** The message that it was about. */
  x?: string;
  /** Nicknames. */
  old?: string;
  new?: string;
  /** Until when a silence was running before, and who had given it. */
  prev?: number;
  prevBy?: string;
}

export interface ModLogEntry extends LogDetails {
  act: LoggedAct;
  /** False for an attempt that was refused, with the answer in `why`. */
  ok: boolean;
  why?: string;
  tgt?: string;
  by?: string;
  role: ActorRole | '';
  at: number;
  reason?: string;
}

/** A silence that ends later than this has no end. */
const FOR_GOOD_MS = 157_680_000_000;

export const isForGood = (until: number, since = Date.now()): boolean => until - since > FOR_GOOD_MS;

export interface MuteRecord {
  until: number;
  perm?: boolean;
  by?: string;
  /** This member of the staff may lift it. */
  canUndo: boolean;
}

export interface WarnRecord {
  id: number;
  min: number;
  at: number;
  by?: string;
  role: ActorRole;
  reason?: string;
  x?: string;
}

export interface EquipeInfo {
  /** Empty for whoever has no place in the staff. */
  role: ActorRole | '';
  can?: { kinds: readonly SilenceKind[]; durs: readonly SilenceTerm[]; actsHour: number };
  left?: EquipeQuota;
  limits: { reasonMax: number };
}

/** What is left of this hour's acts, and of today's names. */
export interface EquipeQuota {
  acts: number;
  names: number;
}

export interface EquipeLook {
  found: boolean;
  name: string;
  /** Why nobody of this role may act on the account; empty when they may. */
  guard: string;
  mutes: Partial<Record<SilenceKind, MuteRecord>>;
  chatBan: boolean;
  suspended: boolean;
  nameBlocked: boolean;
  removed?: { from: string; canRestore: boolean };
  openReports: number;
  canRename: boolean;
  warns: WarnRecord[];
  canUnwarn: boolean;
  hist: ModLogEntry[];
}

export type SuporteState = 'none' | 'invited' | 'reaccept' | 'paused' | 'active';

export interface SuporteTerms {
  v: number;
  title: string;
  intro: string;
  sections: readonly { h: string; p: readonly string[] }[];
}

export const SUPPORT_LIMITS = {
  muteMin: [10, 60, 360, 1440],
  suspDays: [1, 3, 7],
  reasonMin: 5,
  reasonMax: 140,
  noteMax: 300,
  actsHour: 20,
} as const;

export interface SuporteQuota {
  acts: number;
  mutes: number;
  /** Of today. */
  sugs: number;
}

/** That a member of Support has looked at it. */
export interface SeenMark {
  by: string;
  at: number;
  note: string;
}

export interface SuporteReport {
  id: number;
  target: string;
  reason: string;
  at: number;
  text: string;
  guest: boolean;
  /** The talk around what was reported. */
  chat?: { where: string; ctx: readonly { n: string; x: string }[] };
  seen?: SeenMark;
}

export interface ReportedPlayer {
  guard: boolean;
  muteUntil: number;
  suspended: boolean;
  open: number;
  account: boolean;
}

export interface SuporteLook {
  found: boolean;
  name: string;
  guard: boolean;
  chatBan: boolean;
  muteUntil: number;
  voiceUntil: number;
  suspended: boolean;
  openReports: number;
  mineMute: boolean;
  mineVMute: boolean;
}

export interface FeedbackReport {
  id: number;
  type: string;
  name: string;
  status: string;
  at: number;
  text: string;
  repro: string;
  seen?: SeenMark;
}
