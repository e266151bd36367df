// The game's own renderer on the stage canvas, at a fixed graphics level and with one pixel per layout pixel.
import type { PerspectiveCamera, Scene } from 'three';
import { setRenderTier } from '@/cars/traffic/renderTier';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { setLightFxMode } from '@/render/effects/lightFx';
import { GameRenderer } from '@/render/GameRenderer';
import { type GfxOptions, gfxLevelOf, gfxPreset } from '@/render/quality/gfxPresets';
import { renderOptionsOf, resizeRenderer, setOptions, setRatio, setSaturation } from '@/render/renderQuality';
import { stageCanvas } from '../stage';

/** Tier and extra level of each preset, with the saturation and the glow that a player gets by default. */
const LEVELS = {
  low: { tier: 'low', ultra: 'off', saturation: 1, glow: 'normal' },
  medium: { tier: 'medium', ultra: 'off', saturation: 1.5, glow: 'soft' },
  high: { tier: 'high', ultra: 'off', saturation: 1.5, glow: 'soft' },
  ultra: { tier: 'high', ultra: 'ultra', saturation: 1.5, glow: 'normal' },
  extreme: { tier: 'high', ultra: 'extreme', saturation: 1.5, glow: 'normal' },
} as const;

export type GraphicsLevel = keyof typeof LEVELS;

/** Draw with `renderFrame`. A reusable scene keeps the renderer and calls `showAtLevel` for each picture. */
export function tierRenderer(scene: Scene, camera: PerspectiveCamera, level: GraphicsLevel = 'high'): GameRenderer {
  installWorldBend();
  const renderer = new GameRenderer(stageCanvas(), 'medium', scene, camera);
  // A picture is no race: a broken shader should say so.
  renderer.renderer.debug.checkShaderErrors = true;
  showAtLevel(renderer, level);
  return renderer;
}

export function showAtLevel(renderer: GameRenderer, level: GraphicsLevel, overrides: Partial<GfxOptions> = {}): void {
  const { tier, ultra, saturation, glow } = LEVELS[level];
  setRenderTier(renderer, gfxLevelOf(tier, ultra));
  setOptions(renderer, renderOptionsOf({ ...gfxPreset(tier, ultra), ...overrides }, 1));
  setSaturation(renderer, saturation);
  setLightFxMode(glow);
  resizeRenderer(renderer, innerWidth, innerHeight);
  setRatio(renderer, 1);
  renderer.camera.aspect = innerWidth / innerHeight;
  renderer.camera.updateProjectionMatrix();
}
