// Makes the voices on the radio of a terror stretch: espeak-ng speaks each line with two throats, and its echo comes
// before it. The game adds the radio itself. Run with `npx tsx scripts/audio/legendVoices.ts`.
import { VOICE_CLIPS, voiceAddress } from '@/live/legend/sound/HorrorClips';
import { peakOf } from '@/sound/synth/sampleTools';
import { writeAudioFile } from './audioFiles';
import { decay, filter, RATE, record, sine, toSamples } from './studio/signal';
import { speak } from './studio/speech';

const LINES: Readonly<Record<(typeof VOICE_CLIPS)[number], string>> = {
  v1: 'Você não devia estar nesta estrada.',
  v2: 'Não olhe para trás.',
  v3: 'São três e trinta e três. Continuam sendo três e trinta e três.',
  v4: 'Quem é que está no banco de trás?',
  v5: 'Todas as unidades. Ninguém mais responde.',
  v6: 'A saída ficou para trás. Não existe outra.',
};

/** Both drag, and one is far too deep. */
const THROATS = [
  { variant: 'm3', pitch: 18, pace: 112, lateS: 0, level: 1 },
  { variant: 'm7', pitch: 0, pace: 112, lateS: 0.045, level: 0.7 },
] as const;
/** The swell that leads into the words: their own echo, played backwards. */
const SWELL = {
  seconds: 0.9,
  level: 0.5,
  tapS: [0.071, 0.113, 0.167, 0.229, 0.307, 0.419, 0.563, 0.727],
  tau: 0.35,
} as const;
const THROB = { hz: 31, depth: 0.35 } as const;
const OUTPUT = {
  drive: 2.2,
  lowpassHz: 3400,
  peak: 0.8,
  codec: ['-ar', '16000', '-c:a', 'libmp3lame', '-b:a', '24k'],
} as const;

function twoThroats(text: string): Float32Array {
  const spoken = THROATS.map((throat) => ({ ...throat, voice: speak(text, throat) }));
  const seconds = Math.max(...spoken.map(({ voice, lateS }) => voice.length / RATE + lateS));
  return record(seconds, (t) =>
    spoken.reduce((sum, { voice, lateS, level }) => sum + level * (voice[toSamples(t - lateS)] ?? 0), 0),
  );
}

function haunted(voice: Float32Array): Float32Array {
  const [throb, low] = [sine(), filter('low')];
  const echoBefore = (t: number) =>
    SWELL.tapS.reduce((sum, tap) => sum + decay(tap, SWELL.tau) * (voice[toSamples(t + tap)] ?? 0), 0);
  const clip = record(SWELL.seconds + voice.length / RATE, (t) => {
    const at = t - SWELL.seconds;
    const words = (voice[toSamples(at)] ?? 0) + SWELL.level * echoBefore(at);
    return low(Math.tanh(OUTPUT.drive * words * (1 - (THROB.depth * (1 + throb(THROB.hz))) / 2)), OUTPUT.lowpassHz);
  });
  const gain = OUTPUT.peak / peakOf(clip);
  return clip.map((sample) => gain * sample);
}

for (const name of VOICE_CLIPS) {
  const [path] = voiceAddress(name).split('?');
  writeAudioFile(path, haunted(twoThroats(LINES[name])), RATE, OUTPUT.codec);
}
