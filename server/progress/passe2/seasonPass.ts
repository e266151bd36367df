// An account's second pass in the running season: how it stands, what its cells give, and who has Premium.
import { PASSE2_CONFIG } from '@/progress/pass/passe2/passe2Config';
import type { CellState, Passe2Cell } from '@/progress/pass/passe2/passe2Records';
import type { PassReward } from '@/progress/pass/passRecords';
import type { BackEnd } from '../../BackEnd';
import { isMember } from '../../shop/club/clubs';
import { switchOn } from '../../status/switches';
import { classicPassOf } from '../pass/classicPass';
import { CLASSIC } from '../pass/classicTracks';
import { newPass, type Pass, savePass, standing, storedPass, XP_PER_LEVEL } from '../pass/passes';
import { type Haul, pay } from '../pass/passPay';
import { FIRST_SEASON, type Season, seasonAt } from './seasonCalendar';
import { insteadOfHeld, levelReward, type Side } from './seasonRewards';

const { tiers, plusLevels, skipLevels, xpBoost } = PASSE2_CONFIG;
export const LEVELS: readonly number[] = Array.from({ length: tiers }, (_, i) => i + 1);
const SIDES: readonly Side[] = ['free', 'prem'];
const TRACK_OF = { free: 'free', prem: 'premium' } as const;

export interface SeasonPass extends Pass {
  accountId: number;
  season: Season;
  /** Now a member of the club, which opens the premium track of every season. */
  member: boolean;
}

/** Null while the second pass is off. */
export function runningSeason(backEnd: BackEnd, at = backEnd.clock.now()): Season | null {
  return switchOn(backEnd, 'passe2') ? seasonAt(at) : null;
}

/** A guest sees an empty one. */
export function seasonPassOf(backEnd: BackEnd, accountId: number | null, season: Season): SeasonPass {
  if (accountId === null) return { ...newPass(), accountId: 0, season, member: false };
  const stored = storedPass(backEnd, accountId, season.key);
  const isFirst = season.key === FIRST_SEASON.key;
  const pass = stored ?? (isFirst ? fromClassicPass(backEnd, accountId) : newPass());
  return { ...pass, accountId, season, member: isMember(backEnd, accountId) };
}

/** The first season takes over the levels and Premium. What the classic pass owes stays to be collected there. */
function fromClassicPass(backEnd: BackEnd, accountId: number): Pass {
  const classic = classicPassOf(backEnd, accountId);
  const { tier, earned } = standing(classic, CLASSIC.levels);
  const xp = Math.min(classic.xp, CLASSIC.levels * XP_PER_LEVEL);
  const bought = tier - earned;
  return {
    ...newPass(),
    xp,
    bought,
    converted: xp + bought * XP_PER_LEVEL,
    premium: classic.premium,
    inherited: classic.premium,
  };
}

export function saveSeasonPass(backEnd: BackEnd, pass: SeasonPass): void {
  const clubTier = pass.member ? tierOf(pass) : pass.clubTier;
  savePass(backEnd, pass.accountId, pass.season.key, { ...pass, clubTier });
}

export const tierOf = (pass: Pass) => standing(pass, tiers).tier;

export const hasPremium = ({ premium, member }: SeasonPass) => premium || member;

/** With the bonus of Premium. */
export function addSeasonXp(pass: SeasonPass, xp: number): void {
  const percent = pass.plus ? xpBoost.plus : hasPremium(pass) ? xpBoost.premium : 0;
  pass.xp += Math.round(xp * (1 + percent / 100));
}

/** How many levels come with each purchase: no more than the season still has for this player. */
export function levelsWith(pass: Pass) {
  const left = tiers - tierOf(pass);
  const [plus, skip] = [Math.min(left, plusLevels), Math.min(left, skipLevels)];
  return { premium: 0, plus, up: plus, skip } as const;
}

function stateOf(pass: SeasonPass, level: number, side: Side, reward: PassReward): CellState {
  const { tier, earned } = standing(pass, tiers);
  if (pass.claimed[TRACK_OF[side]].includes(level)) return 'claimed';
  // What was reached as a member of the club stays open after it.
  if (side === 'prem' && !hasPremium(pass) && level > pass.clubTier) return 'locked';
  if (level > tier) return 'future';
  return reward.gold && level > earned ? 'wait' : 'ready';
}

export function cellOf(pass: SeasonPass, level: number): Passe2Cell {
  const { id } = pass.season;
  const free = levelReward(id, level, 'free');
  const prem = levelReward(id, level, 'prem');
  return {
    t: level,
    free,
    prem,
    fs: stateOf(pass, level, 'free', free),
    ps: stateOf(pass, level, 'prem', prem),
  };
}

export function collectAll(backEnd: BackEnd, pass: SeasonPass, haul: Haul): void {
  for (const level of LEVELS) {
    for (const side of SIDES) collectCell(backEnd, pass, level, side, haul);
  }
}

/** Answers the state in which the cell was found, and pays it when that was "ready". */
export function collectCell(backEnd: BackEnd, pass: SeasonPass, level: number, side: Side, haul: Haul): CellState {
  const reward = levelReward(pass.season.id, level, side);
  const state = stateOf(pass, level, side, reward);
  if (state !== 'ready') return state;
  pass.claimed[TRACK_OF[side]].push(level);
  const why = `passe2:${pass.season.key}:${side}:${level}` as const;
  pay(backEnd, pass.accountId, reward, { why, haul, insteadOf: insteadOfHeld });
  haul.n++;
  return state;
}
