// A timed race from the grid to its standings. Places come from the states that the relay saw, never from a claim.
// Its players stay in it after the end, to talk, until they leave.
import { seededRandom } from '@/base/seededGenerators';
import { stampOf } from '@/online/relay/MpClock';
import type { BackEnd } from '../../BackEnd';
import { switchOn } from '../../status/switches';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { computerCards } from '../computerCards';
import type { Heard, RaceMode } from '../frames/clientFrames';
import type { MatchRecord } from '../frames/serverFrames';
import { roadFor } from '../identity';
import type { OnlineText } from '../onlineTexts';
import type { Entrant, Player } from '../Player';
import type { Privacy } from '../rooms/privacy';
import { type Member, Room, SEEDS } from '../rooms/Room';
import { ComputerDriver } from './ComputerDriver';
import { Gallery, type Viewer } from './Gallery';
import { type MatchRoad, RaceRoad } from './RaceRoad';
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
  /** Of a private race: its lobby, and who may enter that. */
  prace?: MatchRecord['prace'];
  privacy?: Privacy;
}

export class Race extends Room {
  readonly racers: Racer[] = [];
  private readonly computers: ComputerDriver[] = [];
  private readonly rules: RaceRules;
  private readonly match: Omit<MatchRecord, 'id'>;
  readonly gallery = new Gallery(this);
  /** How many were out when the standings were last sent. */
  private toldOut = 0;
  readonly mode: RaceMode;
  readonly number: number;
  /** Null for a public race. */
  readonly privacy: Privacy | null;
  over = false;

  constructor(backEnd: BackEnd, { mode, entrants, computerDrivers, prace, privacy }: RacePlan, now: number) {
    const hellos = entrants.map(({ hello }) => hello);
    super(backEnd, backEnd.random.below(SEEDS), roadFor(backEnd, hellos), now + START_IN_MS);
    const { seed, road, goAt } = this;
    this.mode = mode;
    this.number = backEnd.relay.nextId();
    this.privacy = privacy ?? null;
    const isClassic = mode === 'survival' && switchOn(backEnd, 'classico') && hellos.every(({ cl }) => cl);
    this.rules = rulesOf(mode, isClassic, this);

    for (const entrant of entrants) {
      const racer = new Racer(this.addMember(entrant), goAt, entrant.player, entrant.accountId);
      racer.dueAt = goAt + GONE_AFTER_MS.silent;
      this.racers.push(racer);
    }
    this.addComputers({ mode, seed, ...road }, computerDrivers);

    const rules = { goal: this.rules.goal, cl: isClassic ? 1 : undefined } as const;
    this.match = { mode, seed, ...road, goAt, startIn: START_IN_MS, ...rules, players: this.roster, prace };
    for (const { player } of entrants) player.send({ t: 'match', id: player.id, ...this.match });
  }

  get place(): string {
    return this.mode;
  }

  get goAt(): number {
    return this.zeroAt;
  }

  /** Somebody comes to watch one of the drivers. Answers why not, or null. */
  show(viewer: Viewer, driver: Player, now: number): OnlineText | null {
    const racer = this.racers.find(({ player }) => player === driver);
    if (this.over || !racer) return 'online.watchGone';
    if (!this.gallery.admit({ ...viewer, racer })) return 'online.watchNo';
    const times = { startIn: Math.max(0, this.goAt - now), clock: this.secondsAt(now) };
    const { player } = viewer;
    player.send({ t: 'match', id: player.id, ...this.match, ...times, wt: 1, ride: racer.car.entry.id });
    // Nothing else would tell the viewer who is out already.
    if (this.toldOut > 0) this.sendStandings(times.clock);
    return null;
  }

  tick(now: number): void {
    const seconds = this.secondsAt(now);
    for (const racer of this.racers) if (racer.reason === null && now >= racer.dueAt) racer.end('left', seconds);
    for (const computer of this.computers) {
      if (seconds <= 0 || computer.racer.reason !== null) continue;
      this.broadcast({ ...computer.driveTo(seconds, this.rules.goal), k: stampOf(now) });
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

  /** From the calmest to the boldest, so that there is somebody to beat for every player. */
  private addComputers(match: MatchRoad, count: number): void {
    if (count === 0) return;
    const { backEnd, goAt } = this;
    const road = new RaceRoad(match);
    computerCards(backEnd.random, count).forEach((card, index) => {
      const racer = new Racer(this.addCar(backEnd.relay.nextId(), card), goAt);
      const temper = { boldness: (index + 0.5) / count, random: seededRandom(backEnd.random.below(SEEDS)) };
      this.racers.push(racer);
      this.computers.push(new ComputerDriver(racer, road, temper));
    });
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
    const mayCount = over && !this.privacy && winner.player !== null && winner.reason !== 'left';
    const winWhy = mayCount
      ? countWin(this.backEnd, {
          winner,
          racers: order,
          startedAt: this.goAt,
          seconds,
          withMark: this.rules.hadMark(),
        })
      : undefined;
    const list = order.map((racer, index) => racer.standing(index + 1));
    this.broadcast({ t: 'standings', list, over, winWhy, winFor: winWhy && winner.car.entry.id });
    if (over) this.gallery.close();
  }
}
