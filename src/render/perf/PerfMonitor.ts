/**
 * Measures the running game frame by frame, for developers and testers: times, hitches by state and by stretch of
 * road, shaders compiled in play, and the worst frames with what happened in them.
 */
import { keepLast } from '@/base/collections/samples';
import { MINUTE_MS } from '@/base/durations';
import { type PerfEvent, perfEvent, takePerfEvents } from '@/base/perfLog';
import type { InterpStats } from '@/online/cars/motion/remoteSmoothing';
import type { NetStats } from '@/online/relay/link/netStats';
import type { perfInfo } from '@/render/GameRenderer';
import type { SampleList } from '@/render/quality/governor/SampleList';
import { FrameHistogram, SampleRing } from './frameStatistics';
import { type MinuteReport, minuteReport, tenths } from './perfFigures';

/** What the game tells about itself. The monitor reads these fields; the report carries all of them. */
interface GameReadout {
  state: string;
  km: number;
  /** In a match; free roam is one too. */
  online: boolean;
  free: boolean;
  quality: string;
  qualityAuto: boolean;
  autoAdj: boolean;
  fpsCap: number;
  gfx: object;
  audio: { state: string; rate: number; lat: number } | null;
  caches: object;
  /** In a match: the link to the relay, and how the others' cars follow what it brings. */
  net?: NetStats;
  interp?: InterpStats;
}

export interface PerfSource {
  frameInfo(): { calls: number; triangles: number };
  /** The GPU times since the last call. */
  gpuTake(): SampleList;
  gl(): WebGLRenderingContext | WebGL2RenderingContext;
  programs(): number;
  state(): string;
  /** The kind of road under the car, and the metres driven. */
  where(): string;
  dist(): number;
  render(): ReturnType<typeof perfInfo>;
  extra(): GameReadout;
  /** "Zerar" was pressed: whatever else is counted for the report starts afresh. */
  reset?(): void;
}

/** A long frame. Its parts are in ms. */
interface Spike {
  t: number;
  /** The interval since the frame before. */
  iv: number;
  /** The scripts' time. */
  cpu: number;
  /** The part of it spent drawing. */
  render: number;
  state: string;
  km: number;
  events: string[];
}

/** A longer interval is a pause or a hidden page, not a frame. */
const LONGEST_FRAME_MS = 1000;
const SLOW_MS = { frame: 25, hitch: 50, bigHitch: 100, script: 33 } as const;
const KEPT = { minutes: 120, spikes: 80 } as const;
const PAINT_EVERY_MS = 500;

/** Interval, script time, the part of it spent drawing, and GPU time. */
class Times<Kept> {
  readonly iv: Kept;
  readonly cpu: Kept;
  readonly render: Kept;
  readonly gpu: Kept;

  constructor(Keeper: new () => Kept) {
    this.iv = new Keeper();
    this.cpu = new Keeper();
    this.render = new Keeper();
    this.gpu = new Keeper();
  }
}

class Hitches {
  over50 = 0;
  over100 = 0;

  count(iv: number): void {
    if (iv > SLOW_MS.hitch) this.over50++;
    if (iv > SLOW_MS.bigHitch) this.over100++;
  }
}

export class Minute {
  readonly times = new Times(FrameHistogram);
  readonly hitches = new Hitches();
  /** Sums over its frames. */
  calls = 0;
  triangles = 0;
  programsAdded = 0;

  constructor(readonly startedAt: number) {}
}

export class Stretch {
  frames = 0;
  sumMs = 0;
  over25 = 0;
  over50 = 0;
  maxMs = 0;
  programsAdded = 0;
}

/** Everything that "Zerar" forgets. */
export class PerfSession {
  readonly startedAt = performance.now();
  readonly recent = new Times(SampleRing);
  readonly total = new Times(FrameHistogram);
  minute = new Minute(this.startedAt);
  readonly minutes: MinuteReport[] = [];
  readonly spikes: Spike[] = [];
  readonly hitchesByState = new Map<string, Hitches>();
  readonly programsByState = new Map<string, number>();
  readonly stretches = new Map<string, Stretch>();
  stretch = '';
  /** The last count of programs; unknown at first. */
  programs = Infinity;
}

function entryOf<Entry>(map: Map<string, Entry>, key: string, Fresh: new () => Entry): Entry {
  const entry = map.get(key) ?? new Fresh();
  map.set(key, entry);
  return entry;
}

