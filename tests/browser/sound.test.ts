import { expect, test } from 'vitest';
import { openWorkbench, showScene } from '../../scripts/browser/studio';
import type { SoundReport } from '../../workbench/sound/measures';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

test('the real audio graph follows the revs, shifts without a click and never clips', async () => {
  const bench = await openWorkbench(studio(), { width: 60, height: 60, gpu: false });
  const render = (take: string) => showScene<SoundReport>(bench, 'sound', { take, wav: 0 });

  const shifts = await render('bareShifts');
  expect(shifts.onPitch).toBeGreaterThan(0.8);
  expect(shifts.kink).toBeLessThan(2);
  // Only the processor on the audio thread fires at the kit's own rate.
  expect((await render('v8Kit')).onPitch).toBeGreaterThan(0.6);
  const loudest = await render('loudest');
  expect(loudest.peak).toBeGreaterThan(0.8);
  expect(loudest.peak).toBeLessThan(1);
  expect(bench.problems).toEqual([]);
});

test('the worker computes the same samples as the main thread', async () => {
  const bench = await openWorkbench(studio(), { width: 60, height: 60, gpu: false });
  expect(await showScene(bench, 'soundWorkers')).toEqual({ ecu: true, chat: true, rel: true, shift: true });
  expect(bench.problems).toEqual([]);
});
