/** The moment behind the line: the camera stands at the roadside and time slows down, and then both let go. */
import { Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { CameraOverride, CameraRig } from '@/player/camera/CameraRig';

/** In real seconds. */
const TIME = { lasts: 2.2, returns: 0.4, slow: 0.32 } as const;
const POSE = { fov: 58, aside: 4.2, height: 1.5, behindLineM: 22 } as const;
const LOOK = { aside: 0.6, height: 1, from: -2, perMetre: 0.15, nearest: -6 } as const;

export class FinishCamera {
  private left = 0;
  private x = 0;
  private readonly pose: CameraOverride = { pos: new Vector3(), look: new Vector3(), fov: POSE.fov, hard: true };

  constructor(private readonly rig: CameraRig) {}

  /** The player has crossed the line at `x`. */
  start(x: number): void {
    this.x = x;
    this.left = TIME.lasts;
  }

  warp(seconds: number): number {
    if (this.left <= 0) return 1;
    this.left = Math.max(0, this.left - seconds);
    return TIME.slow + (1 - TIME.slow) * clamp(1 - this.left / TIME.returns, 0, 1);
  }

  /** `metres` have been driven since the line. */
  frame(metres: number): void {
    const { pose, rig, x } = this;
    if (this.left <= 0) {
      this.stop();
      return;
    }
    const inward = x > 0 ? -1 : 1;
    pose.pos.set(x + inward * POSE.aside, POSE.height, metres - POSE.behindLineM);
    pose.look.set(x + inward * LOOK.aside, LOOK.height, Math.max(LOOK.nearest, LOOK.from + LOOK.perMetre * metres));
    rig.override = pose;
  }

  stop(): void {
    this.left = 0;
    if (this.rig.override === this.pose) this.rig.override = null;
  }
}
