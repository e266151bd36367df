/*
 * Simulates a 60 Hz phone frame by frame and checks how AutoResolution moves the pixel ratio under
 * different loads. The loop is closed: the load is computed from the current ratio, the frame is
 * fed in, and any change of ratio sets the cost of the next frame. Time is simulated too, so an
 * hour of play needs no waiting. The last test drives GpuTimer alone, against a fake WebGL
 * context.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type FakeStorage, installDevice } from '../../../../tests/support/standIns/device';
import { AutoResolution, autoInfo, configureAuto, feedFrame, restoreAuto, setRacing } from './AutoResolution';
import { GpuTimer } from './GpuTimer';
import { upTests } from './resolutionTrials';
import { SampleList } from './SampleList';

const PERIOD_MS = 1000 / 60;
const KEY = 'corvena.autoResTeto';

/** What a frame costs at a ratio, so many seconds into the session. */
type Load = (ratio: number, seconds: number) => { gpu: number; cpu: number };

/** A phone in a race: its frames jitter by a tenth, and are shown at the display's next refresh. */
class Phone {
  now = 0;
  readonly changes: number[] = [];
  readonly auto = new AutoResolution((ratio) => this.changes.push(ratio));
  private readonly gpu = new SampleList(1);
  private frames = 0;

  constructor(
    private readonly timesGpu = true,
    enabled = true,
  ) {
    configureAuto(this.auto, 1.75, 1, enabled, 0);
    setRacing(this.auto, true, 0);
  }

  /** Answers the share of frames that were on time. */
  run(seconds: number, load: Load): number {
    let [frames, onTime] = [0, 0];
    for (const end = this.now + 1000 * seconds; this.now < end; frames++) {
      // The jitter follows a sine of the frame number, between 0.9 and 1.1, so each run repeats
      // exactly. The count belongs to the phone and carries on from one run to the next.
      const jitter = 1 + 0.1 * Math.sin(this.frames++ * 2.4);
      const { gpu, cpu } = load(this.auto.ratio, this.now / 1000);
      // The slower of GPU and script decides, rounded up to whole refreshes: 20 ms takes 2 periods
      // and is shown after 33.3 ms, so a slight overrun already halves the frame rate.
      const periods = Math.ceil((Math.max(gpu, cpu) * jitter) / PERIOD_MS);
      if (periods === 1) onTime++;
      this.frame(periods * PERIOD_MS, cpu, gpu * jitter);
    }
    return onTime / frames;
  }

  frame(iv: number, cpu = 4, gpuMs = 4, heavyAt = -1e9, valid = true): void {
    this.now += iv;
    this.gpu.clear();
    // Without a GPU timer the list stays empty, and only the frame interval and the script time
    // are left to judge by.
    if (this.timesGpu) this.gpu.add(gpuMs);
    feedFrame(this.auto, { now: this.now, iv, cpu, gpu: this.gpu, target: PERIOD_MS, valid }, heavyAt);
  }
}

const fillRate =
  (msAtRatioOne: number): Load =>
  (ratio) => ({ gpu: msAtRatioOne * ratio ** 2, cpu: 4 });

let storage: FakeStorage;
beforeEach(() => {
  storage = installDevice();
  // This counter lives in the module, so what one test uses up would otherwise be lacking in the
  // next.
  upTests.left = 1;
});
afterEach(() => vi.unstubAllGlobals());

test.each([true, false])('a fast device keeps its resolution through short slow spells (GPU timer: %s)', (timed) => {
  const phone = new Phone(timed);
  // At ratio 1.75 the slow spells cost 24.5 ms, which misses the refresh, but they last under 5 of
  // every 61 seconds.
  phone.run(1800, (ratio, seconds) => fillRate(seconds % 61 > 56 ? 8 : 3)(ratio, seconds));
  expect(phone.changes).toEqual([]);
  expect(phone.auto.log.at(-1)).toContain('lento passou sozinho');
});

test.each([
  [true, [1.5, 1.25]],
  // Without GPU times it cannot know that a step up would fail, and tries it once.
  [false, [1.5, 1.25, 1.5, 1.25]],
])('a slow device settles, and starts there next time (GPU timer: %s)', (timed, changes) => {
  const phone = new Phone(timed);
  // The GPU needs about 27.6 ms at ratio 1.75, 20.3 at 1.5 and 14.1 at 1.25. Even with a tenth of
  // jitter, 1.25 is the first of these steps that fits into 16.7 ms.
  phone.run(40, fillRate(9));
  expect(phone.auto.ratio).toBe(1.25);
  for (let race = 0; race < 10; race++) {
    restoreAuto(phone.auto, 'corrida nova', phone.now);
    expect(phone.run(180, fillRate(9))).toBeGreaterThan(0.95);
  }
  expect(phone.changes).toEqual(changes);
  // A second phone on the same storage starts at the remembered 1.25 before it has seen a frame.
  expect(autoInfo(new Phone().auto, 0)).toMatchObject({ ratio: 1.25, ceilingFor: 60, log: ['0s teto salvo 1.25'] });
});

