/** The one place where a changed setting reaches the game and the device's storage. */

import { applyRadioSetting } from '@/core/audio/policeRadio';
import { syncMusic } from '@/core/audio/raceMusic';
import type { Game } from '@/core/Game';
import { setRecMode } from '@/hud/race/cleanScreen';
import { setHudScale } from '@/hud/touch/hudScale';
import { configureCambio, setCambioAvailable } from '@/player/gears/CambioHud';
import { setSteerFeel, setSteerMode } from '@/player/input/InputHub';
import { cambioOn } from '@/shell/launch/launchSwitches';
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

/** The throttle, the way of steering and the touch controls that go with them. */
export function applyAccelMode({ settings, player, input, hud }: Game): void {
  const { classList, dataset } = hud.controls;
  player.rules.manualThrottle = settings.accel === 'manual';
  player.rules.assist = settings.steerAssist;
  setSteerMode(input, settings.steer);
  classList.toggle('auto-throttle', settings.accel !== 'manual');
  for (const mode of ['drag', 'tilt', 'wheel']) classList.toggle(`mode-${mode}`, settings.steer === mode);
  classList.toggle('hud-swap', settings.hudSide === 'swap');
  dataset.size = settings.hudSize;
}

/** The player's own sizes and steering feel. */
export function applyControlFeel({ settings, input, hud }: Game): void {
  setSteerFeel(input, settings.steerSens, settings.steerSmooth);
  hud.controls.style.setProperty('--wheel-k', String(input.wheel.settings.size / 100));
  setHudScale(settings.hudScale / 100);
}

/** The manual gearbox follows its settings, the server's switch and the car. */
export function applyCambio({ cambio, settings, look }: Game): void {
  const available = cambioOn();
  const active = available && settings.gearbox === 'manual';
  setCambioAvailable(available);
  configureCambio(cambio, { active, hint: settings.gearHint, touch: settings.gearBtns, model: look.model });
}
