/*
 * Runs the player's engine, the engines of other cars and the world's voices on a fake audio
 * context, then reads what was scheduled on its parameters and which nodes still reach the output.
 * Each test builds its own running audio, and the clock moves only when a test advances it, so
 * times can be checked to the hundredth. `startedBy` lists the sources that a call set going, and
 * `reaches` follows the connections between nodes. The gearbox state is one record shared by all
 * tests and has to be switched off after each.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { ENGINE_SOUNDS, POLICE_ENGINE_SOUND } from '@/cars/catalogue/engineSounds';
import { cambioState } from '@/player/gears/Gearbox';
import { fakeNode, fakeParam, runningAudio } from '../../../tests/support/standIns/fakeAudio';
import { busOut } from '../graph/soundGraph';
import { setCabin, setFar, setTunnel, voiceEcho } from '../world/muffleStage';
import { setHeli, setOtherTireSlip } from '../world/worldVoices';
import { DEFAULT_VOICE, type SoundFrame, setEngine, updateSound } from './engineVoice';
import { playPop, playShiftPops, takeRemoteSlot } from './exhaustSounds';
import { type RemoteEngine, setOthers } from './remoteEngines';
import { playTurboStyle, stopTurbo } from './turboRelease';

const DT = 1 / 60;
/**
 * Throttle and pedal are left out, which `readDrive` takes as full gas; without `top` the default
 * top speed applies.
 */
const STILL = { active: true, speed: 0, boosting: false, braking: false, scraping: false, rumble: false, mute: false };
const frameOf = (changes: Partial<SoundFrame>): SoundFrame => ({ ...STILL, ...changes });

afterEach(() => {
  // Left on, it would send the next test's active frames down the manual branch of `readGauge`,
  // past the automatic gears.
  cambioState.on = false;
  vi.unstubAllGlobals();
});

