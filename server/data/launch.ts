// The launch switches that the local back end sends. A switch that is missing here is off, and one is listed only
// when the game holds its feature.

export const LAUNCH = {
  /** Slow trucks in the traffic. */
  tk: true,
  /** The road: biomes, the snow pass, the avenue with its exit, islands and bumps, and the descent, tunnel and bridge. */
  biomes: true,
  bioNeve: true,
  velmirReal: true,
  quebraMolas: true,
  biomas3: true,
  /** Forks and mountain passes. */
  forks2: true,
  touge: true,
  /** Tyre smoke, skid marks and burnouts. */
  perf: true,
  /** The wheelbarrow kart. */
  carriola: true,
} as const;
