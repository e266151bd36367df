/*
 * Drives the music mixer frame by frame on fake audio and a stubbed fetch, and checks what is
 * heard: a recorded loop, the player's own files or the synthesiser. The tests of playback build a
 * fresh mixer, choose the hour and the files on the server, and let some seconds pass. Timers and
 * the audio clock are separate, so they advance together in `play`, and a test moves one alone to
 * look at a single moment.
 */
import { existsSync } from 'node:fs';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { type FakeNode, fakeNode, fakeParam, runningAudio } from '../../../tests/support/standIns/fakeAudio';
import { CHIRP_CLIP, clipAddress, RADIO_LINES } from '../radio/copRadioLines';
import {
  attachMusic,
  MusicMixer,
  type MusicMode,
  musicBeat,
  refreshExternal,
  setExternal,
  setMusic,
  tickMusic,
  trackName,
} from './MusicMixer';
import { MUSIC_TRACKS, type TrackId, trackAddress } from './musicTracks';
import { STEP_SECONDS } from './synthVoices';

/** A mixer at that hour of the day, with a server that has the files that `serves` accepts. */
async function mixer(serves: (address: string) => boolean = () => true, hour = 15) {
  const { audio, ctx } = await runningAudio();
  vi.setSystemTime(new Date(2030, 0, 1, hour));
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (address: string) => {
    asked.push(address);
    return { ok: serves(address), arrayBuffer: async () => new ArrayBuffer(4) };
  });
  const music = new MusicMixer();
  if (audio.masterOut) attachMusic(music, audio.masterOut, audio.random);
  const { graph } = music;
  if (!graph) throw new Error('not attached');
  /** Plays ten frames a second. */
  const play = async (mode: MusicMode, seconds: number, boost = false) => {
    // The mode comes before the tick that reads it. The async advance lets pending loads finish,
    // and both clocks move by 0.1 s, so 3 seconds make 30 frames.
    for (let frame = 0; frame < seconds * 10; frame++) {
      setMusic(music, mode, boost);
      tickMusic(music);
      await vi.advanceTimersByTimeAsync(100);
      ctx.advance(0.1);
    }
  };
  // Looked up on each call, because the mixer makes the synthesiser only once the loops have
  // failed.
  const synth = () => {
    if (!graph.synth) throw new Error('the recorded loops still play');
    return graph.synth;
  };
  return { music, ctx, asked, play, trilha: graph.trilha, synth, out: fakeParam(graph.out.gain) };
}

afterEach(() => vi.unstubAllGlobals());

