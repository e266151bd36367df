/*
 * Plays minutes of a lenda in fixed steps against a fake audio context and judges the sound by the
 * sources that start. `hear` collects those sources, and `radioLog` turns them into a string of
 * chirps and voices. Each test gets a fresh sound from `beforeEach`, already prefetched. Since
 * every choice is a hash, the counts are the same in each run.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { busOut } from '@/sound/graph/soundGraph';
import { type FakeContext, type FakeNode, runningAudio } from '../../../../tests/support/standIns/fakeAudio';
import type { LendaKind } from '../legendRecords';
import { LendaSound } from './LendaSound';

const STEP_S = 0.1;
/** Tells the clips from the noise by their length. */
const CHIRP_S = 0.4;
const VOICE_S = 3;

let ctx: FakeContext;
let sound: LendaSound;
let radioOn: boolean;
const duckMusic = vi.fn();
const carDuck = vi.fn();

beforeEach(async () => {
  const running = await runningAudio();
  ({ ctx } = running);
  const { audio } = running;
  let clips = 0;
  // The first clip decoded gets the chirp's length and all later ones the voice's, so the radio
  // log relies on that order.
  ctx.decodeAudioData = async () => ctx.createBuffer(1, (clips++ === 0 ? CHIRP_S : VOICE_S) * ctx.sampleRate);
  radioOn = true;
  sound = new LendaSound({
    context: () => audio.context,
    output: () => busOut(audio, 'fx'),
    radioOn: () => radioOn,
    duckMusic,
    carDuck,
  });
  // Five slices of 24,000 samples make 120,000; at 48 kHz the echo needs 230,400, and the first
  // echo above 0 computes what is left.
  for (let frame = 0; frame < 5; frame++) sound.prefetch(true);
  await vi.runAllTimersAsync();
});

afterEach(() => vi.unstubAllGlobals());

/** Answers what is started meanwhile. */
function hear(mode: LendaKind | null, k: number, seconds: number, echo = 0): FakeNode[] {
  const started: FakeNode[] = [];
  for (let t = 0; t < seconds; t += STEP_S) {
    started.push(...ctx.startedBy(() => sound.set(mode, k, STEP_S, echo)));
    ctx.advance(STEP_S);
  }
  return started;
}

function radioLog(started: readonly FakeNode[]): string {
  // The noise lasts 2 s and oscillators have no buffer, so both become empty text.
  return started.map(({ buffer }) => ({ [CHIRP_S]: 'c', [VOICE_S]: 'v' })[buffer?.duration ?? 0] ?? '').join('');
}

test('the radio chirps three or four times before each voice, and can be switched off', () => {
  expect(radioLog(hear('terror', 1, 600))).toMatch(/^(c{3,4}v){6,}c*$/);
  radioOn = false;
  const without = hear('terror', 1, 60);
  // The mode is still terror, so the loops do not start again and the sources counted here are
  // creaks.
  expect([radioLog(without), without.length > 3]).toEqual(['', true]);
});

test('at the edges of a lenda there is nothing but its drone and its wind', () => {
  // The three are the drone's two oscillators and the wind's noise; 0.29 lies just below the
  // strength for events.
  expect(hear('terror', 0.29, 60)).toHaveLength(3);
  expect(hear('glitch', 0.29, 60)).toHaveLength(0);
  // The first blip comes after 2 s and the next at most 5 s apart, which makes at least 12 in a
  // minute.
  expect(hear('glitch', 0.3, 60).length).toBeGreaterThan(10);
});

test('ten lendas leave no more nodes than one, and music and engine as they were', () => {
  const haunt = () => {
    hear('terror', 1, 20, 1);
    hear('glitch', 1, 20);
    sound.stop();
    // Gives the last cues time to end, since their nodes leave the graph only then.
    ctx.advance(30);
    return ctx.connected;
  };
  // The first round is the measure because it also builds what stays: the bus and the echo.
  const after = haunt();
  for (let time = 0; time < 9; time++) expect(haunt()).toBe(after);
  expect([duckMusic.mock.lastCall, carDuck.mock.lastCall]).toEqual([[1], [1]]);
});
