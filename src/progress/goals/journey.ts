/** Which of the lobby's goals a player has: the journey of the first ten races, or the first steps into the game. */
import type { AccountUser } from '@/account/accountUser';
import type { Game } from '@/core/Game';
import { switchOn } from '@/shell/launch/launchSwitches';
import type { JourneyRecord } from './journeyRecords';

/** Whoever has raced this often needs no first goals. */
const GOALS_UNTIL_RACE = 25;

export function journeyOf(user: Partial<Pick<AccountUser, 'j10'>> | null): JourneyRecord | null {
  return (switchOn('jornada10') && user?.j10?.next && user.j10) || null;
}

export function isBeginner(races: number): boolean {
  return races >= 1 && races < GOALS_UNTIL_RACE;
}

/** After every change of the account, of the server's switches or of the number of races. */
export function followGoals({ account, onb, screens: { goals } }: Game): void {
  if (goals.ready || journeyOf(account.user) || isBeginner(onb.races)) void goals.ui.paint();
}
