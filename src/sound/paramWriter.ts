/**
 * How audio parameters are moved. Dozens are written every frame, so a write that changes nothing is skipped; and a
 * voice that has fallen silent is parked, which takes it and all that feeds it off the audio thread.
 */
import type { SoundEngine } from './SoundEngine';

const PARKING = { afterTimeConstants: 10, leastSeconds: 0.1 } as const;
/** A nudge by less than this share of the last value is skipped. */
const NUDGE_SHARE = 0.001;
const NOT_PENDING = -1;

interface Park {
  readonly node: AudioNode;
  readonly dest: AudioNode;
  on: boolean;
  /** The context time from which the node may be disconnected. */
  quietAt: number;
}

interface ParamRecord {
  /** The last target written, NaN when there is none. */
  last: number;
  tau: number;
  pendingValue: number;
  pendingTau: number;
  park: Park | null;
}

export class ParamMemory {
  /** Weak, because engine-kit voices come and go with the cars around. */
  readonly records = new WeakMap<AudioParam, ParamRecord>();
  /** Glides asked for while the clock stood still; their times would be stale. */
  readonly glidePending = new Set<AudioParam>();
  readonly parks: Park[] = [];
}

function recordOf(audio: SoundEngine, param: AudioParam): ParamRecord {
  let record = audio.params.records.get(param);
  if (!record) {
    record = { last: Number.NaN, tau: Number.NaN, pendingValue: Number.NaN, pendingTau: Number.NaN, park: null };
    audio.params.records.set(param, record);
  }
  return record;
}

export function isRunning(audio: SoundEngine): boolean {
  return audio.graph?.ctx.state === 'running';
}

/** Moves a parameter toward `value` from `time` on, with the time constant `tau`. */
export function glide(audio: SoundEngine, param: AudioParam, value: number, time: number, tau: number): void {
  const record = recordOf(audio, param);
  if (!isRunning(audio)) {
    record.pendingValue = value;
    record.pendingTau = tau;
    audio.params.glidePending.add(param);
    return;
  }
  if (record.last === value && record.tau === tau) return;
  record.last = value;
  record.tau = tau;
  if (record.park) updatePark(record.park, value, time, tau);
  param.setTargetAtTime(value, time, tau);
}

/** A glide for values that are written anew every frame: tiny changes and writes to a stopped clock are dropped. */
export function nudge(
  audio: SoundEngine,
  param: AudioParam,
  value: number,
  time: number,
  tau: number,
  epsilon = 0,
): void {
  if (!isRunning(audio)) return;
  const record = recordOf(audio, param);
  if (Math.abs(value - record.last) <= Math.max(epsilon, NUDGE_SHARE * Math.abs(record.last))) return;
  record.last = value;
  record.tau = tau;
  param.setTargetAtTime(value, time, tau);
}

export function flushGlides(audio: SoundEngine): void {
  if (!audio.graph || !isRunning(audio)) return;
  for (const param of audio.params.glidePending) {
    const { pendingValue, pendingTau } = recordOf(audio, param);
    glide(audio, param, pendingValue, audio.graph.ctx.currentTime, pendingTau);
  }
  audio.params.glidePending.clear();
}

/** The last target of a parameter; 0 when it has none. */
export function lastWritten(audio: SoundEngine, param: AudioParam): number {
  return recordOf(audio, param).last || 0;
}

/** For whoever has moved a parameter by hand: the next glide is written whatever its value. */
export function forgetWritten(audio: SoundEngine, param: AudioParam): void {
  recordOf(audio, param).last = Number.NaN;
}

/** Lets `node`, which is connected to `dest`, leave the graph while `param` rests at zero. */
export function park(audio: SoundEngine, param: AudioParam, node: AudioNode, dest: AudioNode): void {
  const record = recordOf(audio, param);
  if (record.park) return;
  record.park = { node, dest, on: true, quietAt: NOT_PENDING };
  audio.params.parks.push(record.park);
}

function updatePark(entry: Park, level: number, time: number, tau: number): void {
  if (level > 0) {
    entry.quietAt = NOT_PENDING;
    if (!entry.on) entry.node.connect(entry.dest);
    entry.on = true;
  } else if (entry.quietAt === NOT_PENDING) {
    entry.quietAt = time + Math.max(PARKING.leastSeconds, PARKING.afterTimeConstants * tau);
  }
}

export function sweepParks(audio: SoundEngine, time: number): void {
  const { parks } = audio.params;
  for (let i = 0; i < parks.length; i++) {
    const entry = parks[i];
    if (!entry.on || entry.quietAt === NOT_PENDING || time < entry.quietAt) continue;
    entry.node.disconnect(entry.dest);
    entry.on = false;
  }
}
