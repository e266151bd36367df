/** The one place where a changed setting reaches the game and the device's storage. */

import { applyRadioSetting } from '@/core/audio/policeRadio';
import { syncMusic } from '@/core/audio/raceMusic';
import type { Game } from '@/core/Game';
import { setRecMode } from '@/hud/race/cleanScreen';
import { type Settings, saveSettings } from '@/shell/settings/settings';
import { setMusicVolume } from '@/sound/music/MusicMixer';
import { setMixWithOthers } from '@/sound/SoundCore';
import { showSilentTip } from '@/sound/silentSwitchTip';

/** Settings without a line here are read by their users each time. */
const EFFECTS: { readonly [Key in keyof Settings]?: (game: Game) => void } = {
  recMode: ({ hud, settings }) => setRecMode(hud, settings.recMode),
  music(game) {
    if (game.settings.music) game.settings.myMusic = false;
    applyMusicChoice(game);
  },
  myMusic(game) {
    applyMusicChoice(game);
    if (game.settings.myMusic) showSilentTip();
  },
  mixMusic: applyMusicChoice,
  musicVolume: ({ music, settings }) => setMusicVolume(music, settings.musicVolume),
  policeRadio: applyRadioSetting,
};

export function applySetting<Key extends keyof Settings>(game: Game, key: Key, value: Settings[Key]): void {
  game.settings[key] = value;
  EFFECTS[key]?.(game);
  saveSettings(game.settings);
}

/** Whose music plays: the game's, another app's, or both. */
function applyMusicChoice(game: Game): void {
  syncMusic(game);
  setMixWithOthers(game.audio, game.settings.mixMusic || game.settings.myMusic);
}
