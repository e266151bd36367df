/** Plays the recorded loops: fades from one to the next, keeps the beat between partners, and muffles them on demand. */
import { lerp } from '@/base/maths';
import { bufferSource, chain, disconnectAtEnd, filterNode, gainNode, holdParam } from '../graph/nodes';
import {
  isNightHour,
  LEAD_IN_SECONDS,
  type LoopId,
  MUSIC_TRACKS,
  TRACK_PARTNERS,
  TRACK_PREFETCH,
  type TrackId,
} from './musicTracks';
import { TrackLibrary } from './TrackLibrary';

/** In seconds. */
const FADE = { rest: 0.35, back: 0.6, partner: 1, in: 1.2, out: 1.5, fromSilence: 2.5, drop: 0.05 } as const;
const START_DELAY_SECONDS = 0.05;
const SEAM_SECONDS = 0.01;
/** A silenced track runs on this long, so that the music comes back where it would have been. */
const KEEP_SILENT_MS = 20_000;
const PREFETCH_AFTER_MS = 3000;
const NIGHT_TEST_MS = 5000;
const MISSES_UNTIL_FAILED = 2;

const MUFFLE = {
  closedHz: 280,
  octaves: 6.1,
  openHz: 20000,
  openFrom: 0.995,
  q: 0.5,
  leastChange: 0.03,
  closingTau: 0.12,
  openingTau: 0.35,
} as const;
const LIFT = { level: 0.5, boostFactor: 1.12, tau: 0.25 } as const;

interface PlayingTrack {
  readonly id: TrackId;
  readonly src: AudioBufferSourceNode;
  readonly g: GainNode;
  /** When on the audio clock its loop was, or would have been, at the start. */
  readonly t0: number;
}

export interface Beat {
  bpm: number;
  /** From 0 on the beat up to 1. */
  phase: number;
}

export class MusicTrackPlayer {
  readonly filter: BiquadFilterNode;
  readonly lift: GainNode;
  readonly library: TrackLibrary;

  cur: PlayingTrack | null = null;
  want: TrackId | null = null;
  stopTimer: ReturnType<typeof setTimeout> | undefined;
  nextTimer: ReturnType<typeof setTimeout> | undefined;

  /** Whether it was night when the clock was last read, at `nightAt` ms. */
  night = false;
  nightAt = -Infinity;
  /** The intensity and nitro that filter and lift are headed for. */
  k = 1;
  boost = false;

  /** Failed loads in a row. */
  misses = 0;
  /** Final: the files cannot be had. */
  failed = false;

  constructor(
    readonly ctx: BaseAudioContext,
    out: AudioNode,
  ) {
    this.filter = filterNode(ctx, 'lowpass', MUFFLE.openHz, MUFFLE.q);
    this.lift = gainNode(ctx, LIFT.level);
    this.library = new TrackLibrary(ctx);
    chain(this.filter, this.lift, out);
  }
}

/** Called every frame with what should be heard. */
export function playTrack(player: MusicTrackPlayer, asked: LoopId | null): void {
  const id = asked === 'menu' && isNight(player) ? 'noite' : asked;
  if (id === player.want) return;
  player.want = id;
  clearTimeout(player.stopTimer);
  if (!id) rest(player);
  else if (player.cur?.id === id) ramp(player.cur.g, 1, FADE.back);
  else void loadAndStart(player, id);
}

function isNight(player: MusicTrackPlayer): boolean {
  const now = performance.now();
  if (now - player.nightAt >= NIGHT_TEST_MS) {
    player.nightAt = now;
    player.night = isNightHour();
  }
  return player.night;
}

function rest(player: MusicTrackPlayer): void {
  if (!player.cur) return;
  ramp(player.cur.g, 0, FADE.rest);
  player.stopTimer = setTimeout(() => {
    if (player.cur) kill(player.cur, FADE.drop);
    player.cur = null;
  }, KEEP_SILENT_MS);
}

async function loadAndStart(player: MusicTrackPlayer, id: TrackId): Promise<void> {
  const buffer = await player.library.load(id);
  if (buffer) {
    player.misses = 0;
    if (player.want === id && player.cur?.id !== id && player.ctx.state !== 'closed') start(player, id, buffer);
    return;
  }
  // The next frame asks again.
  if (player.want === id) player.want = null;
  if (++player.misses >= MISSES_UNTIL_FAILED) giveUp(player);
}

