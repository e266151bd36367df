// A good human at the wheel of the real game, with a gamepad in hand. Ten times a second it imagines the next moments for
// every way of weaving through the cars ahead, with nitro, without and on the brakes, and takes the one that goes furthest.
import { clamp } from '@/base/maths';
import type { CarreiraFase } from '@/career/rules/phaseRecord';
import type { Game } from '@/core/Game';
import { fullSteerSpeed } from '@/player/carPower';
import { laneLimitAt } from '@/player/carWalls';
import { pollPad } from '@/player/input/pad/GamepadReader';
import { laneX, NITRO_TUNING, PLAYER_CAR_TUNING } from '@/track/tuning';

const BUTTON = { nitro: 0, brake: 6, throttle: 7 } as const;
const DEAD_ZONE = 0.06;
const LANES = [0, 1, 2, 3].map(laneX);
/** Where cars go on a mountain pass. */
const PASS_LINES = [-2.3, 2.3] as const;

const PLAN = { everyS: 0.1, horizonS: 3, stepS: 0.08, switchAt: [0.25, 0.5, 0.8, 1.2, 1.7], seenM: 320 } as const;
const ROOM = { side: 0.2, end: 1.2 } as const;
const PATIENT_ROOM = { side: 0.35, end: 5 } as const;
const SCORE = { hit: -1000, perSecond: 100, freeM: 70, perFreeM: 0.3, change: 1.2, touch: 1.5 } as const;
const GRAZE = { steadyS: 0.8, seconds: 1, behindM: 5, besideM: 4.7, gapM: 0.5 } as const;
const STEERING_GAIN = 6;
const MODES = ['nitro', 'roll', 'brake'] as const;
type Mode = (typeof MODES)[number];

interface Seen {
  x: number;
  /** Sideways, in m/s, until its new lane. */
  vx: number;
  toX: number;
  z: number;
  speed: number;
  halfWidth: number;
  halfLength: number;
  /** Touching it costs time, and is no crash. */
  isRival: boolean;
}

export class CareerDriver {
  private readonly buttons = Array.from({ length: 17 }, () => ({ pressed: false, touched: false, value: 0 }));
  private readonly axes = [0, 0, 0, 0];
  private readonly speeds = new Float64Array(Math.ceil(PLAN.horizonS / PLAN.stepS) + 1);
  private seen: Seen[] = [];
  private targetX = 0;
  private mode: Mode = 'roll';
  private planAt = 0;
  /** When the plan that was judged last ends in a crash. */
  private hitAt = 0;
  /** It stays in its line for a while, and may lean out of it to graze. */
  private isSteady = false;
  /** What it leaves free around other cars, in metres. */
  protected room: { readonly side: number; readonly end: number } = ROOM;

  constructor(
    protected readonly game: Game,
    protected readonly fase: CarreiraFase,
  ) {
    const { axes, buttons } = this;
    const pad = { id: 'Test pad', index: 0, connected: true, mapping: 'standard', axes, buttons };
    Object.assign(navigator, { getGamepads: () => [pad] });
    pollPad(game.input.pad, true);
  }

  /** Before every frame of the race. */
  drive(): void {
    const { player, run, state } = this.game;
    this.press(BUTTON.throttle, true);
    if (state !== 'running') {
      this.press(BUTTON.nitro, false);
      this.press(BUTTON.brake, false);
      this.axes[0] = 0;
      this.targetX = player.x;
      this.planAt = 0;
      return;
    }
    if (run.raceTime >= this.planAt) this.plan();
    this.steer();
    this.press(BUTTON.brake, this.mode === 'brake');
    this.press(BUTTON.nitro, this.mode === 'nitro');
  }

  /** Whether it may use its nitro now. */
  protected mayBoost(): boolean {
    const { player, run } = this.game;
    const most = this.fase.vitoria.find((goal) => goal.k === 'nitroMax');
    if (most && 'max' in most && run.boostTime > most.max - 0.5) return false;
    return player.rules.infiniteBoost || player.boost > (player.boosting ? 0.02 : NITRO_TUNING.minToActivate + 0.05);
  }

  /** Whether it may let the car run. Otherwise it brakes, for as long as that is safe. */
  protected mayRoll(): boolean {
    return true;
  }

