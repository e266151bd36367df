// Measurements on the real game, for the tests and the benchmark. It takes the parameters of the scene `game`.
import { Drive } from '../game/Drive';
import { frameCosts, resourcesOverRuns, resourcesOverSummaries, shaderTour } from '../game/measurements';
import { thumbCosts } from '../game/thumbCosts';
import type { Scene } from '../scene';

const MEASUREMENTS = {
  shaders: shaderTour,
  frames: frameCosts,
  resources: resourcesOverRuns,
  summaries: resourcesOverSummaries,
  thumbs: thumbCosts,
} as const;

export default {
  about:
    'Measures the real game: what=shaders, frames, resources, summaries or thumbs, and menu (seconds there first), switchTo (a tier)',
  async show(params) {
    const measure = MEASUREMENTS[params.text<keyof typeof MEASUREMENTS>('what', 'shaders')];
    return measure(await Drive.boot(params), params);
  },
} satisfies Scene;
