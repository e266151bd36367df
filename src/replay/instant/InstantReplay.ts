/**
 * Keeps the last seconds of every run in memory, and plays them again. Recording fills frames that were made once;
 * playing finds the moment between two of them and tells its host what is to be seen and heard.
 */
import { clamp, lerp } from '@/base/maths';
import { MARK_VALUES, type ReplayMarks } from '@/core/effects/replayMarks';
import { lerpAngle } from '../replayCamera';
import { ReplayFrame, ReplayMoment } from './ReplayFrame';
import { clearCast, enterStage, leaveStage, type RoadCast, recordRoad, showRoad } from './RoadCast';
import { InstantShots, resetShots, stepShots } from './shots';

export const REPLAY_FPS = 30;
const SECONDS = { kept: 25, played: 12, fewest: 2 } as const;
export const REPLAY_MAX_FRAMES = SECONDS.kept * REPLAY_FPS;
const FEWEST_FRAMES = SECONDS.fewest * REPLAY_FPS + 1;

export interface InstantHost {
  /** A point relative to the player's car, and the side of the other party. */
  onCrash(x: number, z: number, side: number): void;
  onSound(kind: number, a: number, b: number): void;
  onEnd(): void;
}

export class InstantReplay {
  /** A ring: the oldest frame stands at `first`. */
  readonly frames: ReplayFrame[] = [];
  first = 0;
  count = 0;
  /** The recorder's clock, and the time since its last frame. */
  time = 0;
  acc = 0;

  playing = false;
  paused = false;
  speed = 1;
  /** The playback's time on the recorder's clock. */
  t = 0;
  start = 0;
  end = 0;
  /** What happened up to here has been played. */
  lastCrashT = 0;
  /** The moment on screen, and the one that the game stood at when the playback began. */
  readonly now = new ReplayMoment();
  readonly found = new ReplayMoment();
  readonly shots = new InstantShots();

  constructor(
    readonly cast: RoadCast,
    readonly host: InstantHost,
  ) {}

  get hasData(): boolean {
    return this.count >= FEWEST_FRAMES;
  }

  get progress(): number {
    const from = playedFrom(this);
    return clamp((this.t - from) / Math.max(0.1, this.end - from), 0, 1);
  }
}

/** For a new run. The frames are made for the first one, and kept. */
export function clearReplay(replay: InstantReplay): void {
  while (replay.frames.length < REPLAY_MAX_FRAMES) replay.frames.push(new ReplayFrame());
  replay.first = replay.count = replay.time = replay.acc = 0;
  clearCast(replay.cast);
}

/** Answers whether a frame is due. A crash gets one at once, so that it happens again at its own moment. */
export function tickReplay(replay: InstantReplay, dt: number, marks: ReplayMarks): boolean {
  replay.time += dt;
  replay.acc += dt;
  return replay.acc >= 1 / REPLAY_FPS || marks.crashSide !== 0;
}

/** Answers the next frame, its road and marks filled in, for the caller to add the rest. */
export function captureFrame(replay: InstantReplay, marks: ReplayMarks): ReplayFrame {
  replay.acc = 0;
  if (replay.count === REPLAY_MAX_FRAMES) replay.first = (replay.first + 1) % REPLAY_MAX_FRAMES;
  else replay.count++;
  const frame = frameOf(replay, replay.count - 1);
  frame.t = replay.time;
  recordRoad(replay.cast, frame.cars, replay.time);

  frame.crashSide = marks.crashSide;
  frame.crashX = marks.crashX;
  frame.crashZ = marks.crashZ;
  frame.sfx.set(marks.sfx);
  frame.sfxCount = marks.sfxCount;
  marks.crashSide = marks.sfxCount = 0;
  return frame;
}

/** Call it only with data. */
export function beginReplay(replay: InstantReplay): void {
  replay.playing = true;
  replay.paused = false;
  replay.speed = 1;
  replay.start = frameOf(replay, 0).t;
  replay.end = frameOf(replay, replay.count - 1).t;
  replay.t = replay.lastCrashT = playedFrom(replay);
  enterStage(replay.cast, replay.time);
  const opening = indexAt(replay, replay.t);
  showMoment(replay, opening, opening, 0);
  resetShots(replay.shots, replay.now.d);
}

export function stopReplay(replay: InstantReplay): void {
  if (!replay.playing) return;
  replay.playing = false;
  leaveStage(replay.cast);
}

/** One step of the playback: `now` and the road show the next moment. False once the end is reached. */
export function updateReplay(replay: InstantReplay, dt: number): boolean {
  if (!replay.playing) return false;
  if (!replay.paused) replay.t += dt * replay.speed;
  if (replay.t >= replay.end) {
    replay.host.onEnd();
    return false;
  }
  if (!replay.paused) stepShots(replay.shots, dt, replay.now.d);

  const a = indexAt(replay, replay.t);
  const b = Math.min(a + 1, replay.count - 1);
  playEvents(replay, a);
  const from = frameOf(replay, a).t;
  const span = frameOf(replay, b).t - from;
  showMoment(replay, a, b, span > 0 ? clamp((replay.t - from) / span, 0, 1) : 0);
  return true;
}

function playedFrom({ start, end }: InstantReplay): number {
  return Math.max(start, end - SECONDS.played);
}

/** Counted from the oldest. */
function frameOf({ frames, first }: InstantReplay, index: number): ReplayFrame {
  return frames[(first + index) % REPLAY_MAX_FRAMES];
}

/** The last frame at or before a time. */
function indexAt(replay: InstantReplay, time: number): number {
  let low = 0;
  let high = replay.count - 1;
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if (frameOf(replay, middle).t <= time) low = middle;
    else high = middle - 1;
  }
  return low;
}

function playEvents(replay: InstantReplay, last: number): void {
  const { host } = replay;
  for (let index = indexAt(replay, replay.lastCrashT); index <= last; index++) {
    const frame = frameOf(replay, index);
    if (frame.t <= replay.lastCrashT) continue;
    if (frame.crashSide !== 0) host.onCrash(frame.crashX, frame.crashZ, frame.crashSide);
    const { sfx, sfxCount } = frame;
    for (let at = 0; at < sfxCount; at += MARK_VALUES) host.onSound(sfx[at], sfx[at + 1], sfx[at + 2]);
  }
  replay.lastCrashT = replay.t;
}

function showMoment(replay: InstantReplay, a: number, b: number, share: number): void {
  const { now, cast, t } = replay;
  const from = frameOf(replay, a);
  const to = frameOf(replay, b);
  const d = lerp(from.d, to.d, share);
  showRoad(cast, from.cars, to.cars, share, t, d - now.d);
  now.d = d;
  now.tunnel = from.tunnel;
  now.siren = lerp(from.siren, to.siren, share);
  now.sirenPan = lerp(from.sirenPan, to.sirenPan, share);

  // Whatever is on or off stays as it last was.
  const pose = Object.assign(now.p, from.p);
  pose.x = lerp(from.p.x, to.p.x, share);
  pose.y = lerp(from.p.y, to.p.y, share);
  pose.yaw = lerpAngle(from.p.yaw, to.p.yaw, share);
  pose.roll = lerp(from.p.roll, to.p.roll, share);
  pose.pitch = lerp(from.p.pitch, to.p.pitch, share);
  pose.speed = lerp(from.p.speed, to.p.speed, share);
}
