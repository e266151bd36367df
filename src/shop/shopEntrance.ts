/** The ways into the shop and out of it again. The screen itself is downloaded at the first of them. */
import type { Game } from '@/core/Game';
import { screenBetweenRuns } from '@/core/gameQueries';
import { isBetweenRuns } from '@/core/gameStates';
import { backToGarage, closeGarage } from '@/garage/garageEntry';
import { showScreen } from '@/hud/Hud';
import type { ScreenName } from '@/hud/HudSlots';
import { isStoreBuild } from '@/shell/appShell';
import { funnel } from '@/site/funnelSteps';
import type { ShopUi } from './ShopUi';
import { nativeStoreAvailable } from './store/storePlugins';

/** What everything that speaks of VIP leads to. */
export const VIP_ITEM = 'vip:30';

/** From these the player comes for one item, and wants to be back there afterwards. */
const DIRECT_FROM: readonly ScreenName[] = ['garage', 'settings', 'gameover'];

/** Null when the download has failed, or the player has gone elsewhere meanwhile. */
async function enter(game: Game): Promise<{ shop: ShopUi; from: ScreenName } | null> {
  const { hud, screens, garage } = game;
  const from = hud.current;
  const shop = await screens.shop.fetch();
  if (!shop || hud.current !== from || !isBetweenRuns(game.state)) return null;
  if (garage.garageOpen) {
    // A pack of cars opens on the one that the player was looking at.
    garage.preview.shopCar = game.look.model;
    garage.fromOnline = false;
    closeGarage(game);
  }
  shop.place.cameFrom = from;
  showScreen(hud, 'shop');
  funnel('shop');
  return { shop, from };
}

/** At its highlights, or at what `target` names: an item, `vitrine`, `rainbow` or `clube`. */
export async function openShop(game: Game, target?: string): Promise<void> {
  const entered = await enter(game);
  await entered?.shop.open(target, DIRECT_FROM.includes(entered.from));
}

/** At the gem packs. A guest has to sign in first. */
export async function openGemShop(game: Game): Promise<void> {
  if (!game.account.loggedIn) return game.commands.openAccount();
  if (isStoreBuild() && !nativeStoreAvailable()) return void game.screens.earn.ui.open('gems');
  const entered = await enter(game);
  await entered?.shop.openCoins();
}

export function leaveShop(game: Game, from: ScreenName = 'menu'): void {
  showScreen(game.hud, screenBetweenRuns(game));
  if (game.state !== 'menu') return;
  if (from === 'garage') void backToGarage(game);
  if (from === 'settings') void game.screens.settings.ui.open();
}
