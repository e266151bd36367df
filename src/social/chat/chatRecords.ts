/** What the chat's server and the game say to each other. A channel is "global", "influ", "clan-<id>" or "dm-<…>". */
import type { ClanBadge } from '../clans/clanRecords';

/** In letters. */
export const LONGEST_LINE = 140;

/** So long a line is kept, and so long its writer waits before the next one. */
export const LINES_KEPT = { days: 7 } as const;
export const CHAT_PACE = { seconds: 3 } as const;

export interface ClanChip {
  /** The clan's tag. */
  t: string;
  /** The name of its colour. */
  c: string;
}

/** A name as the chat shows it, with all that stands around it. */
export interface ChatAuthor {
  /** The author's name. */
  n: string;
  /** The name is gold. */
  g?: boolean;
  /** The author has a golden ticket. */
  gt?: boolean;
  /** The author's staff role. */
  r?: string;
  /** The tag that the author has chosen. */
  tg?: string;
  /** The tag of the author's clan. */
  cl?: ClanChip;
  /** The author's country, by its two letters. */
  cc?: string;
}

/** Of one giveaway. It may be only for accounts of so many days, races and kilometres. */
export const DROP_MOST = { gems: 500, winners: 50, minutes: 1440, days: 365, runs: 1000, km: 1000 } as const;
export const DROP_LEAST_MINUTES = 2;

export interface ChatDrop {
  id: string;
  by: string;
  kind: 'gems' | 'item';
  amount?: number;
  itemName?: string;
  /** How many may win. */
  n: number;
  /** How many have claimed it. */
  c: number;
  exp: number;
  state: 'open' | 'over';
  /** Who may: the account's age in days, its races, and how far it has driven. */
  minDays: number;
  minRuns: number;
  minKm: number;
  mine?: boolean;
}

export type CallState = 'open' | 'go' | 'end' | 'full';

export interface ChatMessage extends ChatAuthor {
  id: string;
  /** In epoch ms. */
  at: number;
  /** The text. */
  x: string;
  /** A text, or a call to a party, a queue or a convoy, or a drop of staff. */
  k: 't' | 'p' | 'q' | 'c' | 'd';
  /** A place on a podium. */
  pd?: number;
  /** The author is an influencer. */
  inf?: boolean;
  /** The message that it answers. */
  q?: { id: string; n: string; x: string; del?: boolean };
  /** The players whom the text names. */
  mn?: { n: string; tg?: string; cl?: ClanChip }[];
  /** Staff calls everybody, or all who are here. */
  bc?: 'all' | 'here';
  /** A picture. Its data comes on request. */
  im?: { w: number; h: number; mime: string; data?: string };
  approved?: boolean;
  /** The language of the text. */
  lg?: string;
  /** A call to a party. */
  p?: { code: string; exp: number; mode: string };
  /** A call to a queue. */
  fq?: { mode: string; size: number; n: number; exp: number; done?: boolean };
  /** A call to a convoy. */
  cb?: { mode: string; n: number; max: number; st: CallState; exp: number };
  /** A giveaway of staff. */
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
  /** The conversation's channel. */
  ch: string;
  /** How many messages are unread. */
  u: number;
  at: number;
  /** The last message is the player's own. */
  me: boolean;
  /** The last message's text. */
  x: string;
  /** Where the friend is. */
  st: 'free' | 'race' | 'queue' | 'menu' | 'off';
}

export const REPORT_WHYS = ['ofensa', 'contato', 'sexual', 'golpe', 'outro'] as const;
