/** A new player's way to the first car: when the dialog is due, what comes before it, and what is kept of it. */
import { claimStarter } from '@/account/client/session';
import type { CarLook } from '@/cars/look/carLook';
import { lookHasLocked } from '@/cars/owned/clampLook';
import { rightsOf } from '@/cars/owned/pageLooks';
import { adoptAccountStarter, chooseStarter, patchStarter, readStarter } from '@/cars/owned/starterCar';
import type { Game } from '@/core/Game';
import { isInLobby } from '@/core/gameQueries';
import { gfxPicked } from '@/core/graphics/deviceBench';
import { useLook } from '@/garage/look/editLook';
import { stopEnginePreview } from '@/garage/look/enginePreview';
import { setStudio } from '@/garage/showroom/showroom';
import { showScreen } from '@/hud/Hud';
import { stopCinematic } from '@/lobby/scenes/sceneSwitch';
import { uncoverPicture } from '@/render/GameRenderer';
import { launchReady } from '@/shell/launch/launchConfig';
import { onLaunchApplied } from '@/shell/launch/launchSwitches';
import { funnel } from '@/site/funnelSteps';
import { adoptAccount } from '../firstRun';
import { saveTutorialLook, showTutCar } from './tutorialCar';

/** An address with one of these was opened for something else. */
const ERRANDS = ['fila', 'amigos', 'grupo', 'autostart'];

/** A first visit goes straight on from the boot to the first car. */
export function bindStarterBoot(game: Game): void {
  const onBootDone = (): void => {
    const { app, firstRun } = window.__corvenaBootDone ?? {};
    const query = new URLSearchParams(location.search);
    if (!firstRun || (!app && ERRANDS.some((name) => query.has(name)))) return;
    if (game.hud.current === 'menu' && wantsStarter(game)) game.commands.play();
  };
  addEventListener('corvena:boot-done', onBootDone, { once: true });
  onLaunchApplied(() => {
    if (game.hud.current === 'starter') game.screens.starter.inst?.followModel();
  });
}

/** An account that has its first car, or has played elsewhere, is spared both the dialog and the tutorial. */
export function adoptAccountProgress(game: Game): void {
  const { account, starter, state } = game;
  if (!account.user || starter.starterOpen || state !== 'menu') return;
  adoptAccountStarter(account.user);
  adoptAccount(game);
}

export function wantsStarter(game: Game): boolean {
  adoptAccountProgress(game);
  return game.onb.fresh && !readStarter()?.built;
}

/** `then` runs when the car is built, and at once when the dialog cannot be downloaded. */
export async function openStarter(game: Game, then: () => void): Promise<void> {
  const { starter, screens } = game;
  if (game.state !== 'menu' || starter.starterOpen) return;
  starter.starterOpen = true;
  await screens.starter.warm();
  const dialog = screens.starter.inst;
  if (dialog) await getReady(game);
  const stillInLobby = isInLobby(game);
  if (dialog && stillInLobby) {
    stopCinematic(game);
    showScreen(game.hud, 'starter');
    setStudio(game, true);
    dialog.show(then);
    funnel('st');
    return;
  }
  starter.starterOpen = false;
  if (game.state === 'menu') showTutCar(game, false);
  if (stillInLobby) then();
}

/** The switches decide the model. Its body is built while the player is still choosing the graphics. */
async function getReady(game: Game): Promise<void> {
  const { graphicsPick } = game.screens;
  const carShown = launchReady().then(() => game.state === 'menu' && showTutCar(game, true));
  if (!gfxPicked()) {
    await graphicsPick.warm();
    await graphicsPick.inst?.askAtStart();
  }
  await carShown;
}

/** The player keeps the car, less what is only for the tutorial. */
export function keepStarter(game: Game, built: CarLook): void {
  const { account, starter } = game;
  chooseStarter(built.model);
  patchStarter({ built: true });
  funnel('car', { m: built.model });
  saveTutorialLook(built);
  starter.tutTried = lookHasLocked(built, rightsOf(account.vip, account.owned));
  useLook(game, built);
  // With what it wears, as it was stored just now.
  void claimStarter(account);
  funnel('cust');
}

/** The tutorial car stays on: the run that follows takes it or puts it away, and so it is not built twice. */
export function closeStarter(game: Game): void {
  leaveShowroom(game);
  showScreen(game.hud, 'menu');
}

/** Somebody has called the player away before the car was built. The next "Jogar" asks for it again. */
export function leaveStarter(game: Game): void {
  if (!game.starter.starterOpen) return;
  leaveShowroom(game);
  showTutCar(game, false);
}

function leaveShowroom(game: Game): void {
  game.starter.starterOpen = false;
  uncoverPicture(game.renderer);
  stopEnginePreview(game);
  setStudio(game, false);
}
