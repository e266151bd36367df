/** What the player asks for in a race, its pause and its summary. The game fills these; the HUD only calls them. */
import type { Settings } from '@/shell/settings/settings';

/** The screens whose markup comes with the page. */
export type FirstScreen = 'menu' | 'modes' | 'pause' | 'gameover';
export type ScreenName =
  | FirstScreen
  | 'race'
  | 'garage'
  | 'starter'
  | 'settings'
  | 'account'
  | 'ranking'
  | 'mp'
  | 'mpresults'
  | 'replay'
  | 'viewer'
  | 'shop'
  | 'market'
  | 'spin'
  | 'trunk'
  | 'pass';

const unbound = (): void => undefined;

export class HudSlots {
  onRetry: () => void = unbound;
  onPause: () => void = unbound;
  onResume: () => void = unbound;
  /** Back to the menu, from the pause or the game-over screen. */
  onQuit: () => void = unbound;
  /** A tap on the headlight button. */
  onToggleLights: () => void = unbound;
  /** A double tap on it. */
  onLightColor: () => void = unbound;
  /** The start and the end of a hold on it. */
  onFlash: (on: boolean) => void = unbound;
  /** After every change of screen. */
  onShow: (screen: ScreenName, before: ScreenName) => void = unbound;
  onSetting: <Key extends keyof Settings>(key: Key, value: Settings[Key]) => void = unbound;
}
