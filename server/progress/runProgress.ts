// What a run does for the missions and the season pass: a step of the run report.
import type { BackEnd } from '../BackEnd';
import type { Run } from '../runs/runLog';
import { completedDaily, payAllDone } from './daily/dailyMissions';
import { type Deeds, deedsOfRun, sumOfDeeds, withinCaps, wordingOf } from './daily/missionDeeds';
import { progressDayOf, saveProgressDay } from './daily/progressDay';
import { payMilestone } from './daily/runMilestones';
import { payLeftBehind } from './leftBehind';
import { countForMissions } from './passe2/seasonMissions';
import { runningSeason, seasonPassOf } from './passe2/seasonPass';
import { addPassXp } from './passXp';
import { progressState } from './progressState';

const XP = { metres: 50, nearMiss: 1, escape: 5, aRun: 200, aDay: 1000 } as const;

function xpOfRun({ distance, nearMisses, escapes }: Run, earnedToday: number): number {
  const xp = Math.floor(distance / XP.metres) + nearMisses * XP.nearMiss + escapes * XP.escape;
  return Math.max(0, Math.min(xp, XP.aRun, XP.aDay - earnedToday));
}

/**
 * Answers the missions that can now be collected, and whether completing the day's last one brought a free spin. Also
 * for what no run report tells: duels, and races with the party.
 */
export function countMissionDeeds(backEnd: BackEnd, accountId: number, deeds: Deeds) {
  payLeftBehind(backEnd, accountId);
  const before = progressDayOf(backEnd, accountId);
  const counted = withinCaps(before.deeds, deeds);
  const today = { ...before, deeds: sumOfDeeds(before.deeds, counted) };
  saveProgressDay(backEnd, accountId, today);
  const season = runningSeason(backEnd);
  const daily = completedDaily(backEnd, before, today.deeds);
  const ofSeason = season ? countForMissions(backEnd, seasonPassOf(backEnd, accountId, season), counted) : [];
  return { ready: [...daily, ...ofSeason], freeSpin: payAllDone(backEnd, accountId, today, daily.length) };
}

/** @param isFreeLife see `isFreeLife` of the run report */
export function progressOfRun(backEnd: BackEnd, run: Run, isFreeLife: boolean) {
  const { accountId } = run;
  const { ready, freeSpin } = countMissionDeeds(backEnd, accountId, deedsOfRun(run, isFreeLife));
  const today = progressDayOf(backEnd, accountId);
  const xp = xpOfRun(run, today.runXp);
  saveProgressDay(backEnd, accountId, { ...today, runXp: today.runXp + xp });
  addPassXp(backEnd, accountId, xp);
  return {
    ready: ready.map(wordingOf),
    freeSpin,
    milestone: payMilestone(backEnd, run),
    progress: progressState(backEnd, accountId),
  };
}
