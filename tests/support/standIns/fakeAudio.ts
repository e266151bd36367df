/** An audio context for tests under Node. It makes no sound, but keeps every node, connection and scheduled value. */
import { vi } from 'vitest';
import { SoundEngine } from '@/sound/SoundEngine';
import { attachContext } from '@/sound/soundCore';

export class FakeParam {
  value = 0;
  readonly events: { value: number; time: number }[] = [];

  /** Where the parameter is headed. */
  get target(): number {
    return this.events.at(-1)?.value ?? this.value;
  }

  /** Refuses what a browser refuses. */
  private schedule(value: number, time: number, valid = true): void {
    if (!valid || !Number.isFinite(value) || !(time >= 0)) throw new RangeError(`cannot schedule ${value} at ${time}`);
    this.events.push({ value, time });
  }

  setValueAtTime = (value: number, time: number) => this.schedule(value, time);
  linearRampToValueAtTime = this.setValueAtTime;
  setTargetAtTime = (value: number, time: number, tau: number) => this.schedule(value, time, tau >= 0);
  exponentialRampToValueAtTime = (value: number, time: number) => this.schedule(value, time, value !== 0);

  setValueCurveAtTime(values: Float32Array, time: number, seconds: number): void {
    for (const [index, value] of values.entries()) this.schedule(value, time + (seconds * index) / (values.length - 1));
  }

  cancelScheduledValues(from: number): void {
    this.events.splice(0, Infinity, ...this.events.filter(({ time }) => time < from));
  }
}

export class FakeNode extends EventTarget {
  readonly outputs = new Set<unknown>();
  readonly gain = new FakeParam();
  readonly frequency = new FakeParam();
  readonly detune = new FakeParam();
  readonly Q = new FakeParam();
  readonly pan = new FakeParam();
  readonly playbackRate = new FakeParam();
  readonly delayTime = new FakeParam();
  buffer?: FakeBuffer;
  loop = false;
  startsAt: number | null = null;
  endsAt = Infinity;

  constructor(readonly context: FakeContext) {
    super();
    context.nodes.push(this);
  }

  connect<Target>(target: Target): Target {
    this.outputs.add(target);
    return target;
  }

  disconnect(target?: unknown): void {
    if (!target) this.outputs.clear();
    else if (!this.outputs.delete(target)) throw new Error('not connected');
  }

  start(at = 0): void {
    this.startsAt = Math.max(at, this.context.currentTime);
    if (this.buffer && !this.loop) this.endsAt = this.startsAt + this.buffer.duration;
  }

  stop(at: number): void {
    this.endsAt = at;
  }

  setPeriodicWave(): void {}

  reaches(target: unknown, seen = new Set<unknown>()): boolean {
    if (seen.has(this)) return false;
    seen.add(this);
    return [...this.outputs].some(
      (next) => next === target || (next instanceof FakeNode && next.reaches(target, seen)),
    );
  }
}

type FakeBuffer = ReturnType<FakeContext['createBuffer']>;

export class FakeContext extends EventTarget {
  readonly nodes: FakeNode[] = [];
  readonly destination = new FakeNode(this);
  readonly sampleRate = 8000;
  currentTime = 0;
  state = 'suspended';
  /** The platform will not let it run. */
  refuses = false;

  createGain = () => new FakeNode(this);
  createBiquadFilter = this.createGain;
  createOscillator = this.createGain;
  createBufferSource = this.createGain;
  createStereoPanner = this.createGain;
  createWaveShaper = this.createGain;
  createDelay = this.createGain;
  createConvolver = this.createGain;
  createPeriodicWave = () => ({});
  decodeAudioData = async () => this.createBuffer(1, 2.7 * this.sampleRate);

  createDynamicsCompressor() {
    const params = ['threshold', 'ratio', 'knee', 'attack', 'release'].map((name) => [name, new FakeParam()]);
    return Object.assign(new FakeNode(this), Object.fromEntries(params));
  }

  createBuffer(_channels: number, length: number) {
    const samples = new Float32Array(length);
    return { length, duration: length / this.sampleRate, getChannelData: () => samples };
  }

  suspend = vi.fn(async () => this.enter('suspended'));
  resume = vi.fn(async () => {
    if (this.refuses) throw new Error('not allowed');
    this.enter('running');
  });

  enter(state: string): void {
    if (state === this.state) return;
    this.state = state;
    this.dispatchEvent(new Event('statechange'));
  }

  /** Moves the clock on, and ends the sources whose time is up. */
  advance(seconds: number): void {
    this.currentTime += seconds;
    for (const node of this.nodes.filter(({ endsAt }) => endsAt <= this.currentTime)) {
      node.endsAt = Infinity;
      node.dispatchEvent(new Event('ended'));
    }
  }

  get connected(): number {
    return this.nodes.filter(({ outputs }) => outputs.size > 0).length;
  }

  /** The sources that `action` starts. */
  startedBy(action: () => void): FakeNode[] {
    const before = this.nodes.length;
    action();
    return this.nodes.slice(before).filter(({ startsAt }) => startsAt !== null);
  }
}

export const fakeNode = (node: unknown) => node as FakeNode;
export const fakeParam = (param: unknown) => param as FakeParam;

/** A sound engine with all its voices built, on a running context. Timers are fake, and so is the one clip. */
export async function runningAudio(): Promise<{ audio: SoundEngine; ctx: FakeContext }> {
  // The job queue belongs to the page: what the test before left in it must not block this one.
  if (vi.isFakeTimers()) vi.runAllTimers();
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => new Response('clip'));
  const ctx = new FakeContext();
  ctx.state = 'running';
  const audio = new SoundEngine(true);
  await attachContext(audio, ctx as unknown as BaseAudioContext);
  await vi.runAllTimersAsync();
  return { audio, ctx };
}
