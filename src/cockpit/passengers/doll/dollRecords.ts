/** What a doll in a car is told each frame, what it may ask for, and how a pose is written down. */
import type { Vector3, Vector3Like } from 'three';
import type { ScriptName } from './poses/motionScripts';
import type { ChannelName } from './poses/poseChannels';
import type { BrowShape, EyeShape, HandShape, MouthShape } from './poses/poseShapes';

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

export type HandProp = 'phone' | 'pastel' | 'mic' | 'drum';
type Place = readonly [x: number, y: number, z: number];

/** Where the arms go; from the chest, x mirrored for whoever sits on the left. */
export interface PoseReach {
  /** Where the left hand goes. */
  readonly L?: Place;
  /** Where the right hand goes. */
  readonly R?: Place;
  /** Where the left elbow points. */
  readonly pL?: Place;
  /** Where the right elbow points. */
  readonly pR?: Place;
}

/** Bubbles, a sound or both. */
export interface PoseFx {
  /** Seconds since the pose began; its counter-move does not count. */
  readonly t: number;
  readonly kind?: BubbleKind;
  /** The head, unless it says otherwise. */
  readonly at?: 'head' | 'top' | 'mouth' | 'hand';
  /** How many bubbles. */
  readonly n?: number;
  /** The effect comes again after so many seconds. */
  readonly every?: number;
  /** From so many seconds on the effect starts no more. */
  readonly until?: number;
  readonly snd?: DollSound;
}

export interface DollPose {
  /** Seconds that it lasts once it goes, and of the counter-move before. */
  readonly hold: number;
  readonly antic?: number;
  /** How strongly the body shakes. */
  readonly shake?: number;
  readonly eyes?: EyeShape;
  readonly brows?: BrowShape;
  readonly mouth?: MouthShape;
  readonly handL?: HandShape;
  readonly handR?: HandShape;
  /** Channels that have values of their own, whatever the shapes say. */
  readonly n?: Readonly<Partial<Record<ChannelName, number>>>;
  readonly prop?: HandProp;
  readonly reach?: PoseReach;
  readonly script?: ScriptName;
  readonly fx?: readonly PoseFx[];
  /** A camera clicks as it starts. */
  readonly flash?: boolean;
}
