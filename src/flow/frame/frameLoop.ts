/** The one callback that drives the game: it paces the frames, moves the world in sub-steps and draws it. */
import { warmFastCool, warmHold, warmQuietInput } from '@/base/loading/warmGate';
import { filmWarp } from '@/coach/film/TutorialFilm';
import { treinoWarp } from '@/coach/training/TreinoRun';
import { frameMusic } from '@/core/audio/raceMusic';
import { backdrop30, behindScreen, isReplaced, keepPicture } from '@/core/frame/coveredScene';
import type { FrameLoopState } from '@/core/frame/FrameLoopState';
import { adaptToFrame } from '@/core/frame/frameAdaptation';
import { aimFrameGate } from '@/core/frame/frameCap';
import { passFrameGate } from '@/core/frame/frameGate';
import { paceScreen } from '@/core/frame/framePacing';
import {
  askForFrame,
  isUntouched,
  keepsStillPicture,
  lookAroundMs,
  mayLookAround,
  standsStill,
  stirScene,
} from '@/core/frame/pausedScene';
import { prepareStart } from '@/core/frame/startPreparation';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { isBetweenRuns } from '@/core/gameStates';
import { checkAutoQuality } from '@/core/graphics/autoQuality';
import { benchStep } from '@/core/graphics/deviceBench';
import { resize } from '@/core/graphics/graphicsChanges';
import { fpsHudFrame } from '@/hud/fps/fpsHud';
import { driveBots } from '@/online/freeRoam/roomBots';
import { countInPreparation } from '@/online/match/gridPlace';
import { noteCountdownFrame } from '@/online/match/loadWait';
import { renderFrame, renderInstead } from '@/render/GameRenderer';
import { activePerfMonitor } from '@/render/perf/activeMonitor';
import { screenHz } from '@/render/quality/refresh/RefreshRateManager';
import { parallelShaders } from '@/render/warmup/shaderWarmup';
import { stageCovers } from '@/scenery/stages/stageCover';
import { setMenuNavRacing } from '@/shell/menu/menuNav';
import { shopShowcaseDrawing } from '@/shop/showcase/showcaseState';
import { step } from '../step/step';

/** In seconds. After a stall the game falls behind the clock instead of jumping ahead. */
const ELAPSED = { most: 0.15, subStep: 0.05, negligible: 0.0001 } as const;
/** Intervals outside this range, in ms, say nothing about the display. */
const VSYNC = { shortestMs: 2, longestMs: 70, easing: 0.1 } as const;
/** Whatever the player does. A pad's press is a click, and on a slider an input. */
const STIRRING = ['pointerdown', 'pointermove', 'keydown', 'click', 'input'] as const;

export function startFrames(game: Game): void {
  const { loop } = game;
  loop.frame = (now) => {
    // First of all, so that a frame that throws does not end the game.
    if (mayLookAround(game, now)) loop.rest = setTimeout(askForFrame, lookAroundMs(game), loop);
    else askForFrame(loop);
    frame(game, now);
  };
  const markInput = (): void => {
    loop.gate.inputMark = true;
  };
  const stir = (): void => stirScene(loop);
  const first = { capture: true, passive: true };
  for (const type of ['pointerdown', 'keydown']) addEventListener(type, markInput, first);
  for (const type of STIRRING) addEventListener(type, stir, first);
  askForFrame(loop);
}

/** Only a fatal error ends the loop. */
export function stopFrames({ loop }: Game): void {
  clearTimeout(loop.rest);
  cancelAnimationFrame(loop.request);
}

function frame(game: Game, now: number): void {
  const { loop, graphics } = game;
  // While other graphics are on their way, the picture is not yet what the player asked for.
  if (!standsStill(game) || graphics.qualitySwitching || graphics.holdRender) stirScene(loop);
  steerWarmUps(game);
  setMenuNavRacing(isDriving(game));
  countInPreparation(game);
  if (loop.bootPaused || graphics.qualitySwitching || prepareStart(game, step)) {
    loop.lastFrame = loop.lastRaf = 0;
    return;
  }
  measureDisplay(loop, now);
  aimFrameGate(game);
  if (!passFrameGate(loop.gate, now, loop.lastFrame > 0)) return;
  if (loop.resizeDue) resize(game);
  if (loop.lastFrame > 0) adaptToFrame(game, now);
  checkAutoQuality(game);
  if (!isUntouched(game, now)) fpsHudFrame(now);

  const startedAt = performance.now();
  const elapsed = loop.lastFrame > 0 ? Math.min(ELAPSED.most, (now - loop.lastFrame) / 1000) : 0;
  if (!isReplaced(game)) advance(game, now, elapsed);
  frameMusic(game);
  loop.lastFrame = now;
  const drawnFrom = performance.now();
  if (!drawCareerMap(game, elapsed)) draw(game, now);
  noteCountdownFrame(game);
  const endedAt = performance.now();
  loop.lastCpu = endedAt - startedAt;
  activePerfMonitor()?.frame(now, startedAt, drawnFrom, endedAt);
}

/**
 * Background work belongs to the menu, which stands empty until the first car is in. Where that work blocks the page it
 * also waits for the player's hands, but not in the showroom: there it is for what they look at.
 */
function steerWarmUps({ state, renderer, rig, warm }: Game): void {
  const inMenu = state === 'menu';
  renderer.idleWarm = inMenu;
  warmHold(!isBetweenRuns(state));
  warmFastCool(inMenu && !warm.firstCarIn);
  warmQuietInput(inMenu && !rig.showroom.on && !parallelShaders(renderer));
}

function measureDisplay(loop: FrameLoopState, now: number): void {
  const intervalMs = now - loop.lastRaf;
  if (loop.lastRaf > 0) {
    if (intervalMs > VSYNC.shortestMs && intervalMs < VSYNC.longestMs) {
      loop.vsync += (intervalMs - loop.vsync) * VSYNC.easing;
    }
    paceScreen(loop.rt, now, intervalMs, loop.hz ? screenHz(loop.hz) : 0);
  }
  loop.lastRaf = now;
}

/** Slow motion shortens the time that passes. At least one step runs, even when none has. */
function advance(game: Game, now: number, elapsed: number): void {
  const { stream } = game.mp;
  let left = elapsed * treinoWarp(game.treino, game.state, elapsed) * filmWarp(game.film, game.state, elapsed);
  left *= game.careerRun.crStart?.run.warp(elapsed) ?? 1;
  do {
    const dt = Math.min(ELAPSED.subStep, left);
    left -= dt;
    stream.stepAt = now - left * 1000;
    step(game, dt);
  } while (left > ELAPSED.negligible);
  driveBots(game, now);
}

/** While it is open it stands in the place of the scene, and is drawn when something has moved on it. */
function drawCareerMap(game: Game, elapsed: number): boolean {
  const { renderer, careerRun, graphics } = game;
  const { crMap } = careerRun;
  if (crMap?.frame(elapsed) && !graphics.holdRender) {
    renderInstead(renderer, () => crMap.render(renderer));
    keepPicture(game);
  }
  return crMap !== null;
}

function draw(game: Game, now: number): void {
  const { renderer } = game;
  renderer.worldScroll = game.worldDistance;
  if (game.graphics.holdRender) return;
  benchStep(game, now);
  game.graphics.snapJobs.shift()?.();
  if (shopShowcaseDrawing() || stageCovers() || isReplaced(game) || behindScreen(game) || backdrop30(game, now)) return;
  if (keepsStillPicture(game, now)) return;
  if (game.backdrop.resultPosto?.skipDraw(now)) return;
  renderFrame(renderer);
  keepPicture(game);
}
