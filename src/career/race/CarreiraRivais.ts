/**
 * The race of a career fase: its rivals on the road, the line at its end and the clock. The game knows it by type alone
 * and calls its methods, so that its code comes with the career's screen and not with the first download.
 */
import { Group, Vector3 } from 'three';
import { clamp, roundTo } from '@/base/maths';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import type { GameState } from '@/core/gameStates';
import { prepareForRoute } from '@/core/race/road/roadSpecials';
import type { WakeMaker } from '@/core/race/slipstream';
import { addShake } from '@/player/camera/cameraShake';
import { isCalm } from '@/shell/a11y/a11yState';
import { laneX, ROAD_HALF_WIDTH } from '@/track/tuning';
import type { LaneObstacle } from '@/traffic/lanes/laneRules';
import { gapAhead, obstaclesOf } from '@/traffic/roadObstacles';
import { removeCar } from '@/traffic/trafficPool';
import { cruiseAt } from '../rules/careerTables';
import type { CarreiraFase, CarreiraResultado } from '../rules/phaseRecord';
import { startLanes } from '../rules/rivalPace';
import { rivalForca } from '../rules/rivalStrength';
import { CareerChip, type RunTally } from './careerChip';
import { CarreiraChegada } from './finish/CarreiraChegada';
import { FinishCamera } from './finish/FinishCamera';
import { RaceContext, Racer, rankRacers } from './rivals/racerRecord';
import { buildRivalCar, forgetRivalCars, type RivalCar } from './rivals/rivalCars';
import { stepRacer } from './rivals/rivalDriver';

const DRIVING: ReadonlySet<GameState> = new Set(['running', 'finished', 'crashing', 'busted']);
const SHOWN = { aheadM: 420, behindM: 160 } as const;
const VIEW = { heightM: 0.9, reach: 1.25 } as const;
const YAW = { share: 0.8, leastSpeed: 8 } as const;
const CONTACT = { shake: 0.35, everyMs: 400 } as const;
/** Around a rival's place on the grid, so that it does not start inside another car. */
const START_CLEAR = { aheadM: 60, behindM: 45, across: 2.6 } as const;
const SEED = { factor: 31, perRival: 7 } as const;
/** A rival that is still on the road is taken to go on at its speed, or at this one. */
const LEAST_FINAL_SPEED = 20;

export class CarreiraRivais {
  readonly group = new Group();
  fase: CarreiraFase | null = null;
  racers: Racer[] = [];
  /** The `racers`, the leader first. They step in this order, since each gives way to those ahead of it. */
  private readonly running: Racer[] = [];
  /** The rivals' cars with ids from 1, in the fase's order. */
  entradaCars: { id: number; name: string; group: Group }[] = [];
  /** Where and when the player crossed the line, and the seconds driven since. */
  cross: { t: number; d: number; x: number } | null = null;
  postT = 0;

  private cars: RivalCar[] = [];
  private chegada: CarreiraChegada | null = null;
  private readonly ctx = new RaceContext();
  private readonly camera: FinishCamera;
  private readonly chip: CareerChip;
  private readonly tally: RunTally = { position: 1, clock: 0, nearMisses: 0, boostTime: 0, escapes: 0 };
  private contatoAt = Number.NEGATIVE_INFINITY;
  private readonly seen: WakeMaker[] = [];
  private readonly onRoad: LaneObstacle[] = [];
  private readonly point = new Vector3();

  constructor(readonly game: Game) {
    this.group.name = 'carreira-rivais';
    this.camera = new FinishCamera(game.rig);
    this.chip = new CareerChip(game.hud);
    this.ctx.gapAhead = (x, z) => gapAhead(game.traffic, x, z);
  }

  /** The cruising speed after so many metres. */
  static cruise(distanceM: number): number {
    return cruiseAt(distanceM);
  }

  /** Builds the rivals' cars. One that cannot be built is replaced. */
  async prepare(fase: CarreiraFase): Promise<void> {
    this.clear();
    this.fase = fase;
    const cars = await Promise.all(
      fase.rivais.map(({ carro, nome }, slot) => buildRivalCar(this.game, carro, slot, nome)),
    );
    if (this.fase !== fase) {
      for (const car of cars) car.dispose();
      return;
    }
    this.cars = cars;
    this.entradaCars = cars.map(({ group }, i) => ({ id: i + 1, name: fase.rivais[i].nome, group }));
    for (const { group } of cars) this.group.add(group);
    this.game.scene.add(this.group);
    this.lineUp(fase);
  }

