/*
 * Exercises the path from recorded pieces to finished meshes: sizing boxes, slicing them for the
 * bend, filing them by layer, tier and material, merging within a deadline, and sharing the result
 * between owners. Most cases draw into a builder and then read vertex counts, raw arrays or
 * materials from the meshes it returns, so no renderer is needed. Scenery levels live in module
 * state that the builder consults while recording, which is why they are reset after each test.
 * The last cases follow ownership, by listening for the dispose event of geometries that several
 * templates hold.
 */
import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  type Group,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
} from 'three';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { TemplateInstanceBuilder } from '@/road/chunk/TemplateInstanceBuilder';
import { resetAmbiente, setAmbienteLevel, withAmbiente } from '../ambiente';
import { ChunkBuilder, type ChunkBuilderOptions, TIER } from './ChunkBuilder';
import { acquireShared, freeGeometry, shareGeometry } from './sharedGeometry';
import { boxPart, FACE_TOP, FACES_NO_BOTTOM, isSizedBox, type Shape, sizedBox, unitBox } from './sizedBox';
import { sliceForBend, sliceGeometry } from './sliceGeometry';

const paint = new MeshBasicMaterial();
const ORIGIN = [0, 0, 0] as const;

const meshesOf = (group: Group): Mesh[] => group.children.filter((child) => child instanceof Mesh);

/**
 * Records and finishes in one go. Meshes come back by layer in order of first use, then by tier
 * number, then by material in order of first use, and the expectations below rely on that order.
 */
function bake(draw: (b: ChunkBuilder) => void, options: ChunkBuilderOptions = {}): Mesh[] {
  const b = new ChunkBuilder(options);
  draw(b);
  return meshesOf(b.build());
}

/**
 * Attributes come in their stored order with the index last, so two geometries compare equal only
 * if their attribute order agrees too. A missing index becomes an empty list.
 */
function arraysOf({ attributes, index }: BufferGeometry): number[][] {
  return [...Object.values(attributes), index].map((attribute) => [...(attribute?.array ?? [])]);
}

afterEach(() => {
  resetAmbiente();
  vi.restoreAllMocks();
});

describe('sized boxes', () => {
  test('keep only the faces asked for', () => {
    const counts = ({ attributes, index }: BufferGeometry) => [attributes.position.count, index?.count];
    // Each face has 4 vertices and 6 indices, so five faces give 20 and 30. A top cut into 3
    // segments has 4 rows of 2 vertices and 3 quads, hence 8 and 18.
    expect([unitBox(FACES_NO_BOTTOM), unitBox(FACE_TOP, 3), unitBox(0)].map(counts)).toEqual([
      [20, 30],
      [8, 18],
      [0, 0],
    ]);
    // A box with no height does not become a sized record, so whoever calls boxPart must be ready
    // for either kind of shape.
    expect(isSizedBox(boxPart(1, 0, 1))).toBe(false);
  });

  test('a negative texture scale is metres per repeat on every face', () => {
    const { uv } = sizedBox(2, 1, 4, { su: -1, sv: -1 }).attributes;
    // The second vertex of a face is the corner where u and v are both largest. At one metre per
    // repeat its uv is therefore the size of the face: depth by height, 4 by 1, on face 0.
    const reach = (face: number) => [uv.getX(4 * face + 1), uv.getY(4 * face + 1)];
    expect([0, 2, 4].map(reach)).toEqual([
      [4, 1],
      [2, 4],
      [2, 1],
    ]);
  });

  test('a record merges to the same vertices as the built box', () => {
    const options = { faces: FACES_NO_BOTTOM, su: -16, sv: -32, uo: 0.25 };
    // The roll keeps the builder from slicing either shape, so only the two ways of writing a box
    // are compared, and they must match exactly, not just closely.
    const merged = (shape: Shape) =>
      arraysOf(bake((b) => b.add(shape, paint, [3, 1, -7], { yaw: 0.4, roll: 0.1, scale: 1.5 }))[0].geometry);
    expect(merged(boxPart(2.2, 9, 3, options))).toEqual(merged(sizedBox(2.2, 9, 3, options)));
  });
});

