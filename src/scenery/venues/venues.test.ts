/*
 * Checks the petrol station venue from its parts up to the whole. Triangle counts show what the
 * culling helpers keep, pixels show that both atlas sizes are painted alike, and a complete
 * `PostinhoSet` is moved with `frame` to see where its station and arch stand and when they are
 * visible. Its parking slots are then compared with each other and with the pump islands.
 */
import { Box3, type BufferGeometry, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { PostinhoSet } from './PostinhoSet';
import { POSTO_ATLAS, paintPostoAtlas } from './postoTextures';
import { cullInsideBlobs, cullUnseen, propBlob, propBox, propCylinder } from './propGeometry';

installCanvas();

const GREY = 0x808080;
/**
 * Counts three positions to a triangle, which holds only for geometry without an index.
 */
const trianglesOf = ({ attributes }: BufferGeometry) => attributes.position.count / 3;

// A box has 12 triangles. At y 0.5 it rests on the ground and loses the two of its underside, and
// at -2 even its top is below ground. The last case looks from a box of viewpoints narrower than
// the cube and wholly in front of it, so only the two front triangles face any of them.
test.each([
  ['standing on the ground', 0.5, undefined, 10],
  ['hanging in the air, with its underside', 5, undefined, 12],
  ['buried', -2, undefined, 0],
  ['seen only from the front', 5, new Box3(new Vector3(-0.2, 4.9, 3), new Vector3(0.2, 5.1, 9)), 2],
])('of a box %s, only what can be seen is kept', (_, y, viewBox, triangles) => {
  expect(trianglesOf(cullUnseen(propBox([1, 1, 1], [0, y, 0], GREY), viewBox))).toBe(triangles);
});

test('a shape loses what another hides of it, and is left alone when nothing is hidden', () => {
  const leaves = { x: 0, y: 3, z: 0, r: 1, sy: 1 };
  const trunk = propCylinder(0.1, 3, [0, 1.5, 0], GREY, 6, 0);
  expect(trianglesOf(trunk)).toBe(6);
  // With the leaves at y 9 nothing is covered, and the very same geometry has to come back, not a
  // copy.
  expect(cullInsideBlobs(trunk, [{ ...leaves, y: 9 }])).toBe(trunk);
  // A radius of 0.6 around the same centre lies wholly inside the leaves' radius of 1, so no
  // triangle is left.
  const ball = propBlob({ ...leaves, r: 0.6 }, GREY);
  expect(trianglesOf(cullInsideBlobs(ball, [leaves]))).toBe(0);
});

test('both sizes of the atlas show the same signs, and a cell keeps clear of its neighbours', () => {
  // The share of dark pixels in one patch of the atlas, judged by the red channel alone. A share
  // is used because the large atlas has four times as many pixels there: 400 by 140 against 200 by
  // 70.
  const inkIn = (hi: boolean): number => {
    const { image } = paintPostoAtlas(hi);
    const scale = hi ? 2 : 1;
    const { data } =
      image.getContext('2d')?.getImageData(200 * scale, 140 * scale, 200 * scale, 70 * scale) ?? expect.unreachable();
    let dark = 0;
    for (let at = 0; at < data.length; at += 4) if (data[at] < 100) dark++;
    return dark / (data.length / 4);
  };
  expect(inkIn(false)).toBeGreaterThan(0.05);
  expect(inkIn(true)).toBeCloseTo(inkIn(false), 1);
  // Canvas rows count down from the top and v counts up from the bottom, so the lower row, 478,
  // gives the smaller v.
  expect(POSTO_ATLAS.totem).toEqual({ u0: 2 / 1024, u1: 190 / 1024, v0: 1 - 478 / 512, v1: 1 - 226 / 512 });
});

test('the station stands beyond the finish on the right, and the arch spans the road as it is there', () => {
  const venue = new PostinhoSet('micro');
  const { root, arch } = venue;
  const banner = arch.getObjectByName('banner');
  venue.frame(600);
  expect([root.visible, arch.visible, arch.position.z]).toEqual([false, true, -400]);
  venue.frame(1000);
  expect([root.position.x, root.position.z, banner?.scale.x]).toEqual([
    expect.closeTo(20.7),
    -48,
    expect.closeTo(18.4),
  ]);
  venue.frame(1200);
  expect([root.visible, arch.visible]).toEqual([true, false]);
  // Replaced on a finished venue, so the edges must be read again in `frame`. The arch moves to
  // the middle, (9.6 - 8.6) / 2 = 0.5, and its banner grows by the same metre as the road.
  venue.edges = () => [9.6, 8.6];
  venue.frame(1000);
  expect([arch.position.x, banner?.scale.x]).toEqual([0.5, expect.closeTo(19.4)]);
});

test('its yard fills up from the middle of the forecourt, and nobody parks in a pump or in another car', () => {
  const { slots, yard } = new PostinhoSet('micro');
  // x is rounded to centimetres so that the exact comparisons below don't fail on floating point
  // remainders.
  const places = slots.map(({ x, z }) => [Number(x.toFixed(2)), z]);
  expect([places.length, places[0], places[3], places[35]]).toEqual([36, [-1.7, -1.2], [1.8, 4.2], [14.5, -7.1]]);
  expect(yard.children.length).toBe(4);
  for (const [index, [x, z]] of places.entries()) {
    const taken = places.some(
      ([otherX, otherZ], other) => other > index && Math.abs(x - otherX) < 1.9 && Math.abs(z - otherZ) < 4,
    );
    // The outer `Math.abs` measures from an island's centre line, and the inner one folds the left
    // island onto the right. At x -4 the distance is 1, less than 1.65, so such a slot would be in
    // the way if its z also matched.
    const inIsland = Math.abs(Math.abs(x) - 5) < 0.75 + 0.9 && z > -13.4 && z < -5.6;
    expect([index, taken, inIsland]).toEqual([index, false, false]);
  }
});
