/**
 * Plays a decoded replay: it keeps the time, says where every car is at that time, and hands out what happened. It holds
 * no objects of the scene; the viewing puts its samples on the road. Seconds, metres and m/s.
 */
import { clamp, lerp } from '@/base/maths';
import { EVENT, EVENT_KIND, OTHER, OTHER_FLAG, OWN, type ReplayRunState, RUN_STATES, SCALE } from './file/replayFields';
import type { TrackColumns } from './file/replayTracks';
import type { ReplayData } from './file/replayTypes';
import { playedTime } from './playedTime';
import { PlayerCameras } from './playerCameras';
import { lerpAngle } from './replayCamera';

/** In the place of an index into the others: the car of the recorded player. */
export const OWN_CAR = -1;
const SPEEDS: readonly number[] = [0.5, 1, 2];
/** A car is shown this long before its first sample. */
const EARLY_MS = 400;
/** Two samples this far, in stored units, from where their speeds lead are a respawn, and nothing glides there. */
const JUMP = 6 * SCALE.distance;

class OwnCar {
  /** The distance driven. */
  d = 0;
  x = 0;
  y = 0;
  yaw = 0;
  roll = 0;
  pitch = 0;
  v = 0;
  flags = 0;
}

export class OtherCar {
  on = false;
  /** The distance driven. */
  d = 0;
  x = 0;
  v = 0;
  boosting = false;
  flash = false;
  /** Whether the car still runs, or how its race ended. */
  st: ReplayRunState = 'out';
  /** How the car drifts and burns its tyres, packed by `burnWire`. */
  w = 0;
}

/** Between which rows a time lies. */
interface Between {
  /** The row before it. */
  i: number;
  /** The row after it. */
  j: number;
  /** How far on it lies from `i` to `j`, 0 to 1. */
  f: number;
}

export class ReplayPlayer {
  readonly start: number;
  readonly end: number;
  /** The time that is shown, in seconds of the race. */
  t: number;
  paused = false;
  speed = 1;
  /** The followed other player, as an index. */
  oppIdx = 0;
  readonly me = new OwnCar();
  /** In the order of `data.remotes`. */
  readonly rp: readonly OtherCar[];
  /** The picture has jumped: nothing of the frame before goes on. The viewing clears it. */
  jumped = true;
  /** The next event to hand out. */
  evNext = 0;
  readonly cams = new PlayerCameras();
  readonly between: Between = { i: 0, j: 0, f: 0 };

  constructor(readonly data: ReplayData) {
    const times = data.me.cols[OWN.t];
    this.start = times[0] / SCALE.time;
    this.end = times[times.length - 1] / SCALE.time;
    this.t = this.start;
    this.rp = data.remotes.map(() => new OtherCar());
  }

  get duration(): number {
    return Math.max(0.1, this.end - this.start);
  }

  get progress(): number {
    return clamp((this.t - this.start) / this.duration, 0, 1);
  }

  get hasOpp(): boolean {
    return this.rp.length > 0;
  }
}

export function seek(player: ReplayPlayer, time: number): void {
  const { events } = player.data;
  player.t = clamp(time, player.start, player.end);
  player.evNext = events.cols[EVENT.t].findIndex((at) => at > player.t * SCALE.time);
  if (player.evNext < 0) player.evNext = events.n;
  cut(player);
}

/** The next picture owes nothing to this one. */
function cut(player: ReplayPlayer): void {
  player.jumped = true;
  player.cams.camInit = false;
}

/** Answers the time that the world moves on by. At the end the replay pauses. */
export function advance(player: ReplayPlayer, dt: number): number {
  const step = playedTime(player, dt);
  if (step === 0) return 0;
  player.t = Math.min(player.end, player.t + step);
  if (player.t >= player.end) player.paused = true;
  return step;
}

/** Brings `me` and `rp` to the present time. */
export function sample(player: ReplayPlayer): void {
  sampleMe(player);
  for (let i = 0; i < player.rp.length; i++) sampleOther(player, player.data.remotes[i].track, player.rp[i]);
}

function sampleMe({ me, t, data, between }: ReplayPlayer): void {
  const { cols } = data.me;
  findRows(data.me, t * SCALE.time, between);
  me.d = read(cols[OWN.d], between, SCALE.distance);
  me.x = read(cols[OWN.x], between, SCALE.place);
  me.y = read(cols[OWN.y], between, SCALE.place);
  me.v = read(cols[OWN.speed], between, SCALE.speed);
  me.yaw = readAngle(cols[OWN.yaw], between);
  me.roll = readAngle(cols[OWN.roll], between);
  me.pitch = readAngle(cols[OWN.pitch], between);
  me.flags = cols[OWN.flags][between.i];
}

