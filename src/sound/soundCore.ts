/** What the game does to its sound as a whole: starting it on a gesture, holding it, and setting its levels. */
import { isFiniteNumber } from '@/base/fields';
import { clamp, roundTo } from '@/base/maths';
import { hasAudioSession, mixOrShell, sessionType } from './audioSession';
import {
  applySession,
  cycleContext,
  isHeld,
  onBack,
  pageHidden,
  restart,
  tryResume,
  watchContext,
} from './contextLife';
import { buildLoops } from './engine/engineVoice';
import { loadClips } from './graph/clips';
import { holdParam } from './graph/nodes';
import {
  applyMono,
  buildGraph,
  busLevel,
  CAR_BUSES,
  masterLevel,
  SOUND_BUSES,
  type SoundBus,
  UNITY_MIX,
} from './graph/soundGraph';
import { isRunning } from './paramWriter';
import type { SoundEngine } from './SoundEngine';
import { applyCabin } from './world/muffleStage';

/** The events that browsers accept as the player's leave to make sound. */
const GESTURES = ['touchend', 'pointerup', 'click', 'keydown'] as const;

const LEVEL_TAU = { master: 0.05, bus: 0.03, carDuck: 0.6 } as const;
const LEAST_DUCK_CHANGE = 0.01;

const COUGH = {
  buses: ['engine', 'exhaust', 'turbo'],
  dropSeconds: 0.04,
  lowShare: 0.06,
  /** The engine catches, stumbles and catches again. */
  recovery: [
    { after: 0.05, share: 0.7 },
    { after: 0.12, share: 0.15 },
    { after: 0.3, share: 1 },
  ],
} as const;

/** Called on every gesture. The first makes the context; later ones bring it back when the platform has stopped it. */
export function unlockSound(audio: SoundEngine): void {
  const { life } = audio;
  applySession(audio);
  if (!life.live) {
    life.wakingSince = performance.now();
    openContext(audio);
    return;
  }
  if (audio.holdWhile()) return;
  if (!isRunning(audio)) {
    life.wakingSince ??= performance.now();
    life.held = false;
    life.backTouch = false;
    tryResume(audio);
  } else if ((life.backTouch || life.rearm) && !life.held) {
    life.backTouch = false;
    life.rearm = false;
    restart(audio);
  }
}

function openContext(audio: SoundEngine): void {
  const ctx = newContext();
  if (!ctx) return;
  watchContext(audio, ctx);
  void attachContext(audio, ctx);
  tryResume(audio);
}

function newContext(): AudioContext | null {
  if (typeof AudioContext !== 'function') return null;
  // Old web views refuse any options.
  for (const options of [{}, undefined]) {
    try {
      return new AudioContext(options);
    } catch (error) {
      console.warn('[áudio] sem contexto de áudio', error);
    }
  }
  return null;
}

/** Builds the game's graph on a context, live or offline. Resolves when the continuous sounds stand too. */
export async function attachContext(audio: SoundEngine, ctx: BaseAudioContext): Promise<void> {
  const graph = buildGraph(ctx, audio.levels, audio.random);
  audio.graph = graph;
  applyCabin(audio);
  audio.onReady?.(ctx, graph.master);
  await loadClips(audio, ctx);
  buildLoops(audio, graph);
}

/** The game's own hold: a pause, a hidden page. Nothing retries until `resumeSound` or a gesture. */
export function suspendSound(audio: SoundEngine): void {
  audio.life.held = true;
  if (isRunning(audio)) audio.life.live?.suspend().catch(() => undefined);
}

export function resumeSound(audio: SoundEngine): void {
  audio.life.held = false;
  tryResume(audio);
}

/** For a game that has ended in an error: not even a gesture wakes the sound again. */
export function haltSound(audio: SoundEngine): void {
  audio.holdWhile = () => true;
  setSoundEnabled(audio, false);
  suspendSound(audio);
}

