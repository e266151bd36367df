/** When what happens while a container is opened, in seconds since the start. */
import { easeOutBack, easeOutCubic } from '@/base/easing';

/** At least this much of the opening is left for latches and doors. */
const OPENING_S = 1.3;
const SETTLE_S = 0.45;
/** After the opening, everything stands. */
export const SETTLED_AFTER_S = 1.2;

/** `lengthS` is the whole opening, which the sound gives. */
export function shakeSeconds(tierShakeS: number, lengthS: number, calm: boolean): number {
  return calm ? 0 : Math.max(0, Math.min(tierShakeS, lengthS - OPENING_S));
}

/** How far it rocks: more and more until the latches spring, then it comes to rest. */
export function rocking(seconds: number, shakeS: number, shake: number): number {
  if (seconds < shakeS) return shake * (0.3 + 0.7 * easeOutCubic(seconds / Math.max(0.01, shakeS)));
  const since = seconds - shakeS;
  return since < SETTLE_S ? (1 - since / SETTLE_S) * Math.max(0.045, shake) : 0;
}

/** Both take the seconds since the shaking has ended. */
export const latchShare = (since: number): number => easeOutBack((since - 0.05) / 0.25);
export const doorShare = (since: number): number => easeOutCubic((since - 0.28) / 0.85);

export const lightShare = (seconds: number, lengthS: number): number =>
  easeOutCubic((seconds - 0.5) / Math.max(0.4, lengthS - 0.5));
