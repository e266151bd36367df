/*
 * Runs the queue of `cutAside` and the code of the worker in one thread, with a fake `Worker`
 * whose reply each test decides through `answer`. An order posted to the fake reaches `answer` in
 * a later timer, which may send a record back or stay silent. One test compares the worker's bytes
 * with the page's, the others check which orders are cut and in what sequence. The queue keeps its
 * state in its module, so the tests of the sequence import a fresh copy.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { preloadBody, takePreloadedBody } from '@/cars/body/bodyCache';
import { type BodyParts, encodeBody } from '@/cars/body/bodyRecord';
import { planBody } from '@/cars/build/plan/bodyPlan';
import { bodyPanelSteps } from '@/cars/build/steps/bodyPanels';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import type { BodyOrder } from './cutAside';

type Answer = (worker: FakeWorker, order: BodyOrder) => void;

let answer: Answer;

class FakeWorker {
  onmessage = (_: { data: ArrayBuffer | null }) => {};
  private task: ReturnType<typeof setTimeout> | undefined;
  terminate() {
    // An order whose timer has not fired yet never reaches `answer`, so it leaves no trace in a
    // test's `cut` list.
    clearTimeout(this.task);
  }
  postMessage(order: BodyOrder) {
    this.task = setTimeout(() => answer(this, order));
  }
}

beforeEach(() => {
  vi.stubGlobal('Worker', FakeWorker);
  // With a single core `cutAside` would answer null without starting a worker.
  vi.stubGlobal('navigator', { hardwareConcurrency: 2 });
});

test('a body that a worker cut ahead is, to the byte, the one that the page would have cut', async () => {
  const scope = { onmessage: (_: { data: BodyOrder }) => {}, postMessage: (_: ArrayBuffer | null) => {} };
  vi.stubGlobal('self', scope);
  // The import assigns `self.onmessage`, so the stub has to be in place before it.
  await import('./bodyWorker');
  answer = (worker, order) => {
    scope.postMessage = (data) => worker.onmessage({ data });
    scope.onmessage({ data: order });
  };
  const plan = planBody(CAR_SPECS.falke, 'low', 'micro');
  const bytes = (parts: BodyParts = new Map()) => new Uint8Array(encodeBody(parts, '', plan.key) as ArrayBuffer);
  await preloadBody('falke', 'low', 'micro');
  const ahead = bytes(takePreloadedBody(plan.key));
  expect(Buffer.compare(ahead, bytes(runSync(bodyPanelSteps(plan)).parts))).toBe(0);
});

test('a body that nobody wants any more is not cut, nor in the way of others', async () => {
  const cut: string[] = [];
  answer = (worker, { spec }) => {
    cut.push(spec.id);
    worker.onmessage({ data: new ArrayBuffer(1) });
  };
  vi.resetModules();
  const { cutAside } = await import('./cutAside');
  let looksAt = 'aero';
  const order = (model: string) =>
    cutAside({ key: model, spec: CAR_SPECS[model], tier: 'low' }, () => model === looksAt);
  const passed = ['aero', 'falke', 'toross'].map(order);
  // From here `aero`, already under way, is unwanted, so the next order interrupts it before its
  // timer fires. It queues again and, like the other two, gets null when its turn comes.
  looksAt = 'carga69';
  expect((await order('carga69'))?.byteLength).toBe(1);
  expect([await Promise.all(passed), cut]).toEqual([[null, null, null], ['carga69']]);
});

test('the car that the player waits for interrupts others; of those the one asked for last is next', async () => {
  vi.useFakeTimers();
  const cut: string[] = [];
  answer = (worker, { spec }) => {
    cut.push(spec.id);
    if (!['toross', 'falke'].includes(spec.id)) worker.onmessage({ data: new ArrayBuffer(1) });
  };
  vi.resetModules();
  const { cutAside, cutFirst } = await import('./cutAside');
  const order = (model: string) => cutAside({ key: model, spec: CAR_SPECS[model], tier: 'low' });
  cutFirst('falke8');
  // `aero` starts, and `falke8` interrupts it and goes first. `aero` then queues again behind
  // `carga69`, which makes it the last one asked for and so the next. `falke9` is left until after
  // two silences, and is never sent to a worker.
  const cutting = Promise.all(['aero', 'falke9', 'falke', 'toross', 'falke8', 'carga69'].map(order));
  await vi.runAllTimersAsync();
  const records = await cutting;
  expect(cut).toEqual(['falke8', 'aero', 'carga69', 'toross', 'falke']);
  // One silence may be bad luck; after a second the page has to cut them all.
  expect(records.map((record) => record?.byteLength)).toEqual([1, undefined, undefined, undefined, 1, 1]);
});
