import { afterEach, describe, expect, it, vi } from 'vitest';
import { MINUTE_MS } from '@/base/durations';
import type { LaunchAnswer } from '@/base/launchTable';
import { type FakeDevice, installDevice } from '../../../tests/support/standIns/device';

async function start(device: FakeDevice = {}) {
  const storage = installDevice(device);
  const getters = { ...(await import('./launchSwitches')), ...(await import('./featureSwitches')) };
  return { storage, getters, ...getters, ...(await import('./launchConfig')) };
}

/** The getters that answer true, without their "On". */
function switchesOn(getters: Record<string, unknown>): string[] {
  return Object.entries(getters)
    .filter(([name, getter]) => /On$/.test(name) && typeof getter === 'function' && getter.length === 0 && getter())
    .map(([name]) => name.slice(0, -2));
}

afterEach(() => vi.useRealTimers());

describe('a launch object', () => {
  it('turns on exactly the getters of its members', async () => {
    const { applyLaunch, getters } = await start();
    const members: Record<string, string> = {
      containersSwitch: 'containers',
      mercadoFlag: 'mercado',
      lendaTerror: 'bioTerror',
      lendaGlitch: 'bioGlitch',
    };
    const names = Object.keys(getters).filter(
      (name) => /On$/.test(name) && !['switchOn', 'frOn', 'lendaAnyOn', 'fantasmaDemoOn'].includes(name),
    );
    for (const name of names.map((getter) => getter.slice(0, -2))) {
      const parent = /^(.+)(Ios|Play|Temas)$/.exec(name)?.[1];
      applyLaunch({ [members[name] ?? name]: true });
      const alone = switchesOn(getters).filter((on) => on !== 'lendaAny');
      expect(alone).toEqual(parent ? [] : [name]);
      if (!parent) continue;
      applyLaunch({ [parent]: true, [name]: true });
      expect(switchesOn(getters).sort()).toEqual([parent, name]);
    }
  });

  it.each([null, 'heli', ['heli'], { heli: 'true', touge: 1 }])('turns nothing on for %j', async (launch) => {
    const { applyLaunch, getters } = await start();
    applyLaunch(launch as LaunchAnswer);
    expect(switchesOn(getters)).toEqual([]);
  });

  it('announces every apply, whatever differs, and changes of what is tracked', async () => {
    const game = await start();
    const { applyLaunch, onPerso2Change, nightThemeId, registerLaunchReceivers } = game;
    const [applied, news, changed, perso2] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()];
    game.onLaunchApplied(applied);
    game.onLaunchNews(news);
    game.onLaunchFlags(changed);
    onPerso2Change(perso2);
    registerLaunchReceivers([({ carriola }) => carriola]);
    const steps = [
      [{ voz: true, perso2: true, noite: 'lua' }, 0],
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
    expect([applied, news, perso2].map(({ mock }) => mock.calls.length)).toEqual([6, 5, 2]);
    expect(nightThemeId()).toBe('a-very-long-');
  });

  it('offers the club only where it can be sold', async () => {
    const { applyLaunch, clubeOffered, setClubeStore } = await start();
    applyLaunch({ clube: true, clubeIos: true });
    expect([clubeOffered('ios'), clubeOffered('play')]).toEqual([true, false]);
    setClubeStore(false);
    expect([clubeOffered('ios'), clubeOffered('ios', true), clubeOffered('site')]).toEqual([false, true, true]);
  });
});

describe('the next start', () => {
  it.each([
    [359, ['heli', 'touge']],
    [360, []],
    [-1, []],
  ])('%i minutes later knows %j', async (minutes, known) => {
    vi.useFakeTimers({ toFake: ['Date'] });
    const first = await start();
    first.applyLaunch({ heli: true, touge: true, voz: true, quintaIos: true });
    expect(first.storage.json('corvena.launch').v).toEqual({ biomes: false, perf: false, heli: true });
    expect(first.storage.items.has('corvena.launchGm')).toBe(false);
    vi.setSystemTime(Date.now() + minutes * MINUTE_MS);
    const { getters } = await start({ stored: Object.fromEntries(first.storage.items) });
    expect(switchesOn(getters)).toEqual(known);
  });

  it('follows the server when storage is junk, then blocked', async () => {
    const stored = { 'corvena.launch': '{', 'corvena.touge': { at: `${Date.now()}`, on: true } };
    const { storage, getters, applyLaunch } = await start({ stored });
    expect(switchesOn(getters)).toEqual([]);
    storage.state = 'blocked';
    applyLaunch({ heli: true, touge: true });
    expect(switchesOn(getters)).toEqual(['heli', 'touge']);
  });

  it.each([
    ['localhost', [false, true, 'ponte', true, false]],
    ['localhost.evil.test', [true, false, null, false, true]],
  ])('obeys overrides only on a developer’s machine: %s', async (host, expected) => {
    const game = await start({ url: `http://${host}/?heli=0&touge=1&biomas3=ponte&evento500&fr=0` });
    game.applyLaunch({ heli: true, jornada10: true });
    expect([
      game.heliOn(),
      game.tougeForced(),
      game.biomas3Forced(['tunel', 'ponte']),
      game.frOn('evento500'),
      game.frOn('jornada10'),
    ]).toEqual(expected);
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
  const game = await start({ stored: { 'corvena.launch': { at: Date.now(), v: { biomes: true } } } });
  vi.stubGlobal('fetch', vi.fn(answer));
  void game.fetchLaunch();
  await game.launchReady();
  expect(fetch).toHaveBeenCalledWith('https://corvena.test/api/launch', expect.anything());
  expect({ biomes: game.biomesOn(), perf: game.perfOn() }).toEqual(flags);
});
