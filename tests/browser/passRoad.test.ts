// The season pass lays a 3D road under its page: what stands there must stand behind the page's own cells.
import { expect, test } from 'vitest';
import { openWorkbench, showScene } from '../../scripts/browser/studio';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

test.each([
  ['lying', { width: 844, height: 390 }],
  ['upright', { width: 390, height: 844 }],
])('every sign stands behind its cell, %s and scrolled', async (_, size) => {
  const bench = await openWorkbench(studio(), { ...size, gpu: false });
  for (const scroll of [0, 1300]) {
    expect(await showScene(bench, 'passRoad', { scroll, wait: 100 })).toMatchObject({
      off: [],
      signs: expect.any(Number),
    });
  }
  expect(bench.problems).toEqual([]);
});
