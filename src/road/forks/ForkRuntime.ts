/**
 * Plays the planned forks during a run: it opens the median on screen, keeps the player on the side first taken,
 * lends its lane rules to everyone else who drives, and fires the expressway's radar.
 */
import type { Object3D } from 'three';
import { msToKmh } from '@/base/maths';
import { placeCar } from '@/player/carBody';
import { SCRAPE, sideOf } from '@/player/carWalls';
import type { PlayerCar } from '@/player/PlayerCar';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { radarCatches } from '@/road/signs/radarPlan';
import type { WorldStreamer } from '@/road/world/WorldStreamer';
import { registerTexts, tr } from '@/shell/text/texts';
import type { Side, TickerEntry } from '@/track/routeModel';
import { POLICE_TUNING } from '@/track/tuning';
import { type PoliceManager, startPursuit } from '@/traffic/police/PoliceManager';
import type { RoadLimits } from '@/traffic/roadLimits';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import { ForkLanes, offMedian } from './ForkLanes';
import { FORK_TUNING, ForkPlanner, type ForkRules, forkEnvelope, type RoadFork } from './ForkPlanner';
import { followSide, hideFork, showFork } from './forkBend';

registerTexts({
  'race.fork.choice': '{left} ou {right}',
  'race.fork.tunel': 'Túnel',
  'race.fork.mata': 'Mata',
  'race.fork.express': 'Expressa',
});

/** Metres before the nose and after the tail. */
const SHOWN = { before: 640, after: 40 } as const;
const CURRENT = { before: 1500, after: 120 } as const;
const CROWDED = { before: 380, untilTailM: 60, density: 1.3 } as const;
const ANNOUNCED_M = 1100;
const RADAR = { reachM: 60, policeBehindM: 30, policeSpeedShare: 0.8 } as const;

export interface ForkHost {
  route: RouteGenerator;
  world: Pick<WorldStreamer, 'forks'>;
  traffic: TrafficManager;
  police: PoliceManager;
  /** Police and rivals. */
  drivers: readonly RoadLimits[];
  player: PlayerCar;
  /** Effects that lie around the car, such as rain and sparks. */
  follow: readonly Object3D[];
  holdRivals(): void;
  onRadar(kmh: number): void;
}

export class ForkRuntime {
  /** Null while detached. */
  run: ForkRun | null = null;
  /** The player scraped the median wall in this step. */
  innerScrape = false;
}

/** What lasts as long as one attachment. */
class ForkRun {
  readonly lanes = new ForkLanes();
  /** The carriageway that the player took, and the fork that it was taken at. */
  side: Side = 1;
  sideOf: RoadFork | null = null;
  /** How far the median pushed the player out in the step before. */
  prevW = 0;
  radarDone: RoadFork | null = null;
  readonly ticker: TickerEntry = { label: '', distance: 0 };
  tickerOf: RoadFork | null = null;

  constructor(
    readonly host: ForkHost,
    readonly plan: ForkPlanner,
  ) {}
}

export function attachForks(forks: ForkRuntime, host: ForkHost, rules: ForkRules): void {
  detachForks(forks);
  const run = new ForkRun(host, new ForkPlanner(host.route, rules));
  run.plan.update();
  host.world.forks = run.plan;
  for (const driver of [host.traffic, ...host.drivers]) driver.fork = run.lanes;
  forks.run = run;
}

export function detachForks(forks: ForkRuntime): void {
  if (!forks.run) return;
  const { world, traffic, drivers, follow } = forks.run.host;
  hideFork();
  followSide(follow, 0);
  world.forks = null;
  for (const driver of [traffic, ...drivers]) driver.fork = null;
  forks.run = null;
  forks.innerScrape = false;
}

/** The player has been put elsewhere: the carriageway is chosen anew. */
export function forgetForkSide({ run }: ForkRuntime): void {
  if (run) run.sideOf = null;
}

/** Every step, between sampling the bend and updating the world. */
export function frameForks({ run }: ForkRuntime, d: number): void {
  if (!run) return;
  const { player, follow } = run.host;
  run.plan.update();
  run.lanes.d0 = d;
  const fork = run.plan.around(d, SHOWN.before, SHOWN.after);
  if (!fork) {
    hideFork();
    followSide(follow, 0);
    return;
  }
  const inside = d >= fork.a && d <= fork.b;
  const side = inside ? sideTaken(run, fork) : sideOf(player.x);
  if (inside && player.crashed) pushOffMedian(player, side, medianLimit(fork, d));
  showFork(fork, d, player.x, side, inside);
  followSide(follow, side);
}

