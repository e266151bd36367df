// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { installPage } from '../../../tests/support/game/page';
import { installDevice } from '../../../tests/support/standIns/device';
import type { Game } from '../Game';

/**
 * Plays the automatic quality changes against a small hand-made game: struggle during a race, the
 * switch afterwards, the climb after smooth races and the return of a picked quality. Rendering,
 * warm-up and notices are mocked, so the results are read from the settings, the storage, the
 * overlay and the collected toasts. Each test calls racing, which prepares the device and page and
 * returns the module's functions with helpers. The shared record is hoisted because vi.mock
 * factories run before ordinary declarations of the module.
 */
const seen = vi.hoisted(() => ({ toasts: [] as string[], prewarm: vi.fn() }));
vi.mock('@/hud/race/Notices', () => ({ showToast: (_hud: unknown, text: object) => seen.toasts.push(`${text}`) }));
vi.mock('@/render/renderQuality', () => ({ setLite() {} }));
vi.mock('@/render/benchProbes', () => ({}));
vi.mock('@/render/warmup/shaderWarmup', () => ({ parallelShaders: () => true }));
vi.mock('@/render/quality/governor/adaptation', () => ({ adaptQuiet() {} }));
vi.mock('@/player/model/carModelSlot', () => ({ flushLook() {} }));
vi.mock('@/road/world/WorldStreamer', () => ({}));
vi.mock('../run/eventScene', () => ({ refreshEventScene() {} }));
vi.mock('../start/prewarm', () => ({ prewarm: seen.prewarm }));
vi.mock('./graphicsChanges', () => ({ applyQuality() {} }));

async function racing(quality: string, stored: Record<string, unknown> = {}) {
  // Device and page are installed before the dynamic imports, so that modules which read storage
  // or the document while loading find them in place.
  const storage = installDevice({ stored });
  installPage();
  seen.toasts.length = 0;
  const auto = await import('./autoQuality');
  const { loadSettings, saveSettings } = await import('@/shell/settings/settings');
  const { QualityUp } = await import('@/render/quality/QualityUp');
  const game = {
    state: 'running',
    settings: { ...loadSettings(), quality },
    online: { match: null },
    graphics: { qualityUp: new QualityUp(), lastStruggle: 0, device: {} },
    run: { raceTime: 60, quality: new auto.RaceQuality() },
    renderer: { auto: { struggle: 0, bound: 'gpu' }, renderer: { getContext: () => ({}) } },
    treino: { active: false },
    world: { warm: {} },
    batches: { traffic: {} },
  } as unknown as Game;
  // Adds one second of struggle at a time and checks twice, as several frames fall into one
  // second; the second check sees no growth and must change nothing.
  const struggle = (seconds: number): void => {
    for (let second = 0; second < seconds; second++) {
      game.renderer.auto.struggle++;
      auto.checkAutoQuality(game);
      auto.checkAutoQuality(game);
    }
  };
  // Saves first and then reads the storage back, so it shows what a reload would get. A queued
  // lower tier appears here while game.settings.quality still holds the old one.
  const saved = () => {
    saveSettings(game.settings);
    const { quality: tier, lite } = storage.json('tavexo.settings');
    return lite ? 'lite' : tier;
  };
  return { ...auto, game, struggle, saved };
}

afterEach(() => vi.unstubAllGlobals());

// The limit is 12 seconds, or 20 for a picked quality, hence the rows with 11, 19 and 20. Sixty
// seconds still cost one step, since a pending change blocks the next. With high picked and medium
// running, the one allowed step is already used up.
test.each([
  // quality, the player's pick, seconds of struggle, stored afterwards, told
  ['medium', 'auto', 11, 'medium', []],
  ['medium', 'auto', 60, 'low', [/no Baixo.*próxima corrida/]],
  ['low', 'auto', 60, 'lite', [/no Muito baixo.*ajustado sozinho/]],
  ['medium', 'medium', 19, 'medium', []],
  ['medium', 'medium', 20, 'low', [/no Baixo.*travando muito/]],
  ['medium', 'high', 60, 'medium', []],
])('%s, picked %s, after %i s of struggle any save stores %s', async (quality, picked, seconds, stored, told) => {
  const { game, struggle, saved } = await racing(quality, { 'corvena.gfxPicked': picked });
  struggle(seconds);
  expect([game.settings.quality, saved()]).toEqual([quality, stored]);
  expect(seen.toasts).toEqual(told.map((text) => expect.stringMatching(text)));
});

