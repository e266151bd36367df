/** From where the car is seen: it turns by itself until the visitor takes it, by finger, mouse or arrow keys. */
import type { Triple, View } from './CarPainter';

/** Angles about the car, from the nose. */
export const SIDES = { front: 0.62, side: 1.45, rear: 2.55 } as const;
export type Side = keyof typeof SIDES;

const TURN = 2 * Math.PI;
const SPIN = { idleRate: 0.22, perPixel: 0.0095, perKey: 0.28, slowsBy: 3.2, settles: 6 } as const;
/** A slower turn counts as none, and a side that is so near as reached. */
const STILL = { rate: 0.001, angle: 0.002 } as const;
/** How often a second a finger is taken to tell of its way, for the speed at which it lets go. */
const DRAGS_PER_S = 30;
const TILT = { least: 0.04, most: 0.6, start: 0.17, perPixel: 0.004 } as const;
const LENS = { fov: 0.46, near: 1, far: 40, aimY: 0.52 } as const;
/** What has to fit into the picture: across it, down half of it, and from the car's middle towards the eye. */
const ROOM_M = { wide: 5, tall: 4.8, halfHeight: 1.5, front: 1.6 } as const;

export class Turntable {
  /** How far the camera is drawn back by a burst of nitro, in metres. */
  back = 0;
  private angle: number = SIDES.front;
  private tilt: number = TILT.start;
  private rate = 0;
  private target: number | null = null;
  private touched = false;
  private held: { id: number; x: number; y: number } | null = null;

  constructor(
    private readonly canvas: HTMLCanvasElement,
    private readonly isStill: boolean,
    private readonly onSpin: () => void,
  ) {
    canvas.addEventListener('pointerdown', (event) => this.take(event));
    canvas.addEventListener('pointermove', (event) => this.drag(event));
    for (const end of ['pointerup', 'pointercancel'] as const) {
      canvas.addEventListener(end, () => {
        this.held = null;
      });
    }
    canvas.addEventListener('keydown', (event) => this.press(event));
  }

  /** Whether the next frame will look different. */
  get moves(): boolean {
    return this.target !== null || Math.abs(this.rate) > STILL.rate || (!this.touched && !this.isStill);
  }

  turnTo(side: Side): void {
    this.touched = true;
    this.rate = 0;
    const wanted = SIDES[side];
    // The short way round.
    this.target = wanted + TURN * Math.round((this.angle - wanted) / TURN);
    if (this.isStill) this.angle = this.target;
  }

  step(dt: number): void {
    if (this.target !== null) {
      this.angle += (this.target - this.angle) * (1 - Math.exp(-SPIN.settles * dt));
      if (Math.abs(this.target - this.angle) < STILL.angle) this.target = null;
    } else if (!this.touched && !this.isStill) {
      this.angle += SPIN.idleRate * dt;
    } else {
      // A finger that rests before it lets go stops the car.
      if (!this.held) this.angle += this.rate * dt;
      this.rate = this.isStill ? 0 : this.rate * Math.exp(-SPIN.slowsBy * dt);
    }
  }

  view(): View {
    const { angle, tilt, canvas } = this;
    const aspect = canvas.width / canvas.height;
    const scale = 1 / Math.tan(LENS.fov / 2);
    // The whole car stays in the picture, however narrow it is.
    const roomM = aspect < 1 ? ROOM_M.tall : ROOM_M.wide;
    const distance = Math.max(roomM / (2 * aspect), ROOM_M.halfHeight) * scale + ROOM_M.front + this.back;
    const flat = Math.cos(tilt);
    const out: Triple = [Math.sin(angle) * flat, Math.sin(tilt), -Math.cos(angle) * flat];
    const eye: Triple = [out[0] * distance, LENS.aimY + out[1] * distance, out[2] * distance];
    return { matrix: lookMatrix(eye, out, aspect, scale), eye };
  }

  private take(event: PointerEvent): void {
    this.held = { id: event.pointerId, x: event.clientX, y: event.clientY };
    this.canvas.setPointerCapture(event.pointerId);
    this.touched = true;
    this.target = null;
    this.rate = 0;
  }

  private drag(event: PointerEvent): void {
    const { held } = this;
    if (held?.id !== event.pointerId) return;
    // The side that faces the visitor goes with the finger.
    const turned = (event.clientX - held.x) * SPIN.perPixel;
    this.angle += turned;
    this.rate = turned * DRAGS_PER_S;
    this.tilt = Math.min(TILT.most, Math.max(TILT.least, this.tilt + (event.clientY - held.y) * TILT.perPixel));
    held.x = event.clientX;
    held.y = event.clientY;
    this.onSpin();
  }

  private press(event: KeyboardEvent): void {
    const way = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!way) return;
    event.preventDefault();
    this.touched = true;
    this.target = (this.target ?? this.angle) + way * SPIN.perKey;
    if (this.isStill) this.angle = this.target;
    this.onSpin();
  }
}

/** From the world into the picture, for an eye that looks back along `out`. */
function lookMatrix(eye: Triple, out: Triple, aspect: number, scale: number): Float32Array {
  const flat = Math.hypot(out[0], out[2]);
  const right: Triple = [out[2] / flat, 0, -out[0] / flat];
  const up: Triple = [out[1] * right[2], out[2] * right[0] - out[0] * right[2], -out[1] * right[0]];
  const { near, far } = LENS;
  const rows = [
    [...right.map((part) => (part * scale) / aspect), (-dot(right, eye) * scale) / aspect],
    [...up.map((part) => part * scale), -dot(up, eye) * scale],
    [...out.map((part) => (part * (far + near)) / (near - far)), 0],
    [...out.map((part) => -part), dot(out, eye)],
  ];
  rows[2][3] = (-dot(out, eye) * (far + near) + 2 * far * near) / (near - far);
  return Float32Array.from([0, 1, 2, 3].flatMap((column) => rows.map((row) => row[column])));
}

function dot(a: Triple, b: Triple): number {
  return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}
