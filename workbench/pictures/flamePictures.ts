// The pictures of the exhaust flames: a long exposure of the game's own flame, with the glow that a race gives it.
import { Group } from 'three';
import { lerp } from '@/base/maths';
import { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import { FLAME_STYLES, type FlameStyle } from '@/render/exhaust/flameStyles';
import { FULL_SIDES, PipeTips } from '@/render/exhaust/pipeTips';
import { makeCanvas } from '@/render/textures/canvasTextures';
import type { PictureStudio, View } from './PictureStudio';
import { SOUND_PICTURE_SIZE as SIZE } from './soundPictures';

const PIPE = { x: 0, y: 0, z: 0, r: 0.16 };
const VIEW: View = { from: [-1, 0.1, 0.35], at: [0, 0.3, 0.72], span: 1.85 };
const PIPE_TILT = -0.42;
/**
 * Seven layers at 0.17 add up to 1.19, so only what stays lit in nearly all frames reaches full
 * brightness.
 */
const EXPOSURE = { frames: 7, stepS: 0.45, longest: 0.56, shortest: 0.34, sway: 0.13, alpha: 0.17 } as const;
const GLOW = { blurPx: 9, alpha: 0.9, softenPx: 1.2 } as const;
/** Where the bits that a flame sheds are, as shares of the picture, and their size in pixels. */
// biome-ignore format: one row
const BITS = [[0.5, 0.24, 4], [0.68, 0.14, 5], [0.86, 0.2, 4], [0.9, 0.48, 5], [0.74, 0.66, 4], [0.55, 0.76, 3]] as const;

/**
 * Adding the group to a new parent takes it out of the last one, so tilts do not pile up from
 * frame to frame.
 */
const tilted = (group: Group, by = PIPE_TILT) => new Group().add(group).rotateX(by);

/**
 * Counts on the caller having set `lighter`, by which the faint frames add up. The brush keeps
 * this filter and alpha afterwards.
 */
function expose(studio: PictureStudio, code: string, style: FlameStyle, brush: CanvasRenderingContext2D): void {
  const exhaust = new ExhaustFx([PIPE]);
  const flame = new Group().add(exhaust.nitroOutside, exhaust.nitroCore);
  exhaust.setFire(code);
  exhaust.setNitro(true);
  brush.filter = `blur(${GLOW.softenPx}px)`;
  brush.globalAlpha = EXPOSURE.alpha;
  for (let frame = 0; frame < EXPOSURE.frames; frame++) {
    exhaust.update(EXPOSURE.stepS);
    // The flame shrinks from frame to frame, but the last is at 6/7 of the way, about 0.37 before
    // the division. A style with `l` of 4 is scaled to half.
    flame.scale.set(
      0.75,
      0.75,
      lerp(EXPOSURE.longest, EXPOSURE.shortest, frame / EXPOSURE.frames) / Math.sqrt(style.l),
    );
    flame.position.z = 0.06;
    // The core is in the first frame alone, where the sway is zero, so it stays sharp and
    // straight.
    exhaust.nitroCore.visible = frame === 0;
    const sway = EXPOSURE.sway * Math.sin(2.4 * frame) * style.w;
    brush.drawImage(studio.photograph(tilted(flame, PIPE_TILT + sway), VIEW, SIZE, true), 0, 0);
  }
  exhaust.dispose();
}

function scatterBits({ bits, sparks, outside }: FlameStyle, brush: CanvasRenderingContext2D): void {
  // `bits` goes first; `sparks` counts only for a style without them.
  const kind = bits ?? (sparks && 'spark');
  if (!kind) return;
  // Scaled until the strongest channel is 1: (0.5, 0.25, 0) becomes (1, 0.5, 0). The clone keeps
  // the shared style unchanged.
  const colour = outside.clone().multiplyScalar(1 / Math.max(...outside.toArray()));
  Object.assign(brush, { filter: 'none', globalAlpha: 1, lineWidth: 1.5 });
  brush.fillStyle = brush.strokeStyle = colour.getStyle();
  for (const [x, y, size] of BITS) {
    const [long, short] = { petal: [1.2, 0.65], bubble: [1, 1], spark: [1.7, 0.25] }[kind];
    brush.beginPath();
    brush.ellipse(
      x * SIZE.width,
      y * SIZE.height,
      size * long,
      size * short,
      kind === 'petal' ? 9 * y : 1.4 * y - 1,
      0,
      2 * Math.PI,
    );
    if (kind === 'bubble') brush.stroke();
    else brush.fill();
  }
}

/** Light on black becomes colour on nothing. */
function liftOffBlack(brush: CanvasRenderingContext2D): void {
  const image = brush.getImageData(0, 0, SIZE.width, SIZE.height);
  const { data } = image;
  // The strongest channel becomes the opacity and the colour is brightened to match: (102, 34, 0)
  // turns into (255, 85, 0) with alpha 101. The floor of 1 avoids a division by zero and makes
  // black fully transparent.
  for (let at = 0; at < data.length; at += 4) {
    const brightest = Math.max(data[at], data[at + 1], data[at + 2], 1);
    for (let channel = 0; channel < 3; channel++) data[at + channel] *= 255 / brightest;
    data[at + 3] = brightest - 1;
  }
  brush.putImageData(image, 0, 0);
}

export function flamePicture(studio: PictureStudio, code: string): HTMLCanvasElement {
  const style = FLAME_STYLES.get(code);
  if (!style) throw new Error(`There is no flame "${code}"`);
  const [canvas, brush] = makeCanvas(SIZE.width, SIZE.height);
  // The ground must be opaque black, for the light to be added to and then lifted off.
  brush.fillRect(0, 0, SIZE.width, SIZE.height);
  brush.globalCompositeOperation = 'lighter';
  expose(studio, code, style, brush);
  scatterBits(style, brush);
  Object.assign(brush, { filter: `blur(${GLOW.blurPx}px)`, globalAlpha: GLOW.alpha });
  // The canvas is drawn onto itself blurred, which adds the glow around flame and bits.
  brush.drawImage(canvas, 0, 0);
  liftOffBlack(brush);
  Object.assign(brush, { filter: 'none', globalAlpha: 1, globalCompositeOperation: 'source-over' });
  // The pipe comes last, because lifting off the black would make its dark parts transparent. It
  // shares the flame's view and tilt, so the two line up.
  brush.drawImage(studio.photograph(tilted(new PipeTips([PIPE], FULL_SIDES).group), VIEW, SIZE), 0, 0);
  return canvas;
}
