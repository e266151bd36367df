/** Makes the game's sound engine and gives it the player's settings. It stays silent until the first gesture. */
import { a11yState, onA11yChange } from '@/shell/a11y/a11yState';
import { SoundEngine } from '@/sound/SoundEngine';
import { installAutoUnlock, setMixAll, setMixWithOthers, setMono, setVolume } from '@/sound/soundCore';
import type { Game } from '../Game';

export function createAudio(game: Game): SoundEngine {
  const { settings } = game;
  const audio = new SoundEngine(settings.sound);
  setMixWithOthers(audio, settings.mixMusic || settings.myMusic);
  // In free roam the others drive and talk on, so there a tap on the pause screen brings the sound back.
  audio.holdWhile = () => game.state === 'paused' && !game.online.match;
  installAutoUnlock(audio);
  setVolume(audio, settings.volume);
  setMixAll(audio, settings.vol);
  setMono(audio, a11yState.mono);
  onA11yChange(() => setMono(audio, a11yState.mono));
  return audio;
}
