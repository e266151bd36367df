// Gems for every so many runs that went far enough.
import { MILESTONE_RUN } from '@/account/runs/runRules';
import type { BackEnd } from '../../BackEnd';
import type { Run } from '../../runs/runLog';
import { switchOn } from '../../status/switches';
import { DAY_MS } from '../../time/calendar';
import { earn } from '../../wallet/ledger';
import { countDeed, storedDeed } from '../achievements/deeds';

const MILESTONE = { runs: 50, gems: 10 } as const;
/** Five hundred runs are more than anybody drives in a day, but a program could make up thousands. */
const PAID = { max: 10, perMs: DAY_MS } as const;
const LEAST_M = MILESTONE_RUN.km * 1000;

/** The way to the next one. Undefined while gems cannot be earned. */
export function runMilestone(backEnd: BackEnd, accountId: number | null) {
  if (switchOn(backEnd, 'semDiamanteGratis')) return undefined;
  return { done: storedDeed(backEnd, accountId, 'milestoneRuns') % MILESTONE.runs, ...MILESTONE };
}

/** Counts the run. Answers the milestone that it has reached. */
export function payMilestone(backEnd: BackEnd, { accountId, distance }: Run) {
  if (distance < LEAST_M) return undefined;
  countDeed(backEnd, accountId, 'milestoneRuns');
  const runs = storedDeed(backEnd, accountId, 'milestoneRuns');
  if (runs % MILESTONE.runs !== 0 || switchOn(backEnd, 'semDiamanteGratis')) return undefined;
  if (!backEnd.tally.take(`milestones ${accountId}`, PAID)) return undefined;
  earn(backEnd, accountId, 'gems', MILESTONE.gems, `milestone:${runs}`);
  return { runs, gems: MILESTONE.gems };
}
