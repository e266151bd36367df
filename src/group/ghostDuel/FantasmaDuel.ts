/**
 * A race against the ghost car, from its offer to the outcome. The relay offers it and decides who has won; the ghost
 * drives on this device. Without a relay it is a demonstration, which asks nobody and gives nothing.
 */
import type { Object3D } from 'three';
import { runSliced, type SlicedJob } from '@/base/loading/slicedJobs';
import { clamp } from '@/base/maths';
import { fantasmaAccept, fantasmaFinish, fantasmaGhostPos, fantasmaRefuse } from '@/online/relay/clientMessages';
import type { MpClient } from '@/online/relay/MpClient';
import { laneX } from '@/track/tuning';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { DUEL, type DuelPhase, type DuelResult, type DuelView } from './duelView';
import { FantasmaCar, modelSteps, preloadGhost } from './FantasmaCar';
import { type DuelPlayer, GHOST_EDGE, GhostDriver } from './GhostDriver';
import type { GhostMsg } from './ghostRecords';

const CRASH = { chance: 0.25, from: 0.25, spread: 0.55, yawPerSecond: 6, mostYaw: 14 } as const;
const SWAY = { metres: 0.25, rate: 1.1, afterS: 2.2 } as const;
const TURN_SHARE = 0.9;
const SEEN = { ahead: 260, behind: 40 } as const;
const TOLD_EVERY_S = 0.18;
/** Somebody else's ghost is where it was last told to be, and drives on for so long. */
const BYSTANDER = { lastsS: 2.2, ahead: 300, behind: 60 } as const;
/** Metres around the ghost that it clears of traffic, and how fast the cars there make way. */
const CLEARED = {
  approach: { ahead: 9, behind: 5, rate: 90 },
  countdown: { ahead: 70, behind: 6, rate: 60 },
  laneForS: 1.5,
} as const;

/** A stretch of one lane, in the traffic's frame, whose cars move on by `rate` m/s. */
export interface ClearedZone {
  x: number;
  z0: number;
  z1: number;
  rate: number;
}

export class FantasmaDuel {
  phase: DuelPhase = 'idle';
  onChange: (view: DuelView) => void = () => {};
  /** The car has been built and will be seen before long. */
  onGhostReady: (group: Object3D) => void = () => {};
  /** Settles a duel without a relay that is more than a demonstration: answers whether it brought the player something. */
  soloFinish: ((result: 'win' | 'lose', distance: number, seconds: number) => Promise<boolean>) | null = null;
  /** In such a duel: the ghost is bound to crash. */
  soloCrash = false;
  private readonly driver = new GhostDriver();
  private ghost: FantasmaCar | null = null;
  private ghostJob: SlicedJob | null = null;
  /** Seconds that the duel has run. */
  private t = 0;
  private approachAt = 0;
  private acceptAt = 0;
  private countdownAt = 0;
  private raceAt = 0;
  private startD = 0;
  /** Infinite unless the ghost is bound to crash; and when it did. */
  private crashAt = Number.POSITIVE_INFINITY;
  private crashPlanned = false;
  private crashedAt = 0;
  /** The player's x as it was when the offer came. */
  private holdX: number | null = null;
  private resolving = false;
  private posSendAt = 0;
  private lastD = 0;
  private bystander = { d: 0, x: 0, age: Number.POSITIVE_INFINITY };
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly view: DuelView = { phase: 'idle', n: 0, ghost: 0, result: null };

  constructor(
    private readonly mp: MpClient | null,
    private readonly parent: Object3D,
  ) {
    void this.buildGhost();
  }

  /** One step of a running race. Answers whether the player's steering must be held. */
  update(dt: number, me: DuelPlayer, cars: readonly TrafficVehicle[]): boolean {
    this.lastD = me.d;
    if (this.phase === 'idle' || this.phase === 'result') {
      this.showBystander(dt, me);
      return false;
    }
    this.t += dt;
    if (this.phase === 'race') {
      this.race(dt, me, cars);
      return false;
    }
    return this.rideUp(dt, me, cars);
  }

  /** Where the steering is held, or null. */
  steerTarget(x: number): number | null {
    this.holdX = this.isHolding ? (this.holdX ?? x) : null;
    return this.holdX;
  }

