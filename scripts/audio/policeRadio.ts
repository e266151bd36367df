// Makes the police radio's clips: espeak-ng speaks each line from a desk, a cruiser or the helicopter, and a cheap
// transmitter does the rest. Run with `npx tsx scripts/audio/policeRadio.ts`.
import { type Random, seededRandom } from '@/base/seededGenerators';
import {
  CHIRP_CLIP,
  clipAddress,
  HELI_CUES,
  RADIO_LINES,
  type RadioCue,
  type RadioLine,
} from '@/sound/radio/copRadioLines';
import { peakOf, white } from '@/sound/synth/sampleTools';
import { writeAudioFile } from './audioFiles';
import { decay, filter, RATE, record, saw, sine, TAU, toSamples } from './studio/signal';
import { speak, type Voice } from './studio/speech';

/** What the microphone hears besides the voice, at `t` seconds. */
type Surroundings = (random: Random) => (t: number) => number;

interface Speaker extends Voice {
  surroundings: Surroundings;
  /** How far a rotor shakes the voice, up to 1. */
  shake: number;
}

const ROTOR_HZ = 13;

const controlRoom: Surroundings = () => {
  const mains = saw();
  return () => 0.004 * mains(120);
};

const cruiser: Surroundings = (random) => {
  const [siren, engine] = [sine(), saw()];
  const [wail, revsHz] = [TAU * random(), 105 + 40 * random()];
  return (t) => 0.006 * siren(1000 + 330 * Math.sin(wail + 1.9 * t)) + 0.014 * engine(revsHz + 7 * t);
};

const helicopter: Surroundings = (random) => {
  const [blades, turbine] = [filter('low'), sine()];
  return (t) => 0.18 * blades(white(random), 800) * decay((t * ROTOR_HZ) % 1, 0.25) + 0.0015 * turbine(2350);
};

const DISPATCHER: Speaker = { variant: 'f2', pitch: 42, pace: 172, surroundings: controlRoom, shake: 0 };
const PILOT: Speaker = { variant: 'm1', pitch: 42, pace: 170, surroundings: helicopter, shake: 0.22 };
const OFFICERS: readonly Speaker[] = [
  { variant: 'm3', pitch: 46, pace: 180, surroundings: cruiser, shake: 0 },
  { variant: 'm7', pitch: 38, pace: 176, surroundings: cruiser, shake: 0 },
];
const SHOUT = { pitch: 12, pace: 8 } as const;
const DISPATCHER_OPENS = /^(Todas as unidades|Entendido|Cancelem)/;

/** The channel is narrow, rings in the middle and is driven too hard. */
const CHANNEL = { lowHz: 380, highHz: 3100, honkHz: 1900, honk: 0.9, drive: 2.8, hiss: 0.045 } as const;
/** It pulls every syllable up to the same level. */
const COMPRESSOR = { attackSeconds: 0.003, releaseSeconds: 0.045, floor: 0.035 } as const;
/** The key clicks, the voice follows, and the receiver hisses for a moment after the carrier has gone. */
const KEYING = { before: 0.07, after: 0.06, click: 0.7, squelchSeconds: 0.13, squelch: 1 } as const;
/** The beep that gives the channel, in Hz and seconds; 0 Hz is a gap. */
const CHIRP = [
  [1320, 0.04],
  [0, 0.015],
  [1320, 0.04],
  [0, 0.015],
  [1760, 0.075],
] as const;
const OUTPUT = {
  lineRms: 0.22,
  linePeak: 0.85,
  chirpPeak: 0.5,
  /**
   * At this rate what passes the channel keeps its level to half a decibel, and nine tenths of the noise lie below what
   * the voice masks. Nothing is spent on what the channel holds back.
   */
  codec: ['-ar', '16000', '-c:a', 'libmp3lame', '-b:a', '16k', '-cutoff', '3800'],
} as const;

function speakerOf(cue: RadioCue, { text }: RadioLine, index: number): Speaker {
  if (DISPATCHER_OPENS.test(text)) return DISPATCHER;
  // Whoever asks for the helicopter is not in it.
  return HELI_CUES.includes(cue) && !text.startsWith('Pedindo') ? PILOT : OFFICERS[index % OFFICERS.length];
}

function say(text: string, speaker: Speaker): Float32Array {
  const shouts = Number(text.includes('!'));
  const [pitch, pace] = [speaker.pitch + shouts * SHOUT.pitch, speaker.pace + shouts * SHOUT.pace];
  return speak(text, { ...speaker, pitch, pace });
}

/** 24 dB an octave at either end. */
function narrowBand(): (sample: number) => number {
  const [high1, high2, low1, low2] = [filter('high'), filter('high'), filter('low'), filter('low', 1.1)];
  return (sample) => low2(low1(high2(high1(sample, CHANNEL.lowHz), CHANNEL.lowHz), CHANNEL.highHz), CHANNEL.highHz);
}

function compressor(): (sample: number) => number {
  let level = 0;
  return (sample) => {
    const seconds = Math.abs(sample) > level ? COMPRESSOR.attackSeconds : COMPRESSOR.releaseSeconds;
    level += (Math.abs(sample) - level) / (seconds * RATE);
    return sample / (level + COMPRESSOR.floor) / 2;
  };
}

function transmit(voice: Float32Array, speaker: Speaker, random: Random): Float32Array {
  const keyUp = KEYING.before + voice.length / RATE + KEYING.after;
  const [microphone, receiver, honk, compress] = [narrowBand(), narrowBand(), filter('band', 1.6), compressor()];
  const behind = speaker.surroundings(random);
  const fading = TAU * random();
  const clip = record(keyUp + KEYING.squelchSeconds, (t) => {
    if (t > keyUp) return receiver(KEYING.squelch * white(random));
    const words = (voice[toSamples(t - KEYING.before)] ?? 0) * (1 - speaker.shake * Math.sin(TAU * ROTOR_HZ * t));
    const heard = microphone(words + behind(t));
    const sent = Math.tanh(CHANNEL.drive * compress(heard + CHANNEL.honk * honk(heard, CHANNEL.honkHz))) / 2;
    const noise = CHANNEL.hiss * (1.4 + Math.sin(fading + 4.3 * t)) + KEYING.click * decay(t, 0.008);
    return receiver(sent + noise * white(random));
  });
  const rms = Math.sqrt(clip.reduce((sum, sample) => sum + sample ** 2, 0) / clip.length);
  const gain = Math.min(OUTPUT.lineRms / rms, OUTPUT.linePeak / peakOf(clip));
  return clip.map((sample) => sample * gain);
}

function chirp(): Float32Array {
  const beeps = CHIRP.flatMap(([hz, seconds]) => [...record(seconds, (t) => Math.tanh(2 * Math.sin(TAU * hz * t)))]);
  const clip = Float32Array.from(beeps, narrowBand());
  const peak = peakOf(clip);
  return clip.map((sample) => (sample * OUTPUT.chirpPeak) / peak);
}

function writeClip(id: string, samples: Float32Array): void {
  const [path] = clipAddress(id).split('?');
  writeAudioFile(path, samples, RATE, OUTPUT.codec);
}

const random = seededRandom(190);
writeClip(CHIRP_CLIP, chirp());
for (const cue of Object.keys(RADIO_LINES) as RadioCue[]) {
  for (const [index, line] of RADIO_LINES[cue].entries()) {
    const speaker = speakerOf(cue, line, index);
    writeClip(line.id, transmit(say(line.text, speaker), speaker, random));
  }
}
