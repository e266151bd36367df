/*
 * Checks the geometry helpers on small three.js shapes whose vertex and index counts can be worked
 * out by hand. The sliced generators are driven to their end in one go, so results can be compared
 * directly. Ownership is observed through dispose events, and reuse through object identity. The
 * merge cache and the loaded simplifier are module state that outlives a single test, so a case
 * that needs the simplifier absent has to run before anything loads it.
 */
import {
  BoxGeometry,
  BufferGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  Raycaster,
  SphereGeometry,
  Vector3,
} from 'three';
import { describe, expect, test, vi } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { compactGeometry } from './compactGeometry';
import { mergeGroupByMaterial, mergeGroupByMaterialNow, type SourceMap } from './mergeGroup';
import { loadSimplifier, simplifierFailed, simplifyGeometry } from './meshSimplifier';
import { cabinTaper, monotoneResample, NOSE, type ProfilePoint, SideProfile, TAIL } from './SideProfile';
import { addPlate } from './shapes/plateAndReflection';
import { addSharedRef, dropShared, makeShared } from './sharing/sharedGeometry';

/**
 * Merging buckets by material and render order, so meshes that share this one land in a single
 * bucket. It has no map, so merged geometry carries no uv.
 */
const paint = new MeshBasicMaterial();

function compacted(geometry: BufferGeometry, dropDegenerate = false): BufferGeometry {
  // A refusal comes back as null and fails the test here, so callers can rely on a geometry.
  return runSync(compactGeometry(geometry, dropDegenerate)) ?? expect.unreachable();
}

function watchFree(geometry: BufferGeometry) {
  const freed = vi.fn();
  geometry.addEventListener('dispose', freed);
  return freed;
}

test('a shared geometry lives until its owner and its last user have both let go', () => {
  // Three holds in all: the owner's and two users'. The order of release must not matter, so the
  // owner lets go between the two users.
  const geometry = addSharedRef(addSharedRef(makeShared(new BoxGeometry())));
  const freed = watchFree(geometry);
  geometry.dispose();
  dropShared(geometry);
  expect(freed).not.toHaveBeenCalled();
  geometry.dispose();
  expect(freed).toHaveBeenCalledOnce();
});

test('compaction joins equal vertices, drops collapsed triangles and refuses what it cannot hold', () => {
  const soup = new PlaneGeometry().toNonIndexed();
  // Corner 3 repeats corner 1. The nudge vanishes once normals are rounded to 16 bits; compared as
  // floats, it would leave five vertices instead of four.
  soup.attributes.normal.setX(3, 1e-6);
  const quad = compacted(soup);
  expect([quad.attributes.position.count, quad.index?.count]).toEqual([4, 6]);
  expect([quad.attributes.normal.array, quad.index?.array]).toEqual([expect.any(Int16Array), expect.any(Uint16Array)]);

  // The first two points coincide and become one vertex, so the triangle's indices are 0, 0, 1 and
  // it is dropped.
  const collapsed = new BufferGeometry().setFromPoints([0, 0, 1].map((x) => new Vector3(x)));
  expect(compacted(collapsed, true).index?.count).toBe(0);
  // A box carries material groups, which compact geometry cannot hold.
  expect(runSync(compactGeometry(new BoxGeometry()))).toBeNull();
});

