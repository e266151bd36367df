/*
 * Checks the endless road's chunk streamer from template keys up to a whole drive at top speed.
 * Most cases build a fresh world on a seeded route, often flattened to one uniform zone, drive it
 * by calling `updateWorld` with a distance and a time step, and then read which chunks, templates
 * and materials are left. Asphalt textures, canvas and clock are replaced for the whole run, so
 * work budgets cut at repeatable points. Chunks are 48 m long, which ties the distances to the
 * indices expected here: 480 m is where chunk 10 begins.
 */
import { Box3, type BufferGeometry, Mesh, PerspectiveCamera } from 'three';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { lastHeavy } from '@/base/perfLog';
import { ForkPlanner } from '@/road/forks/ForkPlanner';
import { HIGHWAY_THEMES } from '@/road/route/highwayThemes';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import type { RouteSegment } from '@/track/routeModel';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { buildChunk } from './chunkAssembly';
import { cullBehind } from './chunkCulling';
import { templateInfo, zStepAt } from './chunkTemplate';
import { setTheme, setWet } from './roadLook';
import { warmStart } from './templateWarmUp';
import {
  prebuildWorld,
  resetWorld,
  setWorldLow,
  setWorldMicro,
  setWorldView,
  updateWorld,
  WorldStreamer,
  worldStats,
} from './WorldStreamer';

// Painting the asphalt would take longer than all these tests together.
vi.mock('@/render/textures/roadTextures', async () => {
  // Vitest hoists the mock above the imports, so the factory has to fetch `Texture` for itself.
  const { Texture } = await import('three');
  return { roadTextures: () => ({ map: new Texture() }) };
});
installCanvas();

/**
 * With this deadline a single `prebuildWorld` call runs to the end, where a finite one has to be
 * repeated until it answers true.
 */
const NO_DEADLINE = Number.POSITIVE_INFINITY;
const newWorld = (route = new RouteGenerator({ seed: 1 })) => new WorldStreamer(route, false, 1);
/**
 * The map's keys come in the order the chunks were added. The comparator is needed because a plain
 * sort compares as text and would put 10 before 9.
 */
const indices = (world: WorldStreamer) => [...world.chunks.keys()].sort((a, b) => a - b);
/**
 * Both ends are included: `span(-9, 8)` has 18 numbers.
 */
const span = (lo: number, hi: number) => Array.from({ length: hi - lo + 1 }, (_, n) => lo + n);

/** A route that is one straight, flat zone. */
function uniformRoute(zone: Partial<RouteSegment>): RouteGenerator {
  const route = new RouteGenerator({ seed: 1 });
  // The copied first segment is stretched to the end of what the route has generated so far.
  // `zone` is spread last, so a test can override any of these defaults.
  const only = { ...route.segments[0], end: route.cursor, curve: 0, hill: 0, shoulder: 1.4, ...zone };
  // Replaces the contents and keeps the array itself, so whoever already holds `route.segments`
  // sees the single zone too.
  route.segments.splice(0, route.segments.length, only);
  route.overpasses.length = 0;
  return route;
}

// A clock that advances with every look at it: budgets then cut the work in the same places on every machine.
const realNow = performance.now;
beforeEach(() => {
  // Each reading adds 0.01 ms, so a budget of 1 ms lasts for about a hundred looks at the clock.
  // It starts again at zero for each test.
  let clock = 0;
  performance.now = () => ++clock / 100;
});
afterEach(() => {
  performance.now = realNow;
});

