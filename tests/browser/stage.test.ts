// The menus' small stage on a real GPU context: its shaders compile, and closing it frees what it made.
import { expect, test } from 'vitest';
import { openWorkbench, showScene } from '../../scripts/browser/studio';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

test('a stage with surfaces, shadows and bloom draws, and leaves nothing when it is closed', async () => {
  const bench = await openWorkbench(studio(), { width: 160, height: 90 });
  expect(await showScene(bench, 'studio', { quality: 'medium', visits: 1 })).toMatchObject({
    // The one texture is the library's own lighting table, which goes with the context.
    left: [{ contexts: 0, geometries: 0, textures: 1 }],
  });
  expect(bench.problems).toEqual([]);
});
