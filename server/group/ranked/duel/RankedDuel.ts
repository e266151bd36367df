// One ranked duel: a contest of two teams on the relay's race, with places that are kept for whoever is cut off.
import { mean } from '@/base/collections/samples';
import { WATCH_DELAY } from '@/group/ranked/duel/duelPromises';
import type { RankedMsg } from '@/group/ranked/rankedRecords';
import { PLACE_KEPT_MS } from '@/online/roomRules';
import { rankedRamp } from '@/track/tuning';
import type { BackEnd } from '../../../BackEnd';
import { defineReasons, worded } from '../../../http/reasons';
import type { Heard } from '../../../online/frames/clientFrames';
import type { MatchRecord, RoadFeatures } from '../../../online/frames/serverFrames';
import { accountOfToken, roadFor } from '../../../online/identity';
import type { Entrant, Player } from '../../../online/Player';
import type { Contest, RaceResult } from '../../../online/race/contest';
import type { Race } from '../../../online/race/Race';
import type { Racer } from '../../../online/race/Racer';
import { sameSecret } from '../../../secrets';
import { logFault } from '../../../status/logFault';
import { SECOND_MS } from '../../../time/calendar';
import { GOALS, stepAt } from '../ladder';
import { noteMissedDuel } from '../queue/queueObstacle';
import { rankedPlayerOf, stepOf } from '../rankedPlayers';
import { type Driver, winnerOf } from './drivers';
import { DuelRules, type Mark, type Team } from './duelRules';
import { StartGate } from './StartGate';
import { settleDuel } from './settleDuel';

const TICKET_DIGITS = 32;
const ID_DIGITS = 16;
/** The store may be busy with a copy; the result waits for it. */
const TRY_AGAIN_MS = 5 * SECOND_MS;

const reason = defineReasons({
  'rk.calledOff': 'Alguém cancelou a busca bem na hora: este duelo não valeu.',
});

/** Somebody in the queue, with the device that they are on. */
export interface Challenger {
  entrant: Entrant;
  accountId: number;
  dev: string;
}

interface Seat extends Challenger {
  team: Team;
  ticket: string;
}

export class RankedDuel implements Contest {
  readonly keepsPlaceMs = PLACE_KEPT_MS.inDuel;
  readonly watchDelayMs = WATCH_DELAY.seconds * SECOND_MS;
  readonly id: string;
  /** With all that is switched on: nobody's game can take a rival's tuning away. */
  readonly road: RoadFeatures;
  private readonly madeAt: number;
  /** In the order of the grid, so that each of its rows has as many of both. */
  private readonly seats: Seat[];
  private readonly size: number;
  private referee: DuelRules | null = null;
  private gate: StartGate | null = null;
  /** A result that the store has not taken yet. */
  private unwritten: { race: Race; result: RaceResult; tryAt: number } | null = null;

  constructor(
    private readonly backEnd: BackEnd,
    teams: readonly [readonly Challenger[], readonly Challenger[]],
  ) {
    const { random } = backEnd;
    this.madeAt = backEnd.clock.now();
    this.id = random.hex(ID_DIGITS);
    this.road = roadFor(backEnd, []);
    this.size = teams[0].length;
    this.seats = teams[0].flatMap((_, place) =>
      ([0, 1] as const).map((team) => ({ ...teams[team][place], team, ticket: random.hex(TICKET_DIGITS) })),
    );
  }

  get entrants(): Entrant[] {
    return this.seats.map(({ entrant }) => entrant);
  }

  rules(race: Race): DuelRules {
    const points = this.seats.map(({ accountId }) => rankedPlayerOf(this.backEnd, accountId).pr);
    const tellMark = ({ team, d, deadline }: Mark, seconds: number) =>
      this.tell(race, { a: 'mark', team, d, in: Math.round((deadline - seconds) * SECOND_MS) });
    this.referee = new DuelRules(
      race,
      (racer) => this.seatOf(race, racer).team,
      GOALS[stepAt(mean(points)).tier],
      tellMark,
    );
    return this.referee;
  }

  rampAt(metres: number): number {
    return rankedRamp(metres, this.referee?.goal ?? 0);
  }

  matchFields(race: Race, racer: Racer): Pick<MatchRecord, 'rk'> {
    const { team, ticket: rt } = this.seatOf(race, racer);
    const idsOf = (side: Team) =>
      race.racers.filter((each) => this.seatOf(race, each).team === side).map(({ car }) => car.entry.id);
    const standings = race.racers.map((each) => {
      const { tier, div, pr } = stepOf(this.backEnd, rankedPlayerOf(this.backEnd, this.seatOf(race, each).accountId));
      return [each.car.entry.id, { tier, div, pr }];
    });
    const teams: [number[], number[]] = [idsOf(0), idsOf(1)];
    return { rk: { id: this.id, T: this.size, rt, lw: 1, rf: 1, team, teams, pr: Object.fromEntries(standings) } };
  }

