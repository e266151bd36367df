/**
 * The road's lanes and the driving constants that the whole game shares. Distances are in metres, times in seconds,
 * speeds in m/s, accelerations in m/s², and nitro in bottles (0 to 1).
 */

export const LANE_COUNT = 4;
const RAMP_LENGTH_M = 4000;

export const LANE_WIDTH = 3.6;
export const ROAD_HALF_WIDTH = (LANE_COUNT * LANE_WIDTH) / 2;
/** The default strip beyond each outer lane. */
export const SHOULDER_WIDTH = 1.4;
export const ROAD_EDGE_X = ROAD_HALF_WIDTH + SHOULDER_WIDTH;

/** The centre of lane 0 (leftmost) to 3. Other indices lie off the road. */
export function laneX(lane: number): number {
  return -ROAD_HALF_WIDTH + LANE_WIDTH * (lane + 0.5);
}

/** How hard the run has become: 0 at the start, 0.63 at 4 km, never quite 1. It blends every Start/End pair below. */
export function distanceRamp(distanceM: number): number {
  return 1 - Math.exp(-distanceM / RAMP_LENGTH_M);
}

/** The same for the speed in a ranked duel, which is at its full half-way to the line. */
export function rankedRamp(distanceM: number, goalM: number): number {
  const toFullSpeed = 1 - (2 * distanceM) / Math.max(1, goalM);
  return 1 - Math.min(1, Math.max(0, toFullSpeed)) ** 2;
}

export const FOG_TUNING = {
  /** The world is streamed a little beyond this. */
  fogFar: 340,
  fogDensity: 0.0045,
  /** Low quality and the near view distance. */
  fogDensityLow: 0.0066,
  /** The least density on the weakest devices. */
  fogDensityMicro: 0.0092,
  /** The far view distance. */
  fogDensityFar: 0.0036,
  /** How far the haze leans from the fog colour toward the sky's horizon. */
  hazeToHorizon: 0.6,
  /** The camera's far plane. */
  far: 900,
} as const;

export const PLAYER_CAR_TUNING = {
  /** The collision box. */
  width: 1.9,
  length: 4.3,
  cruiseStart: 46,
  cruiseEnd: 68,
  /** Added to the cruise speed where the road has no limit. */
  noLimitExtra: 7,
  /** Added to the target speed while nitro burns. */
  boostExtra: 34,
  /** Braking and lifting never slow the car below this. */
  minSpeed: 11,
  /** Target speed during the countdown. */
  rollingStart: 25,
  accel: 10,
  boostAccel: 28,
  brakeDecel: 26,
  /** Slowing when above the target speed. */
  coastDecel: 1.2,
  /** Slowing with the manual throttle released. */
  liftDecel: 2.4,
  /** Time of the pedal's whole travel, down and up. */
  pedalRise: 0.3,
  pedalFall: 0.22,
  /** Steering travel per second, toward the input and back. */
  steerRise: 6,
  steerFall: 7,
  /** Steering taken at once when a key or button goes down. */
  steerBite: 0.35,
  /** Sideways speed at full steer. */
  lateralSpeed: 10.5,
} as const;

export const NITRO_TUNING = {
  start: 0.6,
  drainPerSec: 0.3,
  /** Refill per second while driving under control. */
  passiveRegen: 0.012,
  nearMissGain: 0.2,
  /** Factor on that gain while the headlights are off. */
  lightsOffGain: 1.5,
  minToActivate: 0.08,
} as const;

export const TRAFFIC_TUNING = {
  /** New cars appear this far ahead, plus up to `spawnJitter`. */
  spawnDistance: 320,
  spawnJitter: 40,
  /** Where an empty stretch is refilled. */
  refillDistance: 230,
  /** The nearest car at the start of a run. */
  firstCarDistance: 70,
  despawnAhead: 420,
  despawnBehind: 60,
  speedMinStart: 17,
  speedMaxStart: 27,
  speedMinEnd: 21,
  speedMaxEnd: 34,
  /** Cars over all four lanes. */
  densityStart: 11,
  densityEnd: 18,
  /** A car closer than this behind another matches its speed. */
  followGap: 16,
  /** Margin and look-ahead time of the test that keeps cars from walling off the road. */
  wallPad: 3.5,
  wallHorizon: 10,
  /** The least spacing of cars placed in one lane. */
  sameLaneClear: 30,
} as const;

export const NEAR_MISS_TUNING = {
  /** A pass counts with less room than this at the side, and faster than the other car by `minRelativeSpeed`. */
  clearance: 1,
  minRelativeSpeed: 6,
  /** Time to chain the next one. */
  comboWindow: 3,
} as const;

