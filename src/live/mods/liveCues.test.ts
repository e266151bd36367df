import { expect, test, vi } from 'vitest';
import { busOut } from '@/sound/graph/soundGraph';
import type { SoundEngine } from '@/sound/SoundEngine';
import { runningAudio } from '../../../tests/support/standIns/fakeAudio';
import { fireworkBoom, hornFanfare, liveJingle, toyWhistle } from './liveCues';

const CUES: [play: (audio: SoundEngine, volume: number) => void, sources: number, loudest: number][] = [
  [hornFanfare, 14, 0.25],
  [liveJingle, 7, 0.2],
  [toyWhistle, 2, 0.2],
  [fireworkBoom, 1, 0.2],
];

test('the cues are heard among the effects, so the player’s volume holds for them, and leave no node behind', async () => {
  const { audio, ctx } = await runningAudio();
  vi.useFakeTimers();
  const connected = ctx.connected;
  for (const [play, count, loudest] of CUES) {
    const sources = ctx.startedBy(() => play(audio, 0.5));
    expect(sources.length).toBe(count);
    expect(sources[0].reaches(busOut(audio, 'fx'))).toBe(true);
    expect(ctx.nodes.some(({ gain, outputs }) => outputs.has(audio.graph?.buses.fx) && gain.value === loudest)).toBe(
      true,
    );
    ctx.advance(5);
    vi.advanceTimersByTime(5000);
    expect(ctx.connected).toBe(connected);
  }
  vi.useRealTimers();
});