  tick(race: Race, now: number): void {
    this.gate ??= new StartGate(race);
    this.gate.tick(now);
  }

  hear(race: Race, racer: Racer, frame: Heard, now: number): void {
    this.gate ??= new StartGate(race);
    if (frame.t === 'lp') this.gate.noteLoaded(racer);
    else if (frame.t === 'cancel' && now < race.goAt && !this.gate.hasLoaded(racer)) {
      this.callOff(this.seatOf(race, racer));
    }
  }

  /** The player had given up the search when the news of the duel came. */
  private callOff({ accountId }: Seat): void {
    const { referee, backEnd } = this;
    if (!referee || referee.isCalledOff) return;
    referee.isCalledOff = true;
    noteMissedDuel(backEnd, accountId);
  }

  /** Whose ticket it is. It ends with the session under which they entered. */
  holderOf(ticket: string): Challenger | undefined {
    const holder = this.seats.find((seat) => sameSecret(seat.ticket, ticket));
    return holder && accountOfToken(this.backEnd, holder.entrant.hello.token) ? holder : undefined;
  }

  /** Tells a player who is back what they have missed. Answers whether their place was still kept. */
  takeBack(race: Race, accountId: number, player: Player, now: number): boolean {
    const racer = race.racers.find((each) => each.accountId === accountId);
    if (!racer || !race.readmit(racer, player, now)) return false;
    // The start comes first: a game that has missed it answers the other with where its car is.
    this.gate?.retell(player, now);
    player.send({ t: 'rk', a: 'back', ok: 1 });
    const mark = this.referee?.mark;
    if (mark) {
      const { team, d, deadline } = mark;
      player.send({ t: 'rk', a: 'mark', team, d, in: Math.max(0, race.goAt + deadline * SECOND_MS - now) });
    }
    race.retell(now);
    return true;
  }

  settle(race: Race, result: RaceResult): void {
    // Then nobody wins or loses, unless one side alone has pulled the plug on a duel that it was losing.
    if (new Set(result.fallen.map((racer) => this.seatOf(race, racer).team)).size === 2) return;
    if (this.referee?.isCalledOff) {
      const news = { a: 'res', id: this.id, ...worded({ err: reason('rk.calledOff') }) } as const;
      for (const player of race.members.keys()) player.send({ t: 'rk', ...news });
      return;
    }
    try {
      this.decide(race, result);
    } catch (error) {
      logFault(this.backEnd, 'A duel could not be written.', error);
      this.unwritten = { race, result, tryAt: this.backEnd.clock.now() + TRY_AGAIN_MS };
      this.tell(race, { a: 'res', id: this.id });
    }
  }

  get isWritten(): boolean {
    return this.unwritten === null;
  }

  tryAgain(now: number): void {
    const { unwritten } = this;
    if (!unwritten || now < unwritten.tryAt) return;
    this.unwritten = null;
    this.settle(unwritten.race, unwritten.result);
  }

  private decide(race: Race, { order, seconds }: RaceResult): void {
    const { id, size, referee, backEnd } = this;
    const drivers = order.map((racer, index): Driver => {
      const { accountId, team, ticket, dev } = this.seatOf(race, racer);
      const isIdle = referee?.idlers.has(racer) ?? false;
      const isUnaware = racer.isOnGrid && !this.hasHeard(racer);
      return { accountId, team, ticket, dev, racer, place: index + 1, isIdle, isUnaware };
    });
    const winner = winnerOf(drivers);
    // Whoever crashes while the mark stands has not passed it either.
    const { mark, verdict, goal } = referee ?? { mark: null, verdict: null, goal: 0 };
    const missed = mark && mark.team === winner ? ({ k: 'mark', team: mark.team, d: mark.d } as const) : null;
    const duel = { id, size, goal, winner, seconds, startedAt: race.goAt, verdict: verdict ?? missed };
    const messages = settleDuel(backEnd, duel, drivers);
    for (const [{ racer, accountId, isUnaware }, message] of messages) {
      if (isUnaware) noteMissedDuel(backEnd, accountId);
      else racer.player?.send({ t: 'rk', ...message });
    }
  }

  /** Of the duel: when it was made, the line may have been dead, or the phone asleep. */
  private hasHeard(racer: Racer): boolean {
    return (racer.player?.pingedAt ?? 0) >= this.madeAt || this.gate?.hasLoaded(racer) === true;
  }

  private tell(race: Race, message: RankedMsg): void {
    for (const racer of race.racers) racer.player?.send({ t: 'rk', ...message });
  }

  /** The grid stands in the order of the seats. */
  private seatOf({ racers }: Race, racer: Racer): Seat {
    return this.seats[racers.indexOf(racer)];
  }
}
