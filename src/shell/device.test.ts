/*
 * Checks how the game judges the device it runs on: its graphics tier, the store or app around it,
 * and whether it can vibrate. Each test first puts up a made-up device through `installDevice` or
 * stubbed globals, then asks the real functions and compares the answers with its table. The
 * graphics tests load their module only after that, and take a fake WebGL context or the screen's
 * size as evidence.
 */
import { expect, it, vi } from 'vitest';
import { installDevice, TOUCH_MEDIA } from '../../tests/support/standIns/device';
import { isAndroidApp, isStoreBuild, needsIosInstall, storeName } from './appShell';
import { vibrate } from './device';

/**
 * Answers every parameter with the given name, whichever one is asked for. Extensions are null,
 * except those with "parallel" in their name when the flag is set.
 */
function glNamed(name: string, parallel: boolean) {
  const getExtension = (extension: string) => (extension.includes('parallel') && parallel ? {} : null);
  return { getExtension, getParameter: () => name } as unknown as WebGLRenderingContext;
}

// Neighbouring rows differ in one thing to show its weight: an Adreno 730 is high with 8 GB and
// parallel compiling, and medium with 4 GB or without the compiling. The last column may lie above
// the tier, as for an unknown GPU that starts low but may rise to high.
it.each([
  // GPU, touch, memory in GB, cores, parallel compiling → tier, lite, the highest that smooth races may lead to
  ['Adreno (TM) 605', true, 8, 8, true, 'low', false, 'low'],
  ['Adreno (TM) 540', true, 8, 8, true, 'medium', false, 'medium'],
  ['Adreno (TM) 730', true, 8, 8, true, 'high', false, 'high'],
  ['Adreno (TM) 730', true, 4, 8, true, 'medium', false, 'medium'],
  ['Adreno (TM) 730', true, 8, 8, false, 'medium', false, 'medium'],
  ['Mali-G710', true, 8, 8, true, 'high', false, 'high'],
  ['Mali-G68', true, 2, 8, true, 'low', false, 'low'],
  ['Mali-G57', true, 2, 8, true, 'low', true, 'low'],
  ['Unheard of', true, 8, 8, false, 'low', true, 'high'],
  ['Unheard of', true, 2, 8, true, 'low', true, 'low'],
  ['Intel(R) UHD 620', false, 8, 8, true, 'medium', false, 'medium'],
  ['GeForce RTX', false, 8, 2, true, 'medium', false, 'medium'],
  ['SwiftShader', false, 2, 2, false, 'low', false, 'low'],
  ['', false, undefined, undefined, true, 'high', false, 'high'],
  // As Firefox names them, which tells no memory either
  ['Mali-G51, or similar', true, undefined, 8, false, 'low', false, 'high'],
  ['Adreno (TM) 540, or similar', true, undefined, 8, true, 'medium', false, 'high'],
  ['Adreno (TM) 540, or similar', true, undefined, 4, false, 'low', true, 'low'],
  ['Intel(R) HD Graphics 400, or similar', false, undefined, 8, false, 'medium', false, 'medium'],
  ['GeForce GTX 980, or similar', false, undefined, 8, false, 'high', false, 'high'],
  // And Safari on a Mac
  ['Apple GPU', false, undefined, 8, true, 'high', false, 'high'],
])(
  'judges %s (touch %s, %s GB, %s cores, parallel %s) as %s',
  async (name, touch, deviceMemory, hardwareConcurrency, parallel, ...expected) => {
    installDevice({ navigator: { deviceMemory, hardwareConcurrency }, media: touch ? TOUCH_MEDIA : [] });
    // Loaded after the device is in place, so that anything the module reads while loading comes
    // from the fake.
    const { gpuTier, highestTier, isLiteDevice } = await import('./gpuTier');
    const gl = glNamed(name, parallel);
    expect([gpuTier(gl), isLiteDevice(gl), highestTier(gl)]).toEqual(expected);
  },
);

it.each([
  [1024, 1366, 'high'],
  [768, 1024, 'medium'],
  [844, 390, 'high'],
  [375, 667, 'medium'],
  [320, 568, 'low'],
])('judges an Apple screen of %i × %i as %s', async (width, height, tier) => {
  // An iPad can call itself a Macintosh, and the touch points tell it apart. All rows share these
  // values and no context is passed, so only the screen's size makes the difference.
  installDevice({
    navigator: { userAgent: 'Macintosh', maxTouchPoints: 5, hardwareConcurrency: 2 },
    media: TOUCH_MEDIA,
  });
  vi.stubGlobal('screen', { width, height });
  expect((await import('./gpuTier')).gpuTier()).toBe(tier);
});

it.each([
  // user agent → store, from a store, Android app, needs the home screen
  ['iPhone CorvenaApp CorvenaIOS', 'App Store', true, false, false],
  ['Android CorvenaApp CorvenaPlay', 'Play Store', true, true, false],
  ['Android CorvenaApp', '', false, true, false],
  ['iPhone Safari', '', false, false, true],
])('knows where %s runs', (userAgent, ...expected) => {
  installDevice({ navigator: { userAgent } });
  vi.stubGlobal('document', { fullscreenEnabled: false });
  expect([storeName(), isStoreBuild(), isAndroidApp(), needsIosInstall()]).toEqual(expected);
});

it('goes on where the phone may not be shaken', () => {
  const refuse = vi.fn(() => {
    throw new Error('not allowed');
  });
  installDevice({ navigator: { vibrate: refuse } });
  vibrate([20, 30]);
  // Without this the test would also pass if `vibrate` never reached the phone.
  expect(refuse).toHaveBeenCalledWith([20, 30]);
});
