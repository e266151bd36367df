/*
 * Draws the night sky over a highway after letting it run for some seconds. Theme, night, biome
 * sky and rain are all set first, and the sky is then stepped forward in small, equal steps, so
 * its gradual changes have time to show. One frame is drawn at the end.
 */
import { oneOf } from '@/base/fields';
import { renderFrame } from '@/render/GameRenderer';
import type { RenderTier } from '@/render/pixelRatio';
import { HIGHWAY_THEMES } from '@/road/route/highwayThemes';
import { setSkyTheme, updateSky } from '@/scenery/sky/SkyEnvironment';
import { setSkyRain } from '@/scenery/sky/skyAir';
import { setBiomeSky, setNight } from '@/scenery/sky/skyNight';
import { NIGHT_KEYS, SNOW_SKY } from '@/scenery/sky/skyThemes';
import type { Scene } from '../../scene';
import { nightStage } from '../../scenery/nightStage';

const STEP_S = 1 / 30;

export default {
  about: 'The night sky: night (a theme, "snow" or "plain"), highway 0-3, tier, rain 0-1, seconds',
  reusable: true,
  async show(params) {
    const { renderer, env } = await nightStage(params.text<RenderTier>('tier', 'high'));
    const night = params.text('night', 'plain');
    setSkyTheme(env, HIGHWAY_THEMES[params.number('highway', 0)], true);
    setNight(env, oneOf(night, NIGHT_KEYS, ''));
    setBiomeSky(env, night === 'snow' ? SNOW_SKY : null);
    setSkyRain(env, params.number('rain', 0));
    // The default of 3.6 seconds makes about 108 steps; with 0 the sky is not updated at all.
    for (let left = params.number('seconds', 3.6); left > 0; left -= STEP_S) updateSky(env, STEP_S);

    renderer.camera.position.set(0, 3, 7);
    renderer.camera.lookAt(0, 26, -100);
    renderFrame(renderer);
    return { calls: renderer.frameInfo.calls };
  },
} satisfies Scene;