describe('the player’s engine', () => {
  test('under nitro an upshift is held back, and its burst waits for it; on the limiter the revs bounce', async () => {
    const { audio, ctx } = await runningAudio();
    updateSound(audio, frameOf({ speed: 62, boosting: true }));
    // Copied out as numbers now, because `gauge` is one record that every later frame overwrites.
    const { gear, rpm } = audio.gauge;
    updateSound(audio, frameOf({ speed: 64, boosting: true }));
    // The frame before has set `hang.until` to 0.22 s from now, and `cutEngine` starts an upshift
    // no earlier than that.
    const [burst] = ctx.startedBy(() => playShiftPops(audio, 1, rpm));
    expect(burst.startsAt).toBeGreaterThan(0.22);
    ctx.advance(0.2);
    updateSound(audio, frameOf({ speed: 64, boosting: true }));
    // Still the old gear at 0.2 s, with the revs creeping up by 0.3 a second: 0.3 * 0.2 = 0.06.
    expect([audio.gauge.gear, audio.gauge.rpm]).toEqual([gear, expect.closeTo(rpm + 0.06)]);
    // That makes 0.23 s, just past the hold of 0.22 s, so the gear that was reached long before
    // now shows.
    ctx.advance(0.03);
    updateSound(audio, frameOf({ speed: 64, boosting: true }));
    expect(audio.gauge.gear).toBe(gear + 1);

    Object.assign(cambioState, { on: true, gear: 2, rpm: 1.1, limiter: true });
    // The limiter's sine turns 90 / 60 = 1.5 radians a frame, less than half a turn, so ten frames
    // are sure to meet both its signs. The 1.1 from the gearbox never shows.
    const revs = Array.from({ length: 10 }, () => {
      ctx.advance(DT);
      updateSound(audio, frameOf({ speed: 40 }));
      return audio.gauge.rpm;
    });
    expect(new Set(revs)).toEqual(new Set([0.965, 1]));
  });

  test('a steady car writes nothing, silent loops leave the graph, and muting spares the wind', async () => {
    const { audio, ctx } = await runningAudio();
    const { note, loops } = audio.engine;
    // Three seconds pass before each frame, time enough for earlier glides to end. The answer is
    // the running total of writes on all nodes, not those of this frame alone.
    const drive = (changes: Partial<SoundFrame>) => {
      ctx.advance(3);
      updateSound(audio, frameOf({ speed: 50, ...changes }));
      return ctx.nodes.reduce((writes, node) => writes + node.gain.events.length + node.frequency.events.length, 0);
    };
    const screeching = () => fakeNode(loops?.screech.gain).reaches(ctx.destination);
    // The left call runs first, so equal totals mean that the second identical frame wrote
    // nothing.
    expect(drive({})).toBe(drive({}));
    expect(screeching()).toBe(false);
    drive({ braking: true, mute: true });
    expect(screeching()).toBe(true);
    // Muted, the engine's gain heads for 0 while the wind keeps its level and the screech stays
    // connected.
    expect([fakeParam(note?.gain.gain).target, fakeParam(loops?.wind.gain.gain).target]).toEqual([0, 0.125]);
    const isHeard = () => fakeNode(note?.gain).reaches(ctx.destination);
    // A second muted frame, three seconds after the gain was sent to 0: by now the silent note has
    // been taken off the graph.
    drive({ mute: true });
    expect(isHeard()).toBe(false);
    drive({});
    expect(isHeard()).toBe(true);
  });

  test.each([
    ['no audio thread', undefined],
    ['a processor that does not load', { addModule: () => Promise.reject(new Error('404')) }],
    ['a processor that cannot be made', { addModule: async () => {} }],
  ])('with %s the V8 kit leaves the voice to the oscillators', async (_, audioWorklet) => {
    const { audio, ctx } = await runningAudio();
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    // Has to come before `setEngine`, which starts loading the worklet at once.
    Object.assign(ctx, { audioWorklet });
    setEngine(audio, { ...DEFAULT_VOICE, v8: true });
    // `setKit` does not wait for the load, so its outcome must have settled before the frames
    // below are played.
    await vi.dynamicImportSettled();
    await vi.runAllTimersAsync();
    for (const speed of [40, 41]) updateSound(audio, frameOf({ speed }));
    expect(fakeParam(audio.engine.note?.synth?.oscIn.gain).target).toBe(1);
    // A browser without audio worklets is passed over silently; a load that was tried and failed
    // warns once, though two frames follow.
    expect(warn).toHaveBeenCalledTimes(audioWorklet ? 1 : 0);
    warn.mockRestore();
  });

  test('a new engine only dips at a shift until its bursts are rendered', async () => {
    const { audio, ctx } = await runningAudio();
    setEngine(audio, { profile: ENGINE_SOUNDS.stallion, gears: 6, v8: false });
    expect(ctx.startedBy(() => playShiftPops(audio, 1, 1))).toEqual([]);
    // Amount 1 gives full force, so the dip goes all the way to the engine's own 0.42. Then come
    // the overshoot and the return to 1, scheduled although no burst could play.
    expect(fakeParam(audio.engine.note?.synth?.duck.gain).events.map(({ value }) => value)).toEqual([
      expect.closeTo(0.42),
      1.12,
      1,
    ]);
    await vi.runAllTimersAsync();
    expect(ctx.startedBy(() => playShiftPops(audio, 1, 1))).toHaveLength(1);
  });

  test('a recorded turbo release gives way to the next, and without the clip it is synthesised', async () => {
    const { audio, ctx } = await runningAudio();
    const [first] = ctx.startedBy(() => playTurboStyle(audio, 'real', 1));
    const [second] = ctx.startedBy(() => playTurboStyle(audio, 'real', 1, 1));
    // Read after both have started: the second release has cut the first short at 0.08 s, and
    // itself runs to its full length.
    expect([first.endsAt, second.endsAt]).toEqual([0.08, 1.21]);
    stopTurbo(audio);
    expect(second.endsAt).toBe(0.08);
    audio.buffers.clear();
    expect(ctx.startedBy(() => playTurboStyle(audio, 'real', 1))).toHaveLength(3);
  });
});

