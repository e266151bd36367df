/**
 * The records that describe a route. Distances are metres from its start; curvature and vertical bend are in 1/m,
 * and a positive curvature bends toward +x; shoulders are metres beyond the outer lane.
 */

/** The road is generated, built and streamed in pieces of this length. */
export const CHUNK_LENGTH = 48;

/** −1 is left, +1 is right. */
export type Side = -1 | 1;
export const SIDES: readonly Side[] = [-1, 1];

/** One value for each side of the road. */
export type SidePair = readonly [left: number, right: number];

export function onSide(pair: SidePair, side: number): number {
  return pair[side < 0 ? 0 : 1];
}

export function opposite(side: Side): Side {
  return side < 0 ? 1 : -1;
}

export type Range = readonly [min: number, max: number];

export type Stretch = [start: number, end: number];

export type PlainZone = 'open' | 'city' | 'beach' | 'tunnel' | 'viaduct' | 'autobahn' | 'interchange';
export type ZoneType = PlainZone | 'biome';
export type BiomeId = 'velmir' | 'marginal' | 'orla' | 'monumental' | 'serra' | 'neve' | 'descida' | 'tunel' | 'ponte';

export type LinearRgb = readonly [r: number, g: number, b: number];

/** The character of a highway: its night colours, its lamps and what it passes through. */
export interface HighwayTheme {
  readonly name: string;
  readonly fog: number;
  readonly skyTop: number;
  readonly skyHorizon: number;
  readonly lamp: LinearRgb;
  /** Colour of the light under the lamps. */
  readonly pool: LinearRgb;
  readonly ground: number;
  readonly coastal: boolean;
  /** The road has the mountains in its sky, without being the mountain highway. */
  readonly serra?: boolean;
  readonly features: readonly (PlainZone | BiomeId)[];
}

export interface Highway {
  index: number;
  theme: HighwayTheme;
  name: string;
  start: number;
  end: number;
}

/** One zone of the road, a whole number of chunks long. */
export interface RouteSegment {
  type: ZoneType;
  start: number;
  end: number;
  /** The curvature that the segment eases into. */
  curve: number;
  /** Amplitude of the vertical bend; 0 is flat. */
  hill: number;
  hillPeriod: number;
  /** Width on both sides; the narrowest one where there is a profile. */
  shoulder: number;
  label: string;
  /** Index of the highway that it belongs to. */
  highway: number;
  /** Marks the plain stretch that closes a biome insert. */
  biomeGap?: boolean;
  biome?: BiomeId;
  piece?: string;
  /** Shoulder widths at every chunk boundary: left0, right0, left1, right1, … */
  prof?: number[];
  /** Narrowing codes per chunk, left and right. */
  warn?: number[];
  /** What each chunk holds within its piece; '' is nothing special. */
  roles?: string[];
  /** The side that the piece turns to. */
  sign?: Side;
  /** Traffic density factor, in place of the zone's own. */
  traffic?: number;
  trucks?: number;
  /** Index of the mountain pass that it belongs to. */
  tg?: number;
}

/** A place where a shoulder ends. */
export interface Squeeze {
  /** Where it is along the route, in metres. */
  d: number;
  side: Side;
  /** Between two plain zones, where no barrier announces it. */
  old?: boolean;
}

export interface CurveSign {
  /** Where it is along the route, in metres. */
  d: number;
  side: Side;
  turn: Side;
}

/** A stretch around a fork that keeps one shoulder width. */
export interface ForkHold {
  from: number;
  to: number;
  /** The width of that shoulder, in metres. */
  sh: number;
}

/** Something ahead that the HUD counts down to. */
export interface TickerEntry {
  label: string;
  distance: number;
}

/** The next zone worth announcing. */
export interface UpcomingZone extends TickerEntry {
  kind: ZoneType;
}

/** A mountain pass: one lane each way, with a script of cars to meet and a roadblock at its end. */
export interface TougePass {
  index: number;
  name: string;
  /** Where the funnel starts, and where the last piece ends. */
  a: number;
  end: number;
  /** The road is at its narrowest between these two. */
  narrowFrom: number;
  narrowTo: number;
  /** Where the road has its full width again. */
  open: number;
  /** The roadblock. */
  block: number;
  blockSide: Side;
  /** Where the drifting trio is met. */
  drift: number;
  /** Where single cars are met, in order; `same` ones drive the player's way. */
  cars: { d: number; same: boolean }[];
  rain: boolean;
  hill: number;
  hillPeriod: number;
}

/** The altitude along a descent, a deep tunnel or a bridge, as a smooth curve through knots. */
export interface GradeProfile {
  id: BiomeId;
  /** Where the first knot is along the route. */
  a: number;
  /** Where the last knot is along the route. */
  b: number;
  /** The distance of each knot. */
  t: number[];
  /** The altitude at each knot. */
  h: number[];
  /** The slope at each knot. */
  m: number[];
}

/** A raised traffic island of the avenue, from `x0` to `x1` across the road. */
export interface IslandSpan {
  /** Where it begins along the route. */
  a: number;
  /** Where it ends along the route. */
  b: number;
  x0: number;
  x1: number;
}

/** The interchange at the end of a highway, and the stretch that announces it. */
export function leadsOffHighway({ type, label }: RouteSegment): boolean {
  return type === 'interchange' || label.startsWith('Retorno');
}
