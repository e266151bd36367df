/*
 * Renders a named take offline, shows it as a spectrogram with an optional WAV file, and returns
 * measurements of that same rendering, so picture and numbers can't disagree.
 */
import type { Scene } from '../../scene';
import { measure } from '../../sound/measures';
import { MUSIC_TAKES } from '../../sound/musicTakes';
import { renderTake, type SoundTake } from '../../sound/offlineRender';
import { RACE_TAKES } from '../../sound/raceTakes';
import { showSound } from '../../sound/showSound';

/**
 * On a shared name the music take would replace the race take, so names must differ across both
 * tables.
 */
const TAKES: Readonly<Record<string, SoundTake>> = { ...RACE_TAKES, ...MUSIC_TAKES };

export default {
  about: `A sound rendered through the game's audio graph, as a spectrogram and a WAV file (click to listen; wav=0 for none): take = ${Object.keys(TAKES).join(', ')}`,
  reusable: true,
  async show(params) {
    const name = params.text('take', 'pursuit');
    const take = TAKES[name];
    if (!take) throw new Error(`There is no take "${name}"`);
    const rendering = await renderTake(take);
    showSound(name, rendering, take.band, params.flag('wav', true));
    return measure(rendering);
  },
} satisfies Scene;
