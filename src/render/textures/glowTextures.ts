/** The soft white shapes that stand for light: round glows, the streak under a lamp and the beam of a headlight. */
import { CanvasTexture, type DataTexture, SRGBColorSpace } from 'three';
import { lerp, smoothstep } from '@/base/maths';
import { lcgRandom } from '@/base/seededGenerators';
import { byteImage, flippedBytes, radialSpriteStrip, type Stops } from './byteImages';
import { dataTexture, leaveBytesToGpu, makeCanvas } from './canvasTextures';

const GLOW_SIZE = 128;
const GLOW_CORE: Stops = [
  [0, 1],
  [0.25, 0.55],
];
/** The rest of the way to the rim is a curve: the eye finds the end of a straight ramp, and sees an ellipse. */
const GLOW_SKIRT = { from: 0.6, alpha: 0.12, power: 2.5, stops: 8 } as const;
const BEAM = { width: 64, height: 256 } as const;

/** Widths are shares of the texture's half width, at the bumper and at the far end. */
const HEAD_BEAM = { size: 128, cone: [0.12, 1], riseTo: 0.05, falloff: 2.1 } as const;
/** Two cones begin at the lamps and part, while the pool that they flow into opens between them. */
const HEAD_POOL = {
  size: 128,
  lampX: [0.065, 0.2],
  cone: [0.05, 0.5],
  coneLight: 0.6,
  pool: [0.1, 1.35],
  poolLight: 0.55,
  poolBy: 0.1,
  riseTo: 0.04,
  falloff: 3.5,
} as const;
/** In half-widths of the halo's plane. */
const TAIL_HALO = { size: 64, lampX: 0.36, reachX: 0.46, falloff: 4 } as const;

/** The lamps' materials are declared while the page loads, long before anything shines. */
function paintedLater(size: number, paint: () => Uint8Array): DataTexture {
  return leaveBytesToGpu(dataTexture(null, size, size, { srgb: true }), paint);
}

function glowEndingAt(radius: number): DataTexture {
  const { from, alpha, power, stops } = GLOW_SKIRT;
  const skirt: Stops = Array.from({ length: stops + 1 }, (_, stop) => [
    lerp(from, radius, stop / stops),
    alpha * (1 - stop / stops) ** power,
  ]);
  return paintedLater(GLOW_SIZE, () => radialSpriteStrip(GLOW_SIZE, [[...GLOW_CORE, ...skirt]]));
}

let sharedGlow: DataTexture | undefined;

/** The glow that everybody shares; nobody disposes it. */
export function glowTexture(): DataTexture {
  sharedGlow ??= makeGlowTexture();
  return sharedGlow;
}

/** The soft glow as a texture of the caller's own. */
export function makeGlowTexture(): DataTexture {
  return glowEndingAt(1);
}

/** A glow that has died out before the rim, so that the edge of a twelve-sided light pool never shows. */
export function rimGlowTexture(): DataTexture {
  return glowEndingAt(0.9);
}

/** A streak of light that swells towards the bottom and ends just before it. */
export function beamTexture(): CanvasTexture<HTMLCanvasElement> {
  const { width, height } = BEAM;
  const [canvas, context] = makeCanvas(width, height);
  const image = context.createImageData(width, height);
  image.data.fill(255);
  for (let row = 0; row < height; row++) {
    const along = row / (height - 1);
    const strength = along ** 1.6 * (1 - along ** 12);
    for (let column = 0; column < width; column++) {
      const across = Math.abs(column / (width - 1) - 0.5) * 2;
      image.data[(row * width + column) * 4 + 3] = strength * Math.exp(-6 * across * across) * 255;
    }
  }
  context.putImageData(image, 0, 0);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/**
 * White, with the alpha that `alphaAt` gives for x from -1 to 1 across and y from 0 at the bottom to 1 at the top.
 * A grain finer than one step of the alpha keeps a long fade from falling into bands.
 */
function softShape(size: number, alphaAt: (x: number, y: number) => number): DataTexture {
  return paintedLater(size, () => {
    const grain = lcgRandom(size);
    const image = byteImage(size, size);
    image.data.fill(255);
    for (let row = 0; row < size; row++) {
      for (let column = 0; column < size; column++) {
        const alpha = alphaAt((2 * column + 1) / size - 1, 1 - row / (size - 1));
        image.data[(row * size + column) * 4 + 3] = 255 * alpha + grain() - 0.5;
      }
    }
    return flippedBytes(image);
  });
}

/** 1 in the middle and 0 from `offset` ±1 on, with no edge that the eye could find. */
function bell(offset: number): number {
  return Math.max(0, 1 - offset * offset) ** 3;
}

/** One lamp's light on the ground, from the lamp (v = 0) into the distance (v = 1). */
export function headBeamTexture(): DataTexture {
  const { size, cone, riseTo, falloff } = HEAD_BEAM;
  return softShape(
    size,
    (x, along) => bell(x / lerp(...cone, along)) * smoothstep(0, riseTo, along) * (1 - along) ** falloff,
  );
}

/** The light of both headlamps on the road, from the bumper (v = 0) into the distance (v = 1). */
export function headPoolTexture(): DataTexture {
  const { size, lampX, cone, coneLight, pool, poolLight, poolBy, riseTo, falloff } = HEAD_POOL;
  return softShape(size, (x, along) => {
    const coneAt = (lamp: number) => bell((x - lamp * lerp(...lampX, along)) / lerp(...cone, along));
    const cones = coneLight * (coneAt(-1) + coneAt(1));
    const between = poolLight * bell(x / lerp(...pool, along)) * smoothstep(0, poolBy, along);
    return (cones + between) * smoothstep(0, riseTo, along) * (1 - along) ** falloff;
  });
}

/** A glow around each tail lamp, which leaves the bodywork between and below them to be seen. */
export function tailHaloTexture(): DataTexture {
  const { size, lampX, reachX, falloff } = TAIL_HALO;
  return softShape(size, (x, y) => {
    const lamp = (atX: number) => Math.max(0, 1 - Math.hypot((x - atX) / reachX, 2 * y - 1)) ** falloff;
    return lamp(-lampX) + lamp(lampX);
  });
}