describe('template keys', () => {
  test.each([
    [0, Number.POSITIVE_INFINITY],
    [1 / 1000, 16],
    [1 / 400, 8],
    [1 / 150, 4],
  ])('a curvature of %f is sliced every %f m', (curve, step) => {
    // The curve is the same all along this route, so 480 m stands for any place on it. An infinite
    // step means that a straight is not sliced at all.
    expect(zStepAt(uniformRoute({ curve }), 480)).toBe(step);
  });

  test('a hundred chunks of one zone need six templates, and the city only four molds at any width', () => {
    const infos = (zone: Partial<RouteSegment>) => {
      const route = uniformRoute(zone);
      // Past the lamps of the start.
      return span(20, 119).map((index) => templateInfo({ route, lowScenery: true }, index));
    };
    const keys = new Set(infos({}).map(({ key }) => key));
    expect(keys.size).toBe(6);
    expect(keys).toContain('open|1.4|0|1||zInfinity');
    const city = [1, 2].flatMap((shoulder) => infos({ type: 'city', shoulder }));
    // Two hundred chunks of two shoulder widths go into this set. Four keys in total mean that the
    // width is no part of the scenery's key, and that placing the scenery must make up for it.
    expect(new Set(city.map(({ plan }) => plan?.cenario.key)).size).toBe(4);
  });

  test('biome chunks share one road whatever their variant, except on the avenue', () => {
    const roadKeys = (biome: RouteSegment['biome']) => {
      const route = uniformRoute({ type: 'biome', biome, prof: Array(60).fill(1), warn: Array(60).fill(0) });
      return new Set(span(6, 28).map((index) => templateInfo({ route, lowScenery: false }, index).plan?.pista.key));
    };
    expect([...roadKeys('orla')]).toEqual(['b|orla|||1|1,1|1,1|0,0|-|-|zInfinity|P']);
    expect(roadKeys('velmir').size).toBeGreaterThan(3);
  });

  test('scenery recorded beside the standard shoulder is moved out to the real one', () => {
    const nearestFront = (shoulder: number) => {
      const world = newWorld(uniformRoute({ type: 'city', shoulder }));
      const fronts = new Box3();
      buildChunk(world, 9).group.traverse((node) => {
        const isFacade = node instanceof Mesh && world.kit.street.cityFacades.includes(node.material);
        // Only one layer is measured, as facades of another could lie nearer and hide a wrong
        // shift. The box's smallest x is then the front closest to the road.
        if (isFacade && node.userData.layer === 'b3Rr') fronts.expandByObject(node);
      });
      return fronts.min.x;
    };
    // Two metres more shoulder, from 1 to 3, must move the front by the same two metres, from 13.7
    // to 15.7.
    expect([1, 3].map(nearestFront)).toEqual([expect.closeTo(13.7), expect.closeTo(15.7)]);
  });
});