/** The synthesiser takes over, and the loop of the phase before must not play on under it. */
function giveUp(player: MusicTrackPlayer): void {
  player.failed = true;
  if (player.cur) kill(player.cur, FADE.out);
  player.cur = player.want = null;
  clearTimeout(player.nextTimer);
}

function start(player: MusicTrackPlayer, id: TrackId, buffer: AudioBuffer): void {
  const { ctx, cur: old, library } = player;
  const startsAt = ctx.currentTime + START_DELAY_SECONDS;
  const loopStart = id === 'noite' ? 0 : LEAD_IN_SECONDS;
  const length = id === 'noite' ? buffer.duration : MUSIC_TRACKS[id].loop;
  const partners = old !== null && TRACK_PARTNERS[old.id] === id;
  const offset = partners ? (startsAt - old.t0) % length : 0;

  if (loopStart > 0) closeSeam(buffer, loopStart, length);
  const src = bufferSource(ctx, buffer);
  src.loop = true;
  src.loopStart = loopStart;
  src.loopEnd = loopStart + length;
  const g = gainNode(ctx, 0);
  chain(src, g, player.filter);
  disconnectAtEnd(src, g);
  src.start(startsAt, loopStart + offset);
  player.cur = { id, src, g, t0: startsAt - offset };

  if (old) {
    ramp(g, 1, partners ? FADE.partner : FADE.in);
    kill(old, partners ? FADE.partner : FADE.out);
  } else ramp(g, 1, FADE.fromSilence);

  clearTimeout(player.nextTimer);
  player.nextTimer = setTimeout(() => {
    for (const next of TRACK_PREFETCH[id]) library.fetchAhead(next);
  }, PREFETCH_AFTER_MS);
}

/** Lossy coding would leave a step where the loop begins anew, so its last moment turns into the one before its start. */
function closeSeam(buffer: AudioBuffer, loopStart: number, length: number): void {
  const inSamples = (seconds: number) => Math.round(seconds * buffer.sampleRate);
  const [start, end, blend] = [inSamples(loopStart), inSamples(loopStart + length), inSamples(SEAM_SECONDS)];
  for (let channel = 0; channel < buffer.numberOfChannels; channel++) {
    const samples = buffer.getChannelData(channel);
    for (let n = 0; n < blend; n++) samples[end - n] = lerp(samples[start - n], samples[end - n], n / blend);
  }
}

function ramp({ gain, context }: GainNode, target: number, seconds: number): void {
  holdParam(gain, context.currentTime);
  gain.linearRampToValueAtTime(target, context.currentTime + seconds);
}

function kill({ src, g }: PlayingTrack, seconds: number): void {
  ramp(g, 0, seconds);
  src.stop(g.context.currentTime + seconds + FADE.drop);
}

export function trackBeat({ ctx, cur, want }: MusicTrackPlayer): Beat | null {
  if (!cur || cur.id === 'noite' || cur.id !== want || ctx.currentTime < cur.t0) return null;
  const { bpm } = MUSIC_TRACKS[cur.id];
  return { bpm, phase: (((ctx.currentTime - cur.t0) * bpm) / 60) % 1 };
}

/** At 1 the music is open; toward 0 it sounds as if from behind a wall. Nitro lifts it a little. */
export function setIntensity(player: MusicTrackPlayer, k: number, boost: boolean): void {
  if (Math.abs(k - player.k) < MUFFLE.leastChange && boost === player.boost) return;
  const now = player.ctx.currentTime;
  const hz = k >= MUFFLE.openFrom ? MUFFLE.openHz : MUFFLE.closedHz * 2 ** (MUFFLE.octaves * k);
  player.filter.frequency.setTargetAtTime(hz, now, k < player.k ? MUFFLE.closingTau : MUFFLE.openingTau);
  player.lift.gain.setTargetAtTime(LIFT.level * (boost ? LIFT.boostFactor : 1), now, LIFT.tau);
  player.k = k;
  player.boost = boost;
}
