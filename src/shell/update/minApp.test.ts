/*
 * Feeds a launch answer and the plugin's reply through to `requiredUpdate`, and checks which way
 * of updating comes out.
 */
import { expect, it } from 'vitest';
import { applyLaunch } from '@/shell/launch/launchConfig';
import { installDevice } from '../../../tests/support/standIns/device';
import { appVersionFrom, requiredUpdate } from './minApp';

// The text ' 118' is trimmed to 118, below 120. '1.18' is no whole number, so the code is null and
// 500 against 900 decides. A minimum equal to the build lets it through.
it.each([
  { minApp: { ios: 120, ota: 900 }, app: { channel: 'ios', versionCode: ' 118' }, update: 'store' },
  { minApp: { ios: 120, ota: 900 }, app: { channel: 'ios', versionCode: '1.18' }, update: 'ota' },
  { minApp: { play: 120, ota: 500 }, app: { channel: 'play', versionCode: 120 }, update: null },
  { minApp: { play: 120 }, app: { channel: 'apk', versionCode: 3 }, update: null },
  { minApp: { apk: 120 }, app: undefined, update: 'store' },
  { minApp: { apk: '120', ota: 900.5 }, app: undefined, update: null },
  { minApp: [120], app: undefined, update: null },
])('asks $app for the update $update under $minApp', ({ minApp, app, update }) => {
  installDevice();
  applyLaunch({ minApp });
  expect(requiredUpdate({ ...appVersionFrom(app, 7), gameSeq: 500 })).toBe(update);
});
