import { offerFile } from '../../remote';
import type { Scene } from '../../scene';
import { measure } from '../../sound/measures';
import { MUSIC_TAKES } from '../../sound/musicTakes';
import { renderTake, type SoundTake, wavBytes } from '../../sound/offlineRender';
import { RACE_TAKES } from '../../sound/raceTakes';
import { drawSpectrogram } from '../../sound/spectrogram';
import { stageCanvas } from '../../stage';

const TAKES: Readonly<Record<string, SoundTake>> = { ...RACE_TAKES, ...MUSIC_TAKES };

export default {
  about: `A sound rendered through the game's audio graph, as a spectrogram and a WAV file (click to listen; wav=0 for none): take = ${Object.keys(TAKES).join(', ')}`,
  reusable: true,
  async show(params) {
    const name = params.text('take', 'pursuit');
    const take = TAKES[name];
    if (!take) throw new Error(`There is no take "${name}"`);
    const rendering = await renderTake(take);
    const canvas = stageCanvas();
    drawSpectrogram(canvas, rendering, take.band);
    canvas.onclick = () => listen(rendering.buffer);
    if (params.flag('wav', true)) offerFile(`${name}.wav`, wavBytes(rendering.buffer));
    return measure(rendering);
  },
} satisfies Scene;

function listen(buffer: AudioBuffer): void {
  const ctx = new AudioContext();
  const source = new AudioBufferSourceNode(ctx, { buffer });
  source.connect(ctx.destination);
  source.onended = () => void ctx.close();
  source.start();
}
