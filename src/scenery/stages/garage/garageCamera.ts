/** Where the showroom's camera stands for what the shop shows, and how it flies from one corner to another. */
import { MathUtils, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { StageFrame, StageSlot } from '@/shop/showcase/showcaseLayout';
import type { ShopPane } from '@/shop/showcase/showcaseState';
import { CAR_PLACES, cornerX } from './garageCorners';

/** What decides where the camera stands. */
export interface GarageView {
  /** The view's width in layout pixels. */
  W: number;
  /** The view's height in layout pixels. */
  H: number;
  cat: ShopPane;
  /** The part that is tried on. */
  pv: string | null;
  /** The pane's slot for the car, and the free area beside an open sheet. */
  stageR: StageSlot | null;
  focusR: StageFrame | null;
  /** How far the player has turned the car, raised the camera and moved it away. */
  uAz: number;
  uEl: number;
  uZoom: number;
  carLen: number;
  carH: number;
}

export interface CameraPose {
  readonly at: Vector3;
  readonly look: Vector3;
}

const LYING_FROM = 1.2;
const FOV = { lying: 34, upright: 44 } as const;

/** Around the car, from its right side to its rear and to its front. */
// biome-ignore format: a table
const PART_POSES: Readonly<Record<string, { azimuth: number; height: number; look: number }>> = {
  rim:         { azimuth: 1.57, height: 0.55, look: 0.45 },
  skirts:      { azimuth: 1.57, height: 0.7,  look: 0.5 },
  exhaustSide: { azimuth: 1.4,  height: 0.6,  look: 0.45 },
  wing:        { azimuth: 2.4,  height: 1.45, look: 0.9 },
  trail:       { azimuth: 2.5,  height: 1.2,  look: 0.7 },
  bumperR:     { azimuth: 2.6,  height: 0.9,  look: 0.6 },
  exhaust:     { azimuth: 2.6,  height: 0.8,  look: 0.5 },
  bumperF:     { azimuth: 0.55, height: 0.9,  look: 0.6 },
  hood:        { azimuth: 0.7,  height: 1.6,  look: 0.8 },
  mirrors:     { azimuth: 0.9,  height: 1.3,  look: 0.9 },
  neon:        { azimuth: 0.9,  height: 0.38, look: 0.25 },
  gc:          { azimuth: 2.25, height: 2.3,  look: 1.25 },
};
const ANY_PART = { azimuth: 0.85, height: 1.3, look: 0.75 } as const;

const PREVIEW = { lying: 6.4, upright: 7.6, risePerTurn: 2.2, lowest: 0.3 } as const;
const BESIDE_SHEET = { lying: 6.2, upright: 7.4, height: 2.1, look: 1.1 } as const;
const PLAIN = {
  look: 1.3,
  lying: { height: 2.8, distance: 10.5 },
  upright: { height: 3.4, distance: 12.5 },
} as const;
/** A small area shows the car smaller, but never so small that it is lost. */
const AREA = { gain: 1.15, least: 0.45 } as const;
/** What has to fit into the slot of a pane, in metres. */
const SLOT = {
  featured: { width: 5.8, height: 2.4, look: 0.8 },
  lift: { beside: 1.2, above: 0.32, lookUp: 0.02, z: -0.4 },
  fillWidth: 0.9,
  fillHeight: 0.86,
  riseShare: 0.17,
} as const;
/** Where the corner is drawn when nothing asks for a place, in shares of the picture. */
const AT_REST = { lying: { x: 0.76, y: 0.46 }, upright: { x: 0.5, y: 0.28 } } as const;

export const ZOOM = { nearest: 0.68, farthest: 1.7 } as const;

const isLying = ({ W, H }: GarageView) => W > LYING_FROM * H;
const showsCar = ({ cat }: GarageView) => cat === 'destaques' || cat === 'carros';

export function garageFov(view: GarageView): number {
  return isLying(view) ? FOV.lying : FOV.upright;
}

function areaScale({ W, H }: GarageView, { w, h }: StageFrame): number {
  return clamp(AREA.gain * Math.min(w / W, h / H), AREA.least, 1);
}

function placeForPart(view: GarageView, part: string, { at, look }: CameraPose): void {
  const pose = Object.hasOwn(PART_POSES, part) ? PART_POSES[part] : ANY_PART;
  const scale = view.focusR ? areaScale(view, view.focusR) : 1;
  const distance = ((isLying(view) ? PREVIEW.lying : PREVIEW.upright) / scale) * view.uZoom;
  const height = Math.max(PREVIEW.lowest, pose.height + PREVIEW.risePerTurn * view.uEl);
  const [x, y, z] = CAR_PLACES.turntable.at;
  look.set(x, y + pose.look, z);
  at.set(x + Math.cos(pose.azimuth) * distance, y + height, z + Math.sin(pose.azimuth) * distance);
}

function placeForSlot(view: GarageView, slot: StageSlot, { at, look }: CameraPose): void {
  const x = cornerX(view.cat);
  const onLift = view.cat === 'carros';
  const { featured, lift, fillWidth, fillHeight, riseShare } = SLOT;
  const width = onLift ? view.carLen + lift.beside : featured.width;
  const height = onLift ? view.carH + lift.above : featured.height;
  const lookY = onLift ? CAR_PLACES.lift.at[1] + view.carH / 2 + lift.lookUp : featured.look;
  const z = onLift ? lift.z : 0;
  const pixelsPerMetre = Math.max(1, Math.min((fillWidth * slot.w) / width, (fillHeight * slot.h) / height));
  const distance = view.H / (2 * Math.tan(MathUtils.degToRad(garageFov(view) / 2)) * pixelsPerMetre);
  look.set(x, lookY, z);
  at.set(x, lookY + riseShare * distance, z + distance);
}

export function placeCamera(view: GarageView, pose: CameraPose): void {
  const { pv, focusR, stageR, cat } = view;
  const x = cornerX(cat);
  if (pv !== null) {
    placeForPart(view, pv, pose);
  } else if (focusR) {
    pose.look.set(x, BESIDE_SHEET.look, 0);
    const distance = isLying(view) ? BESIDE_SHEET.lying : BESIDE_SHEET.upright;
    pose.at.set(x, BESIDE_SHEET.height, distance / areaScale(view, focusR));
  } else if (stageR && showsCar(view)) {
    placeForSlot(view, stageR, pose);
  } else {
    const { height, distance } = isLying(view) ? PLAIN.lying : PLAIN.upright;
    pose.look.set(x, PLAIN.look, 0);
    pose.at.set(x, height, distance);
  }
}

/** The pixel at which the point that the camera looks at is drawn. */
export function aimPoint(view: GarageView, point: { x: number; y: number }): void {
  const { W, H, focusR, stageR, pv } = view;
  const area = focusR ?? (pv === null && showsCar(view) ? stageR : null);
  const rest = isLying(view) ? AT_REST.lying : AT_REST.upright;
  point.x = area ? area.cx : rest.x * W;
  point.y = area ? area.cy : rest.y * H;
}

const FLIGHT = {
  seconds: { least: 0.7, perMetre: 0.012, most: 1.1 },
  lift: { least: 0.3, perMetre: 0.03, most: 1.2 },
  pullBack: { perMetre: 0.1, most: 3.5 },
} as const;
const LONGEST_STEP_S = 0.1;

/** A cubic curve from `start`, left with velocity × duration `push`, to rest at `end`. */
const curve = (u: number, start: number, push: number, end: number) =>
  (2 * u ** 3 - 3 * u ** 2 + 1) * start + (u ** 3 - 2 * u ** 2 + u) * push + (3 * u ** 2 - 2 * u ** 3) * end;
const curveSlope = (u: number, start: number, push: number, end: number) =>
  (6 * u ** 2 - 6 * u) * (start - end) + (3 * u ** 2 - 4 * u + 1) * push;

/** One of the two points that fly: the camera, and what it looks at. */
class FlyingPoint {
  readonly from = new Vector3();
  readonly push = new Vector3();
  readonly velocity = new Vector3();

  leave(place: Vector3, seconds: number): void {
    this.from.copy(place);
    this.push.copy(this.velocity).multiplyScalar(seconds);
  }

  move(u: number, seconds: number, to: Vector3, place: Vector3): void {
    const { from, push, velocity } = this;
    place.set(curve(u, from.x, push.x, to.x), curve(u, from.y, push.y, to.y), curve(u, from.z, push.z, to.z));
    velocity
      .set(
        curveSlope(u, from.x, push.x, to.x),
        curveSlope(u, from.y, push.y, to.y),
        curveSlope(u, from.z, push.z, to.z),
      )
      .divideScalar(seconds);
  }
}

/** The way of the camera to a new pose. One that starts under way takes the speed of the last along. */
export class GarageFlight {
  moving = false;
  /** In seconds. */
  dur = 0;
  private u = 0;
  private readonly arc = { up: 0, back: 0 };
  private readonly camera = new FlyingPoint();
  private readonly look = new FlyingPoint();

  start(from: CameraPose, to: CameraPose): void {
    const { seconds, lift, pullBack } = FLIGHT;
    const metres = Math.abs(to.at.x - from.at.x);
    if (!this.moving) this.stop();
    this.dur = Math.min(seconds.most, seconds.least + seconds.perMetre * metres);
    this.arc.up = Math.min(lift.most, lift.least + lift.perMetre * metres);
    this.arc.back = Math.min(pullBack.most, pullBack.perMetre * metres);
    this.camera.leave(from.at, this.dur);
    this.look.leave(from.look, this.dur);
    this.u = 0;
    this.moving = true;
  }

  step(dt: number, to: CameraPose, now: CameraPose): void {
    this.u = Math.min(1, this.u + Math.min(dt, LONGEST_STEP_S) / this.dur);
    const { u, dur, arc, camera, look } = this;
    camera.move(u, dur, to.at, now.at);
    look.move(u, dur, to.look, now.look);
    const raised = Math.sin(Math.PI * u) ** 2;
    const rising = (Math.PI * Math.sin(2 * Math.PI * u)) / dur;
    now.at.y += arc.up * raised;
    now.at.z += arc.back * raised;
    camera.velocity.y += arc.up * rising;
    camera.velocity.z += arc.back * rising;
    if (u === 1) this.stop();
  }

  stop(): void {
    this.moving = false;
    this.camera.velocity.set(0, 0, 0);
    this.look.velocity.set(0, 0, 0);
  }
}
