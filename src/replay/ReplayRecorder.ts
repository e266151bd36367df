/**
 * Samples an online race into columns: the player's car, every other car, and the few events that a player of the file
 * could not work out. It knows no game; times are on the race clock, in seconds.
 */
import { roundTo } from '@/base/maths';
import type { ReplayRunState } from './file/replayFields';
import { EVENT, EVENT_KIND, OTHER, OTHER_FLAG, OWN, RUN_STATES, SCALE } from './file/replayFields';
import { quantize, ReplayTrack } from './file/replayTracks';
import { REPLAY_FORMAT, REPLAY_WORLD, type ReplayData, type ReplayHeader } from './file/replayTypes';

const LONGEST_S = 900;
/** Rows a second, and how many seconds the first buffers hold. */
const RATE = { me: 15, others: 10 } as const;
const FIRST_ROOM = { seconds: 300, events: 64 } as const;
const FEWEST_ROWS = 2;

export type RecordedHeader = Omit<ReplayHeader, 'fmt' | 'world' | 'dur' | 'result'>;

export interface OwnSample {
  /** The distance driven. */
  d: number;
  x: number;
  y: number;
  yaw: number;
  roll: number;
  pitch: number;
  speed: number;
  flags: number;
}

export class ReplayRecorder {
  head: RecordedHeader | null = null;
  me: ReplayTrack | null = null;
  /** The other cars by player, in the order of the roster. */
  readonly rm = new Map<number, ReplayTrack>();
  /** What happened. */
  ev: ReplayTrack | null = null;
  /** When the next samples are due. */
  nextMe = 0;
  nextRm = 0;
  /** The time of the last own sample. */
  lastT = 0;
  stopped = false;

  get active(): boolean {
    return this.head !== null && !this.stopped;
  }
}

export function beginRecorder(rec: ReplayRecorder, head: RecordedHeader): void {
  clearRecorder(rec);
  rec.head = head;
  rec.me = new ReplayTrack(OWN.columns, FIRST_ROOM.seconds * RATE.me);
  rec.ev = new ReplayTrack(EVENT.columns, FIRST_ROOM.events);
  for (const { id } of head.players) {
    if (id !== head.me) rec.rm.set(id, new ReplayTrack(OTHER.columns, FIRST_ROOM.seconds * RATE.others));
  }
}

export function clearRecorder(rec: ReplayRecorder): void {
  rec.head = rec.me = rec.ev = null;
  rec.rm.clear();
  rec.nextMe = rec.nextRm = rec.lastT = 0;
  rec.stopped = false;
}

/** Whether the player's car is to be sampled now. A race that goes on for too long is not recorded to its end. */
export function dueMe(rec: ReplayRecorder, t: number): boolean {
  if (t > LONGEST_S) rec.stopped = true;
  return rec.active && t >= rec.nextMe;
}

export function dueOthers(rec: ReplayRecorder, t: number): boolean {
  return rec.active && t >= rec.nextRm && t <= LONGEST_S;
}

/** After a long frame the samples go on at their pace, and do not catch up. */
function nextDue(due: number, t: number, rate: number): number {
  return Math.max(due + 1 / rate, t + 0.5 / rate);
}

function isLater({ cols, length }: ReplayTrack, time: number): boolean {
  return length === 0 || time > cols[0].last();
}

export function sampleMe(rec: ReplayRecorder, t: number, car: OwnSample): void {
  const { me } = rec;
  if (!me || rec.stopped) return;
  rec.nextMe = nextDue(rec.nextMe, t, RATE.me);
  const time = quantize(t, SCALE.time);
  if (!isLater(me, time)) return;
  rec.lastT = Math.max(rec.lastT, t);
  const { cols } = me;
  cols[OWN.t].push(time);
  cols[OWN.d].push(quantize(car.d, SCALE.distance));
  cols[OWN.x].push(quantize(car.x, SCALE.place));
  cols[OWN.y].push(quantize(car.y, SCALE.place));
  cols[OWN.yaw].push(quantize(car.yaw, SCALE.angle));
  cols[OWN.roll].push(quantize(car.roll, SCALE.angle));
  cols[OWN.pitch].push(quantize(car.pitch, SCALE.angle));
  cols[OWN.speed].push(quantize(car.speed, SCALE.speed));
  cols[OWN.flags].push(car.flags);
}

/** Closes a round of `sampleOther`. */
export function doneOthers(rec: ReplayRecorder, t: number): void {
  rec.nextRm = nextDue(rec.nextRm, t, RATE.others);
}

/** Who joined after the start has no track. */
export function sampleOther(
  rec: ReplayRecorder,
  t: number,
  car: {
    id: number;
    showD: number;
    showX: number;
    showV: number;
    boosting: boolean;
    flash: boolean;
    st: string;
    w: number;
  },
): void {
  const track = rec.rm.get(car.id);
  const time = quantize(t, SCALE.time);
  if (!track || rec.stopped || !isLater(track, time)) return;
  const state = RUN_STATES.indexOf(car.st as ReplayRunState);
  const flags = (car.boosting ? OTHER_FLAG.nitro : 0) + (car.flash ? OTHER_FLAG.flash : 0);
  const { cols } = track;
  cols[OTHER.t].push(time);
  cols[OTHER.d].push(quantize(car.showD, SCALE.distance));
  cols[OTHER.x].push(quantize(car.showX, SCALE.place));
  cols[OTHER.speed].push(quantize(car.showV, SCALE.speed));
  cols[OTHER.flags].push(flags + ((state < 0 ? RUN_STATES.length - 1 : state) << OTHER_FLAG.stateBits));
  cols[OTHER.w].push(car.w);
}

export function noteEvent(rec: ReplayRecorder, t: number, kind: keyof typeof EVENT_KIND, a = 0, b = 0, c = 0): void {
  if (!rec.ev || rec.stopped) return;
  const { cols } = rec.ev;
  cols[EVENT.t].push(quantize(t, SCALE.time));
  cols[EVENT.kind].push(EVENT_KIND[kind]);
  cols[EVENT.a].push(a);
  cols[EVENT.b].push(b);
  cols[EVENT.c].push(c);
}

/** Null when there is too little to play. The columns are views of the recorder's own. */
export function recordedData(rec: ReplayRecorder, result: ReplayHeader['result']): ReplayData | null {
  const { head, me, ev } = rec;
  if (!head || !me || !ev || me.length < FEWEST_ROWS) return null;
  const dur = roundTo(rec.lastT, 1);
  return {
    header: { ...head, fmt: REPLAY_FORMAT, world: REPLAY_WORLD, dur, result },
    me: me.columns(),
    remotes: [...rec.rm].filter(([, { length }]) => length > 0).map(([id, track]) => ({ id, track: track.columns() })),
    events: ev.columns(),
  };
}
