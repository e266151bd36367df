/**
 * The room around the sound: the echo of a tunnel, and one low-pass that dulls everything but the cues when the car is
 * heard from inside, in a tunnel or from afar. The buses pass through it only while it has something to do.
 */
import { clamp } from '@/base/maths';
import { chain, filterNode, gainNode } from '../graph/nodes';
import { SOUND_BUSES, type SoundGraph } from '../graph/soundGraph';
import { glide, isRunning, park } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';

interface Stage {
  readonly lp: BiquadFilterNode;
  readonly gain: GainNode;
  wired: boolean;
  timer?: ReturnType<typeof setTimeout>;
}

interface Echo {
  readonly delay: number;
  readonly cutoffHz: number;
  readonly feedback: number;
  /** Of the send, deep in a tunnel. */
  readonly level: number;
}

const MUFFLED_BUSES = SOUND_BUSES.filter((bus) => bus !== 'fx');

const ENGINE_ECHO: Echo = { delay: 0.14, cutoffHz: 2200, feedback: 0.5, level: 1.35 };
const VOICE_ECHO: Echo = { delay: 0.08, cutoffHz: 1200, feedback: 0.1, level: 0.12 };
const SEND = { longestDelay: 0.5, tau: 0.2 } as const;

const OPEN = { hz: 20000, q: 0.5, tau: 0.06, unwireMs: 450 } as const;
const CABIN = { hz: 900, level: 0.72, tau: 0.08 } as const;
const MUFFLE = {
  fullHz: 450,
  fullLoss: 0.82,
  inTunnel: 0.1,
  audible: 0.01,
  step: 0.02,
  farStep: 0.005,
  tau: 0.12,
} as const;

export class MuffleState {
  /** How deep in a tunnel the car is, and how far away it is heard from, each 0 to 1. */
  tunnel = 0;
  far = 0;
  /** The muffle last applied. */
  muffleAt = -1;
  cabinOn = false;
  cabin: Stage | null = null;
  echo: GainNode | null = null;
  voiceSend: GainNode | null = null;
}

function echoSend(audio: SoundEngine, echo: Echo, out: AudioNode): GainNode {
  const ctx = out.context;
  const delay = ctx.createDelay(SEND.longestDelay);
  delay.delayTime.value = echo.delay;
  const walls = filterNode(ctx, 'lowpass', echo.cutoffHz);
  chain(walls, gainNode(ctx, echo.feedback), delay);
  const send = gainNode(ctx, 0);
  chain(send, delay, walls, out);
  // Parked behind the delay: its feedback would keep an audio thread busy that nobody hears.
  park(audio, send.gain, walls, out);
  glide(audio, send.gain, echo.level * audio.muffle.tunnel, ctx.currentTime, SEND.tau);
  return send;
}

export function buildEcho(audio: SoundEngine, graph: SoundGraph, engineOut: AudioNode): void {
  audio.muffle.echo = echoSend(audio, ENGINE_ECHO, graph.buses.engine);
  engineOut.connect(audio.muffle.echo);
}

/** Where other players' voices go to echo in a tunnel. It bypasses the master: they are heard with the sound off. */
export function voiceEcho(audio: SoundEngine): GainNode | null {
  if (audio.graph) audio.muffle.voiceSend ??= echoSend(audio, VOICE_ECHO, audio.graph.ctx.destination);
  return audio.muffle.voiceSend;
}

export function setTunnel(audio: SoundEngine, tunnel: number): void {
  const { muffle } = audio;
  muffle.tunnel = tunnel;
  const now = audio.context?.currentTime ?? 0;
  if (muffle.echo) glide(audio, muffle.echo.gain, ENGINE_ECHO.level * tunnel, now, SEND.tau);
  if (muffle.voiceSend) glide(audio, muffle.voiceSend.gain, VOICE_ECHO.level * tunnel, now, SEND.tau);
  applyMuffle(audio);
}

export function setFar(audio: SoundEngine, far: number): void {
  const next = clamp(far, 0, 1);
  if (Math.abs(next - audio.muffle.far) < MUFFLE.farStep) return;
  audio.muffle.far = next;
  applyMuffle(audio);
}

export function setCabin(audio: SoundEngine, on: boolean): void {
  if (on === audio.muffle.cabinOn) return;
  audio.muffle.cabinOn = on;
  applyCabin(audio);
}

function applyMuffle(audio: SoundEngine): void {
  const { muffle } = audio;
  const amount = Math.max(MUFFLE.inTunnel * muffle.tunnel, muffle.far);
  const justCleared = amount === 0 && muffle.muffleAt !== 0;
  if (Math.abs(amount - muffle.muffleAt) < MUFFLE.step && !justCleared) return;
  muffle.muffleAt = amount;
  applyCabin(audio);
}

export function applyCabin(audio: SoundEngine): void {
  const { graph, muffle } = audio;
  if (!graph) return;
  muffle.cabin ??= buildStage(graph);
  const stage = muffle.cabin;
  clearTimeout(stage.timer);
  if (muffle.cabinOn) {
    wire(graph, stage, true);
    moveStage(stage, CABIN.hz, CABIN.level, CABIN.tau);
  } else if (muffle.muffleAt > MUFFLE.audible) {
    wire(graph, stage, true);
    const hz = OPEN.hz * (MUFFLE.fullHz / OPEN.hz) ** muffle.muffleAt;
    moveStage(stage, hz, 1 - MUFFLE.fullLoss * muffle.muffleAt, MUFFLE.tau);
  } else if (stage.wired) {
    moveStage(stage, OPEN.hz, 1, OPEN.tau);
    // Taken out before it has opened, the filter would leave with a click.
    if (isRunning(audio)) stage.timer = setTimeout(wire, OPEN.unwireMs, graph, stage, false);
    else wire(graph, stage, false);
  }
}

function buildStage({ ctx, master }: SoundGraph): Stage {
  const stage = { lp: filterNode(ctx, 'lowpass', OPEN.hz, OPEN.q), gain: gainNode(ctx, 1), wired: false };
  chain(stage.lp, stage.gain, master);
  return stage;
}

function moveStage({ lp, gain }: Stage, hz: number, level: number, tau: number): void {
  lp.frequency.setTargetAtTime(hz, lp.context.currentTime, tau);
  gain.gain.setTargetAtTime(level, lp.context.currentTime, tau);
}

function wire({ buses, master }: SoundGraph, stage: Stage, wired: boolean): void {
  if (stage.wired === wired) return;
  stage.wired = wired;
  for (const bus of MUFFLED_BUSES) {
    buses[bus].disconnect();
    buses[bus].connect(wired ? stage.lp : master);
  }
}