test('an overheating device follows the heat down step by step, and climbs when it has cooled', () => {
  const phone = new Phone();
  // The cost at ratio one climbs from 4 ms to 13 ms within 900 seconds and then stays there. At
  // the end 1.25 would need 20.3 ms, so only ratio 1 keeps up.
  const heating: Load = (ratio, seconds) => fillRate(4 + Math.min(9, seconds / 100))(ratio, seconds);
  expect(phone.run(1500, heating)).toBeGreaterThan(0.9);
  expect(phone.changes).toEqual([1.5, 1.25, 1]);
  phone.run(1500, fillRate(4));
  expect(phone.changes).toEqual([1.5, 1.25, 1, 1.25]);
  expect(storage.json(KEY).by).toEqual({ 1.75: 1.25 });
});

test('steps that gain nothing are taken back, and given up after the third try', () => {
  const phone = new Phone(false);
  // 45 ms at every ratio means 3 periods whatever the jitter, so no step down can help. Each try
  // goes 1.5, 1.25 and back to 1.75, and nothing may be stored.
  phone.run(3600, () => ({ gpu: 45, cpu: 4 }));
  expect(phone.changes).toEqual([1.5, 1.25, 1.75, 1.5, 1.25, 1.75, 1.5, 1.25, 1.75]);
  expect(storage.json(KEY)).toBeNull();
});

test.each([
  ['the script is the limit', true, { gpu: 5, cpu: 45 }, 'cpu'],
  ['the resolution is fixed', false, { gpu: 45, cpu: 5 }, 'gpu'],
])('when %s it only counts the struggle, until a smooth window', (_why, enabled, cost, bound) => {
  const phone = new Phone(true, enabled);
  phone.run(20, () => cost);
  expect([phone.changes, phone.auto.bound]).toEqual([[], bound]);
  expect(phone.auto.struggle).toBeGreaterThan(12);
  phone.run(4, fillRate(1));
  expect(phone.auto.struggle).toBe(0);
});

test('a ceiling that the rain brought goes with it, and is not remembered', () => {
  const phone = new Phone();
  phone.auto.heavy = true;
  // At 1.75 the load costs about 18.4 ms and most frames are late; at 1.5 it costs 13.5 ms and
  // fits.
  phone.run(40, fillRate(6));
  restoreAuto(phone.auto, 'chuva', phone.now, true);
  expect([phone.changes, storage.json(KEY)]).toEqual([[1.5, 1.75], null]);
});

test('pauses, loads and covered frames are not believed', () => {
  const phone = new Phone();
  phone.run(10, fillRate(1));
  for (const iv of [400, 400, 2500, 16]) phone.frame(iv);
  // The argument is read before the call moves the clock, so the heavy moment lies 16 ms before
  // this frame.
  phone.frame(16, 4, 4, phone.now);
  phone.frame(16, 4, 4, -1e9, false);
  expect(phone.auto.drop).toMatchObject({ pause: 2, load: 1, invalid: 1 });
});

test('the GPU timer reuses four queries, drops disturbed results, outlives a lost context, and stops at a failure', () => {
  const driver = { ready: false, disjoint: false, made: 0 };
  const gl = {
    canvas: new EventTarget(),
    QUERY_RESULT: 1,
    getExtension: () => ({}),
    createQuery: () => ({ id: driver.made++ }),
    beginQuery: vi.fn(),
    endQuery() {},
    getParameter: () => driver.disjoint,
    // The result is in nanoseconds, so 5e6 must come out as 5 ms in timer.last.
    getQueryParameter: (_query: object, name: number) => (name === 1 ? 5e6 : driver.ready),
  };
  const timer = new GpuTimer(gl as unknown as WebGL2RenderingContext);
  const frames = (count: number): number => {
    for (let frame = 0; frame < count; frame++) {
      timer.begin();
      timer.end();
    }
    return timer.take().count;
  };
  expect(frames(10)).toBe(0);
  driver.ready = true;
  // The ten frames before left four queries waiting, and all four are collected at once. Twenty
  // more frames create no fifth query.
  expect([frames(1), timer.last, frames(20), driver.made]).toEqual([4, 5, 8, 4]);
  driver.disjoint = true;
  expect(frames(3)).toBe(0);
  driver.disjoint = false;
  gl.canvas.dispatchEvent(new Event('webglcontextlost'));
  expect(frames(3)).toBe(0);
  gl.canvas.dispatchEvent(new Event('webglcontextrestored'));
  // Queries do not survive a lost context, so a fifth one is made. The first frame has no earlier
  // result to collect, which leaves 2 from 3 frames.
  expect([frames(3), driver.made]).toEqual([2, 5]);
  // Only one call throws. The 0 after five more frames shows that the timer stays off, although
  // the driver would work again.
  gl.beginQuery.mockImplementationOnce(() => {
    throw new Error('driver');
  });
  frames(1);
  expect(frames(5)).toBe(0);
});
