// XP on its way to an account: through the day's limit, doubled by a boost, and on to the levels that it reaches.
import { brasiliaDay } from '@/base/brasilia';
import type { BackEnd } from '../../BackEnd';
import type { Run } from '../../runs/runLog';
import { SECOND_MS } from '../../time/calendar';
import { grant } from '../../wallet/rewards';
import { accountLevel, addToDay, saveAccountLevel, xpOnDay } from './accountLevels';
import { boostMinutes, levelReward } from './levelGifts';
import { levelAt, ONLINE_WIN_XP, withinDay, xpOfRun } from './xpRules';

interface Effort {
  xp: number;
  /** When it was made. It counts for the day on which it began. */
  from: number;
  to: number;
}

export function earnXpOfRun(backEnd: BackEnd, run: Run): void {
  const { accountId, startedAt, seconds } = run;
  earnXp(backEnd, accountId, { xp: xpOfRun(run), from: startedAt, to: startedAt + seconds * SECOND_MS });
}

export function earnXpOfWin(backEnd: BackEnd, accountId: number, startedAt: number, seconds: number): void {
  earnXp(backEnd, accountId, { xp: ONLINE_WIN_XP, from: startedAt, to: startedAt + seconds * SECOND_MS });
}

/** The boost comes on top of the day's limit: it would be worth nothing to those who play most. */
function earnXp(backEnd: BackEnd, accountId: number, { xp, from, to }: Effort): void {
  const day = brasiliaDay(from);
  const credited = withinDay(xp, xpOnDay(backEnd, accountId, day));
  if (credited === 0) return;
  addToDay(backEnd, accountId, day, credited);
  const { boostFrom, boostUntil } = accountLevel(backEnd, accountId);
  const isBoosted = from < boostUntil && to > boostFrom;
  addXp(backEnd, accountId, isBoosted ? credited * 2 : credited);
}

/** Gives what the levels bring that it reaches. */
export function addXp(backEnd: BackEnd, accountId: number, xp: number, { forOldRuns = false } = {}): void {
  backEnd.store.transaction(() => {
    const before = accountLevel(backEnd, accountId);
    const [reached, level] = [levelAt(before.xp), levelAt(before.xp + xp)];
    const boosts = [...before.boosts];
    for (let next = reached + 1; next <= level; next++) {
      noteFirst(backEnd, accountId, next);
      grant(backEnd, accountId, levelReward(next, forOldRuns), `level:${next}`);
      if (boostMinutes(next) > 0 && !forOldRuns) boosts.push(boostMinutes(next));
    }
    const credited = forOldRuns && level > 1 ? level : before.credited;
    saveAccountLevel(backEnd, accountId, { ...before, xp: before.xp + xp, boosts, credited });
  });
}

function noteFirst({ store, clock }: BackEnd, accountId: number, level: number): void {
  store.run`INSERT OR IGNORE INTO level_firsts VALUES (${level}, ${accountId}, ${clock.now()})`;
}
