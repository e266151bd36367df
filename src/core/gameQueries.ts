/** The small questions that the loop, the boot and the screens ask about the game. */
import { topDialog } from '@/base/dom/dialogs';
import { screenOnItsWay } from '@/base/loading/lazyUi';
import type { Game } from './Game';
import { RUN_STATES } from './gameStates';
import { trafficWarmed } from './start/trafficWarmup';

/** The first moments of the menu are spent on the work that the boot left over. */
const CINEMATIC_AFTER_BOOT_MS = 2500;

/** The player has the wheel. */
export function isDriving({ state }: Game): boolean {
  return state === 'running' || state === 'countdown';
}

/** The run earns nothing and sets no record: a training, or a run for the viewers of a live. */
export function isPractice({ treino, streamer }: Pick<Game, 'treino' | 'streamer'>): boolean {
  return treino.active || streamer.active;
}

/** The player drives alone and in earnest: in no match, no fase of the career, no lesson and no practice. */
export function isPlainRun(game: Game): boolean {
  const { online, careerRun, onb } = game;
  return !online.match && !careerRun.crStart && !onb.active && !isPractice(game);
}

/** No run has been finished on this device. */
export function isNewPlayer({ onb }: Game): boolean {
  return onb.fresh;
}

/**
 * A dialog, the tour of the lobby or the apps' title covers the screen. The boot goes on to a new player's first car
 * while the title fades.
 */
export function overlayOpen(): boolean {
  const cover = '.support:not(.hidden), .ltour:not(.out), .ab-title:not(.ab-leave)';
  return topDialog() !== undefined || document.querySelector(cover) !== null;
}

/** A key or a pad's button may start a run. */
export function canPadStart({ state, hud, siege }: Game): boolean {
  // With friends around, nobody drives off by a slip of the thumb.
  const betweenRuns = (state === 'menu' && !siege.squadOpen) || state === 'gameover';
  return betweenRuns && (hud.current === 'menu' || hud.current === 'gameover') && !overlayOpen();
}

/** Nothing is going on that a pause for heavy work, or a reload, would interrupt. A search may be folded away. */
export function isIdle(game: Game): boolean {
  const { account, mp, online } = game;
  return canPadStart(game) && !account.savingRuns && !mp.searching && !online.match;
}

/** The lobby shows, nothing lies over it, and the player is neither with friends nor on the way elsewhere. */
export function isMenuFree(game: Game): boolean {
  return game.state === 'menu' && isIdle(game) && !screenOnItsWay();
}

/** A price, and perhaps a payment, is before the player's eyes. */
function isShopping({ hud }: Game): boolean {
  return hud.current === 'shop' || hud.current === 'market' || document.querySelector('#gift:not(.hidden)') !== null;
}

/** Reloading the page after the GPU was lost would cost the player nothing. */
export function canReloadForGpu(game: Game): boolean {
  const { state, account, online } = game;
  const isRacing = RUN_STATES.has(state) || (online.timed && !online.watchOnly);
  return !isRacing && !account.savingRuns && !isShopping(game);
}

/** The run behind the menu may play. Its traffic is built beforehand, since the first frame would build all of it at once. */
export function cinematicOn({ warm: { bootAt }, player, rig, siege, batches }: Game): boolean {
  if (rig.showroom.on || siege.wantCerco || !trafficWarmed(batches.traffic)) return false;
  return bootAt > 0 && performance.now() - bootAt >= CINEMATIC_AFTER_BOOT_MS && !player.slot.building;
}
