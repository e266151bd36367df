/*
 * Drives the job queue and the warm gate on a clock moved by hand. Both modules are loaded anew
 * before a test, so no queued job or spent budget passes to the next. `frames` moves `now` and
 * runs the timers that are due, while jobs from `build` add the cost of their steps to `now` and
 * write their names to `log`. The log thus shows both the order of the jobs and how much time a
 * turn gave them.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

const FRAME_MS = 16;

let jobs: typeof import('./slicedJobs');
let gate: typeof import('./warmGate');
/** The page's clock: frames and the jobs' own steps move it. */
let now: number;
let log: string[];

beforeEach(async () => {
  now = 10_000;
  log = [];
  vi.resetModules();
  [jobs, gate] = [await import('./slicedJobs'), await import('./warmGate')];
  // Only `setTimeout` is faked. The time that the code reads is `now`, which advancing the timers
  // doesn't move.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('requestAnimationFrame', (callback: (at: number) => void) => setTimeout(() => callback(now), FRAME_MS));
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

function frames(count: number): void {
  for (let frame = 0; frame < count; frame++) {
    now += FRAME_MS;
    // One millisecond more than a frame, so that the callback asked for just before is surely due.
    vi.advanceTimersByTime(FRAME_MS + 1);
  }
}

/**
 * A step logs, costs its time and yields. The name is returned only by one more `next()` after the
 * last step, and is what `onDone` receives.
 */
function* build(name: string, steps: number, stepMs = 0) {
  for (let step = 0; step < steps; step++) {
    log.push(name);
    now += stepMs;
    yield;
  }
  return name;
}

function fail(): never {
  throw new Error('broken');
}

describe('the job queue', () => {
  // Steps cost nothing here, so one frame has room for all five. Promotion puts `promoted` among
  // the jobs wanted soon, where it goes first because it was queued earlier.
  it('runs priority jobs first, then those wanted soon, each group in order of arrival', () => {
    jobs.runSliced(build('idle', 1));
    const promoted = jobs.runSliced(build('promoted', 1));
    jobs.runSliced(build('soon', 1), undefined, { soon: true });
    jobs.runSliced(build('first', 1), undefined, { priority: true });
    jobs.runSliced(build('second', 1), undefined, { priority: true });
    promoted.promote();
    frames(1);
    expect(log).toEqual(['first', 'second', 'promoted', 'soon', 'idle']);
  });

  // Columns after the title are options, the cost of a step in ms, and the steps expected in one
  // frame. A step can't be interrupted, so one of 50 ms overruns the 4 ms and ends the turn.
  it.each([
    ['an ordinary job for 4 ms', {}, 1, 4],
    ['a priority job for 24 ms', { priority: true }, 1, 24],
    ['a priority job for its own slice', { priority: true, slice: 10 }, 1, 10],
    ['one step, however long it takes', {}, 50, 1],
  ])('runs %s in a turn', (_, options, stepMs, stepsTaken) => {
    jobs.runSliced(build('job', 100, stepMs), undefined, options);
    frames(1);
    expect(log).toHaveLength(stepsTaken);
  });

  it('uses idle time when it comes, and runs that turn only once', () => {
    const idle = vi.fn((_: (deadline: { timeRemaining(): number }) => void) => 1);
    vi.stubGlobal('requestIdleCallback', idle);
    vi.stubGlobal('cancelIdleCallback', vi.fn());
    jobs.runSliced(build('job', 100, 1));
    const [onIdle] = idle.mock.calls[0];
    onIdle({ timeRemaining: () => 40 });
    // The same callback again must add nothing: 40 ms are on offer, but the one turn stops after 8
    // steps of 1 ms.
    onIdle({ timeRemaining: () => 40 });
    expect(log).toHaveLength(8);
  });

  it('tells the caller of a job that throws, and goes on', () => {
    const [onDone, onError] = [vi.fn(), vi.fn()];
    const job = jobs.runSliced({ next: fail }, onDone, { onError });
    jobs.runSliced(build('next', 1));
    frames(1);
    expect(onError).toHaveBeenCalledExactlyOnceWith(new Error('broken'));
    expect(onDone).not.toHaveBeenCalled();
    expect([job.done, log]).toEqual([true, ['next']]);
  });

  it('survives callbacks that throw', () => {
    const onError = vi.fn();
    jobs.runSliced(build('a', 1), fail, { onError });
    jobs.runSliced({ next: fail }, undefined, { onError: fail });
    jobs.runSliced(build('b', 1));
    frames(1);
    expect(log).toEqual(['a', 'b']);
    // The first job itself succeeded; an error from its `onDone` is not reported as the job's own.
    expect(onError).not.toHaveBeenCalled();
  });

  it.each(['with steps left', 'in its last step'])('stops a job that cancels itself %s', (when) => {
    function* selfCancelling() {
      try {
        // `job` is already assigned, as a generator's body starts only with its first `next()`. A
        // running generator can't be closed from inside, so the clean-up has to wait until this
        // step ends.
        job.cancel();
        if (when === 'in its last step') return;
        yield;
        log.push('ran on');
      } finally {
        log.push('cleaned up');
      }
    }
    const job = jobs.runSliced(selfCancelling(), () => log.push('called back'));
    jobs.runSliced(build('next', 1));
    frames(3);
    expect(log).toEqual(['cleaned up', 'next']);
  });

  it('finishes a job on demand, once, and throws its error to the caller', () => {
    const onDone = vi.fn();
    const job = jobs.runSliced(build('car', 3, 100), onDone);
    job.finish();
    job.finish();
    frames(2);
    expect(onDone).toHaveBeenCalledExactlyOnceWith('car');
    expect(() => jobs.runSliced({ next: fail }).finish()).toThrow('broken');
  });

  it('finishes everything, with the jobs that jobs queue, though the gate is shut', () => {
    gate.warmGateStart();
    // Far beyond the burst of 30 ms, so the gate is still shut after the two frames below.
    gate.warmSpent(500);
    jobs.runSliced(build('body', 2, 100), () => jobs.runSliced(build('paint', 1, 100)));
    frames(2);
    expect(log).toEqual([]);
    jobs.finishAllJobs();
    expect(log).toEqual(['body', 'body', 'paint']);
  });
});

describe('the warm gate', () => {
  it('rests after a full burst for as long as it took, unless the player waits for the first car', () => {
    expect(gate.warmBudget()).toBe(Infinity);
    gate.warmGateStart();
    expect(gate.warmBudget()).toBe(30);
    gate.warmSpent(10);
    expect(gate.warmBudget()).toBe(20);
    // The callback moves the clock by 70 ms, which makes 80 with the 10 already spent. The rest
    // lasts as long: after 79 ms the budget is still 0, after 80 it is 30 again.
    gate.warmTimed(() => (now += 70));
    now += 79;
    expect(gate.warmBudget()).toBe(0);
    now += 1;
    expect(gate.warmBudget()).toBe(30);
    gate.warmFastCool(true);
    gate.warmSpent(70);
    expect(gate.warmBudget()).toBe(30);
  });

  it('keeps less urgent work back while urgent work asks, or the player is busy', () => {
    gate.warmGateStart();
    // Asking is itself what holds others back: this call at level 0 leaves level 1 without a
    // budget until `warmReset(0)`.
    gate.warmBudget(0);
    expect(gate.warmBudget(1)).toBe(0);
    gate.warmReset(0);
    expect(gate.warmBudget(1)).toBe(30);

    gate.warmQuietInput(true);
    window.dispatchEvent(new Event('pointermove'));
    expect(gate.warmBudget(0)).toBe(0);
    now += 1500;
    expect(gate.warmBudget(0)).toBe(30);
  });

  it('lets what the player has asked for go on in every frame, whatever its steps take, except in a race', () => {
    gate.warmGateStart();
    gate.warmQuietInput(true);
    const stepsIn = (count: number) => {
      const before = log.length;
      for (let frame = 0; frame < count; frame++) {
        window.dispatchEvent(new Event('pointermove'));
        frames(1);
      }
      return log.length - before;
    };
    // A step of 45 ms exceeds both the priority slice of 24 and the burst of 30, and the pointer
    // moves before each frame. Still one step runs per frame, until `warmHold` cuts eight frames
    // to two steps.
    jobs.runSliced(build('car', 100, 45), undefined, { priority: true });
    expect(stepsIn(8)).toBe(8);
    gate.warmHold(true);
    expect(stepsIn(8)).toBe(2);
  });

  it('lets waiters sleep through a race', () => {
    const waiter = vi.fn();
    gate.warmGateStart();
    gate.warmHold(true);
    gate.warmWhenFree(1, waiter);
    frames(5);
    // Level 1 could have its 30 ms even now, yet the waiter at that level isn't called until the
    // hold ends.
    expect([gate.warmBudget(2), gate.warmBudget(1), waiter.mock.calls]).toEqual([0, 30, []]);
    gate.warmHold(false);
    frames(2);
    expect(waiter).toHaveBeenCalledExactlyOnceWith(30);
  });
});
