/** How a person holds their legs: as they are built, on a seat; or straight, for whoever stands and walks. */
import { Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { FigureLeg, FigureRig } from './FigureRig';
import { solveTwoBoneIk } from './twoBoneIk';

/** From the pelvis down to the soles of a person who stands. */
export const FIGURE_HIP_M = 0.815;
const SEAT = { lowest: 0.12, highest: 0.5, ankle: 0.08, reach: 0.69, leastAhead: 0.3, farthest: 0.5 } as const;
const pole = new Vector3();

/** Answers where the foot has come to rest, from the pelvis. */
export function seatLeg({ hip, knee, foot, upperLen, lowerLen }: FigureLeg, hipToFloor: number): Vector3 {
  const { x, y, z } = hip.position;
  const floor = -(clamp(hipToFloor, SEAT.lowest, SEAT.highest) - SEAT.ankle);
  const ahead = Math.sqrt(Math.max(SEAT.leastAhead ** 2, SEAT.reach ** 2 - (floor - y) ** 2));
  const rest = new Vector3(x, floor, z - Math.min(SEAT.farthest, ahead));
  pole.set(0.08 * Math.sign(x), 1, -0.1);
  solveTwoBoneIk(hip, knee, upperLen, lowerLen, rest, pole, foot.quaternion);
  foot.quaternion.invert();
  return rest;
}

export function standUp({ legL, legR }: Pick<FigureRig, 'legL' | 'legR'>): void {
  for (const { hip, knee, foot } of [legL, legR]) for (const joint of [hip, knee, foot]) joint.quaternion.identity();
}
