// The drivers of a decided duel: who of them won, and who did not see it through.
import type { BackEnd } from '../../../BackEnd';
import type { Racer } from '../../../online/race/Racer';
import type { Team } from './duelRules';
import type { ResultFlags, Run } from './rankedResults';

/** Rivals who left before they got this far never came. */
const NO_SHOW_METRES = 100;

export interface Driver {
  accountId: number;
  team: Team;
  ticket: string;
  /** The device, or empty when it tells none. */
  dev: string;
  racer: Racer;
  place: number;
  /** Sent off for standing still. */
  isIdle: boolean;
  /** They never heard of the duel. */
  isUnaware: boolean;
}

export const sideOf = (drivers: readonly Driver[], side: Team) => drivers.filter(({ team }) => team === side);

/** Time counts less the better, so it is turned round. */
const reached = ({ racer }: Driver) => (racer.reason === 'finish' ? -racer.time : Math.floor(racer.driven));

/** A side is as good as its best. When those are level, the places of all count, and then the first one's. */
export function winnerOf(drivers: readonly Driver[]): Team {
  const [first] = drivers;
  const other: Team = first.team === 0 ? 1 : 0;
  const [rival] = sideOf(drivers, other);
  const isLevel = rival.racer.reason === first.racer.reason && reached(rival) === reached(first);
  const score = (side: Team) => sideOf(drivers, side).reduce((sum, { place }) => sum + drivers.length + 1 - place, 0);
  return isLevel && score(other) > score(first.team) ? other : first.team;
}

export function flagsOf({ racer, isIdle }: Driver): ResultFlags {
  if (racer.reason !== 'left') return {};
  if (isIdle) return { afk: true };
  if (racer.isImpossible) return { cheat: true };
  return racer.isCutOff ? { dc: true } : { left: true };
}

export function runOf(racer: Racer): Run {
  const { id, d, time, out, finished, reason, model } = racer.standing(0);
  return { id, d, time, out, finished, reason, model };
}

/** Rivals whose accounts were deleted since are missing here, but they did come. */
export function neverCame(drivers: readonly Driver[]): boolean {
  return drivers.length > 0 && drivers.every(({ racer }) => racer.reason === 'left' && racer.driven < NO_SHOW_METRES);
}

export function shareDevice({ settings }: BackEnd, drivers: readonly Driver[]): boolean {
  const devices = drivers.map(({ dev }) => dev).filter(Boolean);
  return !settings.sameDeviceDuels && new Set(devices).size < devices.length;
}
