// The game's own renderer and sky, for scenes that show a piece of the night as a player would see it.
import { PerspectiveCamera, Scene } from 'three';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { bakeNightEnv } from '@/render/envMaps';
import { GameRenderer } from '@/render/GameRenderer';
import type { RenderTier } from '@/render/pixelRatio';
import { resizeRenderer, setQuality } from '@/render/renderQuality';
import { SkyEnvironment } from '@/scenery/sky/SkyEnvironment';
import { FOG_TUNING } from '@/track/tuning';
import { stageCanvas } from '../stage';

const FIELD_OF_VIEW = 62;

const skies = new Map<boolean, SkyEnvironment>();
let renderer: GameRenderer | undefined;

async function openRenderer(tier: RenderTier): Promise<GameRenderer> {
  installWorldBend();
  const camera = new PerspectiveCamera(FIELD_OF_VIEW, innerWidth / innerHeight, 0.1, FOG_TUNING.far);
  const opened = new GameRenderer(stageCanvas(), tier, new Scene(), camera);
  opened.renderer.debug.checkShaderErrors = true;
  opened.scene.environment = await bakeNightEnv(opened.renderer, 64);
  resizeRenderer(opened, innerWidth, innerHeight);
  return opened;
}

/** An empty scene under the sky of a quality tier. Renderer and skies are kept from one picture to the next. */
export async function nightStage(tier: RenderTier): Promise<{ renderer: GameRenderer; env: SkyEnvironment }> {
  renderer ??= await openRenderer(tier);
  if (renderer.quality !== tier) setQuality(renderer, tier);
  const { scene } = renderer;
  const low = tier === 'low';
  const env = skies.get(low) ?? new SkyEnvironment(scene, low);
  skies.set(low, env);
  Object.assign(scene, { fog: env.fog, background: env.background });
  scene.clear().add(env.group);
  return { renderer, env };
}
