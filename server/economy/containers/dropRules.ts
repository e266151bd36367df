// When a run brings a container: by the day's schedule, or by chance. Pure, so the published odds can be tried a
// million times.
import { type ContainerTier, VALID_RUN } from '@/economy/containers/containerRecords';

export const DROP_RULES = {
  /** Of a valid run, in metres. */
  minDistance: VALID_RUN.km * 1000,
  slots: 4,
  /** Another bay, for members of the club. */
  clubSlots: 1,
  // Only where drops are drawn. The day's first valid run always brings one.
  chance: 0.35,
  pity: 4,
  dayMax: 6,
} as const;

/** By the number of the day's valid run. */
const SCHEDULE: Readonly<Record<number, ContainerTier>> = { 1: 'mochila', 3: 'mochila', 6: 'caixote', 10: 'container' };
const SUNDAY_SCHEDULE: typeof SCHEDULE = { ...SCHEDULE, 10: 'cheio' };

/** @param day a Brasília day: "2026-10-18" */
export function scheduleOf(day: string): typeof SCHEDULE {
  return new Date(day).getUTCDay() === 0 ? SUNDAY_SCHEDULE : SCHEDULE;
}

interface DrawnDay {
  /** The day's valid runs with this one, and the containers that they brought. */
  runs: number;
  drops: number;
  /** The valid runs since the last container. */
  runsWithout: number;
}

/** Whether a valid run brings a container where chance decides and a bay is free. */
export function isLucky({ runs, drops, runsWithout }: DrawnDay, fraction: number): boolean {
  if (drops >= DROP_RULES.dayMax) return false;
  return runs === 1 || runsWithout >= DROP_RULES.pity || fraction < DROP_RULES.chance;
}
