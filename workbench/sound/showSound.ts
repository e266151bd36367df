// How a scene shows a sound: as its spectrogram, which plays it at a click, and on request as a WAV file.
import { offerFile } from '../remote';
import { stageCanvas } from '../stage';
import { type Rendering, type SoundTake, wavBytes } from './offlineRender';
import { drawSpectrogram } from './spectrogram';

export function showSound(name: string, rendering: Rendering, band: SoundTake['band'], asFile: boolean): void {
  const canvas = stageCanvas();
  drawSpectrogram(canvas, rendering, band);
  canvas.onclick = () => play(rendering.buffer);
  if (asFile) offerFile(`${name}.wav`, wavBytes(rendering.buffer));
}

function play(buffer: AudioBuffer): void {
  const ctx = new AudioContext();
  const source = new AudioBufferSourceNode(ctx, { buffer });
  source.connect(ctx.destination);
  source.onended = () => void ctx.close();
  source.start();
}
