/*
 * Assembles avenue and roadside pieces into a chunk and checks the finished group: its bounds, its
 * triangles per material and the tiers its meshes carry. One helper gives a piece a fresh builder,
 * builds the group and measures it, so a test only names the piece and its numbers. Materials are
 * compared by identity, which is why a piece under test gets a material of its own when its meshes
 * must be told apart. The last test steps the shared warm-up and so depends on nothing having
 * advanced it earlier.
 */
import { Box3, type Material, Mesh } from 'three';
import { expect, test } from 'vitest';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { lit } from '@/scenery/kit/kitMaterials';
import { addEmbauba, addSnowPatches } from '@/scenery/kit/roadsidePieces';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { ChunkBuilder, TIER } from '../chunk/ChunkBuilder';
import { cityKit, cityKitMaterialList, neonPools } from './CityKitMaterials';
import { addPosto, addResidence, addShopping, addStoreBlock, addTeatro } from './cityBuildings';
import { velmirGeoStep } from './cityGeometry';
import { addFencedLawn, addPalm, addRailWall } from './cityStreetPieces';
import { addStreetFurniture, storefrontRow, streetKit } from './StreetKit';

// Installed before the materials below and before any test body, because the sign painters draw
// through a 2D canvas context.
installCanvas();

const plain = lit(0xffffff);
/** The road's materials paint large textures; here each of them is the same plain one. */
const road = new Proxy({}, { get: () => plain }) as WorldMaterials;
/**
 * The window test calls this twice and compares materials by identity, so equal arguments have to
 * give back the same storefront material.
 */
const street = () => streetKit(1, plain, true);

function built(add: (builder: ChunkBuilder) => void) {
  const builder = new ChunkBuilder({ zStep: 48 });
  add(builder);
  // A piece that switches the tier has to switch it back, or whatever is added next would land in
  // the wrong tier.
  expect(builder.tier).toBe(TIER.always);
  const group = builder.build();
  const meshes = group.children.filter((child) => child instanceof Mesh);
  const trianglesOf = (material: Material) =>
    meshes.reduce((sum, mesh) => sum + (mesh.material === material ? mesh.geometry.index.count / 3 : 0), 0);
  return { bounds: new Box3().setFromObject(group), meshes, trianglesOf };
}

// biome-ignore format: one piece a line
test.each<[string, (builder: ChunkBuilder, side: number) => void]>([
  ['flats', (b, side) => addResidence(b, plain, { side, x: 20, z: -24, width: 16, depth: 18, height: 40, white: true })],
  ['a showroom', (b, side) => addStoreBlock(b, plain, { side, x: 20, z: -24, length: 26, shop: 4 })],
  ['the theatre', (b, side) => addTeatro(b, road, plain, { side, x: 70, z: -24 })],
  ['the mall', (b, side) => addShopping(b, road, plain, { side, x: 26, z: -24 })],
  ['the filling station', (b, side) => addPosto(b, road, plain, { side, x: 14, z: -24 })],
  ['a lawn', (b, side) => addFencedLawn(b, { side, x: 14, z: -24, length: 20, depth: 10 })],
  ['a wall', (b, side) => addRailWall(b, plain, { side, x: 14, z0: -40, z1: -4 })],
  ['shop fronts', (b, side) => storefrontRow(b, street(), { side, x: 14, z: -24, length: 13 })],
  ['a bus shelter', (b, side) => addStreetFurniture(b, street(), { metal: plain, signs: plain }, { side, x: 10, z: -12, kind: 'shelter' })],
])('%s: mirrored on the two sides, and off the road', (_, add) => {
  const [left, right] = [-1, 1].map((side) => built((builder) => add(builder, side)).bounds);
  // On the right side the smallest x is the edge nearest the road; on the left side it is the
  // largest.
  expect(right.min.x).toBeGreaterThan(9);
  // With 0 digits the values may differ by just under 0.5 m, which leaves room for parts such as
  // palm crowns that are turned but not mirrored.
  expect(left.max.x).toBeCloseTo(-right.min.x, 0);
  expect(left.min.x).toBeCloseTo(-right.max.x, 0);
});

test.each([
  [3, 1],
  [13, 3],
])('a row of %i m has %i shop windows', (length, bays) => {
  const { trianglesOf } = built((builder) => storefrontRow(builder, street(), { side: 1, x: 14, z: -24, length }));
  // A window is two triangles, so the 13 m row with its three windows has to give 6.
  expect(trianglesOf(street().storefront)).toBe(2 * bays);
});

test('trees show exactly one crown at any distance', () => {
  const leaves = lit(0x00ff00);
  const crownTiers = (add: (builder: ChunkBuilder) => void) =>
    built(add).meshes.flatMap((mesh) => (mesh.material === leaves ? [mesh.userData.lod ?? TIER.always] : []));
  // One entry for each leaf mesh: near, between and far, as addPalm adds them.
  expect(crownTiers((b) => addPalm(b, leaves, { x: 12, z: 0, height: 12.2, yaw: 0 }))).toEqual([1, 3, 4]);
  expect(crownTiers((b) => addEmbauba({ b, k: road }, leaves, [17.2, 0, 0], 1))).toEqual([1, 5]);
  expect(crownTiers((b) => addEmbauba({ b, k: road }, leaves, [37.2, 0, 0], 1))).toEqual([0]);
});

test('snow patches follow the amount of snow', () => {
  const patches = (amount: number) => built((b) => addSnowPatches(b, plain, amount, 9, 9)).trianglesOf(plain) / 2;
  expect([patches(0), patches(1)]).toEqual([0, 24]);
});

test('the warm-up takes nine steps, and reaches materials that were made late', () => {
  // Two crowns, five batches of trunks and the theatre end in a yield, which makes eight zeros.
  // The ninth call builds the tower and finishes; the tenth shows that a finished warm-up keeps
  // answering true.
  expect(Array.from({ length: 10 }, velmirGeoStep).map(Number).join('')).toBe('0000000011');
  const glow = cityKit().atlas.map;
  if (!glow) throw new Error('no atlas');
  const pools = neonPools(glow);
  // The pools are made after the kit, so a list copied too early would lack them. Other materials
  // may be in the list as well.
  expect(cityKitMaterialList()).toEqual(expect.arrayContaining([...pools, ...cityKit().neon]));
});
