/**
 * A race that is paused or over stands still. While nobody touches anything its last picture stays too. In a pause the
 * game only looks around now and then: for the relay, and for what ends without a touch, such as a car that was still
 * being built. Only other players drive on, in a few pictures a second.
 */
import type { Game } from '../Game';
import { fillsCanvas } from './coveredScene';
import type { FrameLoopState } from './FrameLoopState';

/** After a run the camera still glides to its rest for some seconds. */
const REST_MS = { afterTouch: 1000, afterRun: 5000 } as const;
/** A look lasts longer than any display's period, so that pacing does not mistake it for one. */
const PACE_MS = { alone: { look: 250, picture: 5000 }, amongOthers: { look: 125, picture: 100 } } as const;

export function askForFrame(loop: FrameLoopState): void {
  loop.rest = undefined;
  loop.request = requestAnimationFrame(loop.frame);
}

/** Whatever the player does may change the picture, also some frames later. */
export function stirScene(loop: FrameLoopState): void {
  loop.stirredAt = performance.now();
  if (loop.rest === undefined) return;
  clearTimeout(loop.rest);
  // A race that goes on now must not jump ahead by the time since the last look.
  loop.lastFrame = loop.lastRaf = 0;
  askForFrame(loop);
}

/** Not the petrol station behind a summary, nor a car on which the shop shows its goods. */
export function standsStill({ state, backdrop, rig }: Game): boolean {
  return state === 'paused' || (state === 'gameover' && !backdrop.on && !rig.showroom.on);
}

export function isUntouched(game: Game, now: number): boolean {
  const restAfter = game.state === 'paused' ? REST_MS.afterTouch : REST_MS.afterRun;
  return standsStill(game) && now - game.loop.stirredAt > restAfter;
}

/**
 * A pad is read in the frames, and a short press must not fall between two of them. The drivers whom this client moves
 * for a whole room drive on.
 */
export function mayLookAround(game: Game, now: number): boolean {
  const isResting = game.state === 'paused' && isUntouched(game, now);
  return isResting && !game.input.pad.state.connected && game.freeRoam.bots.length === 0;
}

function paceOf({ state, remotes }: Game) {
  const seesOthers = state === 'paused' && remotes.cars.some(({ group }) => group.visible);
  return PACE_MS[seesOthers ? 'amongOthers' : 'alone'];
}

export const lookAroundMs = (game: Game): number => paceOf(game).look;

/** Whether the picture of a race that stands still stays for this frame. */
export function keepsStillPicture(game: Game, now: number): boolean {
  const { loop } = game;
  if (!isUntouched(game, now)) return false;
  if (fillsCanvas(game) && now - loop.backdropAt < paceOf(game).picture) return true;
  loop.backdropAt = now;
  return false;
}
