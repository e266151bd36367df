// The ghost car on the roads of many rooms, each with its own traffic and a driver to race: how often it touches a car,
// and how far it strays from whom it races.
import { lerp } from '@/base/maths';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { DUEL } from '@/group/ghostDuel/duelView';
import { type DuelPlayer, GhostDriver } from '@/group/ghostDuel/GhostDriver';
import { distanceRamp, PLAYER_CAR_TUNING } from '@/track/tuning';
import { SyncTraffic } from '@/traffic/schedule/SyncTraffic';
import { setSync, syncUpdate } from '@/traffic/schedule/syncedCars';
import { TrafficManager, updateTraffic } from '@/traffic/TrafficManager';
import { RaceRoad } from '../../../../server/online/race/RaceRoad';
import { SelfDrivingCar } from '../../../../server/online/race/SelfDrivingCar';
import { testDriver } from '../../../../tests/support/driving/highway';
import { type Figure, type Measure, percentile } from '../../figure';

const SEEDS = 300;
const STEP = 1 / 60;
const START = { firstM: 2000, restM: 10_000, speed: 50 } as const;
const SECONDS = { warm: 2, ridingUp: 6, most: 120 } as const;
const GHOST = { length: 4.75, width: 1.99 } as const;
/** Of the sizes, as for the player: a graze of mirrors is none. */
const TOUCH = { width: 0.9, length: 0.93 } as const;

/**
 * Building one drives the whole duel: the constructor ends with `run`, so `touches`, `farthestM`
 * and `hasWon` are final once it returns.
 */
class Duel {
  readonly touches = { ridingUp: 0, race: 0 };
  farthestM = 0;
  hasWon = false;
  private readonly traffic = new TrafficManager();
  private readonly ghost = new GhostDriver();
  private readonly me: DuelPlayer = { x: 0, d: 0, speed: START.speed, cruise: 0 };
  /**
   * Cars that the ghost overlaps at the moment. The set outlives each step and phase, so a contact
   * of twenty steps counts once, even if it began on the way up and lasts into the race.
   */
  private readonly touching = new Set<number>();
  private readonly rival: SelfDrivingCar;
  private clock: number;

  constructor(seed: number) {
    const random = seededRandom(seed);
    const match = { mode: 'finish', seed, fx: { biomes: false, perf: false } } as const;
    // The order of draws matters, since the start, the clock and `run` share one generator: an
    // extra draw here would change the duel. A draw of 0.5 starts at 2000 + 5000 = 7000 m.
    const d = START.firstM + random() * START.restM;
    // The room is as old as the traffic needs to have mixed.
    this.clock = 60 + 200 * random();
    this.rival = new SelfDrivingCar(new RaceRoad(match), { d, x: 1.8, seconds: this.clock }, { boldness: 1, random });
    setSync(this.traffic, new SyncTraffic(seed));
    withRandom(random, () => this.run());
  }

  private run(): void {
    const { ghost, me, traffic, touches } = this;
    this.pass(SECONDS.warm, () => true);
    ghost.appear(GHOST.length);
    this.pass(SECONDS.ridingUp + DUEL.countdownS, (t) => {
      // Infinite for the first 6 s, then the time left: the whole countdown at t = 6, nearly
      // nothing in the last step.
      const toStart = t < SECONDS.ridingUp ? Number.POSITIVE_INFINITY : SECONDS.ridingUp + DUEL.countdownS - t;
      ghost.approach(STEP, me, traffic.cars, t, toStart);
      touches.ridingUp += this.newTouches(ghost.ahead);
      return true;
    });
    ghost.start(me);
    const goal = me.d + DUEL.metres;
    this.pass(SECONDS.most, (t) => {
      ghost.race(STEP, me, traffic.cars, t, this.clock);
      touches.race += this.newTouches(ghost.d - me.d);
      this.farthestM = Math.max(this.farthestM, Math.abs(ghost.d - me.d));
      // If both cross the goal in the same step, the ghost counts as the winner; if neither does
      // in 120 s, it has not won.
      this.hasWon = ghost.d >= goal;
      return me.d < goal && ghost.d < goal;
    });
  }

  /**
   * `t` starts from 0 in each pass while `clock` runs on, so the traffic's schedule does not jump
   * back between phases. The rival moves first, `me` and the traffic follow its new distance, and
   * `step` comes last to see them at the same moment. Returning false ends the pass early.
   */
  private pass(seconds: number, step: (t: number) => boolean): void {
    const { me, rival, traffic } = this;
    const seen = testDriver();
    for (let t = 0; t < seconds; t += STEP) {
      this.clock += STEP;
      rival.driveTo(this.clock);
      const { d, x, v } = rival.state;
      Object.assign(me, { d, x, speed: v });
      Object.assign(seen, { x, speed: v });
      me.cruise = lerp(PLAYER_CAR_TUNING.cruiseStart, PLAYER_CAR_TUNING.cruiseEnd, distanceRamp(d));
      syncUpdate(traffic, this.clock, d);
      updateTraffic(traffic, STEP, seen, 0, true);
      if (!step(t)) return;
    }
  }

  /** How many cars the ghost comes to touch in this step, `lead` metres in front of the driver. */
  private newTouches(lead: number): number {
    const { ghost, touching, traffic } = this;
    let fresh = 0;
    // A car's z is counted from the driver and falls towards the front: one level with a ghost 10
    // m ahead has z = -10. A car of the ghost's own size is touched when closer than 0.9 * 3.98 /
    // 2 = 1.79 m sideways and 0.93 * 9.5 / 2 = 4.42 m lengthwise.
    for (const { x, z, build, sched } of traffic.cars) {
      const id = sched?.id ?? 0;
      const isOver =
        Math.abs(x - ghost.x) < (TOUCH.width * (build.width + GHOST.width)) / 2 &&
        Math.abs(z + lead) < (TOUCH.length * (build.length + GHOST.length)) / 2;
      // Only the step in which a contact begins counts; once the two have parted, a second touch
      // of the same car counts again.
      if (isOver && !touching.has(id)) fresh++;
      if (isOver) touching.add(id);
      else touching.delete(id);
    }
    return fresh;
  }
}

const measure: Measure = (): Figure[] => {
  const duels = Array.from({ length: SEEDS }, (_, nth) => new Duel(nth + 1));
  // Also gives shares: a condition turned into 0 or 1 averages to its fraction, so 240 wins in 300
  // duels make 0.8, or 80 %.
  const mean = (pick: (duel: Duel) => number) => duels.reduce((total, duel) => total + pick(duel), 0) / SEEDS;
  const farthest = duels.map(({ farthestM }) => farthestM);
  return [
    { name: 'cars touched in a race of 3 km', value: mean(({ touches }) => touches.race), unit: 'a duel' },
    { name: 'races without a touch', value: 100 * mean(({ touches }) => Number(touches.race === 0)), unit: '%' },
    { name: 'cars touched on the way up', value: mean(({ touches }) => touches.ridingUp), unit: 'a duel' },
    { name: 'farthest from its rival, median', value: percentile(farthest, 0.5), unit: 'm' },
    { name: 'farthest from its rival, 95 %', value: percentile(farthest, 0.95), unit: 'm' },
    { name: 'races that the ghost wins', value: 100 * mean(({ hasWon }) => Number(hasWon)), unit: '%' },
  ];
};

export default measure;
