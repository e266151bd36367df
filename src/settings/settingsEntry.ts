/** The ways into and out of the settings screen, and what the game knows of it before it has been downloaded. */
import { UiColourState } from '@/account/uiColours/uiColours';
import type { Game } from '@/core/Game';
import { startEnginePreview, stopEnginePreview } from '@/garage/look/enginePreview';
import { type Hud, showScreen } from '@/hud/Hud';

export class SettingsUi {
  /** The screen that "Pronto" goes back to. */
  settingsFrom: 'menu' | 'pause' = 'menu';
  /** What the phone app can do with the screen: hold an orientation, or only let it follow the sensor. */
  shellTurns: 'orientation' | 'rotation' | null = null;
  readonly colour = new UiColourState();

  constructor(private readonly hud: Hud) {}

  get settingsOpen(): boolean {
    return this.hud.current === 'settings';
  }
}

export function closeSettings(game: Game): void {
  const { settingsOpen, settingsFrom } = game.settingsUi;
  if (!settingsOpen) return;
  showScreen(game.hud, settingsFrom);
  stopEnginePreview(game);
}

/** For whatever changes something that a row shows. It costs nothing while the screen is closed. */
export function renderSettings(game: Game): void {
  game.screens.settings.inst?.renderSettings();
}

export function testExhaust(game: Game): void {
  const screen = game.screens.settings.inst;
  startEnginePreview(game, () => screen?.setPreviewing(false));
  screen?.setPreviewing(true);
}