  /** How many metres it would give to be on this line. */
  protected appealOf(_x: number): number {
    return 0;
  }

  private plan(): void {
    const { game } = this;
    this.planAt = game.run.raceTime + PLAN.everyS;
    this.look();
    const lines = this.lines();
    const appeals = lines.map((x) => this.appealOf(x));
    const mostAppeal = Math.max(...appeals) + SCORE.perFreeM * SCORE.freeM;
    let best = Number.NEGATIVE_INFINITY;
    const { targetX: before } = this;
    for (const mode of MODES) {
      if ((mode === 'nitro' && !this.mayBoost()) || (mode === 'roll' && !this.mayRoll())) continue;
      // The slower ones are only thought through when the faster end in a crash.
      if (this.foresee(mode) + mostAppeal <= best) continue;
      for (const first of lines) {
        const stays = Math.abs(first - before) < 0.1 ? 0 : SCORE.change;
        const consider = (switchAt: number, second: number) => {
          const turns = second === first ? 0 : SCORE.change;
          // To be there in the end may be too late.
          const appeal = (appeals[lines.indexOf(first)] + appeals[lines.indexOf(second)]) / 2;
          const score = this.scoreOf(first, switchAt, second) + appeal - stays - turns;
          if (score <= best) return;
          best = score;
          this.targetX = first;
          this.mode = mode;
          this.isSteady = score > 0 && (second === first || switchAt >= GRAZE.steadyS);
        };
        consider(PLAN.horizonS, first);
        const { hitAt } = this;
        for (const at of PLAN.switchAt) {
          if (at < hitAt) for (const second of lines) if (second !== first) consider(at, second);
        }
      }
    }
  }

  private lines(): readonly number[] {
    const { blitz, worldDistance, rivals, player, specials } = this.game;
    const ahead = blitz.distance - worldDistance;
    if (blitz.distance > 0 && ahead > -5 && ahead < 320 && blitz.barrierXs.length > 0) {
      return [blitz.barrierXs.reduce((a, b) => (Math.abs(a - player.x) < Math.abs(b - player.x) ? a : b))];
    }
    const { block } = specials.touge;
    const toBlock = block.distance - worldDistance;
    if (block.distance > 0 && toBlock > -5 && toBlock < 160) return [...block.barrierXs];
    return (rivals.narrow?.(0) ?? 99) < 7 ? PASS_LINES : LANES;
  }

  private look(): void {
    const { traffic, careerRun, specials, player } = this.game;
    this.seen = [];
    const add = (x: number, z: number, speed: number, width: number, length: number, isRival = false) => {
      const room = isRival ? ROOM : this.room;
      const halfWidth = (width + player.width) / 2 + room.side;
      const halfLength = (length + player.length) / 2 + room.end;
      const seen = { x, z, speed, halfWidth, halfLength, isRival, vx: 0, toX: x };
      if (z < 12 && z > -PLAN.seenM) this.seen.push(seen);
      return seen;
    };
    for (const { x, z, speed, build, laneChange } of traffic.cars) {
      const seen = add(x, z, speed, build.width, build.length);
      if (!laneChange) continue;
      seen.toX = laneX(laneChange.from + laneChange.dir);
      seen.vx = laneChange.dir * 2.6;
      // Its blinker closes the new lane too: the driver may have looked away as the car set off.
      add(seen.toX, z, speed, build.width, build.length);
    }
    for (const { x, z, v, obs } of careerRun.crStart?.run.racers ?? []) {
      add(x, z, v, obs.build.width, obs.build.length, true);
    }
    if (!specials.touge.host) return;
    for (const car of specials.touge.stock().pool.cars) {
      if (car.active) add(car.x, car.z, car.speed, 2 * car.across, 2 * car.along);
    }
  }