export const POLICE_TUNING = {
  /** The wait before the next police car. */
  minInterval: 25,
  maxInterval: 55,
  /** Passing a parked unit closer than this starts a pursuit. */
  triggerDistance: LANE_WIDTH * 1.35,
  radarSpeed: 50,
  radarDistance: LANE_WIDTH * 2.3,
  /** The trigger distance while the player is in stealth. */
  stealthDistance: LANE_WIDTH * 2.3 * 0.45,

  /** Time boxed in that fills the bust meter, and the box around the player in which a unit counts. */
  bustTime: 4,
  bustBehind: 13,
  bustAhead: 6,
  bustLateral: LANE_WIDTH * 1.15,
  /** The player counts as slow below this share of the cruise speed. */
  slowFactor: 0.42,
  /** Bust meter added by a bump. */
  bumpBust: 0.3,

  /** A unit's usual and absolute speed caps, above the cruise speed. */
  maxOverCruise: 10,
  topOverCruise: 40,
  /** Speed kept above the player while catching up. */
  catchUp: 8,
  /** The most that a blocking unit slows below the player. */
  blockSlow: 2.5,
  accel: 24,
  /** Factor on `accel` for a unit well behind a player without nitro. */
  accelBehind: 1.5,
  lateralSpeed: 8.5,

  pursuitMin: 70,
  pursuitMax: 95,
  backupAfter: 25,
  backupExtraTime: 20,
  heliExtraTime: 20,
  maxUnits: 2,

  /** A unit's own nitro: extra speed, acceleration, and fuel burnt and regained per second. */
  burstSpeed: 10,
  burstAccel: 30,
  burstDrain: 0.22,
  burstRegen: 0.07,

  /** The player escapes when every unit is this far behind, or has been out of sight for `lostSightTime`. */
  escapeDistance: 170,
  lostSightDistance: 85,
  lostSightTime: 5,
  /** A younger unit does not count for the escape. */
  graceTime: 12,
  /** From this far behind a unit speeds up, by at most `recoverMax`. */
  recoverFrom: 9,
  recoverMax: 20,

  /** Look-ahead: a base, plus metres per m/s of the player's speed and of the closing speed. */
  lookBase: 24,
  lookPerSpeed: 0.6,
  lookPerMs: 1.2,
  /** What a unit assumes of its braking distance. */
  brakeMargin: 4.5,
  brakeDecel: 28,
} as const;

export const RIVALS_TUNING = {
  /** The wait between street rivals. */
  minInterval: 16,
  maxInterval: 38,
  /** A rival's speed above the player's as it arrives. */
  speedOverMin: 9,
  speedOverMax: 16,
  lateralSpeed: 8,
  /** How long a rival races. */
  raceMin: 50,
  raceMax: 70,
  /** Speed kept above the player while racing. */
  keepUp: 12,
  accel: 18,
} as const;

/** The slipstream behind a car ahead. */
export const DRAFT_TUNING = {
  /** The gaps that give slipstream; one already held lasts up to `releaseGap`. */
  minGap: 4,
  maxGap: 26,
  releaseGap: 34,
  /** Acceleration toward the slipstream speed. */
  pull: 20,
  /** The largest sideways offset. */
  lateral: 1.4,
  engageTime: 0.45,
  /** At this gap the slipstream speed equals the lead car's. */
  keepGap: 7,
  /** Cap above the cruise speed. */
  maxOver: 7,
  /** Nitro gained per second. */
  boostPerSec: 0.06,
} as const;

/** The online duel. */
export const RACHA_TUNING = {
  /** Nitro gained per second in slipstream. */
  draftPerSec: 0.2,
  /** Refill per second of the second bottle. */
  boost2PerSec: 1 / 50,
  /** In m/s: the 220 km/h of the signs. */
  radarSpeed: 61,
} as const;

/** The speed cameras of the other online races. */
export const ONLINE_RADAR = { speed: 61 } as const;

/** Cars that move aside when the player flashes the headlights. */
export const LANE_CHANGE_PACE = {
  /** At most one car per lane yields in this time. */
  perLaneEvery: 3,
  maxAhead: 60,
} as const;

export const LANE_CHANGE_TUNING = {
  /** Chance per second that a car ahead changes lane. */
  chanceStart: 0.025,
  chanceEnd: 0.06,
  /** Blinker time before the move. */
  signalMin: 1.1,
  signalMax: 1.7,
  moveTime: 1.7,
} as const;
