/*
 * Checks the painted textures by their exact bytes, sizes and data URLs. Blending and gradients
 * are compared with values worked out by hand, facades with a second painting from the same seed,
 * and the road maps with their recorded checksum. The facade and plate tests also follow a texture
 * after it is made, when its canvas is given up or halved.
 */
import { createHash } from 'node:crypto';
import { describe, expect, test } from 'vitest';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { stopsAt } from './byteImages';
import { facadeTexture } from './cityTextures';
import { FACADE_STYLE } from './facadePainter';
import { GradTex } from './GradTex';
import { halvePlateAtlas, plateAtlasTexture } from './plateAtlas';
import { generateRoadMaps, ROAD_MAPS_VERSION } from './roadMaps';

// Has to run before the tests, whose facades and plates are painted on a canvas.
installCanvas();

describe('GradTex', () => {
  test.each([
    [['abc'], [170, 187, 204, 255]],
    [['rgba( 255, 255 ,255, 0.5 )'], [255, 255, 255, 128]],
    [
      ['#102030', 'rgba(9,9,9,0)'],
      [16, 32, 48, 255],
    ],
    [
      ['rgba(255,0,0,0.5)', 'rgba(0,0,255,0.5)'],
      [85, 0, 170, 191],
    ],
    [['rgba(255,255,255,0.001)'], [0, 0, 0, 0]],
  ])('%j composites to %j', (colours, pixel) => {
    // Colours lie over one another and come out unpremultiplied. Half blue over half red has alpha
    // 0.75, or 191, made up of one third red and two thirds blue: 85 and 170.
    const painter = new GradTex(1, 1);
    for (const colour of colours) painter.fill(colour);
    expect([...painter.bytes()]).toEqual(pixel);
  });

  test('a gradient keeps to its box, and the top row comes last in a texture and first in an image', () => {
    const painter = new GradTex(1, 3).linear(
      0,
      0,
      0,
      2,
      [
        [0, '#000'],
        [1, 'rgb(200,0,0)'],
      ],
      [0, 0, 1, 2],
    );
    // Sampled at pixel centres, the top row is at 0.25 and gives 50, the middle one at 0.75 and
    // gives 150. The bottom row lies outside the box and stays transparent.
    expect([...painter.bytes()]).toEqual([0, 0, 0, 0, 150, 0, 0, 255, 50, 0, 0, 255]);
    expect(painter.imageData().data[0]).toBe(50);
  });
});

test('stops hold their end values and step at a doubled position', () => {
  const stops = [
    [0, 1],
    [0.5, 0],
    [0.5, 4],
    [1, 2],
  ] as const;
  // At 0.75 the value is halfway from 4 to 2; the 0 at the doubled position counts only for what
  // lies before it.
  expect([-1, 0.25, 0.75, 2].map((t) => stopsAt(stops, t))).toEqual([1, 0.5, 3, 2]);
});

test('a facade depends on its seed alone', () => {
  const [first, again, other] = [4, 4, 5].map((seed) =>
    facadeTexture(FACADE_STYLE.glass, seed, true).image.toDataURL(),
  );
  expect(first === again).toBe(true);
  expect(first === other).toBe(false);
});

test('the GPU takes a facade off the page, and gets the same one when it asks again', () => {
  const texture = facadeTexture(FACADE_STYLE.glass, 4, true);
  const painting = texture.image;
  const before = painting.toDataURL();
  // Stands in for the upload, after which three calls onUpdate. The URL must be taken before, as
  // this empties the canvas.
  texture.onUpdate?.(texture);
  expect([painting.width, painting.height]).toEqual([0, 0]);
  expect(texture.image.toDataURL() === before).toBe(true);
});

test('the plate atlas is halved once', () => {
  // Comes before there is an atlas, so it must leave no trace. Of the two later calls only one may
  // count: 1024 by 320 becomes 512 by 160, not 256 by 80.
  halvePlateAtlas();
  const atlas = plateAtlasTexture();
  halvePlateAtlas();
  halvePlateAtlas();
  expect([atlas.image.width, atlas.image.height]).toEqual([512, 160]);
});

test('the version of the road maps is their checksum, so that no device keeps an outdated copy', () => {
  const hash = createHash('sha1');
  // The hash runs on through colour, roughness and normal, so their order counts as well as their
  // bytes.
  for (const map of generateRoadMaps(512)) hash.update(map);
  expect(ROAD_MAPS_VERSION).toBe(`asphalt-${hash.digest('hex').slice(0, 12)}`);
});
