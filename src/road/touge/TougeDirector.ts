/**
 * Plays the mountain passes that the route has laid out: it empties the road before one, narrows it for police and
 * rivals, thickens the fog, sends the scripted cars and puts up the roadblock at its end.
 */
import { Group, type Object3D } from 'three';
import { once } from '@/base/loading/once';
import { smoothstep } from '@/base/maths';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { registerTexts, tr } from '@/shell/text/texts';
import type { TickerEntry, TougePass } from '@/track/routeModel';
import { laneX, TRAFFIC_TUNING } from '@/track/tuning';
import type { TrafficPlayer } from '@/traffic/looks/trafficTypes';
import { BlitzRoadblock, clearRoadblock, spawnTouge, updateRoadblock } from '@/traffic/police/BlitzRoadblock';
import { blitzWarmGroup } from '@/traffic/police/blitzPieces';
import type { RoadLimits } from '@/traffic/roadLimits';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { removeCar } from '@/traffic/trafficPool';
import { removeForBlitz } from '@/traffic/trafficSpawning';
import { FallingLeaves } from './FallingLeaves';
import { NARROW, onNarrowRoad, syncZoneAt } from './passLimits';
import { armTougeCars, retireNear, TougeCars, updateTougeCars } from './tougeCars';

registerTexts({
  'race.touge.ahead': 'Serra à frente',
  'race.touge.aheadSub': '{name} · pista simples, mão dupla',
  'race.touge.next': '{name} · pista simples',
  'race.touge.nitro': '{name} · nitro infinito',
  'race.touge.block': 'Bloqueio à frente',
});

/** Metres before the start of a pass. */
const BEFORE = { current: 1500, noTraffic: 900, cleared: 700, announced: 420 } as const;
/** Metres after its end; `noTraffic` counts from the roadblock. */
const AFTER = { current: 80, farRefill: 500, noTraffic: 60 } as const;
const CLEARING = { keepM: 140, farM: 330, marginM: 40, unseenM: 170 } as const;
const FOG = { strength: 1.1, liftsBeforeExitM: 120 } as const;
const ROADBLOCK = {
  spawnFromM: 520,
  spawnUntilM: 100,
  seenBehindM: 50,
  announcedBeforeExitM: 300,
  crashZ: -2.5,
} as const;
/** The funnel is this long, and the walls are harmless this far beyond it and beyond the exit. */
const FUNNEL = { lengthM: 96, slackM: 10 } as const;

export interface TougeHost {
  route: RouteGenerator;
  traffic: TrafficManager;
  /** Police and rivals. */
  drivers: readonly RoadLimits[];
  player: TrafficPlayer & { speed: number };
  low: boolean;
  /** The traffic follows a schedule, which knows nothing of the pass. */
  synced: boolean;
  /** A saved replay jumps about, and the scripted cars of its race were not recorded. */
  replayed: boolean;
  /** Police may close the road there, at the end of a pass. */
  hasRoadblockAt(d: number): boolean;
  /** All that is met there is a ghost, and nobody can brake. */
  isHauntedAt(d: number): boolean;
  holdRivals(): void;
  setDense(level: number): void;
  popup(title: string, text: string): void;
  /** Compiles an object's shaders. */
  prepare(object: Object3D): void;
}

/** What happened in one step. The next step clears it. */
export interface TougeEvents {
  /** Where the player hit a car or the roadblock. */
  crash: { x: number; z: number } | null;
  /** Where the player broke through the roadblock's barrier. */
  broke: number | null;
}

export class TougeDirector {
  /** Null while detached. */
  host: TougeHost | null = null;
  /** The game adds it to the scene. */
  readonly group = new Group();
  readonly block = new BlitzRoadblock();
  /** Built for the first route that has passes. */
  readonly stock = once(() => buildStock(this));
  readonly events: TougeEvents = { crash: null, broke: null };
  readonly ticker: TickerEntry = { label: '', distance: 0 };
  /** The pass that the player is in or near, and the player's distance. */
  cur: PassProgress | null = null;
  d0 = 0;
}

/** What has been done for a pass, each once. */
class PassProgress {
  cleared = false;
  announced = false;
  blocked = false;
  readonly nextLabel: string;
  readonly nitroLabel: string;

