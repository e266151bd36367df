/** What the chat's server and the game say to each other. A channel is "global", "influ", "clan-<id>" or "dm-<…>". */
import type { ClanBadge } from '../clans/clanRecords';

/** In letters. */
export const LONGEST_LINE = 140;

export interface ClanChip {
  t: string;
  c: string;
}

/** A name as the chat shows it, with all that stands around it. */
export interface ChatAuthor {
  n: string;
  /** Gold name, golden ticket, staff role, the chosen tag, and the clan's. */
  g?: boolean;
  gt?: boolean;
  r?: string;
  tg?: string;
  cl?: ClanChip;
  cc?: string;
}

/** Of one giveaway. It may be only for accounts of so many days and runs. */
export const DROP_MOST = { gems: 500, winners: 50, minutes: 1440, days: 365, runs: 1000 } as const;
export const DROP_LEAST_MINUTES = 2;

export interface ChatDrop {
  id: string;
  by: string;
  kind: 'gems' | 'item';
  amount?: number;
  itemName?: string;
  /** How many may win, and how many have. */
  n: number;
  c: number;
  exp: number;
  state: 'open' | 'over';
  /** Who may: the account's age in days, and its races. */
  minDays: number;
  minRuns: number;
  mine?: boolean;
}

export type CallState = 'open' | 'go' | 'end' | 'full';

export interface ChatMessage extends ChatAuthor {
  id: string;
  /** In epoch ms. */
  at: number;
  x: string;
  /** A text, or a call to a party, a queue or a convoy, or a drop of staff. */
  k: 't' | 'p' | 'q' | 'c' | 'd';
  /** A place on a podium. */
  pd?: number;
  inf?: boolean;
  /** The message that it answers. */
  q?: { id: string; n: string; x: string; del?: boolean };
  /** Whom it names, and whether staff has called everybody. */
  mn?: { n: string; tg?: string; cl?: ClanChip }[];
  bc?: 'all' | 'here';
  /** A picture. Its data comes on request. */
  im?: { w: number; h: number; mime: string; data?: string };
  approved?: boolean;
  /** The language of the text. */
  lg?: string;
  p?: { code: string; exp: number; mode: string };
  fq?: { mode: string; size: number; n: number; exp: number; done?: boolean };
  cb?: { mode: string; n: number; max: number; st: CallState; exp: number };
  d?: ChatDrop;
}

/** The player's own standing in one channel. */
export interface ChatSelf extends ChatAuthor {
  /** Whether they may write, and why not. */
  post: boolean;
  why?: string;
  /** Silenced until then. */
  mute?: number;
  /** May moderate here. */
  md?: boolean;
}

export interface ChatSettings {
  tags: string[];
  tag: string;
  clanTag: boolean;
  clan: ClanBadge | null;
  blocks: string[];
  /** Conversations with something new in them. */
  dm: number;
  invites: number;
}

/** A conversation with a friend, in the list of them. */
export interface DmEntry {
  name: string;
  ch: string;
  /** Unread messages. */
  u: number;
  at: number;
  /** The last message, and whether it is the player's own. */
  me: boolean;
  x: string;
  st: 'free' | 'race' | 'queue' | 'menu' | 'off';
}

export const REPORT_WHYS = ['ofensa', 'contato', 'sexual', 'golpe', 'outro'] as const;