describe('the recorded loops', () => {
  it('has a file for every address that music and radio can ask for', () => {
    const ids = [...Object.keys(MUSIC_TRACKS), 'noite'] as TrackId[];
    const clips = [CHIRP_CLIP, ...Object.values(RADIO_LINES).flatMap((lines) => lines.map(({ id }) => id))];
    const addresses = [
      ...ids.flatMap((id) => [trackAddress(id, 'webm'), trackAddress(id, 'm4a')]),
      ...clips.map(clipAddress),
    ];
    expect(addresses.filter((address) => !existsSync(`public/${address.split('?')[0]}`))).toEqual([]);
  });

  it('carries the beat from the race into the chase, whose file is at hand but not decoded before', async () => {
    const { music, ctx, asked, play, trilha } = await mixer();
    const decode = vi.spyOn(ctx, 'decodeAudioData');
    // Well past the 3 s after which the next loops are fetched ahead: two files asked for, one
    // decoded.
    await play('race', 31);
    const [race, before] = [trilha.cur, musicBeat(music)];
    expect([decode.mock.calls.length, asked.length]).toEqual([1, 2]);

    setMusic(music, 'chase');
    tickMusic(music);
    // Flushes the load while the audio clock stands still, so both beats are read at the same
    // moment.
    await vi.advanceTimersByTimeAsync(0);
    expect([trilha.cur?.id, asked.length]).toEqual(['chase', 2]);
    expect(musicBeat(music)?.phase).toBeCloseTo(before?.phase ?? -1, 3);
    // The partner fade takes 1 s and the old source stops 0.05 s later, at 1.05.
    ctx.advance(1.1);
    expect(fakeNode(race?.g).outputs.size).toBe(0);
  });

  it.each([
    { silentSeconds: 15, sameSource: true },
    { silentSeconds: 21, sameSource: false },
  ])('after $silentSeconds s of silence goes on where it was: $sameSource', async ({ silentSeconds, sameSource }) => {
    const { play, trilha } = await mixer();
    await play('race', 1);
    const before = trilha.cur;
    await play('off', silentSeconds);
    await play('race', 1);
    expect(trilha.cur === before).toBe(sameSource);
    expect(fakeParam(trilha.cur?.g.gain).target).toBe(1);
  });

  it('plays the ambience in the small hours, without a beat', async () => {
    const { music, play, trilha } = await mixer(undefined, 3);
    await play('menu', 1);
    expect([trilha.cur?.id, musicBeat(music)]).toEqual(['noite', null]);
  });

  it('stays with the other format once the first has failed', async () => {
    const { play, asked } = await mixer((address) => address.includes('.webm'));
    await play('menu', 4);
    // The prefetch, 3 s after the start, goes straight to webm.
    expect(asked).toEqual([trackAddress('menu', 'm4a'), trackAddress('menu', 'webm'), trackAddress('race', 'webm')]);
  });

  it('gives way to the player’s own files, and returns when the list is emptied', async () => {
    const { music, ctx, play, trilha, out } = await mixer();
    // Must be there before `setExternal`, which links the element at once and drops the player if
    // that throws.
    Object.assign(ctx, { createMediaElementSource: ctx.createGain });
    const own = { el: {} as HTMLMediaElement, active: true, current: 'Samba', skip: vi.fn(), setPlaying: vi.fn() };
    setExternal(music, own);
    await play('race', 1);
    expect([trackName(music), trilha.cur, out.target]).toEqual(['Samba', null, 0]);
    expect(own.setPlaying).toHaveBeenLastCalledWith(true);

    own.active = false;
    // The mode stays the same, so `setMusic` returns early; without this call the loop would start
    // with its volume still at 0.
    refreshExternal(music);
    await play('race', 1);
    expect([trackName(music), trilha.cur?.id]).toEqual(['', 'race']);
    expect(out.target).toBeGreaterThan(0);
  });
});

describe('the synthesiser', () => {
  it('takes over when a file is missing, alone, and leaves no nodes behind', async () => {
    const { ctx, play, asked, trilha, synth } = await mixer((address) => address.includes('menu'));
    await play('menu', 1);
    const menu = fakeNode(trilha.cur?.g);
    // Two misses in a row make the loops give up; the rest of the 3 s covers the menu's fade of
    // 1.5 s.
    await play('race', 3, true);
    const requests = asked.length;
    expect(menu.outputs.size).toBe(0);
    expect(fakeParam(synth().rack.layers.lead.gain).target).toBeGreaterThan(0);

    await play('off', 6);
    // Counted with the synthesiser's lasting nodes in place, so a higher number at the end would
    // mean notes that stayed connected.
    const atRest = ctx.connected;
    await play('race', 16, true);
    expect(ctx.connected).toBeGreaterThan(atRest);
    await play('off', 6);
    expect([ctx.connected, asked.length]).toEqual([atRest, requests]);
  });

  it('places nothing but pads in the past after a long frame, and skips a stall', async () => {
    const { music, ctx, play, synth } = await mixer(() => false);
    await play('race', 1);
    const notesAfter = (seconds: number): FakeNode[] => {
      ctx.advance(seconds);
      return ctx.startedBy(() => tickMusic(music));
    };
    // A lag below 2 s is walked through step by step, with late notes left out but pads still
    // placed.
    expect(notesAfter(1.5).filter(({ endsAt }) => endsAt < ctx.currentTime - STEP_SECONDS)).toEqual([]);
    const { step } = synth();
    notesAfter(60);
    // After a stall the next step is set 0.05 s ahead, so only the rest of the 0.25 s look-ahead
    // is filled, not the lost minute.
    expect(synth().step - step).toBeLessThanOrEqual(3);
  });
});
