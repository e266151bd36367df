// The launch switches that the local back end sends. A switch that is missing here is off, and one is listed only
// when the game holds its feature.

export const LAUNCH = {
  /** Slow trucks in the traffic. */
  tk: true,
} as const;
