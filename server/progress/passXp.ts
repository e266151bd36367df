// XP for whichever season pass is open.
import type { BackEnd } from '../BackEnd';
import { addClassicXp, classicPassOpen } from './pass/classicPass';
import { addSeasonXp, runningSeason, saveSeasonPass, seasonPassOf } from './passe2/seasonPass';

export function addPassXp(backEnd: BackEnd, accountId: number, xp: number): void {
  const season = runningSeason(backEnd);
  if (season) {
    const pass = seasonPassOf(backEnd, accountId, season);
    addSeasonXp(pass, xp);
    saveSeasonPass(backEnd, pass);
  } else if (classicPassOpen(backEnd)) addClassicXp(backEnd, accountId, xp);
}