  /** Fills the zone that the ghost needs, if it needs one. */
  clearZone(zone: ClearedZone): boolean {
    if (this.phase !== 'approach' && this.phase !== 'countdown') return false;
    const { ahead, behind, rate } = CLEARED[this.phase];
    zone.x = this.driver.x;
    zone.z0 = -this.driver.ahead - ahead;
    zone.z1 = -this.driver.ahead + behind;
    zone.rate = rate;
    return true;
  }

  /** The player is about to drive on their own again, and needs a free lane. */
  clearingLane(): boolean {
    return this.phase === 'countdown' && this.countdownAt - this.t < CLEARED.laneForS;
  }

  onMsg(msg: GhostMsg): void {
    const { phase } = this;
    if (msg.a === 'approach' && (phase === 'idle' || phase === 'result')) this.appear(msg.ms);
    else if (msg.a === 'start' && phase === 'approach') this.countDown(msg.crash);
    else if (msg.a === 'gone' && this.isHolding) this.endEpisode();
    // A tag that was won without a line comes after the outcome has been shown.
    else if (msg.a === 'result' && (phase === 'race' || phase === 'countdown' || msg.granted)) this.showResult(msg);
    else if (msg.a === 'ghost' && phase === 'idle') this.bystander = { d: msg.d, x: msg.x, age: 0 };
  }

  accept(): void {
    if (this.phase !== 'approach') return;
    if (this.mp) fantasmaAccept(this.mp);
    else this.onMsg({ a: 'start', crash: this.soloFinish ? this.soloCrash : Math.random() < CRASH.chance });
  }

  refuse(): void {
    if (this.phase !== 'approach') return;
    if (this.mp) fantasmaRefuse(this.mp);
    this.endEpisode();
  }

  dismiss(): void {
    if (this.phase === 'result') this.endEpisode();
  }

  /** The run is over, for whatever reason. Somebody else's ghost is gone with it. */
  abort(): void {
    this.bystander.age = Number.POSITIVE_INFINITY;
    if (this.ghost) this.ghost.visible = false;
    if (this.phase === 'idle') return;
    const isOpen = this.phase === 'countdown' || this.phase === 'race';
    if (this.mp && this.phase === 'approach') fantasmaRefuse(this.mp);
    else if (this.mp && isOpen && !this.resolving) fantasmaFinish(this.mp, 'lose', 0, 1);
    this.endEpisode();
  }

  /** A crash on the way loses the race. Before the start there is none. */
  reportCrash(): void {
    if (this.phase === 'race') this.finish('lose');
    else if (this.isHolding) this.abort();
  }

  private get isHolding(): boolean {
    return this.phase === 'approach' || this.phase === 'countdown';
  }

  private async buildGhost(): Promise<void> {
    await preloadGhost();
    if (this.ghost) return;
    this.ghostJob = runSliced(modelSteps(), (model) => {
      if (this.ghost) return;
      this.ghost = new FantasmaCar(this.parent, model);
      this.ghost.visible = false;
      this.onGhostReady(this.ghost.group);
    });
  }

  private appear(acceptMs: number): void {
    clearTimeout(this.timer);
    this.phase = 'approach';
    this.holdX = null;
    this.resolving = false;
    this.bystander.age = Number.POSITIVE_INFINITY;
    this.approachAt = this.t;
    this.acceptAt = this.t + acceptMs / 1000;
    this.ghostJob?.finish();
    this.ghost ??= new FantasmaCar(this.parent);
    this.driver.appear(this.ghost.length);
    this.ghost.setTransform(0, this.driver.ahead, 0);
    this.ghost.visible = true;
    this.notify();
  }

  private countDown(crash: boolean): void {
    this.phase = 'countdown';
    this.countdownAt = this.t + DUEL.countdownS;
    this.crashPlanned = crash;
    this.notify();
  }

  private rideUp(dt: number, me: DuelPlayer, cars: readonly TrafficVehicle[]): boolean {
    const counting = this.phase === 'countdown';
    if (!counting && this.t > this.acceptAt) {
      this.refuse();
      return false;
    }
    if (counting && this.t > this.countdownAt) {
      this.begin(me);
      return false;
    }
    const { driver } = this;
    const since = this.t - this.approachAt;
    const toStart = counting ? this.countdownAt - this.t : Number.POSITIVE_INFINITY;
    driver.approach(dt, me, cars, since, toStart);
    const sway = since >= SWAY.afterS ? SWAY.metres * Math.sin(SWAY.rate * this.t) : 0;
    this.ghost?.setTransform(driver.x + sway, driver.ahead, 0);
    this.ghost?.update(dt, me.speed);
    this.notify();
    return true;
  }

