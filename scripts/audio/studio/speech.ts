// Words spoken by espeak-ng, as samples that the studio can work on.
import { execFileSync } from 'node:child_process';
import { peakOf } from '@/sound/synth/sampleTools';
import { RATE } from './signal';

export interface Voice {
  /** A variant of the synthesiser's voice, its pitch from 0 to 99, and its pace in words a minute. */
  variant: string;
  pitch: number;
  pace: number;
}

const QUIETEST_SPEECH = 0.004;

/** Without the silence at either end, and peaking at 1. */
export function speak(text: string, { variant, pitch, pace }: Voice): Float32Array {
  const voice = ['-v', `pt-br+${variant}`, '-p', String(pitch), '-s', String(pace), '-a', '70'];
  const wav = execFileSync('espeak-ng', [...voice, '--stdout', text]);
  const resample = ['-loglevel', 'error', '-i', '-', '-f', 'f32le', '-ar', String(RATE), '-'];
  const samples = new Float32Array(
    Uint8Array.from(execFileSync('ffmpeg', resample, { input: wav, maxBuffer: 1 << 24 })).buffer,
  );
  const audible = (sample: number) => Math.abs(sample) > QUIETEST_SPEECH;
  const peak = peakOf(samples);
  return samples.slice(samples.findIndex(audible), samples.findLastIndex(audible)).map((sample) => sample / peak);
}
