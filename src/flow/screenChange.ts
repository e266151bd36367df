/** What follows every change of screen, whoever made it. */

import { tipsOnShow } from '@/coach/tips/raceTips';
import type { Game } from '@/core/Game';
import type { ScreenName } from '@/hud/HudSlots';

export function onScreenShown(game: Game, screen: ScreenName): void {
  tipsOnShow(game, screen);
  game.screens.mail.ui.followScreen(screen);
  game.screens.pass.ui.followScreen();
}