  /** At the start of the run, once its road, its car and its traffic stand. */
  place(): void {
    const { fase, game } = this;
    if (!fase) return;
    this.cross = null;
    this.postT = 0;
    this.camera.stop();
    this.chegada?.dispose();
    this.chegada = new CarreiraChegada(fase.meta, game.world.lowScenery);
    game.scene.add(this.chegada.group);
    prepareForRoute(game, this.chegada.group);
    this.lineUp(fase);
    for (const racer of this.racers) {
      this.clearPlace(racer);
      if (racer.group) racer.group.visible = true;
    }
    this.showRacers(0, false);
    this.chip.show(fase);
  }

  /** In every step of the run. */
  frame(dt: number, state: GameState): void {
    const { fase, game } = this;
    if (!fase) return;
    const drives = dt > 0 && DRIVING.has(state);
    if (drives) {
      this.drive(dt, fase);
      if (this.cross) this.postT += dt;
    }
    this.showRacers(dt, drives);
    const calm = isCalm();
    this.chegada?.frame(dt, game.run.distance, calm);
    this.camera.frame(this.cross ? game.run.distance - this.cross.d : 0);
    if (isDriving(game)) this.paintChip(dt);
  }

  /** True once, when the player reaches the line. */
  crossed(playerDistance: number): boolean {
    const { fase, game } = this;
    if (!fase || this.cross || playerDistance < fase.meta) return false;
    this.cross = { t: game.run.raceTime, d: playerDistance, x: game.player.x };
    this.postT = 0;
    this.chegada?.burst();
    if (!isCalm() && !game.rig.inCockpit) this.camera.start(game.player.x);
    return true;
  }

  /** How fast time passes: behind the line it slows down for a moment. `seconds` are real ones. */
  warp(seconds: number): number {
    return this.camera.warp(seconds);
  }

  clock(): number {
    return this.cross ? this.cross.t + this.postT : this.game.run.raceTime;
  }

  /** The player's place, from 1. */
  position(): number {
    const { cross, racers, game } = this;
    let place = 1;
    for (let i = 0; i < racers.length; i++) {
      const { fin, d } = racers[i];
      if (cross ? fin >= 0 && fin < cross.t : fin >= 0 || d > game.run.distance) place++;
    }
    return place;
  }

  /** What the run amounts to, if it ends now and for this reason. Crossing the line outweighs any reason. */
  result(end: CarreiraResultado['fim']): CarreiraResultado {
    const { cross, fase, racers } = this;
    const { distance, raceTime, nearMisses, boostTime, escapes } = this.game.run;
    return {
      fim: cross ? 'chegou' : end,
      d: roundTo(cross ? Math.max(cross.d, fase?.meta ?? 0) : distance, 1),
      t: roundTo(cross ? cross.t : raceTime, 3),
      raspoes: nearMisses,
      nitro: roundTo(boostTime, 2),
      fugas: escapes,
      ...(racers.length > 0 && { rivais: racers.map((racer) => this.finishTime(racer)) }),
    };
  }

  /** The rivals in whose wake the player may ride. The list is reused. */
  draftCands(): readonly WakeMaker[] {
    return this.seen;
  }

  /** The rivals that all others have to mind. The list is reused. */
  pushObstacles(): readonly LaneObstacle[] {
    return this.onRoad;
  }

  clear(): void {
    this.fase = null;
    this.cross = null;
    for (const car of this.cars) car.dispose();
    this.cars = [];
    this.racers = [];
    this.running.length = 0;
    this.entradaCars = [];
    this.seen.length = this.onRoad.length = 0;
    this.game.traffic.flashFrom = [];
    this.game.traffic.external = [];
    this.chip.hide();
    this.chegada?.dispose();
    this.chegada = null;
    this.camera.stop();
    this.group.removeFromParent();
  }

  /** Clears, and forgets the cars that were kept for the next race. */
  dispose(): void {
    this.clear();
    forgetRivalCars();
  }

