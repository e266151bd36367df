/** The canvases behind the name tags, and the diamond that all far cars share. */
import { CanvasTexture, SRGBColorSpace } from 'three';
import { once } from '@/base/loading/once';
import { fillPolygon } from '@/render/textures/brush';
import { makeCanvas } from '@/render/textures/canvasTextures';

export type PlateTexture = CanvasTexture<HTMLCanvasElement>;

export const PLATE_PX = { width: 420, compact: 64, full: 120 } as const;

const MARK_PX = 32;
/** Half the height of each diamond, and its half width as a share of that. */
const MARK = {
  edge: { half: 15.5, slim: 0.72, color: 'rgba(8, 12, 24, 0.85)' },
  face: { half: 12.5, slim: 0.7, color: '#ffffff' },
} as const;

/** The caller owns it. */
export function plateTexture(heightPx: number, widthPx: number = PLATE_PX.width): PlateTexture {
  const texture = new CanvasTexture(makeCanvas(widthPx, heightPx)[0]);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/** Its face is white, so that every tag can tint it. */
export const markTexture = once(() => {
  const texture = plateTexture(MARK_PX, MARK_PX);
  const context = texture.image.getContext('2d');
  for (const { half, slim, color } of [MARK.edge, MARK.face]) {
    // biome-ignore format: clockwise from the top
    const outline = [[0, -half], [half * slim, 0], [0, half], [-half * slim, 0]] as const;
    if (context) fillPolygon(context, color, outline, [MARK_PX / 2, MARK_PX / 2]);
  }
  return texture;
});
