// A car that drives itself through a match: over its road, through its traffic, and at a pace of its own. To the line,
// 3 km on, a player takes 58 s without nitro; with it about 50 through traffic, and 40 to 49 on a racha's empty road.
import { lerp, roundTo } from '@/base/maths';
import { type Random, withRandom } from '@/base/seededGenerators';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { type BotHuman, plainCruise, RaceBot, updateBot } from '@/traffic/rivals/RaceBot';
import type { RaceRoad } from './RaceRoad';

const STEP_SECONDS = 1 / 30;
/** After a longer pause of the process, or a jump of the clock, the rest is skipped. */
const MOST_SECONDS_AT_ONCE = 2;
/** The speed that the calmest and the boldest mean to keep, as shares of a player's who never fires the nitro. */
const PACE = { inTraffic: [0.92, 1.1], onEmptyRoad: [1.05, 1.25] } as const;
/** Whoever is held up further behind the plan than this lets it go. */
const PLAN_AHEAD_M = 80;

/** The plan as an imaginary car. A bot keeps a little ahead of the nearest human, and this is the one that it sees. */
class Pacemaker implements BotHuman {
  v: number = PLAYER_CAR_TUNING.rollingStart;

  constructor(
    public d: number,
    private readonly share: number,
  ) {}

  moveOn(dt: number, followerD: number): void {
    this.v = this.share * plainCruise(this.d);
    this.d = Math.min(this.d + this.v * dt, followerD + PLAN_AHEAD_M);
  }
}

export interface Temper {
  /** From 0 to 1. */
  boldness: number;
  /** For its choices and mistakes. */
  random: Random;
}

export class SelfDrivingCar {
  readonly bot: RaceBot;
  /** On the match's clock. */
  seconds: number;
  private readonly pacemaker: Pacemaker;

  constructor(
    road: RaceRoad,
    start: { d: number; x: number; seconds: number },
    private readonly temper: Temper,
  ) {
    const { mode, seed, tk } = road.match;
    const { d, x } = start;
    const [calmest, boldest] = mode === 'racha' ? PACE.onEmptyRoad : PACE.inTraffic;
    this.bot = withRandom(temper.random, () => new RaceBot(seed, d, x, PLAYER_CAR_TUNING.rollingStart, tk === 1));
    this.bot.road = road;
    this.pacemaker = new Pacemaker(d, lerp(calmest, boldest, temper.boldness));
    this.seconds = start.seconds;
  }

  /** Drives up to this time of the match's clock, as long as `goesOn` after a step. */
  driveTo(seconds: number, goesOn: () => boolean = () => true): void {
    this.seconds = Math.max(this.seconds, seconds - MOST_SECONDS_AT_ONCE);
    withRandom(this.temper.random, () => {
      while (this.seconds < seconds) {
        const dt = Math.min(STEP_SECONDS, seconds - this.seconds);
        this.seconds += dt;
        this.pacemaker.moveOn(dt, this.bot.d);
        updateBot(this.bot, dt, this.seconds, [this.pacemaker]);
        if (!goesOn()) return;
      }
    });
  }

  /** What the others are told. */
  get state() {
    const { d, x, v, b, st } = this.bot.state;
    return { d: roundTo(d, 2), x: roundTo(x, 2), v: roundTo(v, 2), b, st };
  }
}
