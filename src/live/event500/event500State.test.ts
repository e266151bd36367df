// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const REPORT = { n: 'Piloto', d: 600_000, v: 50, st: 'live', more: 2 };

/** A page that was just opened. */
async function open(query = '') {
  // The report, the clock and the developer's run are held at module level, so a fresh import
  // gives each test an event of its own. The address must be in place before `demo` first reads
  // it, because that answer is kept.
  vi.resetModules();
  vi.stubGlobal('location', new URL(`http://localhost/${query}`));
  return import('./event500State');
}

function setHidden(hidden: boolean): void {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  // The clock looks at `document.hidden` when this event arrives, so changing the getter alone
  // would not stop it.
  document.dispatchEvent(new Event('visibilitychange'));
}

const pass = (seconds: number) => vi.advanceTimersByTime(seconds * 1000);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('between two reports the leader drives on, for a while, and without a third the event is gone', async () => {
  const { e5State, setE5State } = await open();
  setE5State(REPORT);
  pass(10);
  expect(e5State()).toEqual({ ...REPORT, d: 600_500 });
  // The report is now 40 s old, but at most 25 s are driven on: 600,000 + 25 × 50 = 601,250.
  pass(30);
  expect(e5State()?.d).toBe(601_250);
  pass(21);
  expect(e5State()).toBeNull();
});

test('time in which nobody sees the game does not count', async () => {
  const { e5State, setE5Paused, setE5State } = await open();
  setE5State(REPORT);
  setHidden(true);
  pass(300);
  // The pause begins before the page is seen again, so both reasons join into one unseen stretch
  // of 600 s. The 2 s after it give 2 × 50 = 100 m.
  setE5Paused(true);
  setHidden(false);
  pass(300);
  setE5Paused(false);
  pass(2);
  expect(e5State()?.d).toBe(600_100);
});

test("the player's own run is shown as far as it really is", async () => {
  const { e5State, setE5Local, setE5State } = await open();
  setE5State(REPORT);
  setE5Local('PILOTO', 610_000);
  expect(e5State()?.d).toBe(610_000);
  setE5Local('Outro', 620_000);
  expect(e5State()?.d).toBe(600_000);
});

test.each([
  [
    { ...REPORT, d: 300_000, v: 900, st: 'x', more: 2.7 },
    { ...REPORT, d: 500_000, v: 200 },
  ],
  [
    { ...REPORT, n: 'a'.repeat(30), st: 'boom', v: 'x', more: -3 },
    { n: 'a'.repeat(20), d: 600_000, v: 0, st: 'boom', more: 0 },
  ],
  [{ ...REPORT, d: '600000' }, null],
  [{ d: 600_000 }, null],
  [null, null],
])('the report %j is read as %j', async (report, read) => {
  const { e5State, setE5State } = await open();
  // A good report comes first, so a null result shows that an unusable one ends the event instead
  // of leaving the last one standing.
  setE5State(REPORT);
  setE5State(report);
  expect(e5State()).toEqual(read);
});

test('a developer watches a run of their own making, whatever the server says', async () => {
  const { e5State, setE5State } = await open('?evento500=499.9&v=100&nome=Ana&mais=3&cai=20');
  // This first call also starts the run's clock, at 499,900 m and thus still short of the event.
  // One second at 100 m/s brings it to 500,000.
  expect(e5State()).toBeNull();
  setE5State(REPORT);
  pass(1);
  expect(e5State()).toEqual({ n: 'Ana', d: 500_000, v: 100, st: 'live', more: 3 });
  // After 31 s the run has stood still since its crash at 20 s: 499,900 + 20 × 100 = 501,900.
  pass(30);
  expect(e5State()).toMatchObject({ d: 501_900, st: 'end' });
});
