/** What a driver asks of the car in one step. The car never learns which device it came from. */

export interface DriveInput {
  /** −1 is full left, 1 full right. */
  steer: number;
  /** `steer` is a wheel position to adopt at once, not a request that the car ramps toward. */
  direct?: boolean;
  throttle?: boolean;
  /** Depth of an analog pedal, 0 to 1; used instead of `throttle` when given. */
  throttleAmount?: number;
  brake: boolean;
  boost: boolean;
  handbrake?: boolean;
}

/** Everything that a key or a touch button can hold down while driving. */
export const HUB_ACTIONS = ['left', 'right', 'brake', 'boost', 'look', 'throttle', 'handbrake'] as const;

export type HubAction = (typeof HUB_ACTIONS)[number];
