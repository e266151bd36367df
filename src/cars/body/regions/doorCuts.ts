/** Lines of a body that the shell, its regions and its fittings must all agree on: door cuts, B-pillar and floor. */
import { clamp, lerp } from '@/base/maths';
import { type CarSpec, cabinSpan } from '@/cars/catalogue/CarSpec';

const DOOR = {
  behindScreen: 0.15,
  aheadOfRear: { four: 0.9, two: 0.35 },
  longCabinBehind: -1.8,
  longCabinDoor: 1.35,
} as const;
const FLOOR_RAMP = { fromArchShare: 0.75, beyondArchM: 0.35 } as const;

/** The z of every door edge, front first. */
export function doorCuts(spec: CarSpec): number[] {
  if (spec.doorX) return spec.doorX.map((station) => -station);
  const { front, rear } = cabinSpan(spec);
  const first = DOOR.behindScreen - front;
  if (spec.doors === 4) {
    const last = -rear - DOOR.aheadOfRear.four;
    return [first, (first + last) / 2, last];
  }
  return [first, rear < DOOR.longCabinBehind ? DOOR.longCabinDoor - front : -rear - DOOR.aheadOfRear.two];
}

/** The cuts that are drawn as seams. */
export function seamCuts(spec: CarSpec, cuts: readonly number[]): readonly number[] {
  return spec.doors === 4 ? cuts : cuts.slice(0, 1);
}

/** Station and width of the B-pillar. */
export function pillarBand({ cabin, doors }: CarSpec): { x: number; w: number } {
  const rear = cabin[1][0];
  const front = cabin[cabin.length - 2][0];
  return doors === 4 ? { x: (rear + front) / 2 - 0.12, w: 0.09 } : { x: lerp(rear, front, 0.28), w: 0.055 };
}

/** Height of the underside by station, for a car whose overhangs rise; the axles are given as stations too. */
export function floorProfile(
  { floor, clearance }: CarSpec,
  frontAxle: number,
  rearAxle: number,
  frontArch: number,
  rearArch: number,
): ((s: number) => number) | undefined {
  if (!floor) return undefined;
  // Steepest right at the arch, or a tooth of bodywork would hang behind the wheel.
  const ramp = (height: number | undefined, beyondAxle: number, arch: number) => {
    const start = FLOOR_RAMP.fromArchShare * arch;
    const t = clamp((beyondAxle - start) / (arch + FLOOR_RAMP.beyondArchM - start), 0, 1);
    return lerp(clearance, height ?? clearance, t * (2 - t));
  };
  return (s) =>
    Math.max(clearance, ramp(floor.front, s - frontAxle, frontArch), ramp(floor.rear, rearAxle - s, rearArch));
}
