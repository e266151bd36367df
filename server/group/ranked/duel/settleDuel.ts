// The result of a duel for all its players at once: points, tier, shields, warnings and prizes, in one transaction.
// Nobody is told of it before it is written.
import { TIER_FROM } from '@/account/ranking/rankTiers';
import { mean } from '@/base/collections/samples';
import { FREE_DROPS } from '@/group/ranked/duel/duelPromises';
import type { RankedMsg, RankedOutcome, RankedReason } from '@/group/ranked/rankedRecords';
import { findAccountById } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import { countWin, isShort } from '../../../online/race/wins';
import { clanOf } from '../../../social/clans/clans';
import { MINUTE_MS } from '../../../time/calendar';
import { heightOf, POINTS, type Step } from '../ladder';
import { type RankedPlayerRow, rankedPlayerOf, rankedSeason, setPoints, stepOf } from '../rankedPlayers';
import { type Driver, flagsOf, neverCame, runOf, shareDevice, sideOf } from './drivers';
import { pointsOfLeaving, pointsOfLoss, pointsOfWin, TEAM_BONUSES } from './duelPoints';
import { payDuel } from './duelPrizes';
import type { Team } from './duelRules';
import { type DuelResult, duelsToday, type ResultFlags, resultMsg, saveDuel } from './rankedResults';

/** How long the queue is shut after each warning of a day. */
const SHUT_MINUTES = [5, 15, 60] as const;
const SHIELDS_OF_A_TIER = 2;
/** Of a day: so many wins over rivals who never came, or were out at once, bring points. Made-up ones lift anybody. */
const QUICK_WINS = 5;

export interface Duel {
  id: string;
  /** Players a side. */
  size: number;
  goal: number;
  winner: Team;
  startedAt: number;
  seconds: number;
  verdict: RankedReason | null;
}

/** A driver as the duel found them. */
interface Entry {
  driver: Driver;
  row: RankedPlayerRow;
  /** The points before it. */
  pr: number;
  flags: ResultFlags;
}

type Today = ReturnType<typeof duelsToday>;
type Change = { points: number } & Pick<RankedOutcome, 'mvp' | 'sq' | 'standout' | 'strike'>;

/** Answers what each driver is to be told. */
export function settleDuel(backEnd: BackEnd, duel: Duel, drivers: readonly Driver[]) {
  return backEnd.store.transaction(() => {
    const entries = drivers
      .filter(({ accountId }) => findAccountById(backEnd, accountId))
      .map((driver): Entry => {
        const row = rankedPlayerOf(backEnd, driver.accountId);
        return { driver, row, pr: row.pr, flags: flagsOf(driver) };
      });
    const isVoid = shareDevice(backEnd, drivers);
    const outcomes = entries.map((own) =>
      isVoid || own.driver.isUnaware ? annulled(backEnd, own) : outcomeOf(backEnd, duel, own, entries),
    );
    if (!isVoid) countWins(backEnd, duel, drivers, entries, outcomes);

    const verdict = isVoid ? null : duel.verdict;
    const results = entries.map(({ driver, flags }, index): DuelResult => {
      const { accountId, ticket, team, place, racer } = driver;
      return { accountId, ticket, team, place, run: runOf(racer), outcome: outcomes[index], flags };
    });
    const { id, size } = duel;
    saveDuel(backEnd, { id, season: rankedSeason(backEnd), size, verdict }, results);
    return entries.map(({ driver }, index): [Driver, RankedMsg] => [driver, resultMsg(id, results[index], verdict)]);
  });
}

function annulled(backEnd: BackEnd, { row }: Entry): RankedOutcome {
  const { tier, div, pr } = stepOf(backEnd, row);
  return { tier, div, pr, won: false, void: true, before: pr, delta: 0 };
}

function outcomeOf(backEnd: BackEnd, duel: Duel, own: Entry, entries: readonly Entry[]): RankedOutcome {
  const { driver, row, pr: before } = own;
  const { accountId, team, racer } = driver;
  const today = duelsToday(backEnd, accountId).filter(({ outcome }) => !outcome.void);
  const won = team === duel.winner && racer.reason !== 'left';
  const rivals = entries.filter((each) => each.driver.team !== team).map((each) => each.driver);
  const wo = (won && neverCame(rivals)) || undefined;
  const quick = wo || (won && isShort(duel.seconds)) || undefined;
  const bringsPoints = !quick || today.filter(({ outcome }) => outcome.quick).length < QUICK_WINS;
  const change = won ? winOf(backEnd, own, entries) : lossOf(duel, own, entries, today);
  const { points, ...marks }: Change = bringsPoints ? change : { points: 0 };

  row.games++;
  row.wins += Number(won);
  row.streak = won ? Math.max(0, row.streak) + 1 : Math.min(0, row.streak) - 1;
  if (marks.strike) row.cooldown = backEnd.clock.now() + shutMs(today);
  const moved = move(backEnd, row, points, { isShielded: !marks.strike });
  const { tier, div, pr } = moved.step;
  const paid = marks.strike ? {} : payDuel(backEnd, accountId, { id: duel.id, won, tier, streak: row.streak, today });
  return { won, wo, quick, before, delta: pr - before, pr, tier, div, ...moved.marks, ...marks, ...paid };
}

