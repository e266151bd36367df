/** The picture as the layouts of the name tags see it: where a point over a car stands on screen, and how large. */
import { PerspectiveCamera, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { ScreenBox } from './ScreenBoxes';

/** The height over the road that tells whether a car is in the picture, and whether it is in the middle of it. */
const ANCHOR = 1.6;
const IN_PICTURE = 1.15;
/** The middle of the road, where no name may hide what comes: metres to both sides, and a band of the screen. */
const CENTRE = { deeper: 8, halfWidth: 2.2, perDepth: 0.045, toLeave: 1.25, from: -0.6, to: 0.5 } as const;
/** How high a name and a mark may stand on screen. */
const NAME_PX = { share: 0.045, least: 18, most: 28 } as const;
const MARK_PX = { share: 0.02, least: 12, most: 15 } as const;

const capFor = (screenPx: number, { share, least, most }: Readonly<Record<keyof typeof NAME_PX, number>>): number =>
  clamp(share * screenPx, least, most);

export class TagView {
  aspect = 0;
  namePx = 0;
  markPx = 0;
  /** Metres in a pixel, one metre from the camera. */
  pixel = 0;
  /** Of the point looked at last: its distance, and its place on a screen whose edges are at 1 and −1. */
  distance = 0;
  readonly screen = new Vector3();
  private readonly eye = new Vector3();
  private camera = new PerspectiveCamera();
  private halfAngle = 1;

  /** At the beginning of every layout. */
  open(camera: PerspectiveCamera, screenPx: number): void {
    this.camera = camera;
    camera.updateMatrixWorld();
    this.aspect = camera.aspect;
    this.halfAngle = Math.tan((camera.fov * Math.PI) / 360) / camera.zoom;
    this.pixel = (2 * this.halfAngle) / screenPx;
    this.namePx = capFor(screenPx, NAME_PX);
    this.markPx = capFor(screenPx, MARK_PX);
  }

  lookAt(place: Vector3, height: number): void {
    const { eye, screen, camera } = this;
    eye.copy(place);
    eye.y += height;
    eye.applyMatrix4(camera.matrixWorldInverse);
    this.distance = eye.length();
    screen.copy(eye).applyMatrix4(camera.projectionMatrix);
  }

  /** Looks at the car there, and answers whether it is in the picture. */
  sees(place: Vector3): boolean {
    this.lookAt(place, ANCHOR);
    return this.eye.z < 0 && Math.abs(this.screen.x) < IN_PICTURE && Math.abs(this.screen.y) < IN_PICTURE;
  }

  /** After `sees`. A car that was in the middle has farther to go to leave it. */
  inCentre(wasIn: boolean): boolean {
    const depth = -this.eye.z;
    const halfWidth = Math.max(CENTRE.halfWidth, CENTRE.perDepth * depth) * (wasIn ? CENTRE.toLeave : 1);
    const { y } = this.screen;
    return depth > CENTRE.deeper && Math.abs(this.eye.x) < halfWidth && y > CENTRE.from && y < CENTRE.to;
  }

  /** What a plate of that size covers, with its middle `height` metres over the place. */
  frame(place: Vector3, height: number, width: number, rowHeight: number, out: ScreenBox): void {
    this.lookAt(place, height);
    const perMetre = 1 / (2 * this.distance * this.halfAngle);
    out.x = this.screen.x;
    out.y = this.screen.y;
    out.halfWidth = (width * perMetre) / this.aspect;
    out.halfHeight = rowHeight * perMetre;
  }
}
