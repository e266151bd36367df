/*
 * Plays cues on a fake audio context that records which sources start, when they end and what they
 * are wired to. The table of cues serves three tests: one for wiring and cleanup, one for a
 * stopped clock and one for random numbers. The remaining tests follow single sounds whose result
 * depends on earlier calls, on the clock or on the clips that have arrived. Time passes only
 * through `ctx.advance`, so sounds begun without it share one instant.
 */
import { expect, test, vi } from 'vitest';
import { fakeNode, runningAudio } from '../../../tests/support/standIns/fakeAudio';
import { busOut, type SoundBus } from '../graph/soundGraph';
import { previewMix } from '../mixPreviews';
import { sweepParks } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import { setSiren } from '../world/worldVoices';
import * as cues from './gameCues';
import { HORN_LENGTHS, HORNS } from './horns';
import { playLevelUp, playSpinStart, playSpinTick, playSpinWin } from './rewardCues';
import { playE5, playEventSurprise, playPassengerSound } from './sceneCues';

/**
 * `sources` is the exact number of sources a cue starts, so a layer added to a sound or taken from
 * it changes its row. 'constructor' and 'toString' are names that plain objects inherit: a
 * careless lookup by id would find a function there instead of falling back to a default sound.
 */
const CUES: [name: string, play: (audio: SoundEngine) => void, bus: SoundBus, sources: number][] = [
  ['a crash', cues.playCrash, 'fx', 26],
  ['a refused shift', cues.playShiftDenied, 'fx', 2],
  ['a perfect shift', (audio) => cues.playShift(audio, 1, true), 'fx', 4],
  ['a scraping bump', (audio) => cues.playBump(audio, 1, 0.4, 0.5), 'fx', 10],
  ['far nitro at level 0', (audio) => cues.playRemoteNitro(audio, 0, 3), 'others', 2],
  ['a duck to one side', (audio) => cues.playHornAt(audio, 'duck', 0, 0.5), 'fx', 6],
  ['a stranger’s horn id', (audio) => cues.playHornAt(audio, 'constructor'), 'fx', 2],
  ['the wheel', (audio) => [playSpinStart(audio), playSpinTick(audio, 1)], 'fx', 4],
  ['the least prize', (audio) => playSpinWin(audio, 0), 'fx', 2],
  ['a great prize', (audio) => playSpinWin(audio, 5), 'fx', 19],
  ['the rarest prize', (audio) => playSpinWin(audio, 6), 'fx', 6],
  ['a level below the first tier', (audio) => playLevelUp(audio, -1), 'fx', 5],
  ['a level above the last tier', (audio) => playLevelUp(audio, 7.9), 'fx', 15],
  ['a passenger', (audio) => playPassengerSound(audio, 'alarm'), 'fx', 6],
  ['the world event', (audio) => playE5(audio, 'boom', 0.5), 'fx', 22],
  ['a ghost’s boo', (audio) => playEventSurprise(audio, 'boo'), 'ambient', 3],
  ['an unknown surprise', (audio) => playEventSurprise(audio, 'toString'), 'ambient', 4],
  ['the nitro slider', (audio) => previewMix(audio, 'nitro', 'real', 'soft'), 'nitro', 2],
  ['the turbo slider', (audio) => previewMix(audio, 'turbo', 'ks', 'soft'), 'turbo', 3],
  ['the exhaust slider with pops off', (audio) => previewMix(audio, 'exhaust', 'off', 'off'), 'exhaust', 3],
];

