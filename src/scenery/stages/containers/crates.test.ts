// @vitest-environment happy-dom
import { readFileSync } from 'node:fs';
import { Box3, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import type { ContainerTier } from '@/economy/containers/containerRecords';
import { loadModel } from '@/render/stage/modelFiles';
import { CRATES, movingParts, withoutInside } from './crates';

/**
 * Copied into an array of its own, because a Node buffer may be a view into a larger one, and
 * `FILE.buffer` must hold nothing but the model. The path counts from the working directory.
 */
const FILE = new Uint8Array(readFileSync('src/scenery/stages/containers.glb'));
// Stands in for the network, so the model comes from disk.
vi.stubGlobal('fetch', async () => ({ ok: true, arrayBuffer: async () => FILE.buffer }));

test.each<[ContainerTier, latches: number, lids: number]>([
  ['mochila', 2, 1],
  ['caixote', 2, 1],
  ['container', 4, 2],
  ['cheio', 4, 2],
])('%s has the parts that the opening moves, and they give its mouth free', async (tier, latchCount, lidCount) => {
  const crate = (await loadModel('containers.glb')).getObjectByName(tier);
  if (!crate) throw new Error(`There is no ${tier}`);
  const body = new Box3().setFromObject(crate);
  const { latches, lids } = movingParts(crate, tier);
  expect([latches.length, lids.length]).toEqual([latchCount, lidCount]);
  // Exactly one direct child, what lies inside, may be missing from the closed copy.
  expect(withoutInside(crate).children.length).toBe(crate.children.length - 1);

  const middleOf = (part: (typeof lids)[number]) => new Box3().setFromObject(part.node).getCenter(new Vector3());
  // Has to be measured before the turns below, as must `body`, since the checks compare the open
  // parts with the closed crate.
  const before = lids.map(middleOf);
  for (const { node, axis, turn } of [...lids, ...latches]) node.rotation[axis] = turn;
  // Measuring a part does not refresh its parents, so the whole crate is updated first.
  crate.updateMatrixWorld(true);
  for (const [n, lid] of lids.entries()) {
    const after = middleOf(lid);
    // A lid goes up and back, a door out of the end and aside.
    if (CRATES[tier].doorX === null) expect([after.y > before[n].y, after.z < before[n].z - 0.1]).toEqual([true, true]);
    else expect([after.x > body.max.x, Math.abs(after.z) > Math.abs(before[n].z)]).toEqual([true, true]);
  }
});
