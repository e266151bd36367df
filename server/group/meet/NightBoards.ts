// The boards of the running meet, which all its rooms share. They are read anew only when somebody has done better.
import { MEET_PLACES, type MeetBoard, type MeetResult, type MeetRoom, type MeetTrial } from '@/group/meet/meetRecords';
import { findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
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

  /**
   * Keeps the results of a heat, and answers them with their places: in the night, and whether it is a best. An account
   * may be gone since it drove.
   */
  enter(results: ReadonlyMap<number, MeetResult>): Map<number, MeetResult> {
    const { backEnd, meet } = this;
    try {
      const bests = backEnd.store.transaction(
        () =>
          new Set(
            [...results].flatMap(([accountId, { ok, prova, time, pts }]) =>
              ok &&
              findAccountById(backEnd, accountId) &&
              enterBest(backEnd, meet, prova, { accountId, value: pts ?? time ?? 0 })
                ? [accountId]
                : [],
            ),
          ),
      );
      this.changed();
      return new Map(
        [...results].map(([accountId, result]) => {
          const pos = this.ranking(result.prova).ranks.get(accountId)?.pos;
          return [accountId, result.ok ? { ...result, rec: bests.has(accountId), pos } : result];
        }),
      );
    } catch (error) {
      console.error(error);
      return new Map([...results].map(([id, { prova }]) => [id, { ok: false, prova, why: 'cofre' }]));
    }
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
