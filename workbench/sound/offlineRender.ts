// Plays a take through the game's real audio graph on an offline context, stopping its clock for every frame.
import { sleep } from '@/base/frames';
import { SoundEngine } from '@/sound/SoundEngine';
import { attachContext } from '@/sound/soundCore';

export interface TakeFrame {
  /** Seconds since the take began, and since the frame before. */
  time: number;
  dt: number;
  /** True in the one frame in which the take passes this second. */
  at(seconds: number): boolean;
}

/** Something to listen to. */
export interface SoundTake {
  seconds: number;
  /** The range that the spectrogram shows, in Hz. */
  band?: readonly [low: number, high: number];
  /**
   * Sets the sound up, and answers what to do in each frame. A number that a frame answers is drawn into the
   * picture as the pitch to be expected at that moment.
   */
  start(audio: SoundEngine): PlayFrame | Promise<PlayFrame>;
}

export type PlayFrame = (frame: TakeFrame) => unknown;

export interface Rendering {
  buffer: AudioBuffer;
  expected: { time: number; hz: number }[];
  /** What each frame's calls cost. */
  frameMs: number[];
}

/** An offline clock stops only between blocks of this many samples. */
const BLOCK_SAMPLES = 128;
const FRAMES_A_SECOND = 60;

export async function renderTake(take: SoundTake, sampleRate = 48000): Promise<Rendering> {
  const ctx = new OfflineAudioContext(2, Math.round(take.seconds * sampleRate), sampleRate);
  // To the game the stops between frames must not look like a pause.
  Object.defineProperty(ctx, 'state', { value: 'running' });
  const audio = new SoundEngine(true);
  await attachContext(audio, ctx);
  const play = await take.start(audio);

  const frameSamples = BLOCK_SAMPLES * Math.round(sampleRate / FRAMES_A_SECOND / BLOCK_SAMPLES);
  const dt = frameSamples / sampleRate;
  const expected: Rendering['expected'] = [];
  const frameMs: number[] = [];
  const runFrame = (time: number): void => {
    const startedAt = performance.now();
    const hz = play({ time, dt, at: (seconds) => time <= seconds && seconds < time + dt });
    frameMs.push(performance.now() - startedAt);
    if (typeof hz === 'number') expected.push({ time, hz });
  };

  runFrame(0);
  let stop = ctx.suspend(dt);
  const rendered = ctx.startRendering();
  for (let frame = 1; ; frame++) {
    await stop;
    runFrame(frame * dt);
    const last = (frame + 2) * frameSamples >= ctx.length;
    if (!last) stop = ctx.suspend((frame + 1) * dt);
    void ctx.resume();
    if (last) return { buffer: await rendered, expected, frameMs };
  }
}

/** For what arrives from a worker or the network before a take can start. */
export async function until(ready: () => unknown): Promise<void> {
  while (!ready()) await sleep(10);
}

/** A 16-bit WAV file. */
export function wavBytes(buffer: AudioBuffer): Uint8Array {
  const { numberOfChannels: channels, sampleRate, length } = buffer;
  const headerBytes = 44;
  const frameBytes = 2 * channels;
  const bytes = new Uint8Array(headerBytes + length * frameBytes);
  const view = new DataView(bytes.buffer);
  bytes.set(new TextEncoder().encode('RIFF\0\0\0\0WAVEfmt '));
  view.setUint32(4, bytes.length - 8, true);
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true);
  view.setUint16(22, channels, true);
  view.setUint32(24, sampleRate, true);
  view.setUint32(28, sampleRate * frameBytes, true);
  view.setUint16(32, frameBytes, true);
  view.setUint16(34, 16, true);
  bytes.set(new TextEncoder().encode('data'), 36);
  view.setUint32(40, length * frameBytes, true);
  for (let channel = 0; channel < channels; channel++) {
    buffer.getChannelData(channel).forEach((sample, n) => {
      view.setInt16(headerBytes + n * frameBytes + 2 * channel, Math.round(sample * 32767), true);
    });
  }
  return bytes;
}
