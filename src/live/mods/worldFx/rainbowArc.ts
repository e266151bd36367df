/** A rainbow that stands on the horizon, always as far away. */
import { AdditiveBlending, CanvasTexture, Mesh, MeshBasicMaterial, PlaneGeometry, SRGBColorSpace } from 'three';
import { makeCanvas } from '@/render/textures/canvasTextures';

export const ARC_OPACITY = { usual: 0.5, soft: 0.3 } as const;

/**
 * The bands are 14 pixels wide and 13 apart, so neighbours overlap by one and leave no gap. The
 * outermost reaches 236 + 7 = 243 pixels, inside the height of 256.
 */
const PICTURE = { width: 512, height: 256, lineWidth: 14, radius: 236, apart: 13, feet: 96 } as const;
const BANDS = ['#ff3d6e', '#ff8a3d', '#ffd23a', '#6dff7a', '#3dd6ff', '#5a7bff', '#b47bff'] as const;
/**
 * Twice as wide as high, like the picture, so that the arc stays round.
 */
const PLACE = { width: 420, height: 210, y: 4, z: -520 } as const;

function arcTexture(): CanvasTexture {
  const [canvas, context] = makeCanvas(PICTURE.width, PICTURE.height);
  context.lineWidth = PICTURE.lineWidth;
  for (const [k, band] of BANDS.entries()) {
    context.strokeStyle = band;
    context.beginPath();
    context.arc(PICTURE.width / 2, PICTURE.height, PICTURE.radius - PICTURE.apart * k, Math.PI, 2 * Math.PI);
    context.stroke();
  }
  fadeFeet(context);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/**
 * Has to run after the bands are drawn, since it erases by the gradient's alpha: nothing at row
 * 160, everything at row 256. The usual drawing mode is restored at the end.
 */
function fadeFeet(context: CanvasRenderingContext2D): void {
  const { width, height, feet } = PICTURE;
  const fade = context.createLinearGradient(0, height - feet, 0, height);
  fade.addColorStop(0, 'rgba(0,0,0,0)');
  fade.addColorStop(1, 'rgba(0,0,0,1)');
  context.globalCompositeOperation = 'destination-out';
  context.fillStyle = fade;
  context.fillRect(0, height - feet, width, feet);
  context.globalCompositeOperation = 'source-over';
}

export function rainbowArc(): Mesh<PlaneGeometry, MeshBasicMaterial> {
  const light = new MeshBasicMaterial({
    map: arcTexture(),
    transparent: true,
    opacity: ARC_OPACITY.usual,
    blending: AdditiveBlending,
    depthWrite: false,
    fog: false,
    toneMapped: false,
  });
  const arc = new Mesh(new PlaneGeometry(PLACE.width, PLACE.height), light);
  arc.name = 'live-rainbow';
  arc.position.set(0, PLACE.y, PLACE.z);
  // Draws it before see-through things of the default order, such as the neon rain and the embers.
  arc.renderOrder = -2;
  return arc;
}
