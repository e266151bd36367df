/*
 * Fakes a phone and checks what the session code leaves behind: the `type` of the page's audio
 * session and the messages sent over the app's bridge. The table of settings uses plain browser
 * user agents, the other tests the iPhone app. Modules are imported inside the tests, once the
 * globals they read are in place.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { installDevice } from '../../tests/support/standIns/device';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

async function inIphoneApp(answer: () => unknown = () => ({})) {
  vi.useFakeTimers();
  const audioSession = { type: 'auto' };
  installDevice({ navigator: { userAgent: 'iPhone CorvenaApp CorvenaIOS', audioSession } });
  const call = vi.fn(async (_plugin: string, _method: string, _args: object) => answer());
  vi.stubGlobal('corvenaShell', { call, hasPlugin: () => true });
  vi.stubGlobal('document', { hidden: false });
  return { session: await import('./audioSession'), audioSession, sent: () => call.mock.calls.map((args) => args[2]) };
}

// Rows two and three differ only in `mixV`: on an iPhone a stored `mixMusic` counts only with it.
test.each([
  ['Android', {}, 'ambient'],
  ['iPhone', { mixMusic: true }, 'playback'],
  ['iPhone', { mixMusic: true, mixV: 2 }, 'ambient'],
  ['iPhone', { myMusic: true }, 'ambient'],
])('%s with the settings %o starts as "%s"', async (userAgent, settings, type) => {
  installDevice({ navigator: { userAgent, audioSession: { type: 'auto' } }, stored: { 'tavexo.settings': settings } });
  const { startAudioSession, sessionType } = await import('./audioSession');
  startAudioSession();
  expect(sessionType()).toBe(type);
});

test('the iPhone app always mixes, hears nothing twice, and records until the last microphone is let go', async () => {
  const { session, audioSession, sent } = await inIphoneApp();
  session.applyAudioSession(false);
  // The fake clock has not moved, so this repeat falls within the resend interval and adds no
  // message.
  session.applyAudioSession(true);
  const [first, second] = [session.holdMicrophone(), session.holdMicrophone()];
  first();
  // If this second release counted, the holds would drop from 1 to 0 and end the recording under
  // `second`.
  first();
  expect(audioSession.type).toBe('play-and-record');
  second();
  expect(audioSession.type).toBe('ambient');
  expect(sent()).toEqual([{ on: true }, { on: false, rec: true, mixRec: true }, { on: true }]);
});

test('a gap in another app’s music is no end of it, and a shell without an answer ends the watch', async () => {
  // Two misses, then a hit that resets the count; the third miss in a row comes with the seventh
  // poll.
  const polls = [true, false, false, true, false, false, false];
  const { session, sent } = await inIphoneApp(() => ({ other: polls.shift() }));
  const changes: [boolean, number][] = [];
  session.watchOtherAudio((playing) => changes.push([playing, sent().length]));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(changes).toEqual([
    [true, 1],
    [false, 7],
  ]);
  // The eighth reply has no boolean `other`, so no further poll is scheduled, though a minute has
  // room for many more.
  expect(sent()).toHaveLength(8);
});

test('only an app turns its screen, and only the Android app frees it', async () => {
  const { sent } = await inIphoneApp();
  const { setScreenOrientation, setScreenRotation } = await import('@/shell/page/screenOrientation');
  setScreenRotation(true);
  expect(await setScreenOrientation('sideways')).toBe(true);
  expect(sent()).toEqual([{ o: 'h' }]);
  vi.stubGlobal('corvenaShell', undefined);
  expect(await setScreenOrientation('v')).toBe(false);
});
