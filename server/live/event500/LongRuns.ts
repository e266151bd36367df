// The runs beyond 500 km, as their games tell them while they last, and the one among them that all players watch. They
// are only in memory: a run that goes on tells itself anew.
import { TICKET_LIFE_MS } from '@/account/runs/runRules';
import { clamp, roundTo } from '@/base/maths';
import { E5_REPORT_S, E5_RUN, type E5State } from '@/live/event500/event500Records';
import { findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { FASTEST_CAR, farthestIn, MOST_POWER } from '../../runs/fastestCar';
import { refuseRun } from '../../runs/runChecks';
import { newestTicketAt } from '../../runs/tickets';
import { switchOn } from '../../status/switches';
import { SECOND_MS } from '../../time/calendar';

/** Games tell it every 20 s. */
const TICK_EVERY_MS = 15 * SECOND_MS;
const SILENT_MS = E5_REPORT_S.trustedFor * SECOND_MS;
const AHEAD_MS = E5_REPORT_S.aheadAtMost * SECOND_MS;
/** So long everybody is told how the watched run ended, before the next one takes its place. */
const END_SHOWN_MS = 30 * SECOND_MS;

interface LongRun {
  /** The game's own name for it. */
  key: string;
  accountId: number;
  startedAt: number;
  /** How far it has come, in metres. */
  d: number;
  /** Its speed in m/s. */
  v: number;
  toldAt: number;
  /** When it ended, or reached 1,000 km. */
  endedAt: number | null;
}

interface Told {
  run: string;
  /** How far it has come, in metres. */
  d: number;
  end?: boolean;
  /** When it began, by its ticket. Pages from before an update do not tell. */
  startedAt?: number;
}

export class LongRuns {
  /** The last one of each account, also when it is over: the next one cannot have begun before. */
  private readonly runs = new Map<number, LongRun>();
  private watched: LongRun | null = null;

  constructor(private readonly backEnd: BackEnd) {}

  /** Throws the refusal of a distance that nobody can have driven. */
  note(accountId: number, { run: key, d, end = false, startedAt: told }: Told, now: number): void {
    if (d < E5_RUN.fromM) return;
    this.forgetOld(now);
    const last = this.runs.get(accountId);
    const known = last?.key === key ? last : undefined;
    if (known && (known.endedAt !== null || (!end && now - known.toldAt < TICK_EVERY_MS))) return;
    const startedAt = known?.startedAt ?? Math.max(told ?? this.startOf(accountId, now), last?.toldAt ?? 0);
    if (d > farthestIn(MOST_POWER, (now - startedAt) / SECOND_MS)) throw refuseRun('speed');

    if (last && !known) last.endedAt ??= now;
    const run = known ?? { key, accountId, startedAt, d: 0, v: 0, toldAt: startedAt, endedAt: null };
    const seconds = Math.max(1, (now - run.toldAt) / SECOND_MS);
    run.v = clamp((d - run.d) / seconds, 0, FASTEST_CAR);
    run.d = Math.max(run.d, d);
    run.toldAt = now;
    if (end || d >= E5_RUN.toM) run.endedAt = now;
    this.runs.set(accountId, run);
  }

  /** The watched run, or null while there is none. */
  state(now: number): E5State | null {
    if (!switchOn(this.backEnd, 'evento500')) return null;
    this.forgetOld(now);
    const live = [...this.runs.values()].filter((run) => endOf(run, now) === null);
    const watchedEnd = this.watched && endOf(this.watched, now);
    if (!this.watched || watchedEnd === null || now - watchedEnd >= END_SHOWN_MS) {
      this.watched = live.sort((a, b) => reach(b, now) - reach(a, now))[0] ?? null;
    }
    return this.watched && this.tell(this.watched, live, now);
  }

  /** Taken to be the run that its account was last given a ticket for. */
  private startOf(accountId: number, now: number): number {
    const startedAt = newestTicketAt(this.backEnd, accountId);
    if (startedAt === null) throw refuseRun('none');
    if (now - startedAt > TICKET_LIFE_MS) throw refuseRun('expired');
    return startedAt;
  }

  private tell(run: LongRun, live: readonly LongRun[], now: number): E5State | null {
    const account = findAccountById(this.backEnd, run.accountId);
    if (!account) return null;
    const isOver = endOf(run, now) !== null;
    return {
      n: account.name,
      d: Math.floor(reach(run, now)),
      v: isOver ? 0 : roundTo(run.v, 1),
      st: !isOver ? 'live' : run.d >= E5_RUN.toM ? 'boom' : 'end',
      more: live.filter((other) => other !== run).length,
    };
  }

  /** Those that were over before any good ticket, and those of a time that is yet to come: the clock may be set back. */
  private forgetOld(now: number): void {
    const isOld = ({ toldAt }: LongRun) => toldAt > now || now - toldAt > TICKET_LIFE_MS;
    for (const [accountId, run] of this.runs) if (isOld(run)) this.runs.delete(accountId);
    if (this.watched && isOld(this.watched)) this.watched = null;
  }
}

/** A silent run has ended too, until it is heard of again. */
function endOf({ endedAt, toldAt }: LongRun, now: number): number | null {
  return endedAt ?? (now - toldAt > SILENT_MS ? toldAt + SILENT_MS : null);
}

function reach(run: LongRun, now: number): number {
  const aheadMs = run.endedAt === null ? clamp(now - run.toldAt, 0, AHEAD_MS) : 0;
  return Math.min(run.d + (run.v * aheadMs) / SECOND_MS, E5_RUN.toM);
}
