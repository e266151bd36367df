/** What the joke hammer looks like on the road, and the plate over whoever it has struck. */
import {
  BoxGeometry,
  CanvasTexture,
  Color,
  Group,
  Mesh,
  MeshBasicMaterial,
  SpriteMaterial,
  SRGBColorSpace,
} from 'three';
import { once } from '@/base/loading/once';
import { makeCanvas } from '@/render/textures/canvasTextures';

const SCALE = 1.4;
const PLATE = { width: 256, height: 96, box: [8, 14, 240, 68], corner: 16, text: [128, 50] } as const;

/**
 * Shared by all hammers, so removing one must not dispose of these. The handle reaches from −0.4
 * to 1.1, the middle of the head, which puts the origin near its lower end: a turned hammer swings
 * about the grip.
 */
const hammerParts = once(() => ({
  head: new BoxGeometry(1.5, 0.75, 0.75).translate(0, 1.1, 0),
  handle: new BoxGeometry(0.22, 1.5, 0.22).translate(0, 0.35, 0),
  red: new MeshBasicMaterial({ color: new Color(1.8, 0.25, 0.25) }),
  wood: new MeshBasicMaterial({ color: '#6b4426' }),
}));

export function hammerMesh(): Group {
  const { head, handle, red, wood } = hammerParts();
  const hammer = new Group().add(new Mesh(head, red), new Mesh(handle, wood));
  hammer.scale.setScalar(SCALE);
  return hammer;
}

/**
 * Drawn once, at the first plate, and then used by all of them.
 */
const banTexture = once(() => {
  const [canvas, context] = makeCanvas(PLATE.width, PLATE.height);
  context.fillStyle = 'rgba(160,10,20,0.92)';
  context.beginPath();
  context.roundRect(...PLATE.box, PLATE.corner);
  context.fill();
  context.fillStyle = 'white';
  context.font = '900 46px Segoe UI, Roboto, sans-serif';
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.fillText('🔨 BAN', ...PLATE.text);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
});

/**
 * Each call answers a new material, so one plate can be faded or disposed of without touching the
 * others; disposing of it leaves the shared picture in place.
 */
export function banTagMaterial(): SpriteMaterial {
  return new SpriteMaterial({ map: banTexture(), transparent: true, depthWrite: false, fog: false });
}
