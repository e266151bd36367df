// Produces the game's music from the scores in `pieces`, in both formats.
// Run with `npx tsx scripts/audio/music.ts`, or name the pieces to make: `… race chase`.
import { LEAD_IN_SECONDS, type MusicFormat, type TrackId, trackAddress } from '@/sound/music/musicTracks';
import { writeAudioFile } from './audioFiles';
import { chase } from './pieces/chase';
import { event } from './pieces/event';
import { menu } from './pieces/menu';
import { noite } from './pieces/noite';
import { quinta } from './pieces/quinta';
import { race } from './pieces/race';
import { type Piece, produce } from './studio/desk';
import { RATE, type Stereo, toSamples } from './studio/signal';

const PIECES: Readonly<Record<TrackId, Piece>> = { menu, race, chase, event, quinta, noite };
/**
 * In kbit/s. What plays alone in the menu masks its own coding noise, but for a tenth of all bands and moments. Races play
 * beneath an engine, and it hides nearly all of theirs up to 5 kHz; above, each band stays within about 1 dB.
 */
const OPUS_KBITS: Readonly<Record<TrackId, number>> = {
  menu: 42,
  quinta: 42,
  noite: 36,
  race: 28,
  chase: 28,
  event: 28,
};
const CODECS: Readonly<Record<MusicFormat, (id: TrackId) => readonly string[]>> = {
  // Left free, the encoder spends a fifth more than it is told to. Long frames save a twentieth.
  webm: (id) => ['-c:a', 'libopus', '-b:a', `${OPUS_KBITS[id]}k`, '-vbr', 'constrained', '-frame_duration', '60'],
  // For iPhones, which decode at this sample rate; the encoder drops the treble at a lower bit rate. Noise that the
  // decoder makes up would differ on the two sides of the seam, and sides that the encoder only hints at sound worse.
  m4a: () => ['-c:a', 'aac', '-ar', '32000', '-b:a', '80k', '-aac_pns', '0', '-aac_is', '0', '-movflags', '+faststart'],
};
const EDGE_FADE_SECONDS = 0.05;

/** Cuts the ring open, with `overlap` seconds of its end before the start and as many of its start after the end. */
function unroll(ring: Stereo, overlap: number): Float32Array {
  const { length } = ring[0];
  const frames = length + 2 * toSamples(overlap);
  const fade = toSamples(EDGE_FADE_SECONDS);
  return Float32Array.from({ length: 2 * frames }, (_, index) => {
    const frame = index >> 1;
    const sample = ring[index & 1][(frame - toSamples(overlap) + length) % length];
    return sample * Math.min(1, frame / fade, (frames - 1 - frame) / fade);
  });
}

const asked = process.argv.slice(2);
for (const id of Object.keys(PIECES) as TrackId[]) {
  if (asked.length > 0 && !asked.includes(id)) continue;
  const samples = unroll(produce(PIECES[id]), id === 'noite' ? 0 : LEAD_IN_SECONDS);
  for (const format of Object.keys(CODECS) as MusicFormat[]) {
    const [path] = trackAddress(id, format).split('?');
    writeAudioFile(path, samples, RATE, CODECS[format](id), 2);
    console.log(path);
  }
}
