/** Where the speed cameras of an online race stand, the same for every player of a seed, and whom a camera catches. */
import { seededRandom } from '@/base/seededGenerators';
import { ONLINE_RADAR } from '@/track/tuning';

const PLAN = { salt: 128797202, mostRadars: 2, fromM: 450, lengthM: 2250, earliest: 0.2, spread: 0.2 } as const;

export function radarPlan(seed: number): number[] {
  const random = seededRandom(seed ^ PLAN.salt);
  const count = 1 + Math.floor(PLAN.mostRadars * random());
  const spacing = PLAN.lengthM / count;
  return Array.from({ length: count }, (_, k) =>
    Math.round(PLAN.fromM + spacing * k + spacing * (PLAN.earliest + PLAN.spread * random())),
  );
}

/** A camera cannot read a dark car, and the police need no call when they are already there. */
export function radarCatches(
  speed: number,
  lightsOff: boolean,
  pursued: boolean,
  crashed: boolean,
  limit: number = ONLINE_RADAR.speed,
): boolean {
  return speed > limit && !lightsOff && !pursued && !crashed;
}

/** The index of the first radar passed between two distances, or −1. */
export function radarCrossed(radars: readonly number[], previous: number, current: number): number {
  for (let i = 0; i < radars.length; i++) if (previous < radars[i] && radars[i] <= current) return i;
  return -1;
}
