/*
 * Builds real chunks and single pieces without a browser and checks their triangles: that nothing
 * stands in the lanes, that neighbouring chunks meet, and that particular materials appear or stay
 * away. The stretch tests share one streamer; stretchWith finds a route with the wanted biome,
 * puts it on that streamer and returns chunk indices, which placed then turns into triangles.
 * Those indices mean something only until the next call swaps the route. The single pieces skip
 * the route and go through built, from a plain configuration with a few changes.
 */
import { Box3, type Material, type Object3D, type Triangle, Vector3 } from 'three';
import { describe, expect, test } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { buildRoadPiece } from '@/road/pieces/buildRoadPiece';
import type { PieceConfig } from '@/road/pieces/pieceContext';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { bridgeKit } from '@/road/stretches/stretchKits';
import { disposeChunk, startChunk } from '@/road/world/chunkAssembly';
import { templateInfo } from '@/road/world/chunkTemplate';
import { WorldStreamer } from '@/road/world/WorldStreamer';
import { ChunkBuilder } from '@/scenery/chunk/ChunkBuilder';
import { cityKit } from '@/scenery/city/CityKitMaterials';
import { sceneryKit } from '@/scenery/kit/SceneryKitMaterials';
import { type BiomeId, CHUNK_LENGTH, SIDES } from '@/track/routeModel';
import { loadBiomeModelsFromDisk } from '../../../tests/support/biomeModels';
import { trianglesOf } from '../../../tests/support/cars/triangles';
import { installCanvas } from '../../../tests/support/standIns/canvas';

// Has to run before the streamer below is made, as its materials may draw on a canvas.
installCanvas();
/**
 * Shared by the tests, along with its kit, so materials can be compared by identity.
 */
const world = new WorldStreamer(new RouteGenerator({ seed: 1 }), false, 1);
const { kit } = world;
const scenery = sceneryKit(kit);

/**
 * Above the paint: all of the lanes to the height of a van, and to that of a truck as far out as one drives. Higher up,
 * the crowns of street trees hang over the outer lane.
 */
const CLEARANCES = [
  { inset: 0, top: 3 },
  { inset: 0.5, top: 3.7 },
];
const STRETCHES: BiomeId[] = ['descida', 'tunel', 'ponte'];

/** Puts the streamer on a route that has the piece, and answers the chunks of the whole stretch around it. */
function stretchWith(biome: BiomeId, piece?: string): number[] {
  // Tries seeds in turn with no upper limit, so a biome or piece that no route ever contains makes
  // this hang instead of fail.
  for (let seed = 1; ; seed++) {
    const route = new RouteGenerator({ seed, biomes: true, touge: true, neve: true, velmirReal: true, b3: true });
    route.ensure(40_000);
    const found = route.segments.find((seg) => seg.biome === biome && (!piece || seg.piece === piece));
    if (!found) continue;
    world.route = route;
    // Asks at the middle of the chunk, away from the borders where one segment gives way to the
    // next.
    const inStretch = (index: number) => route.segmentAt((index + 0.5) * CHUNK_LENGTH).biome === biome;
    // Gives a whole index only because segments start on chunk borders. The two loops then extend
    // it both ways while the biome stays the same, across pieces of other kinds.
    const chunks = [found.start / CHUNK_LENGTH];
    while (inStretch(chunks[0] - 1)) chunks.unshift(chunks[0] - 1);
    while (inStretch(chunks[chunks.length - 1] + 1)) chunks.push(chunks[chunks.length - 1] + 1);
    return chunks;
  }
}

/** The triangles of a chunk's template, fitted to its place on the route. */
function placed(index: number, material?: Material): Triangle[] {
  // Seeding by index makes a chunk come out alike each time it is placed. The triangles are
  // collected before the chunk is disposed of.
  const chunk = withRandom(seededRandom(index), () => startChunk(world, index));
  const triangles = trianglesOf(chunk.group, material);
  disposeChunk(chunk);
  return triangles;
}

const cornersOf = (triangles: Triangle[]) => triangles.flatMap(({ a, b, c }) => [a, b, c]);