describe('slicing for the bend', () => {
  // At 4 m a slice, 48 m gives 12 segments. Turned a quarter, the same box reaches only 1 m along
  // the road and stays whole. A depth of 300 m would need 75 but gets 48, and 20 m is under the
  // minimum length of 24.
  test.each([
    { depth: 48, yaw: 0, minLength: 0, segments: 12 },
    { depth: 48, yaw: Math.PI / 2, minLength: 0, segments: 1 },
    { depth: 300, yaw: 0, minLength: 0, segments: 48 },
    { depth: 20, yaw: 0, minLength: 24, segments: 1 },
  ])('a box %o', ({ depth, yaw, minLength, segments }) => {
    expect(sliceForBend(boxPart(1, 1, depth), yaw, 1, 4, minLength)).toMatchObject({ zs: segments });
  });

  test('no triangle crosses a cut, none is lost or turned over, and corners are welded', () => {
    const sliced = sliceGeometry(new PlaneGeometry(10, 48).rotateX(-Math.PI / 2), 0, 1, 12);
    const { position } = sliced.attributes;
    const index = [...(sliced.index?.array ?? [])];
    let area = 0;
    for (let i = 0; i < index.length; i += 3) {
      const [xs, zs] = [0, 2].map((axis) => index.slice(i, i + 3).map((k) => position.getComponent(k, axis)));
      expect(Math.max(...zs) - Math.min(...zs)).toBeLessThanOrEqual(4.001);
      // Signed area seen from above, positive for a triangle that faces up. A lost or flipped
      // triangle would pull the sum below 10 × 48 = 480.
      area += ((zs[1] - zs[0]) * (xs[2] - xs[0]) - (xs[1] - xs[0]) * (zs[2] - zs[0])) / 2;
    }
    expect(area).toBeCloseTo(480, 3);
    // Without welding there would be one vertex for every index.
    expect(position.count).toBeLessThan(index.length / 2);
  });
});

describe('the builder', () => {
  test('makes one mesh per material, tier and layer', () => {
    const meshes = bake(
      (b) => {
        b.atTier(TIER.near, () => b.box([1, 1, 1], paint, [0, 0, 0]));
        // Only x below zero goes left, so −0.01 and −5 share a mesh of 48 vertices while 0 joins
        // the right side. The always tier is listed before near although its box was added later.
        for (const x of [-0.01, -5, 0]) b.box([1, 1, 1], paint, [x, 0, 0]);
      },
      { autoSide: true },
    );
    expect(meshes.map(({ userData, geometry }) => [userData, geometry.attributes.position.count])).toEqual([
      [{ layer: 'b3Rr' }, 24],
      [{ layer: 'b3Rr', lod: TIER.near }, 24],
      [{ layer: 'b3Lr' }, 48],
    ]);
  });

  // The piece marked −1 lies outside any scope and so counts as road. With "less" the even
  // counters survive, and a salt of 1 moves that from trees 0 and 2 to trees 1 and 3.
  test.each([
    [{}, 'full', [-1, 0, 1, 2, 3]],
    [{ filter: 'pista' }, 'full', [-1]],
    [{ filter: 'cenario' }, 'less', [0, 2]],
    [{ filter: 'cenario', ambSalt: 1 }, 'less', [1, 3]],
    [{}, 'off', [-1]],
  ] as const)('with %o and trees at %s keeps %o', (options, level, kept) => {
    setAmbienteLevel('arvores', level);
    const meshes = bake((b) => {
      const mark = (opacity: number) => b.box([1, 1, 1], new MeshBasicMaterial({ opacity }), ORIGIN);
      mark(-1);
      // The inner scope repeats the category and must not be counted again. If it were, tree 0
      // would take counters 0 and 1, and "less" would drop every tree.
      for (const tree of [0, 1, 2, 3]) withAmbiente(b, 'arvores', () => withAmbiente(b, 'arvores', () => mark(tree)));
    }, options);
    expect(meshes.map(({ material }) => [material].flat()[0].opacity)).toEqual(kept);
  });

  test('baked in the smallest slices, deferred steps included, it gives what it gives at once', () => {
    const draw = (b: ChunkBuilder) => {
      for (let n = 0; n < 5; n++) b.pending.push(() => b.box([1, 2, 48], paint, [n, 0, 0], { yaw: n / 10 }));
    };
    const b = new ChunkBuilder();
    draw(b);
    let calls = 1;
    // A deadline of −1 has passed before any work starts, so each call does one unit: five
    // deferred recordings, then five pieces, which makes ten calls.
    while (!b.step(-1)) calls++;
    expect(calls).toBeGreaterThanOrEqual(10);
    expect(arraysOf(meshesOf(b.result)[0].geometry)).toEqual(arraysOf(bake(draw)[0].geometry));
  });

  test.each([
    [65_535, Uint16Array],
    [65_536, Uint32Array],
  ])('%i vertices are indexed without overflow', (count, type) => {
    // The last index is the highest one in use, 65534 or 65535. The second is kept out of 16-bit
    // indices, so one more vertex switches the array type.
    const cloud = new BufferGeometry().setAttribute('position', new BufferAttribute(new Float32Array(3 * count), 3));
    const [mesh] = bake((b) => b.add(cloud.setIndex([0, 1, count - 1]), paint, ORIGIN));
    expect(mesh.geometry.index?.array).toEqual(type.of(0, 1, count - 1));
  });

  test('merges indexed with unindexed pieces, and skips only the material that cannot be merged', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    // Three.js logs an error of its own when the attributes of the odd material's pieces do not
    // match.
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const odd = new MeshBasicMaterial({ name: 'odd' });
    const meshes = bake((b) => {
      for (const material of [odd, paint]) b.box([1, 1, 1], material, ORIGIN);
      b.add(new BoxGeometry().deleteAttribute('uv'), odd, ORIGIN);
      b.add(new BoxGeometry().toNonIndexed(), paint, ORIGIN);
    });
    // The indexed box brings 36 indices and the unindexed one is given 36 more, one per vertex.
    expect(meshes.map(({ geometry }) => geometry.index?.count)).toEqual([72]);
    expect(warn).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('[mundo]'), 'odd');
  });
});

