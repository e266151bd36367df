/**
 * Keeps the audio context running on phones. They stop it for calls and alarms, refuse to resume it at first, and on
 * iOS may report a running context that is silent or whose clock stands still; only a restart cures that.
 */
import { isIosDevice } from '@/shell/device';
import { applyAudioSession, hasAudioSession, isIosAudioShell, silentWavUrl } from './audioSession';
import type { SoundGraph } from './graph/soundGraph';
import { flushGlides, isRunning } from './paramWriter';
import type { SoundEngine } from './SoundEngine';

/** The last wait repeats. */
const RETRY_MS = [500, 1500, 4000, 6000] as const;
const KICK_MS = { start: 900, back: 600 } as const;
/** So long after a gesture the device may take to start the clock. */
const WAKING_MS = 500;
const WATCHDOG = {
  everyMs: 1000,
  /** A check that comes much too early or too late proves nothing. */
  shortestGap: 0.5,
  longestGap: 4,
  leastProgress: 0.25,
  stuckChecks: 2,
} as const;

type Timer = ReturnType<typeof setTimeout> | undefined;

export class ContextLife {
  /** The device's context. An offline render has a graph, but none of this. */
  live: AudioContext | null = null;
  autoUnlock = false;
  /** Suspended at the game's own request. */
  held = false;
  retries = 0;
  retryTimer: Timer;
  /** The context was stopped by force since it last ran. */
  restarted = false;
  restarts = 0;
  /** The clock had stalled: the next gesture restarts the context once more. */
  rearm = false;
  /** When a gesture first tried to start the stopped clock, or a restart last stopped it; null while it runs. */
  wakingSince: number | null = null;
  /** The player has come back to the page and not touched it since. */
  backTouch = false;
  /** The delay of a precautionary restart that is due; null when none is. */
  kickMs: number | null = null;
  kickTimer: Timer;
  /** Wall milliseconds and context time of the watchdog's last check, and how many in a row found no progress. */
  wdAt = 0;
  wdTime = 0;
  wdStuck = 0;
  mixWithOthers = true;
  silentLoop: HTMLAudioElement | null = null;
}

export function pageHidden(): boolean {
  return typeof document !== 'undefined' && document.hidden;
}

export function isHeld(audio: SoundEngine): boolean {
  return audio.life.held || audio.holdWhile();
}

/**
 * The graph, for a short sound that begins now; null while its clock stands still, in a pause or during a phone call. All
 * that began there would wait, and go off together when the sound comes back. Only the gesture that wakes it is heard.
 */
export function liveGraph(audio: SoundEngine): SoundGraph | null {
  const { wakingSince } = audio.life;
  const isWaking = wakingSince !== null && performance.now() - wakingSince < WAKING_MS;
  return isWaking || isRunning(audio) ? audio.graph : null;
}

export function watchContext(audio: SoundEngine, ctx: AudioContext): void {
  audio.life.live = ctx;
  ctx.addEventListener('statechange', () => {
    flushGlides(audio);
    onCtxState(audio, ctx);
  });
  // The app shell starts its session properly by itself.
  if (!isIosAudioShell()) wantKick(audio, KICK_MS.start);
  if (isIosDevice()) setInterval(() => checkClock(audio, ctx), WATCHDOG.everyMs);
}

export function tryResume(audio: SoundEngine): void {
  const ctx = audio.life.live;
  if (!ctx || ctx.state === 'running' || ctx.state === 'closed') return;
  applySession(audio);
  if (ctx.state === 'interrupted') {
    audio.life.restarted = true;
    cycleContext(ctx);
  } else {
    ctx.resume().catch(ignoreRefusal);
  }
}

export function restart(audio: SoundEngine): void {
  const { life } = audio;
  if (!life.live || life.live.state === 'closed' || isHeld(audio) || pageHidden()) return;
  applySession(audio);
  life.restarted = true;
  life.restarts++;
  // It stops only for a moment, and the touch that asked for this may be about to click.
  life.wakingSince = performance.now();
  cycleContext(life.live);
}

