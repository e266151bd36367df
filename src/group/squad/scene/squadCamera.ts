/** Frames the whole row of cars in what the menu leaves free of the screen, however wide or narrow that is. */
import { PerspectiveCamera, Vector3 } from 'three';
import type { BackdropFrame } from '@/lobby/scenes/backdropScene';
import { visibleShift } from '@/lobby/scenes/siege/film/siegeCamera';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { onScreen, rowOnScreen, SQUAD_MID, SQUAD_SLOTS } from './squadRow';

/** Degrees. From far away the cars stand side by side; a narrow space shows them from nearer. */
const LENS = { wide: 17, narrow: 30, narrowBelowAspect: 1.1 } as const;
const TILT = (6 * Math.PI) / 180;
const MIDDLE = new Vector3(SQUAD_MID, 0.7, 0);
const REACH = { leastM: 3, mostM: 120, steps: 26 } as const;
/** Shares of the free area that the row may take: between the outer cars' middles, and in height. */
const FILL = { span: 0.8, height: 0.9 } as const;
const SEAT_MIDDLE_Y = 0.65;
/** What is left below the row, as a share of the screen's height. */
const FLOOR = 0.01;
const EASING = 4;
const BOB = { heightM: 0.03, rate: 0.23, phase: 1 } as const;
const LONGEST_STEP_S = 0.1;
const SAME = 0.001;

const outerXs = [Math.min(...SQUAD_SLOTS.map(({ x }) => x)), Math.max(...SQUAD_SLOTS.map(({ x }) => x))] as const;
const row = { l: 0, t: 0, r: 0, b: 0 };
const left = { x: 0, y: 0 };
const right = { x: 0, y: 0 };

export class SquadCamera implements CameraOverride {
  readonly pos = new Vector3(0, 2, 12);
  readonly look = MIDDLE.clone();
  readonly both = true;
  readonly near = 0.15;
  hard = true;
  fov = 32;
  shiftX = 0;
  shiftY = 0;
  private readonly probe = new PerspectiveCamera(LENS.wide, 1, 0.1, 300);
  /** What the last framing was made for. */
  private readonly framedFor = { aspect: 0, cx: 0, cy: 0, w: 0, h: 0 };
  private framedM = 12;
  private distanceM = 12;
  private time = 0;

  update(frame: BackdropFrame): void {
    const { aspect, free, calm, photo } = frame;
    const dt = Math.min(LONGEST_STEP_S, frame.dt);
    const isFirst = this.framedFor.aspect === 0;
    const freeAspect = (aspect * free.w) / Math.max(0.1, free.h);
    this.fov = freeAspect < LENS.narrowBelowAspect ? LENS.narrow : LENS.wide;
    if (this.isOutdated(frame)) this.reframe(frame);

    if (isFirst || this.framedM > this.distanceM) this.distanceM = this.framedM;
    else this.distanceM += (this.framedM - this.distanceM) * (1 - Math.exp(-EASING * dt));
    if (!calm) this.time += dt;
    this.stand(this.pos, this.distanceM);
    if (!calm && !photo) this.pos.y += BOB.heightM * Math.sin(BOB.rate * this.time + BOB.phase);
    this.hard = isFirst;
  }

  private stand(at: Vector3, distanceM: number): void {
    at.set(MIDDLE.x, MIDDLE.y + distanceM * Math.sin(TILT), MIDDLE.z + distanceM * Math.cos(TILT));
  }

  private isOutdated({ aspect, free }: BackdropFrame): boolean {
    const last = this.framedFor;
    return (
      Math.abs(aspect - last.aspect) > SAME ||
      Math.abs(free.cx - last.cx) > SAME ||
      Math.abs(free.cy - last.cy) > SAME ||
      Math.abs(free.w - last.w) > SAME ||
      Math.abs(free.h - last.h) > SAME
    );
  }

  private reframe({ aspect, free }: BackdropFrame): void {
    const { probe, framedFor } = this;
    framedFor.aspect = aspect;
    Object.assign(framedFor, free);
    probe.fov = this.fov;
    probe.aspect = aspect;
    probe.updateProjectionMatrix();
    let near: number = REACH.leastM;
    let far: number = REACH.mostM;
    for (let step = 0; step < REACH.steps; step++) {
      const middle = (near + far) / 2;
      this.measure(middle);
      const fits =
        right.x - left.x <= FILL.span * free.w && row.r - row.l <= free.w && row.b - row.t <= FILL.height * free.h;
      if (fits) far = middle;
      else near = middle;
    }
    this.measure(far);
    this.framedM = far;
    this.shiftX = visibleShift((left.x + right.x) / 2 - free.cx);
    this.shiftY = visibleShift(row.b - (free.cy + free.h / 2) + FLOOR);
  }

  /** Measures the row as it is seen from that far away. */
  private measure(distanceM: number): void {
    const { probe } = this;
    this.stand(probe.position, distanceM);
    probe.lookAt(MIDDLE);
    probe.updateMatrixWorld();
    rowOnScreen(probe, row);
    onScreen(outerXs[0], SEAT_MIDDLE_Y, 0, probe, left);
    onScreen(outerXs[1], SEAT_MIDDLE_Y, 0, probe, right);
  }
}
