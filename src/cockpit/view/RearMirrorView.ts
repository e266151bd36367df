/**
 * What the mirrors of a cabin show: one camera at the back of the roof, drawn now and then into one small picture, of
 * which each glass shows its own window.
 */
import {
  type BufferGeometry,
  type Matrix4,
  MeshBasicMaterial,
  PerspectiveCamera,
  Texture,
  Vector3,
  type WebGLRenderTarget,
} from 'three';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import type { GameRenderer } from '@/render/GameRenderer';
import { createViewTarget } from '@/render/viewTarget';
import type { CabinDetail } from '../interior/interiorRecords';
import { leanWithRoad } from './carSpace';

export interface MirrorQuality {
  /** Pixels. */
  readonly w: number;
  readonly h: number;
  /** Drawn in one frame of so many. */
  readonly every: number;
  /** Metres of road that are drawn, and the far plane. */
  readonly reach: number;
  readonly far: number;
  /** The car's own body shows. */
  readonly self: boolean;
}

const QUALITY: Readonly<Record<CabinDetail, MirrorQuality | null>> = {
  high: { w: 512, h: 160, every: 2, reach: 170, far: 320, self: true },
  mid: { w: 320, h: 100, every: 4, reach: 100, far: 130, self: false },
  low: null,
};

/** While the player looks into the mirror of a cabin that has no live one. */
export const GLANCE_QUALITY: MirrorQuality = { w: 256, h: 80, every: 2, reach: 100, far: 130, self: false };

/** What each glass shows of the picture: from and to across, from and to upwards. */
export const MIRROR_UV = {
  inner: [0.2, 0.8, 0.14, 0.9],
  left: [0.64, 1, 0.1, 0.86],
  right: [0, 0.36, 0.1, 0.86],
} as const;

const LENS = { fovDeg: 24, nearM: 0.3 } as const;
/** Below the roof; behind the eye at the least, and behind the roof's end; and the point it looks at. */
const MOUNT = { belowRoofM: 0.07, behindEyeM: 0.12, behindRoofM: 0.05, lookDownM: 0.5, lookBackM: 12 } as const;
const TINT = [0.84, 0.86, 0.9] as const;

export function rearMirrorQuality(detail: CabinDetail): MirrorQuality | null {
  return QUALITY[detail];
}

const look = new Vector3();

export class RearMirrorView {
  readonly camera: PerspectiveCamera;
  readonly target: WebGLRenderTarget;
  private frame = 0;
  /** In the car's frame. */
  private readonly local: Vector3;
  private readonly look: Vector3;

  constructor(
    renderer: GameRenderer,
    readonly q: MirrorQuality,
    { roofY, dy, eye }: CabinFrame,
    roofRearZ: number,
  ) {
    const z = Math.max(roofRearZ, eye.z + MOUNT.behindEyeM) + MOUNT.behindRoofM;
    this.local = new Vector3(0, roofY + dy - MOUNT.belowRoofM, z);
    this.look = new Vector3(0, roofY + dy - MOUNT.lookDownM, z + MOUNT.lookBackM);
    this.camera = new PerspectiveCamera(LENS.fovDeg, q.w / q.h, LENS.nearM, q.far);
    this.target = createViewTarget(renderer, q.w, q.h);
  }

  /** Once a frame: whether this is one to draw. */
  due(): boolean {
    this.frame++;
    return this.frame % this.q.every === 0;
  }

  place(car: Matrix4): void {
    const { camera } = this;
    camera.position.copy(this.local).applyMatrix4(car);
    camera.lookAt(look.copy(this.look).applyMatrix4(car));
    leanWithRoad(camera.position, camera.quaternion);
  }

  dispose(): void {
    this.target.dispose();
  }
}

/** A mirror shows things the wrong way round. */
export function fitMirrorUv({ attributes: { uv } }: BufferGeometry, window: readonly number[]): void {
  const [u0, u1, v0, v1] = window;
  for (let i = 0; i < uv.count; i++) uv.setXY(i, u1 - uv.getX(i) * (u1 - u0), v0 + uv.getY(i) * (v1 - v0));
  uv.needsUpdate = true;
}

/**
 * What a glass wears while it shows such a picture. `finished` says that the picture holds finished colours, which must
 * come out of the frame's own finishing as they went in.
 */
export function mirrorImageMaterial(finished: boolean): MeshBasicMaterial {
  const material = new MeshBasicMaterial({ name: 'interior:mirror', map: new Texture(), fog: false });
  material.color.setRGB(...TINT);
  material.toneMapped = !finished;
  // The library's own way to decode a texture in the shader.
  if (finished) material.defines = { DECODE_VIDEO_TEXTURE: '' };
  return material;
}
