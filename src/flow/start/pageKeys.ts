/** The keys that belong to the whole game and not to the driving, and the device's back button. */
import { escapeDialog, topDialog } from '@/base/dom/dialogs';
import { isTextEntry } from '@/base/dom/textFields';
import type { Game } from '@/core/Game';
import { canPadStart, isDriving, overlayOpen } from '@/core/gameQueries';
import { isBetweenRuns } from '@/core/gameStates';
import { stopWatching } from '@/online/spectate/spectatedCar';
import { isStartKey } from '@/player/input/driveKeys';
import { isBound, isPressOf } from '@/player/input/keyBindings';
import { endReplay } from '@/replay/instant/instantReplayFlow';
import { closeSettings } from '@/settings/settingsEntry';
import { pressFirst, topmost } from '@/shell/menu/backNavigation';
import { followBrowserBack } from '@/shell/page/browserBack';
import { applySetting } from '../applySetting';
import { pause, resume } from '../run/pause';
import { declineRevive } from '../run/revive';
import { quickStart } from '../run/runStart';

declare global {
  interface Window {
    /** Answers whether the game used a press of "back". The browser, the app shells and the gamepad call it. */
    __corvenaBack?: () => boolean;
  }
}

/** The buttons that "back" presses. */
const WAY_OUT = {
  ofDialog: '[id$="-close"], [id$="-later"], [id$="-no"], [id$="-cancel"], .support-link, #gfx-skip, #tip-bubble-ok',
  ofScreen: '#sheet-close, #market-close, [id$="-back"], #btn-garage-done, #mpr-menu, #btn-menu',
} as const;

export function installPageKeys(game: Game): void {
  window.__corvenaBack = () => goBack(game);
  followBrowserBack(window.__corvenaBack);
  addEventListener('keydown', (event) => onKeyDown(game, event));
  addEventListener('keyup', (event) => {
    if (isBound('lights', event.code)) game.hud.lightGesture.up();
  });
}

export function toggleFullscreen(): void {
  if (!document.fullscreenEnabled) return;
  const change = document.fullscreenElement
    ? document.exitFullscreen()
    : document.documentElement.requestFullscreen({ navigationUI: 'hide' });
  change.catch(() => {
    // The browser may refuse, and the game plays as well in a window.
  });
}

function onKeyDown(game: Game, event: KeyboardEvent): void {
  const { target, repeat } = event;
  // A slider that was moved keeps the focus, and knows none of these keys.
  if (repeat || isTextEntry(target) || target instanceof HTMLSelectElement) return;
  const paused = game.state === 'paused';
  if (isPressOf('fullscreen', event)) toggleFullscreen();
  if (isPressOf('lights', event) && isDriving(game)) game.hud.lightGesture.down();
  if (event.code === 'Escape') onEscape(game, event);
  else if (isPressOf('pause', event)) onPauseKey(game);
  if (isPressOf('recMode', event) && (paused || isDriving(game))) applySetting(game, 'recMode', !game.settings.recMode);
  if (isStartKey(event) && canPadStart(game)) quickStart(game);
}

/** One press closes one thing. The menus have had their turn, but they leave the pause alone. */
function onEscape(game: Game, event: KeyboardEvent): void {
  if (event.defaultPrevented || (game.state === 'paused' && leaveTopDialog())) return;
  onPauseKey(game);
}

/** What lies under a dialog stays as it is. */
function onPauseKey(game: Game): void {
  if (!isDriving(game) && overlayOpen()) return;
  if (game.state === 'replay') endReplay(game);
  else if (game.settingsUi.settingsOpen) closeSettings(game);
  else if (game.state === 'paused') resume(game);
  else pause(game);
}

function goBack(game: Game): boolean {
  if (isDriving(game)) pause(game);
  else if (game.run.revive.open) declineRevive(game);
  else if (declineInvite() || leaveTopDialog()) return true;
  else if (game.state === 'paused') onPauseKey(game);
  else if (game.state === 'replay') endReplay(game);
  else if (game.state === 'spectating') stopWatching(game);
  else if (isBetweenRuns(game.state)) return leaveTopScreen();
  return true;
}

/** The card covers nothing, so only a player who has gone to it with keys or a pad is done with it. */
function declineInvite(): boolean {
  const card = document.activeElement?.closest('.pt-invite');
  return card ? pressFirst(card, '[value="no"]') : false;
}

/** Answers whether there was one. Without a way out it still shields what lies beneath it. */
function leaveTopDialog(): boolean {
  const top = topDialog() ?? topmost('.support, #tip-bubble');
  if (top && !pressFirst(top, '.gift-close') && !pressFirst(top, WAY_OUT.ofDialog)) escapeDialog(top);
  return top !== undefined;
}

function leaveTopScreen(): boolean {
  const screens = [...document.querySelectorAll('.screen:not(.hidden, #menu), #sq-dock')];
  return screens.reverse().some((screen) => pressFirst(screen, WAY_OUT.ofScreen));
}
