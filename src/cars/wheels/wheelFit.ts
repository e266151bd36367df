/** How far a wheel may lean in and stand out before its tyre meets the road or the arch. Lengths are in metres. */
import { clamp } from '@/base/maths';

/** The degrees that the garage offers. */
export const CAMBER_STEPS = [0, 3, 6, 10] as const;
export const MAX_OFFSET_STEP = 10;

export const CAMBER = {
  maxDegrees: 10,
  /** The wheel is raised by a little less than it sinks, so that the tyre looks loaded. */
  insetShare: 0.85,
  /** The room in the arch, at stock height and lowered. */
  room: 0.07,
  roomLowered: 0.02,
  /** The raised wheel stays this far inside the room; its top edge may pass it by `edgeSlack`. */
  insetMargin: 0.005,
  edgeSlack: 0.008,
} as const;

const SPACER = { pastBody: 0.05, max: 0.07 } as const;

/** Whole degrees from 1 to 10, also as text; null for anything else. */
export function camberValue(value: unknown): number | null {
  const degrees = typeof value === 'string' ? Number(value) : value;
  if (typeof degrees !== 'number' || !Number.isInteger(degrees)) return null;
  return degrees >= 1 && degrees <= CAMBER.maxDegrees ? degrees : null;
}

/** How far the edge of a tilted tyre would sink below the ground. */
function sink(degrees: number, wheelRadius: number, tireWidth: number): number {
  const angle = (degrees * Math.PI) / 180;
  return (tireWidth / 2) * Math.sin(angle) - wheelRadius * (1 - Math.cos(angle));
}

/** How much a tilted wheel is raised to stay on the ground. */
export function camberInset(degrees: number, wheelRadius: number, tireWidth: number): number {
  return degrees > 0 ? Math.max(0, sink(degrees, wheelRadius, tireWidth)) * CAMBER.insetShare : 0;
}

/** The most degrees that fit in the arch. */
export function maxCamber(wheelRadius: number, tireWidth: number, lowered: boolean): number {
  const room = lowered ? CAMBER.roomLowered : CAMBER.room;
  for (let degrees = 1; degrees <= CAMBER.maxDegrees; degrees++) {
    const inset = camberInset(degrees, wheelRadius, tireWidth);
    const edge = sink(degrees, wheelRadius, tireWidth) + inset;
    if (inset > room - CAMBER.insetMargin || edge > room + CAMBER.edgeSlack) return degrees - 1;
  }
  return CAMBER.maxDegrees;
}

/** The look's camber in degrees, as far as this car can take it. */
export function effectiveCamber(camber: unknown, wheelRadius: number, tireWidth: number, lowered: boolean): number {
  return Math.min(camberValue(camber) ?? 0, maxCamber(wheelRadius, tireWidth, lowered));
}

/** How far a wheel centred at `wheelX` may move outwards. */
export function wheelSpacer(carWidth: number, wheelX: number, tireWidth: number): number {
  return clamp(carWidth / 2 + SPACER.pastBody - (wheelX + tireWidth / 2), 0, SPACER.max);
}

/** The share of that room which the look's `offset` step takes. */
export function offsetAmount(step: number, room: number): number {
  return (clamp(step, 0, MAX_OFFSET_STEP) / MAX_OFFSET_STEP) * room;
}
