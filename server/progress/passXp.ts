// XP for whichever season pass is open, or was on the day that brought it.
import type { BackEnd } from '../BackEnd';
import { addClassicXp } from './pass/classicPass';
import { addSeasonXp, runningSeason, saveSeasonPass, seasonPassOf } from './passe2/seasonPass';

export function addPassXp(backEnd: BackEnd, accountId: number, xp: number, at = backEnd.clock.now()): void {
  const season = runningSeason(backEnd, at);
  if (season) {
    const pass = seasonPassOf(backEnd, accountId, season);
    addSeasonXp(pass, xp);
    saveSeasonPass(backEnd, pass);
  } else addClassicXp(backEnd, accountId, xp);
}
