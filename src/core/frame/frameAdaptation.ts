/** Hands each frame's times to those who adjust the game by them: the resolution, the pacing and the display's rate. */
import { ritmoOn, ritmoUnset } from '@/render/quality/gfxOptions';
import type { AdaptFrame } from '@/render/quality/governor/AutoResolution';
import { adapt, takeGpu } from '@/render/quality/governor/adaptation';
import { SampleList } from '@/render/quality/governor/SampleList';
import { type HzFrame, stepRefreshRate } from '@/render/quality/refresh/RefreshRateManager';
import type { Game } from '../Game';
import { behindScreen } from './coveredScene';
import { PERIOD_60_HZ_MS } from './displayPeriod';
import { paceRetune, paceUpdate } from './framePacing';

/** One record, filled anew every frame. */
export class MeasuredFrame implements AdaptFrame {
  now = 0;
  iv = 0;
  cpu = 0;
  gpu = new SampleList(0);
  target = PERIOD_60_HZ_MS;
  valid = false;
}

const hzFrame: HzFrame = { now: 0, iv: 0, valid: false, race: false, cap: 0, steady: false, P: 0 };

/**
 * Must run before `loop.lastFrame` moves on to `now`, or the interval would be 0. A `lastFrame` of
 * 0 marks a break, so the frame loop skips the call then.
 */
export function adaptToFrame(game: Game, now: number): void {
  const { adaptFrame, rt, gate, lastFrame, lastCpu } = game.loop;
  adaptFrame.now = now;
  adaptFrame.iv = now - lastFrame;
  adaptFrame.cpu = lastCpu;
  adaptFrame.gpu = takeGpu(game.renderer);
  // A target of 0 means no cap; the period of 60 Hz then stands in.
  adaptFrame.target = gate.targetMs || PERIOD_60_HZ_MS;
  adaptFrame.valid = isTypicalFrame(game);
  adapt(game.renderer, adaptFrame, game.state === 'running');
  if (ritmoOn()) paceUpdate(rt, adaptFrame, ritmoUnset());
  else rt.k = 0;
  steerDisplayRate(game);
}

/** Only frames that show the moving scene in full tell what the device can do. */
function isTypicalFrame(game: Game): boolean {
  if (game.careerRun.crMap) return false;
  const moving = game.state === 'running' || (game.state === 'menu' && !game.rig.showroom.on);
  return moving && !game.graphics.holdRender && !document.hidden && !behindScreen(game);
}

function steerDisplayRate({ loop, state }: Game): void {
  const { hz, adaptFrame, rt } = loop;
  if (!hz) return;
  hzFrame.now = adaptFrame.now;
  hzFrame.iv = adaptFrame.iv;
  // Stricter than for the resolution: a menu frame may count there, but never here.
  hzFrame.valid = adaptFrame.valid && state === 'running';
  hzFrame.race = state !== 'menu';
  hzFrame.cap = loop.cap;
  hzFrame.steady = ritmoOn();
  hzFrame.P = rt.P;
  const rate = stepRefreshRate(hz, hzFrame);
  if (rate === 0) return;
  // A lock counts periods of the old rate: `k` = 2 is 33.3 ms at 60 Hz, but 16.7 ms at 120 Hz. So
  // the lock is dropped and judging starts afresh.
  paceRetune(rt, adaptFrame.now, rate);
  // Left to itself, the running estimate would ease towards the new period by a tenth at a time,
  // while an unlocked gate already counts in it.
  loop.vsync = rt.P;
}
