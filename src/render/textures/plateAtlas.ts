/** Sixteen number plates in one texture, which all traffic shares. */
import type { CanvasTexture } from 'three';
import { lcgRandom, type Random } from '@/base/seededGenerators';
import { type Context2d, fillRect, verticalFade } from './brush';
import { atlasTexture, halveCanvas, leaveToGpu, makeCanvas } from './canvasTextures';

const PLATE = { width: 256, height: 80, columns: 4, rows: 4, seed: 77, grimeFrom: 44 } as const;
const LETTERS = 'ABCDEFGHJKLMNPRSTUVWXYZ';
/** L is a letter, 0 a digit. */
const PATTERN = 'LLL 0L00';

/**
 * Undefined until plateAtlasTexture first runs. The flag outlives the canvas, so a later repaint
 * can tell which size to give.
 */
let atlas: { texture: CanvasTexture<HTMLCanvasElement>; halved: boolean } | undefined;

function plateText(random: Random): string {
  return PATTERN.replace(/[L0]/g, (kind) =>
    kind === 'L' ? LETTERS[Math.floor(LETTERS.length * random())] : String(Math.floor(10 * random())),
  );
}

function backgroundAt(age: number): string {
  if (age < 0.5) return '#e9ecef';
  return age < 0.8 ? '#dcdcd4' : '#cfcab8';
}

function paintPlate(context: Context2d, random: Random, x: number, y: number): void {
  const { width, height, grimeFrom } = PLATE;
  // One draw ages the whole plate, choosing both its background and its dirt: 0.6 gives '#dcdcd4'
  // and grime that deepens to an opacity of 0.31. The text then takes seven more draws, so an
  // extra draw here would change every later plate.
  const age = random();
  fillRect(context, backgroundAt(age), x, y, width, height);
  fillRect(context, '#1b3f8f', x, y, width, 18);
  context.strokeRect(x + 2, y + 2, width - 4, height - 4);
  context.fillStyle = '#16181c';
  // Font, alignment, baseline and outline style come from paintPlates, which must set them first;
  // only the fill is set here.
  context.fillText(plateText(random), x + width / 2, y + 50);
  const dirt = `rgba(60, 50, 40, ${0.1 + 0.35 * age})`;
  const grime = verticalFade(context, y + grimeFrom, height - grimeFrom, 'rgba(60, 50, 40, 0)', dirt);
  fillRect(context, grime, x, y + grimeFrom, width, height - grimeFrom);
}

function paintPlates(): HTMLCanvasElement {
  const { width, height, columns, rows, seed } = PLATE;
  const random = lcgRandom(seed);
  const [canvas, context] = makeCanvas(width * columns, height * rows);
  context.strokeStyle = '#222';
  context.lineWidth = 4;
  context.font = '800 40px Consolas, "Courier New", monospace';
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  // Fills row by row: plate 6 lands in column 2 of row 1, at x 512 and y 80.
  for (let plate = 0; plate < columns * rows; plate++) {
    paintPlate(context, random, (plate % columns) * width, Math.floor(plate / columns) * height);
  }
  return canvas;
}

export function plateAtlasTexture(): CanvasTexture<HTMLCanvasElement> {
  // The seed makes every repaint the same picture. The callback reads the flag when it runs, not
  // now, so an atlas halved in the meantime comes back at half size.
  const texture = leaveToGpu(atlasTexture(paintPlates()), () => {
    return atlas?.halved ? halveCanvas(paintPlates()) : paintPlates();
  });
  atlas = { texture, halved: false };
  return texture;
}

/** Shrinks the atlas in use for low scenery, once. */
export function halvePlateAtlas(): void {
  // A call before there is an atlas is not remembered: one made later starts at full size.
  if (!atlas || atlas.halved) return;
  const { texture } = atlas;
  // The flag changes only after this line, so if reading the image has to repaint it, the painting
  // is full size and gets halved just once.
  texture.image = halveCanvas(texture.image);
  atlas.halved = true;
  // The GPU copy has a fixed size: it must go before the smaller image can be uploaded.
  texture.dispose();
  texture.needsUpdate = true;
}
