import { describe, expect, it } from 'vitest';
import { installDevice } from '../../../tests/support/standIns/device';

const CONVERTED = { 'corvena.gfxNiveis': '2' };

async function start(stored: Record<string, unknown> = CONVERTED) {
  // The device has to be in place before the options load, because gfxOptions reads its stored
  // choices once and keeps them.
  const storage = installDevice({ stored });
  const gfx = await import('./gfxOptions');
  gfx.loadGfxOptions();
  return { storage, gfx };
}

it('lets ultra-only choices sleep until the device is known to be capable', async () => {
  const { gfx } = await start({
    ...CONVERTED,
    'corvena.gfxTier2': 'extreme',
    'corvena.gfx': { o: { scale: '150', aa: '3' } },
  });
  gfx.setGfxTier('high');
  // Refused, not put to sleep: the device is not yet known to be capable, so nothing is stored and
  // mblur is still off after setUltraCapable. The stored scale of 150 does wake up, while an aa of
  // '3' is no known value and gives way to the preset's '4'.
  gfx.setGfxOption('mblur', 'on');
  expect([gfx.gfxScale(), gfx.gfxScaleFixed(), gfx.gfxLevel(), gfx.eventLevel()]).toEqual([1, false, 'medium', 'low']);
  gfx.setUltraCapable(true);
  expect([gfx.gfxScale(), gfx.gfxScaleFixed(), gfx.gfxLevel(), gfx.eventLevel()]).toEqual([1.5, true, 'high', 'high']);
  expect(gfx.gfxNow).toMatchObject({ aa: '4', ssr: 'on', mblur: 'off' });
  gfx.setBatterySaver(true);
  expect([gfx.gfxScale(), gfx.gfxFpsCap()]).toEqual([0.75, 30]);
});

it('stores only what differs from the preset, and says who changed it', async () => {
  const { gfx, storage } = await start();
  const heard: boolean[] = [];
  gfx.watchGfx(() => heard.push(gfx.gfxAutoChange()));
  gfx.setGfxOption('bloom', 'off', true);
  gfx.setGfxOption('aa', '2');
  // '0' is what the medium preset already has, so this deletes the aa override instead of storing
  // it. The listeners are told all the same.
  gfx.setGfxOption('aa', '0');
  expect([heard, storage.json('corvena.gfx').o, gfx.gfxOverridden()]).toEqual([
    [true, false, false],
    { bloom: 'off' },
    true,
  ]);
  // The level is stored although the tier is medium, where it has no effect, so gfxUltra still
  // answers 'off'. This is the fourth and last call that the listeners hear, as resetGfx tells
  // nobody.
  gfx.setGfxUltra('ultra');
  expect([gfx.gfxOverridden(), gfx.gfxUltra(), storage.items.get('corvena.gfxTier2')]).toEqual([false, 'off', 'ultra']);
  gfx.resetGfx();
  expect([heard.length, storage.items.has('corvena.gfxTier2')]).toEqual([4, false]);
});

it('keeps the other preferences over a restart, and refuses unknown values', async () => {
  const first = await start();
  for (const mode of ['off', 'sometimes']) first.gfx.setMicro(mode);
  for (const cap of ['30', '45']) first.gfx.setLobbyFps(cap);
  first.gfx.setRitmo(true);
  first.gfx.setAutoAdj(false);
  const { gfx } = await start(Object.fromEntries(first.storage.items));
  gfx.setMicroAuto(true);
  // No mode was stored for mpLite, so the wish of the game decides, whereas the stored 'off' for
  // micro outweighs it.
  gfx.setMpLiteAuto(true);
  expect([gfx.gfxMicro(), gfx.mpLiteOn(), gfx.lobbyFpsCap(), gfx.ritmoOn(), gfx.gfxAutoAdj()]).toEqual([
    false,
    true,
    30,
    true,
    false,
  ]);
});

describe('records from the earlier presets', () => {
  const manual = (quality: string) => ({ quality, qv: 2, qualityAuto: false });

  // A look counts as chosen only with qualityAuto false and an override that departs from the
  // earlier preset. In the last row, aa '0' and event 'low' turn the earlier medium into exactly
  // today's high, so the tier moves up and no override is left. In the row before, fps '30'
  // prevents that match, so medium stays and every difference from it is written out. Keys that
  // are not graphics options, such as `other`, survive.
  it.each([
    // settings, earlier level, overrides → tier, level, overrides
    [{ quality: 'low' }, '', { aa: '2' }, 'low', undefined, { aa: '2' }],
    [{ quality: 'high' }, 'ultra', { aa: '2', other: 'x' }, 'high', undefined, { other: 'x' }],
    [manual('high'), '', {}, 'high', undefined, {}],
    [manual('high'), '', { fps: '60' }, 'high', 'ultra', { fps: '60' }],
    [manual('high'), 'extreme', {}, 'high', 'extreme', { scale: '150', ssr: 'hq' }],
    [manual('medium'), '', { fps: '30' }, 'medium', undefined, { scale: '100', fps: '30', aa: '4', event: 'full' }],
    [manual('medium'), '', { aa: '0', event: 'low' }, 'high', undefined, {}],
  ])('converts %j %s %j', async (settings, earlierLevel, o, ...expected) => {
    const { storage } = await start({
      'tavexo.settings': settings,
      'corvena.gfxTier': earlierLevel,
      'corvena.gfx': { o },
    });
    const { items } = storage;
    expect([
      storage.json('tavexo.settings').quality,
      items.get('corvena.gfxTier2'),
      storage.json('corvena.gfx').o,
    ]).toEqual(expected);
    expect([items.get('corvena.gfxNiveis'), items.has('corvena.gfxTier')]).toEqual(['2', false]);
  });

  it('keeps the earlier level for another try while storage is full', async () => {
    const storage = installDevice({ stored: { 'tavexo.settings': manual('high'), 'corvena.gfxTier': 'ultra' } });
    // With failing writes the conversion reports no success, so the earlier level must not be
    // removed: the next start needs it to convert again.
    storage.state = 'full';
    (await import('./gfxOptions')).loadGfxOptions();
    expect(storage.items.get('corvena.gfxTier')).toBe('ultra');
  });
});
