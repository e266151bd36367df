/*
 * Steps one glitching name through two simulated seconds and checks how often a new lettering
 * comes and that none repeats.
 */
import { expect, test } from 'vitest';
import { GlitchName } from './GlitchName';

test('the letters jump, and the plate is lettered at most every 0.12 s', () => {
  const glitch = new GlitchName('Tempestade Boa');
  const names = Array.from({ length: 120 }, () => glitch.step(1 / 60)).filter((name) => name !== null);
  expect(names.length).toBeGreaterThan(5);
  // 2 / 0.12 is 16.67, so at most 16 names pass.
  expect(names.length).toBeLessThanOrEqual(2 / 0.12);
  expect(new Set(names).size).toBe(names.length);
  for (const name of names) expect(name).toHaveLength(12);
  expect(names.at(-1)).not.toBe('Tempestade B');
});
