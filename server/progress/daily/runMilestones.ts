// Gems for every so many runs that went far enough.
import { MILESTONE_RUN } from '@/account/runs/runRules';
import type { BackEnd } from '../../BackEnd';
import { type Run, runsSince } from '../../runs/runLog';
import { switchOn } from '../../status/switches';
import { earn } from '../../wallet/ledger';

const MILESTONE = { runs: 50, gems: 10 } as const;
const LEAST_M = MILESTONE_RUN.km * 1000;

const longRuns = (backEnd: BackEnd, accountId: number) => runsSince(backEnd, accountId, 0, LEAST_M).runs;

/** The way to the next one. Undefined while gems cannot be earned. */
export function runMilestone(backEnd: BackEnd, accountId: number | null) {
  if (switchOn(backEnd, 'semDiamanteGratis')) return undefined;
  return { done: accountId === null ? 0 : longRuns(backEnd, accountId) % MILESTONE.runs, ...MILESTONE };
}

/** Answers the milestone that this run, which has been logged, has reached. */
export function payMilestone(backEnd: BackEnd, { accountId, distance }: Run) {
  if (distance < LEAST_M || switchOn(backEnd, 'semDiamanteGratis')) return undefined;
  const runs = longRuns(backEnd, accountId);
  if (runs % MILESTONE.runs !== 0) return undefined;
  earn(backEnd, accountId, 'gems', MILESTONE.gems, `milestone:${runs}`);
  return { runs, gems: MILESTONE.gems };
}
