/** The plain kinds of zone, and how each one draws its curve, hill, shoulder and name. */
import { randPick, randRange } from '@/base/maths';
import { CHUNK_LENGTH, type Highway, type PlainZone, type Range, type RouteSegment } from '@/track/routeModel';
import { chance, randomSign } from './draws';
import { VIADUCT_NAMES } from './highwayThemes';
import type { RouteGenerator } from './RouteGenerator';

/**
 * The range of lengths, in chunks, travels with the rule, but pushSegment does not read it: the
 * caller picks a count and passes it in.
 */
interface ZoneRule {
  chunks: Range;
  /** Draws what makes the zone what it is, in the order curve, hill, shoulder, label. The curve has no side yet. */
  draw(highway: Highway): Pick<RouteSegment, 'curve' | 'hill' | 'shoulder' | 'label'>;
}

/**
 * The keys also decide what isPlainZone accepts, so a new plain zone needs nothing but its entry
 * here.
 */
export const ZONES: Readonly<Record<PlainZone, ZoneRule>> = {
  open: {
    chunks: [8, 16],
    // A straight takes its 0 without calling randRange, so the number of draws differs from one
    // open zone to the next.
    draw: (highway) => ({
      curve: chance(0.35) ? 0 : randRange(1 / 900, 1 / 330),
      hill: randRange(0.00008, 0.00022),
      shoulder: chance(0.35) ? 3.2 : 1.4,
      label: highway.name,
    }),
  },
  city: {
    chunks: [14, 24],
    draw: () => ({ curve: randRange(0, 1 / 700), hill: 0.00006, shoulder: 1, label: 'Centro' }),
  },
  beach: {
    chunks: [16, 30],
    draw: () => ({ curve: randRange(1 / 520, 1 / 260), hill: 0.00006, shoulder: 2, label: 'Orla' }),
  },
  tunnel: {
    chunks: [9, 18],
    draw: () => ({ curve: randRange(0, 1 / 800), hill: 0, shoulder: 1, label: 'Túnel' }),
  },
  viaduct: {
    chunks: [7, 12],
    draw: () => ({ curve: randRange(1 / 700, 1 / 320), hill: 0, shoulder: 1, label: randPick(VIADUCT_NAMES) }),
  },
  autobahn: {
    chunks: [20, 28],
    draw: () => ({ curve: randRange(0, 1 / 1400), hill: 0.00005, shoulder: 3.2, label: 'Sem limite' }),
  },
  interchange: {
    chunks: [12, 12],
    draw: () => ({ curve: 1 / 260, hill: 0, shoulder: 1.4, label: 'Retorno' }),
  },
};

/**
 * Metres from one crest to the next, drawn for each segment, level ones included.
 */
export const HILL_PERIOD_M: Range = [500, 900];

/** Appends one plain zone at the route's cursor. */
export function pushSegment(route: RouteGenerator, type: PlainZone, chunks: number, highway: Highway, label = '') {
  // The cursor moves before the segment is made, so the old cursor is its start and the new one
  // its end. Segments laid one after another thus meet without a gap.
  const start = route.cursor;
  route.cursor += chunks * CHUNK_LENGTH;
  // Period and side come before the zone's own draws. Another order would hand the same random
  // numbers to other values.
  const hillPeriod = randRange(...HILL_PERIOD_M);
  const side = randomSign();
  const drawn = ZONES[type].draw(highway);
  // A curve of 0 is kept as it is by the `&&`; multiplied by a side of −1 it would become −0.
  const segment: RouteSegment = {
    type,
    start,
    end: route.cursor,
    curve: drawn.curve && side * drawn.curve,
    hill: drawn.hill,
    hillPeriod,
    shoulder: drawn.shoulder,
    label: label || drawn.label,
    highway: highway.index,
  };
  // The caller gets the very object that lies in the route, so changing it changes the road, as
  // layGentleStretches does.
  route.segments.push(segment);
  return segment;
}

/**
 * Asks for own keys, so an inherited name such as "toString" is no zone.
 */
export function isPlainZone(feature: string): feature is PlainZone {
  return Object.hasOwn(ZONES, feature);
}
