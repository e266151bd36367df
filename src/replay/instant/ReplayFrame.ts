/** One recorded moment of a run. The recorder makes its frames once and fills them again and again. */
import { MOST_MARK_VALUES } from '@/core/effects/replayMarks';
import { blankPose } from '@/player/CarPose';
import { RoadSample } from './RoadCast';

/** What a frame and the moment between two frames have in common. */
export class ReplayMoment {
  /** World distance. */
  d = 0;
  /** How far inside a tunnel, 0 to 1. */
  tunnel = 0;
  siren = 0;
  sirenPan = 0;
  /** The player's car. */
  readonly p = blankPose();
}

export class ReplayFrame extends ReplayMoment {
  /** On the recorder's clock, in seconds. */
  t = 0;
  readonly cars = new RoadSample();
  /** What happened since the frame before, as in `ReplayMarks`. */
  crashSide = 0;
  crashX = 0;
  crashZ = 0;
  readonly sfx = new Float32Array(MOST_MARK_VALUES);
  sfxCount = 0;
}
