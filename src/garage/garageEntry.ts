/** The ways into and out of the garage. Only a car that the player may drive leaves it. */
import { rainbow } from '@/account/api/money/shop';
import { loadUniqueParts } from '@/cars/build/uniquePartsLoader';
import type { Game } from '@/core/Game';
import { showScreen } from '@/hud/Hud';
import { switchOn } from '@/shell/launch/launchSwitches';
import { loadPrices } from '@/shop/prices';
import { renewCar } from './look/accountCar';
import { refreshGarage, saveUsableLook, takeLook } from './look/applyLook';
import { endBasicTrial } from './look/basicPartsTrial';
import { stopEnginePreview } from './look/enginePreview';
import { warmNeighbors } from './look/neighbours';
import { canUseLook, isLeftOver, signInPending } from './look/shownLook';
import { dropTryOn } from './preview/tryOn';
import { setStudio } from './showroom/showroom';

/** From the menu. Nothing happens when the player has gone elsewhere while the panel was downloading. */
export async function openGarage(game: Game, tab?: string): Promise<void> {
  const { garage, hud, screens, account } = game;
  const from = hud.current;
  void loadUniqueParts();
  const panel = await screens.garage.fetch();
  if (!panel || garage.garageOpen || game.state !== 'menu' || hud.current !== from) return;

  game.commands.endLobbyScene();
  garage.garageOpen = true;
  garage.usableLook = signInPending(game) || canUseLook(game) ? { ...game.look } : null;
  showScreen(hud, 'garage');
  setStudio(game, true);
  panel.open(tab);
  warmNeighbors(game);
  renewCar(game);
  if (switchOn('portamalas')) void game.screens.trunk.ui.prepare();
  void rainbow(account).then(() => refreshGarage(game));
  void loadPrices(account);
}

/** From the shop or the market, to the spot that the player left. */
export async function backToGarage(game: Game): Promise<void> {
  const panel = game.screens.garage.inst;
  await openGarage(game, panel?.tabId);
  if (game.garage.garageOpen) panel?.scrollBack();
}

export function closeGarage(game: Game): void {
  const { garageOpen, fromOnline } = game.garage;
  if (!garageOpen) return;
  leaveGarage(game);
  showScreen(game.hud, 'menu');
  if (fromOnline) game.commands.openOnline();
}

/** For whatever calls the player away: it shows a screen of its own. */
export function leaveGarage(game: Game): void {
  const { garage } = game;
  if (!garage.garageOpen) return;
  game.screens.trunk.ui.forceClose();
  game.screens.garage.inst?.close();
  dropTryOn(game);
  stopEnginePreview(game);
  garage.garageOpen = false;
  warmNeighbors(game);
  putBackOwnCar(game);
  saveUsableLook(game);
  setStudio(game, false);
  garage.fromOnline = false;
}

function putBackOwnCar(game: Game): void {
  const { usableLook } = game.garage;
  const isJudged = !signInPending(game) && !isLeftOver(game);
  if (usableLook && isJudged && !canUseLook(game)) takeLook(game, usableLook);
  endBasicTrial(game);
}
