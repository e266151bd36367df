/**
 * The way to the full-screen prize stages: it chooses between the 3D reveal and the still one, and downloads them ahead
 * of time. It is light enough to be there from the start.
 */
import { onIdle } from '@/shell/idleTasks';
import { hideStageHold, holdStage } from './holdLayer';
import type { StageSpec } from './rewardStage';
import { type StageOptions, stageOptions, weakStageDevice } from './stageOptions';

export { hideStageHold, holdStage } from './holdLayer';

/** What both kinds of reveal can do. */
export interface RewardStage {
  /** Resolves once the player has closed it. Reveals queue up behind each other. */
  playStage(spec: StageSpec): Promise<void>;
}

/** `premios` is the prize reveal, `containers` the hall. */
export type StageKind = 'premios' | 'containers';

const WARM_WITHIN_MS = 1200;

export const warmedStages = new Set<StageKind>();

/** Weak devices get pictures. */
export function loadRewardStage(): Promise<RewardStage> {
  return weakStageDevice() ? import('./prize/stillReveal') : import('./prize/prizeReveal');
}

/**
 * Shows a prize that the player has just received, in this device's own way. It resolves when that is closed, and also
 * when the stage could not be loaded: the prize is theirs all the same.
 * @param holdMs how long the page is dark at most while the stage loads; 0 for not at all
 */
export async function revealPrize(spec: Omit<StageSpec, keyof StageOptions>, holdMs?: number): Promise<void> {
  if (holdMs !== 0) holdStage(holdMs);
  try {
    const { playStage } = await loadRewardStage();
    await playStage({ ...spec, ...stageOptions() });
  } catch {
    hideStageHold();
  }
}

/** In a quiet moment. A download that failed may be asked for again. */
export function warmStage(kind: StageKind): void {
  if (warmedStages.has(kind) || (kind === 'premios' && weakStageDevice())) return;
  warmedStages.add(kind);
  onIdle(() => {
    warm(kind).catch(() => warmedStages.delete(kind));
  }, WARM_WITHIN_MS);
}

async function warm(kind: StageKind): Promise<void> {
  if (kind === 'premios') await (await import('./prize/prizeReveal')).warm();
  else await (await import('./ContainerRoom3d')).ContainerRoom3d.warm();
}
