// A timed race from the grid to its standings. Places come from the states that the relay saw, never from a claim.
// Its players stay in it after the end, to talk, until they leave.
import type { BackEnd } from '../../BackEnd';
import { switchOn } from '../../status/switches';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { computerCards } from '../computerCards';
import type { Heard, RaceMode } from '../frames/clientFrames';
import type { MatchRecord } from '../frames/serverFrames';
import { roadFor } from '../identity';
import type { Entrant } from '../Player';
import { type Member, Room, SEEDS } from '../rooms/Room';
import { ComputerDriver } from './ComputerDriver';
import { Racer } from './Racer';
import { inOrder, type RaceRules, rulesOf } from './raceRules';
import { countWin } from './wins';

/** Time for the splash and the countdown; the game distrusts a start more than ten seconds ahead. */
const START_IN_MS = 8 * SECOND_MS;
const GONE_AFTER_MS = { lost: 5 * SECOND_MS, silent: 30 * SECOND_MS } as const;
const LONGEST_MS = 30 * MINUTE_MS;

export interface RacePlan {
  mode: RaceMode;
  entrants: readonly Entrant[];
  computerDrivers: number;
  /** The lobby of a private race. */
  prace?: MatchRecord['prace'];
}

export class Race extends Room {
  readonly racers: Racer[] = [];
  private readonly computers: ComputerDriver[] = [];
  private readonly rules: RaceRules;
  private readonly isPrivate: boolean;
  /** How many were out when the standings were last sent. */
  private toldOut = 0;
  over = false;

  constructor(backEnd: BackEnd, { mode, entrants, computerDrivers, prace }: RacePlan, now: number) {
    const hellos = entrants.map(({ hello }) => hello);
    super(backEnd, backEnd.random.below(SEEDS), roadFor(backEnd, hellos), now + START_IN_MS);
    const { seed, road, goAt } = this;
    const isClassic = mode === 'survival' && switchOn(backEnd, 'classico') && hellos.every(({ cl }) => cl);
    this.rules = rulesOf(mode, isClassic, this);
    this.isPrivate = prace !== undefined;

    for (const entrant of entrants) {
      const racer = new Racer(this.addMember(entrant), goAt, entrant.player, entrant.accountId);
      racer.dueAt = goAt + GONE_AFTER_MS.silent;
      this.racers.push(racer);
    }
    for (const card of computerCards(backEnd.random, computerDrivers)) {
      const racer = new Racer(this.addCar(backEnd.relay.nextId(), card), goAt);
      this.racers.push(racer);
      this.computers.push(new ComputerDriver(racer, { seed, trucks: road.tk === 1, traffic: mode !== 'racha' }));
    }

    const match = {
      mode,
      seed,
      ...road,
      goAt,
      startIn: START_IN_MS,
      goal: this.rules.goal,
      players: this.roster,
      prace,
    };
    for (const { player } of entrants)
      player.send({ t: 'match', id: player.id, ...match, cl: isClassic ? 1 : undefined });
  }

  get goAt(): number {
    return this.zeroAt;
  }

  tick(now: number): void {
    const seconds = this.secondsAt(now);
    for (const racer of this.racers) if (racer.reason === null && now >= racer.dueAt) racer.end('left', seconds);
    for (const computer of this.computers) {
      if (seconds > 0 && computer.racer.reason === null) this.broadcast(computer.driveTo(seconds, this.rules.goal));
    }
    this.judge(now);
  }

  protected noteState(member: Member, { d }: Heard<'state'>, now: number): void {
    const racer = this.racing(member);
    if (!racer) return;
    racer.dueAt = Math.max(now, this.goAt) + GONE_AFTER_MS.silent;
    if (!racer.moveTo(d, now)) racer.end('left', this.secondsAt(now));
  }

  protected noteDone(member: Member, done: Heard<'done'>, now: number): void {
    this.racing(member)?.takeDone(done, this.rules.goal, this.secondsAt(now));
    this.judge(now);
  }

  protected noteGone(member: Member, now: number, lost: boolean): void {
    const racer = this.racing(member);
    if (racer && lost) racer.dueAt = now + GONE_AFTER_MS.lost;
    else racer?.end('left', this.secondsAt(now));
    this.judge(now);
  }

  private racing({ player }: Member): Racer | undefined {
    return this.racers.find((racer) => racer.player === player && racer.reason === null);
  }

  private judge(now: number): void {
    if (this.over) return;
    const seconds = this.secondsAt(now);
    // A race that is decided on the grid still starts: the games are in their countdown.
    const isDecided = seconds >= 0 && this.rules.judge(seconds);
    const out = this.racers.filter(({ reason }) => reason !== null).length;
    const isDeserted = this.members.size === 0 && this.racers.every(({ player, reason }) => !player || reason !== null);
    this.over = isDecided || isDeserted || out === this.racers.length || now - this.goAt >= LONGEST_MS;
    if (this.over || out > this.toldOut) this.sendStandings(seconds);
    this.toldOut = out;
  }

  private sendStandings(seconds: number): void {
    const { over } = this;
    const order = inOrder(this.racers, this.rules);
    if (over) for (const racer of order) if (racer.reason === null) racer.end('end', seconds);
    const [winner] = order;
    const mayCount = over && !this.isPrivate && winner.player !== null && winner.reason !== 'left';
    const winWhy = mayCount
      ? countWin(this.backEnd, { winner, racers: order, startedAt: this.goAt, seconds })
      : undefined;
    const list = order.map((racer, index) => racer.standing(index + 1));
    this.broadcast({ t: 'standings', list, over, winWhy, winFor: winWhy && winner.car.entry.id });
  }
}
