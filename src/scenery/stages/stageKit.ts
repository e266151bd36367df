/**
 * What the menu's small 3D scenes share: white light textures for a material to tint, an item's badge, and ways to
 * put things where the page wants them.
 */
import {
  AdditiveBlending,
  Box2,
  Float32BufferAttribute,
  MathUtils,
  type Object3D,
  type PerspectiveCamera,
  Plane,
  PlaneGeometry,
  Raycaster,
  type Texture,
  Vector2,
  type Vector2Like,
  Vector3,
} from 'three';
import { cssColor } from '@/base/cssColor';
import { clamp } from '@/base/maths';
import { colourTexture, makeCanvas } from '@/render/textures/canvasTextures';
import { GradTex, radialTexture } from '@/render/textures/GradTex';

type PageRect = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

export interface StageView {
  camera: PerspectiveCamera;
  /** The stage's width in layout pixels. */
  W: number;
  /** The stage's height in layout pixels. */
  H: number;
}

interface SlotFit {
  host: PageRect;
  slot: PageRect;
  /** The object's own bounds. */
  box: readonly [x0: number, x1: number, y0: number, y1: number, z0: number, z1: number];
  /** The object is put no farther back than this. */
  zLimit?: number;
  /** The share of the slot that it takes. */
  fill?: number;
}

const GLOW_PX = 64;
const STRIP = { width: 4, height: 64 } as const;
const BEAM = { width: 64, height: 128, alpha: 210, fade: 1.6, tipFade: 6, focus: 3.2, focusAtTip: 4 } as const;
/** The share of a shaft's height in which it comes up. */
const SHAFT_FOOT = 0.12;
const BADGE = { px: 128, iconPx: 84, centre: '#2a2140', rim: '#0d0b14' } as const;
const FIT = {
  zLimit: -3.6,
  fill: 0.94,
  footPx: 4,
  firstGuessUp: 0.18,
  marginM: 0.15,
  rounds: 3,
  smallest: 0.15,
  largest: 3,
} as const;
const FLOOR = new Plane(new Vector3(0, 1, 0), 0);

/** For a material that adds its light to whatever is behind it, and hides nothing. */
export const ADDED_LIGHT = { blending: AdditiveBlending, transparent: true, depthWrite: false } as const;

const white = (at: number, alpha: number) => [at, `rgba(255,255,255,${alpha})`] as const;

/** For halos and pools of light. */
export function softGlowTexture(): Texture {
  return radialTexture(GLOW_PX, [white(0, 0.55), white(0.45, 0.18), white(1, 0)]);
}

/** For shafts of light; brightest at the top. */
export function glowStripTexture(): Texture {
  const stops = [white(0, 0.9), white(0.5, 0.3), white(1, 0)];
  return new GradTex(STRIP.width, STRIP.height).linear(0, 0, 0, STRIP.height, stops).texture(true);
}

/** A beam that fades and narrows upwards. */
export function stageBeamTexture(): Texture {
  const { width, height } = BEAM;
  const [canvas, context] = makeCanvas(width, height);
  const image = context.createImageData(width, height);
  image.data.fill(255);
  for (let y = 0; y < height; y++) {
    const down = y / (height - 1);
    const strength = down ** BEAM.fade * Math.min(1, BEAM.tipFade * down);
    const focus = BEAM.focus + BEAM.focusAtTip * (1 - down);
    for (let x = 0; x < width; x++) {
      const across = (2 * x) / (width - 1) - 1;
      image.data[4 * (y * width + x) + 3] = Math.round(BEAM.alpha * strength * Math.exp(-focus * across ** 2));
    }
  }
  context.putImageData(image, 0, 0);
  return colourTexture(canvas);
}

/** For a shaft of light: a square that stands on its origin, and is dark at its very foot so that no edge shows there. */
export function shaftShape(): PlaneGeometry {
  const shape = new PlaneGeometry(1, 1, 1, 2).translate(0, 0.5, 0);
  const { position } = shape.attributes;
  const colours = new Float32BufferAttribute(new Float32Array(3 * position.count).fill(1), 3);
  for (let vertex = 0; vertex < position.count; vertex++) {
    if (position.getY(vertex) === 0) colours.setXYZ(vertex, 0, 0, 0);
    else if (position.getY(vertex) < 1) position.setY(vertex, SHAFT_FOOT);
  }
  return shape.setAttribute('color', colours);
}

