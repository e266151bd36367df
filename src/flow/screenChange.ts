/** What follows every change of screen, whoever made it. */
import { dropScreenWish } from '@/base/loading/lazyUi';
import { tipsOnShow } from '@/coach/tips/raceTips';
import type { Game } from '@/core/Game';
import type { ScreenName } from '@/hud/HudSlots';

export function onScreenShown(game: Game, screen: ScreenName): void {
  // What was asked for in the lobby and is still on its way must not open over a race, or over another screen.
  if (screen !== 'menu') dropScreenWish();
  tipsOnShow(game, screen);
  game.screens.mail.ui.followScreen(screen);
  game.screens.pass.ui.followScreen();
  // Any other run may begin while the map lies over the menu.
  if (screen === 'race') game.screens.career.ui.close();
  game.screens.community.ui.followScreen(screen);
}
