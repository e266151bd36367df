/** What follows every change of screen, whoever made it. */
import { dropScreenWish } from '@/base/loading/lazyUi';
import { leaveStarter } from '@/coach/starter/starterFlow';
import { tipsOnShow } from '@/coach/tips/raceTips';
import { forgetPicture } from '@/core/frame/coveredScene';
import type { Game } from '@/core/Game';
import { leaveGarage } from '@/garage/garageEntry';
import { dropPreviews } from '@/garage/preview/dropPreviews';
import { showScreen } from '@/hud/Hud';
import type { ScreenName } from '@/hud/HudSlots';
import { fillModes } from '@/lobby/home/menuEntries';
import { leaveOnlineScreen } from '@/online/queue/queueEntry';

type Screens = ReadonlySet<ScreenName>;

/** These lie over another screen, and lead back to it. */
const OVER_GARAGE: Screens = new Set(['garage', 'trunk', 'account']);
const OVER_ONLINE: Screens = new Set(['mp', 'account']);
/** Their panel leaves the player's car a half of the picture. */
const BESIDE_CAR: Screens = new Set(['modes', 'mp']);

export function onScreenShown(game: Game, screen: ScreenName, before: ScreenName): void {
  leavePlace(game, screen, before);
  game.cine.aside = BESIDE_CAR.has(screen);
  // A weak device would keep the lobby's picture, in which the car stands under the panel.
  if (game.cine.aside) forgetPicture(game.loop);
  // What was asked for in the lobby and is still on its way must not open over a race, or over another screen.
  if (screen !== 'menu') dropScreenWish();
  tipsOnShow(game, screen);
  game.screens.mail.ui.followScreen(screen);
  game.screens.pass.ui.followScreen();
  game.screens.community.ui.followScreen(screen);
  if (screen === 'modes') fillModes(game);
}

/** A notification, a link or a friend may call the player away past the way out of where they are. */
function leavePlace(game: Game, screen: ScreenName, before: ScreenName): void {
  if (!OVER_ONLINE.has(screen)) leaveOnlineScreen(game);
  if (before === 'starter') leaveStarter(game);
  if ((before === 'shop' || before === 'market') && screen !== 'account') dropPreviews(game);
  if (OVER_GARAGE.has(screen)) return;
  leaveGarage(game);
  // An open trunk shows the garage on its way out.
  if (game.hud.current !== screen) showScreen(game.hud, screen);
}