/** What stands in the lanes of these chunks, other than the avenue's island. */
function obstacles(chunks: number[]): string[] {
  return chunks.flatMap((index) => {
    const d = index * CHUNK_LENGTH;
    // One metre in, so that the lookup falls inside the chunk's own segment and not on its border.
    const { piece, roles, start } = world.route.segmentAt(d + 1);
    if (roles?.[(d - start) / CHUNK_LENGTH] === 'ilha') return [];
    // The order of SIDES matters: the left has to come first for the boxes to have their minimum
    // below their maximum.
    const [left, right] = SIDES.map((side) => {
      const shoulder = Math.min(...[d, d + CHUNK_LENGTH].map((at) => world.route.shoulderAt(at, side)));
      // The lanes reach 7.2 m out, less where the shoulder is under 0.5 m at either end of the
      // chunk: a shoulder of 0.2 gives 6.9, one of -2 gives 4.7.
      return side * (7.2 + (shoulder < 0.5 ? shoulder - 0.5 : 0));
    });
    // Starting at 0.15 keeps the road surface and its paint from counting as obstacles.
    const lanes = CLEARANCES.map(
      ({ inset, top }) => new Box3(new Vector3(left + inset, 0.15, -CHUNK_LENGTH), new Vector3(right - inset, top, 0)),
    );
    // Reports the first triangle found in a chunk, so a failure names one place per chunk and not
    // every hit.
    const hit = placed(index).find((triangle) => lanes.some((box) => box.intersectsTriangle(triangle)));
    return hit ? [`${piece} at ${hit.a.toArray().map((value) => value.toFixed(1))}`] : [];
  });
}

/**
 * Changes are spread last and win over the defaults. The seed feeds only the surrounding random
 * source, not the configuration, which lets a test vary one without the other.
 */
function built(changes: Partial<PieceConfig>, seed = 1): Object3D {
  const b = new ChunkBuilder({ zStep: Number.POSITIVE_INFINITY });
  const plain = { piece: '', role: '', sign: 1, sh0: [1, 1], sh1: [1, 1], warn: [0, 0], variant: 0 } as const;
  const config: PieceConfig = {
    biome: 'serra',
    ...plain,
    even: true,
    low: false,
    tunnel: false,
    first: false,
    ...changes,
  };
  withRandom(seededRandom(seed), () => buildRoadPiece(b, kit, config));
  return b.build();
}

const has = (piece: Object3D, material: Material) => trianglesOf(piece, material).length > 0;

describe('a whole stretch', () => {
  test.each<[BiomeId, string?]>([
    ['velmir'],
    ['marginal'],
    ['orla'],
    ['monumental'],
    ['serra', 'tunel'],
    ['serra', 'tg-vista'],
    ['neve'],
    ...STRETCHES.map((biome): [BiomeId] => [biome]),
  ])('%s (%#) leaves the lanes free', (biome, piece) => {
    expect(obstacles(stretchWith(biome, piece))).toEqual([]);
  });

  test.each<[BiomeId, string, Material]>([
    ['velmir', 'both carriageways', kit.asphalt],
    ['marginal', 'river', kit.sea],
    ['orla', 'beach', kit.sand],
    ['descida', 'both roads', kit.asphalt],
    ['tunel', 'road', kit.asphalt],
  ])('%s: no step or gap between chunks in its %s', (biome, _name, material) => {
    // In the tunnel, asphalt 11 m or more from the centre is left out of the comparison.
    const nearRoad = biome === 'tunel' ? 11 : Number.POSITIVE_INFINITY;
    const seam = (index: number, z: number) => {
      const corners = cornersOf(placed(index, material)).filter(
        (at) => Math.abs(at.z - z) < 1e-3 && Math.abs(at.x) < nearRoad,
      );
      // Rounds to centimetres, and drops duplicates and order, because triangles share corners and
      // may be listed differently. Taking the absolute height stops a value just under zero from
      // reading "-0.00" and differing from "0.00".
      return [...new Set(corners.map(({ x, y }) => `${x.toFixed(2)} ${Math.abs(y).toFixed(2)}`))].sort();
    };
    // The first chunk has no neighbour of the same biome behind it, so comparison begins at the
    // second.
    for (const index of stretchWith(biome).slice(1)) {
      // Without this, two chunks that both lack the material at the seam would pass as equal.
      expect(seam(index, 0)).not.toEqual([]);
      expect(seam(index, 0)).toEqual(seam(index - 1, -CHUNK_LENGTH));
    }
  });

  test('the bay stays level under the climbing bridge, which begins and ends on land', () => {
    const chunks = stretchWith('ponte');
    const water = chunks.map((index) => cornersOf(placed(index, bridgeKit().agua)));
    // The first and last chunks must have no water at all, which is the land at both ends.
    expect([water[0], water.at(-1)]).toEqual([[], []]);
    expect(water.flat().length).toBeGreaterThan(0);
    chunks.forEach((index, n) => {
      for (const { y, z } of water[n].filter((corner) => corner.z === 0)) {
        // Corners are relative to their chunk's start, so the route's altitude there is added
        // back: where the road has climbed to 10, the water has to lie at -16 to come out at -6.
        expect(y + world.route.altAt(index * CHUNK_LENGTH - z)).toBeCloseTo(-6);
      }
    });
  });

  test('a descent needs few molds, and once the models have come every chunk is built anew from them', async () => {
    const descent = stretchWith('descida');
    const molds = new Set(descent.map((index) => templateInfo(world, index).plan?.cenario.key));
    expect(molds.size).toBeLessThan(descent.length / 3);
    // Keys are noted before the models load; afterwards none of them may turn up again. The lanes
    // are then checked once more, now with the models in place.
    const before = descent.map((index) => templateInfo(world, index).key);

    await loadBiomeModelsFromDisk();
    expect(descent.filter((index) => before.includes(templateInfo(world, index).key))).toEqual([]);
    expect(STRETCHES.flatMap((biome) => obstacles(stretchWith(biome)))).toEqual([]);
  });
});