test('every cue plays on its bus and leaves no node behind', async () => {
  const { audio, ctx } = await runningAudio();
  const connected = ctx.connected;
  for (const [name, play, bus, count] of CUES) {
    const sources = ctx.startedBy(() => play(audio));
    expect(sources.length, name).toBe(count);
    expect(sources[0].reaches(busOut(audio, bus)), name).toBe(true);
    // Lets the cue end before its nodes are counted. The baseline was taken before the loop, so a
    // node left behind fails the row that left it.
    ctx.advance(5);
    expect([ctx.connected, audio.cur], name).toEqual([connected, 'fx']);
  }
  for (const { id } of HORNS) {
    // The horn's length is that of its last source to end, measured from now; the clock has not
    // moved since it began.
    const ends = ctx.startedBy(() => cues.playHornAt(audio, id)).map(({ endsAt }) => endsAt - ctx.currentTime);
    expect(Math.abs(Math.max(...ends) - HORN_LENGTHS[id]), id).toBeLessThan(0.07);
  }
});

test('on a clock that stands still nothing begins, or all of it would go off together when the sound is back', async () => {
  const { audio, ctx } = await runningAudio();
  ctx.state = 'interrupted';
  for (const [name, play] of CUES) expect(ctx.startedBy(() => play(audio)).length, name).toBe(0);
});

test('a clip replaces its score, but a near miss keeps the chime that climbs with the combo', async () => {
  const { audio, ctx } = await runningAudio();
  // Any buffer will do, since only the presence of a clip under the key decides; this one is
  // already loaded.
  const clip = audio.buffers.get('turboFlutter') as AudioBuffer;
  audio.buffers.set('crash', clip).set('nearMiss', clip);
  expect(ctx.startedBy(() => cues.playCrash(audio))).toHaveLength(1);
  // Index 1 is the chime, which sounds beside the clip. From combo 1 to 8 it rises by a factor of
  // about 1.5, and 20 gives the same pitch as 8, so the climb has a ceiling.
  const chimes = [1, 8, 20].map((combo) => ctx.startedBy(() => cues.playNearMiss(audio, 1, combo))[1].frequency.target);
  expect(chimes.map(Math.round)).toEqual([1175, 1761, 1761]);
});

test('the world event sounds the same for everybody, and no cue draws from the run’s random numbers', async () => {
  const { audio, ctx } = await runningAudio();
  const random = vi.spyOn(Math, 'random');
  const crumble = (intensity: number) =>
    ctx.startedBy(() => playE5(audio, 'crumble', intensity)).map((it) => it.startsAt);
  // Both runs share one engine, whose own random stream moves on with each draw. Equal start times
  // therefore mean that they do not come from that stream.
  expect(crumble(1)).toEqual(crumble(1));
  expect(crumble(1)).not.toEqual(crumble(0.5));
  for (const [, play] of CUES) play(audio);
  expect(random).not.toHaveBeenCalled();
});

test('all beeps of the radar detector come from one oscillator, which leaves the graph between two alarms', async () => {
  const { audio, ctx } = await runningAudio();
  const beep = (band: 'K' | 'Ka') => ctx.startedBy(() => cues.playDetector(audio, band, 1)).length;
  const isWired = () => {
    // Sweeping first unplugs a voice whose beeps are over, so the answer shows whether it is still
    // needed.
    sweepParks(audio, ctx.currentTime);
    return fakeNode(audio.world.detector?.gain).reaches(ctx.destination);
  };
  // The order within the array matters: the first beep starts the oscillator, the second finds it
  // running and starts none. After the pause the same oscillator is plugged in again, hence 0 once
  // more.
  expect([beep('Ka'), beep('K'), isWired()]).toEqual([1, 0, true]);
  ctx.advance(1);
  expect([isWired(), beep('Ka'), isWired()]).toEqual([false, 0, true]);
});

test('the siren makes room for the laugh', async () => {
  const { audio, ctx } = await runningAudio();
  const write = vi.spyOn(audio.world.siren?.gain.gain as AudioParam, 'setTargetAtTime');
  playEventSurprise(audio, 'laugh');
  setSiren(audio, true, 1, 0);
  ctx.advance(2);
  setSiren(audio, true, 1, 0);
  // Both calls ask for the same siren, so the difference comes from the laugh alone: during it the
  // level is 0.008, 8 percent of the 0.1 that returns two seconds later.
  expect(write.mock.calls.map(([level]) => level)).toEqual([0.008, 0.1]);
});