function eventText({ kind, detail, ms }: PerfEvent): string {
  return [kind, detail, ms !== 0 && `${ms}ms`].filter(Boolean).join(' ');
}

export class PerfMonitor {
  session = new PerfSession();
  panel: { paint(): void; remove(): void } | null = null;
  private previousAt = 0;
  private paintAt = 0;

  constructor(readonly source: PerfSource) {}

  /** The frame's time stamp, and the clock when its work began, when its drawing began and when it ended. */
  frame(time: number, workAt: number, drawAt: number, endAt: number): void {
    const gapMs = this.previousAt > 0 ? time - this.previousAt : 0;
    const iv = gapMs < LONGEST_FRAME_MS ? gapMs : 0;
    const cpu = endAt - workAt;
    const state = this.source.state();
    const events = takePerfEvents();
    this.previousAt = time;

    this.countTimes(iv, cpu, endAt - drawAt);
    if (iv > SLOW_MS.hitch) entryOf(this.session.hitchesByState, state, Hitches).count(iv);
    const programsAdded = this.countPrograms(state);
    if (state === 'running') this.countStretch(iv, programsAdded);
    if (iv > SLOW_MS.hitch || cpu > SLOW_MS.script) this.spike(time, gapMs, cpu, endAt - drawAt, events);
    if (time - this.session.minute.startedAt >= MINUTE_MS) this.closeMinute(time);
    if (!this.panel || time < this.paintAt) return;
    this.paintAt = time + PAINT_EVERY_MS;
    this.panel.paint();
  }

  reset(): void {
    this.session = new PerfSession();
    this.source.reset?.();
    perfEvent('zerado');
  }

  private countTimes(iv: number, cpu: number, render: number): void {
    const { recent, total, minute } = this.session;
    const gpu = this.source.gpuTake();
    addTimes(recent, iv, cpu, render, gpu);
    addTimes(total, iv, cpu, render, gpu);
    addTimes(minute.times, iv, cpu, render, gpu);
    const { calls, triangles } = this.source.frameInfo();
    minute.calls += calls;
    minute.triangles += triangles;
    minute.hitches.count(iv);
  }

  /** Answers how many are new. */
  private countPrograms(state: string): number {
    const { session } = this;
    const programs = this.source.programs();
    const added = Math.max(0, programs - session.programs);
    session.programs = programs;
    session.minute.programsAdded += added;
    if (added > 0) session.programsByState.set(state, (session.programsByState.get(state) ?? 0) + added);
    return added;
  }

  private countStretch(iv: number, programsAdded: number): void {
    const { session, source } = this;
    const name = source.where();
    if (name !== session.stretch) perfEvent('trecho', `${name} ${Math.round(source.dist())}m`);
    session.stretch = name;
    const stretch = entryOf(session.stretches, name, Stretch);
    stretch.programsAdded += programsAdded;
    if (iv <= 0) return;
    stretch.frames++;
    stretch.sumMs += iv;
    stretch.maxMs = Math.max(stretch.maxMs, iv);
    if (iv > SLOW_MS.frame) stretch.over25++;
    if (iv > SLOW_MS.hitch) stretch.over50++;
  }

  private spike(time: number, iv: number, cpu: number, render: number, events: readonly PerfEvent[]): void {
    const { state, km } = this.source.extra();
    const times = { t: Math.round(time), iv: tenths(iv) ?? 0, cpu: tenths(cpu) ?? 0, render: tenths(render) ?? 0 };
    keepLast(this.session.spikes, { ...times, state, km, events: events.map(eventText) }, KEPT.spikes);
  }

  private closeMinute(time: number): void {
    const { session } = this;
    const number = Math.round((time - session.startedAt) / MINUTE_MS);
    keepLast(session.minutes, minuteReport(number, session.minute, this.source), KEPT.minutes);
    session.minute = new Minute(time);
  }
}

function addTimes(times: Times<{ add(ms: number): void }>, iv: number, cpu: number, render: number, gpu: SampleList) {
  if (iv > 0) times.iv.add(iv);
  times.cpu.add(cpu);
  times.render.add(render);
  for (let index = 0; index < gpu.count; index++) times.gpu.add(gpu.values[index]);
}