describe('single pieces', () => {
  test('an avenue chunk depends on its key alone', () => {
    const skins = [...kit.street.cityFacades, cityKit().residWhite, cityKit().bands, cityKit().imperial];
    const [one, other] = [1, 2].map((seed) => built({ biome: 'velmir', piece: 'reta' }, seed));
    // Makes sure at least one skin is in use, since comparing two empty lists proves nothing.
    expect(skins.some((skin) => has(one, skin))).toBe(true);
    for (const skin of skins) expect(trianglesOf(one, skin)).toEqual(trianglesOf(other, skin));
  });

  test.each<[string, Partial<PieceConfig>, boolean]>([
    ['an odd chunk of variant 1', {}, true],
    ['an even one', { even: true }, false],
    ['the first of the avenue', { first: true }, false],
    ['one before a narrowing', { warn: [0, 2] }, false],
  ])('%s has traffic lights: %s', (_name, changes, expected) => {
    // The defaults here already meet the conditions for a crossing, so each row breaks just one of
    // them.
    const piece = built({ biome: 'velmir', piece: 'reta', variant: 1, even: false, ...changes });
    // The green material stands in for the whole traffic light.
    expect(has(piece, cityKit().green)).toBe(expected);
  });

  test.each<[string, Partial<PieceConfig>, Material, boolean]>([
    ['half cover has thin snow', { snow: [0.45, 0.45] }, scenery.snowThin, true],
    ['deep cover has no patches', { snow: [0.8, 0.8] }, scenery.snowPatch, false],
    ['a wall of 0.8 m is not drawn', { wall: [0.8, 0.8, 0, 0] }, scenery.snowWall, false],
    ['one that reaches 0.9 m is', { wall: [0, 0, 0, 0.9] }, scenery.snowWall, true],
    ['a wall of 1 m has no stakes', { wall: [1, 1, 1, 1] }, scenery.snowStake, false],
  ])('snow: %s', (_name, changes, material, expected) => {
    // The pairs sit close to the limits: 0.8 against 0.9 for drawing a wall, with the second wall
    // reaching 0.9 at a single corner.
    expect(has(built({ biome: 'neve', ...changes }), material)).toBe(expected);
  });

  test('a viewpoint has lights below it, and neither pines nor level ground before them', () => {
    const vista = built({ piece: 'tg-vista', role: 'vista', sign: -1, sh0: [-2, -2], sh1: [-2, -2] });
    // With a sign of -1 the view opens on the right, so only corners beyond x = 1 count; pines on
    // the other side are allowed.
    const onViewSide = (material: Material) => cornersOf(trianglesOf(vista, material)).filter(({ x }) => x > 1);
    expect(onViewSide(scenery.farCity).length).toBeGreaterThan(0);
    expect([...onViewSide(scenery.pineNear), ...onViewSide(kit.ground)]).toEqual([]);
  });
});
