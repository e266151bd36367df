/** The materials that only traffic uses, apart from its lamps. All are shared and live as long as the page. */
import { MeshBasicMaterial, MeshPhysicalMaterial, MeshStandardMaterial } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { bareMat, coatedMat, withPolyOffset } from '@/cars/paint/carMaterials';
import { paintedTexture } from '@/cars/paint/paintedTexture';
import { fillPolygon } from '@/render/textures/brush';
import { glowTexture } from '@/render/textures/glowTextures';

type Pen = CanvasRenderingContext2D;

const LETTERING_FONT = '"Barlow Condensed", "Arial Narrow", Arial, sans-serif';
const LIVERY_BLUE = '#1d3f8f';

/** Stands on every painted surface of a template; each car replaces it with its own paint. */
export const paintSlotMat = new MeshPhysicalMaterial({ color: 0x888888 });

export const shadowMat = withPolyOffset(
  new MeshBasicMaterial({ map: glowTexture(), color: 0x000000, opacity: 0.75, transparent: true, depthWrite: false }),
  2,
);

export const policeWhiteMat = coatedMat(0xf0f1ee, 0.2, 0.35, { clearcoatRoughness: 0.06 });
export const policeLampMat = bareMat(0xc9d0da, 0.3, 0.15);
export const policeStripeMat = bareMat(0x1d3f8f, 0.1, 0.5);
export const truckFrameMat = bareMat(0x9aa0a8, 0.7, 0.35);

const letterMats = new Map<string, MeshStandardMaterial>();
let liveryMat: MeshStandardMaterial | null = null;

function stickerMat(width: number, height: number, alphaTest: number, roughness: number, paint: (pen: Pen) => void) {
  const map = paintedTexture(width, height, 8, paint);
  return new MeshStandardMaterial({ map, transparent: true, alphaTest, roughness, metalness: 0.05 });
}

/** The word on a cruiser's doors and boot. */
export function policeLetterMat(color = '#10204a'): MeshStandardMaterial {
  return getOrMake(letterMats, color, () =>
    stickerMat(512, 128, 0.35, 0.5, (pen) => {
      pen.font = `900 92px ${LETTERING_FONT}`;
      pen.textAlign = 'center';
      pen.textBaseline = 'middle';
      pen.fillStyle = color;
      pen.fillText('POLÍCIA', 256, 68, 480);
    }),
  );
}

// biome-ignore format: a polygon reads best as one line
function paintLivery(pen: Pen): void {
  fillPolygon(pen, LIVERY_BLUE, [[0, 196], [700, 196], [1024, 60], [1024, 110], [740, 232], [0, 232]]);
  fillPolygon(pen, '#e0a21a', [[0, 176], [690, 176], [1024, 34], [1024, 52], [700, 188], [0, 188]]);
  pen.font = `italic 900 104px ${LETTERING_FONT}`;
  pen.fillStyle = LIVERY_BLUE;
  pen.fillText('VODAZIROZ', 40, 130, 600);
  pen.font = `700 40px ${LETTERING_FONT}`;
  pen.fillStyle = '#3a4250';
  pen.fillText('LOGÍSTICA · CARGA SECA', 46, 166, 560);
}

/** The haulier's name and swoosh on the sides of a truck. */
export function truckLiveryMat(): MeshStandardMaterial {
  liveryMat ??= stickerMat(1024, 256, 0.3, 0.55, paintLivery);
  return liveryMat;
}