  /** Its speed from step to step. Answers how far that takes it. */
  private foresee(mode: Mode): number {
    const { player, tick } = this.game;
    const cruise = tick.cruise * player.perf.cruise;
    let left = player.rules.infiniteBoost ? 99 : player.boost / NITRO_TUNING.drainPerSec;
    let v = player.speed;
    let driven = 0;
    for (let i = 0; i < this.speeds.length; i++, left -= PLAN.stepS) {
      this.speeds[i] = v;
      driven += v * PLAN.stepS;
      const burns = mode === 'nitro' && left > 0;
      const target = cruise + (burns ? PLAYER_CAR_TUNING.boostExtra : 0);
      if (mode === 'brake') v = Math.max(14, v - PLAYER_CAR_TUNING.brakeDecel * PLAN.stepS);
      else if (v < target) v = Math.min(target, v + (burns ? PLAYER_CAR_TUNING.boostAccel : 7) * PLAN.stepS);
      else v -= PLAYER_CAR_TUNING.coastDecel * PLAN.stepS;
    }
    return driven;
  }

  /** Metres driven, and some for a free road after that; far below zero when it ends in a crash. */
  private scoreOf(first: number, switchAt: number, second: number): number {
    const { player } = this.game;
    const most = 0.9 * fullSteerSpeed(player.perf, player.speed);
    // In a bend the car slides outwards, and steers less far against that.
    const { curveDrift } = player.road;
    let { x } = player;
    let driven = 0;
    let touched = 0;
    let t = 0;
    this.hitAt = Number.POSITIVE_INFINITY;
    for (let i = 0; i < this.speeds.length; i++, t += PLAN.stepS) {
      const target = t < switchAt ? first : second;
      x += clamp((target - x) * STEERING_GAIN, curveDrift - most, curveDrift + most) * PLAN.stepS;
      driven += this.speeds[i] * PLAN.stepS;
      for (const car of this.seen) {
        const z = car.z + driven - car.speed * (t + PLAN.stepS);
        if (Math.abs(z) >= car.halfLength || Math.abs(this.placeOf(car, t) - x) >= car.halfWidth) continue;
        if (!car.isRival) {
          this.hitAt = t;
          return SCORE.hit + SCORE.perSecond * t - 0.2 * this.speeds[i];
        }
        touched++;
      }
    }
    let free: number = SCORE.freeM;
    for (const car of this.seen) {
      const ahead = -(car.z + driven - car.speed * t) - car.halfLength;
      if (ahead > 0 && Math.abs(this.placeOf(car, t) - x) < car.halfWidth) free = Math.min(free, ahead);
    }
    return driven - SCORE.touch * touched + SCORE.perFreeM * free;
  }

  private placeOf({ x, vx, toX }: Seen, t: number): number {
    if (vx === 0) return x;
    const moved = x + vx * t;
    return vx > 0 ? Math.min(toX, moved) : Math.max(toX, moved);
  }

  private steer(): void {
    const { player } = this.game;
    const edge = laneLimitAt(player.road, player.x) - 0.4;
    const x = Math.max(-edge, Math.min(edge, this.targetX + (this.isSteady ? this.grazeShift() : 0)));
    const sideways = (x - player.x) * STEERING_GAIN - player.road.curveDrift;
    const wanted = Math.max(-1, Math.min(1, sideways / fullSteerSpeed(player.perf, player.speed)));
    this.axes[0] = wanted === 0 ? 0 : wanted * (1 - DEAD_ZONE) + Math.sign(wanted) * DEAD_ZONE;
  }

  /** Leans towards a car that it is about to pass, for the near miss. */
  private grazeShift(): number {
    const { player, traffic } = this.game;
    let shift = 0;
    let soonest: number = GRAZE.seconds;
    for (const { x, z, speed, build, laneChange, kind } of traffic.cars) {
      const closing = player.speed - speed;
      const aside = Math.abs(x - this.targetX);
      if (kind === 'police' || laneChange || closing < 7 || z > GRAZE.behindM || aside > GRAZE.besideM) continue;
      const room = aside - (build.width + player.width) / 2 - GRAZE.gapM;
      if (room < 0 || -z / closing > soonest) continue;
      soonest = -z / closing;
      shift = Math.sign(x - this.targetX) * room;
    }
    return shift;
  }

  private press(button: number, down: boolean): void {
    Object.assign(this.buttons[button], { value: Number(down), pressed: down });
  }
}

/** It would rather arrive than graze: it keeps its distance, and passes where there is room. */
export class PatientDriver extends CareerDriver {
  protected override room = PATIENT_ROOM;
}
