/*
 * Checks that looping sounds are cut from their offline takes so that they repeat without a seam.
 * A fake offline context returns takes whose samples hold their own index, which shows where each
 * loop was cut. The live context's buffers are then matched, in order, with the contexts that
 * rendered them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { FakeContext, runningAudio } from '../../../tests/support/standIns/fakeAudio';
import { setHeli } from '../world/worldVoices';

afterEach(() => vi.unstubAllGlobals());

test("the siren and the lobby's helicopter are loops without a seam, each of one source", async () => {
  const rendered: FakeContext[] = [];
  class FakeOffline extends FakeContext {
    constructor(_channels: number, length: number) {
      super();
      const take = this.createBuffer(1, length);
      for (let n = 0; n < length; n++) take.getChannelData()[n] = n;
      this.startRendering = async () => take;
      rendered.push(this);
    }
    startRendering: () => Promise<unknown>;
  }
  vi.stubGlobal('OfflineAudioContext', FakeOffline);
  const { audio, ctx } = await runningAudio();
  setHeli(audio, 2, { level: 1, pan: 0, cutoffHz: 900, rate: 1, slap: 0 });
  await vi.runAllTimersAsync();

  // What is rendered counts its samples, so that no sound is mistaken for it.
  const loops = ctx.nodes.filter(({ buffer }) => buffer && buffer.getChannelData()[0] > 1);
  expect(loops.map(({ buffer }) => buffer?.duration)).toEqual([2.22, 2]);
  for (const [index, { nodes, sampleRate }] of rendered.entries()) {
    const samples = loops[index].buffer?.getChannelData() ?? [];
    // The last turn of the take, by when its filters have settled.
    expect(samples[0]).toBeGreaterThanOrEqual(0.1 * sampleRate);
    // Turns each source makes in one loop: a 2 s loop holds four of a 0.5 s buffer, or 26 of a 13
    // Hz oscillator. A fraction would be heard as a jump.
    const turns = nodes
      .filter(({ startsAt }) => startsAt !== null)
      .map(({ buffer, frequency }) => (samples.length / sampleRate) * (buffer ? 1 / buffer.duration : frequency.value));
    // Keeps the check below from passing on an empty list.
    expect(turns.length).toBeGreaterThan(2);
    for (const count of turns) expect(count).toBeCloseTo(Math.round(count), 6);
  }
});