describe('merging', () => {
  test('bakes transforms, keeps mirrored faces outward and leaves hidden meshes alone', () => {
    const mirrored = new Mesh(new PlaneGeometry(), paint).translateX(5);
    mirrored.scale.x = -1;
    const hidden = Object.assign(new Mesh(new BoxGeometry(), paint), { visible: false });
    const group = new Group().add(new Group().add(mirrored), new Mesh(new BoxGeometry(), paint), hidden);
    const merged = mergeGroupByMaterialNow(group).get(paint) ?? expect.unreachable();
    expect(group.children).toEqual([hidden, merged]);
    // The default material is hit from the front only, so a face left turned over would give no
    // hit. The ray passes off-centre because the middle lies on the edge shared by both triangles,
    // where it could count twice.
    expect(new Raycaster(new Vector3(5.1, 0.2, 3), new Vector3(0, 0, -1)).intersectObject(merged)).toHaveLength(1);
  });

  test('stays compact and tells where each untouched source went', () => {
    const panel = compacted(new PlaneGeometry());
    const group = new Group().add(new Mesh(new BoxGeometry(), paint), new Mesh(panel, paint));
    const sources: SourceMap = new Map();
    const geo = runSync(mergeGroupByMaterial(group, null, sources)).get(paint)?.geometry;
    expect(geo?.userData.compact).toBe(true);
    // The box comes first with 24 vertices and 36 indices, so the panel starts there. The box
    // itself is absent because it was not compact beforehand.
    expect([...sources]).toEqual([[panel, { geo, v0: 24, vn: 4, i0: 36, iN: 6 }]]);
  });

  test('caches merges of shared parts, and an evicted one survives while a car draws it', () => {
    const part = makeShared(new PlaneGeometry());
    const mergeAt = (x: number) => {
      const group = new Group().add(new Mesh(addSharedRef(part), paint).translateX(x));
      return mergeGroupByMaterialNow(group).get(paint)?.geometry ?? expect.unreachable();
    };
    const first = mergeAt(0);
    const freed = watchFree(first);
    expect(mergeAt(0)).toBe(first);
    // With the entry for 0 this makes 25 keys for 24 places, so the oldest is evicted. Its two
    // meshes still hold it, hence two disposals before it is freed.
    for (let x = 1; x <= 24; x++) mergeAt(x);
    first.dispose();
    expect(freed).not.toHaveBeenCalled();
    first.dispose();
    expect(freed).toHaveBeenCalledOnce();
  });
});

test('simplification waits for the simplifier, and keeps what would gain nothing', async () => {
  const options = { maxErr: 0.001, normalW: 0.3 };
  const flat = compacted(new PlaneGeometry(1, 1, 20, 20).deleteAttribute('uv'));
  const round = compacted(new SphereGeometry(1, 16, 12));
  // Must precede the load: without a simplifier the very same object comes back.
  expect(simplifyGeometry(flat, options)).toBe(flat);
  await loadSimplifier();
  expect(simplifierFailed()).toBe(false);
  // The grid starts with 441 vertices. Its border is locked, and those 80 vertices alone explain
  // why the limit is not tighter.
  expect(simplifyGeometry(flat, options).attributes.position.count).toBeLessThan(100);
  // At 1056 indices the sphere is large enough to be tried, but the permitted error saves too
  // little to justify new buffers.
  expect(simplifyGeometry(round, options)).toBe(round);
});

test('profiles answer their height and their ends, and resample without overshoot', () => {
  // biome-ignore format: an outline reads best as one line
  const points: ProfilePoint[] = [[-2, 0], [-1.5, 1], [1, 1], [2, 0]];
  const side = new SideProfile(points, true);
  expect([side.topY(1.5), side.topY(3)]).toEqual([expect.closeTo(0.5), 0.8]);
  expect([side.edgeX(0.5, TAIL), side.edgeX(0.5, NOSE), side.edgeX(5, TAIL)]).toEqual(
    [-1.75, 1.5, -2].map((u) => expect.closeTo(u)),
  );
  // The outline has a flat top at 1, where a plain smooth curve would bulge above it.
  expect(Math.max(...monotoneResample(points, 160).map(([, v]) => v))).toBeCloseTo(1, 9);
  expect([0.42, 0.54, 1].map(cabinTaper)).toEqual([1, 0.98667, 0.88444].map((factor) => expect.closeTo(factor, 4)));
});

test('sixteen cars in a row have different plates, each the same at both ends', () => {
  const cars = Array.from({ length: 17 }, () => [2, -2].map((z) => addPlate(new Group(), 0.5, z).geometry));
  expect(cars.every(([rear, front]) => rear === front)).toBe(true);
  // Seventeen cars yield sixteen geometries, so one plate is reused; the set counts objects, not
  // equal contents.
  expect(new Set(cars.flat()).size).toBe(16);
});
