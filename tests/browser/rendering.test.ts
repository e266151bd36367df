// What only a GPU can show: the shader patches, batching, the post chain and the warm-up, each against its reference.
import { expect, test } from 'vitest';
import { openWorkbench, showScene } from '../../scripts/browser/studio';
import type { checkBatching } from '../../workbench/render/batchingCheck';
import type { checkBend } from '../../workbench/render/bendCheck';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

async function measure<Result>(check: string, params: Record<string, string> = {}): Promise<Result> {
  const bench = await openWorkbench(studio(), { width: 160, height: 96 });
  const result = await showScene(bench, 'renderCheck', { check, ...params });
  expect(bench.problems).toEqual([]);
  return result as Result;
}

// With the shading test compiled in at its neutral letter, so that its patches are proved valid too.
test('the bend agrees with its CPU twin, and fog factor and showroom slots with the real thing', async () => {
  const { twinGapM, forkShifts, sprite, fog, showroom } = await measure<ReturnType<typeof checkBend>>('bend', {
    confete: 'a',
  });
  expect(twinGapM).toBeLessThan(0.01);
  expect(forkShifts).toEqual({ otherHalf: -18, player: 0, follower: 0 });
  for (const picture of [sprite, fog, showroom]) {
    expect(picture.lit).toBeGreaterThan(100);
    expect(picture.different).toBe(0);
  }
  expect(showroom).toMatchObject({ litWhenOff: 0, compiled: 0 });
});

test.each([
  ['many ranges', '1'],
  ['one range', '0'],
])(
  'where a call draws %s, batches draw the pixels of plain drawing while things come, move, change and go',
  async (_, multidraw) => {
    const seen = await measure<Awaited<ReturnType<typeof checkBatching>>>('batching', { multidraw });
    expect(seen.leastLit).toBeGreaterThan(300);
    // A kilometre from its anchor an instance rounds differently, which now and then tips the pixels along an edge.
    expect(seen.worstFrame).toBeLessThan(16);
    expect(seen.different / seen.frames).toBeLessThan(0.5);
    expect(seen.batchedCalls).toBeLessThan(seen.plainCalls / 2);
    expect(seen.fastUploads).toBeGreaterThan(0);
    expect(seen.audit.quick).toBeGreaterThan(1000);
    expect(seen.audit.why).toEqual({});
  },
);

test('with a driver that compiles in the background, nothing stalls and the frame compiles nothing', async () => {
  const waited = { finishedEarly: false, touchedEarly: 0, linkedLate: 0 };
  expect(await measure('warmup')).toEqual({
    parallel: true,
    waits: [waited, waited, waited],
    stalls: 0,
    linkedInFrame: 0,
    untouched: false,
    knowsProgram: true,
    discards: 1,
  });
});

test('the composite repairs broken pixels, and a lower resolution in a corner of the target looks the same', async () => {
  expect(await measure('post')).toEqual({
    oneChannel: 0,
    allChannels: 0,
    validSpeck: 1,
    keptWidth: 160,
    cornerDiffers: 0,
  });
});
