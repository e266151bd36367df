import { readFileSync } from 'node:fs';
import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { readIdList, writeIdList } from '@/base/storage';
import { gameModules } from '../../../scripts/projectFiles';
import { installDevice, TOUCH_MEDIA } from '../../../tests/support/standIns/device';
import {
  A11Y_DEFAULTS,
  eventVisualsOn,
  loadA11y,
  loadGfx,
  loadKeyBinds,
  saveA11y,
  saveKeyBinds,
  setEventVisuals,
} from './preferences';
import { loadSettings, qualityWasStored, SETTINGS_KEY, saveSettings, tagModeOf } from './settings';

const IPHONE = { navigator: { userAgent: 'iPhone' }, media: TOUCH_MEDIA };
/**
 * The event-visuals record is not here because it is no JSON: every text but `off` counts as on.
 */
const RECORD_KEYS = [SETTINGS_KEY, 'corvena.a11y', 'corvena.gfx', 'corvena.keys'];

const loadAll = () => [loadSettings(), loadA11y(), loadGfx(), loadKeyBinds(), eventVisualsOn()];

/**
 * Installs the device first, because parsing asks it for platform defaults; a later `saveSettings`
 * in the same case writes to that device's storage.
 */
function load(stored: unknown, device = {}) {
  installDevice({ ...device, stored: { [SETTINGS_KEY]: stored } });
  return loadSettings();
}

it('has no field that nobody reads', () => {
  // The modules that declare or list the fields would make every field look used. The match is by
  // bare word, so a mention in any other source that speaks of `settings` is enough.
  const others = gameModules().filter((file) => !/settings(Fields|Rows)\.ts$/.test(file));
  const readers = others.map((file) => readFileSync(file, 'utf8')).filter((source) => /\bsettings\b/.test(source));
  const words = new Set(readers.join(' ').match(/\w+/g));
  expect(Object.keys(load({})).filter((field) => !words.has(field))).toEqual([]);
});