describe('shared geometry', () => {
  test('equal geometries become one, which is freed when its last owner lets go', () => {
    const first = shareGeometry(sizedBox(7, 7, 7));
    const freed = vi.fn();
    first.addEventListener('dispose', freed);
    // The second request adds an owner to the same object, so it takes two calls of dispose to
    // free it. A third call does nothing.
    expect(shareGeometry(sizedBox(7, 7, 7))).toBe(first);
    expect(shareGeometry(sizedBox(7, 7, 7.5))).not.toBe(first);
    first.dispose();
    expect(freed).not.toHaveBeenCalled();
    first.dispose();
    first.dispose();
    expect(freed).toHaveBeenCalledOnce();
    expect(acquireShared(first)).toBe(false);
  });

  test('a composed template rebuilds a part that was evicted under it, and owns what it shows', () => {
    const parts = new Map<string, Group>();
    const cache = {
      get: (key: string) => parts.get(key),
      put: (key: string, part: Group) => parts.set(key, part) && part,
    };
    const composer = new TemplateInstanceBuilder(cache, [{ key: 'a' }, { key: 'bb' }], ({ key }) => {
      const b = new ChunkBuilder({ share: true });
      // The key lengths 1 and 2 give boxes of different widths, otherwise sharing would turn the
      // two parts into one geometry.
      b.box([key.length, 3, 3], paint, ORIGIN);
      return b;
    });
    while (parts.size === 0) composer.step(-1);
    // Stands in for eviction: the map still returns the first part, but its geometry has already
    // been released.
    for (const part of parts.values()) freeGeometry(part);
    const geometries = meshesOf(composer.build()).map(({ geometry }) => geometry);
    const freed = vi.fn();
    for (const geometry of geometries) geometry.addEventListener('dispose', freed);
    for (const part of parts.values()) freeGeometry(part);
    expect(freed).not.toHaveBeenCalled();
    freeGeometry(composer.result);
    expect(freed).toHaveBeenCalledTimes(2);
  });
});
