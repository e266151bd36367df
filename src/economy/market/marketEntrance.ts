/** The ways into the players' market and out of it again. The screen itself is downloaded at the first of them. */
import { closeDialogs } from '@/base/dom/dialogs';
import type { CarLook } from '@/cars/look/carLook';
import type { Game } from '@/core/Game';
import { screenBetweenRuns } from '@/core/gameQueries';
import { isBetweenRuns } from '@/core/gameStates';
import { backToGarage, closeGarage } from '@/garage/garageEntry';
import { showScreen } from '@/hud/Hud';
import type { ScreenName } from '@/hud/HudSlots';

export const MARKET_TABS = ['buy', 'sell', 'mine'] as const;
export type MarketTab = (typeof MARKET_TABS)[number];

/** A car with its whole look, under the name that the player gave it. */
export interface Build {
  name: string;
  look: CarLook;
}

export interface MarketVisit {
  tab?: MarketTab;
  /** To be priced at once. */
  build?: Build;
  /** Only what this player sells. */
  seller?: string;
}

/** Elsewhere a name may have been pressed; the way back from there leads to the lobby. */
const LEADS_BACK_TO: readonly ScreenName[] = ['garage', 'shop', 'gameover'];

/** From the menu or the summary of a run. */
export async function openMarket(game: Game, visit: MarketVisit = {}): Promise<void> {
  const { hud, screens, garage } = game;
  const from = hud.current;
  const market = await screens.market.fetch();
  if (!market || hud.current !== from || !isBetweenRuns(game.state)) return;
  if (garage.garageOpen) {
    garage.fromOnline = false;
    closeGarage(game);
  }
  market.cameFrom = LEADS_BACK_TO.includes(from) ? from : 'menu';
  // A seller's name may have been pressed in a list that would cover it.
  closeDialogs();
  showScreen(hud, 'market');
  await market.open(visit);
}

export function leaveMarket(game: Game, from: ScreenName): void {
  const { hud, screens, state } = game;
  if (from === 'shop') {
    showScreen(hud, 'shop');
    void screens.shop.ui.open();
    return;
  }
  showScreen(hud, screenBetweenRuns(game));
  if (state === 'menu' && from === 'garage') void backToGarage(game);
}
