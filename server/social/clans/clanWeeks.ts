// What the members drive for their clan, and the ranking of the week that it makes. A week begins on Monday.
import type { ClanListEntry, ClanMember } from '@/social/clans/clanRecords';
import type { BackEnd } from '../../BackEnd';
import { sameForAll } from '../../store/sameForAll';
import { DAY_MS, SECOND_MS, weekOf } from '../../time/calendar';
import { clanOf, memberCount } from './clans';

const POINTS = { metresForOne: 100, ofWin: 50 } as const;
const MOST_LISTED = 50;
/** The last week stays for whoever comes with a late run. */
const KEPT_MS = 14 * DAY_MS;

/** Counts a run's metres, or a win online, for the clan of whoever drove. */
export function driveForClan(
  backEnd: BackEnd,
  {
    accountId,
    startedAt,
    metres = 0,
    wins = 0,
  }: { accountId: number; startedAt: number; metres?: number; wins?: number },
): void {
  const clan = clanOf(backEnd, accountId);
  if (!clan) return;
  backEnd.store.run`
    INSERT INTO clan_weeks VALUES (${clan.id}, ${weekOf(startedAt)}, ${accountId}, ${metres}, ${wins})
    ON CONFLICT DO UPDATE SET metres = metres + excluded.metres, wins = wins + excluded.wins`;
}

/** The points of former members still count for the clan. */
export function weekOfClan({ store, clock }: BackEnd, clanId: number): { week: number; weekM: number } {
  const sums = store.get<{ week: number; weekM: number }>`
    SELECT COALESCE(SUM(CAST(metres / ${POINTS.metresForOne} AS INTEGER) + ${POINTS.ofWin} * wins), 0) AS week, COALESCE(SUM(metres), 0) AS week_m
    FROM clan_weeks WHERE clan_id = ${clanId} AND week = ${weekOf(clock.now())}`;
  return sums ?? { week: 0, weekM: 0 };
}

/** The best of the week first. */
export function membersOf({ store, clock }: BackEnd, clanId: number): ClanMember[] {
  return store.all`
    SELECT name AS n, members.role AS r, COALESCE(CAST(metres / ${POINTS.metresForOne} AS INTEGER) + ${POINTS.ofWin} * wins, 0) AS pts
    FROM clan_members AS members JOIN accounts ON accounts.id = members.account_id
    LEFT JOIN clan_weeks AS weeks
      ON weeks.clan_id = members.clan_id AND weeks.account_id = members.account_id AND week = ${weekOf(clock.now())}
    WHERE members.clan_id = ${clanId} ORDER BY pts DESC, joined_at, members.account_id`;
}

/** Every clan in the order of the week. */
const weekRanking = sameForAll(
  ({ store, clock }) =>
    store.all<Omit<ClanListEntry, 'n'> & { foldedName: string }>`
    WITH points AS (
      SELECT clan_id, SUM(CAST(metres / ${POINTS.metresForOne} AS INTEGER) + ${POINTS.ofWin} * wins) AS pts, SUM(metres) AS metres
      FROM clan_weeks WHERE week = ${weekOf(clock.now())} GROUP BY clan_id
    )
    SELECT id, name, folded_name, tag, color, icon, "join", COALESCE(pts, 0) AS pts,
      ROW_NUMBER() OVER (ORDER BY pts DESC, metres DESC, id) AS pos
    FROM clans LEFT JOIN points ON clan_id = id ORDER BY pos`,
  SECOND_MS,
);

/** The week's ranking, or the clans in it whose name or tag holds the text, with their places. */
export function clanRanking(backEnd: BackEnd, foldedText: string): ClanListEntry[] {
  return weekRanking(backEnd)
    .filter(({ foldedName, tag }) => foldedName.includes(foldedText) || tag.toLowerCase().includes(foldedText))
    .slice(0, MOST_LISTED)
    .map(({ foldedName: _, ...clan }) => ({ ...clan, n: memberCount(backEnd, clan.id) }));
}

export function forgetOldWeeks({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM clan_weeks WHERE week < ${weekOf(clock.now() - KEPT_MS)}`;
}
