/** Decides which refreshes of the display become game frames, so that a cap gives evenly spaced frames. */
import { clamp } from '@/base/maths';

const GATE = {
  /** A target this close to the display's period needs no skipping. */
  skipFromPeriods: 1.2,
  /** A frame this many spacings behind the schedule starts a new schedule instead of catching up. */
  restartAfterSpacings: 2,
} as const;

export class FrameGate {
  /** The interval aimed at, in ms; 0 without a cap. */
  targetMs = 0;
  /** The display's period, in ms. */
  periodMs = 0;
  /** Steady pacing has locked the interval. */
  locked = false;
  /** The lobby's own cap applies: it keeps its exact interval, and a touch is answered at once. */
  lobbyCap = false;
  /** A key or the screen was pressed since the last frame. */
  inputMark = false;
  nextFrameAt = 0;
}

/** Whether this refresh is a game frame; when it is, the next one is scheduled. */
export function passFrameGate(gate: FrameGate, now: number, followsAFrame: boolean): boolean {
  const { targetMs, periodMs } = gate;
  if (followsAFrame && targetMs > GATE.skipFromPeriods * periodMs) {
    const slackMs = periodMs / 2;
    if (now < gate.nextFrameAt - slackMs && !(gate.lobbyCap && gate.inputMark)) return false;
    const spacingMs = gate.lobbyCap && !gate.locked ? targetMs : Math.round(targetMs / periodMs) * periodMs;
    const restart = gate.locked || now - gate.nextFrameAt > GATE.restartAfterSpacings * spacingMs;
    const scheduled = (restart ? now : gate.nextFrameAt) + spacingMs;
    gate.nextFrameAt = clamp(scheduled, now + spacingMs - slackMs, now + spacingMs + slackMs);
  } else {
    gate.nextFrameAt = now + targetMs;
  }
  gate.inputMark = false;
  return true;
}
