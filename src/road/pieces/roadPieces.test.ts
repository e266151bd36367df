/*
 * Records stretches of road, shared scenery and special structures in memory and checks the
 * triangles that come out. Helpers turn a drawing callback into a Group, and the tests then pick
 * triangles out of it by material and compare their positions with the road's dimensions. One set
 * of materials is shared by all the tests, since the material is what identifies paint, rails or
 * ground in a finished group. The last test builds nothing and compares the signs and overpasses
 * planned along a route with the route itself.
 */
import { Box3, type Group, type Material, Vector3 } from 'three';
import { describe, expect, test } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { ChunkBuilder, type TemplateHalf } from '@/scenery/chunk/ChunkBuilder';
import { sceneryKit } from '@/scenery/kit/SceneryKitMaterials';
import type { SignSpec } from '@/scenery/signs/signCache';
import { type PlainZone, SIDES, type ZoneType } from '@/track/routeModel';
import { trianglesOf } from '../../../tests/support/cars/triangles';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { addBarrier, addLampPost, type BarrierKind } from './barriers';
import { buildRoadPiece } from './buildRoadPiece';
import { cloverleaf } from './cloverleaf';
import { type PieceConfig, PieceContext } from './pieceContext';
import * as shared from './pieceScenery';
import { recordRoad } from './recordRoad';
import { planSpecials, signSink } from './roadSpecials';
import { gantry, overpass, portal, roadside, roundPost } from './specialBuilders';
import type { RoadRecord } from './zones/zoneContext';

installCanvas();
const kit = new WorldMaterials(1, true);
/**
 * Has to be the same set that PieceContext gets from `sceneryKit(k)`, or lookups by its paints
 * would find no triangles.
 */
const scenery = sceneryKit(kit);

/** Where cars drive: over the four lanes, from above the paint to above a truck. */
const LANES = new Box3(new Vector3(-7.2, 0.15, -300), new Vector3(7.2, 6, 50));
/**
 * The keys of `DRESSERS` in recordRoad. That table is partial, so a zone without an entry is
 * recorded with asphalt and paint but no dressing, and without an error.
 */
const ZONES: PlainZone[] = ['open', 'autobahn', 'interchange', 'city', 'beach', 'tunnel', 'viaduct'];

/**
 * If nothing uses the material the box stays empty, with max at -Infinity and min at +Infinity.
 * Comparisons such as `max.x > 8` are then false, which the tests for absent paint and ramps rely
 * on.
 */
function boundsOf(group: Group, material: Material): Box3 {
  return new Box3().setFromPoints(trianglesOf(group, material).flatMap(({ a, b, c }) => [a, b, c]));
}

/**
 * Tests triangles, not bounding boxes: an overpass has a box that encloses the lanes, though its
 * deck hangs above them and its piers stand beside them.
 */
const blocksLanes = (group: Group) => trianglesOf(group).some((triangle) => LANES.intersectsTriangle(triangle));
const uses = (group: Group, material: Material) => trianglesOf(group, material).length > 0;

/**
 * Random numbers drawn while recording come from the seed, so equal seeds repeat a chunk and
 * different ones show what depends on chance.
 */
function record(draw: (b: ChunkBuilder) => void, seed = 1): Group {
  const b = new ChunkBuilder({ zStep: Number.POSITIVE_INFINITY });
  withRandom(seededRandom(seed), () => draw(b));
  return b.build();
}

/**
 * A shoulder of 1 m puts the edge at 7.2 + 1 = 8.2. `changes` is spread last and so wins over the
 * defaults.
 */
function plainChunk(type: ZoneType, changes: Partial<RoadRecord> = {}, seed = 1): Group {
  const plain = { variant: 0, even: true, edgeTag: '', tp: null, clr: 0, sn: 0, first: true } as const;
  return record((b) => recordRoad({ b, k: kit }, { seg: { type, shoulder: 1 }, ...plain, ...changes }, false), seed);
}

const PIECE: PieceConfig = {
  biome: 'marginal',
  piece: 'larga',
  role: '',
  sign: 1,
  sh0: [1.4, 1.4],
  sh1: [1.4, 1.4],
  warn: [0, 0],
  variant: 0,
  even: true,
  low: false,
  tunnel: false,
  first: false,
};

/**
 * The merge is shallow: a changed shoulder or warning pair replaces both sides at once.
 */
const biomePiece = (changes: Partial<PieceConfig>) => record((b) => buildRoadPiece(b, kit, { ...PIECE, ...changes }));

