/** The small questions that the loop, the boot and the screens ask about the game. */
import { topDialog } from '@/base/dom/dialogs';
import { screenOnItsWay } from '@/base/loading/lazyUi';
import { engagement } from './engagement';
import type { Game } from './Game';
import { ENDING_STATES, RUN_STATES, RUN_TIMING } from './gameStates';
import type { RunState } from './run/RunState';
import { trafficWarmed } from './start/trafficWarmup';

/** The first moments of the menu are spent on the work that the boot left over. */
const CINEMATIC_AFTER_BOOT_MS = 2500;

/** The player has the wheel. */
export function isDriving({ state }: Game): boolean {
  return state === 'running' || state === 'countdown';
}

/**
 * Where on the run's own road the car is seen. `run.distance` is what has been driven: it stands still while a wreck
 * slides on, and while a replay plays.
 */
export function placeInRun({ worldDistance, run }: Pick<Game, 'worldDistance' | 'run'>): number {
  return worldDistance - run.wdOffset;
}

/** The summary of that run is open. Its replay may play before it. */
export function hasSummaryOf({ run, state }: Game, of: RunState): boolean {
  return run === of && (state === 'gameover' || state === 'replay');
}

/** The crash or the arrest has played out, and the scene stands until the player wants to drive on. */
export function isPlayedOut({ state, run }: Pick<Game, 'state' | 'run'>): boolean {
  return ENDING_STATES.has(state) && run.crashTimer > RUN_TIMING.lifeEnds;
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

/** Where a screen that lay over it leads back to: the lobby, or what the last run or match has ended on. */
export function screenBetweenRuns({ state, online }: Game): 'menu' | 'gameover' | 'mpresults' {
  if (state !== 'gameover') return 'menu';
  return online.match ? 'mpresults' : 'gameover';
}

/** No run has been finished on this device. */
export function isNewPlayer({ onb }: Game): boolean {
  return onb.fresh;
}

/**
 * The boot screen, the apps' title, a dialog or the tour of the lobby covers the screen. The boot goes on to a new
 * player's first car while the title fades.
 */
export function overlayOpen(): boolean {
  const cover = '#boot:not(.done), .ab-title:not(.ab-leave), .support:not(.hidden), .ltour:not(.out)';
  return topDialog() !== undefined || document.querySelector(cover) !== null;
}

/** A key or a pad's button may start a run. */
export function canPadStart({ state, hud, siege }: Game): boolean {
  // With friends around, nobody drives off by a slip of the thumb.
  const betweenRuns = (state === 'menu' && !siege.squadOpen) || state === 'gameover';
  return betweenRuns && (hud.current === 'menu' || hud.current === 'gameover') && !overlayOpen();
}

/** The lobby shows, and nothing lies over it. */
export function isInLobby(game: Game): boolean {
  return game.state === 'menu' && canPadStart(game);
}

/** Nothing is going on that a pause for heavy work would interrupt. A summary may be open, or a search folded away. */
export function isIdle(game: Game): boolean {
  return canPadStart(game) && !game.account.savingRuns && !engagement(game);
}

/**
 * The lobby shows, nothing lies over it, and the player is neither with friends nor on the way elsewhere. Whatever opens
 * by itself, or reloads the page, waits for this.
 */
export function isMenuFree(game: Game): boolean {
  return game.state === 'menu' && isIdle(game) && !game.starter.starterOpen && !screenOnItsWay();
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