function read(column: Int32Array, { i, j, f }: Between, scale: number): number {
  return lerp(column[i], column[j], f) / scale;
}

function readAngle(column: Int32Array, { i, j, f }: Between): number {
  return lerpAngle(column[i] / SCALE.angle, column[j] / SCALE.angle, f);
}

function sampleOther({ t, between }: ReplayPlayer, track: TrackColumns, car: OtherCar): void {
  const { cols, n } = track;
  const time = t * SCALE.time;
  car.on = n > 0 && time >= cols[OTHER.t][0] - EARLY_MS;
  if (!car.on) return;
  findRows(track, time, between);
  const { i, j } = between;
  const f = between.f < 1 && isRespawn(track, i, j) ? 0 : between.f;
  car.d = lerp(cols[OTHER.d][i], cols[OTHER.d][j], f) / SCALE.distance;
  car.x = lerp(cols[OTHER.x][i], cols[OTHER.x][j], f) / SCALE.place;
  car.v = lerp(cols[OTHER.speed][i], cols[OTHER.speed][j], f) / SCALE.speed;
  const flags = cols[OTHER.flags][i];
  car.boosting = (flags & OTHER_FLAG.nitro) !== 0;
  car.flash = (flags & OTHER_FLAG.flash) !== 0;
  car.st = RUN_STATES[(flags >> OTHER_FLAG.stateBits) & OTHER_FLAG.stateMask] ?? 'out';
  car.w = cols[OTHER.w][i];
}

function isRespawn({ cols }: TrackColumns, i: number, j: number): boolean {
  const seconds = (cols[OTHER.t][j] - cols[OTHER.t][i]) / SCALE.time;
  const driven = cols[OTHER.d][j] - cols[OTHER.d][i];
  const expected = ((cols[OTHER.speed][i] + cols[OTHER.speed][j]) / 2) * seconds;
  return seconds > 0 && Math.abs(driven - expected) > JUMP;
}

function findRows({ cols, n }: TrackColumns, time: number, out: Between): void {
  const times = cols[0];
  let low = 0;
  let high = n - 1;
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if (times[middle] <= time) low = middle;
    else high = middle - 1;
  }
  out.i = low;
  out.j = Math.min(n - 1, low + 1);
  const span = times[out.j] - times[low];
  out.f = span > 0 ? clamp((time - times[low]) / span, 0, 1) : 0;
}

/**
 * What has happened since the last call. Only crashes have anything to show, and only one at a time: a file made to harm
 * can hold thousands in the same moment.
 */
export function takeEvents(player: ReplayPlayer, onCrash: (x: number, z: number, side: number) => void): void {
  const { cols, n } = player.data.events;
  let crash = -1;
  for (; player.evNext < n && cols[EVENT.t][player.evNext] <= player.t * SCALE.time; player.evNext++) {
    if (cols[EVENT.kind][player.evNext] === EVENT_KIND.crash) crash = player.evNext;
  }
  if (crash < 0) return;
  onCrash(cols[EVENT.a][crash] / SCALE.place, cols[EVENT.b][crash] / SCALE.place, cols[EVENT.c][crash] < 0 ? -1 : 1);
}

/** The cars of the traffic that moved aside after `from` and up to `to`; from `-Infinity` on, all up to then. */
export function yieldsBetween(
  { data: { events } }: ReplayPlayer,
  from: number,
  to: number,
  onYield: (car: number, dir: number, at: number) => void,
): void {
  const { cols, n } = events;
  for (let row = 0; row < n; row++) {
    const t = cols[EVENT.t][row] / SCALE.time;
    if (cols[EVENT.kind][row] !== EVENT_KIND.yield || t <= from || t > to) continue;
    onYield(cols[EVENT.a][row], cols[EVENT.b][row], cols[EVENT.c][row] / SCALE.time);
  }
}

export function nextSpeed(player: ReplayPlayer): void {
  player.speed = SPEEDS[(SPEEDS.indexOf(player.speed) + 1) % SPEEDS.length];
}

export function nextOpp(player: ReplayPlayer): void {
  if (!player.hasOpp) return;
  player.oppIdx = (player.oppIdx + 1) % player.rp.length;
  cut(player);
}
