/*
 * Drives the game's sound controls against a fake audio context, with the timers, the page, the
 * window and `fetch` replaced before each test and restored after it. Most tests begin in
 * `tapped`, which installs the gesture listeners and sends one click, so they reach the engine as
 * a player would. They then change the fake's state (`refuses`, `enter`, `advance`) and move the
 * fake timers to let retries run. The results are read from the context's state, its recorded
 * calls and the events on its parameters.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeContext, fakeParam, runningAudio } from '../../tests/support/standIns/fakeAudio';
import { playCrash } from './cues/gameCues';
import { busOut } from './graph/soundGraph';
import { glide, nudge } from './paramWriter';
import { SoundEngine } from './SoundEngine';
import * as core from './soundCore';

const IPHONE = { userAgent: 'iPhone' };

/**
 * Stands in for `document`. A new one is made for each test, so listeners installed by one test
 * never hear the events of the next.
 */
let page: EventTarget & { hidden: boolean };

beforeEach(() => {
  vi.useFakeTimers();
  page = Object.assign(new EventTarget(), { hidden: false });
  vi.stubGlobal('document', page);
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('AudioContext', FakeContext);
  // Returns a new response per call, because a response's body can be read only once.
  vi.stubGlobal('fetch', async () => new Response('clip'));
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const tap = () => page.dispatchEvent(new Event('click'));

function show(visible: boolean): void {
  page.hidden = !visible;
  page.dispatchEvent(new Event('visibilitychange'));
}

function tapped(): { audio: SoundEngine; ctx: FakeContext } {
  const audio = new SoundEngine(true);
  core.installAutoUnlock(audio);
  expect(audio.context).toBeNull();
  // The context exists as soon as this returns: `unlockSound` opens it before anything is awaited.
  // It stays null where there is no `AudioContext`, whatever the cast says.
  tap();
  return { audio, ctx: audio.context as unknown as FakeContext };
}

test('the sound starts on the first gesture and returns with the page, but nothing wakes a paused or halted game', () => {
  const { audio, ctx } = tapped();
  expect(ctx.state).toBe('running');

  show(false);
  core.suspendSound(audio);
  // `suspendSound` marks the sound as held, so twenty seconds of timers must bring no retry.
  vi.advanceTimersByTime(20_000);
  expect(ctx.state).toBe('suspended');
  show(true);
  expect(ctx.state).toBe('running');

  // With the game's own hold in force, the page's return skips `resumeSound` and the tap leaves
  // `unlockSound` before it tries to resume.
  audio.holdWhile = () => true;
  core.suspendSound(audio);
  show(true);
  tap();
  expect(ctx.state).toBe('suspended');

  audio.holdWhile = () => false;
  tap();
  expect(ctx.state).toBe('running');
  // Halting replaces `holdWhile` with one that is always true, so the false set above no longer
  // counts.
  core.haltSound(audio);
  tap();
  expect(ctx.state).toBe('suspended');
});

test('after an interruption it retries ever more slowly, and then plays the last of the glides that it held back', () => {
  const { audio, ctx } = tapped();
  const param = ctx.createGain().gain;
  ctx.refuses = true;
  ctx.enter('suspended');
  for (const value of [0.2, 0.7]) glide(audio, param as unknown as AudioParam, value, 0, 0.1);
  nudge(audio, param as unknown as AudioParam, 5, 0, 0.1);

  ctx.resume.mockClear();
  // The steps add up to 499, 500, 2000, 6000 and 12000 ms, and from 500 ms on each brings one more
  // try.
  const triesAfter = [499, 1, 1500, 4000, 6000].map((ms) => vi.advanceTimersByTime(ms) && ctx.resume.mock.calls.length);
  expect(triesAfter).toEqual([0, 1, 2, 3, 4]);

  ctx.refuses = false;
  ctx.currentTime = 3;
  vi.advanceTimersByTime(6000);
  // One event only: 0.7 has replaced 0.2, the nudge is dropped, and the time is that of the clock
  // on waking.
  expect(param.events).toEqual([{ value: 0.7, time: 3 }]);
});

test('the gesture that wakes the sound is heard, and those that cannot wake it do not pile up', () => {
  const { audio, ctx } = tapped();
  const crash = () => ctx.startedBy(() => playCrash(audio)).length > 0;
  ctx.refuses = true;
  ctx.enter('interrupted');
  const before = crash();
  tap();
  const withTap = crash();
  vi.advanceTimersByTime(500);
  // `wakingSince` is set with `??=`, so a second tap does not renew the first one's time, and a
  // crash 500 ms later stays silent.
  tap();
  expect([before, withTap, crash()]).toEqual([false, true, false]);
});

test('on an iPhone a stalled clock restarts the context, and the next touch does so once more, and is heard', () => {
  vi.stubGlobal('navigator', IPHONE);
  const { audio, ctx } = tapped();
  for (let second = 0; second < 5; second++) {
    ctx.advance(1);
    vi.advanceTimersByTime(1000);
  }
  expect(core.diag(audio)).toEqual({ on: 1, vol: 0.8, sess: 'ausente', rs: 1, clk: 5 });
  // The timers run on while the audio clock stands still, which counts as a stall.
  vi.advanceTimersByTime(2000);
  expect(core.diag(audio).rs).toBe(2);
  // It takes the context a moment to run again.
  ctx.refuses = true;
  tap();
  const click = ctx.startedBy(() => playCrash(audio)).length > 0;
  tap();
  expect([core.diag(audio).rs, click]).toEqual([3, true]);
});

test('an old iPhone loops a silent file for as long as the game does not mix with other apps', () => {
  const element = { paused: true, setAttribute: vi.fn(), play: vi.fn(async () => {}), pause: vi.fn() };
  const urls: string[] = [];
  class FakeElement {
    constructor(url: string) {
      urls.push(url);
      Object.assign(this, element);
    }
  }
  vi.stubGlobal('navigator', IPHONE);
  vi.stubGlobal('Audio', FakeElement);
  const audio = new SoundEngine(true);
  core.setMixWithOthers(audio, false);
  core.unlockSound(audio);
  expect(element.play.mock.calls.length).toBeGreaterThan(1);
  core.setMixWithOthers(audio, true);
  expect(element.pause).toHaveBeenCalledOnce();

  // Checks the WAV header: 4044 bytes are 44 of header and 4000 of data, and the size at byte 4
  // leaves out the first 8. Byte 24 holds the sample rate.
  const wav = Buffer.from(urls[0].split(',')[1], 'base64');
  expect([wav.length, wav.readUInt32LE(4), wav.readUInt32LE(24), wav.readUInt32LE(40)]).toEqual([
    4044, 4036, 8000, 4000,
  ]);
});

test.each([
  ['is missing', async () => new Response('', { status: 404 })],
  ['hangs', () => new Promise(() => {})],
])('the engine is built although the clip %s', async (_, fetchClip) => {
  vi.stubGlobal('fetch', fetchClip);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { audio } = tapped();
  // The loops are built only after `loadClips` settles, so a fetch that hangs must be given up
  // within this time.
  await vi.advanceTimersByTimeAsync(2000);
  expect(audio.engine.note?.synth).toBeTruthy();
  expect(audio.buffers.size).toBe(0);
});

test('where there is no audio at all, nothing throws', () => {
  vi.stubGlobal('AudioContext', undefined);
  const { audio } = tapped();
  playCrash(audio);
  core.suspendSound(audio);
  core.resumeSound(audio);
  expect(audio.context).toBeNull();
});

test('the sliders, the duck and a cough combine on the buses of the car alone', async () => {
  const { audio } = await runningAudio();
  core.setMixAll(audio, { engine: 150, turbo: Number.NaN, fx: 25 });
  core.setCarDuck(audio, 0.5);
  // A change of 0.005 is below the least step of 0.01 and is ignored, so the duck stays at 0.5.
  core.setCarDuck(audio, 0.505);
  core.cough(audio, 200);
  const gains = (['engine', 'turbo', 'fx', 'others'] as const).map((bus) => fakeParam(busOut(audio, bus)?.gain));
  // The engine's 150 is capped at twice unity and ducked by half, giving 1. NaN counts as unity,
  // so the turbo gets 0.5. The effects get 0.5 from their slider alone.
  expect(gains.map(({ target }) => target)).toEqual([1, 0.5, 0.5, 1]);
  expect(gains[0].events).toContainEqual({ value: 0.06, time: 0.2 });
});
