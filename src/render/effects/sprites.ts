/** The small white pictures that particles are drawn with. All but the crash's smoke are shared and never disposed. */
import { CanvasTexture, type DataTexture, SRGBColorSpace, type Texture } from 'three';
import { once } from '@/base/loading/once';
import { fillDisc } from '@/render/textures/brush';
import { radialSpriteStrip, type Stops } from '@/render/textures/byteImages';
import { dataTexture } from '@/render/textures/canvasTextures';

const ROUND_SIZE = 64;
/** Smoke is even within the first radius and gone at the second, both as shares of half the picture. */
const SMOKE_RADIUS = { inner: 2 / 32, outer: 30 / 32 } as const;
const DRAWN_SIZE = 32;

function roundSprite(stops: Stops): DataTexture {
  return dataTexture(radialSpriteStrip(ROUND_SIZE, [stops]), ROUND_SIZE, ROUND_SIZE, { srgb: true });
}

function smokeSprite(centreAlpha: number, middle: number, middleAlpha: number): DataTexture {
  const { inner, outer } = SMOKE_RADIUS;
  return roundSprite([
    [inner, centreAlpha],
    [inner + middle * (outer - inner), middleAlpha],
    [outer, 0],
  ]);
}

/** A texture of the caller's own. */
export const smokePuffTexture = (): DataTexture => smokeSprite(0.9, 0.5, 0.35);

export const skidSmokeTexture = once(() => smokeSprite(0.85, 0.45, 0.32));

/** A solid heart in a thin halo: the soft glow would leave nothing of a spark a few pixels wide. */
export const emberTexture = once(() =>
  roundSprite([
    [0.3, 1],
    [0.55, 0.3],
    [1, 0],
  ]),
);

/** Without a 2D context the sprite stays blank: no effect is worth an error. */
function drawnSprite(draw: (context: CanvasRenderingContext2D) => void): Texture {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = DRAWN_SIZE;
  const context = canvas.getContext('2d');
  if (context) draw(context);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

const white = (alpha: number): string => `rgba(255,255,255,${alpha})`;

function faded(gradient: CanvasGradient, stops: Stops): CanvasGradient {
  for (const [position, alpha] of stops) gradient.addColorStop(position, white(alpha));
  return gradient;
}

/** A soft ring with a highlight. */
export const bubbleTexture = once(() =>
  drawnSprite((context) => {
    const ring = faded(context.createRadialGradient(16, 16, 6, 16, 16, 15), [
      [0, 0.08],
      [0.72, 0.35],
      [0.9, 1],
      [1, 0],
    ]);
    fillDisc(context, ring, 16, 16, 15);
    fillDisc(context, white(0.95), 11, 10, 3);
  }),
);

/** A cherry petal, notched at the top. */
export const petalTexture = once(() =>
  drawnSprite((context) => {
    context.fillStyle = faded(context.createRadialGradient(15, 19, 1, 16, 16, 15), [
      [0, 1],
      [0.55, 0.85],
      [1, 0],
    ]);
    context.beginPath();
    context.moveTo(16, 8);
    context.lineTo(12, 3);
    context.bezierCurveTo(3, 6, 4, 20, 16, 30);
    context.bezierCurveTo(28, 20, 29, 6, 20, 3);
    context.closePath();
    context.fill();
  }),
);
