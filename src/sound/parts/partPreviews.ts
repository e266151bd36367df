/** Lets a player hear a sound part before fitting or buying it: a few pops, or a pull on the throttle and a lift. */
import { KIT_SLOT, setSoundKitSlot, soundKitByItem } from '@/cars/look/soundKits';
import type { EcuCode } from '../synth/partSamples';
import {
  needEcu,
  type PartsFrame,
  playEcu,
  quiet,
  type SoundPartsAudio,
  stopPart,
  updateParts,
} from './SoundPartsAudio';
import { ECU_HOLD_CODES, isEcuCode } from './soundPartTables';

/**
 * Pop number `pop`, counted from 0, sounds at `afterMs + pop * gapMs`: the five of `a` come at 0,
 * 110, 220, 330 and 440 ms.
 */
const VOLLEYS: Readonly<Record<EcuCode, { pops: number; afterMs: number; gapMs: number }>> = {
  a: { pops: 5, afterMs: 0, gapMs: 110 },
  b: { pops: 3, afterMs: 0, gapMs: 260 },
  c: { pops: 1, afterMs: 0, gapMs: 0 },
  d: { pops: 5, afterMs: 0, gapMs: 200 },
  e: { pops: 1, afterMs: 0, gapMs: 0 },
  f: { pops: 1, afterMs: 1100, gapMs: 0 },
};
const ECU = { seconds: 2.2, waitingSeconds: 2, retryMs: 700, fadePerPop: 0.12 } as const;
/** The burst of a rattle that is played whole, yet can be stopped. */
const WHOLE_RATTLE = -1;
const PULL = { turbo: 1.5, filter: 2.2, startRpm: 0.25, longestStep: 0.05 } as const;
const LIFT = { seconds: 2.5, audibleSeconds: 2, rpm: 0.3 } as const;

/**
 * Raising the generation first turns the waiting timers and frames of the old preview into no-ops,
 * so none can restart what is silenced here.
 */
export function cancelPreview(parts: SoundPartsAudio): void {
  parts.previewGeneration++;
  parts.previewing = false;
  stopPart(parts);
  quiet(parts);
}

/** Answers how many seconds the preview lasts; 0 for an item that makes no sound. */
export function preview(parts: SoundPartsAudio, item: string, turboLevel = 0): number {
  if (!parts.audio.context) return 0;
  cancelPreview(parts);
  const kit = soundKitByItem(item);
  if (!kit) return 0;
  if (kit.slot === KIT_SLOT.ecu && isEcuCode(kit.code)) return previewEcu(parts, kit.code);
  const sx = setSoundKitSlot(undefined, kit.slot, kit.code);
  if (kit.slot === KIT_SLOT.filter) return previewPull(parts, sx, false);
  if (kit.slot !== KIT_SLOT.turbo) return 0;
  return previewPull(parts, setSoundKitSlot(sx, KIT_SLOT.turboLevel, String(turboLevel)), true);
}

/** A timer that does nothing when another preview has started meanwhile. */
function later(parts: SoundPartsAudio, ms: number, step: () => void): void {
  const generation = parts.previewGeneration;
  setTimeout(() => {
    if (generation === parts.previewGeneration) step();
  }, ms);
}

function previewEcu(parts: SoundPartsAudio, code: EcuCode): number {
  const takes = needEcu(parts, code);
  if (takes.length === 0) {
    // `takes` is the very array that the render callbacks fill, so the timer sees what has arrived
    // since. It tries once more and then gives up.
    later(parts, ECU.retryMs, () => {
      if (takes.length > 0) previewEcu(parts, code);
    });
    return ECU.waitingSeconds;
  }
  const { pops, afterMs, gapMs } = VOLLEYS[code];
  const burst = ECU_HOLD_CODES.includes(code) ? WHOLE_RATTLE : 0;
  for (let pop = 0; pop < pops; pop++) {
    // Each pop is weaker by 0.12, so the fifth has power 1 - 0.48 = 0.52.
    later(parts, afterMs + pop * gapMs, () => playEcu(parts, code, 1 - ECU.fadePerPop * pop, burst));
  }
  return ECU.seconds;
}

function previewPull(parts: SoundPartsAudio, sx: string, turbo: boolean): number {
  const generation = parts.previewGeneration;
  const pullSeconds = turbo ? PULL.turbo : PULL.filter;
  const frame: PartsFrame = { sx, active: true, mute: false, rpm: 0, pedal: 0, throttle: false, boosting: false };
  let time = 0;
  let lastMs: number | undefined;
  const step = (ms: number): void => {
    // An outdated run leaves `previewing` alone, as the flag may by now belong to a newer one.
    if (generation !== parts.previewGeneration) return;
    // The first frame has no predecessor and counts as 0 s. The cap makes a stall stretch the
    // preview: a gap of 2 s adds 0.05 s and cannot jump over the lift.
    const dt = Math.min(PULL.longestStep, (ms - (lastMs ?? ms)) / 1000);
    lastMs = ms;
    time += dt;
    if (time >= pullSeconds + LIFT.seconds) {
      quiet(parts);
      parts.previewing = false;
      return;
    }
    frame.throttle = time < pullSeconds;
    frame.boosting = frame.throttle && turbo;
    frame.pedal = Number(frame.throttle);
    // A turbo's pull reaches full speed after 0.75 * 1.5 = 1.125 s and holds it until the lift.
    frame.rpm = frame.throttle ? Math.min(1, PULL.startRpm + time / pullSeconds) : LIFT.rpm;
    // When `throttle` and `boosting` drop, `updateParts` sees the load end and sets off the
    // turbo's release, so no call for it is needed here.
    updateParts(parts, dt, frame);
    requestAnimationFrame(step);
  };
  // Set after `cancelPreview` has cleared it. The ECU previews leave it false, since they play
  // one-shots and do not drive the player's voice.
  parts.previewing = true;
  requestAnimationFrame(step);
  // The run goes on for 2.5 s after the lift, but the answer counts 2 of them: 3.5 s for a turbo
  // and 4.2 s for a filter.
  return pullSeconds + LIFT.audibleSeconds;
}
