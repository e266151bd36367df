/** One rev of the engine in the menu, up to the limiter and down again, with all its pops and flames. */
import { randRange } from '@/base/maths';
import { fireExhaust } from '@/core/audio/engineEvents';
import type { Game } from '@/core/Game';
import type { BackfireFrame } from '@/player/backfire/bangs';
import { playTurboStyle } from '@/sound/engine/turboRelease';

const SECONDS = { revUp: 1.4, whole: 3.4 } as const;
const RPM = { from: 0.25, top: 0.95, idle: 0.12, fallPerSecond: 0.9, limiter: 0.84, atLift: 0.9 } as const;

export class EnginePreview {
  /** Seconds since it began; -1 while none plays. */
  preview = -1;
  /** The preview is the starter dialog's, which is heard whatever the settings say. */
  previewInd = false;
  onEnd: (() => void) | undefined;
  readonly frame: BackfireFrame = { throttle: false, gear: 3, rpm: 0, launch: false, boosting: false };
}

export function startEnginePreview(game: Game, onEnd?: () => void): void {
  stopEnginePreview(game);
  game.backfire.reset();
  game.rev.preview = 0;
  game.rev.onEnd = onEnd;
}

export function stopEnginePreview({ rev, player }: Game): void {
  if (rev.preview < 0) return;
  rev.preview = -1;
  rev.previewInd = false;
  player.body.launching = false;
  rev.onEnd?.();
}

/** Answers the revs for the engine's sound, or null while no preview plays. */
export function updatePreview(game: Game, dt: number): number | null {
  const { rev, settings } = game;
  if (rev.preview < 0) return null;
  const { frame } = rev;
  const wasRevving = rev.preview < SECONDS.revUp;
  rev.preview += dt;
  frame.throttle = rev.preview < SECONDS.revUp;
  frame.launch = game.player.body.launching = frame.throttle && settings.threeStep && !rev.previewInd;
  const rpm = previewRpm(rev);
  frame.rpm = frame.throttle ? rpm : RPM.atLift;
  if (wasRevving && !frame.throttle && settings.turbo !== 'off') playTurboStyle(game.audio, settings.turbo, 1);
  fireExhaust(game, dt, frame);
  if (rev.preview <= SECONDS.whole) return rpm;
  stopEnginePreview(game);
  return null;
}

function previewRpm({ preview, frame }: EnginePreview): number {
  if (frame.launch) return randRange(RPM.limiter, 1);
  if (frame.throttle) return Math.min(RPM.top, RPM.from + (preview / SECONDS.revUp) * (1 - RPM.from));
  return Math.max(RPM.idle, RPM.top - (preview - SECONDS.revUp) * RPM.fallPerSecond);
}