  constructor(readonly pass: TougePass) {
    this.nextLabel = tr('race.touge.next', { name: pass.name });
    this.nitroLabel = tr('race.touge.nitro', { name: pass.name });
  }
}

function buildStock({ group, block }: TougeDirector) {
  const pool = new TougeCars();
  const leaves = new FallingLeaves();
  armTougeCars(pool, null, false);
  leaves.reset(false);
  group.add(pool.smoke.points, leaves.points, block.group);
  return { pool, leaves, roadblockSample: blitzWarmGroup() };
}

/** Hands `prepare` everything of a pass that has a shader. */
export function warmTouge(director: TougeDirector, prepare: (object: Object3D) => void): void {
  const { pool, roadblockSample } = director.stock();
  for (const object of [director.group, pool.cars[0].build.group, roadblockSample]) prepare(object);
}

/** Does nothing on a route without passes. */
export function attachTouge(director: TougeDirector, host: TougeHost): void {
  detachTouge(director);
  if (!host.route.touge) return;
  const { traffic } = host;
  const { pool, leaves } = director.stock();
  director.host = host;
  director.block.batchParent = traffic.group;
  leaves.reset(host.low);
  for (const { build } of pool.cars) traffic.group.add(build.group);
  traffic.scripted = pool.cars;
  warmTouge(director, host.prepare);

  traffic.copLaneBlocked = (lane) => director.cur !== null && !inOwnLane(laneX(lane));
  for (const driver of host.drivers) driver.narrow = (z) => halfWidthAt(director, director.d0 - z);
  if (!host.synced) return;
  traffic.sync.hideSync = (z) => syncZoneAt(host.route, director.d0 - z) === 'hidden';
  traffic.sync.ghostSync = (z) => syncZoneAt(host.route, director.d0 - z) === 'ghost';
}

export function detachTouge(director: TougeDirector): void {
  const { host } = director;
  if (!host) return;
  const { pool, leaves } = director.stock();
  clearRoadblock(director.block);
  armTougeCars(pool, null, host.low);
  leaves.reset(host.low);
  for (const { build } of pool.cars) build.group.removeFromParent();
  for (const driver of host.drivers) driver.narrow = null;
  host.setDense(0);
  host.traffic.copLaneBlocked = host.traffic.sync.hideSync = host.traffic.sync.ghostSync = null;
  host.traffic.refillMin = 0;
  host.traffic.scripted = [];
  director.host = director.cur = null;
}

/** The player has been put elsewhere: whatever has been done for the pass is done anew. */
export function restartTouge(director: TougeDirector): void {
  clearRoadblock(director.block);
  director.cur = null;
}

/** Every step, after the zone has set the traffic's density. */
export function tougeZone(director: TougeDirector, d: number, dt: number, running: boolean): void {
  const { host } = director;
  if (!host) return;
  const { route, traffic, player } = host;
  const { biome, type } = route.segmentAt(d);
  director.d0 = d;
  director.stock().leaves.update(dt, biome === 'serra' && type !== 'tunnel', player.speed);
  traffic.refillMin = passAround(route, d, AFTER.farRefill) ? TRAFFIC_TUNING.spawnDistance : 0;

  const pass = passAround(route, d, AFTER.current);
  if (pass !== (director.cur?.pass ?? null)) director.cur = pass && new PassProgress(pass);
  host.setDense(pass ? fogAt(pass, d) : 0);
  if (!director.cur) return;
  emptyRoad(host, director.cur.pass, d);
  playCues(director, host, director.cur, running);
}

/** Takes the scripted cars between two z off the road. */
export function clearTougeNear(director: TougeDirector, from: number, to: number): void {
  if (director.host) retireNear(director.stock().pool, from, to);
}

/** One step of the scripted cars and the roadblock. The answer is the director's own record. */
export function tougeEvents(director: TougeDirector, dt: number, d: number, collide: boolean): TougeEvents {
  const { host, events } = director;
  events.crash = events.broke = null;
  if (!host) return events;
  events.crash = updateTougeCars(director.stock().pool, dt, d, host.player, host.route, collide);
  const met = updateRoadblock(director.block, dt, d, host.player, collide);
  if (met.crash) events.crash ??= { x: met.crashX, z: ROADBLOCK.crashZ };
  if (met.broke) events.broke = met.breakX;
  return events;
}

