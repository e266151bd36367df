/** The medals for the distance of a lifetime: when each is earned, and what it brings. The server awards by them. */
import { isKnownTag } from '@/account/tags/tagStyles';

export const MEDAL_STEPS_KM: readonly number[] = [
  100, 1000, 5000, 10_000, 50_000, 100_000, 200_000, 300_000, 400_000, 500_000, 600_000, 700_000, 800_000, 900_000,
  1_000_000,
];
const GOLD_PER_STEP = 50;

/** By step. */
export const MEDAL_GOLD: Readonly<Record<number, number>> = Object.fromEntries(
  MEDAL_STEPS_KM.map((km, index) => [km, GOLD_PER_STEP * (index + 1)]),
);

/** Some bring a name tag too. */
export function medalTag(km: number): string | undefined {
  const tag = km < 1e6 ? `km${km / 1000}k` : `km${km / 1e6}m`;
  return isKnownTag(tag) ? tag : undefined;
}

export function medalsFor(metres: number): number[] {
  return MEDAL_STEPS_KM.filter((km) => metres >= km * 1000);
}

/** A newcomer sees these as their goals. */
const SHOWN_TO_ALL_KM = 50_000;

/** What a profile shows of them: the first ones, those that are earned, and the next. */
export function medalsShown(earned: readonly number[], steps = MEDAL_STEPS_KM): { shown: number[]; next?: number } {
  const next = steps.find((km) => !earned.includes(km));
  return { shown: steps.filter((km) => km <= SHOWN_TO_ALL_KM || km === next || earned.includes(km)), next };
}

/** The last metres still count as one. */
export function kmTo(medalKm: number, metres: number): number {
  return Math.max(1, Math.ceil(medalKm - metres / 1000));
}
