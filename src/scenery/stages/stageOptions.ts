/** What a screen needs to know before it opens a 3D stage. It imports nothing of 3D, so asking loads nothing. */
import { isTouchDevice } from '@/base/dom/elements';
import type { RenderTier } from '@/render/pixelRatio';
import { a11yState } from '@/shell/a11y/a11yState';
import { BUILD_TAG } from '@/shell/buildSettings';
import { deviceNavigator } from '@/shell/device';

export interface StageOptions {
  quality: RenderTier;
  /** Reduced motion. */
  calm: boolean;
  /** The photosensitive mode. */
  photo: boolean;
}

/** The prizes and what they come in. */
export const PRIZES_MODEL_URL = new URL('./premios.glb', import.meta.url).href;
/** The containers, and the hall in which they are opened. */
export const CONTAINERS_MODEL_URL = new URL('./containers.glb', import.meta.url).href;
/** The showroom's hall, and what stands in it. */
export const GARAGE_MODEL_URL = new URL('./garagem.glb', import.meta.url).href;

const WEAK_DEVICE_GB = 3;

const ask = { quality: (): RenderTier => 'medium', lite: () => false };

export function setStageQuality(quality: () => RenderTier, lite = ask.lite): void {
  ask.quality = quality;
  ask.lite = lite;
}

export function stageOptions(): StageOptions {
  return { quality: ask.quality(), calm: a11yState.reduceMotion, photo: a11yState.photo };
}

export function hasLittleMemory(): boolean {
  return (deviceNavigator().deviceMemory ?? Infinity) <= WEAK_DEVICE_GB;
}

/** Such a device is shown a still picture instead of a stage. */
export function weakStageDevice(): boolean {
  return hasLittleMemory() || (ask.quality() === 'low' && isTouchDevice()) || ask.lite();
}

export function stageStillUrl(itemId: string): string {
  const path = `./loja3d/${itemId}.webp?v=${BUILD_TAG}`;
  try {
    return new URL(path, document.baseURI).href;
  } catch {
    return path;
  }
}
