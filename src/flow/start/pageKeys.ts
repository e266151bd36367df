/** The keys that belong to the whole game and not to the driving, and the device's back button. */

import type { Game } from '@/core/Game';
import { canPadStart, isDriving } from '@/core/gameQueries';
import { isStartKey, isTyping } from '@/player/input/driveKeys';
import { isBound } from '@/player/input/keyBindings';
import { applySetting } from '../applySetting';
import { pause, resume } from '../run/pause';
import { quickStart } from '../run/runStart';

declare global {
  interface Window {
    /** Answers whether the game used a press of "back". The app shells and the gamepad call it. */
    __corvenaBack?: () => boolean;
  }
}

/** A dialog lies over the screens, so its way out comes first; of two dialogs, the later in the page is on top. */
const BACK_BUTTONS = [
  '.support:not(.hidden) :is([id$="-close"], [id$="-no"], #gfx-skip)',
  '.screen:not(.hidden, #menu) :is([id$="-back"], #btn-menu)',
] as const;

export function installPageKeys(game: Game): void {
  window.__corvenaBack = () => goBack(game);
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
  if (event.repeat || isTyping(event)) return;
  const { code } = event;
  const paused = game.state === 'paused';
  if (isBound('fullscreen', code)) toggleFullscreen();
  if (isBound('lights', code) && isDriving(game)) game.hud.lightGesture.down();
  if (code === 'Escape' || isBound('pause', code)) (paused ? resume : pause)(game);
  if (isBound('recMode', code) && (paused || isDriving(game))) applySetting(game, 'recMode', !game.settings.recMode);
  if (isStartKey(event) && canPadStart(game)) quickStart(game);
}

function goBack(game: Game): boolean {
  if (isDriving(game)) pause(game);
  else if (game.state === 'paused') resume(game);
  else if (game.state === 'menu' || game.state === 'gameover') return leaveTopScreen();
  return true;
}

function leaveTopScreen(): boolean {
  const button = BACK_BUTTONS.flatMap((selector) => [...document.querySelectorAll<HTMLElement>(selector)].reverse()).at(
    0,
  );
  button?.click();
  return button !== undefined;
}
