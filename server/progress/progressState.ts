// The player's day and the classic pass, as one record, with what waits in the second pass.
import type { ProgressState } from '@/progress/pass/passRecords';
import type { BackEnd } from '../BackEnd';
import { dailyMissions } from './daily/dailyMissions';
import { dailyState } from './daily/dailyReward';
import { progressDayOf } from './daily/progressDay';
import { runMilestone } from './daily/runMilestones';
import { classicPassOf, classicPassState } from './pass/classicPass';
import { rewardsWaiting } from './passe2/passe2State';

/** A guest sees the day as it would be with an account. */
export function progressState(backEnd: BackEnd, accountId: number | null): ProgressState {
  const today = progressDayOf(backEnd, accountId);
  return {
    day: today.day,
    pass: classicPassState(backEnd, classicPassOf(backEnd, accountId)),
    daily: dailyState(backEnd, accountId),
    missions: dailyMissions(backEnd, today),
    milestone: runMilestone(backEnd, accountId),
    waitsInSecond: rewardsWaiting(backEnd, accountId),
  };
}