  private lineUp(fase: CarreiraFase): void {
    const lanes = startLanes(
      fase.rivais.slice(0, this.cars.length).map(({ largada }) => largada),
      this.game.player.x,
    );
    this.racers = this.cars.map((car, i) => {
      const racer = new Racer(fase, i, rivalForca(fase, i).forca, car);
      racer.seed(fase.seed * SEED.factor + i * SEED.perRival + 1);
      racer.lane = racer.goal = lanes[i];
      racer.x = racer.obs.x = laneX(racer.lane);
      racer.obs.z = racer.z;
      racer.obs.speed = racer.v;
      return racer;
    });
    this.running.splice(0, this.running.length, ...this.racers);
  }

  private clearPlace({ x, z }: Racer): void {
    const { traffic } = this.game;
    for (let i = traffic.cars.length - 1; i >= 0; i--) {
      const car = traffic.cars[i];
      const isInTheWay = car.z > z - START_CLEAR.aheadM && car.z < z + START_CLEAR.behindM;
      if (isInTheWay && Math.abs(car.x - x) < START_CLEAR.across) removeCar(traffic, car);
    }
  }

  private drive(dt: number, fase: CarreiraFase): void {
    const { ctx, running, game } = this;
    this.lookAround(fase);
    rankRacers(running);
    for (let i = 0; i < running.length; i++) stepRacer(running[i], ctx, dt);
    game.traffic.flashFrom = ctx.flash;
    if (ctx.contato.hit) this.pushPlayer();
  }

  private lookAround({ meta }: CarreiraFase): void {
    const { ctx, racers, game } = this;
    const { player, traffic, rivals, rig } = game;
    ctx.cars = obstaclesOf(traffic);
    ctx.player = player;
    ctx.playerObs.x = player.x;
    ctx.playerObs.speed = player.speed;
    ctx.pd = game.run.distance;
    ctx.t = this.clock();
    ctx.meta = meta;
    ctx.narrow = rivals.narrow;
    ctx.flash.length = 0;
    ctx.contato.dx = ctx.contato.dv = 0;
    ctx.contato.hit = false;
    rig.camera.updateMatrixWorld();
    for (let i = 0; i < racers.length; i++) racers[i].oculto = this.isHidden(racers[i]);
  }

  private isHidden({ x, z }: Racer): boolean {
    if (z < -SHOWN.aheadM) return true;
    const { point } = this;
    point.set(x, VIEW.heightM, z).project(this.game.rig.camera);
    return Math.abs(point.z) > 1 || Math.abs(point.x) > VIEW.reach || Math.abs(point.y) > VIEW.reach;
  }

  private pushPlayer(): void {
    const { player, rig } = this.game;
    const { dx, dv } = this.ctx.contato;
    const edge = ROAD_HALF_WIDTH - player.width / 2;
    if (dx !== 0) player.x = clamp(player.x + dx, Math.min(player.x, -edge), Math.max(player.x, edge));
    player.speed = Math.max(0, player.speed + dv);
    const now = performance.now();
    if (now - this.contatoAt < CONTACT.everyMs) return;
    this.contatoAt = now;
    addShake(rig, CONTACT.shake);
  }

  private showRacers(dt: number, drives: boolean): void {
    const { racers, seen, onRoad, game } = this;
    let shown = 0;
    let solid = 0;
    for (let i = 0; i < racers.length; i++) {
      const racer = racers[i];
      const { car, obs } = racer;
      racer.z = obs.z = game.run.distance - racer.d;
      const isShown = racer.z > -SHOWN.aheadM && racer.z < SHOWN.behindM;
      if (car) car.group.visible = isShown;
      if (!isShown) continue;
      seen[shown++] = obs;
      if (!racer.fantasma) onRoad[solid++] = obs;
      const yaw = -Math.atan2(racer.vx, Math.max(racer.v, YAW.leastSpeed)) * YAW.share;
      car?.show(racer.x, racer.z, yaw, racer.v * dt, game);
      car?.burn(dt, drives && racer.boost);
    }
    seen.length = shown;
    onRoad.length = solid;
  }

  private paintChip(dt: number): void {
    const { tally, game } = this;
    tally.position = this.position();
    tally.clock = this.clock();
    tally.nearMisses = game.run.nearMisses;
    tally.boostTime = game.run.boostTime;
    tally.escapes = game.run.escapes;
    this.chip.update(dt, tally);
  }

  private finishTime({ fin, d, v, fase }: Racer): number {
    const left = Math.max(0, fase.meta - d);
    return roundTo(fin >= 0 ? fin : this.clock() + left / Math.max(v, LEAST_FINAL_SPEED), 2);
  }
}
