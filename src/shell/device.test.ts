import { expect, it, vi } from 'vitest';
import { installDevice, TOUCH_MEDIA } from '../../tests/support/standIns/device';
import { isAndroidApp, isStoreBuild, needsIosInstall, storeName } from './appShell';
import { vibrate } from './device';

function glNamed(name: string, parallel: boolean) {
  const getExtension = (extension: string) => (extension.includes('parallel') && parallel ? {} : null);
  return { getExtension, getParameter: () => name } as unknown as WebGLRenderingContext;
}

it.each([
  // GPU, touch, memory in GB, cores, parallel compiling → tier, lite
  ['Adreno (TM) 605', true, 8, 8, true, 'low', false],
  ['Adreno (TM) 540', true, 8, 8, true, 'medium', false],
  ['Adreno (TM) 730', true, 8, 8, true, 'high', false],
  ['Adreno (TM) 730', true, 4, 8, true, 'medium', false],
  ['Adreno (TM) 730', true, 8, 8, false, 'medium', false],
  ['Mali-G710', true, 8, 8, true, 'high', false],
  ['Mali-G68', true, 2, 8, true, 'low', false],
  ['Mali-G57', true, 2, 8, true, 'low', true],
  ['Unheard of', true, 8, 8, false, 'low', true],
  ['Intel(R) UHD 620', false, 8, 8, true, 'medium', false],
  ['GeForce RTX', false, 8, 2, true, 'medium', false],
  ['SwiftShader', false, 2, 2, false, 'low', false],
  ['', false, undefined, undefined, true, 'high', false],
])(
  'judges %s (touch %s, %s GB, %s cores, parallel %s) as %s',
  async (name, touch, deviceMemory, hardwareConcurrency, parallel, tier, lite) => {
    installDevice({ navigator: { deviceMemory, hardwareConcurrency }, media: touch ? TOUCH_MEDIA : [] });
    const { gpuTier, isLiteDevice } = await import('./gpuTier');
    const gl = glNamed(name, parallel);
    expect([gpuTier(gl), isLiteDevice(gl)]).toEqual([tier, lite]);
  },
);

it.each([
  [1024, 1366, 'high'],
  [768, 1024, 'medium'],
  [844, 390, 'high'],
  [375, 667, 'medium'],
  [320, 568, 'low'],
])('judges an Apple screen of %i × %i as %s', async (width, height, tier) => {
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
  expect(refuse).toHaveBeenCalledWith([20, 30]);
});