export function installAutoUnlock(audio: SoundEngine): void {
  if (audio.life.autoUnlock) return;
  audio.life.autoUnlock = true;
  for (const type of GESTURES) document.addEventListener(type, () => unlockSound(audio), { passive: true });
  document.addEventListener('visibilitychange', () => {
    if (pageHidden()) return;
    onBack(audio);
    if (!audio.holdWhile()) resumeSound(audio);
  });
  window.addEventListener('pageshow', (event) => {
    if (!event.persisted || pageHidden()) return;
    onBack(audio);
    if (!isHeld(audio)) tryResume(audio);
  });
  window.addEventListener('focus', () => {
    if (!isHeld(audio)) tryResume(audio);
  });
}

/** Whether other apps' audio plays on beside the game's. */
export function setMixWithOthers(audio: SoundEngine, on: boolean): void {
  const { life } = audio;
  const before = life.mixWithOthers;
  life.mixWithOthers = mixOrShell(on);
  applySession(audio);
  // A new session type takes effect only when the context starts.
  if (life.live && life.mixWithOthers !== before && isRunning(audio) && hasAudioSession()) cycleContext(life.live);
}

export function setSoundEnabled(audio: SoundEngine, on: boolean): void {
  audio.levels.enabled = on;
  applyMaster(audio);
}

export function setVolume(audio: SoundEngine, volume: number): void {
  audio.levels.volume = clamp(volume, 0, 1);
  applyMaster(audio);
}

function applyMaster({ graph, levels }: SoundEngine): void {
  graph?.master.gain.setTargetAtTime(masterLevel(levels), graph.ctx.currentTime, LEVEL_TAU.master);
}

/** `value` is a slider's position, 0 to 100. */
export function setMix(audio: SoundEngine, bus: SoundBus, value: number): void {
  audio.levels.mix[bus] = isFiniteNumber(value) ? clamp(value, 0, 2 * UNITY_MIX) : UNITY_MIX;
  applyBus(audio, bus, LEVEL_TAU.bus);
}

export function setMixAll(audio: SoundEngine, mix: Partial<Record<SoundBus, number>>): void {
  for (const bus of SOUND_BUSES) {
    const value = mix[bus];
    if (value !== undefined) setMix(audio, bus, value);
  }
}

/** Lets the player's car slowly step back, down to 0, or return, at 1. */
export function setCarDuck(audio: SoundEngine, duck: number): void {
  const next = clamp(duck, 0, 1);
  if (Math.abs(next - audio.levels.carDuck) < LEAST_DUCK_CHANGE) return;
  audio.levels.carDuck = next;
  for (const bus of CAR_BUSES) applyBus(audio, bus, LEVEL_TAU.carDuck);
}

function applyBus({ graph, levels }: SoundEngine, bus: SoundBus, tau: number): void {
  graph?.buses[bus].gain.setTargetAtTime(busLevel(levels, bus), graph.ctx.currentTime, tau);
}

/** The engine fails for `ms` and picks up again. */
export function cough({ graph, levels }: SoundEngine, ms: number): void {
  if (!graph) return;
  const now = graph.ctx.currentTime;
  const catchesAt = now + ms / 1000;
  for (const bus of COUGH.buses) {
    const { gain } = graph.buses[bus];
    const level = busLevel(levels, bus);
    holdParam(gain, now);
    gain.linearRampToValueAtTime(COUGH.lowShare * level, now + COUGH.dropSeconds);
    gain.setValueAtTime(COUGH.lowShare * level, catchesAt);
    for (const { after, share } of COUGH.recovery) gain.linearRampToValueAtTime(share * level, catchesAt + after);
  }
}

export function setMono(audio: SoundEngine, on: boolean): void {
  audio.levels.mono = on;
  if (audio.graph) applyMono(audio.graph.finalOut, on);
}

/** The sound's line of a performance report. */
export function diag(audio: SoundEngine): { on: number; vol: number; sess: string; rs: number; clk: number } {
  return {
    on: audio.levels.enabled ? 1 : 0,
    vol: roundTo(audio.levels.volume, 2),
    sess: sessionType(),
    rs: audio.life.restarts,
    clk: roundTo(audio.context?.currentTime ?? 0, 1),
  };
}
