/**
 * A frame is shown after a whole number of display periods, so the display's rate decides how a slow game is paced.
 * This is the arithmetic of that, and the Android app's plugin that can change the rate.
 */
import { asRecord, isFiniteNumber, numberIn } from '@/base/fields';
import { isAndroidApp } from '@/shell/appShell';
import { callPlugin, hasPlugin } from '@/shell/shellBridge';

/** Neither call fails: a failed question is answered with nothing. */
export interface RefreshRatePort {
  /** The present rate, 0 when unknown, and the supported ones in whole Hz. */
  info(): Promise<{ hz: number; modes: number[] }>;
  /** 0 gives the choice back to the system. */
  set(hz: number): Promise<unknown>;
}

const PLUGIN = 'CorvenaHz';
const SAME_MODE_HZ = 2;
const JUST_UNDER_60_FPS = 59.5;
const MULTIPLE_TOLERANCE = 0.05;
const FAST_MODE = { leastFps: 39.5, sameFps: 0.5 } as const;

export const ABOVE_60_HZ = 61;

export function refreshRatePort(): RefreshRatePort | null {
  if (!isAndroidApp() || !hasPlugin(PLUGIN)) return null;
  return {
    async info() {
      const reply = await callPlugin(PLUGIN, 'info', {});
      const { hz, modes } = asRecord(reply.ok && reply.answer);
      const rates = Array.isArray(modes) ? modes.filter(isFiniteNumber).map(Math.round) : [];
      return { hz: numberIn(hz, 0, Infinity, 0), modes: [...new Set(rates.filter((rate) => rate > 0))] };
    },
    set: (hz) => callPlugin(PLUGIN, 'setRate', { hz }),
  };
}

export function isSameMode(hz: number, other: number): boolean {
  return Math.abs(hz - other) < SAME_MODE_HZ;
}

/** The interval that a game slightly slower than 60 frames a second gets at this rate. */
export function hzFrameMs(hz: number): number {
  return isSameMode(hz, 60) ? 1000 / 60 : ((Math.floor(hz / JUST_UNDER_60_FPS) + 1) * 1000) / hz;
}

export function hzNear60Multiple(hz: number): boolean {
  return hz > ABOVE_60_HZ && Math.abs(hz / 60 - Math.round(hz / 60)) < MULTIPLE_TOLERANCE;
}

/** The mode above 60 Hz that paces such a game best, the lower of two equals; 0 when none does well enough. */
export function fastHz(modes: readonly number[]): number {
  const fpsAt = (hz: number): number => 1000 / hzFrameMs(hz);
  const usable = modes.filter((hz) => hz > ABOVE_60_HZ && fpsAt(hz) >= FAST_MODE.leastFps).sort((a, b) => a - b);
  return usable.reduce((best, hz) => (best === 0 || fpsAt(hz) > fpsAt(best) + FAST_MODE.sameFps ? hz : best), 0);
}
