// Why the ranked queue does not take a player.
import { FREE_DROPS } from '@/group/ranked/duel/duelPromises';
import type { BackEnd } from '../../../BackEnd';
import { defineReasons, type Reason } from '../../../http/reasons';
import type { Limit } from '../../../http/Tally';
import { DAY_MS, dateText, HOUR_MS } from '../../../time/calendar';
import { canRace, MIN_RUNS, rankedMode } from '../rankedMode';
import { type RankedPlayerRow, rankedPlayerOf } from '../rankedPlayers';

const reason = defineReasons({
  'rk.no.off': 'O Duelo Ranqueado está fechado agora.',
  'rk.no.guest': 'Entre na sua conta para jogar o Duelo Ranqueado.',
  'rk.no.runs': 'Termine {n} corridas (qualquer modo) para liberar o Duelo Ranqueado.',
  'rk.no.ban': 'Você está fora do Duelo Ranqueado (decisão da equipe).',
  'rk.no.cool': 'Fila bloqueada por abandono até {at@brt}.',
});

/** A day's duels that came to nothing because the player was gone by then. That happens, but not all day. */
const MISSED: Limit = { max: FREE_DROPS.drops, perMs: DAY_MS, longestWaitMs: HOUR_MS };
const missedBy = (accountId: number) => `missed duels ${accountId}`;

export function noteMissedDuel({ tally }: BackEnd, accountId: number): void {
  tally.add(missedBy(accountId), MISSED.perMs);
}

/** After a warning, or too many missed duels. */
export function shutUntil({ tally, clock }: BackEnd, { accountId, cooldown }: RankedPlayerRow): number {
  const waitMs = tally.waitMs(missedBy(accountId), MISSED);
  return waitMs > 0 ? Math.max(cooldown, clock.now() + waitMs) : cooldown;
}

export interface Obstacle {
  code: 'off' | 'guest' | 'runs' | 'ban' | 'cool';
  why: Reason;
}

export function queueObstacle(backEnd: BackEnd, accountId: number | null): Obstacle | null {
  if (rankedMode(backEnd) !== 'on') return { code: 'off', why: reason('rk.no.off') };
  if (accountId === null) return { code: 'guest', why: reason('rk.no.guest') };
  const row = rankedPlayerOf(backEnd, accountId);
  if (row.ban) return { code: 'ban', why: reason('rk.no.ban') };
  const at = shutUntil(backEnd, row);
  if (at > backEnd.clock.now()) return { code: 'cool', why: reason('rk.no.cool', { at: dateText(at) }) };
  return canRace(backEnd, accountId) ? null : { code: 'runs', why: reason('rk.no.runs', { n: MIN_RUNS }) };
}
