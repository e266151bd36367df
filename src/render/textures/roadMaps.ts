/**
 * Generates the tiling asphalt: grain, worn wheel tracks, repairs, a seam, cracks and glossy oil stains.
 * One seed and a fixed order of draws give the same bytes everywhere.
 */
import { lcgRandom, type Random } from '@/base/seededGenerators';
import { type ByteImage, byteImage, flippedBytes, type Stops, stopsAt } from './byteImages';
import { fillSoftEllipse, fillSoftRect, outlineSoftRect, type Rgb, strokeSoftLine } from './softShapes';

/** RGBA bytes, bottom row first. */
export type RoadMaps = [colour: Uint8Array, roughness: Uint8Array, normal: Uint8Array];

/**
 * A checksum of the maps at 512 px, which keys the copies cached on devices. A test recomputes it, so the generator
 * cannot change without retiring those copies.
 */
export const ROAD_MAPS_VERSION = 'asphalt-d97d5b8d4189';

const SEED = 7;
const BLACK: Rgb = [0, 0, 0];
const GRAIN = { spotChance: 0.03, spotStrength: 0.35, roughness: 196 } as const;
/** `across` is in shares of the width; tyres darken the asphalt and polish it. */
const TRACKS = { across: [0.18, 0.32, 0.68, 0.82], halfWidth: 26, darken: 0.22, polish: 0.35 } as const;
const REPAIRS = { count: 3, fresh: [10, 10, 12], faded: [52, 52, 56], opacity: 0.14, edgeOpacity: 0.22 } as const;
const SEAM = { at: 0.62, height: 3, opacity: 0.55 } as const;
const CRACKS = { count: 7, segments: 8, wander: 60, run: 40, width: 1.5, opacity: 0.45 } as const;
const STAINS = { count: 5, blobs: 3, roughness: [40, 40, 40], drawnForSize: 1024 } as const;
/**
 * Positions are shares of a stain's length, not of a blob's own radius.
 */
const STAIN_FALLOFF: Stops = [
  [0, 0.3],
  [0.7, 0.1],
  [1, 0],
];
const RELIEF = { smoothTwiceAbove: 600, steepness: 2.2 } as const;

/** Answers the height of every pixel. */
function scatterGrain(colour: ByteImage, roughness: ByteImage, random: Random): Float32Array {
  // One height per pixel, kept as floats so that the relief is not cut to byte steps.
  const heights = new Float32Array(colour.width * colour.height);
  // This also writes 196 into the alpha bytes, which the loop then sets to 255.
  roughness.data.fill(GRAIN.roughness);
  for (let pixel = 0; pixel < heights.length; pixel++) {
    const grain = random();
    // The third draw happens only for a spot, so changing spotChance shifts every draw after it,
    // down to the last stain.
    const spot = random() < GRAIN.spotChance ? GRAIN.spotStrength * random() : 0;
    // Without a spot, a grain of 0.5 gives grey 34, blue 37 and height 0.3. The strongest spot
    // adds less than 14 to the grey.
    const grey = 28 + 12 * grain + 40 * spot;
    const at = pixel * 4;
    colour.data[at] = grey;
    colour.data[at + 1] = grey;
    colour.data[at + 2] = grey + 3;
    colour.data[at + 3] = 255;
    roughness.data[at + 3] = 255;
    heights[pixel] = 0.6 * grain + spot;
  }
  return heights;
}

function wearTracks(colour: ByteImage, roughness: ByteImage): void {
  const { across, halfWidth, darken, polish } = TRACKS;
  for (const share of across) {
    const centre = share * colour.width;
    const band = { x: centre - halfWidth, y: 0, w: 2 * halfWidth, h: colour.height };
    // Wear is 1 on the centre line and falls evenly to 0 at 26 px. Halfway out, at 13 px, the
    // colour is darkened by 0.11 and a roughness of 196 drops to about 162.
    const wearAt = (x: number): number => Math.max(0, 1 - Math.abs(x - centre) / halfWidth);
    fillSoftRect(colour, band, BLACK, (x) => darken * wearAt(x));
    fillSoftRect(roughness, band, BLACK, (x) => polish * wearAt(x));
  }
}

function layRepairs(colour: ByteImage, random: Random): void {
  for (let repair = 0; repair < REPAIRS.count; repair++) {
    const w = 60 + 140 * random();
    const h = 40 + 120 * random();
    // On an image larger than a patch can get, 200 by 160 px, the fill stays inside and no repair
    // is cut at the tile's edge. On a smaller one the range turns negative, and the blending clips
    // what hangs over.
    const patch = { x: random() * (colour.width - w), y: random() * (colour.height - h), w, h };
    fillSoftRect(colour, patch, random() < 0.5 ? REPAIRS.fresh : REPAIRS.faded, () => REPAIRS.opacity);
    outlineSoftRect(colour, patch, 2, BLACK, REPAIRS.edgeOpacity);
  }
}

/**
 * Spans the full width, so it meets itself when the texture repeats sideways. At 1024 px it starts
 * at 634.88: row 634 is covered by 0.12, the next two fully and row 637 by 0.88, which softens
 * both edges.
 */
function laySeam(colour: ByteImage): void {
  fillSoftRect(
    colour,
    { x: 0, y: SEAM.at * colour.height, w: colour.width, h: SEAM.height },
    BLACK,
    () => SEAM.opacity,
  );
}

