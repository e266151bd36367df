/*
 * Exercises the launch switches end to end: a launch object goes in through `applyLaunch` or a
 * stubbed `fetch`, and the switches that then read as on are compared with a list. The tests get
 * their modules through `start`, which puts a device with its storage and address in place first,
 * since the switches look at both just once and then keep the result in module state. What was
 * stored is checked apart from what is on, because the two differ when an address overrides the
 * server.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { MINUTE_MS } from '@/base/durations';
import { keysOf } from '@/base/fields';
import { LAUNCH_TABLE, type LaunchAnswer } from '@/base/launchTable';
import { type FakeDevice, installDevice } from '../../../tests/support/standIns/device';

/**
 * The next-start test calls this twice and counts on the second call yielding modules that
 * remember nothing of the first.
 */
async function start(device: FakeDevice = {}) {
  const storage = installDevice(device);
  const switches = await import('./launchSwitches');
  const allOn = () => keysOf(LAUNCH_TABLE).filter(switches.switchOn);
  return { storage, allOn, ...switches, ...(await import('./launchConfig')) };
}

afterEach(() => vi.useRealTimers());

describe('a launch object', () => {
  // Applying replaces the whole set, so no switch lingers from the previous round. A needed switch
  // that itself needed a third would stay off here and fail the comparison.
  it('turns on exactly its members, and what needs another switch only with that one', async () => {
    const { applyLaunch, allOn } = await start();
    for (const name of keysOf(LAUNCH_TABLE)) {
      const { needs } = LAUNCH_TABLE[name];
      applyLaunch({ [name]: true });
      expect(allOn()).toEqual(needs ? [] : [name]);
      if (!needs) continue;
      applyLaunch({ [needs]: true, [name]: true });
      expect(allOn().sort()).toEqual([needs, name].sort());
    }
  });

  it.each([null, 'heli', ['heli'], { heli: 'true', touge: 1 }])('turns nothing on for %j', async (launch) => {
    const { applyLaunch, allOn } = await start();
    applyLaunch(launch as LaunchAnswer);
    expect(allOn()).toEqual([]);
  });

  // The numbers are running totals of `changed`. Step one counts 0: `voz` is not told of, and
  // `noite` is ignored without `conquistas`. Step three repeats step two, hence six applies but
  // five pieces of news.
  it('announces every apply, whatever differs, and changes of what is tracked', async () => {
    const game = await start();
    const { applyLaunch, nightThemeId } = game;
    const [applied, news, changed] = [vi.fn(), vi.fn(), vi.fn()];
    game.onLaunchApplied(applied);
    game.onLaunchNews(news);
    game.onLaunchFlags(changed);
    const steps = [
      [{ voz: true, noite: 'lua' }, 0],
      [{ heli: true }, 1],
      [{ heli: true }, 1],
      [{ heli: true, carriola: true }, 2],
      [{ heli: true, chegou: true }, 3],
      [{ conquistas: true, noite: 'a-very-long-night' }, 4],
    ] as const;
    for (const [launch, changes] of steps) {
      applyLaunch(launch);
      expect(changed).toHaveBeenCalledTimes(changes);
    }
    expect([applied, news].map(({ mock }) => mock.calls.length)).toEqual([6, 5]);
    expect(nightThemeId()).toBe('a-very-long-');
  });
});

describe('the next start', () => {
  // Trust lasts six hours, exclusive: an age of 359 minutes passes, exactly 360 does not, and a
  // negative age is refused.
  it.each([
    [359, ['heli', 'touge']],
    [360, []],
    [-1, []],
  ])('%i minutes later knows %j', async (minutes, known) => {
    // Only `Date` is faked, which freezes the age to the millisecond while real timers keep
    // running.
    vi.useFakeTimers({ toFake: ['Date'] });
    const first = await start();
    first.applyLaunch({ heli: true, touge: true, voz: true, quintaIos: true });
    // `biomes` and `perf` are written even when off; other switches in this record appear only
    // when on.
    expect(first.storage.json('corvena.launch').v).toEqual({ biomes: false, perf: false, heli: true });
    expect(first.storage.items.has('corvena.launchGm')).toBe(false);
    vi.setSystemTime(Date.now() + minutes * MINUTE_MS);
    const { allOn } = await start({ stored: Object.fromEntries(first.storage.items) });
    expect(allOn()).toEqual(known);
  });

  // An unparsable record and a textual `at` both count as stale. Blocked writes don't matter
  // afterwards, as the switches change in memory before they are stored.
  it('follows the server when storage is junk, then blocked', async () => {
    const stored = { 'corvena.launch': '{', 'corvena.touge': { at: `${Date.now()}`, on: true } };
    const { storage, allOn, applyLaunch } = await start({ stored });
    expect(allOn()).toEqual([]);
    storage.state = 'blocked';
    applyLaunch({ heli: true, touge: true });
    expect(allOn()).toEqual(['heli', 'touge']);
  });

  it.each([
    ['localhost', ['biomas3', 'telaBateu', 'evento500', 'touge']],
    ['localhost.evil.test', ['heli', 'jornada10']],
  ])('obeys the address only on a developer’s machine: %s', async (host, expected) => {
    // On localhost `fr=0` turns off the sent `jornada10`, yet `tb=1` keeps `telaBateu` on because
    // the more specific parameter goes first.
    const url = `http://${host}/?heli=0&touge=1&biomas3=ponte&evento500=499.9&tb=1&fr=0`;
    const { applyLaunch, allOn, storage } = await start({ url });
    applyLaunch({ heli: true, jornada10: true });
    expect(allOn().sort()).toEqual(expected.sort());
    // The server's word is stored, not the override: `heli=0` must not outlive the address.
    expect(storage.json('corvena.launch').v).toMatchObject({ heli: true });
  });
});

it.each([
  ['a launch', async () => Response.json({ launch: { perf: true } }), { biomes: false, perf: true }],
  ['no launch', async () => Response.json({}), { biomes: false, perf: false }],
  ['404', async () => new Response('', { status: 404 }), { biomes: false, perf: false }],
  ['500', async () => Response.json({}, { status: 500 }), { biomes: true, perf: false }],
  ['a broken body', async () => new Response('<html>'), { biomes: true, perf: false }],
  ['nothing', () => Promise.reject(new Error('offline')), { biomes: true, perf: false }],
])('after the server answered %s, the switches are right', async (_, answer, flags) => {
  // The cached `biomes` tells the outcomes apart: it goes off when the server has answered, 404
  // included, and stays on when the request failed.
  const game = await start({ stored: { 'corvena.launch': { at: Date.now(), v: { biomes: true } } } });
  vi.stubGlobal('fetch', vi.fn(answer));
  void game.fetchLaunch();
  // `fetchLaunch` must be called first, since `launchReady` resolves at once when no request has
  // begun.
  await game.launchReady();
  expect(fetch).toHaveBeenCalledWith('https://corvena.test/api/launch', expect.anything());
  expect({ biomes: game.switchOn('biomes'), perf: game.switchOn('perf') }).toEqual(flags);
});
