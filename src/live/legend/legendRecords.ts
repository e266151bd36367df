/** The haunted pieces of a road, and what the things that stand on them are told each frame. Distances are the run's, in metres. */
import type { Object3D } from 'three';

export type LendaKind = 'terror' | 'glitch';

export interface TerrorStretch {
  start: number;
  end: number;
}

export interface GlitchZone {
  /** In a solo run the number of its 10 km block. */
  k: number;
  /** Where the warnings begin. */
  signs: number;
  start: number;
  end: number;
  /** A ghost car offers a duel here, and is bound to crash in it. */
  ghost: boolean;
  crash: boolean;
}

export interface PropFrame {
  /** How far the player is. */
  d: number;
  dt: number;
  time: number;
  calm: boolean;
  px: number;
}

export interface LendaProp {
  readonly group: Object3D;
  update(frame: PropFrame): void;
  dispose(): void;
}

/** The road of a zone, with the gems that lie on it. */
export interface GlitchZoneProp extends LendaProp {
  /** Takes what the car touches at `d`, and answers how many gems that were. */
  collect(px: number, d: number): number;
}

export interface LendaFrame {
  /** How far the player is. */
  d: number;
  /** The race's time in seconds. */
  t: number;
  /** The length of this step in seconds. */
  dt: number;
  /** The game's clock in seconds. */
  time: number;
  /** Where the player is across the road. */
  px: number;
  running: boolean;
  /** How far the player is inside a tunnel, 0 to 1. */
  tunnel: number;
}

/** What a free-roam room tells of its glitch zones. `k` names a zone, and `by` is whoever came upon it. */
export type GlitchNews =
  | { a: 'on'; k: string; signs: number; start: number; end: number; by: string }
  /** The first one is out, with the gems that it brought them. */
  | { a: 'win'; k: string; name: string; gems: number; me: boolean; tag: boolean }
  | { a: 'off'; k: string };
