/** The hand that holds the lobby's cameras, like that of somebody leaning out of a car. */
import type { Vector3 } from 'three';

/** Slow waves that never fall into step. `t` is in seconds. */
export function moveByHand(point: Vector3, hand: number, t: number): void {
  point.x += hand * (0.07 * Math.sin(0.61 * t) + 0.04 * Math.sin(1.37 * t + 1.1));
  point.y += hand * (0.05 * Math.sin(0.83 * t + 2) + 0.025 * Math.sin(1.91 * t));
  point.z += hand * 0.06 * Math.sin(0.47 * t + 0.4);
}
