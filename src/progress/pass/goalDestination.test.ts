/*
 * Runs every tested stat through both lookups and compares whole lists; only `esc` tells them
 * apart, a record in general but a chase when it is today's mission.
 */
import { expect, test } from 'vitest';
import { dayDestination, goalDestination } from './goalDestination';
import type { MissionStat } from './passe2/passe2Records';
import type { DailyMission } from './passRecords';

test("a mission leads to where its deeds are done, and the day's escapes to a chase", () => {
  const stats: MissionStat[] = ['chase', 'duo', 'dist', 'esc'];
  expect(stats.map(goalDestination)).toEqual(['chase', 'online', 'record', 'record']);
  expect(stats.map((stat) => dayDestination({ stat } as DailyMission))).toEqual(['chase', 'online', 'record', 'chase']);
});
