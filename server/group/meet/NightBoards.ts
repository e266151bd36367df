// The boards of the running meet, which all its rooms share. They are read anew only when somebody has done better.
import { MEET_PLACES, type MeetBoard, type MeetResult, type MeetRoom, type MeetTrial } from '@/group/meet/meetRecords';
import { findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { logFault } from '../../status/logFault';
import { boardOf, enterBest, type Ranking, rankingOf, wipeBests } from './meetBests';
import type { Meet } from './meetCalendar';

export class NightBoards {
  /** Grows with each change. */
  version = 0;
  private readonly rankings = new Map<MeetTrial, Ranking>();

  constructor(
    private readonly backEnd: BackEnd,
    private readonly meet: Meet,
  ) {}

  /** Keeps the results of a heat, and answers them with their places in the night, and whether each is a best. */
  enter(results: ReadonlyMap<number, MeetResult>): Map<number, MeetResult> {
    try {
      const bests = this.backEnd.store.transaction(() => this.keepBests(results));
      this.changed();
      return new Map(
        [...results].map(([accountId, result]) => {
          const pos = this.ranking(result.prova).ranks.get(accountId)?.pos;
          return [accountId, result.ok ? { ...result, rec: bests.has(accountId), pos } : result];
        }),
      );
    } catch (error) {
      logFault(this.backEnd, "A heat's results could not be written.", error);
      return new Map([...results].map(([id, { prova }]) => [id, { ok: false, prova, why: 'cofre' }]));
    }
  }

  /** Answers whose result was their best of the night. */
  private keepBests(results: ReadonlyMap<number, MeetResult>): ReadonlySet<number> {
    const { backEnd, meet } = this;
    const bests = new Set<number>();
    for (const [accountId, { ok, prova, time, pts }] of results) {
      // The account may be gone since it drove.
      if (!ok || !findAccountById(backEnd, accountId)) continue;
      if (enterBest(backEnd, meet, prova, { accountId, value: pts ?? time ?? 0 })) bests.add(accountId);
    }
    return bests;
  }

  wipe(accountId: number): void {
    wipeBests(this.backEnd, this.meet, accountId);
    this.changed();
  }

  boardFor(accountId: number): MeetBoard {
    const [trial, drift] = MEET_PLACES[this.meet.local];
    return boardOf(this.ranking(trial), drift && this.ranking(drift), accountId);
  }

  bestsFor(accountId: number): Pick<MeetRoom['me'], 'best' | 'rank' | 'dbest' | 'drank'> {
    const { me, drift } = this.boardFor(accountId);
    return { best: me?.t ?? 0, rank: me?.pos ?? 0, dbest: drift?.me?.p ?? 0, drank: drift?.me?.pos ?? 0 };
  }

  private changed(): void {
    this.version++;
    this.rankings.clear();
  }

  private ranking(trial: MeetTrial): Ranking {
    const ranking = this.rankings.get(trial) ?? rankingOf(this.backEnd, this.meet, trial);
    this.rankings.set(trial, ranking);
    return ranking;
  }
}
