// Gives Node a real 2D canvas, so that code which paints its textures runs in tests and benchmarks without a page.
import { createCanvas, DOMMatrix, ImageData, Path2D } from '@napi-rs/canvas';

const DEFAULT_CANVAS = { width: 300, height: 150 } as const;

export function installCanvas(): void {
  const page: Partial<Document> = globalThis.document ?? {};
  const createOther = page.createElement?.bind(page);
  const createElement = (tag: string) =>
    tag === 'canvas' ? createCanvas(DEFAULT_CANVAS.width, DEFAULT_CANVAS.height) : createOther?.(tag);
  Object.assign(page, { createElement });
  if (!globalThis.document) Object.assign(globalThis, { document: page });
  Object.assign(globalThis, { DOMMatrix, ImageData, Path2D });
}