/** Both are asked for at once: the platform keeps their order, and the resume stays within the player's gesture. */
export function cycleContext(ctx: AudioContext): void {
  ctx.suspend().catch(ignoreRefusal);
  ctx.resume().catch(ignoreRefusal);
}

function ignoreRefusal(): void {
  // The retries, or the next gesture, ask again.
}

function onCtxState(audio: SoundEngine, ctx: AudioContext): void {
  const { life } = audio;
  clearTimeout(life.retryTimer);
  if (ctx.state === 'running') {
    life.retries = 0;
    life.wakingSince = null;
    life.wdAt = 0;
    if (isIosAudioShell()) applyAudioSession(life.mixWithOthers, life.restarted);
    life.restarted = false;
    armKick(audio);
  } else if (ctx.state !== 'closed' && !isHeld(audio)) {
    life.retryTimer = setTimeout(() => retry(audio, ctx), RETRY_MS[Math.min(life.retries, RETRY_MS.length - 1)]);
  }
}

function retry(audio: SoundEngine, ctx: AudioContext): void {
  audio.life.retries++;
  if (ctx.state === 'running' || isHeld(audio)) return;
  if (!pageHidden()) tryResume(audio);
  onCtxState(audio, ctx);
}

/** Asks for a restart `ms` after the context runs. */
function wantKick(audio: SoundEngine, ms: number): void {
  if (!isIosDevice()) return;
  audio.life.kickMs = ms;
  if (audio.life.live?.state === 'running') armKick(audio);
}

function armKick(audio: SoundEngine): void {
  const { life } = audio;
  if (life.kickMs === null) return;
  clearTimeout(life.kickTimer);
  life.kickTimer = setTimeout(() => {
    life.kickMs = null;
    if (isRunning(audio)) restart(audio);
  }, life.kickMs);
}

function checkClock(audio: SoundEngine, ctx: AudioContext): void {
  const { life } = audio;
  if (ctx.state !== 'running' || pageHidden() || isHeld(audio)) {
    life.wdAt = 0;
    life.wdStuck = 0;
    return;
  }
  const wallMs = performance.now();
  const gap = (wallMs - life.wdAt) / 1000;
  if (life.wdAt > 0 && gap > WATCHDOG.shortestGap && gap < WATCHDOG.longestGap) {
    if (ctx.currentTime - life.wdTime < WATCHDOG.leastProgress * gap) {
      life.wdStuck++;
    } else {
      life.wdStuck = 0;
      life.rearm = false;
    }
  }
  life.wdAt = wallMs;
  life.wdTime = ctx.currentTime;
  if (life.wdStuck < WATCHDOG.stuckChecks) return;
  life.wdStuck = 0;
  life.wdAt = 0;
  life.rearm = true;
  restart(audio);
}

/** The page is on screen again, and another app may have had the audio meanwhile. */
export function onBack(audio: SoundEngine): void {
  const { life } = audio;
  if (life.live && isIosDevice()) {
    if (isIosAudioShell()) applyAudioSession(life.mixWithOthers, true);
    life.backTouch = true;
  }
  wantKick(audio, KICK_MS.back);
}

/** Older iOS browsers have no session to set. There a looping silent file keeps the ringer switch from muting us. */
export function applySession({ life }: SoundEngine): void {
  applyAudioSession(life.mixWithOthers);
  if (life.mixWithOthers || !isIosDevice() || hasAudioSession()) {
    life.silentLoop?.pause();
    life.silentLoop = null;
    return;
  }
  if (!life.silentLoop) {
    life.silentLoop = new Audio(silentWavUrl());
    life.silentLoop.loop = true;
    life.silentLoop.setAttribute('playsinline', '');
  }
  // The first try comes before any gesture and is refused, so every later one asks again.
  if (life.silentLoop.paused) life.silentLoop.play().catch(ignoreRefusal);
}
