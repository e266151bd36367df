// A canvas over the whole window, for scenes that show one thing without the game around it.
import { ACESFilmicToneMapping, WebGLRenderer } from 'three';
import { installWorldBend } from '@/render/bend/installWorldBend';

let canvas: HTMLCanvasElement | undefined;
let renderer: WebGLRenderer | undefined;

/** The page's one stage canvas: for a 2D context, or for a renderer of the scene's own. */
export function stageCanvas(): HTMLCanvasElement {
  if (canvas) return canvas;
  document.getElementById('app')?.remove();
  canvas = document.body.appendChild(document.createElement('canvas'));
  canvas.width = innerWidth;
  canvas.height = innerHeight;
  canvas.style.cssText = 'position:fixed;inset:0;width:100%;height:100%;background:#08090a';
  return canvas;
}

/** In the place of the page, for what makes a canvas of its own. */
export function emptyPage(): HTMLElement {
  const host = document.createElement('div');
  host.style.cssText = 'position:fixed;inset:0';
  document.body.replaceChildren(host);
  return host;
}

/**
 * A renderer on the stage canvas with the game's shading and none of its effects. It is kept, so that a reusable scene
 * compiles its shaders once.
 */
export function plainRenderer(): WebGLRenderer {
  if (renderer) return renderer;
  installWorldBend();
  renderer = new WebGLRenderer({ canvas: stageCanvas(), antialias: true });
  renderer.toneMapping = ACESFilmicToneMapping;
  renderer.setSize(innerWidth, innerHeight, false);
  return renderer;
}

const CELL_GAP_PX = 2;

/** The renderer draws only into one of so many equal cells, counted from the upper left. Answers the cell's aspect. */
export function drawIntoCell(engine: WebGLRenderer, nth: number, columns: number, rows: number): number {
  const [width, height] = [Math.floor(innerWidth / columns), Math.floor(innerHeight / rows)];
  const [x, y] = [(nth % columns) * width, innerHeight - (Math.floor(nth / columns) + 1) * height];
  engine.setViewport(x, y, width - CELL_GAP_PX, height - CELL_GAP_PX);
  engine.setScissor(x, y, width - CELL_GAP_PX, height - CELL_GAP_PX);
  engine.setScissorTest(true);
  return width / height;
}
