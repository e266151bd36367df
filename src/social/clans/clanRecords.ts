/** What the server and the game say to each other about clans. */
import type { ClanColor } from '@/account/tags/tagStyles';

export const CLAN_ICONS = [
  'bolt',
  'crown',
  'skull',
  'flame',
  'star',
  'wing',
  'moon',
  'wheel',
  'shield',
  'wolf',
] as const;

/** What a clan may be called, with the letters that the forms take. The tag is in capitals. */
export const CLAN_NAME = { min: 3, max: 20 } as const;
export const CLAN_NAME_RULE = new RegExp(`^[\\p{Script=Latin}\\d _.'&-]{${CLAN_NAME.min},${CLAN_NAME.max}}$`, 'u');
export const CLAN_TAG = { min: 2, max: 4 } as const;
export const CLAN_TAG_RULE = new RegExp(`^[A-Z0-9]{${CLAN_TAG.min},${CLAN_TAG.max}}$`);
/** So long somebody can accept one. */
export const CLAN_INVITATION = { days: 3 } as const;
export const LONGEST_CLAN_DESC = 120;

export type ClanIcon = (typeof CLAN_ICONS)[number];
/** Whoever likes may enter, must ask first, or has to be invited. */
export type ClanEntry = 'open' | 'request' | 'invite';
export type ClanRole = 'lider' | 'sub' | 'membro';

/** How a clan is shown in a row. */
export interface ClanBadge {
  id: number;
  name: string;
  tag: string;
  color: ClanColor;
  icon: ClanIcon;
}

export interface ClanMember {
  /** The member's name. */
  n: string;
  /** The member's role. */
  r: ClanRole;
  /** Points of this week. */
  pts: number;
}

export interface ClanRecord extends ClanBadge {
  desc: string;
  join: ClanEntry;
  /** How many members it has. */
  n: number;
  max: number;
  /** Points and metres of this week. */
  week: number;
  weekM: number;
  members: ClanMember[];
  /** Names that wait for an answer; only the leader and sub-leaders get them. */
  requests?: string[];
  invited?: string[];
  myRole?: ClanRole;
}

export interface ClanInvite extends ClanBadge {
  by: string;
  /** How many members it has. */
  n: number;
}

export interface ClanListEntry extends ClanBadge {
  /** How many members it has. */
  n: number;
  join: ClanEntry;
  pos: number;
  pts: number;
}

/** The player's own standing with clans. */
export interface ClanState {
  clan: ClanRecord | null;
  invites: ClanInvite[];
  /** The clans that the player has asked to join. */
  requests: number[];
  max: number;
  /** What founding one costs, and what the player has, in gold. */
  cost: number;
  gold: number;
  colors: ClanColor[];
  icons: ClanIcon[];
  msg?: string;
}
