/** Pictures as plain bytes, which a worker can paint as well as the page: nothing here knows the 3D library. */

/** Pairs of position and value, in ascending position. */
export type Stops = readonly (readonly [position: number, value: number])[];

/** RGBA bytes, row by row. Writes round and clamp. */
export interface ByteImage {
  width: number;
  height: number;
  data: Uint8ClampedArray;
}

export function byteImage(width: number, height: number): ByteImage {
  return { width, height, data: new Uint8ClampedArray(width * height * 4) };
}

/** The image's bytes with the bottom row first, as textures want them. */
export function flippedBytes({ width, height, data }: ByteImage): Uint8Array {
  const rowBytes = width * 4;
  const flipped = new Uint8Array(data.length);
  for (let row = 0; row < height; row++) {
    flipped.set(data.subarray(row * rowBytes, (row + 1) * rowBytes), (height - 1 - row) * rowBytes);
  }
  return flipped;
}

/** The piecewise-linear value at `t`; beyond the ends, the end values. */
export function stopsAt(stops: Stops, t: number): number {
  if (t <= stops[0][0]) return stops[0][1];
  for (let i = 1; i < stops.length; i++) {
    const to = stops[i];
    if (to[0] < t) continue;
    const from = stops[i - 1];
    return from[1] + ((to[1] - from[1]) * (t - from[0])) / (to[0] - from[0]);
  }
  return stops[stops.length - 1][1];
}

/** White round sprites side by side, each with its alpha given by stops over the radius; bottom row first. */
export function radialSpriteStrip(size: number, sprites: readonly Stops[]): Uint8Array {
  const image = byteImage(size * sprites.length, size);
  const radius = size / 2;
  const put = (x: number, y: number, alpha: number): void => {
    const at = (y * image.width + x) * 4;
    image.data.fill(255, at, at + 3);
    image.data[at + 3] = alpha;
  };
  sprites.forEach((stops, sprite) => {
    const left = sprite * size;
    const right = left + size - 1;
    // One quarter tells the other three.
    for (let y = 0; y < radius; y++) {
      for (let x = 0; x < radius; x++) {
        const alpha = Math.round(stopsAt(stops, Math.hypot(x + 0.5 - radius, y + 0.5 - radius) / radius) * 255);
        if (alpha <= 0) continue;
        put(left + x, y, alpha);
        put(right - x, y, alpha);
        put(left + x, size - 1 - y, alpha);
        put(right - x, size - 1 - y, alpha);
      }
    }
  });
  return flippedBytes(image);
}
