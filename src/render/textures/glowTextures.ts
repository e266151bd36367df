// The soft white shapes that stand for light: round glows, the streak under a lamp and the pool of the headlights.
import { CanvasTexture, type DataTexture, MathUtils, SRGBColorSpace } from 'three';
import { byteImage, dataTexture, flippedBytes, makeCanvas, radialSpriteStrip, type Stops } from './canvasTextures';

const GLOW_SIZE = 128;
const GLOW_CORE: Stops = [
  [0, 1],
  [0.25, 0.55],
  [0.6, 0.12],
];
const BEAM = { width: 64, height: 256 } as const;

/** The cone opens from a quarter of the width at the bumper to the full width, like `lightBeamQuad`. */
const HEAD_BEAM = { size: 128, nearWidth: 0.25, riseTo: 0.1, falloff: 1.25, lampOffset: 0.34, lampSpread: 4 } as const;

function glowEndingAt(radius: number): DataTexture {
  return dataTexture(radialSpriteStrip(GLOW_SIZE, [[...GLOW_CORE, [radius, 0]]]), GLOW_SIZE, GLOW_SIZE, true);
}

let sharedGlow: DataTexture | undefined;

/** The glow that everybody shares; nobody disposes it. */
export function glowTexture(): DataTexture {
  sharedGlow ??= makeGlowTexture();
  return sharedGlow;
}

/** The same glow as a texture of the caller's own. */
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

/** Two overlapping lobes that fan out from the bumper (v = 0) and fade into the distance (v = 1). */
export function headBeamTexture(): DataTexture {
  const { size, nearWidth, riseTo, falloff, lampOffset, lampSpread } = HEAD_BEAM;
  const image = byteImage(size, size);
  image.data.fill(255);
  const lobe = (offset: number): number => Math.exp(-lampSpread * offset * offset);
  for (let row = 0; row < size; row++) {
    const along = 1 - row / (size - 1);
    const strength = MathUtils.smoothstep(along, 0, riseTo) * (1 - along) ** falloff;
    const halfWidth = MathUtils.lerp(nearWidth, 1, along) / 2;
    for (let column = 0; column < size; column++) {
      const across = Math.abs((column + 0.5) / size - 0.5) / halfWidth;
      const lamps =
        (lobe(across - lampOffset) + lobe(across + lampOffset)) * (1 - MathUtils.smoothstep(across, 0.5, 1));
      image.data[(row * size + column) * 4 + 3] = strength * lamps * 255;
    }
  }
  return dataTexture(flippedBytes(image), size, size, true);
}
