// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest';
import { type FakeDevice, installDevice } from '../../../tests/support/standIns/device';

const root = document.documentElement;

/**
 * The device is installed before the import, which is dynamic for that reason: a static one would
 * run the module before the fake storage and media queries are in place.
 */
async function start(device: FakeDevice = {}) {
  const storage = installDevice(device);
  const a11y = await import('./a11yState');
  a11y.applyA11yBoot();
  return { storage, ...a11y };
}

afterEach(() => {
  vi.restoreAllMocks();
  document.head.replaceChildren();
  document.body.replaceChildren();
  root.className = '';
});

it('mirrors the stored record on the page, and resets only its own pane', async () => {
  const stored = { 'corvena.a11y': { cvd: 'protan', speedLines: false, nitroToggle: true } };
  const { a11yState, cvdMatrix, onA11yChange, resetA11y, setA11y, storage } = await start({ stored });
  expect([...root.classList]).toEqual(['a11y-no-lines', 'a11y-cvd', 'a11y-cvd-protan']);
  // The red row stays as it is, and the fourth number, the first of the next row, comes to about
  // 0.4789.
  expect(cvdMatrix()?.slice(0, 4)).toEqual([1, 0, 0, expect.closeTo(0.7 * (1 - 0.152286) - 0.114503, 6)]);
  // An SVG colour matrix takes four rows of five numbers.
  expect(document.querySelector('#a11y-cvd > *')?.getAttribute('values')?.split(' ')).toHaveLength(20);

  const listener = vi.fn();
  onA11yChange(listener);
  setA11y('cvd', 'protan');
  resetA11y();
  // One call for `setA11y`, although 'protan' was already set, and one for the whole reset.
  expect(listener).toHaveBeenCalledTimes(2);
  // `nitroToggle` and the hidden speed lines survive, as they are not of the pane being reset.
  expect(a11yState).toMatchObject({ cvd: 'off', nitroToggle: true, calmSpeed: true, reduceMotion: false });
  expect([...root.classList]).toEqual(['a11y-no-lines']);
  expect(storage.json('corvena.a11y')).not.toHaveProperty('calmSpeed');
});

it.each([
  ['on', [], '.sign { animation: none; }'],
  ['auto', ['(prefers-reduced-motion: reduce)'], undefined],
])('copies the calm rules only when the system does not apply them (motion %s)', async (motion, media, copy) => {
  // The calm rule sits inside a second media query, so the search has to go down into nested
  // rules, and must leave the plain colour rule behind.
  document.head.innerHTML = `<style>.sign { color: red }
    @media (min-width: 1px) { @media (prefers-reduced-motion: reduce) { .sign { animation: none } } }</style>`;
  await start({ media, stored: { 'corvena.a11y': { motion } } });
  const copied = () => document.getElementById('a11y-reduced-motion')?.textContent;
  expect(root.classList.contains('a11y-calm')).toBe(true);
  expect(copied()).toBe(copy);

  const screenSheet = '<style>@media (prefers-reduced-motion: reduce) { .late { animation: none } }</style><link>';
  document.head.insertAdjacentHTML('beforeend', screenSheet);
  // A sheet that arrives late is noticed by the load event of its link, sent here by hand.
  document.querySelector('link')?.dispatchEvent(new Event('load'));
  // With no copy expected, `copy &&` keeps the answer undefined.
  expect(copied()).toBe(copy && `${copy}\n.late { animation: none; }`);
});

it('vibrates as much as the player wants', async () => {
  const vibrate = vi.fn();
  // The refusal stands for a pad without a motor, and must not surface as an unhandled rejection.
  const playEffect = vi.fn(() => Promise.reject(new Error('no motor')));
  // Browsers leave null in empty pad slots, so the first entry has to be skipped.
  const getGamepads = () => [null, { connected: true, vibrationActuator: { playEffect } }];
  const { hapticAlert, setA11y } = await start({
    navigator: Object.create({ vibrate, getGamepads, userAgent: 'Android' }),
  });
  const pads = await import('@/shell/padWatch');
  pads.installPadWatch();
  expect(pads.padConnected()).toBe(false);
  window.dispatchEvent(new KeyboardEvent('keydown'));
  expect(pads.padConnected()).toBe(true);

  hapticAlert();
  setA11y('vibration', 'off');
  navigator.vibrate(200);
  setA11y('vibration', 'alerts');
  hapticAlert();
  // Of the three attempts one gets through, and the plain 200 made while vibration is off is not
  // among the calls.
  expect(vibrate.mock.calls).toEqual([[[60, 50, 60]]]);
  expect(playEffect).toHaveBeenCalledExactlyOnceWith('dual-rumble', expect.objectContaining({ duration: 60 }));
});

// 130 / 100 gives a zoom of 1.3, while 102 is close enough to 100 to count as none.
it.each([
  ['130px', ['1.3', '0.885', true]],
  ['102px', ['1', '', false]],
])('compensates a system that draws 100px text at %s', async (fontSize, expected) => {
  installDevice();
  vi.stubGlobal('getComputedStyle', () => ({ fontSize }));
  (await import('./textZoom')).watchTextZoom();
  const variables = ['--tz', '--tz-text'].map((name) => root.style.getPropertyValue(name));
  expect([...variables, root.classList.contains('tz-big')]).toEqual(expected);
});
