/** Where the button of an unfinished mission leads, by what the mission counts. */

import type { MissionStat } from './passe2/passe2Records';
import type { DailyMission } from './passRecords';

/** By what the lobby calls them. */
export const DESTINATION_NAMES = { chase: 'Perseguição', online: 'Multiplayer', record: 'Recorde' } as const;
export type GoalDestination = keyof typeof DESTINATION_NAMES;

const ONLINE_STATS: readonly MissionStat[] = ['online', 'duo', 'ranked', 'free'];

export function goalDestination(stat: MissionStat): GoalDestination {
  if (stat === 'chase') return 'chase';
  return ONLINE_STATS.includes(stat) ? 'online' : 'record';
}

/** Whoever has to escape today is led to where the police already wait. */
export function dayDestination({ stat }: DailyMission): GoalDestination {
  return stat === 'esc' ? 'chase' : goalDestination(stat);
}
