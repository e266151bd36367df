// Why the ranked queue does not take a player.
import type { BackEnd } from '../../../BackEnd';
import { defineReasons, type Reason } from '../../../http/reasons';
import { dateText } from '../../../time/calendar';
import { canRace, MIN_RUNS, rankedMode } from '../rankedMode';
import { rankedPlayerOf } from '../rankedPlayers';

const reason = defineReasons({
  'rk.no.off': 'O Duelo Ranqueado está fechado agora.',
  'rk.no.guest': 'Entre na sua conta para jogar o Duelo Ranqueado.',
  'rk.no.runs': 'Termine {n} corridas (qualquer modo) para liberar o Duelo Ranqueado.',
  'rk.no.ban': 'Você está fora do Duelo Ranqueado (decisão da equipe).',
  'rk.no.cool': 'Fila bloqueada por abandono até {at@brt}.',
});

export interface Obstacle {
  code: 'off' | 'guest' | 'runs' | 'ban' | 'cool';
  why: Reason;
}

export function queueObstacle(backEnd: BackEnd, accountId: number | null): Obstacle | null {
  if (rankedMode(backEnd) !== 'on') return { code: 'off', why: reason('rk.no.off') };
  if (accountId === null) return { code: 'guest', why: reason('rk.no.guest') };
  const { ban, cooldown } = rankedPlayerOf(backEnd, accountId);
  if (ban) return { code: 'ban', why: reason('rk.no.ban') };
  if (cooldown > backEnd.clock.now()) return { code: 'cool', why: reason('rk.no.cool', { at: dateText(cooldown) }) };
  return canRace(backEnd, accountId) ? null : { code: 'runs', why: reason('rk.no.runs', { n: MIN_RUNS }) };
}
