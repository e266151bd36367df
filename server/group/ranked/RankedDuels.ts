// All ranked duels: their queues, those that run, and the way back into one for whoever was cut off.
import type { BackEnd } from '../../BackEnd';
import { worded } from '../../http/reasons';
import type { Heard } from '../../online/frames/clientFrames';
import type { Entrant, Player } from '../../online/Player';
import type { Race } from '../../online/race/Race';
import { type Duty, dutyOf } from '../../sockets/service';
import { saveDrop } from './duel/dropReports';
import type { RankedDuel } from './duel/RankedDuel';
import { resultFor } from './duel/rankedResults';
import { queueObstacle } from './queue/queueObstacle';
import { RankedQueue } from './queue/RankedQueue';
import { TEAM_SIZES } from './queue/teams';
import { rankedPlayerOf } from './rankedPlayers';

/**
 * A search goes from join into the queue of its size, which hands a finished pairing to the start
 * callback; from there the duel is found by its id until its race is over and its result is
 * written.
 */
export class RankedDuels {
  /** By the players a side. */
  private readonly queues = new Map<number, RankedQueue>();
  /**
   * By the duel's id. An entry outlasts its race while the store has not taken the result, so that
   * due can try again.
   */
  private readonly running = new Map<string, { duel: RankedDuel; race: Race }>();

  constructor(private readonly backEnd: BackEnd) {}

  /** How many wait, by size: "ranked-1". */
  get waiting(): [string, number][] {
    return [...this.queues].map(([size, { count }]) => [`ranked-${size}`, count]);
  }

  join(entrant: Entrant, { size, dev = '', dq, grp }: Heard<'queue'>, now: number): void {
    const { accountId, player } = entrant;
    // Saved before any refusal, so the report is kept even when the player may not queue.
    if (accountId !== null) saveDrop(this.backEnd, accountId, dq);
    const obstacle = queueObstacle(this.backEnd, accountId);
    if (obstacle) player.send({ t: 'rk', a: 'err', code: obstacle.code, ...worded({ text: obstacle.why }) });
    // The size comes from the client and must be checked before queueFor, which would make a queue
    // for any number.
    if (obstacle || accountId === null || !TEAM_SIZES.includes(size)) return;
    const { pr } = rankedPlayerOf(this.backEnd, accountId);
    this.queueFor(size).join({ entrant, accountId, dev }, pr, now, grp);
  }

  /** The ticket proves who it is, also after a restart of ours: then there may be a result, but no race. */
  takeBack(player: Player, { id, rt, dq }: Heard<'rkback'>, now: number): void {
    const { backEnd } = this;
    const { duel, race } = this.running.get(id) ?? {};
    const holder = duel?.holderOf(rt);
    if (duel && race && holder && !race.over) {
      const { accountId, entrant } = holder;
      saveDrop(backEnd, accountId, dq);
      // Ends here when the connection cannot be resumed, or when the player is back in the race.
      // Only a resumed player whose place is no longer kept goes on to the stored result.
      if (!backEnd.relay.resume(player, entrant, now) || duel.takeBack(race, accountId, player, now)) return;
    }
    // Without a result the answer is ok: 0 and nothing follows.
    const result = resultFor(backEnd, id, rt);
    player.send({ t: 'rk', a: 'back', ok: result ? 1 : 0, fin: result ? 1 : undefined });
    if (!result) return;
    player.send({ t: 'rk', ...result.message });
    player.send({ t: 'standings', list: result.standings, over: true });
  }

  /**
   * Empty queues and races still under way ask for no work.
   */
  *due(): Iterable<Duty> {
    for (const queue of this.queues.values()) if (queue.count > 0) yield dutyOf(queue);
    for (const [id, { duel, race }] of this.running) {
      // From here on takeBack finds no duel and answers from the stored result.
      if (race.over && duel.isWritten) this.running.delete(id);
      else if (race.over) yield { of: duel, links: race.links, work: (now) => duel.tryAgain(now) };
    }
  }

  private queueFor(size: number): RankedQueue {
    const start = (duel: RankedDuel, now: number) => {
      const race = this.backEnd.relay.startRace({ mode: 'finish', entrants: duel.entrants, contest: duel }, now);
      this.running.set(duel.id, { duel, race });
    };
    // Made at the first search of a size and kept from then on, even when it runs empty.
    const queue = this.queues.get(size) ?? new RankedQueue(this.backEnd, size, start);
    this.queues.set(size, queue);
    return queue;
  }
}
