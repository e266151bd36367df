/** The one place where a changed setting reaches the game and the device's storage. */
import type { Game } from '@/core/Game';
import { setRecMode } from '@/hud/race/cleanScreen';
import { setSteerMode } from '@/player/input/InputHub';
import { type Settings, saveSettings } from '@/shell/settings/settings';

/** Settings without a line here are read by their users each time. */
const EFFECTS: { readonly [Key in keyof Settings]?: (game: Game) => void } = {
  recMode: ({ hud, settings }) => setRecMode(hud, settings.recMode),
};

export function applySetting<Key extends keyof Settings>(game: Game, key: Key, value: Settings[Key]): void {
  game.settings[key] = value;
  EFFECTS[key]?.(game);
  saveSettings(game.settings);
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
