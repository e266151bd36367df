/** What the game knows about its own drawing, and the tier that follows from the settings. */
import type { CarDetail } from '@/cars/build/carDetail';
import type { RenderTier } from '@/render/pixelRatio';
import { gfxLevel } from '@/render/quality/gfxOptions';
import { type QualityChoice, QualityUp } from '@/render/quality/QualityUp';
import { hasLittleMemory } from '@/scenery/stages/stageOptions';
import { setQueuedQuality } from '@/shell/settings/settings';
import type { Game } from '../Game';
import { DeviceBenchState } from './deviceBench';

export class GraphicsState {
  /** The lightest way of drawing, for the weakest devices. */
  micro = false;
  readonly weakDev = hasLittleMemory();
  /** The car detail that was applied last. */
  gfxCarLod: CarDetail | null = null;
  /** Nothing is drawn while new shaders compile. Only the end of the latest hold lifts it. */
  holdRender = false;
  holdId = 0;

  readonly device = new DeviceBenchState();
  readonly qualityUp = new QualityUp();
  /** A change of quality that waits for the menu or the next start; `up` marks a trial. */
  qualityPending: (QualityChoice & { up: boolean }) | null = null;
  /** While the tier changes no frame runs, and a start that is asked for waits here. */
  qualitySwitching = false;
  afterQualitySwitch: (() => void) | null = null;
  /** The governor's seconds of struggle at the previous frame. */
  lastStruggle = 0;
  /** The scene has been under heavy load, and the governor is still to hear of its end. */
  heavyWas = false;
  /** Tiles of a large picture: one is drawn in each frame. */
  readonly snapJobs: (() => void)[] = [];
}

/** The renderer's tier for the player's quality setting. */
export function rq({ settings }: Game): RenderTier {
  return gfxLevel(settings.quality);
}

export function isLite({ settings }: Game): boolean {
  return settings.lite && settings.quality === 'low';
}

/** The change that was waiting is carried out now, or the player has overruled it. */
export function dropPendingQuality({ graphics }: Game): void {
  graphics.qualityPending = null;
  setQueuedQuality(null);
}