  private begin(me: DuelPlayer): void {
    this.phase = 'race';
    this.raceAt = this.t;
    this.startD = me.d;
    this.driver.start(me);
    const way = (CRASH.from + CRASH.spread * Math.random()) * DUEL.metres;
    this.crashAt = this.crashPlanned ? this.t + way / (me.cruise + GHOST_EDGE) : Number.POSITIVE_INFINITY;
    this.notify();
  }

  private race(dt: number, me: DuelPlayer, cars: readonly TrafficVehicle[]): void {
    const { driver, t } = this;
    if (t > this.crashAt) {
      if (!driver.crashing) this.crashedAt = t;
      driver.crash(dt);
    } else driver.race(dt, me, cars, t - this.raceAt, t);
    this.draw(dt, me);
    if (this.mp && t - this.posSendAt > TOLD_EVERY_S) {
      this.posSendAt = t;
      fantasmaGhostPos(this.mp, driver.d, driver.x);
    }
    const goal = this.startD + DUEL.metres;
    if (me.d >= goal) this.finish('win');
    else if (!driver.crashing && driver.d >= goal) this.finish('lose');
    if (this.phase === 'race') this.notify();
  }

  private draw(dt: number, me: DuelPlayer): void {
    const { driver, ghost } = this;
    if (!ghost) return;
    const ahead = driver.d - me.d;
    ghost.visible = ahead > -SEEN.behind && ahead < SEEN.ahead;
    const spin = Math.min(CRASH.mostYaw, CRASH.yawPerSecond * (this.t - this.crashedAt));
    ghost.setTransform(driver.x, ahead, driver.crashing ? spin : -TURN_SHARE * (driver.x - laneX(driver.lane)));
    ghost.update(dt, driver.v);
  }

  /** Until the outcome has been judged, the ghost drives on. */
  private finish(result: 'win' | 'lose'): void {
    if (this.resolving) return;
    this.resolving = true;
    const [distance, seconds] = [Math.max(0, this.lastD - this.startD), this.t - this.raceAt];
    if (this.mp) fantasmaFinish(this.mp, result, distance, seconds);
    else if (this.soloFinish) void this.settleAlone(result, this.soloFinish(result, distance, seconds));
    else {
      this.showResult({ result, granted: false, demo: true });
      return;
    }
    this.timer = setTimeout(() => this.showResult({ result, granted: false }), DUEL.finishWaitMs);
  }

  private async settleAlone(result: 'win' | 'lose', answer: Promise<boolean>): Promise<void> {
    const granted = await answer;
    if (this.resolving) this.showResult({ result, granted });
  }

  private showResult({ result, granted, demo }: DuelResult): void {
    clearTimeout(this.timer);
    this.resolving = false;
    this.phase = 'result';
    if (this.ghost) this.ghost.visible = false;
    this.notify({ result, granted, demo });
    this.timer = setTimeout(() => this.dismiss(), DUEL.resultMs);
  }

  private endEpisode(): void {
    clearTimeout(this.timer);
    this.phase = 'idle';
    this.resolving = false;
    this.holdX = null;
    if (this.ghost) this.ghost.visible = false;
    this.notify();
  }

  /** The duel's car also serves as another player's ghost, which is only seen while this player has none. */
  private showBystander(dt: number, { d, cruise }: DuelPlayer): void {
    const { bystander, ghost } = this;
    if (!ghost || bystander.age > BYSTANDER.lastsS) return;
    bystander.age += dt;
    const speed = cruise + GHOST_EDGE;
    const ahead = bystander.d + bystander.age * speed - d;
    const isNear = ahead > -BYSTANDER.behind && ahead < BYSTANDER.ahead;
    ghost.visible = isNear && bystander.age <= BYSTANDER.lastsS;
    ghost.setTransform(bystander.x, ahead, 0);
    ghost.update(dt, speed);
  }

  private notify(result: DuelResult | null = null): void {
    const { view, phase, t } = this;
    const share = (d: number) => clamp((d - this.startD) / DUEL.metres, 0, 1);
    view.phase = phase;
    view.result = result;
    view.n = view.ghost = 0;
    if (phase === 'approach') view.n = Math.max(0, (this.acceptAt - t) * 1000);
    else if (phase === 'countdown') view.n = Math.max(0, Math.ceil(this.countdownAt - t));
    else if (phase === 'race') {
      view.n = share(this.lastD);
      view.ghost = share(this.driver.d);
    }
    this.onChange(view);
  }
}
