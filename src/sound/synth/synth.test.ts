/*
 * Checks rendered samples for loudness, peak and length, then the job queue and the pop cache
 * against fake workers and a fake audio context. Time is faked throughout, so silence limits,
 * rests and render gaps pass at once when a test runs its timers. The queue keeps its worker and
 * orders in module variables; its tests therefore stub `Worker`, reset the modules and only then
 * import synthJobs, in that order. Results are told apart by what arrives: the length of the
 * samples, or the identity of a buffer.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { keysOf } from '@/base/fields';
import { ENGINE_SOUNDS, POLICE_ENGINE_SOUND } from '@/cars/catalogue/engineSounds';
import { FakeContext } from '../../../tests/support/standIns/fakeAudio';
import { PopTakeCache } from './PopTakeCache';
import { ECU_TAKES, loudness, renderBlowOff, renderChatter, renderEcu } from './partSamples';
import type { RenderJob, SynthJob } from './renderJob';
import { hpRms, peakOf } from './sampleTools';
import { renderShift, shiftTraits } from './shiftBursts';

const SR = 24000;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.unstubAllGlobals());

describe('the rendered samples', () => {
  test('every ECU is about as loud as it should be, under the ceiling, and ends in silence', () => {
    // A code added to ECU_TAKES needs a target here; without one the ratio is NaN and the test
    // fails.
    const targets = { a: 0.19, b: 0.22, c: 0.19, d: 0.2, e: 0.16, f: 0.45 };
    for (const code of keysOf(ECU_TAKES)) {
      const samples = renderEcu(SR, code, 7);
      // The drive limit may keep a take below its target.
      expect(loudness(samples, SR) / targets[code], code).toBeGreaterThan(0.65);
      expect(loudness(samples, SR) / targets[code], code).toBeLessThan(1.02);
      expect(peakOf(samples), code).toBeLessThanOrEqual(0.95);
      // The last 20 samples are under a millisecond at this rate; a louder end could click.
      expect(peakOf(samples.subarray(-20)), code).toBeLessThan(0.002);
    }
    expect(renderEcu(SR, 'a', 7).length / SR).toBeLessThan(0.2);
  });

  test('a short blow-off is the shorter, and the chatter is a loop of exactly two seconds', () => {
    const [long, short] = [true, false].map((it) =>
      renderBlowOff(SR, { kind: 'bov', hi: 2600, mid: 600, dur: 0.85 }, 1, it),
    );
    // One digit of precision accepts ratios within 0.05 of 0.55.
    expect(short.length / long.length).toBeCloseTo(0.55, 1);
    const chatter = renderChatter(SR, 1);
    expect(chatter).toHaveLength(2 * SR);
    expect(hpRms(chatter, SR)).toBeGreaterThan(0.05);
    expect(peakOf(chatter)).toBeLessThanOrEqual(0.95);
  });

  test('every engine has an audible shift burst under the ceiling, and the police a quiet one', () => {
    // Keyed by the traits' key, so engines that share a burst are rendered once.
    const styles = new Map(
      Object.values(ENGINE_SOUNDS).map((it) => [shiftTraits(it, false).key, shiftTraits(it, false)]),
    );
    for (const [seed, traits] of [...styles.values()].entries()) {
      const [up, down] = (['up', 'down'] as const).map((kind) => peakOf(renderShift(8000, traits, seed, kind)));
      // The limits are the ceiling, 0.95, and for a downshift 0.95 * 0.7 = 0.665, each with a
      // little room for rounding.
      expect(up > 0.05 && up < 0.9501 && down > 0.03 && down < 0.6651, traits.key).toBe(true);
    }
    // 268.75 is 215 ms for eight cylinders * 1.25 for a fully lazy engine, and 0.072 is 0.4 *
    // 0.18.
    expect(shiftTraits(POLICE_ENGINE_SOUND, true)).toMatchObject({ tail: 0, bang: 0, vol: 0.072, dur: 268.75 });
  });
});

describe('the job queue', () => {
  // Rendered here, this job gives far more than one sample, while the fake worker answers with
  // exactly one. `order` tells the two apart by that length.
  const chatter = (seed: number): RenderJob => ({ k: 'chat', sr: 2000, seed });
  const BROKEN = { k: 'ecu', sr: 2000, seed: 1, code: 'z' } as unknown as RenderJob;

  /** Orders the jobs from a worker that gives the listed answers and then none. Answers who delivered, in order. */
  async function order(jobs: RenderJob[], answers: ('samples' | 'null' | 'error')[] | null): Promise<string[]> {
    class FakeWorker {
      onmessage = (_: unknown) => {};
      onerror = (_: unknown) => {};
      terminate() {}
      postMessage({ id }: SynthJob) {
        // Each message uses up one answer; once the list is empty the worker stays silent.
        const answer = answers?.shift();
        const d = answer === 'samples' ? new Float32Array(1) : null;
        if (answer)
          setTimeout(
            () => (answer === 'error' ? this.onerror({ message: '' }) : this.onmessage({ data: { id, d } })),
            10,
          );
      }
    }
    // Without a `Worker` function, synthJobs goes straight to the main thread.
    vi.stubGlobal('Worker', answers ? FakeWorker : undefined);
    vi.resetModules();
    const { synthJob } = await import('./synthJobs');
    const delivered: string[] = [];
    for (const job of jobs)
      synthJob(job, ({ length }) => delivered.push(`${job.seed} ${length === 1 ? 'worker' : 'here'}`));
    vi.runAllTimers();
    return delivered;
  }

  // In the last case job 1 comes last: its null puts it in the fallback queue, whose timer fires
  // after the answers to 2 and 3, already due at the same moment.
  test.each([
    ['no worker', null, ['1 here', '2 here', '3 here']],
    ['a worker that never answers', [], ['1 here', '2 here', '3 here']],
    ['a worker that falls silent', ['samples'], ['1 worker', '2 here', '3 here']],
    ['a worker that breaks', ['samples', 'error'], ['1 worker', '2 here', '3 here']],
    ['a worker that fails one job', ['null', 'samples', 'samples'], ['2 worker', '3 worker', '1 here']],
  ] as const)('with %s no job is lost or delivered twice', async (_, answers, delivered) => {
    // The answers are copied because the fake worker shifts them off the list.
    expect(await order([1, 2, 3].map(chatter), answers && [...answers])).toEqual(delivered);
  });

  test('a worker ends when it has nothing to do, and the next job gets another', async () => {
    const log: string[] = [];
    class FakeWorker {
      onmessage = (_: unknown) => {};
      terminate = () => log.push('end');
      constructor() {
        log.push('start');
      }
      postMessage({ id }: SynthJob) {
        setTimeout(() => this.onmessage({ data: { id, d: new Float32Array(1) } }), 10);
      }
    }
    vi.stubGlobal('Worker', FakeWorker);
    vi.resetModules();
    const { synthJob } = await import('./synthJobs');
    for (const seed of [1, 2]) {
      synthJob(chatter(seed), () => log.push(`job ${seed}`));
      // Running all timers also passes the rest period, which ends the worker before the next job
      // is ordered.
      vi.runAllTimers();
    }
    expect(log).toEqual(['start', 'job 1', 'end', 'start', 'job 2', 'end']);
  });

  test('a job that throws is dropped and the queue goes on', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    // Both nulls send the jobs to the main thread. There the first throws, is warned about and is
    // not delivered, and the pump still reaches the second.
    expect(await order([BROKEN, chatter(2)], ['null', 'null'])).toEqual(['2 here']);
  });
});