describe('plain zones', () => {
  test.each(ZONES)('%s paves the whole chunk and leaves the lanes free', (type) => {
    // Six rounds pair each of the three variants with both values of `even`, each under its own
    // seed.
    for (let n = 0; n < 6; n++) {
      const chunk = plainChunk(type, { variant: n % 3, even: n < 3 }, n);
      const { min, max } = boundsOf(chunk, kit.asphalt);
      expect([min.x, max.x, min.z, max.z]).toEqual([expect.closeTo(-8.2), expect.closeTo(8.2), -48, 0]);
      expect(blocksLanes(chunk)).toBe(false);
    }
  });

  test('rails follow a taper, and tar stays inside its narrow end', () => {
    for (const variant of [0, 1, 2]) {
      const chunk = plainChunk('autobahn', { tp: [3.2, 1], variant, first: false });
      // The far edge is at 7.2 + 1 = 8.2 and the rail 0.25 outside it. A rail that ignored the
      // taper would end near 7.2 + 3.2 + 0.25 = 10.65, which the limit of 11 still lets through,
      // so it would fail the check below instead of being filtered out.
      const railEnd = trianglesOf(chunk, kit.metal).filter(({ a }) => a.z < -47 && Math.abs(a.x) < 11);
      expect(railEnd.length).toBeGreaterThan(0);
      for (const { a } of railEnd) expect(Math.abs(a.x)).toBeCloseTo(8.45, 0);
      expect(boundsOf(chunk, kit.tar).max.x).toBeLessThan(7.85);
    }
  });

  test('wear depends on its key alone, and tunnels and viaducts have none', () => {
    const wear = (type: ZoneType, seed: number) =>
      [0, 1, 2].flatMap((variant) => trianglesOf(plainChunk(type, { variant }, seed), kit.tar));
    // Without this, the equality below could hold between two empty lists.
    expect(wear('open', 1)).not.toEqual([]);
    expect(wear('open', 1)).toEqual(wear('open', 2));
    expect([...wear('tunnel', 1), ...wear('viaduct', 1)]).toEqual([]);
  });

  test('the ground falls away under a viaduct and meets its piers', () => {
    const entry = plainChunk('viaduct', { edgeTag: 'in' });
    const corners = trianglesOf(entry, kit.ground).flatMap(({ a, b, c }) => [a, b, c]);
    expect([0, -48].map((z) => corners.find((corner) => Math.abs(corner.z - z) < 0.01)?.y)).toEqual([
      expect.closeTo(-0.06),
      -18.5,
    ]);
    expect(uses(entry, kit.cityLight)).toBe(false);
    expect(boundsOf(plainChunk('viaduct'), kit.concrete).min.y).toBeCloseTo(-18.5);
  });
});

describe('biome pieces', () => {
  test.each([
    [1.5, false],
    [1.6, true],
  ])('just before a narrowing, a %f m shoulder has bars, and an arrow: %s', (width, arrow) => {
    const piece = biomePiece({ sh0: [1, width], sh1: [1, width], warn: [0, 1] });
    // This is 0.35 m outside the road's half width of 7.2. As the smallest x it also shows that
    // the left side, whose warning is 0, has no yellow paint.
    expect(boundsOf(piece, scenery.paintYellow).min.x).toBeCloseTo(7.55);
    expect(uses(piece, scenery.paintWhite)).toBe(arrow);
  });

  test.each([
    [2.49, false],
    [2.5, true],
  ])('a shoulder that narrows to %f m is hatched: %s', (width, hatched) => {
    // Edge lines reach only 7.2 + 0.05 + 0.08 = 7.33, while a hatch mark on a 2.5 m shoulder is
    // centred at 7.2 + 0.55 * 2.5 = 8.575, so line paint beyond 8 must be hatching.
    expect(boundsOf(biomePiece({ sh0: [1, 2.5], sh1: [1, width] }), kit.line).max.x > 8).toBe(hatched);
  });

  test('a mountain pass narrows past its shoulder, and the avenue exit loses its right divider', () => {
    const funnel = biomePiece({ biome: 'serra', piece: 'tg-funil', sh0: [0, 0], sh1: [-2, -2] });
    const farEnd = trianglesOf(funnel, kit.asphalt).filter(({ c }) => c.z === -48);
    // A shoulder of -2 alone would give 7.2 - 2 = 5.2; the inset of a pass takes off another 0.45.
    // At the near end the shoulder is 0, and so is the inset.
    expect(Math.max(...farEnd.map(({ c }) => c.x))).toBeCloseTo(4.75);
    const exit = (role: string) => biomePiece({ biome: 'velmir', piece: 'saidaBR', role });
    // Lanes are 3.6 m wide, so the studs of the right divider lie beyond 3 and those of the centre
    // divider do not.
    expect(['', 'gore'].map((role) => boundsOf(exit(role), kit.bright).max.x > 3)).toEqual([true, false]);
  });

  test.each<[BarrierKind, boolean]>([
    ['jersey', true],
    ['tall', true],
    ['wall', true],
    ['seawall', true],
    ['curb', true],
    ['rock', true],
    ['guard', false],
    ['meioFio', false],
    ['snowbank', false],
  ])('a %s barrier and its lamps stay out of the lanes; it begins with a ramp: %s', (kind, ramp) => {
    const lined = record((b) => {
      const piece = new PieceContext(b, kit, { ...PIECE, first: true, sh0: [3.4, 1], warn: [9, 1] });
      for (const side of SIDES) {
        addBarrier(piece, side, kind);
        addLampPost(piece, side, { z: -24, warm: true });
      }
    });
    expect(blocksLanes(lined)).toBe(false);
    // The upper stripe of a barrier's nose lies at 0.72 * 4 = 2.88 m, before the chunk starts at z
    // 0. Barriers without a ramp leave nothing yellow there.
    expect(boundsOf(lined, scenery.yellow).max.z > 2).toBe(ramp);
  });
});