test('antialiasing goes first', async () => {
  const { struggle, saved } = await racing('high');
  const { gfxNow, setGfxOption } = await import('@/render/quality/gfxOptions');
  setGfxOption('aa', '4');
  struggle(12);
  expect([gfxNow.aa, saved()]).toEqual(['0', 'high']);
  // Giving up antialiasing reset the struggle to zero, so the tier falls only after another full
  // 12 seconds.
  struggle(12);
  expect(saved()).toBe('medium');
});

test('a start waits behind the overlay for the new tier, even when its warm-up fails; the latest start wins', async () => {
  const { game, struggle, startWaitsForQuality } = await racing('medium');
  const [first, second] = [vi.fn(), vi.fn()];
  const overlayShown = () => document.querySelector('#q-switch:not(.hidden)') !== null;
  vi.spyOn(console, 'warn').mockReturnValueOnce();
  seen.prewarm.mockRejectedValueOnce(new Error('context lost'));
  struggle(12);
  // The lower tier is already pending, but a run is under way, so no switch may begin and the
  // start goes ahead.
  expect(startWaitsForQuality(game, first)).toBe(false);
  Object.assign(game, { state: 'gameover' });
  // The first call begins the switch. The second finds it under way and only replaces the callback
  // that is kept for its end.
  expect([startWaitsForQuality(game, first), startWaitsForQuality(game, second), overlayShown()]).toEqual([
    true,
    true,
    true,
  ]);
  await vi.waitFor(() => expect(second).toHaveBeenCalledOnce());
  expect(first).not.toHaveBeenCalled();
  expect([game.settings.quality, overlayShown(), startWaitsForQuality(game, first)]).toEqual(['low', false, false]);
});

// Nine smooth races are stored, so one more counted race leads up to the picked high. The other
// rows each miss one condition: 29 seconds is under the 30 required, a peak of 2 is not below 2,
// and free roam does not count.
test.each([
  ['race', 60, 0, 'high'],
  ['race', 29, 0, 'medium'],
  ['race', 60, 2, 'medium'],
  ['free', 60, 0, 'medium'],
])('the tenth %s run, of %i s with %i s of struggle, leads to %s', async (mode, raceTime, seconds, quality) => {
  const stored = { 'corvena.gfxPicked': 'high', 'corvena.qualSobe': { v: '1.0.0', smooth: 9 } };
  const { game, struggle, saved, noteQualityRace, applyPendingQuality } = await racing('medium', stored);
  game.run.raceTime = raceTime;
  Object.assign(game.online, { mode });
  struggle(seconds);
  noteQualityRace(game);
  // The end of the race only decides on the higher tier; nothing is stored until the menu applies
  // it.
  expect(saved()).toBe('medium');
  Object.assign(game, { state: 'menu' });
  await applyPendingQuality(game, 'menu');
  expect(saved()).toBe(quality);
});

test('a quality set for a measurement is not stored', async () => {
  const { game } = await racing('medium');
  const { perfBenchQuality } = await import('./qualitySwitch');
  Object.assign(game, { state: 'menu' });
  await perfBenchQuality(game, { quality: 'low', lite: true });
  expect([game.settings.quality, localStorage.getItem('tavexo.settings')]).toEqual(['low', null]);
});

test('a capable device gets its picked quality back once', async () => {
  const { game } = await racing('low', { 'corvena.gfxPicked': 'high', 'tavexo.settings': { quality: 'low' } });
  const { undoOldAutoDrop } = await import('./deviceBench');
  // The first call writes a marker to storage before raising the quality. The second finds the
  // marker and returns early, so the low set again just before it remains.
  const qualities = [1, 2].map(() => {
    game.settings.quality = 'low';
    undoOldAutoDrop(game);
    return game.settings.quality;
  });
  expect(qualities).toEqual(['high', 'low']);
});
