// The launch switches that the local back end sends. A switch that is missing here is off, and one is listed only
// when the game holds its feature.

export const LAUNCH = {
  /** Slow trucks in the traffic. */
  tk: true,
  /** The police helicopter. */
  heli: true,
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
  /** The tyre model with its handbrake and score, for cars on drift tyres, and the manual gearbox. */
  drift2: true,
  cambio: true,
  /** The wheelbarrow kart. */
  carriola: true,
  /** The horn and the hazard lights. */
  enfeites: true,
  /** The player's own music files. */
  minhaMusica: true,
  /** The calendar of night skies. */
  conquistas: true,
} as const;