describe('shared biome scenery', () => {
  const plot = { side: -1, distance: 14, z: -24, depth: 16, width: 14, height: 40 };

  // Only the scenery half of a template is moved out to a wider shoulder.
  test.each<[string, TemplateHalf, (piece: PieceContext) => void]>([
    ['ground', 'pista', (piece) => shared.addGround(piece, kit.ground)],
    ['overpass', 'pista', (piece) => shared.addPieceOverpass(piece, -24, 16)],
    ['broadleaf tree', 'cenario', (piece) => shared.addBroadleafTree(piece, 14, -9, 1.2)],
    ['palm', 'cenario', (piece) => shared.addPalmTree(piece, -14, -9)],
    ['tall pine', 'cenario', (piece) => shared.addTallPine(piece, 14, -9, 1.2)],
    ['small pine', 'cenario', (piece) => shared.addSmallPine(piece, 14, -9, 1.2)],
    ['hill', 'cenario', (piece) => shared.addHill(piece, 200, -9, 70, 120)],
    ['shop', 'cenario', (piece) => shared.addShopBuilding(piece, plot)],
    ['plain building', 'cenario', (piece) => shared.addPlainBuilding(piece, plot)],
  ])('the %s belongs to the %s half, reaches the ground and leaves the lanes free', (_name, half, draw) => {
    // Records one half of the template at a time. No seed is set, so the checks must hold whatever
    // numbers are drawn.
    const halfOf = (filter: TemplateHalf) => {
      const b = new ChunkBuilder({ filter });
      draw(new PieceContext(b, kit, PIECE));
      return b.build();
    };
    // Scenery drawn outside `withAmbiente` would turn up in the road half and fail here.
    expect(halfOf(half === 'pista' ? 'cenario' : 'pista').children).toEqual([]);
    expect(new Box3().setFromObject(halfOf(half)).min.y).toBeLessThan(0.05);
    expect(blocksLanes(halfOf(half))).toBe(false);
  });
});

describe('specials', () => {
  test('none stands in a lane, and all of a cloverleaf faces up', () => {
    const spot = { edge: 8.2, z: -12 };
    const text = { l1: 'CENTRO', l2: '', arrow: 'up' };
    const loops = SIDES.map((side) => cloverleaf(kit, spot, side));
    const others = [
      overpass(kit, spot, 0),
      portal(kit, spot, 'TÚNEL'),
      gantry(kit, spot, text),
      roadside(kit, spot, text),
      roundPost(kit, spot, 'limit', 'FIM'),
    ];
    expect([...loops, ...others].filter(blocksLanes)).toEqual([]);
    // Slivers are dropped because a triangle without area has a zero normal, which would count as
    // not facing up.
    const surface = loops.flatMap((loop) => trianglesOf(loop, kit.asphalt)).filter((face) => face.getArea() > 1e-4);
    expect(surface.filter((face) => face.getNormal(new Vector3()).y < 0.99)).toEqual([]);
  });

  test('each sign of a highway is planned once, and no overpass in the city', () => {
    const route = new RouteGenerator({ seed: 1 });
    const signs: SignSpec[] = [];
    const overpasses: number[] = [];
    const { end } = route.highways[0];
    for (let start = 0; start < end; start += 48) {
      // z runs negative into the chunk, so `start - z` is the distance along the route: z -12 in
      // the chunk at 96 gives 108.
      planSpecials(route, start, { ...signSink(signs), overpass: ({ z }) => overpasses.push(start - z) });
    }
    // Drops the first field and joins the rest in the order the properties were set; an empty
    // second line leaves two slashes, as in `CENTRO//up`.
    const lines = signs.map((sign) => Object.values(sign).slice(1).join('/'));
    const tunnel = route.segments.find(({ type }) => type === 'tunnel') ?? route.segments[0];
    const name = tunnel.label.toUpperCase();
    // Sorting both lists ignores the order along the route but keeps duplicates, so a sign planned
    // by two neighbouring chunks fails.
    expect(lines.filter((line) => !/^Via Litorânea\/250 m\/(left|right)$/.test(line)).sort()).toEqual(
      [
        'RODOVIA AURORA/Trecho 1/up',
        'CENTRO//up',
        `${name}/${Math.round((tunnel.end - tunnel.start) / 10) * 10} m/`,
        `${name}/Mantenha os faróis acesos/`,
        'unlimited',
        'SEM LIMITE',
        'limit',
        'FIM',
        'RETORNO/Via Litorânea/uturn',
      ].sort(),
    );
    expect(overpasses).toEqual(route.overpasses.filter((d) => d < end && route.segmentAt(d).type !== 'city'));
  });
});
