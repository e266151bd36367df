// Turns rendered samples into the files that the game fetches. Only making them needs ffmpeg; the game never does.
import { execFileSync } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { ROOT } from '../projectFiles';

/** Writes samples to `path` under `public`, several channels interleaved. `codec` are ffmpeg's arguments for the encoder. */
export function writeAudioFile(
  path: string,
  samples: Float32Array,
  sampleRate: number,
  codec: readonly string[],
  channels = 1,
): void {
  const target = join(ROOT, 'public', path);
  mkdirSync(dirname(target), { recursive: true });
  const source = ['-f', 'f32le', '-ar', String(sampleRate), '-ac', String(channels), '-i', '-'];
  // Without tags and version marks, the same samples give the same bytes.
  const plain = ['-map_metadata', '-1', '-fflags', '+bitexact', '-flags:a', '+bitexact'];
  execFileSync('ffmpeg', ['-y', '-loglevel', 'error', ...source, ...codec, ...plain, target], { input: samples });
}
