// A computer driver in a race. The relay drives it itself, through the same traffic that the players' games show.
import { laneX } from '@/track/tuning';
import { RaceBot, updateBot } from '@/traffic/rivals/RaceBot';
import type { ServerFrame } from '../frames/serverFrames';
import type { Racer } from './Racer';

const STEP_SECONDS = 1 / 30;
/** After a longer pause of the process, or a jump of the clock, the rest is skipped. */
const MOST_SECONDS_AT_ONCE = 2;
/** The lanes of a grid row's four places. */
const GRID_LANES = [1, 2, 0, 3];
export const EMPTY_ROAD = { lim: (_: number, x: number) => x, hidden: () => true };

const hundredths = (value: number) => Math.round(value * 100) / 100;

export class ComputerDriver {
  private readonly bot: RaceBot;
  private seconds = 0;

  constructor(
    readonly racer: Racer,
    { seed, trucks, traffic }: { seed: number; trucks: boolean; traffic: boolean },
  ) {
    const x = laneX(GRID_LANES[racer.car.entry.slot % GRID_LANES.length]);
    this.bot = new RaceBot(seed, racer.startD, x, 0, trucks);
    if (!traffic) this.bot.road = EMPTY_ROAD;
  }

  /** Drives up to this time of the race, and answers what the players are told. */
  driveTo(seconds: number, goal: number): ServerFrame<'state'> {
    const { bot, racer } = this;
    this.seconds = Math.max(this.seconds, seconds - MOST_SECONDS_AT_ONCE);
    while (racer.reason === null && this.seconds < seconds) {
      const dt = Math.min(STEP_SECONDS, seconds - this.seconds);
      this.seconds += dt;
      updateBot(bot, dt, this.seconds, []);
      racer.d = bot.d;
      if (bot.st === 'crash') racer.end('crash', this.seconds);
      else if (goal > 0 && racer.driven >= goal) racer.finish(goal, this.seconds);
    }
    const { d, x, v, b } = bot.state;
    const st = racer.reason === 'finish' ? 'finish' : bot.st;
    return { t: 'state', id: racer.car.entry.id, d: hundredths(d), x: hundredths(x), v: hundredths(v), b, st };
  }
}
