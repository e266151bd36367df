/** The road's camera, and the way from a point of the screen into the scene: every sign stands behind its own cell. */
import { MathUtils, type PerspectiveCamera, Vector3 } from 'three';
import { screenBox } from '@/base/dom/screenBox';

export interface Aim {
  fov: number;
  near: number;
  far: number;
  /** How steeply the camera looks down, in degrees. */
  pitch: number;
  focus: { x: number; z: number };
  /** Where the focus shows, in pixels. */
  at: { x: number; y: number };
}

export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** A ray that hardly meets its plane would end beyond all numbers. */
const LEAST_SLOPE = { depth: 1e-6, ground: 1e-4 } as const;
const LEAST_SCALE = 0.001;
const FIRST_SCALE = 27.5;

export class RoadView {
  /** The canvas, in pixels. */
  W = 1;
  H = 1;
  /** Pixels to a unit of the scene at the camera's focus. */
  k0 = FIRST_SCALE;
  readonly right = new Vector3();
  readonly up = new Vector3();
  private readonly ahead = new Vector3();
  private readonly way = new Vector3();
  private readonly near = new Vector3();
  private readonly far = new Vector3();

  constructor(
    readonly host: Element,
    readonly camera: PerspectiveCamera,
  ) {}

  /** The element's box, measured from the corner of the canvas. */
  boxOf(element: Element): Box {
    const { left, top } = screenBox(this.host);
    const box = screenBox(element);
    return { left: box.left - left, top: box.top - top, right: box.right - left, bottom: box.bottom - top };
  }

  /** Looks at the focus from as far as makes one unit there `k0` pixels long. */
  aim({ fov, near, far, pitch, focus, at }: Aim): void {
    const { camera, W, H } = this;
    const distance = H / (2 * this.k0 * Math.tan(MathUtils.degToRad(fov / 2)));
    const slope = MathUtils.degToRad(pitch);
    camera.fov = fov;
    camera.near = near;
    camera.far = far;
    camera.position.set(focus.x, distance * Math.sin(slope), focus.z + distance * Math.cos(slope));
    camera.lookAt(focus.x, 0, focus.z);
    camera.setViewOffset(W, H, W / 2 - at.x, H / 2 - at.y, W, H);
    camera.updateMatrixWorld();
    camera.matrixWorld.extractBasis(this.right, this.up, this.ahead);
  }

  private lookThrough(x: number, y: number): Vector3 {
    const { way, camera, W, H } = this;
    return way
      .set((x / W) * 2 - 1, 1 - (y / H) * 2, 0.5)
      .unproject(camera)
      .sub(camera.position);
  }

  private reach(target: Vector3, times: number): Vector3 {
    return target.copy(this.camera.position).addScaledVector(this.way, times);
  }

  /** Under a point of the screen, at the depth z. */
  onDepth(x: number, y: number, z: number, target: Vector3): Vector3 {
    const slope = this.lookThrough(x, y).z;
    const steep = Math.abs(slope) < LEAST_SLOPE.depth ? LEAST_SLOPE.depth : slope;
    return this.reach(target, (z - this.camera.position.z) / steep);
  }

  /** Under a point of the screen, on the ground; above the horizon that is very far away. */
  onGround(x: number, y: number, target: Vector3): Vector3 {
    const slope = Math.min(this.lookThrough(x, y).normalize().y, -LEAST_SLOPE.ground);
    return this.reach(target, -this.camera.position.y / slope);
  }

  /** Under a point of the screen, on the plane through `anchor` that faces the camera. */
  onFacing(x: number, y: number, anchor: Vector3, target: Vector3): Vector3 {
    const { ahead, camera } = this;
    const depth = this.near.copy(anchor).sub(camera.position).dot(ahead);
    return this.reach(target, depth / this.lookThrough(x, y).dot(ahead));
  }

  /** From the scene to the screen, in pixels. */
  toScreen(point: Vector3, target: Vector3): Vector3 {
    target.copy(point).project(this.camera);
    return target.set(((target.x + 1) / 2) * this.W, ((1 - target.y) / 2) * this.H, 0);
  }

  /** Pixels to a unit along x at a point of the scene. */
  scaleAt(x: number, y: number, z: number): number {
    const { near, far } = this;
    this.toScreen(far.set(x, y, z), near);
    this.toScreen(far.set(x + 1, y, z), far);
    return Math.max(LEAST_SCALE, near.distanceTo(far));
  }

  /** The x under a column of the screen, at a height and a depth. */
  xUnder(screenX: number, y: number, z: number): number {
    const { x } = this.camera.position;
    return x + (screenX - this.W / 2) / this.scaleAt(x, y, z);
  }
}
