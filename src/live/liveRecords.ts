/** What the server says about the live nights, after it was read at the door. */

export type LiveModId =
  | 'gem_tavexo'
  | 'gold_x2'
  | 'gift_rain'
  | 'neon_night'
  | 'police_vacation'
  | 'police_turbo'
  | 'confetti_pass'
  | 'toy_traffic'
  | 'champion'
  | 'gold_x3'
  | 'neon_rain'
  | 'lava_road'
  | 'rainbow'
  | 'glitch'
  | 'toy_nitro'
  | 'police_parade'
  | 'fireworks_storm'
  | 'snack_rain';

/** Of a modifier that pays: what a unit is worth, how many count, how many this player has. */
export interface LiveEconomy {
  cur: 'gold' | 'gems';
  unit: number;
  every: number;
  cap: number;
  got: number;
  out: boolean;
  /** 2 to 5; missing where gold is not multiplied. */
  mult?: number;
}

/** One modifier, in force or announced. Times are the server's, in ms. */
export interface LiveMod extends Partial<LiveEconomy> {
  id: string;
  mod: LiveModId;
  name: string;
  desc: string;
  kind: 'econ' | 'visual';
  scope: 'global' | 'room';
  start: number;
  until: number;
  /** The show that it belongs to, with its title and theme. */
  ev?: string;
  evt?: string;
  evc?: string;
  /** The player whose room event it is, and their colour. */
  host?: string;
  hue?: number;
}

export interface LiveShow {
  id: string;
  title: string;
  theme: string;
  start: number;
  until: number;
  mods: LiveModId[];
  mult?: number;
  weekly: boolean;
}

/** A show that has ended, with the gold that it brought this player. */
export interface LiveDone {
  id: string;
  title: string;
  theme: string;
  until: number;
  gold: number;
}

/** What this player may do to the room that they are in. */
export interface LiveCan {
  fx: string[];
  mods: LiveModId[];
  zoeira: boolean;
  brand: boolean;
}

/** What staff and hosts can fire for the whole room. */
export type RoomEffect = 'confetti' | 'fireworks' | 'horn' | 'hearts' | 'emote';

/** The relay's news of a room. The three lists hold the ids of the players who wear a crown or a ring in it. */
export interface LiveRoomState {
  now: number;
  mods: LiveMod[];
  ceo: number[];
  adm: number[];
  inf: number[];
  /** Only for whoever may do something. */
  can?: LiveCan;
}

export interface LiveEffect {
  fx: RoomEffect;
  /** Who fired it. */
  n: string;
  /** Of an emote: its place in `LIVE_REACTIONS`. */
  e?: number;
}

/** An item appears on the room's road, dropped by the player `by`. */
export interface LiveDrop {
  /** The item's number in the room. */
  i: number;
  k: 'gem' | 'hammer';
  /** Where it lies on the road, in metres. */
  d: number;
  /** Where it lies across the road, in metres to the right of the middle. */
  x: number;
  by: number;
}

/** The player `pid` has taken an item and got `n` gems; or gets none, because they have as many as they can (`cap`). */
export interface LivePick {
  /** The item's number in the room. */
  i: number;
  pid: number;
  cap?: 1;
  /** How many gems it brought. */
  n?: number;
}

/** The joke hammer has struck somebody. */
export interface LiveHammer {
  /** The id of the player who was struck. */
  pid: number;
  /** The name of the player who was struck. */
  n: string;
  by: string;
  /** The player has got the hammer's tag. */
  tag?: 1;
}

export type LiveItemNews = ({ t: 'lvdrop' } & LiveDrop) | ({ t: 'lvpick' } & LivePick) | ({ t: 'lvham' } & LiveHammer);
