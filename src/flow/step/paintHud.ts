/** What the instruments read off the game: on every step of a race, and once when a run begins. */
import type { Game } from '@/core/Game';
import { distBeat, runDist } from '@/hud/distance/counterSlot';
import { updateHud } from '@/hud/race/RaceWidgets';
import { lifeDistance } from '@/online/freeRoam/lifeFigures';
import { distanceOnScreen } from '@/online/spectate/spectatedCar';

/** The frames that prepare a start take no step, and would leave the last run's figures on screen. */
export function paintReadouts(game: Game): void {
  const { hud, player, state, careerRun } = game;
  const distance = drivenDistance(game);
  const { crStart } = careerRun;
  const shownDistance = crStart ? Math.max(0, crStart.fase.meta - distance) : distance;
  updateHud(hud, player, shownDistance);
  runDist(hud, distance, state === 'running');
}

export function paintHud(game: Game): void {
  paintReadouts(game);
  const { run, tick, online, screens } = game;
  if (game.state !== 'running') return;
  distBeat(game.hud, game.music);
  game.rankGoal.update(tick.dt, run.distance);
  screens.freeBoard.inst?.update(tick.dt, drivenDistance(game), online.match?.players.length);
}

function drivenDistance(game: Game): number {
  return game.online.mode === 'free' ? lifeDistance(game) : distanceOnScreen(game) - game.run.startOffset;
}
