/** Shows the stretch of a shared schedule around the player as traffic cars, placed by the race clock alone. */
import { clamp, lerp, smoothstep } from '@/base/maths';
import { plainPaintMat } from '@/cars/paint/carMaterials';
import { applyTrafficShade } from '@/cars/traffic/fogThinning';
import { a11yState } from '@/shell/a11y/a11yState';
import { LANE_COUNT, laneX, TRAFFIC_TUNING } from '@/track/tuning';
import { BLINK } from '@/traffic/lanes/laneChanges';
import { placeModel, setBlinker } from '@/traffic/looks/trafficLooks';
import type { ScheduledCar, TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { removeCar } from '@/traffic/trafficPool';
import { spawn } from '@/traffic/trafficSpawning';
import type { SyncState, Yield } from './SyncState';
import { NO_LANE, poseAt, roadAt, ScheduledPose, type TrafficSchedule } from './trafficSchedule';

/** Metres beyond the traffic's usual reach behind the player: for a car as scheduled, and for one that was hit. */
const BEHIND = { extra: 12, wreckExtra: 20 } as const;
/** A longer way between two updates is a jump, after which nothing stays hidden. */
const JUMP_M = 60;
/** A car that comes into reach so far ahead has driven on by about this much more when it is met. */
const DRIVES_ON_SHARE = 1.2;
/** After a longer time between two updates, the traffic has driven on past a player who stood still. */
const STOOD_STILL_S = 0.25;
/** In seconds: a yielding car signals first, then moves. */
const YIELD_TIMING = { signal: 0.6, move: 1 } as const;
const FLICKERS_PER_SECOND = { usual: 8, photosensitive: 2.5 } as const;

const inReach: ScheduledCar[] = [];
const pose = new ScheduledPose();

/** Installs a schedule, or ends the synced mode with null. Clear the traffic first. */
export function setSync({ sync }: TrafficManager, schedule: TrafficSchedule | null): void {
  sync.schedule = schedule;
  for (const kept of [sync.cars, sync.yields, sync.lastMet, sync.hidden]) kept.clear();
}

/** Where nobody else is on the road, a car that would be met in a pass is left out from the start, not taken away in sight. */
function staysAway({ hideSticky, hidden, cars, hideSync }: SyncState, id: number, z: number): boolean {
  if (!hideSticky) return false;
  return hidden.has(id) || (!cars.has(id) && z < 0 && hideSync?.(z + DRIVES_ON_SHARE * z) === true);
}

function isHidden(sync: SyncState, id: number, z: number): boolean {
  if (!sync.hideSync || !(staysAway(sync, id, z) || sync.hideSync(z))) {
    sync.hidden.delete(id);
    return false;
  }
  sync.hidden.add(id);
  return true;
}

function bringOn(traffic: TrafficManager, entry: ScheduledCar): TrafficVehicle {
  const car = spawn(traffic, entry.kind, entry.lane, 0, entry.v, entry.id);
  car.sched = entry;
  for (const mesh of car.build.paintMeshes) mesh.material = plainPaintMat(entry.color);
  applyTrafficShade(car.build);
  traffic.sync.cars.set(entry.id, car);
  return car;
}

/** The car keeps its sway and weave, about the new lane. */
function applyYield({ dir, t0 }: Yield, clock: number): void {
  const lane = clamp(pose.lane + dir, 0, LANE_COUNT - 1);
  const moved = smoothstep(0, YIELD_TIMING.move, clock - t0 - YIELD_TIMING.signal);
  if (moved < 1 && lane !== pose.lane) pose.blink = dir;
  pose.x += moved * (laneX(lane) - laneX(pose.lane));
  if (moved > 0.5) pose.lane = lane;
}

/** A car that weaves across the middle of the road stays at home where a fork's median is in its way. */
function holdAtFork({ fork }: TrafficManager, { lane, alt }: ScheduledCar, z: number): void {
  const crosses = alt !== NO_LANE && lane < LANE_COUNT / 2 !== alt < LANE_COUNT / 2;
  const hold = fork && crosses ? fork.syncHold(z) : 0;
  if (hold <= 0) return;
  pose.x = lerp(pose.x, laneX(lane), hold);
  if (hold > 0.5) pose.lane = lane;
  pose.blink = 0;
}

function place(
  traffic: TrafficManager,
  schedule: TrafficSchedule,
  car: TrafficVehicle,
  entry: ScheduledCar,
  z: number,
) {
  const { clock, yields, ghostSync, hideSticky } = traffic.sync;
  poseAt(entry, clock, pose);
  const yielded = yields.get(entry.id);
  if (yielded && !schedule.fixedLane(entry.lane) && !schedule.fixedLane(pose.lane + yielded.dir))
    applyYield(yielded, clock);
  holdAtFork(traffic, entry, z);

  car.x = pose.x;
  car.z = z;
  car.lane = pose.lane;
  car.speed = entry.v;
  car.ghost = !hideSticky && (ghostSync?.(z) ?? false);
  placeModel(car);
  const flickers = a11yState.photo ? FLICKERS_PER_SECOND.photosensitive : FLICKERS_PER_SECOND.usual;
  if (car.ghost && Math.floor(clock * flickers) % 2 !== 0) car.build.group.visible = false;
  const lit = clock - BLINK.period * Math.floor(clock / BLINK.period) < BLINK.lit;
  setBlinker(car, pose.blink < 0 ? -1 : 1, lit && pose.blink !== 0);
}

/** Called as `lastMet.forEach`, which walks a map without making anything. */
function dropIfGone(this: TrafficManager, metAt: number, id: number): void {
  const { sync } = this;
  const car = sync.cars.get(id);
  const inReachNow = metAt === sync.tick;
  const wreckBehind = car?.hit && car.z > TRAFFIC_TUNING.despawnBehind + BEHIND.wreckExtra;
  if (car && (!inReachNow || wreckBehind || sync.hidden.has(id))) removeCar(this, car);
  if (inReachNow) return;
  sync.lastMet.delete(id);
  sync.hidden.delete(id);
  sync.yields.delete(id);
}

/** Call it in every step, before the traffic's own tick. `distance` is the player's. */
export function syncUpdate(traffic: TrafficManager, clock: number, distance: number): void {
  const { sync } = traffic;
  const { schedule } = sync;
  if (!schedule || sync.noScript) return;
  if (Math.abs(distance - sync.distance) > JUMP_M) sync.hidden.clear();
  const stoodStill = clock - sync.clock > STOOD_STILL_S;
  sync.tick++;
  sync.distance = distance;
  traffic.blinkClock = sync.clock = clock;

  const from = distance - TRAFFIC_TUNING.despawnBehind - BEHIND.extra;
  for (const entry of schedule.carsAt(from, distance + TRAFFIC_TUNING.despawnAhead, clock, inReach)) {
    const z = distance - roadAt(entry, clock);
    sync.lastMet.set(entry.id, sync.tick);
    if (isHidden(sync, entry.id, z)) continue;
    const car = sync.cars.get(entry.id) ?? bringOn(traffic, entry);
    // Whoever came from behind meanwhile may be where the player is, and nobody could have steered clear of it. The cars
    // that were ahead are further away now, and as solid as before: a pause is no way out of a crash.
    if (stoodStill && car.z >= 0) car.ghostHold = true;
    if (!car.hit) place(traffic, schedule, car, entry, z);
  }
  sync.lastMet.forEach(dropIfGone, traffic);
}
