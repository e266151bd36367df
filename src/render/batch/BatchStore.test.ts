/*
 * Runs `BatchStore` without a renderer and checks which geometry and which place each instance
 * ends up with. Geometries are filled with one number, the mark, so a vertex read back from the
 * shared buffers tells whose it is. `draw` calls the mesh's hook by hand, because the draw list is
 * brought up to date there. The expected sizes follow from the constants in `BatchStore` and move
 * with them.
 */
import { BufferAttribute, BufferGeometry, Color, Group, Matrix4, MeshBasicMaterial, PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { batchDrawList } from '@/render/engineInternals';
import { type BatchSetup, BatchStore } from './BatchStore';
import { BatchFamily } from './batchFamilies';
import { InstanceTable } from './InstanceTable';

const newBatch = (setup: Partial<BatchSetup> = {}) =>
  new BatchStore(new BatchFamily(new MeshBasicMaterial(), false), {
    renderOrder: 0,
    group: new Group(),
    instances: new InstanceTable(),
    ...setup,
  });

const draw = ({ mesh }: BatchStore) =>
  Reflect.apply(mesh.onBeforeRender, mesh, [{}, null, new PerspectiveCamera(), mesh.geometry, mesh.material]);

/** Every coordinate of it is `mark`. */
function shape(verts: number, indices = verts, mark = 0): BufferGeometry {
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array(verts * 3).fill(mark), 3))
    .setAttribute('unused', new BufferAttribute(new Float32Array(verts), 1))
    .setIndex(Array.from({ length: indices }, (_, i) => i % verts));
}

/** The marks of the vertices that an instance draws. */
function marksOf({ mesh }: BatchStore, id: number): number[] {
  // Indices in a batch count from the start of the whole buffer, so they can look up the marks
  // directly. A single mark in the result means that no index strayed into a neighbour's range.
  const { start = 0, count = 0 } = mesh.getGeometryRangeAt(mesh.getGeometryIdAt(id)) ?? {};
  const indices = [...(mesh.geometry.index?.array.slice(start, start + count) ?? [])];
  return [...new Set(indices.map((vertex) => mesh.geometry.attributes.position.getX(vertex)))];
}

test('a fitted batch starts at twice its first geometry and stores only what its material reads', () => {
  const batch = newBatch({ fit: true });
  batch.store(shape(300, 900));
  // Twice 300 vertices is 600, and doubling from 256 reaches 1024; twice 900 indices is 1800,
  // which takes 2048.
  expect(batch.capacity).toMatchObject({ verts: 1024, index: 2048 });
  expect(Object.keys(batch.mesh.geometry.attributes)).toEqual(['position']);
});

// A range is reused if it holds the geometry and has at most 1.5 times its vertices plus 16. For
// 56 that is 84 + 16 = 100, just enough; 55 allow only 98.5, and 101 do not fit.
test.each([
  [55, false],
  [56, true],
  [100, true],
  [101, false],
])('a freed range of 100 vertices and one of %i: reused %s', (verts, reused) => {
  const batch = newBatch();
  const old = shape(100);
  const id = batch.add(old);
  old.dispose();
  expect(batch.stored).toBe(1);
  batch.remove(id);
  batch.add(shape(verts, 99));
  expect(batch.mesh.unusedVertexCount === 4096 - 100).toBe(reused);
});

test.each([false, true])('packing and growing keep every instance on its own geometry (joined: %s)', (joined) => {
  const batch = newBatch({ fit: true, joined });
  const live = new Map<number, { mark: number; geometry: BufferGeometry }>();
  for (let mark = 1; mark <= 300; mark++) {
    const geometry = shape(30 + ((mark * 37) % 90), 60 + ((mark * 53) % 120), mark);
    live.set(batch.add(geometry), { mark, geometry });
    if (mark % 4 === 0) continue;
    const [id, leaving] = [...live][(mark * 7) % live.size];
    leaving.geometry.dispose();
    batch.remove(id);
    live.delete(id);
  }
  batch.compact();
  for (const [id, { mark }] of live) expect(marksOf(batch, id)).toEqual([mark]);
  const indices = [...live.values()].reduce((sum, { geometry }) => sum + (geometry.index?.count ?? 0), 0);
  // A reused range can be larger than its geometry, so the sum is met only once packing has
  // trimmed that slack. The mesh of a joined batch has twice the indices, hence the factor.
  expect(batch.capacity.index * (joined ? 2 : 1) - batch.mesh.unusedIndexCount).toBe(indices);
});

