/** When the phone says that containers are ready. Those that become ready close together share one notice. */
import { fnv1a } from '@/base/hashes';
import type { ContainerRecord } from '../containerRecords';

/** The notices of the containers: every id from here on up to the range's end is theirs, and no other. */
const IDS = { from: 0x63780000, range: 0x10000 } as const;
const MERGE_MS = 120_000;
const SAME_MS = 60_000;

export interface CxNoticePlan {
  id: number;
  /** When the last of its containers is ready. */
  at: number;
  /** How many there are. */
  n: number;
}

export const cxNoticeId = (containerId: string): number => IDS.from + (fnv1a(containerId) % IDS.range);

export const isCxNotice = (id: unknown): id is number =>
  typeof id === 'number' && id >= IDS.from && id < IDS.from + IDS.range;

/** `now` is when the list came. A notice keeps the id of its first container. */
export function planCxNotices(containers: readonly ContainerRecord[], now: number): CxNoticePlan[] {
  const waits = containers
    .filter(({ state, left }) => state === 'opening' && left > 0)
    .map(({ id, left }) => ({ id, at: now + Math.floor(left) }))
    .sort((a, b) => a.at - b.at);
  const plan: CxNoticePlan[] = [];
  for (const { id, at } of waits) {
    const last = plan.at(-1);
    if (last && at <= last.at + MERGE_MS) {
      last.at = at;
      last.n = last.n + 1;
    } else plan.push({ id: cxNoticeId(id), at, n: 1 });
  }
  return plan;
}

/** The clocks of server and phone are never quite the same, and a notice is not put off for that. */
export function isSameNotice(a: Omit<CxNoticePlan, 'id'> | undefined, b: CxNoticePlan): boolean {
  return a?.n === b.n && Math.abs(a.at - b.at) < SAME_MS;
}
