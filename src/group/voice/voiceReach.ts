/** How far voices carry on the road, and how they sound from there. */
import { clamp } from '@/base/maths';

/** In metres. Who is heard or sent to already stays so a little longer. */
const REACH = { send: 205, keepSending: 230, hear: 170, keepHearing: 185 } as const;
const LOUDNESS = { fullUntilM: 12, silentFromM: 160, gain: 1.4 * 1.25 } as const;
const PAN = { perM: 1 / 8, widest: 0.8 } as const;

export function isSentTo(distanceM: number, already: boolean): boolean {
  return distanceM < (already ? REACH.keepSending : REACH.send);
}

export function isHeardFrom(distanceM: number, already: boolean): boolean {
  return distanceM < (already ? REACH.keepHearing : REACH.hear);
}

export function gainAt(distanceM: number): number {
  const { fullUntilM, silentFromM, gain } = LOUDNESS;
  const near = clamp((silentFromM - distanceM) / (silentFromM - fullUntilM), 0, 1);
  return near * near * gain;
}

/** From -1 on the left to 1 on the right. */
export function panAt(x: number): number {
  return clamp(x * PAN.perM, -PAN.widest, PAN.widest);
}
