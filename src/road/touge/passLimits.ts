/** The numbers of a mountain pass that more than its own runtime goes by: where its road is narrow, and where empty. */
import { clamp } from '@/base/maths';
import { TOUGE_TUNING } from '@/road/route/mountainPass';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import type { TougePass } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';

/** How far from the centre a car's middle may be on the narrow road, and how far beyond its ends that holds. */
export const NARROW = { halfWidth: ROAD_HALF_WIDTH + TOUGE_TUNING.narrow - 1.4, marginM: 60 } as const;

/** Scheduled cars are hidden from before a pass to just behind its roadblock, and are ghosts on their way in and out. */
const SYNC = { ghostBeforeM: 410, hiddenBeforeM: 150, hiddenPastBlockM: 14, ghostPastBlockM: 274 } as const;

export function onNarrowRoad({ narrowFrom, narrowTo }: TougePass, d: number, marginM: number): boolean {
  return d >= narrowFrom - marginM && d <= narrowTo + marginM;
}

/** What a pass does to the scheduled cars at this distance. */
export function syncZoneAt({ touges }: RouteGenerator, d: number): 'hidden' | 'ghost' | null {
  for (const { a, block } of touges) {
    if (d <= a - SYNC.ghostBeforeM || d >= block + SYNC.ghostPastBlockM) continue;
    return d > a - SYNC.hiddenBeforeM && d < block + SYNC.hiddenPastBlockM ? 'hidden' : 'ghost';
  }
  return null;
}

/** Where a car may be across the road, for one that is placed by the numbers and meets no wall. */
export function withinPass({ touges }: RouteGenerator, d: number, x: number): number {
  for (const pass of touges) {
    if (onNarrowRoad(pass, d, NARROW.marginM)) return clamp(x, -NARROW.halfWidth, NARROW.halfWidth);
  }
  return x;
}
