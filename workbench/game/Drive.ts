// The real game, booted as in a player's browser but on the workbench's clock. Scenes, browser tests and the
// benchmark all steer it through this one handle, which the page keeps as `window.drive`.
import { finishAllJobs } from '@/base/loading/slicedJobs';
import { seededRandom } from '@/base/seededGenerators';
import type { Game } from '@/core/Game';
import { prepareBatches } from '@/render/batch/hostedBatches';
import { renderFrame } from '@/render/GameRenderer';
import { flushSliced } from '@/render/warmup/shaderWarmup';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import type { TrafficKind, TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { holdRivals } from '@/traffic/rivals/StreetRivals';
import { removeCar } from '@/traffic/trafficPool';
import { clearTraffic, spawnAt } from '@/traffic/trafficSpawning';
import type { SceneParams } from '../scene';
import { BenchBot } from './BenchBot';
import { BenchClock, yieldToPage } from './BenchClock';
import { storeCalendar } from './calendar';
import { poseAsDevice, storeSettings } from './device';
import { poseAsDriver } from './driver';

declare global {
  interface Window {
    drive: Drive;
  }
}

const FRAMES_PER_SECOND = 60;
/** A batch takes over from its meshes only some frames after its shader was asked for. */
const SETTLING_ROUNDS = 6;
/** What `keepClear` takes off the road, in metres from the player's car. */
const IN_THE_WAY = { aheadM: 14, besideM: 2.4 } as const;
const PLACED = { aheadM: 20, speed: 15, noRivalForS: 10 } as const;

export class Drive {
  /** While set, the car is held at this x and neither traffic nor a new patrol gets in its way. */
  keepClearAt: number | null = null;
  /** What the world outside does, such as the other players of a room. */
  beforeFrame = (): void => {};
  private readonly bot = new BenchBot();
  /** The car that `placeCar` has put on the road, and its line. */
  private placed: { car: TrafficVehicle; x: number } | null = null;

  private constructor(
    readonly game: Game,
    readonly clock: BenchClock,
  ) {}

  static async boot(params: SceneParams): Promise<Drive> {
    storeSettings(params);
    storeCalendar(params);
    if ('WebGL2RenderingContext' in globalThis) poseAsDriver(params);
    Math.random = seededRandom(params.number('seed', 1));
    const clock = new BenchClock();
    const { booted } = await import('@/main');
    const game = await clock.runUntil(booted);
    if (!game) throw new Error('The game did not start.');
    const drive = new Drive(game, clock);
    // The network keeps real time, so its answer and the helicopter's module are awaited with the clock stopped. The
    // helicopter also waits for the player's car, which may still be on its way and needs the clock.
    await fetchLaunch();
    while (game.warm.heliLoading) await (game.player.slot.building ? drive.frame() : yieldToPage());
    poseAsDevice(game, params);
    if (!params.flag('fades')) game.menuIdle.mayFade = () => false;
    await drive.until(() => !game.player.slot.building && !game.player.slot.want);
    window.drive = drive;
    return drive;
  }

  /** One frame. Answers the real milliseconds of script that it took. */
  frame(drawn = false): Promise<number> {
    this.game.graphics.holdRender = !drawn;
    this.beforeFrame();
    if (this.keepClearAt !== null && this.game.state === 'running') this.keepClear(this.keepClearAt);
    this.holdPlacedCar();
    this.bot.steer(this.game);
    return this.clock.frame();
  }

  /** Runs the game without drawing. */
  async advance(seconds: number): Promise<void> {
    for (let frames = Math.round(seconds * FRAMES_PER_SECOND); frames > 0; frames--) await this.frame();
  }

  /** The same with every frame drawn. */
  async play(seconds: number, afterFrame?: () => void): Promise<void> {
    for (let frames = Math.round(seconds * FRAMES_PER_SECOND); frames > 0; frames--) {
      await this.frame(true);
      afterFrame?.();
    }
  }

  /** Runs the game without drawing until something holds, and fails when it never does. */
  async until(holds: (game: Game) => unknown, mostSeconds = 120): Promise<void> {
    for (let frames = mostSeconds * FRAMES_PER_SECOND; !holds(this.game); frames--) {
      if (frames <= 0) throw new Error(`After ${mostSeconds} s in state "${this.game.state}", still not: ${holds}`);
      await this.frame();
    }
  }

  /** Finishes what is being built, draws one frame and answers what it took. */
  async draw(): Promise<{ calls: number; triangles: number }> {
    const { renderer } = this.game;
    for (let round = 0; round < SETTLING_ROUNDS; round++) {
      finishAllJobs();
      prepareBatches(renderer);
      flushSliced(renderer);
      await this.frame();
    }
    renderFrame(renderer);
    const { calls, triangles } = renderer.frameInfo;
    return { calls, triangles };
  }

  /** Style sheets keep real time: what would have ended by now is ended, so that no picture catches a fade. */
  settleAnimations(): void {
    for (const animation of document.getAnimations()) {
      if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish();
    }
  }

  /** For good. New pieces of road and their signs would come and go in a count of what is held. */
  stopRoad(): void {
    const { worldDistance } = this.game;
    Object.defineProperty(this.game, 'worldDistance', { get: () => worldDistance, set: () => undefined });
  }

  /** Empties the road but for one slow car ahead, `beside` metres to the player's right. */
  placeCar(kind: TrafficKind, beside: number): void {
    const { traffic, police, player, rivals } = this.game;
    clearTraffic(traffic);
    holdRivals(rivals, PLACED.noRivalForS);
    const car = spawnAt(traffic, kind, player.x + beside, -PLACED.aheadM, PLACED.speed);
    if (kind === 'police') Object.assign(police, { cruiser: car, status: 'cruising' });
    this.placed = { car, x: car.x };
  }

  /** Left alone it would weave toward its lane's centre, by an amount that depends on how long the boot took. */
  private holdPlacedCar(): void {
    if (!this.placed) return;
    const { car, x } = this.placed;
    const stillToBeMet = car.z < car.build.length && !car.hit && !car.controlled;
    if (stillToBeMet && this.game.traffic.cars.includes(car)) car.x = x;
    else this.placed = null;
  }

  private keepClear(x: number): void {
    const { player, traffic, police } = this.game;
    player.x = x;
    police.sinceSpawn = 0;
    for (const car of traffic.cars.slice()) {
      const near = Math.abs(car.z) < IN_THE_WAY.aheadM && Math.abs(car.x - x) < IN_THE_WAY.besideM;
      if (near && !car.controlled) removeCar(traffic, car);
    }
  }
}
