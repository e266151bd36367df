/*
 * Checks which modifiers the live state counts as in force by the server clock, when its listeners
 * are told, and how the readers repair or drop bad fields. The state tests put polled and room
 * data into variables that live as long as the module, then read the merged list back. Timers are
 * faked, so time passes only when a test advances it, and the hooks empty the state again between
 * tests.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setServerClock } from '@/base/serverClock';
import { readCan, readDone, readMods, readShows } from './liveAnswer';
import type { LiveMod } from './liveRecords';
import {
  activeLiveMods,
  clearRoomLive,
  isLiveStaff,
  liveCan,
  onLiveChange,
  recheckLiveMods,
  setPolledLive,
  setRoomLive,
} from './liveState';

const NOW = Date.UTC(2026, 9, 16, 23);
const NOTHING = { mods: [], soon: [], shows: [], done: [], role: '' };
const NO_ROOM = { mods: [], ceo: [], adm: [], inf: [], can: null };
const mod = (id: string, from: number, to: number, ev?: string): LiveMod[] =>
  readMods([{ id, mod: 'rainbow', start: NOW + from, until: NOW + to, ev }]);
const active = () => activeLiveMods().map(({ id }) => id);

beforeEach(() => {
  vi.useFakeTimers({ now: NOW - 3000 });
  setServerClock(NOW);
});
afterEach(() => {
  setPolledLive(NOTHING);
  clearRoomLive();
  vi.useRealTimers();
});

test('a modifier counts by the server clock: a little early on its own, and to the second in a show', () => {
  // At NOW, 'alone' counts because 4000 − 5000 is already past; 'over' is out because the end is
  // exclusive, and 'later' is still a second short.
  const mods = [...mod('alone', 4000, 9000), ...mod('over', -9000, 0), ...mod('later', 6000, 9000)];
  setPolledLive({ ...NOTHING, mods, soon: mod('show', 4000, 9000, 'sexta') });
  expect(active()).toEqual(['alone']);
  const told = vi.fn();
  const stop = onLiveChange(told);
  // The first recheck tells because no ids were noted before, the one at 4 s because 'later' and
  // 'show' have joined; the one at 5 s finds the same ids. That makes two calls.
  for (const seconds of [0, 4, 1]) {
    vi.advanceTimersByTime(seconds * 1000);
    recheckLiveMods();
  }
  expect(active()).toEqual(['alone', 'later', 'show']);
  expect(told).toHaveBeenCalledTimes(2);
  stop();
});

test("of two modifiers with one id the room's counts, and leaving an empty room is no news", () => {
  setPolledLive({ ...NOTHING, mods: mod('same', 0, 1000) });
  setRoomLive({ ...NO_ROOM, mods: mod('same', 0, 5000), can: { fx: [], mods: [], zoeira: false, brand: true } });
  expect([activeLiveMods()[0].until - NOW, isLiveStaff()]).toEqual([5000, true]);
  const told = vi.fn();
  const stop = onLiveChange(told);
  clearRoomLive();
  clearRoomLive();
  expect([told.mock.calls.length, liveCan(), active()]).toEqual([1, null, ['same']]);
  stop();
});

test('what the server sends is read field by field', () => {
  // Numbers are brought into range (7.8 becomes 5, 400 becomes 359), a start that is no number
  // becomes 0, and 'constructor' is refused although every plain object inherits that name.
  const sent = { id: 'x'.repeat(30), mod: 'gold_x2', kind: 'econ', mult: 7.8, host: '<b>', hue: 400, start: 'soon' };
  expect(readMods([sent, { ...sent, mod: 'constructor' }, { mod: 'gold_x2' }, null])).toEqual([
    {
      id: 'x'.repeat(24),
      mod: 'gold_x2',
      name: '',
      desc: '',
      kind: 'econ',
      scope: 'global',
      start: 0,
      until: 0,
      cur: 'gold',
      unit: 0,
      every: 0,
      cap: 0,
      got: 0,
      out: false,
      mult: 5,
      host: '<b>',
      hue: 359,
    },
  ]);
  expect(readMods('no list')).toEqual([]);
  const show = { id: 'a', start: 1, until: 2, mods: ['glitch', 'none', 'glitch'], mult: 1, weekly: 1 };
  expect(readShows([show, { id: 'b' }])).toMatchObject([{ mods: ['glitch', 'glitch'], weekly: false }]);
  expect(readShows([show])[0]).not.toHaveProperty('mult');
  expect(readDone([{ id: 'a', gold: 12.7 }, { gold: 3 }])).toMatchObject([{ id: 'a', gold: 12 }]);
  expect([readCan({ fx: ['horn'] }), readCan({ fx: [], mods: ['none'] })?.mods]).toEqual([null, []]);
});
