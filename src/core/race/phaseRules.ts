/** What a tournament's settings make of the traffic and the police in its phases. Any other race is left as it is. */
import type { Game } from '../Game';

type Match = Pick<Game, 'online'>;

const TRAFFIC = { pouco: 0.6, normal: 1, muito: 1.5 } as const;
/** Of the wait for the next patrol. */
const PATROL_WAIT = { sem: 1, normal: 1, muita: 0.5 } as const;

const rulesOf = ({ online }: Match) => online.match?.tn?.cfg;

export function tnTrafficScale(game: Match): number {
  return TRAFFIC[rulesOf(game)?.traffic ?? 'normal'];
}

export function tnPatrolWait(game: Match): number {
  return PATROL_WAIT[rulesOf(game)?.police ?? 'normal'];
}

export function tnHasPolice(game: Match): boolean {
  return rulesOf(game)?.police !== 'sem';
}

export function tnHasHeli(game: Match): boolean {
  return rulesOf(game)?.heli !== false && tnHasPolice(game);
}
