/** Begins a fase of the career: from the screen that prepared it to the road. */
import { pageRoot } from '@/base/dom/elements';
import { afterTwoFrames } from '@/base/frames';
import type { CarreiraTentativa } from '@/career/race/careerAttempt';
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import { crEnd } from './careerRun';
import { toMenu } from './returnToMenu';
import { startRace } from './runStart';

const VEIL_FADE_MS = 400;

/** Starts a prepared fase under a veil. Answers false, and leaves everything as it is, where no run can start now. */
export function crBegin(game: Game, attempt: CarreiraTentativa): boolean {
  const { careerRun, online } = game;
  if (online.match || !isBetweenRuns(game.state)) return false;
  careerRun.crMap = null;
  game.screens.entrada.preload();
  careerRun.crStart = attempt;
  game.runMode = attempt.fase.policia.modo === 'perseguicao' ? 'chase' : 'classic';
  game.dailyRun = false;
  const veil = document.createElement('div');
  veil.className = 'cr-veu';
  pageRoot().append(veil);
  requestAnimationFrame(() => {
    try {
      startUnderVeil(game, attempt);
    } finally {
      afterTwoFrames(() => liftVeil(veil));
    }
  });
  return true;
}

/** An attempt that cannot start after all, or whose start fails, is dropped: its screen would wait for ever. */
function startUnderVeil(game: Game, attempt: CarreiraTentativa): void {
  if (game.careerRun.crStart !== attempt) return;
  try {
    if (isBetweenRuns(game.state)) startRace(game);
  } catch (error) {
    toMenu(game);
    throw error;
  }
  const waits = game.graphics.afterQualitySwitch !== null;
  if (isBetweenRuns(game.state) && !waits) crEnd(game);
}

function liftVeil(veil: HTMLElement): void {
  veil.style.opacity = '0';
  setTimeout(() => veil.remove(), VEIL_FADE_MS);
}