function openCracks(colour: ByteImage, random: Random): void {
  for (let crack = 0; crack < CRACKS.count; crack++) {
    const points = [{ x: colour.width * random(), y: colour.height * random() }];
    // Each turn adds the point that the next one starts from. A step moves up to 30 px to either
    // side but never back in y, so a crack spans at most 320 px of height. What leaves the image
    // is clipped, not wrapped.
    for (let segment = 0; segment < CRACKS.segments; segment++) {
      const { x, y } = points[segment];
      points.push({ x: x + (random() - 0.5) * CRACKS.wander, y: y + CRACKS.run * random() });
    }
    strokeSoftLine(colour, points, CRACKS.width, BLACK, CRACKS.opacity);
  }
}

function spillOil(roughness: ByteImage, random: Random): void {
  const size = roughness.width;
  for (let stain = 0; stain < STAINS.count; stain++) {
    // Oil gathers near a wheel track, at most 0.04 of the width to either side of its centre.
    const track = TRACKS.across[Math.floor(TRACKS.across.length * random())];
    const centreX = (track + (random() - 0.5) * 0.08) * size;
    const centreY = size * random();
    // Stains scale with the texture, unlike tracks, repairs and cracks, which are measured in
    // pixels: 30 to 70 px wide at 1024, 15 to 35 at 512.
    const width = ((30 + 40 * random()) * size) / STAINS.drawnForSize;
    const length = width * (2 + 3 * random());
    for (let blob = 0; blob < STAINS.blobs; blob++) {
      const ellipse = {
        x: centreX + (random() - 0.5) * width,
        y: centreY + (random() - 0.5) * length,
        radiusX: width * (0.6 + 0.6 * random()),
        radiusY: length * (0.6 + 0.6 * random()),
        tilt: (random() - 0.5) * 0.4,
      };
      // A blob's centre has opacity 0.3, taking a roughness of 196 to about 149; at 0.7 of the
      // stain's length 0.1 is left, and at the full length nothing. Overlapping blobs add up, each
      // blending over the last.
      fillSoftEllipse(roughness, ellipse, STAINS.roughness, (distance) => stopsAt(STAIN_FALLOFF, distance / length));
    }
  }
}

/** A 3 × 3 box average that wraps, as the texture does. */
function smoothed(heights: Float32Array, size: number): Float32Array {
  // The averages go to a new array, because the rows still to come need the unsmoothed heights of
  // their neighbours.
  const result = new Float32Array(heights.length);
  const columnSums = new Float64Array(size);
  for (let y = 0; y < size; y++) {
    // Adding the size first keeps the remainder from going negative: row 0 takes the last row as
    // the one above it.
    const above = ((y + size - 1) % size) * size;
    const below = ((y + 1) % size) * size;
    // All sums of a row must be ready before the averages, since the first pixel already needs the
    // last column. Each sum then serves three averages.
    for (let x = 0; x < size; x++) columnSums[x] = heights[above + x] + heights[y * size + x] + heights[below + x];
    for (let x = 0; x < size; x++) {
      result[y * size + x] = (columnSums[(x + size - 1) % size] + columnSums[x] + columnSums[(x + 1) % size]) / 9;
    }
  }
  return result;
}

function normalsOf(heights: Float32Array, size: number): ByteImage {
  const normals = byteImage(size, size);
  for (let y = 0; y < size; y++) {
    const row = y * size;
    const above = ((y + size - 1) % size) * size;
    const below = ((y + 1) % size) * size;
    for (let x = 0; x < size; x++) {
      // The slope is the difference between the two neighbours, wrapped at the edges so that the
      // relief has no break where tiles meet.
      const dx = (heights[row + ((x + 1) % size)] - heights[row + ((x + size - 1) % size)]) * RELIEF.steepness;
      const dy = (heights[below + x] - heights[above + x]) * RELIEF.steepness;
      // The added 1 keeps the length from ever being 0, even on flat ground.
      const length = Math.sqrt(dx * dx + dy * dy + 1);
      const at = (row + x) * 4;
      // Maps -1 to 1 onto the byte range, with level ground in the middle at 127.5. A rise of 0.5
      // from left to right gives dx 1.1, length 1.49 and a red of about 33.
      normals.data[at] = (0.5 - (0.5 * dx) / length) * 255;
      normals.data[at + 1] = (0.5 - (0.5 * dy) / length) * 255;
      normals.data[at + 2] = 255 / length;
      normals.data[at + 3] = 255;
    }
  }
  return normals;
}

/**
 * Grain, repairs, cracks and stains draw from one generator in this order, so an extra draw in one
 * changes all that follow. Tracks and seam draw nothing, but their place still matters, as each
 * layer blends over those before. The relief comes from the grain alone: seam and cracks show in
 * the colour only.
 */
export function generateRoadMaps(size: number): RoadMaps {
  const random = lcgRandom(SEED);
  const colour = byteImage(size, size);
  const roughness = byteImage(size, size);
  let heights = smoothed(scatterGrain(colour, roughness, random), size);
  // At 1024 px the grain is averaged twice, at 512 px once.
  if (size > RELIEF.smoothTwiceAbove) heights = smoothed(heights, size);
  wearTracks(colour, roughness);
  layRepairs(colour, random);
  laySeam(colour);
  openCracks(colour, random);
  spillOil(roughness, random);
  return [flippedBytes(colour), flippedBytes(roughness), flippedBytes(normalsOf(heights, size))];
}