describe('other cars', () => {
  const car = (key: string, z: number): RemoteEngine => {
    return { key, profile: POLICE_ENGINE_SOUND, x: 0, z, speed: 50, boosting: false };
  };

  test('the four nearest within earshot sound, and each keeps its voice as their order changes', async () => {
    const { audio } = await runningAudio();
    const keys = () => audio.others.voices.map(({ key }) => key);
    // All voices are equally quiet at first and ties go to the earliest, so the voices fill in
    // order of distance: 10, 20, 30 and 40 m. The car at 90 m is fifth and gets none.
    setOthers(audio, [car('e', 90), car('b', -20), car('a', 10), car('d', 40), car('c', 30)], DT);
    expect(keys()).toEqual(['a', 'b', 'c', 'd']);
    // Only `a` has fallen out, so `e` takes over its voice although it is now the nearest car of
    // all.
    setOthers(audio, [car('e', 5), car('b', -80), car('a', 95), car('d', 8), car('c', 30)], DT);
    expect(keys()).toEqual(['e', 'b', 'c', 'd']);
    // Earshot ends just short of 190 m: 189 is heard, 190 is not.
    setOthers(audio, [car('c', 189), car('d', 190)], DT);
    expect(keys()).toEqual([null, null, 'c', null]);
  });

  test('the first police car of a race finds its engine made', async () => {
    const { audio } = await runningAudio();
    const made = [...audio.cycles.keys()];
    setOthers(audio, [car('a', 10)], DT);
    expect([...audio.cycles.keys()]).toEqual(made);
  });

  test.each([
    [-120, 1.35],
    [120, 343 / 433],
  ])('at %d m/s the pitch shifts by %d at most', async (speed, doppler) => {
    const { audio } = await runningAudio();
    // The car covers 2 m a frame between 10 and 170 m, so it neither passes the player nor leaves
    // earshot.
    for (let frame = 0; frame < 80; frame++) setOthers(audio, [car('a', 90 + speed * (frame - 40) * DT)], DT);
    expect(audio.others.voices[0].doppler).toBeCloseTo(doppler, 3);
  });

  test('they share one budget of one-shots, which the player does not touch', async () => {
    const { audio, ctx } = await runningAudio();
    const other = { key: 'r1', profile: POLICE_ENGINE_SOUND, level: 1, pan: 0 };
    const heard = Array.from({ length: 10 }, () => ctx.startedBy(() => playPop(audio, 1, 'soft', other)).length > 0);
    // The clock stands still, so nothing is refilled and the full budget of eight is all there is.
    expect(heard.filter(Boolean)).toHaveLength(8);
    expect(ctx.startedBy(() => playPop(audio, 1, 'soft'))).toHaveLength(3);
    ctx.advance(0.05);
    // The budget was empty, and 0.05 s has earned back at least one slot but less than two.
    expect([takeRemoteSlot(audio), takeRemoteSlot(audio)]).toEqual([true, false]);
  });
});

describe('the world', () => {
  test('the cabin overrules the tunnel, cues are never muffled, and the filter leaves when it has opened', async () => {
    const { audio, ctx } = await runningAudio();
    const lp = fakeNode(audio.muffle.cabin?.lp);
    const muffled = () => (['engine', 'fx'] as const).map((bus) => fakeNode(busOut(audio, bus)).reaches(lp));
    setTunnel(audio, 1);
    expect(fakeNode(voiceEcho(audio)).reaches(ctx.destination)).toBe(true);
    expect(fakeNode(voiceEcho(audio)).reaches(audio.masterOut)).toBe(false);
    setCabin(audio, true);
    expect([lp.frequency.target, ...muffled()]).toEqual([900, true, false]);
    setCabin(audio, false);
    // The tunnel was set all along and takes effect again once the cabin lets go.
    expect(lp.frequency.target).toBeCloseTo(13685, -1);

    setTunnel(audio, 0);
    setFar(audio, 1);
    // Any removal of the filter still pending from the tunnel would fire here; being far away must
    // keep it in place.
    vi.runAllTimers();
    expect([lp.frequency.target, ...muffled()]).toEqual([450, true, false]);
    setFar(audio, 0);
    expect(muffled()).toEqual([true, false]);
    vi.runAllTimers();
    expect(muffled()).toEqual([false, false]);
  });

  test('voices are made on first need, and a helicopter is written at most every 30 ms unless it was silent', async () => {
    const { audio, ctx } = await runningAudio();
    const fly = (level: number) => setHeli(audio, 0, { level, pan: 0, cutoffHz: 900, rate: 1, slap: 0 });
    expect([...ctx.startedBy(() => fly(0)), ...ctx.startedBy(() => setOtherTireSlip(audio, 0.04))]).toEqual([]);
    expect(ctx.startedBy(() => setOtherTireSlip(audio, 1))).toHaveLength(1);
    // All four come at the same instant: 0.3 is dropped as too soon, 0.0004 counts as silence and
    // is written as 0, and 0.4 follows at once because the voice was silent.
    for (const level of [0.2, 0.3, 0.0004, 0.4]) fly(level);
    expect(fakeParam(audio.world.heliV[0]?.gain.gain).events.map(({ value }) => value)).toEqual([0.2, 0, 0.4]);
  });
});
