/** A picture larger than the canvas: it is drawn a tile to a frame, oversized, and scaled down into a 2D canvas. */
import { Vector4, type WebGLRenderer } from 'three';
import { forgetPicture } from '../frame/coveredScene';
import type { Game } from '../Game';

/** A part of the full picture, in pixels from its top left. */
export interface SnapTile {
  fullWidth: number;
  fullHeight: number;
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Draws the tile into the bottom left corner of the game's canvas. */
type DrawTile<Data> = (engine: WebGLRenderer, tile: SnapTile) => Data;

const SNAP = { oversize: 1.5, smallestTilePx: 64, mostTiles: 12 } as const;

/** Row by row; none when the canvas is too small for the job. */
function tilesOf(canvas: HTMLCanvasElement, fullWidth: number, fullHeight: number): SnapTile[] {
  const stepX = Math.min(fullWidth, canvas.width);
  const stepY = Math.min(fullHeight, canvas.height);
  const tiles: SnapTile[] = [];
  if (Math.min(stepX, stepY) < SNAP.smallestTilePx) return tiles;
  for (let y = 0; y < fullHeight; y += stepY) {
    for (let x = 0; x < fullWidth; x += stepX) {
      const [width, height] = [Math.min(stepX, fullWidth - x), Math.min(stepY, fullHeight - y)];
      tiles.push({ fullWidth, fullHeight, x, y, width, height });
    }
  }
  return tiles.length <= SNAP.mostTiles ? tiles : [];
}

function drawInCorner<Data>(engine: WebGLRenderer, tile: SnapTile, draw: DrawTile<Data>): Data {
  const viewport = engine.getViewport(new Vector4());
  const scissor = engine.getScissor(new Vector4());
  const scissorTest = engine.getScissorTest();
  const corner = new Vector4(0, 0, tile.width, tile.height).divideScalar(engine.getPixelRatio());
  engine.setViewport(corner);
  engine.setScissor(corner);
  engine.setScissorTest(true);
  try {
    return draw(engine, tile);
  } finally {
    engine.setViewport(viewport);
    engine.setScissor(scissor);
    engine.setScissorTest(scissorTest);
  }
}

/** Answers the picture and what `draw` answered for the last tile; null when it could not be made. */
export function snap<Data>(game: Game, draw: DrawTile<Data>, width: number, height: number) {
  const { canvas, loop, graphics, renderer } = game;
  const tiles = tilesOf(canvas, Math.round(SNAP.oversize * width), Math.round(SNAP.oversize * height));
  const picture = Object.assign(document.createElement('canvas'), { width, height });
  const context = picture.getContext('2d');

  return new Promise<{ canvas: HTMLCanvasElement; data: Data } | null>((resolve) => {
    if (!context || tiles.length === 0) return resolve(null);
    context.imageSmoothingQuality = 'high';
    context.scale(width / tiles[0].fullWidth, width / tiles[0].fullWidth);
    const takeTile = (index: number): void => {
      const tile = tiles[index];
      const { x, y, width: w, height: h } = tile;
      if (canvas.width < w || canvas.height < h) throw new Error('A tela encolheu');
      // The scene has to be drawn again, even behind a screen that lets it rest.
      forgetPicture(loop);
      const data = drawInCorner(renderer.renderer, tile, draw);
      context.drawImage(canvas, 0, canvas.height - h, w, h, x, y, w, h);
      if (index + 1 < tiles.length) queueTile(index + 1);
      else resolve({ canvas: picture, data });
    };
    const queueTile = (index: number): void => {
      graphics.snapJobs.push(() => {
        try {
          takeTile(index);
        } catch (error) {
          console.warn('[foto]', error);
          resolve(null);
        }
      });
    };
    queueTile(0);
  });
}
