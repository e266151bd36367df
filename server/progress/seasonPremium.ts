// Whether an account has Premium in whichever season pass is open: it shows beside the name.
import type { BackEnd } from '../BackEnd';
import { classicPassOf } from './pass/classicPass';
import { hasPremium, runningSeason, seasonPassOf } from './passe2/seasonPass';

export function hasSeasonPremium(backEnd: BackEnd, accountId: number): boolean {
  const season = runningSeason(backEnd);
  return season ? hasPremium(seasonPassOf(backEnd, accountId, season)) : classicPassOf(backEnd, accountId).premium;
}