/** `svg` is one of the game's own icons. One that does not load leaves the badge empty. */
export async function iconTexture(svg: string, colour: number): Promise<Texture> {
  const { px, iconPx } = BADGE;
  const [canvas, context] = makeCanvas(px, px);
  const backing = context.createRadialGradient(64, 56, 4, 64, 64, 70);
  backing.addColorStop(0, BADGE.centre);
  backing.addColorStop(1, BADGE.rim);
  context.fillStyle = backing;
  context.fillRect(0, 0, px, px);

  const opening = `<svg xmlns="http://www.w3.org/2000/svg" width="${iconPx}" height="${iconPx}" color="${cssColor(colour)}"`;
  // An attribute that is there twice would make the image invalid.
  const sized = svg.replace(
    /<svg([^>]*)/,
    (_, own: string) => opening + own.replace(/\s(xmlns|width|height|color)="[^"]*"/g, ''),
  );
  const icon = new Image();
  icon.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(sized)}`;
  const inset = (px - iconPx) / 2;
  await icon
    .decode()
    .then(() => context.drawImage(icon, inset, inset, iconPx, iconPx))
    .catch(() => {});
  return colourTexture(canvas);
}

/** Turns about the vertical only, so that a flat shaft of light faces the camera and stays upright. */
export function faceYaw({ position, rotation }: Object3D, target: Object3D): void {
  rotation.set(0, Math.atan2(target.position.x - position.x, target.position.z - position.z), 0);
}

/** An `offset` of (W / 2 − x, H / 2 − y) draws the target at the pixel (x, y). */
export function aimCamera({ camera, W, H }: StageView, target: Vector3, offset: Vector2Like): void {
  camera.lookAt(target);
  if (Math.abs(offset.x) + Math.abs(offset.y) > 0.5) camera.setViewOffset(W, H, offset.x, offset.y, W, H);
  else camera.clearViewOffset();
  camera.updateProjectionMatrix();
}

function floorAt({ camera, W, H }: StageView, x: number, y: number, zLimit: number): Vector3 {
  const picker = new Raycaster();
  picker.setFromCamera(new Vector2((2 * x) / W - 1, 1 - (2 * y) / H), camera);
  const { ray } = picker;
  const hit = ray.intersectPlane(FLOOR, new Vector3());
  return hit && hit.z >= zLimit ? hit : ray.at(Math.max(1, (zLimit - ray.origin.z) / ray.direction.z), new Vector3());
}

function pixelOf({ camera, W, H }: StageView, point: Vector3): Vector2 {
  const { x, y } = point.clone().project(camera);
  return new Vector2(((1 + x) * W) / 2, ((1 - y) * H) / 2);
}

function screenBounds(view: StageView, object: Object3D, box: SlotFit['box']): Box2 {
  const bounds = new Box2();
  object.updateWorldMatrix(true, false);
  for (let corner = 0; corner < 8; corner++) {
    const point = new Vector3(box[corner & 1], box[2 + ((corner >> 1) & 1)], box[4 + (corner >> 2)]);
    bounds.expandByPoint(pixelOf(view, point.applyMatrix4(object.matrixWorld)));
  }
  return bounds;
}

/** Stands the object on the floor so that it fills an element of the page, and answers its scale. */
export function fitToSlot(
  view: StageView,
  object: Object3D,
  { host, slot, box, zLimit = FIT.zLimit, fill = FIT.fill }: SlotFit,
): number {
  const { camera, H } = view;
  const centreX = slot.left - host.left + slot.width / 2;
  const footY = slot.top - host.top + slot.height - FIT.footPx;
  camera.updateMatrixWorld();
  object.position.copy(floorAt(view, centreX, footY - FIT.firstGuessUp * slot.height, zLimit));
  const metresPerPixel =
    (2 * camera.position.distanceTo(object.position) * Math.tan(MathUtils.degToRad(camera.fov / 2))) / H;
  let scale = (slot.width * metresPerPixel) / (box[1] - box[0] + FIT.marginM);

  // Moving the object changes its size on screen and the other way round, so the two are settled in turns.
  for (let round = 0; round < FIT.rounds; round++) {
    object.scale.setScalar(scale);
    const size = screenBounds(view, object, box).getSize(new Vector2());
    const room = fill * Math.min(slot.width / Math.max(1, size.x), slot.height / Math.max(1, size.y));
    scale = clamp(scale * room, FIT.smallest, FIT.largest);
    object.scale.setScalar(scale);
    const { min, max } = screenBounds(view, object, box);
    const origin = pixelOf(view, object.position);
    object.position.copy(floorAt(view, origin.x + centreX - (min.x + max.x) / 2, origin.y + footY - max.y, zLimit));
  }
  return scale;
}
