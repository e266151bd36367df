/**
 * Other cars' exhaust pops, rendered ahead. A live pop costs dozens of nodes and a take costs four, so the recipe is
 * rendered offline in a few classes of strength and level, as those come up, within a memory budget.
 */
import { type Random, seededRandom } from '@/base/seededGenerators';
import type { PopSound } from '@/cars/catalogue/engineSounds';
import { bufferSource, chain, disconnectAtEnd, filterNode, gainNode, oscillatorNode, pannerNode } from '../graph/nodes';
import { ATTACK, type Sweep, shapeSlide, type Tone } from '../oneShots';
import { popBlast, popCrackles, popThump, softCrackles } from './popRecipe';

export interface PopRequest {
  readonly strength: number;
  readonly hard: boolean;
  readonly pops: PopSound;
  readonly level: number;
  readonly pan: number;
}

interface Entry {
  readonly takes: AudioBuffer[];
  /** Plays so far; the takes take turns. */
  next: number;
  bytes: number;
  /** Takes that nobody has asked to be rendered. */
  pending: number;
}

/** A request falls into the first class whose `from` it reaches, and is rendered as that class's `value`. */
type Classes = readonly { readonly from: number; readonly value: number }[];

const STRENGTHS: Classes = [
  { from: 0.75, value: 0.875 },
  { from: 0.5, value: 0.625 },
  { from: -Infinity, value: 0.375 },
];
const LEVELS: Classes = [
  { from: 0.25, value: 0.5 },
  { from: 0.0625, value: 0.125 },
  { from: -Infinity, value: 0.03125 },
];

const TAKES = { noise: 3, thump: 1 } as const;
const BUDGET_BYTES = 2 * 1024 * 1024;
const RENDER = { gapMs: 120, spareSeconds: 0.005, seed: 5369127, seedStep: 2654435761 } as const;

function classOf(classes: Classes, value: number): number {
  return classes.find(({ from }) => value >= from)?.value ?? 0;
}

export class PopTakeCache {
  /** The entry used longest ago comes first. */
  private readonly entries = new Map<string, Entry>();
  private bytes = 0;
  private readonly queue: (() => Promise<void>)[] = [];
  private running = false;
  private renders = 0;
  /** Offline rendering is missing or has failed: every pop is played live. */
  private dead = typeof OfflineAudioContext !== 'function';

  constructor(
    private readonly ctx: BaseAudioContext,
    private readonly noise: AudioBuffer,
  ) {}

  /** False when there is no take for this pop, and the caller must play it live. */
  play(request: PopRequest, out: AudioNode): boolean {
    const { hard, pops } = request;
    if (this.dead || !(request.level > 0)) return false;
    const strength = classOf(STRENGTHS, request.strength);
    const level = classOf(LEVELS, request.level);
    const crackles = hard ? `h${pops.crackle}` : `s${softCrackles(pops.crackle)}`;
    const noise = this.take(`p${crackles}|${strength}|${level}`, TAKES.noise, () => {
      const random = this.nextRandom();
      return this.renderNoise(popBlast(random, strength, level), popCrackles(random, hard, pops.crackle, level));
    });
    const thump = this.take(`c${pops.thump}|${strength}|${level}`, TAKES.thump, () =>
      this.renderThump(popThump(pops.thump, strength, level)),
    );
    if (!noise || !thump) return false;

    const gain = gainNode(this.ctx, request.level / level);
    const panner = pannerNode(this.ctx, request.pan);
    const noiseSource = bufferSource(this.ctx, noise);
    const thumpSource = bufferSource(this.ctx, thump);
    chain(noiseSource, panner, gain, out);
    chain(thumpSource, gain);
    disconnectAtEnd(noise.length > thump.length ? noiseSource : thumpSource, noiseSource, thumpSource, panner, gain);
    noiseSource.start();
    thumpSource.start();
    return true;
  }

  /** The next take of a class, if it has one. Each call orders one more until the class has all it wants. */
  private take(key: string, wanted: number, render: () => Promise<AudioBuffer>): AudioBuffer | null {
    const entry = this.entries.get(key) ?? { takes: [], next: 0, bytes: 0, pending: wanted };
    this.entries.delete(key);
    this.entries.set(key, entry);
    if (entry.pending > 0) {
      entry.pending--;
      this.enqueue(async () => this.store(key, entry, await render()));
    }
    return entry.takes.length > 0 ? entry.takes[entry.next++ % entry.takes.length] : null;
  }

  private store(key: string, entry: Entry, take: AudioBuffer): void {
    if (!take.length) throw new Error('the take is empty');
    if (this.entries.get(key) !== entry) return;
    const bytes = take.length * Float32Array.BYTES_PER_ELEMENT;
    entry.takes.push(take);
    entry.bytes += bytes;
    this.bytes += bytes;
    this.trim(entry);
  }

  private trim(spared: Entry): void {
    for (const [key, entry] of this.entries) {
      if (this.bytes <= BUDGET_BYTES) return;
      if (entry === spared || entry.bytes === 0) continue;
      this.bytes -= entry.bytes;
      this.entries.delete(key);
    }
  }

  private enqueue(task: () => Promise<void>): void {
    this.queue.push(task);
    if (!this.running) this.pump(0);
  }

  private pump(waitMs: number): void {
    const task = this.queue.shift();
    this.running = task !== undefined;
    if (!task) return;
    setTimeout(async () => {
      try {
        await task();
      } catch {
        this.dead = true;
        this.queue.length = 0;
      }
      this.pump(RENDER.gapMs);
    }, waitMs);
  }

  private nextRandom(): Random {
    return seededRandom((RENDER.seed + ++this.renders * RENDER.seedStep) >>> 0);
  }

  private offline(seconds: number): OfflineAudioContext {
    const { sampleRate } = this.ctx;
    return new OfflineAudioContext(1, Math.ceil((seconds + RENDER.spareSeconds) * sampleRate), sampleRate);
  }

  private renderNoise(blast: Sweep, crackles: readonly Sweep[]): Promise<AudioBuffer> {
    const sweeps = [blast, ...crackles];
    const ctx = this.offline(Math.max(...sweeps.map(({ delay = 0, dur }) => delay + dur)));
    for (const sweep of sweeps) {
      const source = bufferSource(ctx, this.noise);
      const filter = filterNode(ctx, sweep.filter, sweep.hz, sweep.q);
      const gain = gainNode(ctx, 0);
      shapeSlide(filter.frequency, gain.gain, sweep, sweep.delay ?? 0, sweep === blast ? ATTACK.sweep : ATTACK.sweepAt);
      chain(source, filter, gain, ctx.destination);
      source.start(sweep.delay, sweep.offset);
    }
    return ctx.startRendering();
  }

  private renderThump(thump: Tone): Promise<AudioBuffer> {
    const ctx = this.offline(thump.dur);
    const source = oscillatorNode(ctx, thump.wave, thump.hz);
    const gain = gainNode(ctx, 0);
    shapeSlide(source.frequency, gain.gain, thump, 0, ATTACK.tone);
    chain(source, gain, ctx.destination);
    source.start();
    return ctx.startRendering();
  }
}
