/**
 * The game's music. It comes from the recorded loops, from the synthesiser when those cannot be had, or from the
 * player's own files; the mixer decides which, sets the volume and steps back for voices.
 */
import { clamp } from '@/base/maths';
import type { Random } from '@/base/seededGenerators';
import { chain, gainNode, SILENCE } from '../graph/nodes';
import { type Beat, MusicTrackPlayer, playTrack, setIntensity, trackBeat } from './MusicTrackPlayer';
import type { LoopId } from './musicTracks';
import { mixLayers, ProceduralMusic, restSynth, scheduleSynth } from './ProceduralMusic';

export type MusicMode = LoopId | 'off';

/** A player of the user's own files. */
export interface ExternalPlayer {
  readonly el: HTMLMediaElement;
  /** The player has at least one file. */
  readonly active: boolean;
  /** The name of the one that plays. */
  readonly current: string;
  skip(): void;
  setPlaying(on: boolean): void;
}

/** Gains at full volume, and time constants in seconds. */
const GAME_MUSIC = { level: 0.42, inTau: 0.4, outTau: 0.2 } as const;
const OWN_MUSIC = { level: 0.8, tau: 0.15 } as const;
const DUCK_TAU = { down: 0.06, up: 0.35 } as const;

interface MusicGraph {
  readonly ctx: BaseAudioContext;
  /** The volume of the game's own music. */
  readonly out: GainNode;
  /** All music leaves through it. */
  readonly ducker: GainNode;
  readonly trilha: MusicTrackPlayer;
  /** Made when it takes over from the recorded loops. */
  synth: ProceduralMusic | null;
  readonly random: Random;
}

/** On while the apps' title plays its own ambience over the running scene. */
export const externalMusic = { on: false };

export class MusicMixer {
  /** Null until the sound engine has a context. */
  graph: MusicGraph | null = null;
  enabled = true;
  volume = 0.7;
  mode: MusicMode = 'off';
  /** The nitro is on. */
  boost = false;
  ext: ExternalPlayer | null = null;
  extGain: GainNode | null = null;
}

/** Only the first call counts. */
export function attachMusic(music: MusicMixer, destination: AudioNode, random: Random): void {
  if (music.graph) return;
  const ctx = destination.context;
  const out = gainNode(ctx, 0);
  const ducker = gainNode(ctx, 1);
  chain(out, ducker, destination);
  music.graph = { ctx, out, ducker, trilha: new MusicTrackPlayer(ctx, out), synth: null, random };
  linkExternal(music);
  applyMix(music);
}

/** Called every frame, before `tickMusic`. */
export function setMusic(music: MusicMixer, wanted: MusicMode, boost = false, intensity = 1): void {
  const { graph } = music;
  const mode = externalMusic.on ? 'off' : wanted;
  if (graph) setIntensity(graph.trilha, intensity, boost);
  if (mode === music.mode && boost === music.boost) return;
  if (graph?.synth && music.mode === 'off' && isRacing(mode)) graph.synth.step = 0;
  music.mode = mode;
  music.boost = boost;
  applyMix(music);
}

export function tickMusic(music: MusicMixer): void {
  const { graph } = music;
  if (!graph) return;
  const loop = wantedLoop(music);
  if (!graph.trilha.failed) {
    playTrack(graph.trilha, loop);
    return;
  }
  if (!graph.synth) {
    graph.synth = new ProceduralMusic(graph.out, graph.random);
    applyMix(music);
  }
  if (loop && graph.ctx.state === 'running') scheduleSynth(graph.synth, isRacing(loop), music.boost);
  else restSynth(graph.synth);
}

/** The weekly meet is driven to relaxed music. */
function isRacing(mode: MusicMode): boolean {
  return mode === 'race' || mode === 'chase' || mode === 'event';
}

/** Which of the game's own music should be heard, if any. */
function wantedLoop({ enabled, mode, ext }: MusicMixer): LoopId | null {
  return enabled && mode !== 'off' && !ext?.active ? mode : null;
}

export function setMusicEnabled(music: MusicMixer, on: boolean): void {
  music.enabled = on;
  applyMix(music);
}

export function setMusicVolume(music: MusicMixer, volume: number): void {
  music.volume = clamp(volume, 0, 1);
  applyMix(music);
}

/** Makes way for a voice at once, and returns slowly at level 1. */
export function duckMusic({ graph }: MusicMixer, level: number): void {
  const tau = level < 1 ? DUCK_TAU.down : DUCK_TAU.up;
  graph?.ducker.gain.setTargetAtTime(clamp(level, 0, 1), graph.ctx.currentTime, tau);
}

function applyMix(music: MusicMixer): void {
  const { graph, ext, extGain, volume } = music;
  if (!graph) return;
  const now = graph.ctx.currentTime;
  if (wantedLoop(music))
    graph.out.gain.setTargetAtTime(GAME_MUSIC.level * volume ** 2 + SILENCE, now, GAME_MUSIC.inTau);
  else graph.out.gain.setTargetAtTime(0, now, GAME_MUSIC.outTau);

  if (ext && extGain) {
    const heard = music.enabled && music.mode !== 'off' && ext.active;
    extGain.gain.setTargetAtTime(heard ? OWN_MUSIC.level * volume ** 2 + SILENCE : 0, now, OWN_MUSIC.tau);
    ext.setPlaying(heard);
  }
  if (graph.synth) mixLayers(graph.synth, isRacing(music.mode), music.boost);
}

/** Takes the first player that is offered. */
export function setExternal(music: MusicMixer, player: ExternalPlayer): void {
  if (music.ext) return;
  music.ext = player;
  linkExternal(music);
  applyMix(music);
}

/** The external player's list was filled or emptied. */
export function refreshExternal(music: MusicMixer): void {
  applyMix(music);
}

function linkExternal(music: MusicMixer): void {
  const { graph, ext } = music;
  if (!graph || !ext || music.extGain) return;
  try {
    const source = (graph.ctx as AudioContext).createMediaElementSource(ext.el);
    music.extGain = gainNode(graph.ctx, 0);
    chain(source, music.extGain, graph.ducker);
  } catch {
    // The game's own music goes on.
    music.ext = null;
  }
}

/** Empty while the game's own music plays. */
export function trackName({ ext }: MusicMixer): string {
  return ext?.active ? ext.current : '';
}

/** Answers whether there was a list to move on in. */
export function nextTrack({ ext }: MusicMixer): boolean {
  if (!ext?.active) return false;
  ext.skip();
  return true;
}

/** Only the recorded loops tell their beat. */
export function musicBeat(music: MusicMixer): Beat | null {
  return music.graph && wantedLoop(music) ? trackBeat(music.graph.trilha) : null;
}
