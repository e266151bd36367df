/**
 * Finds out, between the frames of the menu, which tier this device can afford: it draws a few probe frames of each,
 * from low upwards, and stops at the first whose predicted frame is too long.
 */
import { asRecord, isFiniteNumber, isOneOf, numberIn } from '@/base/fields';
import { roundTo } from '@/base/maths';
import { lastHeavy } from '@/base/perfLog';
import { readRecord, writeJson } from '@/base/storage';
import { GAME_VERSION } from '@/shell/buildSettings';
import { userAgent } from '@/shell/device';
import { QUALITY_TIERS, type QualityTier } from '@/shell/gpuTier';

type MsByTier = Partial<Record<QualityTier, number>>;

export interface BenchResult {
  v: number;
  sig: string;
  /** Wall-clock time. */
  at: number;
  rec: QualityTier;
  /** The menu's frame rate and its script time per frame. */
  hz: number;
  cpu: number;
  /** Measured and predicted, for the tiers that were probed. */
  gpu: MsByTier;
  pred: MsByTier;
}

/** How the bench draws: the renderer's side of it. */
export interface BenchProbes<Tier extends { q: QualityTier }> {
  tiers: readonly Tier[];
  prepare(tier: Tier): Promise<unknown>;
  /** Draws one frame and answers its ms. */
  probe(tier: Tier): number;
}

const KEY = 'corvena.gfxBench';
const RECORD_VERSION = 2;

const BENCH_TIER_MS = { low: Infinity, medium: 16.4, high: 15.5 } as const;
/** What a tier's scenery and cars cost beside those that are on screen; a probe changes only pixels and effects. */
const BENCH_GPU_COST = { low: 1, medium: 1.35, high: 1.35 } as const;
const BENCH_CPU_COST = { low: 1, medium: 1.2, high: 1.2 } as const;
/** A race is heavier than the menu. */
const BENCH_SAFETY = 1.3;

const PROBES_PER_TIER = 5;
const REST_MS = { afterPreparing: 150, afterProbe: 250, afterOtherWork: 600 } as const;
const SAMPLES = { shortestIntervalMs: 2, longestIntervalMs: 100, longestCpuMs: 200, cpuKept: 60 } as const;

const ascending = (samples: readonly number[]): number[] => [...samples].sort((a, b) => a - b);
const tenths = (ms: number): number => roundTo(ms, 1);

/** Disturbances only ever add time, and the very shortest may be a fluke. */
function lowSample(samples: readonly number[]): number {
  return ascending(samples)[Math.min(1, samples.length - 1)];
}

function medianSample(samples: readonly number[]): number {
  return ascending(samples)[Math.floor(samples.length / 2)];
}

/** A result holds only for the same game on the same browser, screen and GPU. */
export function benchSignature(gpuName: string): string {
  return [GAME_VERSION, userAgent(), screen.width, screen.height, devicePixelRatio, gpuName].join('|');
}

function parseMsByTier(value: unknown): MsByTier {
  const known = Object.entries(asRecord(value)).filter(([q, ms]) => isOneOf(q, QUALITY_TIERS) && isFiniteNumber(ms));
  return Object.fromEntries(known);
}

export function loadBenchResult(signature: string): BenchResult | null {
  const { v, sig, rec, at, hz, cpu, gpu, pred } = readRecord(KEY);
  if (v !== RECORD_VERSION || sig !== signature || !isOneOf(rec, QUALITY_TIERS)) return null;
  const amount = (value: unknown): number => numberIn(value, 0, Infinity, 0);
  const times = { cpu: amount(cpu), gpu: parseMsByTier(gpu), pred: parseMsByTier(pred) };
  return { v, sig, at: amount(at), rec, hz: amount(hz), ...times };
}

function saveBenchResult(result: BenchResult): void {
  writeJson(KEY, result);
}

export class GfxBench<Tier extends { q: QualityTier }> {
  /** Null while it runs, and after a failure. */
  result: BenchResult | null = null;
  private failed = false;

