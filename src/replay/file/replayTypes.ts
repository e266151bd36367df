/** What a replay file holds, as the recorder hands it over and the player reads it. */
import type { TrackColumns } from './replayTracks';

export const REPLAY_MODES = ['ranked', 'survival', 'finish', 'racha'] as const;
export type ReplayMode = (typeof REPLAY_MODES)[number];
export type ReplayFault = 'invalid' | 'newer' | 'older' | 'world' | 'nozip';

export const REPLAY_FORMAT = 1;
/**
 * The generation of road and traffic. Raise it with every change after which a seed gives another road or other cars:
 * the replays of before would show races that never took place.
 */
export const REPLAY_WORLD = 1;

export interface ReplayPlayerEntry {
  id: number;
  name: string;
  /** As it came: it is a stranger's, and must be sanitised before it is worn. */
  look: unknown;
  slot: number;
  vip?: true;
  owned?: string[];
}

export interface ReplayHeader {
  fmt: number;
  world: number;
  game: string;
  /** When the race began, in milliseconds since 1970. */
  at: number;
  mode: ReplayMode;
  /** A classic survival match. */
  cl?: 1;
  seed: number;
  biomes: boolean;
  /** 1: the traffic had slow trucks. */
  tk: 0 | 1;
  /** The level of the road's biomes. */
  bm: number;
  /** 1: the traffic followed the fast schedule of ranked duels. */
  rf: 0 | 1;
  /** 1: the road had speed cameras. */
  rr: 0 | 1;
  /** In metres. */
  goal: number;
  /** World distance minus race distance. */
  wdo: number;
  /** The recording player's id. */
  me: number;
  players: ReplayPlayerEntry[];
  /** Seconds. */
  dur: number;
  /** Place 0: the player left before it was certain. */
  result: { place: number; of: number; won: boolean };
}

export interface ReplayData {
  header: ReplayHeader;
  me: TrackColumns;
  remotes: { id: number; track: TrackColumns }[];
  events: TrackColumns;
}