describe('the pop cache', () => {
  // `render` decides what an offline rendering resolves to, or that it fails.
  function cacheWith(render: (ctx: FakeContext) => unknown) {
    class FakeOffline extends FakeContext {
      startRendering = async () => render(this);
    }
    vi.stubGlobal('OfflineAudioContext', FakeOffline);
    const ctx = new FakeContext();
    const cache = new PopTakeCache(
      ctx as unknown as BaseAudioContext,
      ctx.createBuffer(1, 9) as unknown as AudioBuffer,
    );
    const pops = ENGINE_SOUNDS.kaze.pops;
    // Answers the buffer that this pop started, or undefined if it started none. The timers run
    // afterwards, so a render that this pop caused is finished before the next one.
    const play = async (level: number) => {
      const request = { strength: 0.8, hard: true, pops, level, pan: 0 };
      const sources = ctx.startedBy(() => cache.play(request, ctx.destination as unknown as AudioNode));
      await vi.runAllTimersAsync();
      return sources[0]?.buffer;
    };
    return { ctx, play };
  }

  test('refuses the first pop of a class, then plays its three takes in turn and cleans up', async () => {
    const { ctx, play } = cacheWith((offline) => offline.createBuffer(1, 100));
    expect(await play(0.3)).toBeUndefined();
    const takes = new Set();
    // Levels 0.30 to 0.38 must share a class, and nine pops go round its takes three times.
    for (let pop = 0; pop < 9; pop++) takes.add(await play(0.3 + pop / 100));
    expect(takes.size).toBe(3);
    ctx.advance(1);
    expect(ctx.connected).toBe(0);
  });

  test('forgets the class used longest ago when it is over its budget', async () => {
    const { play } = cacheWith((offline) => offline.createBuffer(1, 120_000));
    for (const level of [0.3, 0.1, 0.01]) await play(level);
    // The newest class is still there, while 0.3, the first one used, had to make room.
    expect([await play(0.01), await play(0.3)].map(Boolean)).toEqual([true, false]);
  });

  test('leaves every pop to be played live once a render has failed', async () => {
    const render = vi.fn(() => Promise.reject(new Error('out of memory')));
    const { play } = cacheWith(render);
    // A single render call for two pops shows that a failure is not tried again.
    expect([await play(0.3), await play(0.3), render.mock.calls.length]).toEqual([undefined, undefined, 1]);
  });
});
