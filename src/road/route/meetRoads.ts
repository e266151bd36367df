/** The roads of the weekly meet: a circuit, or a stretch of open road that runs straight past its finish. */
import type { MeetTrial } from '@/group/meet/meetRecords';
import { type CircuitDef, qnCircuitOf } from '@/track/circuits';
import { RouteGenerator } from './RouteGenerator';

const SEARCH = { tries: 160, step: 7919, modulo: 2 ** 31 - 1 } as const;
/** No segment and no bend is shorter than this. */
const LOOK_EVERY_M = 24;
const STRAIGHT = { maxCurve: 1 / 1100, pastGoalM: 300 } as const;
/** What stands beside the finish needs open country. */
const OPEN = { pastGoalM: 260, zones: ['open', 'autobahn'] } as const;

export interface MeetRoad {
  /** Names the road: two meets on the same one have the same key. */
  key: string;
  seed: number;
  circuit: CircuitDef | null;
}

export function qnRouteSpec(prova: MeetTrial, seed: number, goal: number): MeetRoad {
  const circuit = qnCircuitOf(prova);
  if (circuit) return { key: `c|${circuit.id}`, seed, circuit };
  const straight = qnStraightSeed(seed, goal);
  return { key: `r|${straight}`, seed: straight, circuit };
}

/** Pit and race search alike, and so find the same road. */
export function qnStraightSeed(base: number, goal: number): number {
  let straight: number | null = null;
  for (let tried = 0; tried < SEARCH.tries; tried++) {
    const seed = (base + SEARCH.step * tried) % SEARCH.modulo;
    const route = new RouteGenerator({ seed });
    if (!isStraight(route, goal)) continue;
    if (isOpenPast(route, goal)) return seed;
    straight ??= seed;
  }
  return straight ?? base;
}

function isStraight(route: RouteGenerator, goal: number): boolean {
  for (let d = 0; d <= goal + STRAIGHT.pastGoalM; d += LOOK_EVERY_M) {
    if (Math.abs(route.curvatureAt(d)) >= STRAIGHT.maxCurve) return false;
  }
  return true;
}

function isOpenPast(route: RouteGenerator, goal: number): boolean {
  for (let d = goal; d <= goal + OPEN.pastGoalM; d += LOOK_EVERY_M) {
    if (!OPEN.zones.some((zone) => zone === route.segmentAt(d).type)) return false;
  }
  return true;
}
