/** The loudspeaker of the police radio: a chirp, then one line, while music and sirens step back. */
import { bufferSource, chain, disconnectAtEnd, gainNode, holdParam } from '../graph/nodes';
import type { CopRadio } from './CopRadio';
import { CHIRP_CLIP, clipAddress } from './copRadioLines';
import { fetchClip } from './RadioClips';

const LEVEL = { radio: 0.6, chirp: 0.49, duckedMusic: 0.7, duckedSirens: 0.8 } as const;
const AFTER_CHIRP_SECONDS = 0.08;
const STOP_AFTER_FADE_SECONDS = 0.02;

interface SpokenLine {
  readonly pri: number;
  readonly gain: GainNode;
  /** The line, and its chirp if there is one. */
  readonly sources: readonly AudioBufferSourceNode[];
}

export class RadioSpeaker {
  /** Made for the first line. */
  out: GainNode | null = null;
  /**
   * Null when the channel is free; otherwise its `pri` decides whether a new cue may cut in.
   */
  playing: SpokenLine | null = null;
  /** On the radio's clock. */
  lastEnd = -Infinity;
  chirp: AudioBuffer | null = null;
  chirpAsked = false;
}

/** Asks once. Without the chirp the lines are spoken all the same. */
export async function loadChirp(speaker: RadioSpeaker, ctx: BaseAudioContext): Promise<void> {
  // Set before the first await, so that the next step's warm-up does not start a second fetch.
  speaker.chirpAsked = true;
  try {
    speaker.chirp = await ctx.decodeAudioData(await fetchClip(clipAddress(CHIRP_CLIP)));
  } catch {
    console.warn('[rádio da polícia] não deu para baixar o bipe');
  }
}

/**
 * Expects the channel to be free: `play` calls `cutLine` first, as this overwrites `playing`
 * without stopping anything.
 */
export function speak(radio: CopRadio, output: AudioNode, clip: AudioBuffer, pri: number): void {
  const { speaker, host } = radio;
  const ctx = output.context;
  if (!speaker.out) {
    speaker.out = gainNode(ctx, LEVEL.radio);
    speaker.out.connect(output);
  }
  // Each line has its own gain, which its chirp shares, so a cut fades both and leaves the next
  // line at full level.
  const gain = gainNode(ctx, 1);
  const voice = bufferSource(ctx, clip);
  chain(voice, gain, speaker.out);
  disconnectAtEnd(voice, gain);
  // With a chirp of 0.3 s the voice starts 0.38 s from now; without one it starts at once.
  voice.start(ctx.currentTime + (speaker.chirp ? speaker.chirp.duration + AFTER_CHIRP_SECONDS : 0));

  const line = { pri, gain, sources: speaker.chirp ? [voice, startChirp(speaker.chirp, gain)] : [voice] };
  // A line that was cut ends a little later, when another may already be playing. The comparison
  // keeps that late event from clearing the new line and raising the music over it.
  voice.addEventListener('ended', () => {
    if (speaker.playing === line) fallSilent(radio);
  });
  speaker.playing = line;
  host.duck(LEVEL.duckedMusic, LEVEL.duckedSirens);
}

function startChirp(chirp: AudioBuffer, into: AudioNode): AudioBufferSourceNode {
  const source = bufferSource(into.context, chirp);
  const gain = gainNode(into.context, LEVEL.chirp);
  chain(source, gain, into);
  disconnectAtEnd(source, gain);
  source.start();
  return source;
}

export function cutLine(radio: CopRadio, fadeSeconds: number): void {
  const line = radio.speaker.playing;
  if (!line) return;
  const { gain, context } = line.gain;
  const silentAt = context.currentTime + fadeSeconds;
  // A linear ramp runs from the event before it, so the gain is held at the present time first.
  holdParam(gain, context.currentTime);
  gain.linearRampToValueAtTime(0, silentAt);
  for (const source of line.sources) source.stop(silentAt + STOP_AFTER_FADE_SECONDS);
  // The channel is freed now, not when the sources end, so `play` can start the next line right
  // after the cut.
  fallSilent(radio);
}

function fallSilent({ speaker, host, clock }: CopRadio): void {
  speaker.playing = null;
  // Taken from the radio's clock, not the audio context's, because `channelFree` measures the
  // quiet gap on that clock.
  speaker.lastEnd = clock;
  host.duck(1, 1);
}