describe('the streamer', () => {
  test('keeps the window of its view, each chunk end to end with the next', () => {
    const world = newWorld();
    updateWorld(world, 0, 0);
    expect(indices(world)).toEqual(span(-9, 8));
    setWorldView(world, 'far');
    setWorldMicro(world, true);
    updateWorld(world, 100, 0);
    expect(indices(world)).toEqual(span(-2, 6));
    expect(world.group.children).toHaveLength(9);
    // Forward is negative z, and a chunk's origin is where it begins: at 100 m, chunk 2 sits at 4
    // and chunk 6 at -188.
    for (const [index, { group }] of world.chunks) expect(group.position.z).toBe(100 - 48 * index);
    setWorldMicro(world, false);
    // The view was chosen before micro was switched on, and its distances must come back without
    // being set again.
    expect([world.ahead, world.lodFar, world.lodMid]).toEqual([540, 190, 400]);
  });

  test('a chunk turns near at 150 m and stays so until 156 m', () => {
    const world = newWorld(uniformRoute({}));
    const shown = [150, 149, 155, 156].map((gap) => {
      // Going back to 200 m before the chunk first makes it far again, so that no gap inherits the
      // state of the one before.
      updateWorld(world, 480 - 200, 0);
      // Gaps above 150 are reached from the near side, which is what shows the hysteresis: 155 is
      // still near, 156 no longer. The gap of 150 is reached from afar and is not near yet.
      if (gap > 150) updateWorld(world, 480 - 149, 0);
      updateWorld(world, 480 - gap, 0);
      const tiers = world.chunks.get(10)?.copy.tiers ?? [];
      return [TIER.near, TIER.between].map((tier) => tiers[tier][0].visible).join();
    });
    expect(shown).toEqual(['false,true', 'true,false', 'true,false', 'false,true']);
  });

  test('at top speed nothing is built late, no freed geometry is shown and the caches stay bounded', () => {
    const world = newWorld(new RouteGenerator({ seed: 3, biomes: true }));
    const freed = new Set<BufferGeometry>();
    const watched = new WeakSet<BufferGeometry>();
    while (!prebuildWorld(world, 0, performance.now() + 12));
    // A marker that logged heavy work would overwrite. It is set after the prebuilding, so only
    // work during the drive counts.
    lastHeavy.at = -1;
    for (let d = 0; d < 12_000; d += 2) {
      world.route.ensure(d);
      // Two metres in 1/45 s is 90 m/s. The route has to be extended first, since the chunks ahead
      // are built from it.
      updateWorld(world, d, 1 / 45);
      if (d % 48 !== 0) continue;
      world.group.traverse((node) => {
        if (!(node instanceof Mesh)) return;
        const { geometry } = node;
        if (freed.has(geometry)) throw new Error(`Freed geometry on screen at ${d} m`);
        // `watched` keeps this to one listener per geometry, as the same one is met again at many
        // checks and each arrow function would count as a new listener.
        if (!watched.has(geometry)) geometry.addEventListener('dispose', () => freed.add(geometry));
        watched.add(geometry);
      });
    }
    expect(lastHeavy.at).toBe(-1);
    const { templates, moldes, evicted } = worldStats(world);
    // Without real evictions, the two limits below and the check for freed geometry would prove
    // little.
    expect(evicted).toBeGreaterThan(50);
    expect(templates).toBeLessThanOrEqual(96);
    expect(moldes).toBeLessThanOrEqual(128);
  });

  test('across a fork’s median lies nothing but ground and its walls: the bend would smear anything else', () => {
    const world = newWorld(new RouteGenerator({ seed: 3 }));
    world.route.ensure(60_000);
    world.forks = new ForkPlanner(world.route, { straight: false, pct: 100, radar: true });
    world.forks.update();
    const { ground, concrete, concreteLight } = world.kit;
    const inBand = new Set<unknown>();
    for (const kind of ['tunel', 'mata']) {
      // Takes the first fork of the kind and throws if the seed yields none, so the test cannot
      // pass on an empty list.
      const [{ c0, n }] = world.forks.list.filter((fork) => fork.kind === kind);
      for (let index = c0; index < c0 + n; index++) {
        for (const { geometry, material } of buildChunk(world, index).template.group.children as Mesh[]) {
          const { position } = geometry.attributes;
          for (let i = 0; i < position.count; i++) if (Math.abs(position.getX(i)) < 0.119) inBand.add(material);
        }
      }
    }
    // Equality works both ways: no other material may have a vertex in the band, and these three
    // must each turn up there.
    expect(inBand).toEqual(new Set([ground, concrete, concreteLight]));
  });

  test('a race’s radar and its two warnings stand in their own chunks', () => {
    const world = newWorld(uniformRoute({ type: 'open' }));
    const counts = () => span(10, 24).map((index) => buildChunk(world, index).group.children.length);
    const bare = counts();
    world.radars = [1000];
    // 1000 m falls in chunk 20, which covers 960 to 1008. The warnings come earlier, in 14 and 18.
    // `n` counts from the span's start, hence the 10 added to it.
    expect(counts().flatMap((count, n) => (count > bare[n] ? [10 + n] : []))).toEqual([14, 18, 20]);
  });

  test('a sign for which the device has no canvas left is missing, and the road goes on', () => {
    const route = uniformRoute({});
    Object.assign(route.highways[0], { name: 'Nunca Pintada', start: 960 });
    const world = newWorld(route);
    updateWorld(world, 0, 0);
    world.signs.fontWarm = null;
    // Set up only after the first window was built with a working canvas, so the failures begin
    // with the drive.
    vi.spyOn(document, 'createElement').mockReturnValue({ getContext: () => null } as unknown as HTMLElement);
    const warned = vi.spyOn(console, 'warn').mockImplementation(() => {});
    for (let d = 0; d < 1000; d += 5) updateWorld(world, d, 0);
    resetWorld(world, route);
    updateWorld(world, 1000, 0);
    // `afterEach` puts back only the clock, so the broken `createElement` would otherwise reach
    // the tests that follow.
    vi.restoreAllMocks();
    // Painted ahead, then for its chunk, and again when that had to be built at once.
    expect(warned.mock.calls.map(([what]) => what)).toEqual([
      '[mundo] placa',
      ...Array(2).fill('[mundo] enfeite do bloco'),
    ]);
    expect(indices(world)).toEqual(span(12, 29));
  });

  test('a warmed start bakes nothing more, and a reset gives back every use of a template', () => {
    const world = newWorld();
    const next = new RouteGenerator({ seed: 8 });
    // Warms the templates of a route that the world does not use yet, in slices of 1 ms on the
    // counting clock.
    while (!warmStart(world, next, performance.now() + 1));
    const warmed = worldStats(world).templates;
    resetWorld(world, next);
    expect(prebuildWorld(world, 0, NO_DEADLINE)).toBe(true);
    // An unchanged template count shows that prebuilding found everything it needed. The 18 ready
    // chunks are as many as the window at the start holds.
    expect(worldStats(world)).toMatchObject({ templates: warmed, ready: 18 });
    updateWorld(world, 0, 0);
    resetWorld(world, new RouteGenerator({ seed: 9 }));
    expect([world.group.children, world.readyGroups]).toEqual([[], []]);
    // Filtering instead of counting lets a failure show which templates are still held.
    expect([...world.store.templates.values()].filter(({ uses }) => uses !== 0)).toEqual([]);
  });

  test('turning scenery down keeps the placed chunks whole until the next reset', () => {
    const world = newWorld(uniformRoute({ shoulder: 1.75 }));
    updateWorld(world, 480, 0);
    const freed = vi.fn();
    world.chunks.get(10)?.group.traverse((node) => {
      if (node instanceof Mesh) node.geometry.addEventListener('dispose', freed);
    });
    setWorldLow(world, true);
    updateWorld(world, 530, 0);
    expect(world.chunks.has(10)).toBe(true);
    expect(freed).not.toHaveBeenCalled();
    resetWorld(world, world.route);
    expect(freed).toHaveBeenCalled();
    expect(worldStats(world).retired).toBe(0);
  });

  test('changing the scenery again and again in a pause keeps only what the placed chunks show', () => {
    const world = newWorld(new RouteGenerator({ seed: 9 }));
    updateWorld(world, 480, 0);
    for (const low of [true, false, true, false]) {
      setWorldLow(world, low);
      prebuildWorld(world, 960, NO_DEADLINE);
    }
    // Chunks can share a template, so the set counts each once. Whatever was prebuilt between the
    // switches and never placed must not be kept.
    const shown = new Set([...world.chunks.values()].map(({ template }) => template));
    expect(worldStats(world).retired).toBe(shown.size);
  });

  test('hides the chunks behind a camera that looks ahead, and none behind one that looks back', () => {
    const world = newWorld(uniformRoute({}));
    const hidden = (lookAtZ: number) => {
      const camera = new PerspectiveCamera(70, 2, 0.1, 900);
      camera.position.set(0, 4, 8);
      camera.lookAt(0, 0, lookAtZ);
      updateWorld(world, 1440, 0);
      cullBehind(world, camera);
      return indices(world).filter((index) => !world.chunks.get(index)?.group.visible);
    };
    // At 1440 m, chunk 30 begins at z 0. Chunk 29 reaches from there back to z 48 and contains the
    // camera at z 8, so it stays visible, and hiding starts with 28.
    expect(hidden(-30)).toEqual(span(21, 28));
    expect(hidden(60)).toEqual([]);
  });

  test('lays out a sample of every material in the menu, and takes them in once the batcher has them', () => {
    const world = newWorld(uniformRoute({}));
    let placed = false;
    world.hooks = { inMenu: () => true, warmPlaced: () => placed };
    for (let frame = 0; frame < 3; frame++) updateWorld(world, 0, 0);
    expect(world.warm.samples?.getObjectByProperty('material', world.kit.tunnelWall)).toBeDefined();
    // The hook reads this variable at each call, so the change takes effect with the next frame.
    placed = true;
    for (let frame = 0; frame < 3; frame++) updateWorld(world, 0, 0);
    expect(world.group.getObjectByName('biomeWarm')).toBeUndefined();
  });
});

test('the road blends to a new theme in three seconds, and keeps its lift on a dark stretch when wet', () => {
  const world = newWorld(uniformRoute({}));
  const { lampHead, asphalt } = world.kit;
  // Kept as a number, because the blend changes the colour object in place.
  const lit = asphalt.color.r;
  setTheme(world, HIGHWAY_THEMES[0], true);
  setTheme(world, HIGHWAY_THEMES[1]);
  // Half of the three seconds in one step, which catches the lamps between the two themes.
  updateWorld(world, 0, 1.5);
  expect(lampHead.color.b).toBeCloseTo(2.3);
  expect(asphalt.color.r / lit).toBeCloseTo(2.2);
  expect(world.look.clara.dist).toBe(105);
  setWet(world, 1);
  expect(asphalt.roughness).toBeCloseTo(0.48);
  // Dividing the lift of 2.2 out again leaves the wet colour alone, so both effects must multiply.
  // The clone keeps the division off the material itself.
  expect(
    asphalt.color
      .clone()
      .multiplyScalar(1 / 2.2)
      .getHex(),
  ).toBe(0x7c808c);
});
