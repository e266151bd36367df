/** What follows every change of screen, whoever made it. */
import { tipsOnShow } from '@/coach/tips/raceTips';
import type { Game } from '@/core/Game';
import type { ScreenName } from '@/hud/HudSlots';

export function onScreenShown(game: Game, screen: ScreenName): void {
  tipsOnShow(game, screen);
  game.screens.mail.ui.followScreen(screen);
  game.screens.pass.ui.followScreen();
  // Any other run may begin while the map lies over the menu.
  if (screen === 'race') game.screens.career.ui.close();
  game.screens.community.ui.followScreen(screen);
}
