/** The camera's shots of a pit: a slow swing around the yard or one's own car, and the view of whoever races past. */
import { Vector3, type Vector3Like } from 'three';
import type { CameraOverride } from '@/player/camera/CameraRig';

/** What the lobby's camera swings around. */
export type PitSubject = 'car' | 'station' | 'yard';

/** The caller keeps one, and writes to it. */
export interface PitView {
  aspect: number;
  reducedMotion: boolean;
  /** Keep the subject clear of the panel, in shares of the screen. */
  shiftX: number;
  shiftY: number;
}

/** For a wide and for an upright screen. */
const ORBITS = {
  car: { radius: [8.5, 10.5], height: [3.2, 3.2], swing: 1.4, lookY: 0.8, rate: 0.12 },
  station: { radius: [19, 24], height: [5.5, 7], swing: 0.6, lookY: 0.5, rate: 0.05 },
  yard: { radius: [21, 26], height: [13, 15], swing: 0.6, lookY: 0.5, rate: 0.05 },
} as const;
const ORBIT_FOV = [50, 62] as const;
const WATCH = { fromEdgeM: 2.5, height: [3.4, 4.2], z: -14, fov: [52, 64], follow: 0.25 } as const;
/** Back down the road, from where the next one will come. */
const DOWN_THE_ROAD = new Vector3(-1, 1.2, 70);
const FIRST_ANGLE = 0.6;

export class PitCams {
  /** Every call writes and answers this one. */
  private readonly shot: Required<Omit<CameraOverride, 'near'>> = {
    pos: new Vector3(),
    look: new Vector3(),
    fov: ORBIT_FOV[0],
    hard: false,
    shiftX: 0,
    shiftY: 0,
    both: true,
  };
  private angle = FIRST_ANGLE;
  private first = true;

  /** The next shot jumps to its place instead of gliding there. */
  cut(): void {
    this.first = true;
  }

  /** `target`: the car, or the middle of the yard, in the world. */
  lobby(dt: number, subject: PitSubject, target: Vector3Like, view: PitView): CameraOverride {
    const { shot } = this;
    const { radius, height, swing, lookY, rate } = ORBITS[subject];
    const upright = Number(view.aspect < 1);
    if (!view.reducedMotion) this.angle += rate * dt;
    // It stays on the side that faces the road.
    const angle = Math.PI + Math.sin(this.angle) * swing;
    const reach = radius[upright];
    shot.pos.set(target.x + Math.cos(angle) * reach, height[upright], target.z + Math.sin(angle) * reach);
    shot.look.set(target.x, lookY, target.z);
    shot.fov = ORBIT_FOV[upright];
    return this.take(view.shiftX, view.shiftY);
  }

  /** From beside the road, `edgeX` metres from its centre. Without a target it waits for the next car. */
  watch(edgeX: number, target: Readonly<Vector3> | null, aspect: number): CameraOverride {
    const { first, shot } = this;
    const upright = Number(aspect < 1);
    shot.pos.set(edgeX + WATCH.fromEdgeM, WATCH.height[upright], WATCH.z);
    if (target) shot.look.lerp(target, first ? 1 : WATCH.follow);
    else shot.look.copy(DOWN_THE_ROAD);
    shot.fov = WATCH.fov[upright];
    return this.take(0, 0);
  }

  private take(shiftX: number, shiftY: number): CameraOverride {
    const { shot } = this;
    shot.hard = this.first;
    shot.shiftX = shiftX;
    shot.shiftY = shiftY;
    this.first = false;
    return shot;
  }
}
