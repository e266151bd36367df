// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { runningAudio } from '../../../tests/support/standIns/fakeAudio';
import { WitherFx } from './WitherFx';

test('the thorns close in over seven seconds, crackling, and leave quickly and in silence', async () => {
  document.body.innerHTML = '<div id="vignette"></div>';
  const { audio, ctx } = await runningAudio();
  const crackles = vi.spyOn(ctx, 'createBufferSource');
  const wither = new WitherFx(audio);
  const run = (steps: number, on: boolean) => {
    // A long frame counts as a tenth of a second.
    for (let i = 0; i < steps; i++) wither.update(0.5, on);
  };
  const overlay = () => document.querySelector<HTMLElement>('#vignette + .hw-wither');

  // Without a first thorn no overlay is made, so the page stays untouched.
  run(5, false);
  expect(overlay()).toBeNull();
  // 35 steps of 0.1 s are 3.5 of the 7 seconds. Level 0.5 also eases to 0.5, so half of the layer
  // is still outside.
  run(35, true);
  expect(overlay()?.querySelector<HTMLElement>('.hw-wither-l')?.style.transform).toBe('translateX(-50.0%)');
  // One step more than the other half needs, in case the sums of tenths fall just short of 1.
  run(36, true);
  expect(wither.level).toBe(1);
  const heard = crackles.mock.calls.length;
  expect(heard).toBeGreaterThan(2);

  // 1.5 s, a little over the 1.4 s of the way out.
  run(15, false);
  expect([wither.level, overlay()?.style.display, crackles.mock.calls.length]).toEqual([0, 'none', heard]);
  run(20, true);
  wither.reset();
  expect(overlay()?.style.display).toBe('none');
});