  private readonly cpuSamples: number[] = [];
  private readonly ivSamples: number[] = [];
  /** The probe times of each tier that has been prepared; the last is the one being probed. */
  private readonly times: number[][] = [];
  private tierIdx = 0;
  private preparing = false;
  private lastNow = 0;
  private nextAt = 0;
  /** Its own probes are heavy work too, and must not be waited out like that of others. */
  private ownLoadAt = -Infinity;

  constructor(
    private readonly sig: string,
    /** The tier that the scene is built at. */
    private readonly current: QualityTier,
    private readonly probes: BenchProbes<Tier>,
  ) {}

  get done(): boolean {
    return this.failed || this.result !== null;
  }

  /** Once a menu frame. At most one preparation or one probe. */
  step(now: number, cpuMs: number): void {
    if (this.done) return;
    this.sampleFrame(now, cpuMs);
    const disturbed = lastHeavy.at > this.ownLoadAt && now - lastHeavy.at < REST_MS.afterOtherWork;
    if (now < this.nextAt || this.preparing || disturbed) return;
    if (this.tierIdx < this.times.length) this.probeTier(now);
    else void this.prepareTier();
  }

  private sampleFrame(now: number, cpuMs: number): void {
    const iv = this.lastNow > 0 ? now - this.lastNow : 0;
    this.lastNow = now;
    if (iv > SAMPLES.shortestIntervalMs && iv < SAMPLES.longestIntervalMs) this.ivSamples.push(iv);
    if (cpuMs > 0 && cpuMs < SAMPLES.longestCpuMs) this.cpuSamples.push(cpuMs);
    if (this.cpuSamples.length > SAMPLES.cpuKept) this.cpuSamples.shift();
  }

  private async prepareTier(): Promise<void> {
    this.preparing = true;
    try {
      await this.probes.prepare(this.probes.tiers[this.tierIdx]);
    } catch {
      // The first probe then compiles, and that one is dropped anyway.
    }
    this.times.push([]);
    this.preparing = false;
    this.nextAt = performance.now() + REST_MS.afterPreparing;
  }

  private probeTier(now: number): void {
    const { probes, tierIdx } = this;
    const times = this.times[tierIdx];
    try {
      times.push(probes.probe(probes.tiers[tierIdx]));
    } catch {
      this.failed = true;
      return;
    }
    this.ownLoadAt = performance.now();
    this.nextAt = now + REST_MS.afterProbe;
    if (times.length < PROBES_PER_TIER) return;

    times.shift();
    // A coarse clock measures no script time at all. That says nothing about the device, so nothing is stored.
    if (this.cpuSamples.length === 0) this.failed = true;
    else if (this.fits(tierIdx) && tierIdx < probes.tiers.length - 1) this.tierIdx++;
    else this.finish();
  }

  /** A higher tier is never cheaper than a lower one. */
  private gpuOf(index: number): number {
    return Math.max(...this.times.slice(0, index + 1).map(lowSample));
  }

  private predict(index: number): number {
    const { q } = this.probes.tiers[index];
    const gpuMs = (this.gpuOf(index) * BENCH_GPU_COST[q]) / BENCH_GPU_COST[this.current];
    const cpuMs = (medianSample(this.cpuSamples) * BENCH_CPU_COST[q]) / BENCH_CPU_COST[this.current];
    return Math.max(gpuMs, cpuMs) * BENCH_SAFETY;
  }

  private fits(index: number): boolean {
    return this.predict(index) <= BENCH_TIER_MS[this.probes.tiers[index].q];
  }

  private finish(): void {
    const probed = this.probes.tiers.slice(0, this.times.length);
    const byTier = (msOf: (index: number) => number): MsByTier =>
      Object.fromEntries(probed.map(({ q }, index) => [q, tenths(msOf(index))]));
    this.result = {
      v: RECORD_VERSION,
      sig: this.sig,
      at: Date.now(),
      rec: probed.findLast((_tier, index) => this.fits(index))?.q ?? 'low',
      hz: this.ivSamples.length > 0 ? Math.round(1000 / medianSample(this.ivSamples)) : 0,
      cpu: tenths(medianSample(this.cpuSamples)),
      gpu: byTier((index) => lowSample(this.times[index])),
      pred: byTier((index) => this.predict(index)),
    };
    saveBenchResult(this.result);
  }
}
