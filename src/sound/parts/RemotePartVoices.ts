/** The two voices that other players' turbos and intakes share, and what such a car tells them. */
import type { Panner } from '../graph/nodes';
import { type Approach, NearestCars } from '../world/hearing';
import type { PartsDrive, PartVoice } from './PartVoice';

export interface RemotePartsEntry extends PartsDrive {
  key: string;
  /** Metres from the player across the road. */
  x: number;
  /** Metres from the player along the road. */
  z: number;
  /** Metres from the player in a straight line. */
  d: number;
  /** The volume of its engine. */
  vol: number;
  /** The player's setting for other cars, 0 to 1. */
  gain: number;
}

export interface RemoteVoice extends Approach {
  /** Null while the voice is free. */
  key: string | null;
  readonly sound: PartVoice;
  readonly out: GainNode;
  readonly pan: Panner;
}

export const VOICES = { count: 2, noiseOffset: 0.7, level: 0.85, writeEvery: 0.05, tau: 0.06, outTau: 0.1 } as const;

export class RemotePartVoices {
  /** Made when the first car qualifies. */
  voices: readonly RemoteVoice[] = [];
  readonly near = new NearestCars<RemotePartsEntry>(VOICES.count);
  /** In seconds. */
  sinceWrite = 0;
}