test('a joined batch lines up the visible instances, each with vertices of its own, and forgets them afterwards', () => {
  const batch = newBatch({ joined: true });
  const { mesh } = batch;
  /** The instances and the geometries that are drawn, vertex by vertex. */
  const drawn = () => {
    draw(batch);
    const { index, attributes } = mesh.geometry;
    const { start = 0, count = 0 } = index?.updateRanges.at(-1) ?? {};
    const vertices = [...(index?.array.slice(start, start + count) ?? [])];
    return vertices.map((vertex) => [attributes.batchInstance.getX(vertex), attributes.position.getX(vertex)].join());
  };
  const lamp = shape(1, 1, 7).setIndex(null);
  const [first, second] = [lamp, lamp, lamp, shape(2, 3, 8)].map((geometry) => batch.add(geometry));
  batch.hide(second);
  expect(drawn()).toEqual(['0,7', '2,7', '3,8', '3,8', '3,8']);

  batch.remove(first);
  batch.remove(second);
  // The lamp was never disposed of and stays stored without an instance, while the removed copy
  // goes, since `add` had already disposed of it. With the third lamp and the last shape that
  // makes 3.
  expect([batch.stored, batch.add(lamp), batch.add(lamp)]).toEqual([3, first, second]);
  // Freed rows are handed out last first, so the first instance now has row 1 and the second row
  // 0. The order is therefore not compared.
  expect(drawn().sort()).toEqual(['0,7', '1,7', '2,7', '3,8', '3,8', '3,8']);
  expect(mesh.unusedVertexCount).toBe(4096 - 5);
});

test('compaction gives back what is barely used', () => {
  const batch = newBatch();
  const big = shape(60_000, 3);
  batch.store(big);
  batch.add(shape(5000, 3));
  big.dispose();
  batch.compact();
  // 60,000 vertices took 65,536. The remaining 5000 are under an eighth of that, so it is halved;
  // an eighth of 32,768 is only 4096, and the halving ends.
  expect(batch.capacity.verts).toBe(32_768);
});

test('batches that share a table draw each instance where it stands, after any of them has come, gone or grown', () => {
  const instances = new InstanceTable();
  const batches = [newBatch({ instances }), newBatch({ instances })];
  const standing = batches.map(() => new Map<number, number>());
  const placeAt = (x: number) => {
    const batch = x % 3 === 0 ? 0 : 1;
    const id = batches[batch].add(shape(3));
    batches[batch].place(id, new Float32Array(new Matrix4().makeTranslation(x, 0, 0).elements));
    standing[batch].set(id, x);
  };
  for (let x = 1; x <= 400; x++) {
    placeAt(x);
    if (x % 4 > 0) continue;
    const [id] = standing[1].keys();
    batches[1].remove(id);
    standing[1].delete(id);
  }
  for (const batch of batches) batch.compact();
  newBatch({ instances }).dispose();

  const drawnAt = (batch: BatchStore) => {
    draw(batch);
    const rows = [...(batchDrawList(batch.mesh).image.data ?? [])].slice(0, batch.mesh.instanceCount);
    return rows.map((row) => instances.matrixAt(row)[12]);
  };
  // Both sides are sorted as text, which is enough to compare them.
  for (const [i, batch] of batches.entries()) expect(drawnAt(batch).sort()).toEqual([...standing[i].values()].sort());
});

test('an unchanged instance uploads nothing, and an idle batch is drawn only to upload new geometry', () => {
  const instances = new InstanceTable();
  const batch = newBatch({ instances });
  const id = batch.add(shape(3));
  const visibleAfterSync = () => {
    batch.sync();
    return batch.mesh.visible;
  };
  // `add` left geometry to upload, so the first sync shows the mesh though nothing was placed, and
  // clears that mark.
  expect([visibleAfterSync(), visibleAfterSync()]).toEqual([true, false]);

  const versionsAfter = (x: number, red: number) => {
    batch.place(id, new Float32Array(new Matrix4().makeTranslation(x, 0, 0).elements), new Color(red, 0, 0));
    return [instances.matrices.version, instances.colours.version];
  };
  // 0.1 has no exact single-precision value: the repeated colour is recognised only because
  // `hasColour` rounds before it compares.
  const [matrices, colours] = versionsAfter(0.1, 0.1);
  expect(versionsAfter(0.1, 0.1)).toEqual([matrices, colours]);
  expect(versionsAfter(0.2, 0.3)).toEqual([matrices + 1, colours + 1]);
});
