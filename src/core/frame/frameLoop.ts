/** The one callback that drives the game: it paces the frames, moves the world in sub-steps and draws it. */

import { warmHold, warmQuietInput } from '@/base/warmGate';
import { fpsHudFrame } from '@/hud/fps/fpsHud';
import { renderFrame } from '@/render/GameRenderer';
import { activePerfMonitor } from '@/render/perf/perfPanel';
import { makeRefreshRateManager, screenHz } from '@/render/quality/refresh/RefreshRateManager';
import { parallelShaders } from '@/render/shaderWarmup';
import { setMenuNavRacing } from '@/shell/menu/menuNav';
import { frameMusic } from '../audio/raceMusic';
import type { Game } from '../Game';
import { isDriving } from '../gameQueries';
import { checkAutoQuality } from '../graphics/autoQuality';
import { benchStep } from '../graphics/deviceBench';
import { step } from '../step/step';
import { backdrop30, behindScreen } from './coverTests';
import { PERIOD_60_HZ_MS } from './displayPeriod';
import { adaptToFrame, MeasuredFrame } from './frameAdaptation';
import { aimFrameGate } from './frameCap';
import { FrameGate, passFrameGate } from './frameGate';
import { FramePaceState, paceScreen } from './framePacing';
import { prepareStart } from './startPreparation';

/** In seconds. After a stall the game falls behind the clock instead of jumping ahead. */
const ELAPSED = { most: 0.15, subStep: 0.05, negligible: 0.0001 } as const;
/** Intervals outside this range, in ms, say nothing about the display. */
const VSYNC = { shortestMs: 2, longestMs: 70, easing: 0.1 } as const;

export class FrameLoopState {
  readonly frame: FrameRequestCallback;
  request = 0;
  /** When the display last called, and when the last game frame ran. 0 marks a break: no time passes across it. */
  lastRaf = 0;
  lastFrame = 0;
  /** Script time of the last game frame, in ms. */
  lastCpu = 0;
  /** A running estimate of the display's period, in ms. */
  vsync = PERIOD_60_HZ_MS;
  /** This frame's cap in frames a second; 0 for none. */
  cap = 0;
  readonly gate = new FrameGate();
  readonly rt = new FramePaceState();
  /** The frame as pacing and the governors judge it. */
  readonly adaptFrame = new MeasuredFrame();
  /** Only where the app lets the game choose the display's rate. */
  readonly hz = makeRefreshRateManager();
  carLoading = false;

  /** The canvas's size at the last drawn frame, and when a covered scene was last drawn. */
  drawnW = 0;
  drawnH = 0;
  backdropAt = 0;
  readonly limitBackdrop = new URLSearchParams(location.search).get('fundo30') !== '0';

  constructor(game: Game) {
    this.frame = (now) => frame(game, now);
  }
}

export function startFrames({ loop }: Game): void {
  const markInput = (): void => {
    loop.gate.inputMark = true;
  };
  for (const type of ['pointerdown', 'keydown']) addEventListener(type, markInput, { capture: true, passive: true });
  loop.request = requestAnimationFrame(loop.frame);
}

/** Only a fatal error ends the loop. */
export function stopFrames({ loop }: Game): void {
  cancelAnimationFrame(loop.request);
}

function frame(game: Game, now: number): void {
  const { loop } = game;
  // First of all, so that a frame that throws does not end the game.
  loop.request = requestAnimationFrame(loop.frame);
  steerWarmUps(game);
  setMenuNavRacing(isDriving(game));
  if (game.graphics.qualitySwitching || prepareStart(game)) {
    loop.lastFrame = loop.lastRaf = 0;
    return;
  }
  measureDisplay(loop, now);
  aimFrameGate(game);
  if (!passFrameGate(loop.gate, now, loop.lastFrame > 0)) return;
  if (loop.lastFrame > 0) adaptToFrame(game, now);
  checkAutoQuality(game);
  fpsHudFrame(now);

  const startedAt = performance.now();
  advance(game, loop.lastFrame > 0 ? Math.min(ELAPSED.most, (now - loop.lastFrame) / 1000) : 0);
  frameMusic(game);
  loop.lastFrame = now;
  const drawnFrom = performance.now();
  draw(game, now);
  const endedAt = performance.now();
  loop.lastCpu = endedAt - startedAt;
  activePerfMonitor()?.frame(now, startedAt, drawnFrom, endedAt);
}

/** Background work belongs to the menu, and where it blocks the page it also waits for the player's hands. */
function steerWarmUps({ state, renderer }: Game): void {
  renderer.idleWarm = state === 'menu';
  warmHold(state !== 'menu' && state !== 'gameover');
  warmQuietInput(state === 'menu' && !parallelShaders(renderer));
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

/** At least one step runs, even when no time has passed. */
function advance(game: Game, elapsed: number): void {
  let left = elapsed;
  do {
    const dt = Math.min(ELAPSED.subStep, left);
    step(game, dt);
    left -= dt;
  } while (left > ELAPSED.negligible);
}

function draw(game: Game, now: number): void {
  const { renderer, canvas, loop } = game;
  renderer.worldScroll = game.worldDistance;
  if (game.graphics.holdRender) return;
  benchStep(game, now);
  game.graphics.snapJobs.shift()?.();
  if (behindScreen(game) || backdrop30(game, now) || game.backdrop.resultPosto?.skipDraw(now)) return;
  renderFrame(renderer);
  loop.drawnW = canvas.width;
  loop.drawnH = canvas.height;
}