/** To the new points. A shield stops a fall at the lower edge of the tier, and each climb brings new ones. */
function move(backEnd: BackEnd, row: RankedPlayerRow, points: number, { isShielded }: { isShielded: boolean }) {
  const before = stepOf(backEnd, row);
  const edge = TIER_FROM[before.tier];
  const shield = isShielded && row.shields > 0 && edge > POINTS.floor && row.pr + points < edge;
  if (shield) row.shields--;
  const step: Step = setPoints(backEnd, row, Math.max(POINTS.floor, shield ? edge : row.pr + points));
  const climb = heightOf(step.tier) - heightOf(before.tier);
  if (climb <= 0) return { step, marks: { shield: shield || undefined, demo: climb < 0 || undefined } };
  row.shields = SHIELDS_OF_A_TIER;
  setPoints(backEnd, row, row.pr);
  return { step, marks: { promo: true, shields: SHIELDS_OF_A_TIER } };
}

function winOf(backEnd: BackEnd, own: Entry, entries: readonly Entry[]): Change {
  const { team, accountId, place, racer } = own.driver;
  const mates = entries.map(({ driver }) => driver).filter((each) => each.team === team && each !== own.driver);
  const mvp = mates.length > 0 && mates.every((mate) => mate.place > place);
  const clan = clanOf(backEnd, accountId)?.id;
  const sq = {
    alive: mates.length > 0 && (racer.reason === 'finish' || racer.reason === 'end'),
    group: mates.some((mate) => backEnd.parties.unites(accountId, mate.accountId)),
    clan: clan !== undefined && mates.some((mate) => clanOf(backEnd, mate.accountId)?.id === clan),
  };
  const earned = TEAM_BONUSES.filter((bonus) => sq[bonus]);
  const { points, add } = pointsOfWin(own.pr, ratingAgainst(own, entries), { mvp, team: earned });
  return { points, mvp: mvp || undefined, sq: earned.length > 0 ? { add, ...sq } : undefined };
}

function lossOf({ goal }: Duel, own: Entry, entries: readonly Entry[], today: Today): Change {
  const { left, afk, cheat, dc } = own.flags;
  const drops = today.filter(({ flags }) => flags.dc).length;
  if (left || afk || cheat || (dc && drops >= FREE_DROPS.drops)) return { points: pointsOfLeaving(), strike: true };
  const { team, place, racer } = own.driver;
  const isBestOf = (side: readonly Entry[]) => side.every(({ driver }) => driver.place >= place);
  const mates = entries.filter(({ driver }) => driver.team === team);
  const rivals = entries.filter(({ driver }) => driver.team !== team);
  const standout = mates.length > 1 && isBestOf(mates) && rivals.some(({ driver }) => driver.place > place);
  const share = racer.driven / goal;
  const points = pointsOfLoss(own.pr, ratingAgainst(own, entries), { share, standout });
  return { points, standout: standout || undefined };
}

/** The mean of the other side. */
function ratingAgainst(own: Entry, entries: readonly Entry[]): number {
  const rivals = entries.filter(({ driver }) => driver.team !== own.driver.team);
  return rivals.length === 0 ? own.pr : mean(rivals.map(({ pr }) => pr));
}

function shutMs(today: Today): number {
  const before = today.filter(({ outcome }) => outcome.strike).length;
  return SHUT_MINUTES[Math.min(before, SHUT_MINUTES.length - 1)] * MINUTE_MS;
}

/**
 * For the board of wins, where each winner has beaten the whole other side. One that does not count there is not
 * spoken of: beside the points that it brought, that would read like a contradiction.
 */
function countWins(
  backEnd: BackEnd,
  { winner, startedAt, seconds }: Duel,
  drivers: readonly Driver[],
  entries: readonly Entry[],
  outcomes: readonly RankedOutcome[],
): void {
  const losers = sideOf(drivers, winner === 0 ? 1 : 0).map(({ racer }) => racer);
  entries.forEach(({ driver: { racer } }, index) => {
    if (!outcomes[index].won) return;
    const winWhy = countWin(backEnd, {
      winner: racer,
      racers: [racer, ...losers],
      startedAt,
      seconds,
      withMark: false,
    });
    if (!winWhy) outcomes[index].winBoard = true;
  });
}
