// A tournament as its page shows it to one player.
import { clamp } from '@/base/maths';
import { CAR_PACKS } from '@/cars/catalogue/modelIds';
import type { PodiumPlace, Tournament, TournamentState } from '@/group/tournaments/tournamentRecords';
import { type Account, accountById, NAMELESS } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { cutsOf, PRIZES, TOURNAMENT } from './tournamentRules';
import { countEntries, isEntered, podiumOf, type StoredTournament } from './tournaments';

const [, second, third, fourth, fifth] = PRIZES.places;

export function stateOf({ state, openAt }: StoredTournament, now: number): TournamentState {
  return state === 'agendado' && now >= openAt ? 'aberto' : state;
}

/** The sizes of the field after each phase: as they are, or as they would be with that many drivers. */
export function plannedCuts({ state, cuts, max }: StoredTournament, drivers: number): number[] {
  return state === 'agendado' ? cutsOf(clamp(drivers || max, TOURNAMENT.fewestDrivers, max)) : cuts;
}

export function namedPodium(backEnd: BackEnd, id: number): PodiumPlace[] {
  return podiumOf(backEnd, id, TOURNAMENT.podium).map(({ accountId, place }) => ({
    place,
    name: accountById(backEnd, accountId).name,
  }));
}

export function ownerName(backEnd: BackEnd, { accountId }: StoredTournament): string {
  return accountId === null ? NAMELESS : accountById(backEnd, accountId).name;
}

export function tournamentPage(backEnd: BackEnd, tournament: StoredTournament, viewer: Account | null): Tournament {
  const { id, title, at, openAt, max, pub, cfg, car, passwordHash, accountId } = tournament;
  const n = countEntries(backEnd, id);
  const podium = namedPodium(backEnd, id);
  const carName = Object.values(CAR_PACKS).find(({ item }) => item === car)?.name ?? '';
  return {
    id: String(id),
    title,
    owner: ownerName(backEnd, tournament),
    st: stateOf(tournament, backEnd.clock.now()),
    at,
    openAt,
    n,
    max,
    cfg,
    pw: passwordHash !== null,
    pub,
    inscrito: viewer !== null && isEntered(backEnd, id, viewer.id),
    dono: viewer?.id === accountId,
    prize: { car, carName, p2: second.gems, p3: third.gems, p4: fourth.instead, p5: fifth.instead },
    podium: podium.length > 0 ? podium : undefined,
    cuts: plannedCuts(tournament, n),
  };
}
