/*
 * Drives RadioBoxAudio from both sides, feeding relay messages in through receive and the player's
 * own turns through startTalking, and checks what reaches the audio clock, the relay and the list
 * of talkers. The audio context is a fake and the microphone a mock, so each test decides when
 * time passes and when the microphone is granted. The callbacks write into variables that are set
 * afresh before each test. Voices are judged by the start times of their chunks, and the last test
 * takes a tone through RadioEncoder and back without the box.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { seededRandom } from '@/base/seededGenerators';
import { FakeContext, type FakeNode } from '../../../tests/support/standIns/fakeAudio';
import { RadioBoxAudio } from './RadioBoxAudio';
import type { RadioMsg, RadioPacket } from './radioRecords';
import { fromBase64, fromMuLaw, toBase64, toMuLaw } from './sound/muLaw';
import { RadioEncoder } from './sound/RadioEncoder';

/**
 * Hoisted because vi.mock is moved above the imports, and its factory needs this object by then.
 * `opens` holds the resolvers of pending requests, so a test grants the microphone by calling
 * them.
 */
const mic = vi.hoisted(() => ({ opens: [] as ((stream: unknown) => void)[], closed: [] as unknown[] }));
vi.mock('../voice/mic/micAccess', () => ({
  openMic: () => new Promise((open) => mic.opens.push(open)),
  isLive: () => true,
  // RadioMic also calls this with null when it had no stream yet; such calls are not recorded.
  stopMicStream: (stream: unknown) => stream && mic.closed.push(stream),
}));

const STREAM = { getAudioTracks: () => [{ enabled: false }] };
/**
 * 960 bytes at 8,000 a second are 120 ms. voicesOf tells a voice from a beep by that length, which
 * fits as long as the fake context also runs at 8,000, where fromMuLaw gives one sample for each
 * byte.
 */
const CHUNK = { bytes: 960, ms: 120 } as const;
const VOICE = toBase64(new Uint8Array(CHUNK.bytes).fill(0x55));

let ctx: FakeContext;
let radio: RadioBoxAudio;
let sent: RadioPacket[];
let denied: (string | undefined)[];
let talkers: readonly number[];
let muted: number[];

beforeEach(() => {
  vi.useFakeTimers();
  ctx = new FakeContext();
  ctx.state = 'running';
  // A plain gain node is enough for the microphone's path to be built. No block ever comes out of
  // it, so only the turns themselves show up in `sent`.
  Object.assign(ctx, { createMediaStreamSource: ctx.createGain, createScriptProcessor: ctx.createGain });
  sent = [];
  denied = [];
  talkers = [];
  muted = [];
  mic.opens = [];
  mic.closed = [];
  radio = new RadioBoxAudio({
    context: () => ctx as unknown as AudioContext,
    echo: () => null,
    settings: () => ({ volume: 0.8, hears: true, beep: 'soft' }),
    isMuted: (id) => muted.includes(id),
    onTalkers(ids) {
      talkers = ids;
    },
    onTalk() {},
    onDenied: (why) => denied.push(why),
  });
  radio.setLink((packet) => sent.push(packet));
});

afterEach(() => {
  radio.setLink(null);
  vi.useRealTimers();
});

/**
 * Moves both clocks together, since silence is measured on the page's and fading on the audio
 * clock. Steps of at most 100 ms keep them close: 250 ms pass as 100, 100 and 50.
 */
function pass(ms: number): void {
  for (let left = ms; left > 0; left -= 100) {
    ctx.advance(Math.min(left, 100) / 1000);
    vi.advanceTimersByTime(Math.min(left, 100));
  }
}

/** The chunks of voice that a packet brings onto the audio clock. */
const voicesOf = (msg: RadioMsg): FakeNode[] =>
  ctx.startedBy(() => radio.receive(msg)).filter(({ buffer }) => buffer?.length === CHUNK.bytes);

/** Plays 20 s of a voice whose chunks come late by chance, and answers the gaps between them in ms. */
function gapsUnder(jitterMs: number, seed: number): number[] {
  const random = seededRandom(seed);
  const arrivals = Array.from({ length: 160 }, (_, nth) => nth * CHUNK.ms + Math.floor(random() * jitterMs));
  const played: FakeNode[] = [];
  radio.receive({ a: 'on', id: seed });
  // Ends only when as many chunks have been played as were sent, so the jitter must stay small
  // enough that none is refused.
  for (let ms = 0; played.length < arrivals.length; ms++, pass(1)) {
    for (const _ of arrivals.filter((at) => at === ms)) played.push(...voicesOf({ a: 'au', id: seed, d: VOICE }));
  }
  return played.slice(1).map((chunk, at) => Math.round(((chunk.startsAt ?? 0) - played[at].endsAt) * 1000));
}

test('a voice has no gap while its chunks come up to 100 ms late', () => {
  const ends = vi.spyOn(ctx, 'advance').mockImplementation((seconds) => {
    ctx.currentTime += seconds;
  });
  // Five voices of 160 chunks have 5 × 159 = 795 gaps. If the first chunk is on time, the voice
  // starts at 200 ms, and a later one that is 99 ms late still comes 101 ms before its turn, well
  // above the 20 ms that count as empty.
  const gaps = Array.from({ length: 5 }, (_, seed) => gapsUnder(100, seed + 1)).flat();
  expect([gaps.length, Math.max(...gaps), Math.min(...gaps)]).toEqual([795, 0, 0]);
  ends.mockRestore();
});

