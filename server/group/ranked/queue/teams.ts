// Who meets whom: players close in points, and the less close the longer they have waited. A party stays together.
import { SECOND_MS } from '../../../time/calendar';

export const TEAM_SIZES: readonly number[] = [1, 2, 3, 4];

/** How far apart in points two may be after such a wait. */
const BANDS = [
  { afterMs: 60 * SECOND_MS, pr: 600 },
  { afterMs: 20 * SECOND_MS, pr: 250 },
  { afterMs: 0, pr: 100 },
] as const;
/** Every way to share out more than these would take too long to try. */
const MOST_CONSIDERED = 9;

/** One player, or a party. */
export interface Unit {
  /** On average. */
  pr: number;
  size: number;
  since: number;
}

export const bandAfter = (waitedMs: number): number => BANDS.find(({ afterMs }) => waitedMs >= afterMs)?.pr ?? 0;

export function acceptEachOther(a: Pick<Unit, 'pr' | 'since'>, b: Pick<Unit, 'pr' | 'since'>, now: number): boolean {
  return Math.abs(a.pr - b.pr) <= bandAfter(now - Math.max(a.since, b.since));
}

export type Teams<Member extends Unit> = [Member[], Member[]];

/** Two even teams around whoever has waited longest of those for whom there are enough others; null without any. */
export function formTeams<Member extends Unit>(
  waiting: readonly Member[],
  size: number,
  now: number,
): Teams<Member> | null {
  for (const [index, first] of waiting.entries()) {
    const others = waiting.slice(index + 1).filter((other) => acceptEachOther(first, other, now));
    const teams = mostEven([[first], []], others.slice(0, MOST_CONSIDERED), size);
    if (teams) return teams;
  }
  return null;
}

const playersIn = (team: readonly Unit[]) => team.reduce((sum, unit) => sum + unit.size, 0);
const pointsOf = (team: readonly Unit[]) => team.reduce((sum, { pr, size }) => sum + pr * size, 0);
const unevenness = ([a, b]: Teams<Unit>) => Math.abs(pointsOf(a) - pointsOf(b));

function mostEven<Member extends Unit>(
  teams: Teams<Member>,
  others: readonly Member[],
  size: number,
): Teams<Member> | null {
  const [a, b] = teams;
  if (playersIn(a) > size || playersIn(b) > size) return null;
  if (playersIn(a) === size && playersIn(b) === size) return teams;
  const [next, ...rest] = others;
  if (!next) return null;
  const ways = [
    mostEven([[...a, next], b], rest, size),
    mostEven([a, [...b, next]], rest, size),
    mostEven(teams, rest, size),
  ].filter((way) => way !== null);
  return ways.sort((one, other) => unevenness(one) - unevenness(other))[0] ?? null;
}
