/** When a menu screen covers the scene, the scene is drawn less often, or left as it stands. */
import type { Object3D } from 'three';
import type { ScreenName } from '@/hud/HudSlots';
import { warmDraw } from '@/render/warmup/shaderWarmup';
import type { Game } from '../Game';
import type { FrameLoopState } from './FrameLoopState';

const COVER_SCREENS: ReadonlySet<ScreenName> = new Set([
  'modes',
  'mp',
  'account',
  'settings',
  'ranking',
  'shop',
  'market',
  'spin',
  'pass',
]);
/** A little under a thirtieth of a second, so that a frame that comes early is not skipped as well. */
const BACKDROP_INTERVAL_MS = 1000 / 30 - 2;

/** For a rev of the engine the screen steps aside, and for an item that the shop shows on the car. */
function isCovered({ state, hud, rev, rig }: Game): boolean {
  return state === 'menu' && COVER_SCREENS.has(hud.current) && rev.preview < 0 && !rig.showroom.on;
}

/** The containers' room and the season pass are opaque and have scenes of their own; the career's map is one itself. */
export function isReplaced({ state, screens, careerRun }: Game): boolean {
  if (careerRun.crMap) return true;
  return state === 'menu' && (screens.trunk.inst?.coversScene === true || screens.pass.inst?.coversScene === true);
}

/**
 * The last picture stays behind the ranked hub and the career's drawn road, which let nothing through, and on the
 * low tier behind every screen, as long as it still fits the canvas.
 */
export function behindScreen(game: Game): boolean {
  const { settings, state, screens } = game;
  const hides = screens.ranked.inst?.coversScene || screens.career.inst?.coversScene;
  const isHidden = state === 'menu' && hides === true;
  const mayStay = isHidden || (isCovered(game) && settings.quality === 'low');
  return mayStay && fillsCanvas(game);
}

/** The canvas shows what has just been drawn on it. */
export function keepPicture({ canvas, loop }: Game): void {
  loop.drawnW = canvas.width;
  loop.drawnH = canvas.height;
}

/** The canvas has lost its picture: the next frame draws it, whatever lies over it. */
export function forgetPicture(loop: FrameLoopState): void {
  loop.drawnW = loop.backdropAt = 0;
}

/** A real draw of the scene, or of its child `only`, between two pictures. Without a post chain it wipes the canvas. */
export function drawAhead({ renderer, scene, loop }: Game, only?: Object3D): void {
  warmDraw(renderer, scene, only);
  forgetPicture(loop);
}

/** Whether the last picture is still there: another size wipes the canvas. */
export function fillsCanvas({ canvas, loop }: Game): boolean {
  return canvas.width === loop.drawnW && canvas.height === loop.drawnH;
}

/** Whether this frame is skipped to hold a covered scene at 30 frames a second. */
export function backdrop30(game: Game, now: number): boolean {
  const { loop } = game;
  if (!loop.limitBackdrop || !isCovered(game)) return false;
  if (now - loop.backdropAt < BACKDROP_INTERVAL_MS) return true;
  loop.backdropAt = now;
  return false;
}