test('a burst is played as far as it is bearable, and after a hole the voice begins afresh', () => {
  const burst = Array.from({ length: 12 }, () => voicesOf({ a: 'au', id: 7, d: VOICE })).flat();
  // In hundredths of a second. After the sixth chunk the next would start at 0.92 s, beyond the
  // 0.9 s that count as full, so the other six are dropped.
  expect(burst.map(({ startsAt }) => Math.round((startsAt ?? 0) * 100))).toEqual([20, 32, 44, 56, 68, 80]);
  pass(3000);
  // The buffer ran out at 0.92 s, so at 3 s the voice gets a new lead of 0.2 s.
  expect(voicesOf({ a: 'au', id: 7, d: VOICE })[0].startsAt).toBeCloseTo(3.2);
  for (const d of ['', '%', toBase64(new Uint8Array(4001))]) expect(voicesOf({ a: 'au', id: 7, d })).toEqual([]);
});

test('nobody is heard while the sound stands still, or all of them would speak at once when it is back', () => {
  ctx.state = 'suspended';
  const waiting = ctx.startedBy(() => {
    for (const id of [1, 2]) {
      radio.receive({ a: 'on', id });
      radio.receive({ a: 'au', id, d: VOICE });
      radio.receive({ a: 'off', id });
    }
  });
  // This beginning falls into the standstill, yet the chunk below is heard, because play lets in a
  // talker who has not begun.
  radio.receive({ a: 'on', id: 3 });
  ctx.state = 'running';
  expect([waiting, voicesOf({ a: 'au', id: 3, d: VOICE }).length]).toEqual([[], 1]);
});

test('who is on the air: until the last word, not when muted, and not after five silent seconds', () => {
  for (const id of [1, 2, 3]) radio.receive({ a: 'on', id });
  expect(talkers).toEqual([1, 2, 3]);
  muted = [2];
  radio.refreshMutes();
  // Sound that still arrives from a muted talker must not bring them back onto the list.
  radio.receive({ a: 'au', id: 2, d: VOICE });
  radio.receive({ a: 'off', id: 1 });
  expect(talkers).toEqual([1, 3]);
  pass(800);
  expect(talkers).toEqual([3]);
  // Talker 3 has said nothing since the start: cut off after 5 s, then forgotten once the fade of
  // 0.35 s is over.
  pass(6000);
  expect(talkers).toEqual([]);
});

test('whoever plays with the button beeps three times, and a crowd eight', () => {
  // More than one source, because a single one can be the bed of noise that starts with the first
  // talker.
  const beepsOf = (id: number) => ctx.startedBy(() => radio.receive({ a: 'on', id })).length > 1;
  const heard = Array.from({ length: 4 }, () => {
    const beeped = beepsOf(1);
    radio.receive({ a: 'off', id: 1 });
    pass(1000);
    return beeped;
  });
  expect(heard).toEqual([true, true, true, false]);
  // Talker 1 has used three of the room's eight beeps within the last 5 s, which leaves five for
  // these seven.
  expect([2, 3, 4, 5, 6, 7, 8].map(beepsOf)).toEqual([true, true, true, true, true, false, false]);
});

test('a turn is announced once, however the button is played with, and a crash cuts it', async () => {
  void radio.startTalking();
  radio.release();
  void radio.startTalking();
  // Longer than the 1,500 ms that RadioMic waits for its processor.
  await vi.advanceTimersByTimeAsync(1600);
  for (const open of mic.opens) open(STREAM);
  await vi.advanceTimersByTimeAsync(0);
  expect([sent, radio.talk]).toEqual([[{ a: 'on' }], 'live']);
  radio.setDriving(true, false);
  expect(sent.at(-1)).toEqual({ a: 'off', cut: 1 });
  void radio.startTalking();
  expect([radio.talk, denied]).toEqual(['idle', ['down']]);

  radio.setDriving(false, true);
  void radio.startTalking();
  await vi.advanceTimersByTimeAsync(1600);
  radio.receive({ a: 'deny', why: 'terms', text: 'Aceite.' });
  // Three packets: on, off with the cut, and on again. The relay's refusal ends the turn without
  // another off.
  expect([radio.talk, denied, sent.length]).toEqual(['idle', ['down', 'terms'], 3]);
});

test('a microphone that is allowed only after the match does not stay open', async () => {
  void radio.startTalking();
  radio.setLink(null);
  await vi.advanceTimersByTimeAsync(1600);
  for (const open of mic.opens) open(STREAM);
  // Outlasts the 15 s for which an idle microphone is kept open.
  await vi.advanceTimersByTimeAsync(16_000);
  expect([mic.closed, sent]).toEqual([[STREAM], []]);
});

test('what the microphone hears arrives as it was, at any rate', () => {
  expect([0, 1, -1].map(toMuLaw)).toEqual([0xff, 0x80, 0x00]);
  const rate = 48_000;
  const tone = (at: number) => 0.5 * Math.sin(2 * Math.PI * 440 * at);
  const encoder = new RadioEncoder();
  const bytes: number[] = [];
  // At 48,000 the encoder takes every sixth sample. 2,048 is no multiple of six, so the second
  // block has to go on at its sample 4, and a lost position would show as an error in the tone.
  for (let block = 0; block < 24; block++) {
    const heard = Float32Array.from({ length: 2048 }, (_, i) => tone((block * 2048 + i) / rate));
    encoder.take(heard, rate, (chunk) => bytes.push(...(fromBase64(toBase64(chunk)) ?? [])));
  }
  encoder.finish((chunk) => bytes.push(...chunk));
  const played = fromMuLaw(Uint8Array.from(bytes), rate);
  expect(played.length).toBeCloseTo(24 * 2048, -2);
  const errors = played.map((sample, i) => Math.abs(sample - 1.4 * tone(i / rate)));
  // The last six samples have no following byte to lead to and stay level, so they are left out.
  const worst = Math.max(...errors.slice(0, -rate / 8000));
  expect(worst).toBeLessThan(0.05);
});