it("has no two records under one key of the browser's storage", () => {
  // The page's first script imports nothing, so it repeats the keys that it reads.
  const keepers = gameModules().filter((file) => !file.endsWith('firstPaint.ts'));
  // The set drops repeats within one file, so a key that is left twice comes from two files.
  const keys = keepers.flatMap((file) => [...new Set(readFileSync(file, 'utf8').match(/(?<=['`])corvena\.[\w.]+/g))]);
  // Proves that the pattern still finds keys; with an empty list the next check would pass for
  // nothing.
  expect(keys).toContain('corvena.bestChase');
  expect(keys.filter((key, at) => keys.indexOf(key) < at)).toEqual([]);
});

describe('storage that cannot be trusted', () => {
  installDevice();
  // Taken while the cases are being collected, from a device with nothing stored, before any case
  // installs its own.
  const defaults = loadAll();

  // The last text would silence the sound and turn `photo` on if its `__proto__` became the
  // record's prototype.
  it.each(['', '{"sound":fal', 'null', '7', '"text"', '[1,2]', '{"__proto__":{"sound":false,"photo":true}}'])(
    'gives the defaults for the junk %j',
    (junk) => {
      installDevice({ stored: Object.fromEntries(RECORD_KEYS.map((key) => [key, junk])) });
      expect(loadAll()).toEqual(defaults);
      // Speaks of the latest `loadSettings`, which `loadAll` has just run.
      expect(qualityWasStored()).toBe(false);
    },
  );

  it.each(['blocked', 'full'] as const)('gives the defaults and swallows writes when it is %s', (state) => {
    installDevice().state = state;
    saveSettings({ ...loadSettings(), sound: false });
    saveA11y({ ...A11Y_DEFAULTS, photo: true });
    // Empty bindings take the removing path, so removal is tried on bad storage as well as
    // writing.
    saveKeyBinds({});
    setEventVisuals(false);
    expect(loadAll()).toEqual(defaults);
  });

  it('loses no valid field to a bad neighbour, and what it loads survives saving', () => {
    // None of these is a default, so a field that fell back would show.
    const valid = { musicVolume: 0.25, steer: 'tilt', hudScale: 80, detector: false };
    const others = Object.keys(load({})).filter((field) => !(field in valid));
    fc.assert(
      fc.property(fc.dictionary(fc.constantFrom(...others), fc.jsonValue(), { minKeys: 20 }), (junk) => {
        const settings = load({ ...junk, ...valid });
        expect(settings).toMatchObject(valid);
        saveSettings(settings);
        // Loading must settle in one pass: an unmarked `high` becomes `medium` and is saved with
        // `qv` 2, so the next load does not lower it again.
        expect(loadSettings()).toEqual(settings);
      }),
      { seed: 1 },
    );
  });

  it('gives each wrongly typed field its own default', () => {
    // A present but unfit `trails` or `turbo` counts as chosen when its mark is missing, unlike in
    // an empty record; hence those two marks are given as false below.
    const fields = Object.keys(load({})).filter((field) => !field.endsWith('Set'));
    const settings = load({
      ...Object.fromEntries(fields.map((field) => [field, ['wrong']])),
      turboSet: false,
      trailsSet: false,
    });
    expect(settings).toEqual(load({}));

    installDevice({
      stored: {
        'corvena.a11y': { photo: 1, cvd: 'deutan', cvdStrength: 9, motion: 'maybe' },
        'corvena.gfx': { o: { aa: '4', fps: 60, view: 'far too long a value' }, battery: true, ritmo: 1, lobbyFps: 30 },
        'corvena.keys': { b: { left: ['KeyQ', '<b>'], right: 'KeyE', 'no action': ['KeyZ'] } },
      },
    });
    // The strength 9 is cut to the limit 1, which is also the default.
    expect(loadA11y()).toEqual({ ...A11Y_DEFAULTS, cvd: 'deutan' });
    expect(loadGfx()).toEqual({
      o: { aa: '4' },
      battery: true,
      mpLite: 'auto',
      micro: 'auto',
      autoAdj: true,
      lobbyFps: '0',
    });
    // A bad alternative costs only its own slot; a value that is no list, or an action name with a
    // space, drops the entire entry.
    expect(loadKeyBinds()).toEqual({ left: ['KeyQ', null] });
  });

  it('keeps the valid fields of a record from a newer build', () => {
    // Each of these would change if the record passed for an old one: `high` to `medium`, the
    // voice to on, and mixing to off on an iPhone.
    const chosen = { quality: 'high', voice: false, mixMusic: true };
    const settings = load({ ...chosen, qv: 3, vcV: 2, mixV: 3, camView: 'drone', hologram: true }, IPHONE);
    expect(settings).toEqual({ ...load({}, IPHONE), ...chosen });
  });

  it('keeps id lists short and free of anything but texts', () => {
    installDevice({ stored: { seen: ['a', 1, null, 'b'] } });
    expect(readIdList('seen')).toEqual(['a', 'b']);
    writeIdList(
      'seen',
      Array.from({ length: 250 }, (_, id) => `${id}`),
    );
    // Of the ids 0 to 249 the last 200 remain, so the oldest go first.
    expect(readIdList('seen').at(0)).toBe('50');
  });
});

describe('older records', () => {
  it.each([
    [{ quality: 'high' }, { quality: 'medium' }],
    [{ quality: 'high', qv: 2 }, { quality: 'high' }],
    [{ voice: false }, { voice: true }],
    [{ turbo: 'flutter' }, { turbo: 'real', turboSet: false }],
    [{ turbo: 'bov' }, { turbo: 'cone', turboSet: true }],
    [
      { shiftPops: true, leaderCam: true },
      { shiftPops: false, leaderCam: false },
    ],
    [{ leaderCam: false }, { leaderCamSet: true }],
    [
      { trails: 'all', lightFx: 'none' },
      { trails: 'mine', lightFx: 'none' },
    ],
    [
      { nameTags: 'friends', nameStyle: 'clean' },
      { tagWho: 'friends', tagShow: 'mark', tagDist: 'far' },
    ],
    [
      { hudScale: 200, steerSens: 10, saturation: 3 },
      { hudScale: 130, steerSens: 50, saturation: 2 },
    ],
    [{ vol: { engine: 140.2, fx: 12.6, tires: '9' } }, { vol: { engine: 100, fx: 13, tires: 50 } }],
    [{ lite: true, quality: 'low' }, { lite: true }],
    [{ lite: true, quality: 'low', qualityAuto: false }, { lite: false }],
  ])('%j loads as %j', (stored, loaded) => {
    // For example, `flutter` becomes `ks`, the old default, so it is no choice and `real` applies;
    // `bov` becomes `cone`, which counts as chosen.
    expect(load(stored)).toMatchObject(loaded);
  });

  it('follows the device', () => {
    expect(load({})).toMatchObject({ mixMusic: true, avisos: 'normal', voiceDenoise: 'forte' });
    expect(load({ mixMusic: true }, IPHONE)).toMatchObject({
      mixMusic: false,
      avisos: 'discretos',
      voiceDenoise: 'normal',
    });
    // `near` was the old default on touch devices, so there it shows no choice and today's `all`
    // applies; elsewhere it was picked.
    expect([load({ nameTags: 'near' }), load({ nameTags: 'near' }, IPHONE)].map(tagModeOf)).toEqual(['near', 'all']);
  });

  it('moves the wind option to accessibility, once storage can take it', () => {
    const storage = installDevice({
      stored: { 'corvena.gfx': { o: { wind: 'off', aa: '2' } }, 'corvena.a11y': { mono: true } },
    });
    storage.state = 'full';
    // The failed write to accessibility must leave the old entry, or the player's choice would be
    // lost.
    expect(loadGfx().o.wind).toBe('off');
    storage.state = 'working';
    // This load makes the move before it reads, and merges into the stored record, so `mono`
    // stays.
    expect(loadA11y()).toMatchObject({ speedLines: false, mono: true });
    expect(loadGfx().o).toEqual({ aa: '2' });
  });
});