/** Every running step, between the player's car and the traffic. */
export function forksAfterPlayer(forks: ForkRuntime, d: number, dt: number): void {
  const { run } = forks;
  forks.innerScrape = false;
  if (!run) return;
  const fork = run.plan.around(d, CURRENT.before, CURRENT.after);
  run.lanes.d0 = d;
  run.lanes.cur = fork;
  if (!fork) return;
  const { traffic } = run.host;
  if (d < fork.b) run.host.holdRivals();
  if (d > fork.a - CROWDED.before && d < fork.b - CROWDED.untilTailM) traffic.densityScale *= CROWDED.density;
  forks.innerScrape = holdPlayer(run, fork, d, dt);
  watchRadar(run, fork, d);
}

export function inForkTunnel({ run }: ForkRuntime, d: number): boolean {
  const fork = run?.sideOf;
  return fork?.kind === 'tunel' && run?.side === fork.busy && d >= fork.ta && d < fork.tb;
}

/** Where a car may be across the road at a distance, for one that is placed by the numbers. */
export function botKeep({ run }: ForkRuntime, d: number, x: number, sideHint: number): number {
  const fork = run?.plan.around(d, 0, 0);
  return fork ? offMedian(fork, d, x, sideHint) : x;
}

/** The choice ahead, for the HUD. The record is reused. */
export function forkTicker({ run }: ForkRuntime, d: number): TickerEntry | null {
  const fork = run?.plan.around(d, ANNOUNCED_M, 0);
  if (!run || !fork || d >= fork.a) return null;
  if (run.tickerOf !== fork) {
    run.ticker.label = tr('race.fork.choice', { left: sideName(fork, -1), right: sideName(fork, 1) });
    run.tickerOf = fork;
  }
  run.ticker.distance = fork.a - d;
  return run.ticker;
}

function sideName({ busy, kind }: RoadFork, side: Side): string {
  if (side !== busy) return tr('race.fork.express');
  return kind === 'tunel' ? tr('race.fork.tunel') : tr('race.fork.mata');
}

/** Fixed the first time that it is asked for at a fork. */
function sideTaken(run: ForkRun, fork: RoadFork): Side {
  if (run.sideOf !== fork) run.side = sideOf(run.host.player.x);
  run.sideOf = fork;
  return run.side;
}

function medianLimit(fork: RoadFork, d: number): number {
  return FORK_TUNING.playerX * forkEnvelope(fork, d);
}

/** Answers whether the car had to be moved. */
function pushOffMedian(player: PlayerCar, side: Side, limit: number): boolean {
  if (side * player.x >= limit) return false;
  player.x = side * limit;
  placeCar(player);
  return true;
}

/** Answers whether the car scrapes along the median wall. */
function holdPlayer(run: ForkRun, fork: RoadFork, d: number, dt: number): boolean {
  const { player } = run.host;
  const limit = medianLimit(fork, d);
  const squeezed = limit > run.prevW + SCRAPE.closingM;
  run.prevW = limit;
  if (limit <= 0 || !pushOffMedian(player, sideTaken(run, fork), limit)) return false;

  const steersIn = run.side * player.vx < 0;
  if (steersIn) player.vx = 0;
  if (!(steersIn || squeezed) || player.speed <= SCRAPE.fromSpeed) return false;
  player.scraping = true;
  player.speed -= SCRAPE.decel * dt;
  return true;
}

function watchRadar(run: ForkRun, fork: RoadFork, d: number): void {
  if (fork.radar === null || run.radarDone === fork || d < fork.radar || d >= fork.radar + RADAR.reachM) return;
  run.radarDone = fork;
  const { player, police, traffic } = run.host;
  const { speed, lights, crashed } = player;
  const caught = radarCatches(speed, lights.lightsOff, police.status !== 'none', crashed, POLICE_TUNING.radarSpeed);
  if (!caught || sideTaken(run, fork) !== fork.open) return;
  startPursuit(police, spawnAt(traffic, 'police', player.x, RADAR.policeBehindM, RADAR.policeSpeedShare * speed));
  run.host.onRadar(Math.round(msToKmh(speed)));
}
