/** The way into the account screen and back, and the popup that asks a player without a password for one. */
import { installSenhaObrig } from '@/account/password/senhaObrig';
import { closeDialogs } from '@/base/dom/dialogs';
import type { Game } from '@/core/Game';
import type { GameState } from '@/core/gameStates';
import { openContainersRoom } from '@/economy/trunk/containersEntry';
import { showScreen } from '@/hud/Hud';
import type { ScreenName } from '@/hud/HudSlots';
import { queueIdleTask } from '@/shell/idleTasks';

const WARM_AFTER_MS = 2000;
const OPENS_FROM: readonly GameState[] = ['menu', 'gameover', 'paused'];

export function bindAccountScreen(game: Game): void {
  queueIdleTask(WARM_AFTER_MS, () => game.screens.account.warm());
  installSenhaObrig(game);
}

/** Its way back leads to the screen from which it was opened. */
export async function openAccount(game: Game): Promise<void> {
  const { hud, screens, account } = game;
  const from = hud.current;
  if (from === 'account' || !OPENS_FROM.includes(game.state)) return;
  const screen = await screens.account.fetch();
  // The download may have failed, or taken so long that the player is elsewhere by now.
  if (!screen || hud.current !== from) return;
  screen.warmGoogle();
  screen.render(account.user);
  void screen.loadPub();
  // A party or a list of friends may have led here, and would cover it. The containers' room may end in the lobby.
  closeDialogs();
  const below = hud.current;
  screen.onBack = () => backFromAccount(game, from, below);
  showScreen(hud, 'account');
}

function backFromAccount(game: Game, from: ScreenName, below: ScreenName): void {
  showScreen(game.hud, below);
  if (from === 'trunk') void openContainersRoom(game);
  if (from === 'shop') void game.screens.shop.ui.resumeAfterLogin();
  if (from === 'market') void game.screens.market.ui.open();
  if (from === 'pass') void game.screens.pass.ui.open();
}
