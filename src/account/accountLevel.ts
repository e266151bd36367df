/** The account's level as the game's screens show it: only while the server has levels switched on. */
import { clamp } from '@/base/maths';
import type { LevelState } from '@/progress/levels/levelRecords';
import { switchOn } from '@/shell/launch/launchSwitches';
import type { AccountUser } from './accountUser';

export function accountLevel(user: Partial<Pick<AccountUser, 'lv'>> | null): LevelState | null {
  return (switchOn('niveis') && user?.lv) || null;
}

/** How much of the way to the next level is done. */
export function levelPercent({ xp, a, b }: Pick<LevelState, 'xp' | 'a' | 'b'>, isHighest: boolean): number {
  return isHighest ? 100 : clamp(Math.floor(((xp - a) / Math.max(1, b - a)) * 100), 0, 100);
}
