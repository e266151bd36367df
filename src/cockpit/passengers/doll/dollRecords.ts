/** What a doll in a car is told each frame, what it may ask for, and how a pose is written down. */
import type { Vector3, Vector3Like } from 'three';

export type DollSound =
  | 'boing'
  | 'slap'
  | 'whistleUp'
  | 'whistleDown'
  | 'hornDuck'
  | 'hornClown'
  | 'pop'
  | 'snore'
  | 'alarm'
  | 'hiss'
  | 'thud';

export type BubbleKind =
  | 'star'
  | 'dizzy'
  | 'sweat'
  | 'heart'
  | 'zzz'
  | 'note'
  | 'wind'
  | 'crumb'
  | 'boom'
  | 'bang'
  | 'sparkle'
  | 'anger'
  | 'flag'
  | 'camera'
  | 'confetti'
  | 'drop';

export interface PassengerHost {
  play(sound: DollSound): void;
  /** `count` bubbles at a point of the world. */
  fx(kind: BubbleKind, at: Vector3, count: number): void;
  /** The front passenger did something that the driver might look at. */
  glance(): void;
}

/** The car's doings, as a doll feels and sees them. */
export interface PassengerSignals {
  scraping?: boolean;
  crashed?: boolean;
  boosting?: boolean;
  policeNear?: boolean;
  blitzNear?: boolean;
  truckAhead?: boolean;
  /** In the one frame in which the race finished. */
  finished?: boolean;
  /** The car has stood or crawled for a while. */
  idleRoad?: boolean;
  /** 0 to 1. */
  speedK: number;
  /** The smoothed pull, −1 to 1. */
  latG?: number;
  longG?: number;
  camPos?: Vector3Like | null;
  lookAt?: Vector3Like | null;
}
