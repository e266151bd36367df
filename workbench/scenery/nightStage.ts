// The game's own renderer and sky, for scenes that show a piece of the night as a player would see it.
import { PerspectiveCamera, Scene, type Texture } from 'three';
import type { GameRenderer } from '@/render/GameRenderer';
import type { RenderTier } from '@/render/pixelRatio';
import { bakeNightEnv, LOW_ENV_TEXELS, NIGHT_ENV } from '@/render/surfaces/envMaps';
import { SkyEnvironment } from '@/scenery/sky/SkyEnvironment';
import { FOG_TUNING } from '@/track/tuning';
import { showAtLevel, tierRenderer } from '../render/tierRenderer';

const FIELD_OF_VIEW = 62;

/** By whether the tier is low. */
const nights = new Map<boolean, { env: SkyEnvironment; environment: Texture }>();
let renderer: GameRenderer | undefined;

async function makeNight({ scene, renderer: engine }: GameRenderer, low: boolean) {
  const environment = await bakeNightEnv(engine, low ? LOW_ENV_TEXELS : NIGHT_ENV.texels);
  return { env: new SkyEnvironment(scene, low), environment };
}

/** An empty scene under the sky of a quality tier. Renderer and skies are kept from one picture to the next. */
export async function nightStage(tier: RenderTier): Promise<{ renderer: GameRenderer; env: SkyEnvironment }> {
  renderer ??= tierRenderer(new Scene(), new PerspectiveCamera(FIELD_OF_VIEW, 1, 0.1, FOG_TUNING.far), tier);
  showAtLevel(renderer, tier);
  const { scene } = renderer;
  const low = tier === 'low';
  const night = nights.get(low) ?? (await makeNight(renderer, low));
  nights.set(low, night);
  const { env, environment } = night;
  Object.assign(scene, { fog: env.fog, background: env.background, environment });
  scene.environmentIntensity = NIGHT_ENV.intensity;
  scene.clear().add(env.group);
  return { renderer, env };
}