/** What comes next in the pass, for the HUD. The record is reused. */
export function tougeTicker({ cur, host, ticker }: TougeDirector, d: number): TickerEntry | null {
  if (!cur) return null;
  const { narrowFrom, narrowTo, block } = cur.pass;
  const approaching = d < narrowFrom - NARROW.marginM;
  const nearBlock = d >= narrowTo - ROADBLOCK.announcedBeforeExitM && d < block;
  if (!approaching && !(nearBlock && host?.hasRoadblockAt(block))) return null;
  ticker.label = approaching ? cur.nextLabel : tr('race.touge.block');
  ticker.distance = (approaching ? narrowFrom : block) - d;
  return ticker;
}

/** The zone chip while the pass makes the nitro endless; else null. */
export function tougeInfinite({ cur }: TougeDirector, d: number): string | null {
  return cur && d >= cur.pass.narrowFrom - FUNNEL.lengthM && d < cur.pass.open ? cur.nitroLabel : null;
}

/** The road is changing its width here, so a wall may come to the car. */
export function inTougeTaper({ cur }: TougeDirector, d: number): boolean {
  if (!cur) return false;
  const { narrowFrom, narrowTo, open } = cur.pass;
  const { lengthM, slackM } = FUNNEL;
  return (
    (d >= narrowFrom - lengthM - slackM && d < narrowFrom + slackM) || (d >= narrowTo - slackM && d < open + slackM)
  );
}

function passAround({ touges }: RouteGenerator, d: number, afterM: number): TougePass | null {
  for (const pass of touges) if (d >= pass.a - BEFORE.current && d <= pass.end + afterM) return pass;
  return null;
}

function inOwnLane(x: number): boolean {
  return x >= 0 && x <= NARROW.halfWidth;
}

function halfWidthAt({ cur }: TougeDirector, d: number): number {
  return cur && onNarrowRoad(cur.pass, d, NARROW.marginM) ? NARROW.halfWidth : Number.POSITIVE_INFINITY;
}

function fogAt({ a, narrowFrom, narrowTo, open }: TougePass, d: number): number {
  return FOG.strength * smoothstep(a, narrowFrom, d) * (1 - smoothstep(narrowTo - FOG.liftsBeforeExitM, open, d));
}

/** Lets no traffic come, and takes away what is left where it has no lane or nobody would miss it. */
function emptyRoad(host: TougeHost, pass: TougePass, d: number): void {
  const { traffic } = host;
  if (d > pass.a - BEFORE.noTraffic && d < pass.block + AFTER.noTraffic) {
    traffic.densityScale = 0;
    host.holdRivals();
  }
  for (let i = traffic.cars.length - 1; i >= 0; i--) {
    const car = traffic.cars[i];
    if (car.controlled || car.sched || !onNarrowRoad(pass, d - car.z, CLEARING.marginM)) continue;
    if (!inOwnLane(car.x) || car.z < -CLEARING.unseenM) removeCar(traffic, car);
  }
}

function playCues(director: TougeDirector, host: TougeHost, cur: PassProgress, running: boolean): void {
  const { pass } = cur;
  const d = director.d0;
  // Where it must not be seen to appear. A replay may begin right before it, or a little beyond.
  const spawnUntilM = host.replayed ? -ROADBLOCK.seenBehindM : ROADBLOCK.spawnUntilM;
  if (!cur.cleared && d > pass.a - BEFORE.cleared) {
    cur.cleared = true;
    removeForBlitz(host.traffic, pass.narrowFrom - d, host.player.speed, CLEARING.keepM, CLEARING.farM);
    const isHaunted = host.isHauntedAt(pass.narrowFrom) || host.isHauntedAt(pass.narrowTo);
    if (!host.replayed) armTougeCars(director.stock().pool, isHaunted ? null : pass, host.low);
    warmTouge(director, host.prepare);
  }
  // Whoever joins a room beyond the narrow road is not told that it lies ahead.
  if (!cur.announced && running && d > pass.a - BEFORE.announced && d < pass.narrowTo) {
    cur.announced = true;
    host.popup(tr('race.touge.ahead'), tr('race.touge.aheadSub', { name: pass.name }));
  }
  if (!cur.blocked && pass.block - d < ROADBLOCK.spawnFromM && pass.block - d > spawnUntilM) {
    cur.blocked = true;
    if (host.hasRoadblockAt(pass.block)) spawnTouge(director.block, pass.block, pass.blockSide);
  }
}
